/*
 * Plays the daily challenge from the client's window through to a real backend, with content that
 * Begin makes small enough to finish in two games. Tests usually call Begin, play games, Open the
 * window and tap. Then they compare Day, which is what the client believes, with Coins or the
 * PlayerStore, which is what the server has saved. Answers can be lost or delayed and the server's
 * clock moved ahead, to show that rewards are paid once and survive closed windows, restarts and
 * new days. The client learns of new content or a new day by a receipt, so FetchReceipt follows
 * such changes.
 */
using Duzu.Backend.DailyChallenge;

namespace Duzu.Tests;

public sealed class DailyChallengeTests : OnlineLobby
{
    private const string Collect = "/user/collectDailyChallenge";

    private static DailyChallengeData Day => DailyChallengeController.Instance.Data;
    /// <summary>
    /// Read from the server's store, while Player.Coins is the client's own count and may lag
    /// behind it.
    /// </summary>
    private long Coins => Service<PlayerStore>().Find(Player.Pid)!.Coins;

    /// <summary>It's the first day: games, wins, pawns. The next one asks for wins, pawns and captures.</summary>
    private void Begin(string? reward = null)
    {
        string[] tasks = ["Capture", "Play", "Win", "Home"];
        // Turns the list of deeds by the bucket's number, so that the same position holds another
        // deed in each bucket. The first day takes position 1, which gives Play, Win and Home;
        // position 2 gives Win, Home and Capture. Without a reward of their own, the buckets pay
        // 1, 2 and 3 coins.
        string Bucket(int first) =>
            $"[{string.Join(',', Enumerable.Range(0, 4).Select(i =>
                $$"""{ "deed": "{{tasks[(i + first) % 4]}}", "count": 2, "stars": 2, "reward": {{reward ?? $$"""{ "coins": {{first + 1}} }"""}}, "ads": true }"""))}]";
        // A task brings 2 stars and a tier wants 2, so each collected task fills one chest: first
        // 100 coins, then 7 cash. Many sums in the tests rest on these numbers, on the price of 6
        // and on the single clip.
        SetContent("dailyChallenge", $$"""
            { "begins": "{{Calendar.Now:yyyy-MM-dd}}T00:00:00Z", "resetDays": 2, "unlockLevel": 0, "price": { "type": "cash", "amount": 6 }, "clips": 1,
              "buckets": [{{Bucket(0)}}, {{Bucket(1)}}, {{Bucket(2)}}], "tiers": [{ "stars": 2, "reward": { "coins": 100 } }, { "stars": 2, "reward": { "cash": 7 } }] }
            """);
        FetchReceipt();
        DuzuCache.dailyChallengeInfoShown = true;
    }

    private void Open()
    {
        Await(() => play.Find("daily_challenge") != null);
        stage.Advance(1);
        Tap("daily_challenge");
        stage.Advance(2);
        // A tile that has come meanwhile has moved this one from under the finger.
        if (IsShown(POPUPS.DAILY_CHALLENGE_POPUP)) return;
        Tap("daily_challenge");
        stage.Advance(2);
    }

    private void TapTwice(string id)
    {
        // The place is read once, before the first tap, because that tap may remove or move the
        // button. The second one still lands where an impatient finger would.
        var button = play.Find(id)!.Frame.Position;
        play.Tap(button);
        play.Tap(button);
    }

    [Fact]
    public void A_day_has_one_name_however_its_seconds_are_rounded()
    {
        Begin();
        var news = new DailyChallengeFeature().Rows.OfType<EventHubUI>().First().News!;
        var names = new HashSet<string>();
        // Twenty readings, .13 seconds apart, span about 2.5 seconds. They fall on many fractions
        // and cross full seconds, where a name made from the time left could flip to another day.
        for (var i = 0; i < 20; i++, stage.Advance(.13)) names.Add(news()!.Id);
        Assert.Equal([$"daily_challenge_{Utils.Today() + 1}"], names);
    }

    [Fact]
    public void What_games_have_done_pays_once_although_answers_are_lost_and_the_server_ends()
    {
        Begin();
        Assert.Equal(["play", "win", "home"], Day.tasks.Select(task => task.taskIconKey));
        LoseGames(2);
        Assert.Equal([2, 0, 0], Day.tasks.Select(task => task.Progress));
        Open();
        var before = Coins;
        // The claim's answer is lost and the button is hit twice, so the server may be asked more
        // than once. Its store must still show just the 1 coin of the first bucket.
        Lose(Collect);
        TapTwice("collectBtn");
        Await(() => Day.tasks[0].isCompleted);
        Assert.Equal(before + 1, Coins);
        // The stars fly after the coins, and lead to the chest.
        Await(() => play.Find("milestoneCollectBtn") != null);
        stage.Advance(2);
        // The chest is claimed from a server that has just started, so it has to know from its
        // store, not from memory, what was earned and paid.
        RestartBackend();
        Lose(Collect);
        TapTwice("milestoneCollectBtn");
        Await(() => Day.milestone.milestoneLevel == 1);
        FetchReceipt();
        // 101 is the task's 1 coin and the chest's 100. The points are back at 0, as the 2 stars
        // were used up by the first tier.
        Assert.Equal((before + 101, 0, false), (Coins, Day.milestone.Points, Day.milestone.collect));
        Await(() => Player.Coins == before + 101);
    }

    [Fact]
    public void A_window_that_was_closed_before_the_stars_flew_shows_what_comes_after_them()
    {
        Begin();
        LoseGames(2);
        Open();
        Tap("collectBtn");
        Await(() => Day.tasks[0].isCompleted);
        // Closes the window as soon as the task is done, without giving the stars time to fly. The
        // window opened next must offer the following task without having seen them land.
        PopupController.Instance.HidePopup(POPUPS.DAILY_CHALLENGE_POPUP);
        Open();
        var before = Day.tasks[0].taskID;
        Tap("nextChallengeLayerState");
        Tap("cashLayerObj");
        Await(() => Day.tasks[0].taskID != before);
        stage.Advance(1);
        // The new task isn't completed, so the offer of a next one must be gone.
        Assert.Null(play.Find("nextChallengeLayerState"));
    }

    [Fact]
    public void Who_has_closed_the_window_before_the_answer_has_the_stars_all_the_same()
    {
        Begin();
        LoseGames(2);
        Open();
        // Holds the answer between server and client: IsGiven says that the server has done its
        // part, and Arrive lets the client hear of it. In between, the window is not just hidden
        // but destroyed, so nothing that the answer leads to may depend on it.
        var late = Delay(Collect);
        Tap("collectBtn");
        Await(() => late.IsGiven);
        PopupController.Instance.HidePopup(POPUPS.DAILY_CHALLENGE_POPUP);
        // As a game that begins does.
        PopupController.Instance.HandleAllPopupDestroy();
        stage.Advance(9);
        late.Arrive();
        Await(() => Day.tasks[0].isCompleted);
        Assert.True(Day.milestone.collect);
    }

    [Fact]
    public void Stars_fly_when_a_chest_has_been_seen()
    {
        Begin("""{ "chests": { "reward": { "BRONZE": { "count": 1 } } } }""");
        LoseGames(2);
        Open();
        Tap("collectBtn");
        Await(() => IsShown(POPUPS.CHEST_REWARD_POPUP));
        // Leaves time in which the stars could have flown, to show that they wait for the popup to
        // be closed and not for a delay to pass.
        stage.Advance(4);
        Assert.Null(play.Find("milestoneCollectBtn"));
        PopupController.Instance.HidePopup(POPUPS.CHEST_REWARD_POPUP);
        Await(() => play.Find("milestoneCollectBtn") != null);
    }

    [Fact]
    public void The_next_day_brings_other_tasks_but_takes_nothing_that_was_begun_or_earned()
    {
        Begin();
        LoseGames(2);
        WinGames(1);
        // It is ready, and collected only on the next day.
        Backend.ServerTime.Ahead = TimeSpan.FromDays(1);
        FetchReceipt();
        // Three games count as 2 of 2 for Play, as progress stops at its goal, and one win as 1 of
        // 2. Both tasks stay overnight. Only the third bucket moves on, from Home to Capture.
        Assert.Equal([("play", 2), ("win", 1), ("capture", 0)], Day.tasks.Select(task => (task.taskIconKey, task.Progress)));
        Open();
        Tap("collectBtn");
        Await(() => Day.tasks[0].isCompleted);
        // The stars begin anew: the chest that waits comes as a letter, once.
        Backend.ServerTime.Ahead = TimeSpan.FromDays(2);
        // Fetches twice, since a letter that was written at each look at the new day would only
        // show as a second one. Assert.Single below fails on two.
        FetchReceipt();
        FetchReceipt();
        Assert.Equal((0, 0), (Day.milestone.milestoneLevel, Day.milestone.Points));
        Assert.NotEqual("play", Day.tasks[0].taskIconKey);
        Assert.Single(LettersInboxHandler.Instance.Letters, letter => letter.gift["coins"].Int == 100);
    }

    [Fact]
    public void A_result_that_friends_are_told_of_counts()
    {
        const string others = """{ "deed": "Win", "count": 2, "stars": 1, "reward": { "coins": 1 } }, { "deed": "Home", "count": 2, "stars": 1, "reward": { "coins": 1 } },"""
            + """ { "deed": "Play", "count": 2, "stars": 1, "reward": { "coins": 1 } }""";
        // One bucket of four deeds that began two days ago. As the first day takes position 1,
        // today's is position 3, which is Share.
        SetContent("dailyChallenge", $$"""
            { "begins": "{{Calendar.Now.AddDays(-2):yyyy-MM-dd}}T00:00:00Z", "resetDays": 7, "unlockLevel": 0, "price": { "type": "cash", "amount": 6 }, "clips": 0,
              "buckets": [[{{others}}, { "deed": "Share", "count": 2, "stars": 1, "reward": { "coins": 1 } }]], "tiers": [{ "stars": 2, "reward": { "coins": 100 } }] }
            """);
        FetchReceipt();
        // It's its turn, but on a player's first day it may have been done before.
        Assert.Equal("win", Day.tasks[0].taskIconKey);
        // Moves the server's clock one day at a time and fetches after each step, as the client
        // only hears of the day's task that way.
        while (Day.tasks[0].taskIconKey != "share")
        {
            Backend.ServerTime.Ahead += TimeSpan.FromDays(1);
            FetchReceipt();
        }
        // The next game's result is another one, also when nobody has heard how the first went.
        ShareAtTable(isHeard: false);
        GameController.Instance.ManualUserLeaveGame();
        VisitLobby();
        ShareAtTable(isHeard: true);
        // The goal is 2, so the task is ready only if the server counted the unheard share and
        // took the second game's result for a different one.
        Await(() => Day.tasks[0].IsReady);

        void ShareAtTable(bool isHeard)
        {
            JoinTable();
            PlayUntil(() => GameController.Instance.IsActive());
            const string path = "/user/tryResultShare";
            // Loses every answer until the count is set back to 0 below. The client then gives up
            // and says that the share wasn't counted, although the server has counted it.
            if (!isHeard) Lose(path, int.MaxValue);
            _ = UserController.SendWinResultShare("Result");
            if (isHeard) return;
            Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("SHARE_NOT_COUNTED")));
            Lose(path, 0);
        }
    }

    [Fact]
    public void What_is_collected_at_a_table_can_be_spent_there()
    {
        Begin();
        LoseGames(2);
        JoinTable();
        PlayUntil(() => GameController.Instance.IsActive());
        stage.Advance(3);
        stage.Advance(1);
        var seat = GameController.Instance.Game!.GetMyPlayer()!;
        // Watches the coins at the seat, not those of the account, because the seat's are the ones
        // to play with at the table. Play pays 1.
        var before = seat.Coins;
        ActionShowPopup.Create(POPUPS.DAILY_CHALLENGE_POPUP).RunAction();
        stage.Advance(1);
        // Nobody is led away from the game.
        Assert.Null(play.Find("playBtn"));
        Tap("collectBtn");
        Await(() => Day.tasks[0].isCompleted && seat.Coins == before + 1);
    }

    [Fact]
    public void A_clip_is_a_step_so_many_times_a_day()
    {
        Begin();
        Open();
        Tap("adsBtn");
        stage.Advance(6);
        play.Tap(PopupController.Instance.GetPopup(POPUPS.HOUSE_AD_POPUP, true)!.FindDeep("CollectButton")!);
        // Sums up all tasks, as it doesn't matter which one the clip moves, only that it's a
        // single step. Begin allows one clip a day, so the button must go afterwards.
        Await(() => Day.tasks.Sum(task => task.Progress) == 1);
        Await(() => play.Find("adsBtn") == null);
    }

    [Fact]
    public void No_day_is_like_the_one_before()
    {
        PlayGames(1, new(Player.Pid, RuleType.CLASSIC, GameType.TYPE_1v1, 0, 100_000, false, 0));
        var (challenges, before) = (Service<DailyChallenges>(), Array.Empty<string>());
        // What that game has begun would stay for days.
        Service<Backend.Store.Database>().Change(() =>
        {
            // Day 0 and no buckets make the backend deal afresh at the next question. Otherwise
            // the tasks that were begun would be kept and look like repetitions.
            var (states, state) = (Service<PlayerStates>(), Service<PlayerStates>().Read<ChallengeState>(Player.Pid));
            (state.day, state.buckets) = (0, []);
            states.Save(state);
            return state;
        });
        for (var day = 0; day < 60; day++)
        {
            Backend.ServerTime.Ahead = TimeSpan.FromDays(day);
            var deeds = Service<Backend.Store.Database>().Change(() => challenges.ChallengesOf(Player.Pid)).tasks.Select(task => task.taskIconKey).ToArray();
            Assert.Equal(3, deeds.Distinct().Count());
            // Compares position by position, so a deed may return the next day in another bucket.
            // On day 0 there is nothing to compare with, and Zip yields no pairs.
            Assert.DoesNotContain(deeds.Zip(before), pair => pair.First == pair.Second);
            before = deeds;
        }
    }

    [Fact]
    public void One_task_a_day_is_swapped_for_nothing_and_the_next_one_for_its_price()
    {
        Begin();
        Open();
        var cash = Player.Cash;
        void Swap(bool isFree)
        {
            // Which of the tasks gets swapped is left open. The sum of their ids changes with any
            // single one.
            var before = Day.tasks.Sum(task => task.taskID);
            Tap("refreshBtn");
            Tap(isFree ? "freeLayerObj" : "cashLayerObj");
            Await(() => Day.tasks.Sum(task => task.taskID) != before);
            stage.Advance(1);
        }
        Swap(isFree: true);
        Assert.Equal(cash, Player.Cash);
        // Play, Win and Home are the day's tasks already, so Capture is the only deed left to swap
        // in.
        Assert.Contains(Day.tasks, task => task.taskIconKey == "capture");
        Swap(isFree: false);
        Await(() => Player.Cash == cash - 6);
    }

    /// <summary>Experience comes with medals, too, and their answers say nothing of tasks.</summary>
    [Fact]
    public void A_level_that_rewards_have_brought_opens_them()
    {
        Assert.False(DailyChallengeController.Instance.HasDailyChallengeData);
        // With receipts lost, the tasks can only come because the client notices its new level and
        // asks for them.
        Lose("/receipt/get", times: 99);
        Levels.Reach(backend, 4);
        // Hands the client its experience alone, as the answer to a reward would, without a word
        // of tasks.
        Player.Xp = Service<PlayerStore>().Find(Player.Pid)!.Xp;
        Await(() => DailyChallengeController.Instance.ShouldShowInEventHub);
    }

    /// <summary>Receipts would bring it, too, some time later.</summary>
    [Fact]
    public void Tasks_speak_the_language_that_was_just_chosen()
    {
        Begin();
        Open();
        Assert.Contains("Play 2 games", play.Texts);
        // Held back until the French part is over, so that a receipt can't bring the translated
        // tasks and hide that the choice of a language didn't.
        var receipt = Delay("/receipt/get");
        Choose(Languages.GERMAN);
        Await(() => play.Texts.Contains("Spiel 2 Partien"));
        // German groups thousands with a point, so this shows that numbers have been written anew
        // as well as words.
        Assert.Equal("5.000", play.Text("HudCoins"));

        // Without an answer the login is given up for a while; friends and live events go on.
        Lose("/get_v2", times: 99);
        Choose(Languages.FRENCH);
        // Fifteen seconds take the client past the point where it gives up its login. After that,
        // French must still arrive without being chosen again.
        var givenUp = Clock.Time + 15;
        Await(() => Clock.Time > givenUp);
        Assert.False(SessionController.Instance.OfflineLoad);
        Lose("/get_v2", times: 0);
        Await(() => play.Texts.Contains("Joue 2 parties"));

        receipt.Arrive();
        JoinTable();
        PlayUntil(() => GameController.Instance.IsActive());
        stage.Advance(3);
        // Chosen in the middle of a game, the language has to reach the tasks once the player is
        // back in the lobby.
        Choose(Languages.SPANNISH);
        VisitLobby();
        Await(() => Day.tasks[0].taskName.Contains("Juega 2 partidas"));
    }

    private void Choose(Languages language)
    {
        ActionShowPopup.Create(POPUPS.LANGUAGE_SELECT_MENU).RunAction();
        Await(() => play.Texts.Contains("Deutsch"));
        stage.Advance(1);
        play.Tap(play.All<LanguageSelectCard>("LanguageCard").Single(card => card.Language == language).Object);
        Tap("ConfirmButton");
        Await(() => !IsShown(POPUPS.LANGUAGE_SELECT_MENU));
    }

    [Fact]
    public void Another_task_for_nothing_that_was_taken_on_another_device_costs_nothing_here()
    {
        Begin();
        void Ask()
        {
            ActionGetNextDailyChallengeTask.Create(0, true).RunAction();
            stage.Advance(1);
        }
        long Cash() => Service<PlayerStore>().Find(Player.Pid)!.Cash;
        // Opens the offer before the other device acts, so this client still shows a free swap
        // that has been used up meanwhile.
        Ask();
        DoElsewhere("/user/assignNewDailyChallengeTask", new AssignNewDailyChallengeTask { bucket_id = 1, refresh = "True" });
        Tap("freeLayerObj");
        ReadChange();
        // The late tap on the free swap takes nothing from the 50 cash, and the client learns that
        // the free one is gone. Only the swap that is then knowingly paid for takes 6, which
        // leaves 44.
        Assert.Equal((50, false), (Cash(), Day.freeReplace));
        var before = Day.tasks[0].taskID;
        Ask();
        Tap("cashLayerObj");
        Await(() => Day.tasks[0].taskID != before);
        Assert.Equal(44, Cash());
    }

    [Fact]
    public void The_days_second_chest_opens_after_a_lost_answer()
    {
        Begin();
        // Two wins finish both Play and Win, which is enough for two chests of 2 stars each.
        WinGames(2);
        Open();
        void CollectTask()
        {
            Tap("collectBtn");
            Await(() => play.Find("milestoneCollectBtn") != null);
            stage.Advance(3);
        }
        CollectTask();
        GoUnheard(Collect, () => Tap("milestoneCollectBtn"));
        Await(() => Day.milestone.milestoneLevel == 1);
        CollectTask();
        Tap("milestoneCollectBtn");
        // The second tier's 7 on top of the 50 that players start with. Had the first claim, whose
        // answer was lost, been mixed up with this one, the cash would stay at 50.
        Await(() => Service<PlayerStore>().Find(Player.Pid)!.Cash == 57);
    }

    [Fact]
    public void What_the_days_have_left_is_what_their_players_were_told()
    {
        Begin();
        LoseGames(2);
        Open();
        Tap("collectBtn");
        Await(() => Day.milestone.collect);
        // Lowers the chest's prize after its stars were earned but before it is opened. The letter
        // that comes when the stars begin anew must still hold the 100 that the player was shown.
        ChangeContent("dailyChallenge", "\"coins\": 100", "\"coins\": 10");
        Backend.ServerTime.Ahead = TimeSpan.FromDays(2);
        FetchReceipt();
        FetchReceipt();
        Assert.Single(LettersInboxHandler.Instance.Letters, letter => letter.gift["coins"].Int == 100);
    }
}
