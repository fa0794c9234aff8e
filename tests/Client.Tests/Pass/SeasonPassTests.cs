/*
 * Plays whole seasons of the pass against a backend that runs within the test: earning points,
 * collecting, buying, skipping tiers, and the change to the next season. Begin puts two seasons on
 * the server, of which the first ends when the test wants it to, and waits until the client has
 * its data. Win, Own and changes to the database act on the server alone, so a test then waits or
 * refreshes until the client knows of them. Lost, delayed and refused answers show that nothing is
 * given or paid twice. Where a season ends, the server's clock and the stage are moved by the same
 * span.
 */
using System.Globalization;

namespace Duzu.Tests;

public sealed class SeasonPassTests : OnlineLobby
{
    /// <summary>
    /// Where rewards are collected, those of tiers as well as lucky drops. Tests lose or hold back
    /// its answers by this path.
    /// </summary>
    private const string Path = "/user/tokkarapass/rewardCollect";
    /// <summary>A version newer than those that are shipped: the login may have told of these, and no older one is fetched after that.</summary>
    private const uint ThemeVersion = 100;

    /// <summary>
    /// Looked up at each use, so it is whatever season the client has now. Tests that cross the end
    /// of one keep its id beforehand.
    /// </summary>
    private static TokkaraPassData Season => TokkaraPassController.Instance.TokkaraPassData!;
    /// <summary>
    /// What the client believes. The server's own numbers are read through PlayerStore where the
    /// two must agree.
    /// </summary>
    private static (long Coins, long Cash) Purse => (Player.Coins, Player.Cash);

    /// <summary>Three tiers of 100 points: coins for everybody, more coins with the gold pass, cash with the diamond pass.</summary>
    /// <param name="endsIn">Seconds, for the first season of two.</param>
    /// <param name="first">What the first tier brings everybody in the first season, if not coins.</param>
    private void Begin(double endsIn = 86_400, int tiers = 3, string first = """{ "coins": 1 }""")
    {
        // The season that the login tells of must not come after this one.
        Await(() => TokkaraPassController.Instance.TokkaraPassData != null);
        // In the order free, gold, diamond, tier 2 brings 2 coins, 200 coins and 2 cash. The
        // parameter more raises just the free coins, so the second season's tier 2 brings 12 and
        // can't be mistaken for the first's.
        string Theme(string title, string art, int more) =>
            $$"""{ "title": "{{title}}", "theme": "{{art}}", "themeVersion": {{ThemeVersion}}, """
            + $$""" "tiers": [{{string.Join(",", Enumerable.Range(1, tiers).Select(tier => $$"""[{ "coins": {{tier + more}} }, { "coins": {{100 * tier}} }, { "cash": {{tier}} }]"""))}}] }""";
        // The text to be replaced must match the free reward of tier 1 to the last space. The
        // closing brace keeps it from matching the 100 coins of the gold track. The second season
        // keeps its coins.
        SetContent("lanternNights", Theme("SEASON_LANTERN_NIGHTS", "season-lantern-nights", 0).Replace("""{ "coins": 1 }""", first));
        SetContent("dragonPeak", Theme("SEASON_DRAGON_PEAK", "season-dragon-peak", 10));
        // A season lasts 10 days, so one that began 10 days ago less endsIn ends in endsIn
        // seconds, and the next in the order follows. With 60, it began 9 days, 23 hours and 59
        // minutes ago. Every tier takes 100 points.
        SetContent("seasons", $$"""
            {
              "begins": "{{Calendar.Now.AddDays(-10).AddSeconds(endsIn).ToString("O", CultureInfo.InvariantCulture)}}", "days": 10, "order": ["lanternNights", "dragonPeak"],
              "unlockLevel": 1, "pointsPerDay": 1000, "tasks": { "game": 20, "win": 50, "home": 10, "capture": 10 }, "points": [{{string.Join(",", Enumerable.Repeat(100, tiers))}}],
              "milestones": [3], "pointsPerCash": 10,
              "prices": { "season_gold": { "amount": [399, 4.99] }, "season_diamond": { "amount": [799, 9.99] }, "season_gold_to_diamond": { "amount": [399, 4.99] } },
              "discounts": { "20": { "season_gold": { "amount": [319, 3.99] }, "season_diamond": { "amount": [639, 7.99] }, "season_gold_to_diamond": { "amount": [319, 3.99] } } },
              "luckyDrop": { "points": 50, "count": 2, "reward": { "cash": 7 } }, "friendPresent": { "most": 10, "reward": { "coins": 300 } },
              "popups": { "valueEvery": 0, "seasonEvery": 0, "seasonTimes": 0 }
            }
            """);
        TokkaraPassController.Instance.RefreshTokkaraPassData();
        // Tier 0 is counted, too: three tiers make four entries. When Begin is called again with
        // as many tiers, this may be true before the new data has come, and the test has to wait
        // for something that tells the two apart.
        Await(() => TokkaraPassController.Instance.TokkaraPassData?.tiers.Count == tiers + 1);
    }

    /// <summary>A win with three pawns home and two captures is worth 120 points.</summary>
    private void Win(int games) => PlayGames(games, new(Player.Pid, RuleType.CLASSIC, GameType.TYPE_1v1, 100, 0, true, 2) { Homes = 3 });

    /// <summary>
    /// Gives what the pack brings directly on the server, without a checkout. Nothing here tells
    /// the client, so a test that looks for the pass at once refreshes first.
    /// </summary>
    private void Own(string pack) =>
        backend.Database.Change(() => Service<Backend.Rewards.Grants>()
            .Give(Player.Pid, "test", Service<Backend.Features>().Sell(new(Player.Pid, pack, [], Backend.ServerTime.Now))!));

    /// <summary>Buys the gold pass, which stands first: players without a pass are shown both.</summary>
    private void BuyGold()
    {
        // This goes no further than the checkout. The caller pays by tapping PayButton.
        play.Tap(PopupController.Instance.GetPopup(POPUPS.DIAMOND_PASS_PURCHASE_POPUP, true)!.GetComponentsInChildren<PassOfferCard>()
            .First().Object.Descendants(false).First(part => part.Name == "BuyButton"));
        stage.Advance(1);
    }

    private void Open()
    {
        // The button is there only when the lobby shows the season. Afterwards the season's popup
        // is left open, and callers tap on in it.
        Await(() => play.Find("season_pass") != null);
        stage.Advance(1);
        Tap("season_pass");
        Await(() => IsShown(POPUPS.TOKKARA_PASS_POPUP));
        stage.Advance(1);
        // The first time it says how points are earned.
        if (IsShown(POPUPS.TOKKARA_PASS_INFO_POPUP)) PopupController.Instance.TryClosingActivePopup();
        stage.Advance(5);
    }

    [Fact]
    public void The_fifth_place_for_chests_says_what_opens_it()
    {
        Begin();
        void Press()
        {
            PopupController.Instance.HideAllActivePopups();
            MoreChestSlots? place = null;
            // The place is looked up anew for each press, because the lobby may have built it
            // again since the last one.
            Await(() => (place = ActionController.Instance.GetLobbyComponentHolder()!.Object.GetComponentInChildren<MoreChestSlots>()) != null);
            stage.Advance(1);
            play.Tap(place!.Object);
            stage.Advance(1);
        }

        // Changed in the client's copy only, which is enough to see both answers: first the level
        // is too high for the player, then it isn't, and the press leads to the purchase.
        Season.unlockLevel = 5;
        Press();
        Assert.Contains("The season pass brings one more chest slot. It opens at level 5.", play.Texts);
        Season.unlockLevel = 1;
        Press();
        Assert.True(IsShown(POPUPS.DIAMOND_PASS_PURCHASE_POPUP));
    }

    [Fact]
    public void The_fifth_place_for_chests_goes_when_its_time_is_over()
    {
        Begin();
        static bool IsThere() => ChestController.Instance.getVictoryChestModule().SlotIds.Count == 5;
        Assert.False(IsThere());
        backend.Database.Change(() =>
        {
            var state = Service<PlayerStates>().Read<Backend.Chests.ChestsState>(Player.Pid);
            // The end is kept in milliseconds, one hour from now. The waits below stand on both
            // sides of it: 3500 seconds are too few, and 3500 + 101 = 3601 are just enough.
            state.slotUntil = Backend.ServerTime.Now.AddHours(1).ToUnixTimeMilliseconds();
            Service<PlayerStates>().Save(state);
        });
        TokkaraPassController.Instance.RefreshTokkaraPassData();
        Await(IsThere);
        stage.Advance(3500);
        Assert.True(IsThere());
        stage.Advance(101);
        Assert.False(IsThere());
    }

    [Fact]
    public void The_place_more_in_the_queue_goes_when_its_time_is_over()
    {
        Begin();
        static int Places() => UserController.Instance.User!.ChestQueue.Places;
        // The usual number is measured and not written down, so the test speaks of one place more,
        // whatever the queue's length is.
        var usual = Places();
        backend.Database.Change(() =>
        {
            var state = Service<PlayerStates>().Read<Backend.Chests.ChestsState>(Player.Pid);
            state.queueUntil = Backend.ServerTime.Now.AddHours(1).ToUnixTimeMilliseconds();
            Service<PlayerStates>().Save(state);
        });
        FetchReceipt();
        stage.Step(3500);
        Assert.Equal(usual + 1, Places());
        // 3601 seconds in all, one more than the hour that was granted.
        stage.Step(101);
        Assert.Equal(usual, Places());
    }

    [Theory]
    [InlineData("3", true), InlineData("4", false)]
    public void A_board_that_somebody_has_played_on_is_not_sold_beside_a_season_that_brings_it(string board, bool isOffered)
    {
        Begin();
        // The pack is told of once, as something met at the table, and contains board 4. It must
        // outlive the next fetch of the player's data, which doesn't mention it.
        BoardShowOffController.Instance.onBundlePackReceived(Engine.JSONNode.Parse("""{ "package_id": "met", "title_text": "T", "items": [{ "type": "board", "params": { "asset_id": "4" } }] }"""));
        bool IsOffered() => BundleController.Instance.BundleMetaPacks.Any(meta => meta.PackageId == "met");
        // Servers don't say it again.
        FetchExtended();
        Assert.True(IsOffered());
        Begin(first: $$"""{ "assets": { "reward": { "board": { "id": ["{{board}}"] } } } }""");
        // The number of tiers is the same as before, so the board in tier 1 is what shows that the
        // new season data has come. Board 4 takes the pack away, board 3 leaves it.
        Await(() => TokkaraPassController.Instance.FindTier(TokkaraPassReward.RewardType.board, board) == 1);
        Assert.Equal(isOffered, IsOffered());
    }

    [Fact]
    public void Points_come_from_games_and_each_tier_is_collected_once_on_each_track_although_answers_are_lost_and_the_server_ends()
    {
        Begin();
        ResultSteps.Run(new(new(), 1));
        // One game is 20 for playing, 50 for winning, 3 × 10 for pawns and 2 × 10 for captures, so
        // 120. Two make 240: two tiers, and 40 towards the third.
        Win(2);
        Await(() => play.Texts.Contains("+240"));
        Assert.Equal((240, 2), (Season.MilestoneProgress, Season.CurrentMilestone));
        Open();
        Assert.Equal("Collect 2 rewards", play.Find("CollectButton")!.GetComponent<Engine.Button>()!.Label!.Text);
        Lose(Path);
        // The place is remembered because the button may have changed or gone after the first tap,
        // and the second has to hit the same spot.
        var button = play.Find("CollectButton")!.Frame.Position;
        play.Tap(button);
        play.Tap(button);
        Await(() => Season.FreeRewardCollected == 2);
        stage.Advance(3);
        // 5000 and the free coins of both tiers, 1 + 2. The lost answer and the second tap have
        // added nothing.
        Assert.Equal((5003, 50), Purse);

        // Who buys the pass later gets the tiers that were reached before.
        Own("season_gold");
        RestartBackend();
        // Set to 0 so that the 1 expected below can only come from the refresh.
        UserController.Instance.User!.ChestQueue.maxChestQueueLen = 0;
        TokkaraPassController.Instance.RefreshTokkaraPassData();
        Await(() => Season.isPaidUser);
        // What lengthens the queue of chests tells of it.
        Assert.Equal(1, UserController.Instance.User!.ChestQueue.maxChestQueueLen);
        // Two gold rewards are waiting, for the tiers that were reached before the pass. The third
        // isn't ready, as owning a track doesn't replace reaching the tier.
        Assert.Equal((2, true, false),
            (TokkaraPassController.Instance.ReadyCount, Season.IsReady(SEASONREWARDS.GOLD, 2), Season.IsReady(SEASONREWARDS.GOLD, 3)));
        stage.Advance(1);
        play.Tap("CollectButton");
        Await(() => Season.TokkaraPassRewardCollected == 2);
        stage.Advance(3);
        // The gold track adds 100 + 200 to 5003.
        Assert.Equal((5303, 50), Purse);
        Assert.Equal(0, TokkaraPassController.Instance.ReadyCount);
        FetchReceipt();
        Assert.Equal((5303, 50), Purse);

        // The next tier costs cash once, and the 40 points on the way to it aren't lost.
        Tap("SkipButton");
        var skip = play.Find("SkipTierButton")!.Frame.Position;
        play.Tap(skip);
        play.Tap(skip);
        Await(() => !IsShown(POPUPS.TOKKARA_PASS_SKIP_TIER_POPUP));
        stage.Advance(3);
        // A tier of 100 points costs 10 cash at 10 points each, paid once though tapped twice. The
        // 240 points become 340: 300 fill the three tiers, and 40 count towards the lucky drop.
        Assert.Equal((3, 300, 40, (5303, 40)), (Season.CurrentMilestone, Season.MilestoneProgress, Season.luckyDrop!.progressPoints, Purse));

        // Who leaves the game open hears that a new day has begun.
        Assert.Equal(240, Season.dayProgress);
        // Thirteen hours stay within the 24 that this season still has, so it is the day that
        // changes and not the season.
        Backend.ServerTime.Ahead = TimeSpan.FromHours(13);
        FetchReceipt();
        Await(() => Season.dayProgress == 0);
    }

    [Fact]
    public void Who_has_come_to_the_end_hears_what_games_bring_for_the_lucky_drops()
    {
        Begin();
        Win(3);
        Await(() => Season.luckyDrop!.progressPoints == 60);
        // Makes the first three games the baseline, so that the result names what the next one
        // adds.
        TokkaraPassController.Instance.PointsBeforeGame = Season.PointsOfAll;
        ResultSteps.Run(new(new(), 1));
        // There are only two of them.
        Win(1);
        // The fourth game brings 120, but two drops of 50 take no more than 100 points. With 60
        // there already, 40 are left to count.
        Await(() => play.Texts.Contains("+40"));
    }

    [Fact]
    public void The_store_sells_the_passes_that_the_player_lacks()
    {
        Begin();
        void OpenStore()
        {
            Tap("store");
            PopupController.Instance.GetPopup(POPUPS.STORE_POPUP_NEW, true)!.GetComponent<BuyPopupnew>()!.ScrollTo("season_pass");
            stage.Advance(1);
        }

        OpenStore();
        Engine.SceneObject[] Offered() =>
            [.. PopupController.Instance.GetPopup(POPUPS.STORE_POPUP_NEW, true)!.GetComponentsInChildren<BuyPopupDiamondPassLayer>().Select(card => card.Object)];
        // Without a pass, both gold and diamond are for sale. With gold, one card is left, and
        // with diamond none.
        Assert.Equal(2, Offered().Length);
        play.Tap(Offered()[0].GetComponentsInChildren<Engine.Button>().Last().Object);
        stage.Advance(1);
        BuyGold();
        Tap("PayButton");
        // It leads to the season, and the store isn't in the way.
        Await(() => IsShown(POPUPS.TOKKARA_PASS_POPUP));
        Assert.Equal((true, false), (Season.isPaidUser, IsShown(POPUPS.STORE_POPUP_NEW)));
        PopupController.Instance.HideAllActivePopups();
        stage.Advance(1);
        OpenStore();
        Assert.Single(Offered());
        // The upgrade for owners of the gold pass, which takes away the last card in the store.
        Own("season_gold_to_diamond");
        TokkaraPassController.Instance.RefreshTokkaraPassData();
        Await(() => Season.isDiamondUser && Offered().Length == 0);
    }

    [Fact]
    public void A_season_ends_while_it_is_looked_at_and_what_was_not_collected_is_offered_until_it_is_taken_once()
    {
        const int minute = 60;
        Begin(endsIn: minute);
        Own("season_diamond");
        // Beyond the last tier 60 points are enough for one lucky drop.
        Win(3);
        Open();
        var ended = Season.eventId;
        // The server's clock is set ahead by hand, while the client's time runs with the stage.
        // Both have to pass the end, or one side would still be in the old season.
        Backend.ServerTime.Ahead = TimeSpan.FromSeconds(minute);
        stage.Advance(minute);
        Await(() => Season.eventId != ended);
        Await(() => !IsShown(POPUPS.TOKKARA_PASS_POPUP));
        // Points and passes don't go over into the next season, and what is left of the old one
        // isn't counted as ready in the new.
        Assert.Equal(("SEASON_DRAGON_PEAK", 0, false, 0),
            (Season.theme!.themeName, Season.MilestoneProgress, Season.isDiamondUser, TokkaraPassController.Instance.ReadyCount));

        // Who leaves before it's collected finds it after the next login.
        AwaitTurn(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP);
        Await(() => play.Texts.Contains("From last season"));
        // The coins are 1 + 2 + 3 free and 100 + 200 + 300 gold, so 606. The cash is 1 + 2 + 3
        // diamond and 7 for the lucky drop, so 13. The diamond pass brings the gold track, too.
        Assert.Superset(new HashSet<string> { "From last season", "606", "13" }, play.Texts.ToHashSet());
        PopupController.Instance.HidePopup(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP);
        RestartBackend();
        LoginController.Instance.ReloadGame();
        Await(() =>
        {
            // Offers come first.
            if (InLobby && !IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP)) PopupController.Instance.TryClosingActivePopup();
            return IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP);
        });
        // Closing the popup and logging in again has credited nothing: these are the amounts from
        // the start.
        Assert.Equal((5000, 50), Purse);
        stage.Advance(3);
        Lose(Path);
        var button = play.Find("CollectButton")!.Frame.Position;
        play.Tap(button);
        play.Tap(button);
        Await(() => !IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
        // 5000 + 606 and 50 + 13, once, in spite of the lost answer and two taps. The server is
        // asked as well, as the client alone could be wrong.
        Assert.Equal((5606, 63), Purse);
        Assert.Equal((5606, 63), (Service<PlayerStore>().Find(Player.Pid)!.Coins, Service<PlayerStore>().Find(Player.Pid)!.Cash));
        TokkaraPassController.Instance.RefreshTokkaraPassData();
        stage.Advance(2);
        Assert.False(IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
    }

    [Fact]
    public void What_a_season_has_left_flies_from_its_cards_and_only_its_chests_open_after_it()
    {
        Begin(endsIn: 60, first: """
            { "coins": 1, "assets": { "reward": { "dice": { "id": ["7"] } } }, "chests": { "reward": { "SILVER": { "count": 1 } } } }
            """);
        Win(3);
        Backend.ServerTime.Ahead = TimeSpan.FromMinutes(1);
        stage.Advance(60);
        AwaitTurn(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP);
        stage.Advance(3);
        Tap("CollectButton");
        Await(() => IsShown(POPUPS.CHEST_REWARD_POPUP) || IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        Assert.False(IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        // Closes what comes up, one popup after the other, until the rewards have been shown, and
        // makes sure on each try that the dice have no preview of their own.
        Await(() =>
        {
            Assert.False(IsShown(POPUPS.ASSET_PREVIEW_POPUP));
            PopupController.Instance.TryClosingActivePopup();
            return !DuzuRewardController.Instance.IsShowing;
        });
        // What the chest holds isn't fixed here, so the client's purse is compared with the
        // server's instead of with a number.
        Assert.Equal(Purse, (Service<PlayerStore>().Find(Player.Pid)!.Coins, Service<PlayerStore>().Find(Player.Pid)!.Cash));
    }

    [Fact]
    public void A_season_brings_its_scene_and_name_and_looks_like_any_other_when_they_are_damaged()
    {
        DuzuCache.IsAppFirstLaunchAfterInstall = false;
        // The bundles of the seasons are fetched from the backend of this test.
        ConstantsDuzu.AssetBundleBaseUrl = backend.Address + "/content/assets/bundles/";
        Begin();
        Await(() => TokkaraPassController.Instance.IsAssetDownloaded);
        stage.Advance(1);
        Assert.Contains("Lantern nights", play.Texts);
        // The next one is there before it begins.
        Await(() => AssetBundleManager.IsBundleOnDisk("season-dragon-peak", ThemeVersion));

        // A newer one that isn't what the server says it is.
        AssetBundleManager.Forget();
        // Takes the server's own data of the player and exchanges the config in it for one whose
        // bundle doesn't match its checksum. It goes to the client directly below, and the
        // season's id stays the same.
        var season = Service<Backend.Pass.Passes>().PassOf(Player.Pid);
        season.config = Engine.JSONNode.Parse($$"""
            { "version": 1, "data": { "{{Season.eventId}}": { "unlock_level": 1, "variants": { "2": { "tiers": { "0": {} },
              "theme": { "themeName": "SEASON_NEW", "bundle": "season-starfall", "version": {{ThemeVersion}}, "crc": 7 } } } } } }
            """);
        TokkaraPassController.Instance.SetTokkaraPassData(Engine.Records.Read<TokkaraPassData>(Engine.Records.ToNode(season)));
        // First wait for a download to begin, then for none to be left. The second condition alone
        // could be true before anything had started.
        Await(() => DownloadManager.Instance.InProgressDownloadsCount > 0);
        Await(() => DownloadManager.Instance.InProgressDownloadsCount == 0);
        // Without its bundle the season falls back to the general title.
        Assert.Equal(("SEASON_PASS", false), (TokkaraPassController.Instance.SeasonTitle, TokkaraPassController.Instance.IsAssetDownloaded));
    }

    [Fact]
    public void A_discount_from_a_tier_lowers_the_price_that_is_shown_and_asked()
    {
        Begin();
        // The perk is given on the server, so the client learns of it with the refresh. At 20
        // percent, the prices under that number in the content of the seasons apply.
        backend.Database.Change(() => Service<Backend.Rewards.Grants>()
            .Give(Player.Pid, "test",
                System.Text.Json.JsonSerializer.Deserialize<Backend.Rewards.Reward>("""{ "perk": { "perks": [2], "meta": { "2": { "offerPercent": 20 } } } }""",
                    System.Text.Json.JsonSerializerOptions.Web)!));
        TokkaraPassController.Instance.RefreshTokkaraPassData();
        Await(() => Season.OfferPercent == 20);
        stage.Advance(1);
        Assert.Contains("−20%", play.Texts);
        Open();
        play.Tap("PriceButton");
        stage.Advance(1);
        // The button asks the lowered price, and the full one stands beside it, crossed out. The
        // product that is paid must have the same lowered price, which is checked next.
        Assert.Equal(("$7.99", "$9.99"), (play.Find("BuyButton")!.GetComponent<Engine.Button>()!.Label!.Text, play.Text("CutPriceText")));
        var product = PaymentController.Instance.Products[Season.PriceOf(SEASONREWARDS.DIAMOND).pkgId];
        Assert.Equal([639, 7.99], product.price);
        // The diamond pass that was on offer is now owned, so the popup that sells it has to go by
        // itself.
        Own(product.pkg_id);
        TokkaraPassController.Instance.RefreshTokkaraPassData();
        Await(() => Season.isDiamondUser);
        Assert.False(IsShown(POPUPS.TOKKARA_PASS_PURCHASE_POPUP));
    }

    /// <summary>Whoever pays for what they see must get it: neither a price nor a reward outlives the season.</summary>
    [Fact]
    public void No_popup_of_a_season_outlives_it_nor_sells_the_next_one()
    {
        const int minute = 60;
        DuzuCache.TokkaraPassFirstVist = true;
        foreach (var popup in new[]
        {
            POPUPS.TOKKARA_PASS_PURCHASE_POPUP, POPUPS.DIAMOND_PASS_PURCHASE_POPUP, POPUPS.DIAMONDPASS_VALUE_POPUP,
            POPUPS.TOKKARA_PASS_SKIP_TIER_POPUP, POPUPS.TOKKARA_PASS_INFO_POPUP, POPUPS.GOLDPASS_NEW_SEASON_POPUP,
            POPUPS.TEST_CHECKOUT_POPUP,
        })
        {
            // The round before has left the server's clock a minute ahead. Without this, the new
            // season would be measured from there.
            Backend.ServerTime.Ahead = TimeSpan.Zero;
            Begin(endsIn: minute);
            // Until then it's the one that followed the last.
            Await(() => (Season.endTime - Engine.Clock.UtcNow).TotalSeconds is > minute / 4 and <= minute + 1);
            Open();
            var (ended, cash) = (Season.eventId, Player.Cash);
            // These need to know which pass they sell and so have an action of their own. The
            // checkout is reached from the purchase popup, by way of BuyGold.
            if (popup == POPUPS.TOKKARA_PASS_PURCHASE_POPUP || popup == POPUPS.DIAMOND_PASS_PURCHASE_POPUP || popup == POPUPS.TEST_CHECKOUT_POPUP)
                ActionShowTokkaraPassPurchasePopup.Create("test", popup == POPUPS.TOKKARA_PASS_PURCHASE_POPUP).RunAction();
            else ActionShowPopup.Create(popup).RunAction();
            stage.Advance(1);
            if (popup == POPUPS.TEST_CHECKOUT_POPUP) BuyGold();
            Assert.True(IsShown(popup));
            Backend.ServerTime.Ahead = TimeSpan.FromSeconds(minute);
            stage.Advance(minute);
            Assert.False(IsShown(popup), POPUPS.PathOf(popup));
            Await(() => Season.eventId != ended);
            Assert.False(IsShown(POPUPS.TOKKARA_PASS_POPUP));
            // The end has cost nothing, and neither the pass nor a tier was carried into the new
            // season.
            Assert.Equal((cash, false, 0), (Player.Cash, Season.isPaidUser, Season.CurrentMilestone));
        }
    }

    [Theory, InlineData(720, 1280, 1600, 900), InlineData(1600, 900, 720, 1280)]
    public void A_window_can_change_its_shape_as_a_session_ends(int width, int height, int newWidth, int newHeight)
    {
        stage.WidthFor = Engine.CanvasScaleController.ReferenceWidth;
        stage.Fit(new(width, height));
        Begin(tiers: 10);
        Open();
        // Failures are counted before and compared after, so ones from earlier don't matter here.
        // The window changes directly after the reload begins, before the stage has taken another
        // step.
        var failures = Log.Failures;
        LoginController.Instance.ReloadGame();
        stage.Fit(new(newWidth, newHeight));
        stage.Advance(.1);
        Assert.Equal(failures, Log.Failures);
    }

    [Fact]
    public void All_that_a_pass_brings_is_seen_in_a_broad_window()
    {
        stage.WidthFor = Engine.CanvasScaleController.ReferenceWidth;
        stage.Fit(new(1920, 1010));
        Levels.Reach(backend, 20);
        // Here the season is the server's own and not one from Begin, since its tiers bring enough
        // different things to fill the popup.
        BeginAnew();
        Await(() => TokkaraPassController.Instance.TokkaraPassData is { LastTier: > 0 });
        Win(10);
        PopupController.Instance.HideAllActivePopups();
        ActionShowTokkaraPassPurchasePopup.Create("test", true).RunAction();
        stage.Advance(1);
        play.KeepPicture("pass-offer");
        var cards = PopupController.Instance.Foremost!.GetComponentsInChildren<GenericRewardIconCard>(false).Select(card => card.Frame.WorldBounds).ToArray();
        // With few cards or none, the check for overlaps would pass without having looked at much.
        Assert.True(cards.Length > 20, $"{cards.Length}");
        // A card overlaps itself, so one hit is normal, and a second means that another card lies
        // on it.
        Assert.DoesNotContain(cards, card => cards.Count(card.Overlaps) > 1);
    }

    [Fact]
    public void What_was_collected_is_seen_to_be_so_when_the_window_has_changed()
    {
        stage.WidthFor = Engine.CanvasScaleController.ReferenceWidth;
        Begin();
        Win(3);
        Await(() => TokkaraPassController.Instance.ReadyCount > 0);
        Open();
        // Changes the window, lets the popup settle and counts the free rewards whose text is
        // shown.
        int OfferedIn(int width, int height)
        {
            stage.Fit(new(width, height));
            stage.Advance(1);
            play.KeepPicture($"pass-{width}");
            return play.All<Label>("FreeRewardText").Length;
        }
        // The operands are evaluated from left to right, so the window goes from broad to narrow.
        // After collecting, the order is turned round, and the first look is at the shape that the
        // rewards were collected in.
        Assert.Equal((3, 3), (OfferedIn(1920, 1010), OfferedIn(720, 1280)));
        play.Tap("CollectButton");
        Await(() => TokkaraPassController.Instance.ReadyCount == 0);
        stage.Advance(3);
        Assert.Equal((0, 0), (OfferedIn(720, 1280), OfferedIn(1920, 1010)));
    }

    [Fact]
    public void Nobody_pays_for_a_tier_of_a_season_that_they_have_not_seen()
    {
        Begin(endsIn: 60);
        Win(1);
        Open();
        Tap("SkipButton");
        Backend.ServerTime.Ahead = TimeSpan.FromMinutes(1);
        // A friend looks at the player's card before they hear of the new season.
        backend.Database.Change(() => Service<Backend.Pass.Passes>().Enter(Player.Pid));
        play.Tap("SkipTierButton");
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("SEASON_IS_OVER")));
        // The price shown belonged to a tier of the old season, and the server already had the
        // player in the new one. The cash is untouched.
        Assert.Equal(50, Service<PlayerStore>().Find(Player.Pid)!.Cash);
    }

    [Fact]
    public void The_season_opens_at_the_next_reward_and_rewards_of_a_pass_lead_to_it()
    {
        Begin(tiers: 10);
        Win(9);
        // Nine games are worth 1080 points, of which the day's limit lets 1000 count: exactly ten
        // tiers.
        Await(() => Season.CurrentMilestone == 10);
        stage.Advance(3);
        Open();
        Tap("CollectButton");
        Await(() => Season.FreeRewardCollected == 10);
        stage.Advance(4);
        var list = stage.Scenes.FindComponents<CellList>().First(list => list.Object.IsActive);
        // The first card is out of sight, because the list has opened further down, where the next
        // reward was.
        Assert.DoesNotContain(list.Visible, card => card.Index == 0);
        play.Tap(play.Find("verticalScrollRect")!.Descendants(false).Last(part => part.Name == "paidUserCard"));
        stage.Advance(1);
        Assert.True(IsShown(POPUPS.STORE_ASSET_PREVIEW_POPUP));
        Tap("BuyButton");
        Assert.True(IsShown(POPUPS.DIAMOND_PASS_PURCHASE_POPUP));
        BuyGold();
        Tap("PayButton");
        Await(() => Season.isPaidUser);
        // With the gold pass, rewards from the first tier on can be collected, so the list goes
        // back to its beginning.
        Await(() => list.Visible.Any(card => card.Index == 0));
    }

    [Fact]
    public void Whoever_has_come_far_hears_what_a_pass_would_add_after_collecting_and_can_have_it()
    {
        Begin(tiers: 10);
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_GOLDPASS_VALUE_POPUP, 3);
        // A day brings a thousand points at most.
        Win(9);
        Await(() => Season.CurrentMilestone == 10);
        // What the games have brought flies past the button.
        stage.Advance(3);
        Open();
        Tap("CollectButton");
        Await(() => Season.FreeRewardCollected == 10);
        stage.Advance(4);
        // The offer waits for the season's popup to be closed and doesn't cover what was just
        // collected.
        Assert.False(IsShown(POPUPS.DIAMONDPASS_VALUE_POPUP));
        PopupController.Instance.TryClosingActivePopup();
        Await(() => IsShown(POPUPS.DIAMONDPASS_VALUE_POPUP));
        stage.Advance(1);
        Tap("ActivateBtn");
        BuyGold();
        Tap("PayButton");
        Await(() => Season.isPaidUser);
        Await(() => !IsShown(POPUPS.DIAMONDPASS_VALUE_POPUP) && !IsShown(POPUPS.DIAMOND_PASS_PURCHASE_POPUP));
    }

    [Fact]
    public void A_friends_pass_is_worth_a_present_once()
    {
        var (friend, _) = Service<PlayerStore>().Create("", 0);
        backend.Database.Change(() => Service<Backend.Friends.Friendships>().Befriend(friend.Pid, Player.Pid));
        Begin();
        // Gives the friend the gold pass on the server. The client hears of it through its list of
        // friends, which is why that is refreshed next.
        backend.Database.Change(() => Service<Backend.Pass.Passes>().Own(friend.Pid, Backend.Pass.Track.Gold));
        FriendController.Instance.Refresh();
        Await(() => TokkaraPassController.Instance.GetFriendWhoBoughtDiamond() != null);
        // Shows the popup in the way the lobby would, and taps its button. What follows depends on
        // the answer that the test has arranged before.
        void Claim()
        {
            new DiamondPassFriendRewardLobbyAutoShow().GetPopUp(popup => PopupController.Instance.ShowPopup(popup));
            stage.Advance(1);
            Tap("ClaimBtn");
        }

        // Who is called away hasn't said no.
        new DiamondPassFriendRewardLobbyAutoShow().GetPopUp(popup => PopupController.Instance.ShowPopup(popup));
        stage.Advance(1);
        PopupController.Instance.HideAllActivePopups();
        stage.Advance(1);
        // Who is refused isn't asked to buy one, too.
        Refuse("/user/tokkarapass/claimFriendReward", "SOMETHING_WENT_WRONG");
        Claim();
        Await(() => !IsShown(POPUPS.DIAMONDPASS_FRIEND_REWARD_POPUP));
        stage.Advance(1);
        Assert.False(IsShown(POPUPS.DIAMOND_PASS_PURCHASE_POPUP));
        PopupController.Instance.HideAllActivePopups();
        Refuse("/user/tokkarapass/claimFriendReward", null);
        Lose("/user/tokkarapass/claimFriendReward");
        Claim();
        // 300 coins for the present, once, although the answer to the first claim was lost.
        Await(() => Player.Coins == 5300);
        Assert.Null(TokkaraPassController.Instance.GetFriendWhoBoughtDiamond());
        TokkaraPassController.Instance.RefreshTokkaraPassData();
        // The client had struck the friend off by itself. The refresh shows that the server has
        // written it down, too.
        Await(() => Season.friendRewardCollected.Contains(friend.Pid));
    }

    [Fact]
    public void A_pass_that_a_friend_had_in_the_season_before_promises_nothing_in_this_one()
    {
        const int minute = 60;
        var (friend, _) = Service<PlayerStore>().Create("", 0);
        backend.Database.Change(() => Service<Backend.Friends.Friendships>().Befriend(friend.Pid, Player.Pid));
        Begin(endsIn: minute * 5);
        // The pass is entered for the season that the server is in when this is called, so the
        // second call below buys the next one.
        void Buy() => backend.Database.Change(() => Service<Backend.Pass.Passes>().Own(friend.Pid, Backend.Pass.Track.Gold));
        Buy();
        FriendController.Instance.Refresh();
        Await(() => TokkaraPassController.Instance.GetFriendWhoBoughtDiamond() != null);
        var ended = Season.eventId;
        Backend.ServerTime.Ahead = TimeSpan.FromMinutes(5);
        stage.Advance(minute * 5);
        Await(() => Season.eventId != ended);
        // The friend is still in the list, but the pass that made them count has ended with its
        // season.
        Assert.Null(TokkaraPassController.Instance.GetFriendWhoBoughtDiamond());
        Buy();
        Await(() => TokkaraPassController.Instance.GetFriendWhoBoughtDiamond() != null);
    }

    [Fact]
    public void What_was_collected_while_the_server_told_of_the_season_isnt_offered_again()
    {
        Begin();
        Win(1);
        Await(() => Season.CurrentMilestone == 1);
        Open();
        var late = Delay("/user/tokkarapass/data");
        Log.Watch(TokkaraPassController.Instance.RefreshTokkaraPassData());
        // The server has composed its answer by now, from a time when nothing was collected. Held
        // back until after the tap, it brings old data to a client that knows better.
        Await(() => late.IsGiven);
        Tap("CollectButton");
        Await(() => Season.FreeRewardCollected > 0);
        var collected = Season.FreeRewardCollected;
        late.Arrive();
        Await(AllIsAnswered);
        stage.Advance(1);
        // Taking in the late answer may lead to a further call on the next step, so the wait is
        // repeated before the count is compared.
        Await(AllIsAnswered);
        Assert.Equal(collected, Season.FreeRewardCollected);
    }

    [Fact]
    public void A_pass_that_was_bought_stays_though_an_earlier_press_is_answered_after_it()
    {
        Begin();
        Win(1);
        Await(() => Season.CurrentMilestone == 1);
        Open();
        var late = Delay(Path);
        play.Tap("CollectButton");
        // The answer to the tap was written before the pass was bought, and so speaks of a player
        // without one. When it arrives, its collected tier has to count, but not its word on the
        // pass.
        Await(() => late.IsGiven);
        ActionShowTokkaraPassPurchasePopup.Create("test", isDiamond: false).RunAction();
        stage.Advance(1);
        BuyGold();
        Tap("PayButton");
        Await(() => Season.isPaidUser);
        late.Arrive();
        Await(() => Season.FreeRewardCollected == 1);
        Assert.Equal((true, "gold"), (Season.isPaidUser, TokkaraPassController.Instance.NameInGoldEnabled));
    }

    [Fact]
    public void Two_tiers_that_are_tapped_are_collected_one_after_the_other_and_each_is_seen_once()
    {
        Begin(first: """{ "assets": { "reward": { "dice": { "id": ["4"] } } } }""");
        Win(2);
        Await(() => Season.CurrentMilestone == 2);
        Open();
        var late = TapTwoTiers();
        late.Arrive();
        Await(() => Season.FreeRewardCollected == 2);
        Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        Await(AllIsAnswered);
        // The title of the dice must occur exactly once among the texts of the grant, which would
        // fail if both answers showed it.
        Assert.Single(CollectGrant(), text => text == LanguageManager.Instance.GetText(InventoryController.Instance.FindCard("dice_4")!.Item.Title));
        stage.Advance(3);
        // The first tier brings dice and no coins, so only the 2 coins of the second are added to
        // 5000.
        Assert.Equal((2, 5002, false), (Season.FreeRewardCollected, Player.Coins, IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP)));
    }

    /// <summary>The popup with the reward would cover the game.</summary>
    [Fact]
    public void A_tier_that_still_waits_when_a_game_begins_is_there_after_it()
    {
        Begin();
        Win(2);
        Await(() => Season.CurrentMilestone == 2);
        Open();
        var late = TapTwoTiers();
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
        Await(() => SceneController.Instance.IsInGame() && GameController.Instance.IsActive());
        late.Arrive();
        Await(() => Season.FreeRewardCollected > 0);
        GameController.Instance.ManualUserLeaveGame();
        Await(() => InLobby);
        Await(AllIsAnswered);
        // The tier that was already on its way is collected. The second was held back by the game
        // and still stands ready.
        Assert.Equal((1, 1), (Season.FreeRewardCollected, TokkaraPassController.Instance.ReadyCount));
    }

    private LateAnswer TapTwoTiers()
    {
        var late = Delay(Path);
        // The cards are gathered before the first tap, which might change the list.
        var tiers = PopupController.Instance.GetPopup(POPUPS.TOKKARA_PASS_POPUP, true)!.GetComponentsInChildren<TokkaraPassStageCard>()
            .Select(card => card.Object.FindDeep("freeUserCard")!).ToArray();
        // A tier is found by the number written on its card, not by its place in the list. The
        // first call is answered but held back when this returns, and the second tier is waiting
        // behind it.
        foreach (var tier in new[] { 1, 2 })
            play.Tap(tiers.First(card => card.GetComponentInParent<TokkaraPassStageCard>()!.Object.FindDeep("Number")!.GetComponent<Engine.Label>()!.Text == $"{tier}"));
        Await(() => late.IsGiven);
        return late;
    }

    [Fact]
    public void Nobody_pays_for_another_tier_than_they_see()
    {
        Begin();
        Open();
        Tap("SkipButton");
        // The same tier is bought as if on another device, which takes the cash from 50 to 40.
        // This client doesn't know of it and still offers tier 1.
        DoElsewhere("/user/tokkarapass/skipTier");
        play.Tap("SkipTierButton");
        ReadChange();
        // The tap asked for a tier that was reached already, so it took no cash. Once the client
        // has read the change, the next tap pays 10 for tier 2.
        Assert.Equal((40, 1), (Service<PlayerStore>().Find(Player.Pid)!.Cash, Season.CurrentMilestone));
        // Now it offers the second one.
        play.Tap("SkipTierButton");
        Await(() => Season.CurrentMilestone == 2);
        Assert.Equal(30, Service<PlayerStore>().Find(Player.Pid)!.Cash);
    }

    [Fact]
    public void After_the_last_lucky_drop_no_further_one_is_promised()
    {
        Begin();
        Win(3);
        Await(() => Season.luckyDrop!.progressPoints == 60);
        Open();
        // The texts on the screen are the larger set, in which both of these must be found. Of 360
        // points, 60 lie beyond the tiers: one drop for 50 and 10 towards the second, which needs
        // 40 more.
        Assert.Subset(play.Texts.ToHashSet(), new HashSet<string> { "40 points to the next chest", "One more, for 50 points" });
        PopupController.Instance.HideAllActivePopups();
        Win(1);
        // 180 points beyond the tiers would be enough for three drops, but the season has two.
        Await(() => Season.luckyDrop!.ClaimableRewardCount == 2);
        Open();
        Assert.Subset(play.Texts.ToHashSet(), new HashSet<string> { "All tiers reached", "You’ve got them all" });
    }

    [Fact]
    public void The_second_lucky_drop_comes_after_a_lost_answer()
    {
        Begin();
        Win(4);
        Await(() => Season.luckyDrop!.ClaimableRewardCount == 2);
        void Collect() => TokkaraPassController.Instance.ClaimLuckyDropReward(AnyButton);
        // Both are asked for at once, one after the other.
        GoUnheard(Path, Collect);
        TokkaraPassController.Instance.RefreshTokkaraPassData();
        // One of the two was given though its answer wasn't heard, and the refresh leaves the
        // other to be collected.
        Await(() => Season.luckyDrop!.ClaimableRewardCount == 1);
        Collect();
        // Both drops have been paid once each: 50 + 2 × 7.
        Await(() => Service<PlayerStore>().Find(Player.Pid)!.Cash == 64);
    }
}
