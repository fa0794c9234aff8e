/*
 * Checks the season pass across two visits of one player, with a real window and the back end's
 * own database. SeasonEndsIn writes the rules of the season into the content folder and must run
 * before Start, which leaves existing content files alone. Open taps its way from the lobby to the
 * season, and Stored reads what the back end has kept, so the test can compare the screen with the
 * data. The first window earns points and collects a tier; the second opens the same player's
 * season shortly before it ends and stays until the next has begun.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using Duzu.Backend.Pass;
using Duzu.Backend.Players;

namespace Duzu.EndToEnd;

public sealed class PassTests() : RealGame("pass-", 8)
{
    /// <summary>
    /// Without this the parser throws at the first comment in the shipped rules.
    /// </summary>
    private static readonly JsonDocumentOptions notes_ = new() { CommentHandling = JsonCommentHandling.Skip };

    /// <summary>
    /// Reads the state straight from the database file. Single throws unless there is exactly one
    /// player, so the test must keep both windows on the same default player.
    /// </summary>
    private PassState Stored()
    {
        using var database = new Database(Path.Combine(BackendData, "backend.db"));
        return new PlayerStates(database).Read<PassState>(database.Query("SELECT pid FROM players", row => row.GetString(0)).Single());
    }

    /// <summary>
    /// Sets up the first season, which ends after some time and is open to newcomers. One game is enough for its first tier, and for no more.
    /// </summary>
    private void SeasonEndsIn(TimeSpan left)
    {
        using var shipped = typeof(ContentFiles).Assembly.GetManifestResourceStream("seasons.json")!;
        var rules = JsonNode.Parse(shipped, documentOptions: notes_)!;
        (rules["unlockLevel"], rules["points"]![0], rules["points"]![1]) = (1, 20, 1000);
        // The start is counted back from the wished end. Were days 28 and left 3 days, the season
        // would have begun 25 days ago.
        rules["begins"] = Calendar.Now + left - TimeSpan.FromDays((double)rules["days"]!);
        var folder = Directory.CreateDirectory(Path.Combine(BackendData, "content")).FullName;
        File.WriteAllText(Path.Combine(folder, "seasons.json"), rules.ToJsonString());
    }

    /// <summary>
    /// Each round makes one step and returns false, so that the next one judges a fresh look at the
    /// window.
    /// </summary>
    private static void Open(WindowDriver game) => game.Until(seen =>
    {
        if (seen.Any(sight => sight.Is("TimerText"))) return true;
        // Others may open by themselves first.
        if (seen.FirstOrDefault(sight => sight.TakesTaps && sight.Is("season_pass")) is { } way) game.Tap(way.Place);
        else TapWayOut(game, seen);
        Thread.Sleep(300);
        return false;
    }, "the season");

    [WindowFact]
    public void Games_bring_points_a_tier_pays_once_and_a_season_may_end_while_it_is_looked_at()
    {
        SeasonEndsIn(TimeSpan.FromDays(3));
        using (var game = Start(720, 1280))
        {
            game.Tap("LanguageCard", "English");
            PlayOnline(game);
            var hand = new Hand(game);
            hand.PlayToTheEnd();
            var points = Stored().points;
            Assert.InRange(points, 20, 1000);
            hand.LeaveBy("LobbyBtn");
            Open(game);
            Picture(game, "first-visit");
            // A new level may be celebrated over what is said to newcomers.
            CloseUntil(game, "CollectButton");
            Picture(game, "season", 1500);
            game.Tap("CollectButton", "Collect");
            game.Until(seen => seen.Any(sight => sight.Is("CollectButton") && sight.Text == "Play now"), "that nothing is left");
            // Collecting must leave the points as they were and count once for the first tier.
            Assert.Equal((points, 1), (Stored().points, Stored().collected[0]));
            Assert.Equal(0, game.Close());
        }

        // The player's data stays while the start moves back by almost three days, so the season
        // is now about to end.
        SeasonEndsIn(TimeSpan.FromSeconds(30));
        using var later = Start(1280, 800);
        Open(later);
        Picture(later, "broad");
        // This wait must come before the next Open, which returns at once while a TimerText is
        // still to be seen.
        later.Until(seen => !seen.Any(sight => sight.Is("TimerText")), "the end of the season");
        Picture(later, "ended", 1500);
        Open(later);
        Picture(later, "next-season", 1500);
        // Begun at another time, it was the second one that has ended.
        Assert.Equal((3, 0), (Stored().season, Stored().points));
        Assert.Equal(0, later.Close());
    }
}
