/*
 * Runs a client against a backend with eight events under way, presses each season and event entry
 * once, and checks that no news is left unseen and that the red dots are the same after a restart.
 */
namespace Duzu.Tests;

public sealed class LiveEventMarksTests : OnlineLobby
{
    private static LobbyEntry[] Events => [.. new[] { LobbyPlace.Season, LobbyPlace.Event }.SelectMany(LobbyEntries.Running)];

    /// <summary>
    /// An entry without news is not counted: the pattern fails on null as well as on news already
    /// seen.
    /// </summary>
    private static string[] New => [.. Events.Where(entry => LobbyEntries.Ask(entry.News) is { IsSeen: false }).Select(entry => entry.Name)];
    private static string[] Dots => [.. Events.Where(entry => LobbyEntries.Ask(entry.CanShowRedDot)).Select(entry => entry.Name)];

    [Fact]
    public void After_one_look_at_each_event_none_is_new_and_a_restart_forgets_nothing()
    {
        BeginEvents(hoursAgo: 30, "winStreak", "collectionEvent", "race", "puzzles", "miniEvents", "coOp", "albums", "quests");
        backend.Database.Change(() => backend.Database.Execute("UPDATE players SET played = 40"));
        Levels.Reach(backend, 12);
        BeginAnew();
        Connect();
        string[] shown = ["mini_event", "coop", "quest", "race_event", "collection_event", "win_streak"];
        Assert.Superset(LobbyEntries.All.Select(entry => entry.Name).Intersect(shown).ToHashSet(), New.ToHashSet());
        foreach (var entry in Events)
        {
            entry.Press();
            stage.Advance(1);
            PopupController.Instance.HideAllActivePopups();
            stage.Advance(1);
        }
        // Kept now, since reading Dots after the restart asks the entries afresh.
        var dots = Dots;
        Assert.Empty(New);
        Restart();
        BeginAnew();
        Connect();
        Assert.Empty(New);
        Assert.Equal(dots, Dots);
    }
}
