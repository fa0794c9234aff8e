/*
 * Hands server messages from JSON documents to VantorController and checks what PuzzleController
 * makes of them. Hear delivers the first router message, which most tests need before any puzzle
 * exists. Later messages then change only a part, and the tests look at which values follow, which
 * stay and what the player is told.
 */
using Vantor;

namespace Duzu.Tests;

/// <summary>Puzzles as servers tell them.</summary>
public sealed class PuzzleDocumentTests() : DocumentedLobby("Puzzle")
{
    private static PuzzleController Puzzle => PuzzleController.Instance;

    private static void Hear() => VantorController.Instance.OnRouterMessageReceived(Documents.Read("Puzzle/router.json")["from server"].ElementAt(0));

    /// <summary>
    /// Sorted by name, as the order of the entries in a dictionary is not to be relied on. Events
    /// and pages stand side by side here, each with its minor version.
    /// </summary>
    private static string Versions =>
        string.Join(' ', Puzzle.GetFeatureMinorVersions().OrderBy(version => version.Key, StringComparer.Ordinal)
            .Select(version => $"{version.Key}:{version.Value.VI}"));

    [Fact]
    public void Puzzles_come_in_the_servers_order_and_a_piece_takes_its_tokens()
    {
        Hear();
        var shown = Puzzle.BuildPuzzlePopupViewData();
        Assert.Equal("harbor Completed, cabin InProgress, summit Locked", string.Join(", ", shown.puzzles.Select(puzzle => $"{puzzle.PageId} {puzzle.State}")));
        Assert.Equal((2, 4, "Puzzle_Cabin", 9, FtueStatus.Completed),
            (shown.currentPuzzle!.rows, shown.currentPuzzle.columns, shown.currentPuzzle.puzzleImageSpriteName,
                shown.currentPuzzle.pieceStates["cabin-7"].tokenCost, shown.ftueStatus));
        Assert.Equal((38, 18, 1, 3, true, false),
            (Puzzle.GetUserToken(), Puzzle.GetFreeCurrency(), Puzzle.GetCompletedPuzzle(), Puzzle.GetTotalChildFeature(), Puzzle.HasPendingPageRewards(),
                Puzzle.HasPendingFinalReward()));
        Assert.Equal("cabin:0 harbor:0 snowpuzzle:9 summit:0", Versions);

        var asked = Puzzle.PieceRevealAction("cabin", "cabin-7");
        Await(() => asked.IsCompleted);
        // Piece cabin-7 costs 9, so 38 tokens become 29.
        Assert.Equal((true, 29, 7),
            (asked.Result, Puzzle.GetUserToken(), Puzzle.ChildFeatures["cabin"].RevealedPieceCount(Puzzle.GetCurrentPlayerData().GetPage("cabin"))));
        Assert.Empty(Differences);
    }

    [Fact]
    public void What_a_server_leaves_out_stays_and_events_may_have_pages_of_one_name()
    {
        Hear();
        var pieces = Puzzle.ChildFeatures["cabin"].SortedCollectionItemIds.Count;
        Puzzle.HandleDataAndRefreshView(JSONNode.Parse("""{ "snowpuzzle": { "EC": { "priority": 3, "featureMeta": { "milestones": [] } } } }"""));
        // Absent and empty are different: the collection isn't mentioned and keeps its pieces,
        // while the empty list of milestones removes them.
        Assert.Equal((3, pieces, 0), (Puzzle.GetTotalChildFeature(), Puzzle.ChildFeatures["cabin"].SortedCollectionItemIds.Count, Puzzle.Config.Milestones.Count));
        Puzzle.HandleDataAndRefreshView(JSONNode.Parse(
            """{ "other": { "EC": { "featureMeta": { "collection": { "pages": { "cabin": { "version": { "minor": 5 } } } } } } } }"""));
        // Both events have a cabin, but there is one entry for the name, now 5 instead of 0. The
        // version of snowpuzzle itself stays at 9.
        Assert.Equal("cabin:5 harbor:0 other:0 snowpuzzle:9 summit:0", Versions);
    }

    [Fact]
    public void Tokens_come_while_a_game_goes_on_and_are_told_once()
    {
        Hear();
        var said = Documents.Read("Puzzle/game.json")["from server"].Select(message => message["MP"]).ToArray();
        // Goes to every row of the feature list, as a result doesn't say here whose it is; rows
        // that it doesn't concern have to leave it alone.
        foreach (var early in said[..2])
            foreach (var row in FeatureList.Rows<ITableRow>()) row.Hear(new VantorActionResultPacket { actionResult = early["VTR"] });
        // The second one is older.
        Assert.Equal(43, Puzzle.GetUserToken());

        string Won(JSONNode result) => string.Join(' ', VantorController.Instance.OnActionResultV2(result, isOver: false).Values.Select(won => won.Currency));
        // The parts are worked out from left to right: the first call tells of 4 tokens, 43 + 4 =
        // 47, and the same result heard again tells of nothing and adds nothing.
        Assert.Equal(("4", "", 47), (Won(said[2]["EM"]["VTRAR"]), Won(said[2]["EM"]["VTRAR"]), Puzzle.GetUserToken()));
        // The total can rise without anything to tell: it goes to 48, but no win is reported.
        Assert.Equal(("", 48), (Won(said[3]["VTRAR"]), Puzzle.GetUserToken()));
    }

    [Theory, InlineData("event=VTR_puzzleMania_1"), InlineData("promo=/puzzle")]
    public void A_link_leads_to_an_event_that_the_server_tells_of_a_little_later(string link)
    {
        ApplicationController.Instance.setAppLaunchURI("tokkara://open?" + link);
        stage.Advance(1);
        VantorController.Instance.OnRouterMessageReceived(JSONNode.Parse("""{ "HD": "VTR", "UR": "SCA", "FUR": "VTR", "PY": { "FURS": ["MPM"] } }"""));
        stage.Advance(1);
        // The event isn't known yet, and this message doesn't bring it. The link has to wait
        // quietly instead of telling the player that it leads nowhere.
        Assert.False(PopupController.Instance.IsActive(POPUPS.TOAST));
        Hear();
        stage.Advance(1);
        Assert.True(PopupController.Instance.IsActive(POPUPS.PUZZLE_POPUP));
    }

    [Fact]
    public void A_whole_picture_shows_what_waits_for_the_player()
    {
        var told = Documents.Read("Puzzle/router.json")["from server"].ElementAt(0);
        // The reward is written into the message before it is passed on, so Hear can't be used
        // here. The unusual sum makes sure that the text found below comes from this reward.
        told["PY"]["RE"] = JSONNode.Parse("""{ "snowpuzzle-harbor_2": { "RW": [{ "coins": 4321 }], "CRI": 0 } }""");
        VantorController.Instance.OnRouterMessageReceived(told);
        // Closes whatever the message has opened by itself, so that what is seen next comes from
        // the reward flow started here.
        PopupController.Instance.HideAllActivePopups();
        Log.Watch(Puzzle.CheckAndShowPageRewardFlow(shouldTransitionAfterReward: false));
        Await(() => play.Texts.Contains("4,321"));
    }
}
