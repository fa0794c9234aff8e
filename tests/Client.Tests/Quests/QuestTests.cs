/*
 * Plays the weekly quest with a client, a backend and content that the tests publish themselves.
 * Begin writes a quest of two milestones and a schedule that started 30 hours ago, then fetches a
 * receipt so that the client has it; Open brings up the popup, and SetOut does both and starts the
 * quest. Time moves in two ways: stage.Advance runs the client's, while Backend.ServerTime.Ahead
 * shifts the server's and is followed by a receipt to tell the client. The player begins with 5000
 * coins and 50 cash, on which the expected sums rest.
 */
using System.Globalization;
using Duzu.Backend.Quests;

namespace Duzu.Tests;

public sealed class QuestTests : OnlineLobby
{
    private static DuzuEvent Quest => QuestController.Instance.GetEventData();
    /// <summary>The number of the week's quest.</summary>
    private int week_;
    /// <summary>
    /// Enters the player on the server and counts what earlier quests have left there, so it tells
    /// what can still be claimed whatever the client shows.
    /// </summary>
    private int Left => Service<Database>().Change(() => Service<WeeklyQuests>().Enter(Player.Pid)).left.Count;

    /// <summary>Begins a quest with two milestones: one for two games, one for two wins and three games.</summary>
    private void Begin(string first = "Play", string more = "", int level = 1)
    {
        // The first milestone brings 1 + 10 coins, a dice and, with the pass, 20 cash; the second
        // 100 + 1000 coins and 7 cash, with 30 more for the pass. The caller can exchange the deed
        // of the very first task.
        SetContent("questHunt", $$"""
            { "name": "QUEST_HUNT", "story": "QUEST_HUNT_STORY", "theme": "", "milestones": [
              { "tasks": [{ "deed": "{{first}}", "count": 2, "reward": { "coins": 1 } }], "reward": { "coins": 10, "assets": { "reward": { "dice": { "id": ["9"] } } } },
                "passReward": { "cash": 20 } },
              { "tasks": [{ "deed": "Win", "count": 2, "reward": { "coins": 100 } }, { "deed": "Play", "count": 3, "reward": { "coins": 1000 } }], "reward": { "cash": 7 },
                "passReward": { "cash": 30 } }] }
            """);
        // With 20 hours between milestones and 30 gone, the second one's time has already come.
        // The quest lasts 160 of 168 hours, and the next starts after seven days. The text in more
        // is put in as it is, so it has to begin with a comma.
        SetContent("quests", $$"""
            { "begins": "{{Calendar.Now.AddHours(-30).ToString("O", CultureInfo.InvariantCulture)}}", "days": 7, "hours": 160, "hoursBetween": 20, "unlockLevel": {{level}},
              "skips": { "tasks": 1, "cash": [9, 4], "milestone": 12 }, "clip": { "minutes": 240, "pauseMinutes": 60 }, "passPrice": 2.99, "order": ["questHunt"]{{more}} }
            """);
        FetchReceipt();
        Assert.Equal(2, Quest.Milestones.Count);
        week_ = int.Parse(Quest.Id, CultureInfo.InvariantCulture);
    }

    /// <summary>
    /// Works from the lobby with other popups around: the tile is tapped only while none is active,
    /// since a popup would be in the way. It may be called when the quest is already open, and then
    /// only waits.
    /// </summary>
    private void Open()
    {
        Await(() => play.Find("quest") != null);
        // Tiles may still find their places.
        Await(() =>
        {
            stage.Advance(1);
            // What games have lent may be told of first.
            PopupController.Instance.HidePopup(POPUPS.RENT_ITEM_CONGO_POPUP);
            if (!IsShown(POPUPS.QUEST_POPUP) && !PopupController.Instance.IsAnyPopupActive()) Tap("quest");
            return IsShown(POPUPS.QUEST_POPUP);
        });
        stage.Advance(1);
    }

    [Fact]
    public void Who_is_away_is_reminded_of_what_waits_in_the_quest_and_comes_to_it_by_a_press()
    {
        TW.LocalNotif.Forget();
        // Finds a planned reminder by its text in the current language; null means that none is
        // planned.
        TW.LNStatus? Reminder(string token) =>
            TW.TWSDK.LNInstance is var all
                ? all.GetScheduledLocalNotifID().Select(id => all.GetLNInfoById(id)!)
                    .FirstOrDefault(planned => planned.message == LanguageManager.Instance.GetText(token))
                : null;
        Begin();
        Open();
        Assert.Null(Reminder("PENDING_TASK_TOKEN"));
        Tap("CollectButton");
        // Setting out plans both reminders. Once two games have finished the first task, the one
        // for pending tasks has to be gone and one for the time running out has to be there.
        Await(() => Reminder("PENDING_TASK_TOKEN") != null && Reminder("LAST_HOUR_TOKEN") != null);
        PopupController.Instance.HideAllActivePopups();
        LoseGames(2);
        Await(() => Reminder("TIME_RUNNING_TOKEN") != null);
        Assert.Null(Reminder("PENDING_TASK_TOKEN"));
        TW.TWSDK.Instance.OnNotificationPressed(Reminder("TIME_RUNNING_TOKEN")!);
        Await(() => IsShown(POPUPS.QUEST_POPUP));
    }

    /// <summary>
    /// Purses add experience rather than set a level, so the lowest experience that gives the level
    /// is looked up and the present amount taken off. First throws if no value below 100,000 fits.
    /// </summary>
    private void Rise(int level) =>
        backend.Database.Change(() => Service<Purses>()
            .Add(Player.Pid, "test",
                xp: Enumerable.Range(0, 100_000).First(xp => PlayerLevelsConfig.Shipped.GetLevelForXp(xp) == level) - Service<PlayerStore>().Find(Player.Pid)!.Xp));

    [Fact]
    public void Who_hasnt_the_level_yet_sees_what_there_is_to_win_and_sets_out_when_it_is_reached()
    {
        Begin(level: 4);
        // Below level 4 the way in is the entry quest_locked. The button that is dead now starts
        // the quest after a receipt has told the new level.
        LobbyEntries.All.Single(entry => entry.Name == "quest_locked").Press();
        Await(() => IsShown(POPUPS.QUEST_POPUP));
        stage.Advance(1);
        Assert.False(play.Find("CollectButton")!.GetComponent<Button>()!.Interactable);
        Rise(4);
        FetchReceipt();
        Tap("CollectButton");
        Await(() => Quest.HasUnlocked);
    }

    [Fact]
    public void A_quests_coins_follow_the_level_at_which_it_came_and_are_paid_as_promised()
    {
        string Promised() => $"{Service<Database>().Change(() => Service<WeeklyQuests>().QuestFor(Player.Pid)).newQuestRewards!.Single().Value[1][QuestPart.MilestoneReward]["coins"]}";
        Rise(5);
        Begin(more: """, "percentPerLevel": 50 """);
        // At level 5 the player is four levels above the first: 4 times 50 percent on top of 10
        // coins make 30. Level 9 would make 50, but the quest keeps the amount from the time it
        // came.
        Assert.Equal("30", Promised());
        Rise(9);
        Assert.Equal("30", Promised());
    }

    [Fact]
    public void Milestones_open_one_after_the_other_and_each_pays_once_although_answers_are_lost_and_the_server_ends()
    {
        Begin();
        Open();
        // Games before setting out leave no trace: it takes two more to finish the first
        // milestone.
        LoseGames(2);
        Assert.False(Quest.Milestones[0].IsAvailable);
        Tap("CollectButton");
        Await(() => Quest.HasUnlocked);
        LoseGames(2);
        Assert.Equal((true, true), (Quest.Milestones[0].HasCompletedAllTasks, Quest.Milestones[1].IsAvailable));

        Lose("/user/collectQuest");
        stage.Advance(1);
        // What the task brings, and what all of them do.
        Assert.Equal("Collect all", play.Find("CollectButton")!.GetComponent<Button>()!.Label!.Text);
        // The place is kept because the button may change or go after the first tap. The second
        // tap still lands there, and even with a lost answer it must not lead to a second payment:
        // 5000 + 1 + 10 stay 5011.
        var button = play.Find("CollectButton")!.Frame.Position;
        play.Tap(button);
        play.Tap(button);
        Await(() => Quest.Milestones[0].HasCollectedAllRewards);
        Await(AllIsAnswered);
        RestartBackend();
        FetchReceipt();
        Assert.Equal(5011, Service<PlayerStore>().Find(Player.Pid)!.Coins);
        Assert.True(InventoryController.Instance.IsInventoryIdOwned("dice", "9"));
        Assert.False(Quest.HasUncollectedRewards);
    }

    [Fact]
    public void The_stage_that_the_player_is_at_is_in_sight_also_when_the_quest_opens_for_the_first_time()
    {
        Begin();
        SetContent("questHunt", $$"""
            { "name": "QUEST_HUNT", "story": "QUEST_HUNT_STORY", "theme": "", "milestones": [{{string.Join(',', Enumerable.Repeat("""
            { "tasks": [{ "deed": "Play", "count": 2, "reward": { "coins": 1 } }], "reward": { "coins": 10 }, "passReward": { "cash": 20 } }
            """, 8))}}] }
            """);
        // With one hour between stages the eighth opens after 7 hours, so the time of all has come
        // 30 hours in. Twelve games then finish six stages of two games each.
        ChangeContent("quests", "\"hoursBetween\": 20", "\"hoursBetween\": 1");
        BeginAgain("quests");
        FetchReceipt();
        Log.Watch(QuestController.Instance.UpdateUnlockForEvent());
        Await(() => Quest.HasUnlocked);
        LoseGames(12);
        // Here stage is a milestone and hides the test's own stage. The rewards are taken outside
        // this client, so its popup is still unopened when it has to find stage 7.
        foreach (var stage in Quest.Milestones.Take(6))
            DoElsewhere("/user/collectQuestReward", new CollectQuestReward { task_id = $"{Quest.Id}_{stage.Id}_{QuestPart.MilestoneReward}" });
        BeginAnew();
        Assert.Equal(7, QuestController.Instance.GetLowestUncollectedMilestone().Id);
        Open();
        var (ladder, sign) = (play.Find("scrollRect")!.Frame.WorldBounds, play.Find("rewardLadderHorizontal")!.GetComponent<QuestRewardLayer2>()!.DayPointer);
        Assert.True(sign != null && ladder.Contains(sign.Position));
    }

    [Fact]
    public void What_a_quest_leaves_waits_for_the_player_and_the_next_one_begins()
    {
        Begin();
        Open();
        Tap("CollectButton");
        Await(() => Quest.HasUnlocked);
        LoseGames(2);
        WinGames(2);
        Backend.ServerTime.Ahead = TimeSpan.FromDays(7);
        FetchReceipt();
        // Games count for the milestone that is current: two lost ones finish the first, two won
        // ones give the second 2 of 2 wins but only 2 of 3 games. So three rewards are left, 1 +
        // 10 + 100 coins, which later turn 5000 into 5111.
        Assert.Equal(($"{week_ + 1}", false, 3), (Quest.Id, Quest.HasUnlocked, Left));
        PopupController.Instance.TryClosingActivePopup();
        RestartBackend();
        AwaitTurn(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP);
        stage.Advance(2);
        Lose("/user/collectQuest");
        var button = play.Find("CollectButton")!.Frame.Position;
        play.Tap(button);
        play.Tap(button);
        Await(() => !IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
        Assert.Equal((5111, 0), (Service<PlayerStore>().Find(Player.Pid)!.Coins, Left));
    }

    /// <summary>
    /// CollectButton starts a quest that hasn't been started and collects afterwards, so
    /// HasUnlocked has to be awaited before it is tapped again. The popup stays open for the
    /// caller.
    /// </summary>
    private void SetOut(string first = "Play")
    {
        Begin(first);
        Open();
        Tap("CollectButton");
        Await(() => Quest.HasUnlocked);
        // Its first tasks slide in.
        stage.Advance(1);
    }

    [Fact]
    public void What_is_being_collected_isnt_offered_on_its_stage_too()
    {
        SetOut();
        LoseGames(2);
        stage.Advance(1);
        // The answer is held back, so the server has dealt with the reward while the client
        // doesn't know yet. In that gap the stage's own button is tapped, and it must not offer
        // the same reward.
        var collected = Delay("/user/collectQuestReward");
        Tap("CollectButton");
        Await(() => collected.IsGiven);
        Tap("MilestoneFreeCollectBtn");
        collected.Arrive();
        Await(() => Quest.Milestones[0].HasCollectedAllRewards);
        Assert.False(IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void What_is_collected_in_a_game_counts_at_the_table_and_who_leaves_meanwhile_has_it_too(bool leaves)
    {
        SetOut();
        LoseGames(2);
        Tap("BackBtn");
        stage.Advance(1);
        JoinTable();
        PlayUntil(() => GameController.Instance.IsActive());
        stage.Advance(1);
        var seat = GameController.Instance.Game!.GetMyPlayer()!;
        // Joining costs 100 of the 5000 coins. The task's coin must reach the seat as well as the
        // purse: 4900 + 1.
        Assert.Equal(4900, seat.Coins);
        ActionShowPopup.Create(POPUPS.QUEST_POPUP).RunAction();
        stage.Advance(1);
        play.Tap("Task");
        // Leaving ends the game while the reward is still under way; the player sees a message,
        // and the reward must arrive nevertheless.
        if (leaves) GameController.Instance.ManualUserLeaveGame();
        if (leaves) Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("SOMETHING_WENT_WRONG")));
        Await(() => Quest.Milestones[0].TasksData[0].HasCollectedReward);
        if (!leaves) Assert.Equal(4901, seat.Coins);
        Await(() => Player.Coins == 4901);
    }

    /// <summary>
    /// Starts from the open quest popup, which its back button closes, and ends with it open again
    /// at the table.
    /// </summary>
    private void OpenAtTable()
    {
        Tap("BackBtn");
        stage.Advance(1);
        JoinTable();
        PlayUntil(() => GameController.Instance.IsActive());
        stage.Advance(1);
        ActionShowPopup.Create(POPUPS.QUEST_POPUP).RunAction();
    }

    [Fact]
    public void During_a_game_the_quest_closes_by_itself_but_not_while_a_reward_is_on_its_way()
    {
        SetOut();
        LoseGames(2);
        OpenAtTable();
        // Eight seconds alone don't close the popup. While answers are lost without end the reward
        // stays under way, and at twelve seconds the popup must still be there; a limit of 0 lets
        // answers through again, and then it may close.
        stage.Advance(8);
        Lose("/user/collectQuest", int.MaxValue);
        play.Tap("Task");
        stage.Advance(4);
        Assert.True(IsShown(POPUPS.QUEST_POPUP));
        Lose("/user/collectQuest", 0);
        Await(() => !IsShown(POPUPS.QUEST_POPUP));
        Await(() => Quest.Milestones[0].TasksData[0].HasCollectedReward);
        Assert.Equal(4901, Service<PlayerStore>().Find(Player.Pid)!.Coins);
        // Each time anew.
        ActionShowPopup.Create(POPUPS.QUEST_POPUP).RunAction();
        stage.Advance(8);
        Assert.True(IsShown(POPUPS.QUEST_POPUP));
        Await(() => !IsShown(POPUPS.QUEST_POPUP));
    }

    [Fact]
    public void The_result_shows_what_a_game_has_added_and_what_is_done_is_collected_there()
    {
        SetOut();
        LoseGames(1);
        Tap("BackBtn");
        stage.Advance(1);
        JoinTable();
        PlayUntil(() => GameController.Instance.IsActive());
        WinGames(1);
        ShowResult();
        Await(() => play.Find("Task") != null);
        stage.Advance(2);
        Assert.Equal(("+1", "2 / 2"), (play.Text("Added"), play.Text("ProgressString")));
        var before = Player.Coins;
        Tap("Task");
        Await(() => play.Find("CompleteLayer") != null);
        stage.Advance(3);
        Assert.Equal((before + 1, Utils.GetLocaleNumber(before + 1)), (Player.Coins, play.Text("CoinsValue")));
    }

    [Fact]
    public void A_game_that_has_added_nothing_still_leads_to_the_next_task()
    {
        SetOut();
        LoseGames(1);
        Tap("BackBtn");
        stage.Advance(1);
        JoinTable();
        PlayUntil(() => GameController.Instance.IsActive());
        // No game is added at this table, so progress stays at 1 of 2, and the card has to appear
        // all the same.
        FetchReceipt();
        var result = ShowResult();
        Await(() => result.GetComponentInChildren<QuestResultCard>() != null);
        Assert.Contains("1 / 2", play.Texts);
    }

    /// <summary>Only games with strangers have a next one.</summary>
    [Theory]
    [InlineData(true), InlineData(false)]
    public void From_a_table_with_friends_a_task_leads_to_the_choice_of_games(bool isOfTheDay)
    {
        GameController.Instance.CreatePrivateRoom(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100, ConstantsDuzu.GameColorOrder[0]);
        Await(() => SceneController.Instance.isGameScene() && GameController.Instance.Game != null);
        stage.Advance(1);
        // Both ways, the challenge route and the quest's action, have to leave the private room,
        // as the popup is awaited in the lobby.
        if (isOfTheDay) ChallengeRoute.Follow("onlineGameStartPopUp.generic", 0, mayInterrupt: false);
        else ActionQuestCta.Create(null).RunAction();
        Await(() => InLobby && IsShown(OnlineGameStartPopupResolver.GetPopupHash()));
    }

    /// <summary>
    /// Shows a won game between two players without playing one. The quest card on it therefore
    /// reflects the games counted before the call, not this result.
    /// </summary>
    private static SceneObject ShowResult()
    {
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.GAME_RESULT_POPUP_V2)!;
        popup.GetComponent<ResultPopup>()!.SetResults(new() { RewardsMeta = [new() { UserId = Player.Pid, Rank = 1 }, new() { UserId = "you", Rank = 2 }] },
            Player.Pid, false, true, false, false, false, false, 0, false, true);
        PopupController.Instance.ShowPopup(popup);
        return popup;
    }

    [Fact]
    public void The_tray_at_the_table_tells_how_far_a_roll_has_brought_the_player()
    {
        SetOut("Six");
        Tap("BackBtn");
        stage.Advance(1);
        JoinTable();
        PlayUntil(() => play.Texts.Contains("1/2"));
        Assert.Contains("Roll 2 sixes", play.Texts);
    }

    [Fact]
    public void Cash_completes_a_task_and_opens_a_milestone_once_and_a_clip_brings_it_closer()
    {
        SetOut();
        LoseGames(1);
        Tap("SkipButton");
        Tap("SkipBtn");
        Await(() => Quest.Milestones[0].HasCompletedAllTasks);
        // The first skip costs 9, so 50 cash become 41, also with one of the two games already
        // played. The second milestone's time came 10 hours ago, so it opens at once.
        Assert.Equal((41, true), (Service<PlayerStore>().Find(Player.Pid)!.Cash, Quest.Milestones[1].IsAvailable));
    }

    /// <summary>Reaches the second milestone, which opens in five hours; a little cash makes it four.</summary>
    private void ReachTheSecond()
    {
        Begin(more: """, "paid": { "minutes": 60, "pauseMinutes": 30, "cash": 6 }""");
        // The quest began 30 hours ago, and 15 hours back leaves 15 of the 20 gone, so 5 remain
        // when the first milestone is done.
        Backend.ServerTime.Ahead = TimeSpan.FromHours(-15);
        FetchReceipt();
        Open();
        Tap("CollectButton");
        Await(() => Quest.HasUnlocked);
        LoseGames(2);
        stage.Advance(1);
    }

    private void LookAtTheSecond()
    {
        play.Tap(play.Find("finalCard")!.FindDeep("ScalableLayer")!);
        stage.Advance(1);
    }

    [Fact]
    public void During_a_game_that_would_not_learn_of_it_no_cash_buys_time()
    {
        ReachTheSecond();
        OpenAtTable();
        stage.Advance(1);
        LookAtTheSecond();
        play.KeepPicture("quest-at-table");
        Assert.All(new[] { "UnlockNowBtn", "CashButton" }, id => Assert.False(play.Find(id)!.GetComponent<Button>()!.Interactable));
    }

    [Fact]
    public void Cash_brings_the_next_milestone_closer_once_in_a_while()
    {
        ReachTheSecond();
        LookAtTheSecond();
        Tap("CashButton");
        Await(() => IsShown(POPUPS.QUEST_EARLY_UNLOCK_SKIP_POPUP));
        stage.Advance(1);
        Tap("BuyButton");
        Await(() => Service<PlayerStore>().Find(Player.Pid)!.Cash == 44);
        Await(() => QuestController.Instance.GetEarlyCoolDownTimeLeft(PurchaseType.CASH) > 0);
        // One of the five hours is bought for 6 cash. The range reaches a little below 4 hours
        // because time runs on during the test.
        Assert.InRange(Quest.Milestones[1].GetTimeLeftForStart(), 3.9 * 3_600_000, 4 * 3_600_000);
    }

    [Fact]
    public void A_task_for_clips_leads_to_one_which_counts_once_and_is_told_in_the_language_of_the_moment()
    {
        SetOut("Clip");
        Assert.Equal("Watch 2 videos for this task", Quest.Milestones[0].TasksData[0].GetDescription());
        // Who wants to play is shown no video.
        Assert.Equal("Go there", play.Find("CollectButton")!.GetComponent<Button>()!.Label!.Text);
        // The language changes while the popup is open, so the description has to be made anew,
        // not kept from the first showing.
        LanguageManager.Instance.ChangeLanguage(Languages.GERMAN);
        stage.Advance(1);
        Assert.Contains("Sieh dir für diese Aufgabe 2 Clips an", play.Texts);
        Tap("Task");
        Await(() => IsShown(POPUPS.HOUSE_AD_POPUP));
        stage.Advance(6);
        // Searched inside the clip's popup, since the quest popup has a button of the same name.
        play.Tap(PopupController.Instance.GetPopup(POPUPS.HOUSE_AD_POPUP, true)!.FindDeep("CollectButton")!);
        Await(() => Quest.Milestones[0].TasksData[0].Progress > 0);
        FetchReceipt();
        Assert.Equal(1, Quest.Milestones[0].TasksData[0].Progress);
    }

    [Fact]
    public void The_pass_brings_a_second_reward_also_for_what_is_done_and_only_for_this_quest()
    {
        SetOut();
        LoseGames(2);
        Tap("Purchase");
        Tap("buyButton");
        Tap("PayButton");
        Await(() => QuestController.Instance.HasOwnedEventPass);
        Assert.Equal([true, false], Quest.Milestones.Select(milestone => milestone is { CanShowRedDot: true, CanShowRedDotPremium: true }));
        Backend.ServerTime.Ahead = TimeSpan.FromDays(7);
        FetchReceipt();
        // The pass belongs to one quest. Left are the task's coin, the milestone's free reward and
        // its pass reward.
        Assert.Equal((false, 3), (QuestController.Instance.HasOwnedEventPass, Left));
    }

    [Fact]
    public void Owners_of_the_pass_collect_all_that_a_milestone_brings_at_once_and_one_time()
    {
        SetOut();
        LoseGames(2);
        Service<Database>().Change(() => Service<WeeklyQuests>().OwnPass(Player.Pid, Quest.Id));
        FetchReceipt();
        stage.Advance(3);
        var before = Service<PlayerStore>().Find(Player.Pid)!;
        Tap("MilestonePremiumCollectBtn");
        Await(() => IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
        stage.Advance(1);
        Assert.Contains("The great hunt", play.Texts);
        Lose("/user/collectQuest");
        var button = PopupController.Instance.GetPopup(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP, true)!.FindDeep("CollectButton")!;
        play.Tap(button);
        play.Tap(button);
        Await(() => Quest.Milestones[0].HasCollectedAllRewards);
        var after = Service<PlayerStore>().Find(Player.Pid)!;
        // 1 coin for the task and 10 for the milestone, with 20 cash from the pass. A second
        // payment would show here as 22 and 40.
        Assert.Equal((11, 20), (after.Coins - before.Coins, after.Cash - before.Cash));
    }

    [Fact]
    public void What_another_device_has_collected_is_not_offered_again()
    {
        SetOut();
        LoseGames(2);
        stage.Advance(3);
        Tap("MilestoneFreeCollectBtn");
        Await(() => IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
        stage.Advance(1);
        // The reward is taken elsewhere while this client already offers it. The tap then has
        // nothing to bring, and the popup must close instead of offering it on.
        DoElsewhere("/user/collectQuestReward", new CollectQuestReward { task_id = $"{Quest.Id}_1_{QuestPart.MilestoneReward}" });
        play.Tap(PopupController.Instance.GetPopup(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP, true)!.FindDeep("CollectButton")!);
        Await(() => !IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
        Await(() => Quest.Milestones[0].HasCollectedRewards);
    }

    [Fact]
    public void Who_has_too_little_cash_for_a_task_is_led_to_the_store_and_pays_nothing()
    {
        SetOut();
        backend.Database.Change(() => Service<Purses>().Spend(Player.Pid, "test", cash: 48));
        FetchReceipt();
        ExperimentController.Instance.AddExperiment(ExperimentNames.INSUFFICIENT_POPUP, 1);
        Tap("SkipButton");
        Await(() => IsShown(POPUPS.QUEST_SKIP_POPUP));
        stage.Advance(1);
        Tap("SkipBtn");
        Await(() => play.Texts.Contains("Not enough cash"));
        stage.Advance(1);
        Tap("BuyBtn");
        Await(() => IsShown(POPUPS.STORE_POPUP_NEW));
        Assert.Equal((2, 0), (Service<PlayerStore>().Find(Player.Pid)!.Cash, Quest.Milestones[0].TasksData[0].Progress));
    }

    [Fact]
    public void Newcomers_have_a_quest_of_their_own_from_its_first_stage_to_the_last()
    {
        SetContent("questStarter", """
            { "name": "QUEST_STARTER", "story": "QUEST_STARTER_STORY", "theme": "", "milestones": [
              { "tasks": [{ "deed": "Play", "count": 2, "reward": { "coins": 1 } }], "reward": { "coins": 10 }, "passReward": {} },
              { "tasks": [{ "deed": "Win", "count": 2, "reward": { "coins": 100 } }], "reward": { "coins": 1000 }, "passReward": {} }] }
            """);
        // The newcomers' quest comes after one online game and puts the week's aside until its
        // last reward is collected.
        Begin(more: """, "starter": { "quest": "questStarter", "games": 1, "days": 5 }""");
        Assert.False(QuestController.Instance.IsCurrentEventStarterQuest);
        LoseGames(1);
        // What they do counts before they have looked at it.
        Assert.True(QuestController.Instance.IsCurrentEventStarterQuest && Quest.HasUnlocked);
        Open();
        foreach (var number in new[] { 1, 2 })
        {
            Assert.Equal(number, Quest.GetCurrentMilestone()!.Id);
            if (number == 1) LoseGames(2);
            else WinGames(2);
            // Who has done everything is sold no help.
            Assert.Equal(number == 1, MetaOfferTriggerEvaluator.ShouldShow("weeklyEvents",
                new() { offer_trigger_conditions = [new() { type = "event_time_remaining", maxEventTimeRemainingSec = int.MaxValue }] }));
            stage.Advance(3);
            play.Tap(play.Find("CollectButton")!.Frame.Position);
            // Collecting the last reward brings back the week's quest, and milestone 2 would then
            // be looked up in the wrong one; the first half of the condition ends the wait in that
            // case.
            Await(() => !QuestController.Instance.IsCurrentEventStarterQuest || Quest.GetMilestoneData(number)!.HasCollectedRewards);
        }
        Assert.Equal((5000 + 1111, $"{week_}"), ((int)Service<PlayerStore>().Find(Player.Pid)!.Coins, Quest.Id));
        // The next quest has a pass, and nobody has heard of it yet.
        for (var i = 0; i < 5; i++, stage.Advance(1)) PopupController.Instance.HideAllActivePopups();
        Assert.False(IsShown(POPUPS.QUEST_PASS_PROMO));
    }

    [Fact]
    public void The_name_of_the_newcomers_quest_makes_room_for_the_purse_while_coins_fly()
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(1920, 1080));
        Begin(more: """, "starter": { "quest": "questStarter", "games": 1, "days": 5 }""");
        LoseGames(1);
        Open();
        var name = NewsPlace.TitleOf(PopupController.Instance.GetPopup(POPUPS.QUEST_POPUP, true)!)!;
        // A title without a CanvasGroup counts as seen, as does one with any opacity but 0.
        bool IsSeen() => name.GetComponent<CanvasGroup>() is not { Opacity: 0 };
        IPurseDisplay purse = ActionController.Instance.GetLobbyComponentHolder()!.GetLobbyHudComponent();
        purse.PrepareHudAnimation();
        stage.Advance(1);
        play.KeepPicture("newcomers-purse");
        Assert.False(IsSeen());
        purse.AnimateHudBack();
        Assert.True(IsSeen());
    }

    [Fact]
    public void Who_has_paid_for_the_weeks_quest_goes_on_with_it_after_a_first_online_game()
    {
        Begin(more: """, "starter": { "quest": "questHunt", "games": 1, "days": 5 }""");
        Assert.True(Service<Database>().Change(() => Service<WeeklyQuests>().OwnPass(Player.Pid, "")));
        // A single online game would start the newcomers' quest, but the pass keeps the week's in
        // place, and the game counts there.
        LoseGames(1);
        Assert.Equal(($"{week_}", QuestPart.PassTier, 1), (Quest.Id, QuestController.Instance.GetCurrentOwnedTier(), Quest.Milestones[0].TasksData[0].Progress));
        // The newcomers' own is still to come.
        Backend.ServerTime.Ahead = TimeSpan.FromDays(7);
        FetchReceipt();
        Assert.True(QuestController.Instance.IsCurrentEventStarterQuest);
    }

    [Fact]
    public void The_lobby_tells_of_stages_that_have_opened_also_in_the_next_quest()
    {
        SetOut();
        LoseGames(2);
        // Remembers the stages that were shown, so the tray has nothing new to tell until a later
        // one opens.
        QuestController.Instance.SaveMileStoneShown();
        Assert.False(Quest.CanShowMileStoneAvailableTaskTray());
        // The time of its second one comes later.
        Backend.ServerTime.Ahead = TimeSpan.FromDays(7) - TimeSpan.FromHours(25);
        // At 30 + 168 - 25 = 173 hours after the first start, the second quest is 5 hours old. Its
        // second stage is due at 20 hours, so only stage 1 can be remembered as shown.
        FetchReceipt();
        Log.Watch(QuestController.Instance.UpdateUnlockForEvent());
        Await(() => Quest.HasUnlocked);
        QuestController.Instance.SaveMileStoneShown();
        Backend.ServerTime.Ahead = TimeSpan.FromDays(7);
        FetchReceipt();
        // Now 30 hours in, the second stage is due but the first isn't done, so 1 is still the
        // highest. Two games change that.
        Assert.Equal((1, false), (Quest.GetMaxAvailableMilestone(), Quest.CanShowMileStoneAvailableTaskTray()));
        LoseGames(2);
        Assert.Equal((2, true), (Quest.GetMaxAvailableMilestone(), Quest.CanShowMileStoneAvailableTaskTray()));
    }

    [Fact]
    public void A_quest_that_is_published_while_the_game_runs_brings_its_name_and_its_tasks()
    {
        Begin();
        Open();
        SetContent("questHunt", """
            { "name": "Night fair", "story": "Lanterns and dice", "theme": "", "milestones": [
              { "tasks": [{ "deed": "Capture", "count": 7, "reward": { "coins": 1 } }], "reward": { "coins": 10 }, "passReward": { "cash": 20 } }] }
            """);
        // Of 60 hours 30 are gone, and the 30 that are left are one day and six hours, hence 1d.
        ChangeContent("quests", "\"hours\": 160", "\"hours\": 60");
        BeginAgain("quests");
        FetchReceipt();
        Assert.StartsWith("1d", play.Text("EventTimer"));
        stage.Advance(1);
        Assert.Contains("Night fair", play.Texts);
        Assert.Equal("Catch 7 pawns", Assert.Single(Assert.Single(Quest.Milestones).TasksData).GetDescription());
    }

    /// <summary>The back end's file has another price while the player is still asked.</summary>
    [Fact]
    public void Nobody_pays_more_for_a_task_than_they_were_asked()
    {
        SetOut();
        Tap("SkipButton");
        Assert.Equal("9", play.Text("SkipBtnAmount"));
        ChangeContent("quests", "[9, 4]", "[40, 30]");
        FetchReceipt();
        // The tap agrees to 9 while the price is now 40, so nothing is taken and 50 stay. Asked
        // again, the player pays the new price, and 50 - 40 leaves 10.
        Tap("SkipBtn");
        ReadChange();
        Assert.Equal(50, Service<PlayerStore>().Find(Player.Pid)!.Cash);
        Tap("SkipButton");
        Tap("SkipBtn");
        Await(() => Quest.Milestones[0].HasCompletedAllTasks);
        Assert.Equal(10, Service<PlayerStore>().Find(Player.Pid)!.Cash);
    }

    [Fact]
    public void Who_has_heard_nothing_as_they_set_out_does_so_in_the_next_quest_too()
    {
        Begin();
        // The client doesn't hear the answer to its start and must count as set out all the same.
        // That must not carry over: the next quest has to be started on its own.
        GoUnheard("/user/updateUnlockForEvent", () => Log.Watch(QuestController.Instance.UpdateUnlockForEvent()));
        Assert.True(Quest.HasUnlocked);
        Backend.ServerTime.Ahead = TimeSpan.FromDays(7);
        FetchReceipt();
        Assert.False(Quest.HasUnlocked);
        Log.Watch(QuestController.Instance.UpdateUnlockForEvent());
        Await(() => Quest.HasUnlocked);
    }

    [Fact]
    public void Nobody_pays_more_for_an_earlier_milestone_than_they_were_asked()
    {
        ReachTheSecond();
        LookAtTheSecond();
        Tap("CashButton");
        Await(() => IsShown(POPUPS.QUEST_EARLY_UNLOCK_SKIP_POPUP));
        stage.Advance(1);
        // The price goes from 6 to 20 with the popup open. Agreeing to the old question must cost
        // nothing, so 50 stay.
        ChangeContent("quests", "\"cash\": 6", "\"cash\": 20");
        FetchReceipt();
        Tap("BuyButton");
        ReadChange();
        Assert.Equal(50, Service<PlayerStore>().Find(Player.Pid)!.Cash);
    }
}
