/*
 * Covers the two ways in which popups are held back: by the number of games a player has played,
 * and by how often a popup has been shown already. The first uses limits handed over as JSON and
 * checks that the back end's own limits name real popups; the second counts through fifteen
 * opportunities in a row.
 */
namespace Duzu.Tests;

public sealed class PopupLimiterTests : LobbyWorld
{
    [Theory]
    [InlineData(2, 2, false)]
    [InlineData(3, 2, true)]
    [InlineData(5, 2, true)]
    [InlineData(6, 2, false)]
    [InlineData(5, 1, false)]
    public void Some_popups_wait_until_somebody_has_played_for_a_while(int games, int variant, bool isBlocked)
    {
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_POPUP_LIMITER_BASED_ON_GAMES_PLAYED, variant);
        user.GamesPLayed = games;
        // Both ends of a range count: 3 and 5 block the first group, 2 and 6 don't. At 5 games the
        // second group, which ends at 4, is free again. Its popups are given as a plain text
        // instead of a list, which must work too. Variant 1 blocks nothing.
        DNPopupLimiterController.Instance.InitialiseData(JSONNode.Parse("""{ "data": { "popups": [{ "min": 3, "max": 5, "popups": ["Toast", "BundlePopup"] },"""
            + """ { "min": 3, "max": 4, "popups": "Exit" }] } }"""));
        var blocked = DNPopupLimiterController.Instance.GetBlockedPopups();
        Assert.Equal((isBlocked, isBlocked && games == 3), (blocked.Contains(POPUPS.BUNDLE_POPUP), blocked.Contains(POPUPS.EXIT_CONFIRMATION)));
    }

    [Fact]
    public void All_that_our_back_end_holds_back_are_popups()
    {
        using var content = typeof(Backend.BackendHost).Assembly.GetManifestResourceStream("extended.json")!;
        var limits = JSONNode.Parse(new StreamReader(content).ReadToEnd())["dNPopupLimiter"]["data"]["popups"];
        // Without this an empty list would pass, as Assert.All has nothing to object to in it.
        Assert.NotEmpty(limits);
        Assert.All(limits.SelectMany(limit => limit["popups"].Texts()), name => Assert.NotNull(POPUPS.PathOf(POPUPS.Hash(name))));
    }

    /// <summary>Two in a row, then three opportunities go by; five in all.</summary>
    [Fact]
    public void A_popup_comes_a_few_times_in_a_row_and_then_leaves_its_player_alone()
    {
        var (session, all, inRow, pause) = (new PopupShowSession(), 0, 0, 0);
        bool Ask()
        {
            // A refused question has to move the counters as well, through the setters it's given.
            // Otherwise the pause would never end, as the update below runs only when the popup is
            // shown.
            if (!PopupShowSession.CanPopupBeShownWithCooldown(5, 2, 3, all, inRow, count => inRow = count, pause, count => pause = count)) return false;
            session.UpdateToCacheWithCooldown(all, count => all = count, 2, 3, inRow, count => inRow = count, count => pause = count);
            return true;
        }
        Assert.Equal("110001100010000", string.Concat(Enumerable.Range(0, 15).Select(_ => Ask() ? "1" : "0")));
        // Five shows have been counted in the session, so a limit of 5 is reached and one of 6
        // still has room.
        Assert.Equal((5, false, true), (session.SessionCount, session.CanPopupBeShown(9, 5, 0), session.CanPopupBeShown(9, 6, 0)));
    }
}
