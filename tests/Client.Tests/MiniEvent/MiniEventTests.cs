/*
 * Plays the mini event with client and back end together: setting out, earning keys in games,
 * collecting rewards, buying boosts, and what is left when the event ends. Begin puts in a small
 * event with known numbers and has to run first, and SetOut unlocks it, since games played before
 * that bring no keys. Tests move the server's clock through ServerTime.Ahead, and most fetch a
 * receipt afterwards so that the client learns of it. Lost, late and repeated answers are staged
 * to show that rewards are paid once and that old news doesn't undo newer state.
 */
using Duzu.Backend.MiniEvent;

namespace Duzu.Tests;

public sealed class MiniEventTests : OnlineLobby
{
    /// <summary>Whether the server keeps silent about the event. Receipts tell of it, too.</summary>
    private volatile bool isSilent_;

    /// <summary>
    /// Null in place of the answer means that it doesn't arrive. Receipts are held back with the
    /// event's own call, as the client would otherwise learn of the event from them.
    /// </summary>
    protected override string? Deliver(string path, string answer) => path is "/user/getMiniEvents" or "/receipt/get" && isSilent_ ? null : answer;

    private static MiniEventController Events => MiniEventController.Instance;
    private long Coins => Service<PlayerStore>().Find(Player.Pid)!.Coins;

    /// <summary>A game brings three keys, a win four more. The first event has begun an hour ago, another one comes tomorrow.</summary>
    private void Begin(double hoursAgo = 1, int level = 4, int unlockLevel = 0)
    {
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "game", xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(level)));
        // Two wins are worth 8 keys, so one brings 4, and with the 3 for playing a won game makes
        // 7. The rewards stand at 3 and 14 keys, and the one at 14 is the chest.
        SetContent("miniKites", """
            { "theme": "mini-kites", "version": 1, "tasks": [{ "deed": "Play", "count": 1, "keys": 3 }, { "deed": "Win", "count": 2, "keys": 8 }],
              "rewards": [{ "keys": 3, "reward": { "coins": 7 } }, { "keys": 14, "reward": { "coins": 100 } }] }
            """);
        // The event lasts six hours from hoursAgo, so by default five are left, and the next
        // begins a day after this one. A negative hoursAgo puts the beginning in the future.
        SetContent("miniEvents", $$"""
            { "begins": "{{Calendar.Now.AddHours(-hoursAgo):O}}", "hours": 6, "everyDays": 1, "announcedHours": 2, "unlockLevel": {{unlockLevel}},
              "boost": { "factor": 2, "minutes": 30, "clips": 1, "cash": [4] }, "bonus": { "clips": 1, "keys": 5 }, "order": ["miniKites"] }
            """);
        DuzuCache.IsAppFirstLaunchAfterInstall = false;
        // The level was given directly above. Marking it as celebrated keeps it from being treated
        // as newly reached.
        DuzuCache.CelebratedLevel = level;
        // The address has to be known before the receipt comes, as the event's theme is then
        // loaded from it and awaited.
        ConstantsDuzu.AssetBundleBaseUrl = backend.Address + "/content/assets/bundles/";
        FetchReceipt();
        Await(() => Events.Theme.AssetBundleLoaded);
        stage.Advance(1);
    }

    /// <summary>
    /// Opens the event from the lobby and unlocks it. It returns with the task popup open, which
    /// tests that go on to other popups close again.
    /// </summary>
    private void SetOut()
    {
        Await(() => play.Find("mini_event") != null);
        Tap("mini_event");
        Tap("UnlockButton");
        Await(() => IsShown(POPUPS.MINI_EVENT_TASK_POPUP));
        stage.Advance(1);
    }

    [Fact]
    public void Who_could_not_be_told_of_the_event_asks_again()
    {
        Begin();
        SetOut();
        isSilent_ = true;
        _ = Events.GetMiniEvents();
        Await(() => play.Find("RetryBtn") != null);
        Assert.Null(play.Find("CollectButton"));
        Tap("RetryBtn");
        // The button first waits for an answer and then gives up, since the server is still
        // silent. Seeing both states proves that the tap asked again.
        foreach (var waits in new[] { true, false }) Await(() => play.Find<Engine.Button>("RetryBtn").IsWaiting == waits);
        isSilent_ = false;
        Tap("RetryBtn");
        Await(() => play.Find("CollectButton") != null);
    }

    [Fact]
    public void Games_lead_from_reward_to_reward_and_each_is_paid_once()
    {
        Begin();
        LoseGames(1);
        // Nobody has set out yet.
        Assert.Equal(0, Events.Data.MilestoneProgression);
        SetOut();
        LoseGames(1);
        Await(() => Events.Data.MilestoneProgression == 3);
        stage.Advance(1);
        var before = Coins;
        // The server has paid, but its answer is lost. The 7 coins must have come once although
        // the client has to ask again.
        Lose("/user/collectMiniEvents");
        Tap("CollectButton");
        Await(() => Events.Collected == 1);
        Assert.Equal(before + 7, Coins);
        RestartBackend();
        // The chest is all there is: further games bring nothing.
        WinGames(4);
        // After the lost game's 3 keys, four wins at 7 each would make 31. The progress stops at
        // 14, the last reward.
        Assert.Equal((14, true), (Events.Data.MilestoneProgression, Events.claimableState));
        stage.Advance(3);
        Tap("CollectButton");
        Await(() => Events.Data.isChestCollected);
        Await(() => !IsShown(POPUPS.MINI_EVENT_TASK_POPUP));
        Assert.Equal(before + 107, Coins);
        Await(() => play.Find("mini_event") == null);
    }

    /// <summary>
    /// The player is at level 12, so an event that opens at 15 shows its locked entry with that
    /// level, and one that opens at 5 shows the real one. The daily challenge gets the same limit
    /// and has to behave alike.
    /// </summary>
    [Theory, InlineData(15), InlineData(5)]
    public void The_back_end_says_which_level_opens_it(int unlockLevel)
    {
        SetContent("dailyChallenge", QuietDays.Shipped("dailyChallenge").Replace("\"unlockLevel\": 4", $"\"unlockLevel\": {unlockLevel}"));
        Begin(level: 12, unlockLevel: unlockLevel);
        BeginAnew();
        var isOpen = unlockLevel <= 12;
        foreach (var name in new[] { "mini_event", "daily_challenge" })
        {
            Assert.Equal(isOpen, LobbyEntries.Find(name).IsThere());
            var closed = (EventHubUI)LobbyEntries.Find(name + "_locked");
            Assert.Equal((!isOpen, unlockLevel), (closed.IsThere(), closed.LevelLock!()));
        }
    }

    [Fact]
    public void Its_coins_follow_the_players_level()
    {
        // The second one: the first has come to a beginner.
        Begin(hoursAgo: 25, level: 8);
        SetOut();
        LoseGames(1);
        Await(() => Events.Data.MilestoneProgression == 3);
        stage.Advance(1);
        var before = Coins;
        Tap("CollectButton");
        Await(() => Events.Collected == 1);
        // The content says 7 coins, and at level 8 they have become 10.
        Assert.Equal(before + 10, Coins);
    }

    [Fact]
    public void What_nobody_has_collected_waits_when_the_event_is_over()
    {
        Begin();
        SetOut();
        Tap("CloseButton");
        LoseGames(1);
        // The event began an hour ago and lasts six, so seven hours more are well past its end.
        Backend.ServerTime.Ahead = TimeSpan.FromHours(7);
        var before = Coins;
        FetchReceipt();
        // The progress belongs to the event that is over. What it earned is no longer found here
        // but in the popup for uncollected rewards.
        Assert.Equal((0, false), (Events.Data.MilestoneProgression, Events.IsMiniEventsUnlocked));
        AwaitTurn(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP);
        stage.Advance(2);
        Tap("CollectButton");
        Await(() => Coins == before + 7);
    }

    [Fact]
    public void Who_sits_in_the_lobby_as_the_event_ends_is_offered_what_was_ready()
    {
        Begin(hoursAgo: 5);
        SetOut();
        Tap("CloseButton");
        LoseGames(1);
        Backend.ServerTime.Ahead = TimeSpan.FromHours(1.1);
        // 3960 seconds are the same 1.1 hours by which the server's clock was moved, and one hour
        // was left. No receipt is fetched here: the client has to notice the end by itself.
        stage.Step(3960);
        AwaitTurn(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP);
    }

    [Fact]
    public void Keys_that_are_too_many_come_as_coins()
    {
        Begin();
        SetOut();
        backend.Database.Change(() =>
        {
            // 12 keys and then 45 make 57, of which the event can hold 14. The other 43 are not
            // lost but turn up in the player's coins.
            Service<MiniEvents>().GiveKeys(Player.Pid, 12);
            Service<Grants>().Give(Player.Pid, "order", Reward.Parse("""{ "miniEventKeys": 45 }"""));
        });
        Assert.Equal((14, 5430), (Service<MiniEvents>().EventOf(Player.Pid).MilestoneProgression, Coins));
    }

    [Fact]
    public void More_keys_for_half_an_hour_are_sold_only_while_there_is_half_an_hour()
    {
        // 5.4 of six hours are gone, which leaves 36 minutes and thus room for a boost of 30.
        Begin(hoursAgo: 5.4);
        SetOut();
        Assert.NotNull(play.Find("AdBoostButton"));
        // Seven minutes later 29 are left, less than a boost lasts, so neither the clip nor the
        // cash offer may remain.
        stage.Step(420);
        stage.Advance(2);
        Assert.Null(play.Find("AdBoostButton"));
        Assert.Null(play.Find("CashBoost"));
    }

    [Fact]
    public void A_result_tells_of_its_own_games_keys()
    {
        Begin();
        SetOut();
        var events = Service<MiniEvents>();
        var at = new PlayedAt(RuleType.CLASSIC, GameType.TYPE_1v1, 500);
        backend.Database.Change(() =>
        {
            // That one was left.
            events.Count(Player.Pid, at, (QuestDeed.Play, 1));
            // Begins the count of keys for the next game anew. Without it the result would also
            // tell of the keys from the game that was left.
            events.BeginGame(Player.Pid);
        });
        var game = new GameResult(Player.Pid, at.Rule, at.Type, 0, 0, false, 0) { Bet = at.Bet };
        backend.Database.Change(() =>
        {
            events.Count(Player.Pid, at, (QuestDeed.Play, 1));
            events.End(game);
        });
        // The same game was counted twice, but the result speaks of the second one alone. The
        // value is a float, hence the rounding.
        Assert.Equal(5, MathF.Round(game.Win.EventsMultiplierPacket!["ME"].finalValue));
    }

    [Fact]
    public void What_is_collected_just_as_the_event_ends_is_paid()
    {
        Begin();
        SetOut();
        LoseGames(1);
        stage.Advance(3);
        var before = Coins;
        // With the hour already gone this makes 6.01 hours, just past the end. The client still
        // shows the reward as ready, and the server has to pay it all the same.
        Backend.ServerTime.Ahead = TimeSpan.FromHours(5.01);
        Tap("CollectButton");
        Await(() => Coins == before + 7);
    }

    [Fact]
    public void What_is_left_is_offered_as_what_it_is()
    {
        Begin();
        // One game brings 3 keys and so reaches all three rewards at once: a booster, coins and
        // two chests. That gives the popup one of each kind to show.
        SetContent("miniKites", """
            { "theme": "mini-kites", "version": 1, "tasks": [{ "deed": "Play", "count": 1, "keys": 3 }],
              "rewards": [{ "keys": 1, "reward": { "boosters": { "reward": { "0": { "quantity": 1 } } } } }, { "keys": 2, "reward": { "coins": 7 } },
                { "keys": 3, "reward": { "chests": { "reward": { "BRONZE": { "count": 2 } } } } }] }
            """);
        // The first event had begun with the old rewards, so it is begun again to take up the new
        // ones.
        BeginAgain("miniEvents");
        SetOut();
        Tap("CloseButton");
        LoseGames(1);
        Backend.ServerTime.Ahead = TimeSpan.FromHours(7);
        FetchReceipt();
        AwaitTurn(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP);
        stage.Advance(2);
        play.KeepPicture("left");
        var texts = PopupController.Instance.GetPopup(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP, true)!.GetComponentsInChildren<Engine.Label>()
            .Where(label => label.Object.IsActive).Select(label => label.Text).ToHashSet();
        Assert.Superset(new HashSet<string> { "x2", "XP booster", "7" }, texts);
        // What is left is told anew while the first part is on its way.
        var money = Delay("/user/collectMiniEvents");
        Tap("CollectButton");
        Await(() => money.IsGiven);
        FetchReceipt();
        money.Arrive();
        Await(() => !IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
        // Nothing may stay behind on the server either, or the player would be offered it again.
        Assert.Empty(Service<Backend.Players.PlayerStates>().Read<Backend.MiniEvent.MiniEventState>(Player.Pid).left);
        stage.Advance(2);
        play.KeepPicture("left-collected");
    }

    /// <summary>By then a receipt has told the game that the money has come.</summary>
    [Fact]
    public void All_that_is_left_comes_when_it_is_collected_again_after_a_lost_answer()
    {
        Begin();
        SetContent("miniKites", """
            { "theme": "mini-kites", "version": 1, "tasks": [{ "deed": "Play", "count": 1, "keys": 3 }],
              "rewards": [{ "keys": 1, "reward": { "coins": 7 } }, { "keys": 2, "reward": { "boosters": { "reward": { "0": { "quantity": 1 } } } } }] }
            """);
        SetOut();
        Tap("CloseButton");
        LoseGames(1);
        Backend.ServerTime.Ahead = TimeSpan.FromHours(7);
        FetchReceipt();
        AwaitTurn(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP);
        stage.Advance(2);
        var before = Coins;
        // The server pays the coins, but the client doesn't hear of it and keeps its popup. The
        // second tap has to bring the booster without paying the 7 coins again.
        GoUnheard("/user/collectMiniEvents", () => Tap("CollectButton"));
        FetchReceipt();
        Tap("CollectButton");
        Await(() => !IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
        Assert.Equal(before + 7, Coins);
        Assert.Empty(Service<Backend.Players.PlayerStates>().Read<Backend.MiniEvent.MiniEventState>(Player.Pid).left);
    }

    /// <summary>
    /// Both null and an empty object stand for a receipt that says nothing of the events. Neither
    /// may wipe out the data that the client already holds.
    /// </summary>
    [Theory, InlineData("null"), InlineData("{}")]
    public void A_receipt_without_the_events_leaves_them(string nothing)
    {
        Begin();
        var receipt = new ReceiptGetResponse();
        receipt.Deserialize(Engine.JSONNode.Parse($$"""{ "miniEventsData": {{nothing}}, "dailyChallengeData": {{nothing}} }"""));
        LoginSteps.Receipt.Run(receipt);
        Assert.True(Events.IsMiniEventRunning);
        Assert.True(DailyChallengeController.Instance.HasDailyChallengeData);
    }

    [Fact]
    public void A_clip_or_cash_doubles_what_games_bring_for_a_while()
    {
        Begin();
        SetOut();
        var cash = Player.Cash;
        Tap("AdBoostButton");
        stage.Advance(6);
        // Looks for the button inside the clip's popup, because the task popup beneath has a
        // CollectButton of its own.
        play.Tap(PopupController.Instance.GetPopup(POPUPS.HOUSE_AD_POPUP, true)!.FindDeep("CollectButton")!);
        Await(() => Events.IsBoosted);
        LoseGames(1);
        // The factor 2 turns the 3 keys for playing into 6.
        Assert.Equal(6, Events.Data.MilestoneProgression);
        // The boost lasts 30 minutes and has run out after 31. The one clip is used up, so the
        // next boost is offered for 4 cash.
        Backend.ServerTime.Ahead = TimeSpan.FromMinutes(31);
        FetchReceipt();
        Await(() => play.Find("CashBoost") != null);
        stage.Advance(1);
        Tap("CashBoost");
        Await(() => Events.IsBoosted);
        Await(() => Player.Cash == cash - 4);
    }

    [Fact]
    public void A_boost_from_a_clock_that_was_ahead_ends()
    {
        Begin();
        SetOut();
        backend.Database.Change(() =>
        {
            var state = Service<PlayerStates>().Read<MiniEventState>(Player.Pid);
            // An end a year ahead can't come from a boost of 30 minutes. The server has to take it
            // as no boost instead of doubling keys for a year.
            state.boostedUntil = Calendar.Now.AddYears(1).ToUnixTimeMilliseconds();
            Service<PlayerStates>().Save(state);
            Assert.False(Service<MiniEvents>().EventOf(Player.Pid).boostData.isBoosted);
        });
    }

    [Fact]
    public void The_table_shows_what_the_player_has_just_earned()
    {
        // The tray shows the most important event first.
        SetContent("dailyChallenge", QuietDays.Shipped("dailyChallenge").Replace("\"unlockLevel\": 4", "\"unlockLevel\": 40"));
        Begin();
        SetOut();
        Tap("CloseButton");
        JoinTable();
        PlayUntil(() => GameController.Instance.IsActive());
        Await(() => play.Texts.Contains("0/3"));
        stage.Advance(2);
        // The keys are counted on the server, and the news of it is handed to the client by hand,
        // as if it had come to the table.
        foreach (var news in Service<MiniEvents>().Count(Player.Pid, new(RuleType.CLASSIC, GameType.TYPE_1v1, 100), (QuestDeed.Play, 1)))
            Events.OnTaskProgress(news);
        // What comes within two seconds rises from the seat at once.
        Events.OnTaskProgress(new() { pid = Player.Pid, Progress = new() { miniEvents = new() { ["x"] = 2 } } });
        Await(() => play.Texts.Contains("3/3"));
        // The 3 keys from the game and the 2 that follow at once are shown as one sum, not as two
        // numbers.
        Await(() => play.Texts.Contains("+5"));
        Await(() => play.Find("tickmark") != null);
        // What is paid there is gone from the purse beside the seat.
        var me = GameController.Instance.GetMyPlayer()!;
        // Read at the table, because the seat keeps its own view of the purse, which has to fall
        // by the price of 4.
        var cash = me.Cash;
        Log.Watch(Events.GetBoosterOnCash(play.Find<Engine.Button>("Menubutton")));
        Await(() => me.Cash == cash - 4);
    }

    [Fact]
    public void What_makes_power_ups_free_during_a_game_costs_its_result_no_keys()
    {
        Begin();
        SetOut();
        Tap("CloseButton");
        JoinTable();
        PlayUntil(() => GameController.Instance.IsMyTurn());
        stage.Advance(2);
        Service<MiniEvents>().Count(Player.Pid, new(RuleType.CLASSIC, GameType.TYPE_1v1, 100), (QuestDeed.Play, 1));
        var me = GameController.Instance.GetMyPlayer()!;
        // Makes sure that power-ups cost something at first. Otherwise the wait for a price of
        // zero would prove nothing.
        Assert.NotEqual(0, me.PowerupPrice);
        backend.Database.Change(() =>
        {
            var state = Service<PlayerStates>().Read<Backend.PowerPlay.PowerPlayState>(Player.Pid);
            state.until = Backend.ServerTime.Now.ToUnixTimeSeconds() + 60;
            Service<PlayerStates>().Save(state);
        });
        GameController.Instance.sendFeatureActiveRequest("");
        Await(() => me.PowerupPrice == 0);
        // The game's 3 keys lie in the player's saved state and have to outlast the change that
        // made power-ups free, as the result is told from them.
        Assert.Equal(3, Service<PlayerStates>().Read<MiniEventState>(Player.Pid).keysInGame);
    }

    [Fact]
    public void A_link_opens_it_also_before_it_begins()
    {
        // The event begins in an hour and is announced two hours ahead, so there is something to
        // show but nothing to unlock yet.
        Begin(hoursAgo: -1);
        LinkRoutes.Follow(new Dictionary<string, string> { ["promo"] = "/feature/minievent" });
        stage.Advance(1);
        Assert.True(IsShown(POPUPS.MINI_EVENT_PROMO_POPUP));
        Assert.Contains("OK", play.Texts);
    }

    /// <param name="isOld">Whether the server is asked about the event before the player sets out, and answers after that.</param>
    [Theory, InlineData(false), InlineData(true)]
    public void Who_sets_out_comes_to_the_tasks_whatever_the_server_tells_meanwhile(bool isOld)
    {
        Begin();
        Await(() => play.Find("mini_event") != null);
        Tap("mini_event");
        var late = Delay(isOld ? "/user/getMiniEvents" : "/user/unlockMiniEvents");
        if (isOld) Log.Watch(Events.GetMiniEvents());
        else play.Tap("UnlockButton");
        // The server has written its answer, but it stays on its way until Arrive. The other call
        // is made and answered in between, so the two reach the client in the opposite order.
        Await(() => late.IsGiven);
        if (isOld) Tap("UnlockButton");
        else Log.Watch(Events.GetMiniEvents());
        Await(() => Events.IsMiniEventsUnlocked);
        stage.Advance(2);
        late.Arrive();
        Await(() => IsShown(POPUPS.MINI_EVENT_TASK_POPUP));
        Await(AllIsAnswered);
        stage.Advance(2);
        // An old answer that still calls the event locked must not lock it again, and a late
        // answer to unlocking must still lead to the tasks.
        Assert.True(Events.IsMiniEventsUnlocked && IsShown(POPUPS.MINI_EVENT_TASK_POPUP));
    }

    [Fact]
    public void Nobody_pays_for_another_boost_than_they_see()
    {
        Begin();
        // Without clips a boost costs cash from the start: 4 for the first and 6 for the second.
        ChangeContent("miniEvents", "\"clips\": 1, \"cash\": [4]", "\"clips\": 0, \"cash\": [4, 6]");
        FetchReceipt();
        SetOut();
        // The same player buys the first boost somewhere else. This client still shows the price
        // of 4, while the next boost costs 6.
        DoElsewhere("/user/buyMiniEventsBooster");
        Backend.ServerTime.Ahead = TimeSpan.FromMinutes(31);
        Tap("CashBoost");
        ReadChange();
        // The tap at the old price has bought nothing and the new price is shown. 46 is what the
        // purchase elsewhere left, and the next tap takes 6 of it.
        Assert.Equal((46, "6"), (Service<PlayerStore>().Find(Player.Pid)!.Cash, play.Text("CashBoostPrice")));
        Tap("CashBoost");
        Await(() => Events.IsBoosted);
        Assert.Equal(40, Service<PlayerStore>().Find(Player.Pid)!.Cash);
    }

    [Fact]
    public void The_next_reward_comes_after_a_lost_answer()
    {
        Begin();
        SetOut();
        LoseGames(1);
        Await(() => Events.claimableState);
        stage.Advance(1);
        GoUnheard("/user/collectMiniEvents", () => Tap("CollectButton"));
        WinGames(4);
        // One collected reward shows that the client has learnt of the payment it didn't hear
        // about. The chest can be claimed now, and the next tap must ask for that one.
        Await(() => Events is { Collected: 1, claimableState: true });
        stage.Advance(1);
        Tap("CollectButton");
        Await(() => Events.Data.isChestCollected);
    }

    [Fact]
    public void What_an_event_has_left_is_what_its_players_were_told()
    {
        Begin();
        SetOut();
        LoseGames(1);
        // The reward was reached when it was worth 7 coins. Changing the content afterwards must
        // not lower what the player is owed.
        ChangeContent("miniKites", "\"coins\": 7", "\"coins\": 1");
        Backend.ServerTime.Ahead = TimeSpan.FromDays(1);
        FetchReceipt();
        Assert.Equal(7, backend.Database.Change(() => Service<MiniEvents>().LeftOf(Player.Pid))!.coins);
    }
}
