/*
 * Plays documented server messages to the client and checks what the album and puzzle controllers
 * make of them. Most tests begin with Hear, which sends one message through VantorController, and
 * then read the controllers' state or act on it. The controllers keep what they have heard, so the
 * order of messages within a test matters. Tests that claim or reveal something wait for it with
 * Await and then require that Differences is empty.
 */
using Vantor;

namespace Duzu.Tests;

/// <summary>Albums and puzzles as servers tell them.</summary>
public sealed class AlbumAndPuzzleDocumentTests() : DocumentedLobby("Album", "Puzzle")
{
    private static AlbumController Album => AlbumController.Instance;
    private static PuzzleController Puzzle => PuzzleController.Instance;

    /// <summary>
    /// Takes the message by its place, from 0, in the document's list, and fails if there is none.
    /// It goes in where router messages arrive, so the controllers get it by way of
    /// VantorController and not directly.
    /// </summary>
    private static void Hear(string feature, int message) =>
        VantorController.Instance.OnRouterMessageReceived(Documents.Read($"{feature}/router.json")["from server"].ElementAt(message));

    /// <summary>
    /// Puts the minor versions of an event and its pages into one line such as "cabin:0 sledge:4".
    /// Sorting by key makes it independent of the order in which they are kept.
    /// </summary>
    private static string Versions(BaseEventController live) =>
        string.Join(' ', live.GetFeatureMinorVersions().OrderBy(version => version.Key, StringComparer.Ordinal)
            .Select(version => $"{version.Key}:{version.Value.VI}"));

    [Fact]
    public void An_album_has_its_pages_stars_and_packs_and_pays_a_full_page()
    {
        Hear("Album", 0);
        var album = Album.getAlbumData();
        Assert.Equal(["cabin", "skates", "sledge"], Album.sortedPageId);
        // 7 of 9 points are too few for the final reward, but the cabin page is full and its
        // reward still waits.
        Assert.Equal((7, 9, false, "cabin"),
            (album.progress.currentPoints, album.progress.totalPoints, Album.CheckFinalReward(), Album.GetPendingAlbumSetRewardId()));
        Assert.True(album.pageProgress["sledge"].progress.isRewardClaimed);
        // Ordered by the number at the end: as text, cabin-10 would come before cabin-2.
        Assert.Equal(["cabin-1", "cabin-2", "cabin-10"], Album.ChildFeatures["cabin"].SortedCollectionItemIds);
        Assert.Equal((5, 4, 1), (Album.GetStarFromCardId("cabin-10"), Album.GetStarFromCardId("skates-7"), Album.GetStarFromCardId("sledge-4")));
        Assert.Equal((7, "winteralbum", 5, 4),
            (Album.NewCardCount(), AlbumCacheHelper.PendingCooldown, Album.GetRewardsInfoData()["snowpack"].slotCount,
                Album.GetRewardsInfoData()["snowpack"].guaranteeRarity));
        Assert.Equal("cabin:0 skates:0 sledge:4 winteralbum:17", Versions(Album));

        // What another one has left is offered by itself.
        Await(() => PopupController.Instance.IsActive(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
        // Closes the popup that opened by itself, so that the claim below starts from the test's
        // own call.
        PopupController.Instance.HideAllActivePopups();
        Album.AlbumSetRewardTrigger();
        // The popups come one after the other, at moments the test can't know. Each round
        // therefore clicks whichever of these buttons is there and passes over the missing ones,
        // until the page's reward is marked as claimed.
        Await(() =>
        {
            foreach (var (popup, button) in new[]
            {
                (POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP, "CollectButton"), (POPUPS.ALBUM_PACK_REWARDS_POPUP, "CollectButton"),
                (POPUPS.ALBUM_PACK_REWARDS_POPUP, "LaterButton"),
            })
                PopupController.Instance.GetPopup(popup, true)?.FindDeep(button)?.GetComponent<Button>()!.Click();
            return Album.getAlbumData().pageProgress["cabin"].progress.isRewardClaimed;
        });
        Assert.Equal(3, Album.getAlbumData().pageProgress["skates"].progress.currentPoints);
        Assert.Empty(Differences);
    }

    [Fact]
    public void Of_a_sticker_that_an_album_names_twice_the_later_name_counts()
    {
        // Within the page "cabin" the short id "3" means the same card as "cabin-3", so the two
        // entries collide.
        AlbumCardConfig[] twice = [new() { pageLevelId = "3", titleTextToken = "OLD" }, new() { pageLevelId = "cabin-3", titleTextToken = "NEW" }];
        Assert.Equal("NEW", new PageAbData(Album.albumAssetData, new() { id = "cabin", cardConfigs = twice }).cardsAbData["cabin-3"].titleTextToken);
    }

    [Fact]
    public void Texts_of_an_event_that_the_device_knows_are_there_at_the_next_start()
    {
        Hear("Album", 0);
        // Stored only after the event was heard, so these texts aren't in use yet.
        DownloadManager.Bundles.Store("winteralbum_extra", 32, ContentServer.Bundle("texts", "LocalizeFeatureAsset",
            """{ "LocalizationObjs": [{ "language": "ENGLISH", "localization": [{ "Token": "SNOW_HINT", "Translation": "It snows" }] }] }"""));
        // No message is heard after this. The event and its texts must be found from what the
        // device has kept.
        Restart();
        Await(() => LanguageManager.Instance.GetText("SNOW_HINT") == "It snows");
    }

    [Fact]
    public void Puzzles_come_in_the_servers_order_and_a_piece_takes_its_tokens()
    {
        Hear("Puzzle", 0);
        var shown = Puzzle.BuildPuzzlePopupViewData();
        // The order is the server's own: by name, cabin would be ahead of harbor.
        Assert.Equal("harbor Completed, cabin InProgress, summit Locked", string.Join(", ", shown.puzzles.Select(puzzle => $"{puzzle.PageId} {puzzle.State}")));
        Assert.Equal((2, 4, "Puzzle_Cabin", 9, FtueStatus.Completed),
            (shown.currentPuzzle!.rows, shown.currentPuzzle.columns, shown.currentPuzzle.puzzleImageSpriteName,
                shown.currentPuzzle.pieceStates["cabin-7"].tokenCost, shown.ftueStatus));
        Assert.Equal((38, 18, 1, 3, true, false),
            (Puzzle.GetUserToken(), Puzzle.GetFreeCurrency(), Puzzle.GetCompletedPuzzle(), Puzzle.GetTotalChildFeature(), Puzzle.HasPendingPageRewards(),
                Puzzle.HasPendingFinalReward()));
        Assert.Equal("cabin:0 harbor:0 snowpuzzle:9 summit:0", Versions(Puzzle));

        var asked = Puzzle.PieceRevealAction("cabin", "cabin-7");
        // The result may be read only after this, since blocking on it would stop the thread that
        // steps the stage.
        Await(() => asked.IsCompleted);
        // The piece costs 9 tokens, and 38 less 9 leaves 29.
        Assert.Equal((true, 29, 7),
            (asked.Result, Puzzle.GetUserToken(), Puzzle.ChildFeatures["cabin"].RevealedPieceCount(Puzzle.GetCurrentPlayerData().GetPage("cabin"))));
        Assert.Empty(Differences);
    }

    [Fact]
    public void What_a_server_leaves_out_stays_and_events_may_have_pages_of_one_name()
    {
        Hear("Puzzle", 0);
        var pieces = Puzzle.ChildFeatures["cabin"].SortedCollectionItemIds.Count;
        // Pages are missing from this update and stay, all three with their pieces. Milestones are
        // present but empty, and so they are cleared.
        Puzzle.HandleDataAndRefreshView(JSONNode.Parse("""{ "snowpuzzle": { "EC": { "priority": 3, "featureMeta": { "milestones": [] } } } }"""));
        Assert.Equal((3, pieces, 0), (Puzzle.GetTotalChildFeature(), Puzzle.ChildFeatures["cabin"].SortedCollectionItemIds.Count, Puzzle.Config.Milestones.Count));
        // A second event brings a page that is also called cabin. Versions are listed by page name
        // alone, so the name appears once, now with 5, and the first event's own version is
        // untouched.
        Puzzle.HandleDataAndRefreshView(JSONNode.Parse(
            """{ "other": { "EC": { "featureMeta": { "collection": { "pages": { "cabin": { "version": { "minor": 5 } } } } } } } }"""));
        Assert.Equal("cabin:5 harbor:0 other:0 snowpuzzle:9 summit:0", Versions(Puzzle));
    }

    [Fact]
    public void Tokens_come_while_a_game_goes_on_and_are_told_once()
    {
        Hear("Puzzle", 0);
        var said = Documents.Read("Puzzle/game.json")["from server"].Select(message => message["MP"]).ToArray();
        // Given to each feature's row, as a result that comes during a game isn't addressed to one
        // of them.
        foreach (var early in said[..2])
            foreach (var row in FeatureList.Rows<ITableRow>()) row.Hear(new VantorActionResultPacket { actionResult = early["VTR"] });
        // The second one is older.
        Assert.Equal(43, Puzzle.GetUserToken());

        string Won(JSONNode result) => string.Join(' ', VantorController.Instance.OnActionResultV2(result, isOver: false).Values.Select(won => won.Currency));
        // The calls run from left to right. The first reports 4 tokens and raises 43 to 47; the
        // same result again reports nothing and adds nothing.
        Assert.Equal(("4", "", 47), (Won(said[2]["EM"]["VTRAR"]), Won(said[2]["EM"]["VTRAR"]), Puzzle.GetUserToken()));
        // This one moves the balance to 48 without reporting a win.
        Assert.Equal(("", 48), (Won(said[3]["VTRAR"]), Puzzle.GetUserToken()));
    }

    /// <summary>
    /// Both forms of link have to wait for their event: the link is opened first, and the puzzle
    /// becomes known two steps later.
    /// </summary>
    [Theory, InlineData("event=VTR_puzzleMania_1"), InlineData("promo=/puzzle")]
    public void A_link_leads_to_an_event_that_the_server_tells_of_a_little_later(string link)
    {
        ApplicationController.Instance.setAppLaunchURI("tokkara://open?" + link);
        stage.Advance(1);
        VantorController.Instance.OnRouterMessageReceived(JSONNode.Parse("""{ "HD": "VTR", "UR": "SCA", "FUR": "VTR", "PY": { "FURS": ["MPM"] } }"""));
        stage.Advance(1);
        // The event is still unknown here, and the player must not be told so while it may yet
        // come.
        Assert.False(PopupController.Instance.IsActive(POPUPS.TOAST));
        Hear("Puzzle", 0);
        // The link was kept in the meantime, so the popup opens without another click.
        stage.Advance(1);
        Assert.True(PopupController.Instance.IsActive(POPUPS.PUZZLE_POPUP));
    }
}
