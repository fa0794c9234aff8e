/*
 * Checks the client's medals against a backend that runs inside the test: progress, toasts, cards,
 * claims and the coins they pay. Many tests call Begin first, which swaps the "achievements"
 * content and reloads the game, then Win, which settles games in the backend and fetches the
 * receipt, and then tap cards or read AchievementController. The order matters, since the stars'
 * thresholds come from the content that Begin sets. Other tests lose, delay or hold back answers,
 * partly through the shared gates_ queue that Deliver empties, to bring answers in an awkward
 * order.
 */
using System.Collections.Concurrent;

namespace Duzu.Tests;

public sealed class AchievementTests : OnlineLobby
{
    /// <summary>
    /// Settles games without a stake straight in the backend, so no table is opened. Even rounds
    /// are won and odd ones lost, so the wins are half the games, rounded up: 5 games give 3 wins,
    /// 3 give 2, 100 give 50. The thresholds in the tests below rest on that.
    /// </summary>
    private void Win(int games)
    {
        for (var i = 0; i < games; i++)
        {
            Service<Bets>().Take("room", [Player.Pid], 0);
            Service<Bets>().Settle("room", [new(Player.Pid, RuleType.CLASSIC, GameType.TYPE_1v1, 0, 0, i % 2 == 0, 0)]);
        }
        // The client hears of the settled games through this receipt; without it the medals would
        // still show the old counts.
        FetchReceipt();
    }

    [Fact]
    public void Whoever_comes_half_way_to_a_star_reads_so_at_the_table()
    {
        GameController.Instance.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 100, ConstantsDuzu.GameColorOrder[0]);
        // All three must hold: the scene can be the table's before the game object exists or
        // before loading has ended.
        Await(() => SceneController.Instance.IsInGame() && GameController.Instance.Game != null && SceneController.Instance.isCurrentSceneLoaded());
        void Hear(string task, int added) => AchievementController.Instance.ProcessAchievementNotification(new()
        {
            Pid = Player.Pid, TaskId = task, TaskProgress = added,
        });
        // Each notice adds to the progress rather than replacing it: 4, then 4 + 1 = 5, which is
        // half of the goal of 10.
        Hear("capture", 4);
        Hear("capture", 1);
        Await(() => IsShown(POPUPS.ACHIEVEMENT_NOTIF_TOASTER) && play.Texts.Contains("5/10"));
    }

    [Fact]
    public void Each_game_counts_for_its_medals()
    {
        // Fills in the arguments that every game here shares; the rest, such as Homes or Sixes, is
        // added by "with" where a game needs it.
        GameResult Game(RuleType rule, GameType type, bool won, long prize, int captures) => new(Player.Pid, rule, type, prize, 0, won, captures);
        PlayGames(1, Game(RuleType.RUSH, GameType.TYPE_2v2, true, 9000, 0) with { Homes = 4, Sixes = 7, Beaten = ["a", "b"] });
        PlayGames(1, Game(RuleType.CLASSIC, GameType.TYPE_4p, false, 50, 5) with { Homes = 3, Sixes = 2, Board = "5" });
        PlayGames(1, Game(RuleType.CLASSIC, GameType.TYPE_1v1, false, 0, 4) with { HasLeft = true });
        var counted = AchievementController.Instance.AchievementData!.TaskData.Values.Where(task => task.GetProgress() > 0)
            .Select(task => $"{task.TaskId} {task.GetProgress()}");
        // Sums run over the games: home 4 + 3 = 7, capture 5 + 4 = 9, six 7 + 2 = 9, earner 9000 +
        // 50 = 9050. The game that was left adds its captures but doesn't count for "first", which
        // stays at 2 of 3. "hunter" and "lucky" show a best single game, 5 captures and 7 sixes,
        // not a sum. The text also fixes the order of TaskData.
        Assert.Equal("first 2, win 1, home 7, capture 9, six 9, streak 1, night 1, level 1, team 1, rush 1, second 1, "
            + "sport 1, near 1, peaceful 1, hunter 5, lucky 7, beaten 2, guest 1, earner 9050, loyal 1", string.Join(", ", counted));
    }

    [Fact]
    public void Every_medal_says_what_its_stars_take()
    {
        Await(AchievementController.Instance.IsAchievementRunning);
        var medals = AchievementController.Instance.AchievementData!.TaskData.Values;
        // Three descriptions, one for each star, and the translated title of each medal.
        var told = medals.SelectMany(medal => Enumerable.Range(0, 3).Select(medal.GetDescription).Append(LanguageManager.Instance.GetText(medal.GetTitle())))
            .ToArray();
        // An underscore would betray a text key without a translation, a percent sign a
        // placeholder that wasn't filled in.
        Assert.DoesNotContain(told, text => text.Length == 0 || text.Contains('_') || text.Contains('%'));
        // A goal of 1 has a wording of its own, without a number.
        Assert.Equal("Get something epic, Collect 5 epic things, Collect 15 epic things",
            string.Join(", ", Enumerable.Range(0, 3).Select(medals.Single(medal => medal.TaskId == "taste").GetDescription)));
    }

    /// <summary>Begins the session with no other medal than this one.</summary>
    private void Begin(string medal)
    {
        // The medal is a piece of JSON, a quoted id with its object; several are joined by commas.
        // A first star brings 200 coins and 20 experience, a second 600 coins, a third 2000, and
        // the sums of coins in the tests rest on these.
        SetContent("achievements",
            $$"""{ "rewards": { "small": [{ "coins": 200, "xp": 20 }, { "coins": 600 }, { "coins": 2000 }] }, "tasks": { {{medal}} } }""");
        LoginController.Instance.ReloadGame();
        // Lets the reload get under way first, as the condition below may still hold for the
        // session that is ending.
        play.Advance(.5);
        Await(() => InLobby && AchievementController.Instance.IsAchievementRunning());
        play.Advance(1);
    }

    [Fact]
    public void Of_many_medals_at_once_three_are_told()
    {
        // Five medals with equal rules: 3 wins of 5 carry each of them past half way at the same
        // moment, so all five would have something to tell.
        Begin(string.Join(", ", new[] { "win", "first", "beaten", "team", "rush" }.Select(name => $$"""  "{{name}}": { "counts": "Won", "quantity": [5, 50, 300] }  """)));
        Win(5);
        Await(() => IsShown(POPUPS.ACHIEVEMENT_NOTIF_TOASTER));
        // A card stays up for several steps, and the set counts its title once.
        var told = new HashSet<string>();
        // Looks every half second for 25 seconds, long enough for toasts that follow each other.
        for (var time = 0; time < 50; time++, play.Advance(.5))
            if (stage.Scenes.FindComponents<AchievementProgressNotification>().FirstOrDefault(card => card.Object.IsActive) is { } card)
                told.Add(card.Object.FindDeep("Title")!.GetComponent<Engine.Label>()!.Text);
        Assert.Equal(3, told.Count);
    }

    [Fact]
    public void A_stars_reward_is_there_when_its_task_is_done_and_only_once()
    {
        Begin("""  "win": { "counts": "Won", "quantity": [5, 50, 300] }  """);
        Win(5);
        // Half of the way is told at the top edge.
        Await(() => IsShown(POPUPS.ACHIEVEMENT_NOTIF_TOASTER) && play.Texts.Contains("3/5"));
        // The first toast has to be gone before the profile is opened and used.
        Await(() => !IsShown(POPUPS.ACHIEVEMENT_NOTIF_TOASTER));
        Tap("ProfileTap");
        Await(() => play.Texts.Contains("0 / 1"));
        // Two more wins make 3 + 2 = 5, which completes the first star.
        Win(4);
        Tap("Medals");
        Assert.Contains("Win 5 games", play.Texts);
        var card = stage.Scenes.FindComponents<AchievementCard>().First(card => card.Object.IsActive);
        // The claim has to get through in spite of one loss on the way, and the repeated request
        // must not pay again.
        Lose("collectAchievementReward");
        play.Tap(card.Object.FindDeep("ClaimLayer")!);
        // With the first star taken, the card turns to the goal of the second.
        Await(() => play.Texts.Contains("Win 50 games"));
        // The card below tells it, too.
        Await(() => stage.Scenes.FindComponents<PlayerProfile>().Single().Object.FindDeep("StarLevel")!.GetComponentInChildren<Engine.Label>()!.Text == "2");
        stage.Advance(3);
        // After a restart the receipt can only tell what the backend has stored. The 5450 coins
        // below are the 5000 from the start with 200 and 250; a second payment of the star would
        // show here.
        RestartBackend();
        FetchReceipt();
        // The star's 200, and 250 for the level that its experience reaches.
        Assert.Equal((5450, 20), (Player.Coins, Player.Xp));
        // The second star stands at 5 of 50 wins, so its button has to be off.
        Assert.False(card.Object.FindDeep("ClaimLayer")!.GetComponent<Engine.Button>()!.Interactable);
    }

    /// <summary>Some medals count friends and things, too, and no server tells at once when those are ready.</summary>
    [Fact]
    public void The_own_card_counts_all_medals_that_wait()
    {
        Begin("""  "first": { "counts": "Played", "quantity": [1, 50, 300] }, "win": { "counts": "Won", "quantity": [1, 50, 300] }  """);
        // Settled by hand rather than with Win, which would fetch a receipt and so tell the client
        // of the game too early.
        Service<Bets>().Take("room", [Player.Pid], 0);
        Service<Bets>().Settle("room", [new(Player.Pid, RuleType.CLASSIC, GameType.TYPE_1v1, 0, 0, true, 0)]);
        // Has to be set up before the profile opens, as opening it is what asks for the medals.
        var medals = Delay("/user/fetchAchievementData");
        Tap("ProfileTap");
        Await(() => play.Texts.Contains("1 of 1"));
        medals.Arrive();
        // One won game completes the first star of both medals. The badge has to reach 2 once the
        // late answer is in, though the card was already on screen.
        Await(() => stage.Scenes.FindComponents<MedalRow>().Single().Object.GetComponentInChildren<ReddotNotif>()?.Count == 2);
    }

    [Fact]
    public void A_star_that_was_taken_on_another_device_is_offered_no_more()
    {
        Begin("""  "win": { "counts": "Won", "quantity": [1, 50, 300] }  """);
        Win(1);
        // Marks the star as taken in the database alone. The client isn't told, so it still offers
        // the star, as it would after a claim from another device.
        backend.Database.Change(() =>
        {
            var state = Service<PlayerStates>().Read<Backend.Achievements.AchievementsState>(Player.Pid);
            state.stars["win"] = 1;
            Service<PlayerStates>().Save(state);
        });
        AchievementProfile.Open(null, true);
        stage.Advance(1);
        // The backend refuses this claim; the player reads why, and the client must then correct
        // its own count and show the next goal.
        play.Tap(stage.Scenes.FindComponents<AchievementCard>().First(card => card.Object.IsActive).Object.FindDeep("ClaimLayer")!);
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("COLLECTED_ALREADY")));
        Await(() => AchievementController.Instance.AchievementData!.GetClaimableTaskCount() == 0);
        Await(() => play.Texts.Contains("Win 50 games"));
    }

    [Fact]
    public void A_star_stays_collected_though_what_was_asked_before_is_answered_after_it()
    {
        Begin("""  "win": { "counts": "Won", "quantity": [1, 50, 300] }  """);
        Win(1);
        // The purchase isn't awaited, because it can't end before its dialog is confirmed below.
        // Log.Watch takes the running task instead.
        Log.Watch(InventoryController.Instance.OnPurchaseClicked(AnyButton, InventoryController.Instance.FindCard("dice_1")!));
        stage.Advance(1);
        var purchase = Delay("/inventory/purchase");
        play.Tap("PrimaryButton");
        // The purchase must have its answer before the star is claimed. That held answer then
        // describes a time when no star was taken.
        Await(() => purchase.IsGiven);
        int Stars() => AchievementController.Instance.AchievementData!.TaskData["win"].GetTotalStars();
        Log.Watch(AchievementController.Instance.ClaimReward(AnyButton, "win", _ => Task.CompletedTask, () => { }));
        Await(() => Stars() == 1);
        purchase.Arrive();
        // Owning the die proves that the old answer was processed, so the check after it doesn't
        // pass merely because nothing has arrived.
        Await(() => InventoryController.Instance.IsInventoryIdOwned("dice", "1"));
        Assert.Equal(1, Stars());
        // As the answer to a key that was sent.
        AchievementController.Instance.UpdateAchievementData(
            new(JSONNode.Parse("""{ "win": { "progress_quantity": 2, "reward": 0 } }"""), AchievementController.Instance.AchievementData!.Id));
        // The data just passed in says "reward": 0, yet the star stays: an older, lower count
        // doesn't undo a claim.
        Assert.Equal(1, Stars());
    }

    /// <summary>The medal that is told of now; empty for none.</summary>
    private string Told =>
        stage.Scenes.FindComponents<AchievementProgressNotification>().FirstOrDefault(card => card.Object.IsActive)?.Object.FindDeep("Title")!
            .GetComponent<Engine.Label>()!.Text ?? "";

    [Fact]
    public void Who_plays_on_at_once_hears_of_their_other_stars_at_the_table()
    {
        // Five games bring 3 wins and 5 played, so both medals reach their first star together and
        // two toasts are due.
        Begin("""  "win": { "counts": "Won", "quantity": [3, 50, 300] }, "first": { "counts": "Played", "quantity": [5, 50, 300] }  """);
        Player.GamesPLayed = 2;
        Win(5);
        Await(() => Told.Length > 0);
        // Kept so that the toast at the table can be told from this one, which the lobby has shown
        // already.
        var first = Told;
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
        Await(() => SceneController.Instance.IsInGame() && GameController.Instance.IsActive());
        Await(() => Told.Length > 0 && Told != first);
    }

    [Fact]
    public void What_the_table_has_told_of_a_medal_is_no_news_in_the_lobby()
    {
        // Five captures are half of 10 and therefore news, while the few games played stay far
        // below half of 100 and can't raise a toast of their own.
        Begin("""  "capture": { "counts": "Captures", "quantity": [10, 50, 300] }, "first": { "counts": "Played", "quantity": [100, 200, 300] }  """);
        GameController.Instance.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 100, ConstantsDuzu.GameColorOrder[0]);
        Await(() => SceneController.Instance.IsInGame() && GameController.Instance.Game != null && SceneController.Instance.isCurrentSceneLoaded());
        // What came of the game before is known only now.
        Win(1);
        AchievementController.Instance.ProcessAchievementNotification(new() { Pid = Player.Pid, TaskId = "capture", TaskProgress = 5 });
        Await(() => Told.Length > 0);
        GameController.Instance.ManualUserLeaveGame();
        Await(() => InLobby);
        // The result now reports the same five captures that the table has announced. Counting
        // them as new would bring the half-way toast a second time.
        PlayGames(1, new(Player.Pid, RuleType.CLASSIC, GameType.TYPE_1v1, 0, 0, false, 5));
        Await(LobbyAction.IsLobbyFree);
        // Ten seconds in steps of a half; a toast at any of these moments fails the test.
        for (var time = 0; time < 20; time++, play.Advance(.5)) Assert.Equal("", Told);
    }

    /// <summary>The server doesn't count the sixes of a game that was left.</summary>
    [Fact]
    public void Who_has_left_a_game_after_a_six_has_the_medals_that_other_games_bring()
    {
        // Three sixes remain below the goal of 10, while a single win completes a star. The pair
        // from Counted thus shows both effects apart: sixes known to the client, and stars ready
        // to claim.
        Begin("""  "six": { "counts": "Sixes", "quantity": [10, 50, 300] }, "win": { "counts": "Won", "quantity": [1, 50, 300] }  """);
        (int Sixes, int Ready) Counted() => (AchievementController.Instance.AchievementData!.TaskData["six"].GetProgress(),
            AchievementController.Instance.AchievementData.GetClaimableTaskCount());
        JoinTable();
        // Nobody rolls: a real six would count, too.
        Await(() => GameController.Instance.IsActive());
        AchievementController.Instance.ProcessAchievementNotification(new() { Pid = Player.Pid, TaskId = "six", TaskProgress = 3 });
        // The receipt knows nothing of the sixes from the running game and must not wipe them out.
        FetchReceipt();
        Assert.Equal((3, 0), Counted());
        // An earlier game ends only now. The present one still counts.
        Win(1);
        // The win completes a star in the backend, but while the table is open the client keeps
        // its own counts, so nothing is ready yet.
        Assert.Equal((3, 0), Counted());
        GameController.Instance.ManualUserLeaveGame();
        Await(() => InLobby);
        // With the game left, the backend's numbers replace the client's: the three sixes drop out
        // and the waiting star appears.
        FetchReceipt();
        Assert.Equal((0, 1), Counted());
    }

    /// <summary>Gates that hold back the first answers, one each.</summary>
    private readonly ConcurrentQueue<ManualResetEventSlim> gates_ = [];

    /// <summary>
    /// Holds back an answer to a claim until its gate opens. Each such answer takes one gate from
    /// the queue, in the order in which answers come; when the queue is empty they pass at once, as
    /// do answers to other paths.
    /// </summary>
    protected override string? Deliver(string path, string answer)
    {
        if (path.EndsWith("/collectAchievementReward", StringComparison.Ordinal)) if (gates_.TryDequeue(out var gate)) gate.Wait();
        return answer;
    }

    [Fact]
    public void Two_medals_that_are_taken_at_once_shine_one_after_the_other_though_the_first_is_answered_last()
    {
        Begin("""  "win": { "counts": "Won", "quantity": [1, 50, 300] }, "first": { "counts": "Played", "quantity": [1, 50, 300] }  """);
        Win(1);
        AchievementProfile.Open(null, true);
        play.Advance(1);
        using var mayArrive = new ManualResetEventSlim();
        // With one gate in the queue, the first claim's answer waits and the second one's goes
        // through.
        gates_.Enqueue(mayArrive);
        foreach (var card in stage.Scenes.FindComponents<AchievementCard>().Where(card => card.Object.IsActive)) play.Tap(card.Object.FindDeep("ClaimLayer")!);
        var most = 0;
        Await(() =>
        {
            most = Math.Max(most, stage.Scenes.FindComponents<CenterClaimBadge>().Count());
            // Opens the gate once a badge is on screen. That badge must belong to the second
            // claim, so the first is surely answered last.
            if (most > 0) mayArrive.Set();
            // Done when the client's coins equal the backend's and both cards have moved on to
            // their second goal of 50.
            return Player.Coins == Service<PlayerStore>().Find(Player.Pid)!.Coins
                && play.All<Engine.Label>("ProgressText").Count(text => text.Text == "1 / 50") == 2;
        });
        // The highest number of badges seen at one time: two would mean that they overlapped.
        Assert.Equal(1, most);
    }

    [Fact]
    public void A_medals_card_that_is_pressed_while_all_are_taken_asks_for_nothing_more()
    {
        Begin("""  "win": { "counts": "Won", "quantity": [1, 50, 300] }, "first": { "counts": "Played", "quantity": [1, 50, 300] }  """);
        Win(1);
        AchievementProfile.Open(null, true);
        stage.Advance(1);
        using ManualResetEventSlim first = new(true), second = new();
        // The first gate is open from the start and the second closed, so "CollectAll" gets one
        // star and then hangs on the other.
        gates_.Enqueue(first);
        gates_.Enqueue(second);
        play.Tap("CollectAll");
        Await(() => AchievementController.Instance.AchievementData!.GetClaimableTaskCount() == 1);
        // Pressed while the second claim is still out, which is when a card could send the same
        // claim again.
        foreach (var card in stage.Scenes.FindComponents<AchievementCard>().Where(card => card.Object.IsActive)) play.Tap(card.Object.FindDeep("ClaimLayer")!);
        stage.Advance(.5);
        second.Set();
        Await(() => AchievementController.Instance.AchievementData!.GetClaimableTaskCount() == 0);
        Await(AllIsAnswered);
        stage.Advance(1);
        // Checked after all answers are in and a second has passed, so a window raised by a
        // surplus claim would be up by now.
        Assert.Null(play.Find("ContinueButton"));
    }

    [Fact]
    public void The_next_star_is_taken_after_a_lost_answer()
    {
        // Three games give 2 wins, enough for the stars at 1 and 2, so a second one waits behind
        // the first.
        Begin("""  "win": { "counts": "Won", "quantity": [1, 2, 300] }  """);
        Win(3);
        AchievementProfile.Open(null, true);
        stage.Advance(1);
        void Take() => play.Tap(stage.Scenes.FindComponents<AchievementCard>().First(card => card.Object.IsActive).Object.FindDeep("ClaimLayer")!);
        var before = Service<PlayerStore>().Find(Player.Pid)!.Coins;
        // The backend carries out this claim, but the client doesn't hear of it, and learns of the
        // taken star from the fetch that follows.
        GoUnheard("/user/collectAchievementReward", Take);
        // As after a friend, or a chest.
        AchievementController.Instance.FetchAchievementData();
        Await(() => AchievementController.Instance.AchievementData!.TaskData["win"].Rewarded == 1);
        // This must ask for the second star, not the first again. Its 600 coins complete the sum:
        // 200 + 250 + 600 = 1050.
        Take();
        // The first one's 200, and 250 for the level that it brings.
        Await(() => Service<PlayerStore>().Find(Player.Pid)!.Coins == before + 1050);
    }

    [Fact]
    public void All_stars_that_wait_are_taken_by_one_press_each_once_and_later_ones_by_the_next()
    {
        // Three games with 2 wins complete two stars of "win" and one of "first", so three wait.
        Begin("""  "win": { "counts": "Won", "quantity": [1, 2, 5] }, "first": { "counts": "Played", "quantity": [3, 50, 300] }  """);
        Win(3);
        AchievementProfile.Open(null, true);
        stage.Advance(1);
        int Taken() => AchievementController.Instance.AchievementData!.TaskData.Values.Sum(task => task.GetTotalStars());
        var before = Service<PlayerStore>().Find(Player.Pid)!.Coins;
        // Two losses on the way must neither stop the series nor pay a star twice.
        Lose("/user/collectAchievementReward", 2);
        Tap("CollectAll");
        Await(() => Taken() == 3);
        Await(() => play.Find("CollectAll") == null);
        // Two first stars, a second one, and 250 for the level that they bring.
        Assert.Equal(before + 200 + 600 + 200 + 250, Service<PlayerStore>().Find(Player.Pid)!.Coins);
        PopupController.Instance.HideAllActivePopups();
        // Fifty more wins make 52, and 103 games are played. That completes the third star of
        // "win" at 5 and the second of "first" at 50, but not its third at 300: 3 + 2 = 5 in all.
        Win(100);
        AchievementProfile.Open(null, true);
        stage.Advance(1);
        Tap("CollectAll");
        Await(() => Taken() == 5);
    }
}
