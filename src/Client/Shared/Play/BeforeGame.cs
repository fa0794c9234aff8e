namespace Duzu;

/// <summary>Asks before a game on behalf of features that lose by it, or would keep the player from it.</summary>
public static class BeforeGame
{
    /// <summary>Told when the game can't be had any more, or the player is on the way to another one: nobody has to answer.</summary>
    public static News IsOver { get; } = new();

    /// <summary>Whether the player chooses a game.</summary>
    public static bool IsChoiceOpen => OnlineGameStartPopupResolver.IsActive() || PopupController.Instance.IsActive(POPUPS.LOCAL_GAME_STARTV2);

    /// <returns>Whether the player wants to play all the same.</returns>
    public static async Task<bool> Ask(RuleType rule, GameType type, long bet)
    {
        var plays = true;
        await FeatureList.InTurn(async feature => plays = plays && await feature.AskBeforeGame(rule, type, bet));
        return plays;
    }
}
