using SkiaSharp;

namespace Duzu;

public static partial class Utils
{
    /// <summary>The picture of a league; empty for one that there isn't.</summary>
    public static string GetLeagueImageForLeague(int leagueNumber) => leagueNumber switch
    {
        0 or 1 => "leagues_copper_badge_big.png",
        2 => "leagues_silver_badge_big.png",
        3 => "leagues_gold_badge_big.png",
        4 => "leagues_platinum_badge_big.png",
        5 => "leagues_ruby_badge_big.png",
        6 => "leagues_diamond_badge_big.png",
        7 => "leagues_mythic_badge_big.png",
        8 => "leagues_hero_badge_big.png",
        _ => "",
    };

    /// <summary>The name of a seat's colour, or the given text for any other.</summary>
    public static string GetColorString(SKColor pawnCol, string colorString)
    {
        string[] names = ["red", "green", "yellow", "blue"];
        for (var i = 0; i < names.Length; i++)
            if (ConstantsDuzu.GameColorOrder[i] == pawnCol) return names[i];
        return colorString;
    }

    /// <summary>Reports where the player was when something went wrong.</summary>
    public static void SendGameSceneSuspectExtraCrashLog(string log = "")
    {
        try
        {
            var application = ApplicationController.Instance;
            TWLogger.Log($"gameActive:{GameController.Instance.IsActive()}, timeSinceResume:{application.TimeSinceResume}, "
                + $"currentScene:{SceneController.Instance.CurrentSceneName}, justCameFg:{application.HasApplicationJustOpened()}{log}");
        }
        // A fault here must not hide the crash that is being reported.
        catch (Exception) { }
    }
}
