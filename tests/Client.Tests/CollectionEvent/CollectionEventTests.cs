/*
 * Runs the collection event between the client and a live backend, from its announcement to the
 * payment of prizes. Begin writes the event's settings on the server and lets the client fetch
 * them. After that, tests change tokens, grants or the clock on the server's side, and the client
 * learns of it through a fetch, a packet or its own waiting. Several tests lose, delay or outrun
 * an answer and then compare what the client shows with what the server has stored, so that
 * nothing is counted or paid twice.
 */
using Duzu.Backend.CollectionEvent;
using Duzu.Backend.Inbox;

namespace Duzu.Tests;

public sealed class CollectionEventTests : OnlineLobby
{
    private static CollectionEventController Event => CollectionEventController.Instance;
    /// <summary>
    /// Adds tokens on the server alone. The client's progress stays as it was until an answer tells
    /// of them, which is why a fetch follows wherever the client has to know.
    /// </summary>
    private void Take(int tokens) => Service<CollectionEvents>().Add(Player.Pid, tokens);

    /// <summary>Rewards after five, ten and twenty tokens.</summary>
    private void Begin(int level = 1, string more = "")
    {
        SetContent("moonflowers",
            """{ "theme": "moonflower", "tiers": [{ "needs": 5, "reward": { "coins": 10 } }, { "needs": 5, "reward": { "coins": 100 } }, { "needs": 10, "reward": { "cash": 7 } }] }""");
        // Begun 30 hours ago and lasting 68, the event has 38 hours left, and one more for last
        // games before results are out at 39. Tests that move the clock count on these numbers.
        // The text in more is put straight behind the first prize's coins, so it has to begin with
        // a comma and stay valid JSON.
        SetContent("collectionEvent", $$"""
            { "when": {{Calendar.When(hoursAgo: 30, hours: 68, everyDays: 7)}}, "announcedHours": 20, "lastGamesHours": 1, "unlockLevel": {{level}}, "freeReward": 3, "clip": 4, "waves": 8,
              "mostCollected": 2,
              "places": { "fromTier": 1, "players": 5, "joinHours": 30, "keenest": 2, "computerNames": ["A", "B", "C", "D", "E"],
              "prizes": [{ "upTo": 1, "reward": { "coins": 1000{{more}} } }, { "upTo": 5, "reward": { "coins": 1 } }] }, "order": ["moonflowers"] }
            """);
        FetchExtended();
        // The boards are refreshed only once the router is connected, so that the request has a
        // connection to go out on.
        Await(RouterController.Instance.IsConnected);
        GlobalLeaderboardController.Instance.RefreshGlobalLeaderboardData();
    }

    /// <summary>Waits for a popup that promises tokens or shows rewards, and closes it by its button.</summary>
    private void Collect(int popup)
    {
        Await(() => IsShown(popup));
        stage.Advance(2);
        play.Tap(popup == POPUPS.SINGLE_REWARD_POPUP ? "PrimaryButton" : "CollectButton");
        // Returns when the popup has gone, which says nothing about whether the server's answer to
        // the claim has arrived.
        Await(() => !IsShown(popup));
    }

    [Fact]
    public void Below_its_level_it_can_be_looked_at_and_without_all_events_its_tile_says_which_one_that_is()
    {
        // The list is static and shared with other tests, so it's kept here and put back in the
        // finally block even if an assertion fails.
        var all = LobbyEntries.All;
        try
        {
            // Others would take its place.
            LobbyEntries.All = [.. all.Where(entry => entry.Name.StartsWith("collection_event", StringComparison.Ordinal))];
            ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_EVENT_HUB, 1);
            Begin(9);
            Await(() => play.Texts.Contains("Level 9"));
            stage.Advance(1);
            Tap("collection_event_locked");
            Await(() => IsShown(POPUPS.COLLECTION_EVENT_POPUP));
        }
        finally { LobbyEntries.All = all; }
    }

    [Fact]
    public void The_popup_gives_the_first_tokens_and_collects_each_reward_once_although_answers_are_lost_and_the_server_ends()
    {
        Begin();
        Take(8);
        FetchExtended();
        // Read before anything is claimed, as the sum at the end is measured against it.
        var before = Player.Coins;
        Lose("/user/collectible/");
        PopupSurfacingHelper.OnPromoUIActionTrigger("/feature/collectionevent");
        Collect(POPUPS.SINGLE_REWARD_POPUP);
        // 8 tokens taken and 3 given make 11. Had the repeated claim been counted again, it would
        // be 14.
        Assert.Equal((false, 11), (Event.Model.FreeRewardPresent, Event.Progress.progress));
        // Set once more, so that the claim of the rewards loses its answer as the claim of the
        // first tokens did.
        Lose("/user/collectible/");
        Collect(POPUPS.DUZU_REWARD_POPUP);
        RestartBackend();
        FetchExtended();
        // 11 tokens reach the steps at 5 and 10, which pay 10 + 100 = 110 coins. collected counts
        // from zero, so 1 stands for both steps. The coins are read from the store after the
        // restart, so they must have been saved.
        Assert.Equal((before + 110, 1, 0), (Service<PlayerStore>().Find(Player.Pid)!.Coins, Event.Progress.collected, Event.Claimable));
        // Among those who share out the places.
        Assert.Equal(LbState.RUNNING, Event.CurrentLbState);
    }

    /// <param name="told">The path of the call whose answer also tells of the tokens.</param>
    /// <param name="isOld">Whether the call is made before the gift is taken, and its answer comes after that.</param>
    [Theory, InlineData("/receipt/get", false), InlineData("/user/getUserExtendedInfo", false), InlineData("/user/getUserExtendedInfo", true)]
    public void Tokens_and_pieces_of_a_gift_count_once_whatever_the_server_tells_meanwhile(string told, bool isOld)
    {
        Begin();
        // A receipt from before the letter would tell of none.
        Await(AllIsAnswered);
        Service<Letters>().Send(Player.Pid, "gift", new("cup", "INBOX_NEWS", "INBOX_EMPTY_TEXT")
        {
            Gift = Reward.Parse(
                """{ "collectionTokens": 4, "fragments": { "reward": { "skuByRarityNumber": { "RARE": 1 }, "grantedFragmentsByRarity": { "RARE": 10 } } } }"""),
        });
        Tap("inbox");
        Await(() => play.Texts.Contains("Collect 2 gifts"));
        // With isOld, the answer held back is one asked for before the gift was taken, so it knows
        // nothing of the gift. Otherwise it's the answer to the taking itself, and a receipt or
        // user info that already includes the gift overtakes it.
        var late = Delay(isOld ? told : "/inbox/take");
        if (isOld) UserController.Instance.StartExtendedUserDataGet();
        else play.Tap("TakeAll");
        // The server has to have answered before the next call is made. Otherwise the order that
        // this case is about would be left to chance.
        Await(() => late.IsGiven);
        if (isOld) play.Tap("TakeAll");
        else if (told == "/receipt/get") FetchReceipt();
        else FetchExtended();
        // The gift must be in the client's hands before the outdated answer arrives, or there
        // would be nothing for that answer to undo.
        if (isOld) Await(() => LettersInboxHandler.Instance.Letters.Count == 0);
        late.Arrive();
        Await(() => LettersInboxHandler.Instance.Letters.Count == 0);
        Await(AllIsAnswered);
        // The gift holds 4 tokens and 10 pieces. Counting it twice would give 8 and 20, and an old
        // answer taken at its word would lose them. The event's own 3 free tokens haven't been
        // claimed here.
        Assert.Equal((4, 10), (Event.Progress.progress, InventoryController.Instance.FragmentProgress.Values.Sum(kind => kind.Values.Sum())));
    }

    [Fact]
    public void First_tokens_that_were_taken_on_another_device_are_promised_no_more()
    {
        Begin();
        DoElsewhere("/user/collectible/claimfree");
        // The client hasn't heard of the claim made elsewhere. The free tokens themselves count as
        // one claimable thing, as no step has been reached.
        Assert.Equal(1, Event.Claimable);
        Event.ShowCollectionUI();
        // Progress ends at 3 and not at 6: the client's own attempt brings it up to date without a
        // second gift.
        Await(() => Event is { Claimable: 0, Progress.progress: 3 });
    }

    /// <summary>
    /// The steps need 100, 100 and 200, so they end at 100, 200 and 400 tokens. completed counts
    /// from zero, with -1 for none. 250 tokens finish two steps and lie 50 into the third, with 150
    /// missing. At 400 nothing is left to reach, which is told by -1 for both target and missing.
    /// </summary>
    [Theory]
    [InlineData(99, -1, 99, 100, 1)]
    [InlineData(250, 1, 50, 200, 150)]
    [InlineData(400, 2, 0, -1, -1)]
    public void Tokens_lead_from_step_to_step(int tokens, int completed, int inNext, int target, int missing)
    {
        var state = new SingleTrackProgressionRewardHandler([.. new[] { 100, 100, 200 }.Select(needs => new CollectionTierData { tasksPointsRequired = needs })]).getStateForProgress(tokens);
        Assert.Equal((completed, inNext, target, missing), (state.completedTier, state.progressInCurrentMS, state.Target, state.remainingProgressForCurrentMs));
        // The steps share the bar equally: 99 tokens give .99 / 3 = .33, and 250 give (2 + 50/200)
        // / 3 = .75. The middle condition only picks out the 400 tokens, for which the bar is
        // full.
        Assert.Equal(tokens == 250 ? .75f : tokens / 300f > 1 ? 1 : .33f, state.getFractionCompletion, .01f);
    }

    [Fact]
    public void Clips_bring_tokens_and_some_rewards_make_them_count_double()
    {
        Begin();
        PopupSurfacingHelper.OnPromoUIActionTrigger("/feature/collectionevent");
        Collect(POPUPS.SINGLE_REWARD_POPUP);
        Assert.Equal(3, Event.Progress.progress);
        Tap("PurchaseBtn");
        // Time for the clip to run before its button is tapped.
        stage.Advance(7);
        Tap("CollectButton");
        Collect(POPUPS.SINGLE_REWARD_POPUP);
        // 3 free tokens and 4 for the clip make 7, on the client as well as on the server. A
        // modifier of 1 leaves tokens as they are.
        Assert.Equal((7, 7, 1), (Event.Progress.progress, Service<CollectionEvents>().PointsOf(Player.Pid), Event.CEPointsModifierMetaActivated));
        // Given on the server only, so the client's modifier changes with the fetch that follows.
        Service<Grants>().Give(Player.Pid, "test",
            Reward.Parse("""{ "perk": { "perks": [5], "days": 1, "meta": { "5": { "operation": "multiply", "qty": 2 } } } }"""));
        FetchExtended();
        Assert.Equal((2, 2), (Event.CEPointsModifierMetaActivated, Service<CollectionEvents>().ModifierOf(Player.Pid)));
    }

    [Fact]
    public void Newcomers_find_it_among_all_events_with_the_level_that_opens_it()
    {
        Begin(level: 9);
        static LobbyEntry Entry(string name) => LobbyEntries.All.First(entry => entry.Name == name);
        // The player's level is below 9, so the locked tile stands in for the usual one.
        Assert.Equal((false, true), (Entry("collection_event").IsThere(), Entry("collection_event_locked").IsThere()));
        Assert.Equal(9, ((EventHubUI)Entry("collection_event_locked")).LevelLock!());
        // As soon as it's announced.
        Backend.ServerTime.Ahead = TimeSpan.FromHours(-35);
        FetchExtended();
        Assert.Equal((EventScheduleState.PROMOTION, false, true),
            (Event.State, Entry("collection_event_soon").IsThere(), Entry("collection_event_locked").IsThere()));
    }

    [Fact]
    public void The_first_tokens_are_shown_over_no_game_that_has_begun_meanwhile()
    {
        Begin();
        var answer = Delay("/user/collectible/claimfree");
        Event.ShowCollectionUI();
        // The claim has to be done on the server before the player leaves for a table. Only its
        // answer is still on the way.
        Await(() => answer.IsGiven);
        PopupController.Instance.HideAllActivePopups();
        JoinTable();
        Await(() => play.Find("Menubutton") != null);
        answer.Arrive();
        Await(() => !Event.Model.FreeRewardPresent);
        // Gives the popup time to appear, without which its absence would prove little.
        stage.Advance(2);
        Assert.False(IsShown(POPUPS.SINGLE_REWARD_POPUP));
        GameController.Instance.ManualUserLeaveGame();
        Await(() => InLobby);
        // The reward was put off and not dropped: back in the lobby it gets its turn.
        AwaitTurn(POPUPS.SINGLE_REWARD_POPUP);
    }

    [Fact]
    public void A_trail_among_the_prizes_is_shown_in_play_once_a_day()
    {
        Begin(more: """, "assets": { "reward": { "trail": { "id": ["5"] } } }""");
        Take(8);
        FetchExtended();
        // Nothing else is shown in the popup.
        Event.Model.FreeReward = null;
        Event.progressionRewardHandler.SetReward(0);
        // Has to match the key under which the client remembers the preview, made of the player,
        // the kind, the id 5 from the prize above and the place. With another key, the time
        // written below would go unread and the case of 23 hours would fail.
        var key = $"tw:asset_preview_ftue_view{Player.Pid}_TRAIL_5_CELeaderBoard";
        // At 0 nothing is written, so the player hasn't seen the preview yet. The later passes
        // overwrite the time with one 23 or 24 hours back: a day means 24 full hours since the
        // last showing, not a new date.
        foreach (var (hoursAgo, isShown) in new[] { (0, true), (23, false), (24, true) })
        {
            if (hoursAgo > 0)
                DuzuCacheReaderWriter.Instance.SaveLong(key, new DateTimeOffset(Engine.Clock.UtcNow.AddHours(-hoursAgo)).ToUnixTimeMilliseconds());
            CollectionEventController.Instance.ShowCollectionUI();
            Await(() => play.Find("Trail") != null);
            stage.Advance(4);
            // A view that exists but is scaled down counts as not shown.
            Assert.Equal(isShown, play.Find(nameof(AssetPreviewFtueView)) is { Frame.Scale.X: > .9f });
            // Languages and sizes are gone through on the first pass only. The list ends with the
            // setting it began with, so the later passes start from that one too.
            foreach (var (language, width, height) in hoursAgo > 0 ? [] : new[]
            {
                (Languages.ENGLISH, 720, 1280), (Languages.ARABIC, 1920, 1010), (Languages.ARABIC, 720, 1280), (Languages.ENGLISH, 1920, 1010),
                (Languages.ENGLISH, 720, 1280),
            })
            {
                LanguageManager.Instance.ChangeLanguage(language);
                stage.Fit(new(width, height));
                stage.Advance(.5);
                play.KeepPicture($"trail-{language}-{width}");
                var (view, prize) = (play.Find(nameof(AssetPreviewFtueView))!.Frame.WorldBounds, play.Find("Trail")!.Frame.WorldBounds);
                Assert.Equal(prize.Center.Y, view.Center.Y, 1f);
                // The view may stand on either side of the prize, and the larger difference is the
                // gap on the side where it stands. A view from 100 to 300 beside a prize from 340
                // to 400 gives 40 and -300, so 40. If they overlapped, both would be negative and
                // the check would fail.
                Assert.InRange(Math.Max(prize.X - view.Right, view.X - prize.Right), 0, 100);
            }
            PopupController.Instance.HideAllActivePopups();
            stage.Advance(1);
        }
    }

    [Fact]
    public void What_a_place_brings_can_be_looked_at_on_the_board_and_among_the_prizes()
    {
        Begin(more: """, "assets": { "reward": { "trail": { "id": ["5"] } } }""");
        Take(8);
        FetchExtended();
        Event.Model.FreeReward = null;
        Event.progressionRewardHandler.SetReward(0);
        Event.ShowCollectionUI();
        Await(() => play.Find("Trail") != null);
        // At first the last reward lies above it.
        stage.Advance(5);
        // Opens the preview by the first button of that name and closes it again, so that the
        // popup beneath can be used for the next look.
        void Look(string prize)
        {
            play.Tap(play.All<Engine.Button>(prize)[0].Object);
            stage.Advance(1);
            Assert.True(IsShown(POPUPS.ASSET_PREVIEW_POPUP));
            PopupController.Instance.TryClosingActivePopup();
            stage.Advance(1);
        }

        Look("Trail");
        Tap("InfoButton");
        Tap("Next");
        Look("RewardIconCards");
    }

    [Fact]
    public void What_is_left_of_an_event_and_the_prize_for_the_place_wait_and_are_paid_once()
    {
        Begin();
        SetContent("moonflowers", """
            { "theme": "moonflower", "tiers": [{ "needs": 5, "reward": { "coins": 10 } },
              { "needs": 5, "reward": { "perk": { "perks": [5], "days": 1, "meta": { "5": { "operation": "multiply", "qty": 2 } } } } }] }
            """);
        // The event is begun anew so that it runs with the steps just written, before any tokens
        // are taken.
        BeginAgain("collectionEvent");
        FetchExtended();
        Take(12);
        // The event comes back every 7 days, so the clock now stands in the next one, and what was
        // earned in the last has become something left over.
        Backend.ServerTime.Ahead = TimeSpan.FromDays(7);
        FetchExtended();
        Assert.Equal(("ce-3", 0), (Event.Model.eventId, Event.Progress.progress));
        // What would double tokens is of no use any more, and players read what comes instead.
        Assert.Equal([10, 150], Event.Model.uncollectedRewards!.rewards.Select(reward => reward["coins"].Int));
        // Without the old boards, the client has to take their state from the server as it is
        // after the leap in time.
        GlobalLeaderboardController.Instance.LeaderboardConfigs.Clear();
        GlobalLeaderboardController.Instance.RefreshGlobalLeaderboardData();
        // In whichever order they are offered.
        for (var offered = 0; offered < 2; offered++)
        {
            // Either popup may come first, so each pass finds out which one is open and loses the
            // answer to the claim that belongs to it.
            AwaitTurn(POPUPS.GLOBAL_LEADERBOARD_REWARD_POPUP, POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP);
            stage.Advance(4);
            var isResult = IsShown(POPUPS.GLOBAL_LEADERBOARD_REWARD_POPUP);
            if (isResult) Assert.Contains("12", play.Text("Place"));
            Lose(isResult ? ClaimGlobalReward.Path : "/user/collectible/");
            Collect(isResult ? POPUPS.GLOBAL_LEADERBOARD_REWARD_POPUP : POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP);
        }
        Await(() => !GlobalLeaderboardController.Instance.IsResultDataAvailable(LeaderboardType.COLLECTIONEVENT));
        FetchExtended();
        Assert.Null(Event.Model.uncollectedRewards);
        // 10 + 150 for the two steps left over and 1000 for first place. Each claim was made with
        // a lost answer, so a second payment would show up in this sum.
        Assert.Equal(160 + 1000, Service<Database>().Query("SELECT SUM(coins) FROM ledger WHERE reason LIKE '%collection event%'", row => row.GetInt64(0))[0]);
    }

    [Fact]
    public void A_popup_that_is_open_at_the_end_tells_how_the_event_has_ended()
    {
        Begin();
        Take(12);
        FetchExtended();
        // The event ends at 38 hours and the last games an hour later. At 38.2 there are .8 hours
        // left until the prizes, which is the 48 minutes read below, or 47 once some time has
        // passed.
        Backend.ServerTime.Ahead = TimeSpan.FromHours(38.2);
        FetchExtended();
        Await(() => Event.CurrentLbState == LbState.COOLDOWN_ASSIGNED);
        Event.ShowCollectionUI();
        Await(() => IsShown(POPUPS.COLLECTION_EVENT_POPUP));
        stage.Advance(1);
        Assert.Matches("^Prizes in (47m|48m)", play.Text("timerUIUI"));
        // No fetch follows this time: the popup is open, and the client has to notice the result
        // by itself.
        Backend.ServerTime.Ahead = TimeSpan.FromHours(39.01);
        Await(() => Event.CurrentLbState == LbState.RESULT);
        stage.Advance(1);
        Assert.Equal("It's over", play.Text("timerUIUI"));
        Tap("resultCollectButton");
        Await(() => !GlobalLeaderboardController.Instance.IsResultDataAvailable(LeaderboardType.COLLECTIONEVENT));
    }

    [Fact]
    public void A_theme_that_came_later_is_fetched_with_its_pictures_and_names()
    {
        // Has to point at the test's backend before the theme is wanted, as its bundle is loaded
        // from there.
        ConstantsDuzu.AssetBundleBaseUrl = backend.Address + "/content/assets/bundles/";
        Begin();
        SetContent("moonflowers", """{ "theme": "shell", "bundle": "collection-shells", "tiers": [{ "needs": 5, "reward": { "coins": 10 } }] }""");
        BeginAgain("collectionEvent");
        FetchExtended();
        Await(() => Event.TextOf("TITLE") == "COLLECTION_SHELL_TITLE");
        // The line above settles only which key is used. That it reads as a name shows that the
        // theme's texts have come as well.
        Assert.Equal("Low tide", LanguageManager.Instance.GetText(Event.TextOf("TITLE")));
        // What promises them shows them.
        Assert.Equal(Event.TokenArt, RewardRendererHelper.GetRenderValues(new(TokkaraPassReward.RewardType.counted, "collectionTokens", 5)).Art);
        Assert.Equal(Event.TokenArt, RewardRendererHelper.GetRenderValues(new(TokkaraPassReward.RewardType.CE_POINTS_MODIFIER, "", 1)).Art);
        CollectionEventController.Instance.ShowCollectionUI();
        stage.Advance(3);
        play.KeepPicture("shells");
        JoinTable();
        PlayUntil(() => GameController.Instance.IsActive());
        Await(() => Lying == 8);
        stage.Advance(1);
        play.KeepPicture("shells-table");
    }

    [Fact]
    public void Tokens_lie_on_the_board_and_fly_to_whoever_takes_them()
    {
        Begin();
        JoinTable();
        PlayUntil(() => GameController.Instance.IsActive());
        Await(() => Lying == 8);
        stage.Advance(1);
        play.KeepPicture("table");
        // A copy of the cells, because tokens are taken off the board below while these positions
        // are still needed.
        var cells = Plugin.Items.ToArray();
        // The computer takes none for whoever is away.
        foreach (var (isAway, left) in new[] { (true, 8), (false, 7) })
        {
            GameController.Instance.Game!.GetMyPlayer()!.AutoPlay = isAway;
            Plugin.OnPawnProgress([new() { FinalPos = cells[1] }]);
            stage.Advance(1);
            Assert.Equal(left, Lying);
        }
        // Handed to the client directly, so the server's game knows nothing of this turn. It takes
        // a second token away, 7 to 6, and it's this packet that raises the progress to 1: the
        // token the pawn passed before had only left the board.
        Plugin.processChaalEndPacket(new()
        {
            RoomId = GameController.Instance.Game!.RoomId,
            collectionEvent = new()
            {
                Cells = new() { removed = [cells[0]] }, maxLeftToBeCollected = 4, collectingPid = Player.Pid, collected = 1,
                collectedCell = cells[0], Points = 1,
            },
        });
        stage.Advance(.4f);
        play.KeepPicture("taken");
        stage.Advance(1);
        Assert.Equal((6, "1", 1), (Lying, play.Text("collectedProgressValue"), Event.Progress.progress));
        // Whoever has lost track is told where they are.
        GameController.Instance.SendReinitializeRequest();
        // The server still has all eight tokens, as both were taken on the client alone, and its
        // account replaces the client's.
        Await(() => Lying == 8);
    }

    private static CollectionEventGameScenePlugin Plugin => CollectionEventGameScenePlugin.Instance;
    /// <summary>
    /// Counts active items only, so tokens that are hidden but still attached to the board are left
    /// out. It needs a board, so it can't be asked before a table has been joined.
    /// </summary>
    private static int Lying =>
        ActionController.Instance.componentHolder_!.boardComponent.collectionItemUI.Object.GetComponentsInChildren<CollectionEventCellItem>(false).Count();

    [Fact]
    public void The_next_reward_comes_after_a_lost_answer()
    {
        Begin();
        var before = Service<PlayerStore>().Find(Player.Pid)!.Coins;
        void Collect(int tokens)
        {
            Take(tokens);
            FetchExtended();
            Log.Watch(Event.claimAllReward(AnyButton, AnyButton.Frame));
        }
        // The first claim is paid on the server, but the client doesn't hear of it. The second 5
        // tokens reach the step at 10, and claiming then has to bring that step's 100 coins
        // without paying the first 10 again: 110 in all.
        GoUnheard("/user/collectible/claim", () => Collect(5));
        Collect(5);
        Await(() => Service<PlayerStore>().Find(Player.Pid)!.Coins == before + 110);
    }
}
