/*
 * Runs the win streak through client and backend together: points, shields, breaking, restoring,
 * collecting and the next season. Begin writes the event's content and connects, Play settles
 * games on the backend and reconnects after each, and the tests then act through popups and
 * compare the client's Streak with the player stored on the server. Many of them lose, delay or
 * refuse answers, to see that nothing is paid or taken twice. Begin has to come before Play,
 * because the content decides what a game is worth.
 */
using System.Text.Json;
using Vantor;

namespace Duzu.Tests;

public sealed class WinStreakTests : OnlineLobby
{
    private static StreakEventViewData Streak => StreakEventController.Instance.Event;

    /// <summary>Milestones at one, three and six points; a win at a table for two brings one.</summary>
    private void Begin(int shields, int games = 0, string first = """{ "coins": 10 }""")
    {
        // A newcomer's quest would leave something, too, and whatever is told first is offered first.
        SetContent("quests", QuietDays.Shipped("quests").Replace("\"games\": 1,", "\"games\": 99,"));
        SetContent("torchValley", $$"""
            { "milestones": [
              { "target": 1, "reward": {{first}}, "recovery": { "purchaseWith": "cash", "amount": 1 } },
              { "target": 3, "reward": { "coins": 100 }, "recovery": { "purchaseWith": "cash", "amount": 4 } },
              { "target": 6, "reward": { "cash": 7 }, "recovery": { "purchaseWith": "cash", "amount": 9 } }] }
            """);
        SetContent("winStreak", $$"""
            { "when": {{Calendar.When(hoursAgo: 30, hours: 96, everyDays: 7)}}, "games": {{games}}, "shields": {{shields}},
              "gameConfigs": { "streakPointsConfig": { "1": { "1": { "100": 1, "1000": 2 } } } }, "order": ["torchValley"] }
            """);
        Connect();
    }

    /// <summary>"WWL": won, won, lost; "2" is a second place that pays, "F" a win among friends.</summary>
    private void Play(string games)
    {
        foreach (var game in games)
        {
            // The prize and the win are told apart: "2" gets 190 without having won, "L" gets 0,
            // and "W" and "F" have both.
            PlayGames(1, new(Player.Pid, RuleType.CLASSIC, game == 'F' ? GameType.TYPE_PRIVATE : GameType.TYPE_1v1, game == 'L' ? 0 : 190,
                0, game is 'W' or 'F', 0));
            Connect();
        }
    }

    private (int Points, int Shields, FeatureUserState State) Now => (Streak.currPoint, Streak.currLife, Streak.state);

    [Fact]
    public void A_promotion_leads_to_it()
    {
        Begin(shields: 1);
        PopupSurfacingHelper.OnPromoUIActionTrigger("/feature/streak");
        stage.Advance(1);
        Assert.True(IsShown(POPUPS.STREAK_EVENT_POPUP));
    }

    /// <summary>
    /// "WW2F" keeps 2 points, as a paid second place costs nothing and friends' tables have no
    /// points here. In "WWL" the shield goes, and in "WWLL" the run breaks. In "LWL" the shield
    /// stays, since neither 0 points nor 1, a milestone, has anything to lose. The sixth win
    /// completes the run, and later games change nothing.
    /// </summary>
    [Theory]
    [InlineData("WW2F", 1, 2, 1, FeatureUserState.USER_ACTIVE)]
    [InlineData("WWL", 1, 2, 0, FeatureUserState.USER_ACTIVE)]
    [InlineData("WWLL", 1, 2, 0, FeatureUserState.USER_PAUSED)]
    [InlineData("LWL", 1, 1, 1, FeatureUserState.USER_ACTIVE)]
    [InlineData("WWWWWWWLL", 0, 6, 0, FeatureUserState.USER_COMPLETED)]
    public void Games_move_the_streak_and_a_milestone_is_never_lost(string games, int shields, int points, int left, FeatureUserState state)
    {
        Begin(shields);
        Play(games);
        // After a restart only what was stored is left, so the result can't come from the
        // backend's memory.
        RestartBackend();
        Connect();
        Assert.Equal((points, left, state), Now);
    }

    [Fact]
    public void Start_popups_promise_what_the_tables_count()
    {
        // Reads the content from the source tree. These files may have comments, which the parser
        // would refuse by default.
        static JsonElement Shipped(string folder, string name) =>
            JsonDocument.Parse(File.ReadAllText(Sources.Inside("src", "Backend", folder, "Content", name)),
                new() { CommentHandling = JsonCommentHandling.Skip }).RootElement;
        var steps = Shipped("Shared/Events", "betFactors.json").GetProperty("streakEvent").GetProperty("bets").EnumerateArray()
            .ToDictionary(step => $"{step[0]}", step => step[1].GetInt32());
        foreach (var rule in Shipped("Features/WinStreak", "winStreak.json").GetProperty("gameConfigs").GetProperty("streakPointsConfig").EnumerateObject())
            foreach (var table in rule.Value.EnumerateObject())
                // Friends' bets are promised nothing.
                Assert.Equal(table.Name == $"{(int)GameType.TYPE_PRIVATE}" ? steps.Take(1).ToDictionary() : steps, table.Value.EnumerateObject()
                    .ToDictionary(tier => tier.Name, tier => tier.Value.GetInt32() / table.Value.EnumerateObject().First().Value.GetInt32()));
    }

    [Fact]
    public void Newcomers_are_left_alone()
    {
        // The first three games don't count and the event isn't active yet. The fourth win is the
        // first to bring a point.
        Begin(1, games: 3);
        Play("WW");
        Assert.Equal((0, false), (Streak.currPoint, StreakEventController.Instance.IsStreakEventActive));
        Play("WW");
        Assert.Equal((1, true), (Streak.currPoint, StreakEventController.Instance.IsStreakEventActive));
    }

    [Fact]
    public void The_popup_collects_each_milestone_once_although_answers_are_lost_and_the_server_ends()
    {
        Begin(1);
        Play("WWWW");
        // Four wins pass the targets 1 and 3, which bring 10 + 100 = 110 coins. More than that
        // would mean that a repeated request was paid again.
        var before = Player.Coins;
        Lose("/user/vantor/");
        StreakEventController.Instance.Open();
        Await(() => Streak.claimed == 1);
        // The restart comes between the two claims, so the server has to know from its store that
        // the first was paid.
        RestartBackend();
        Await(() => Streak.claimed == 2);
        stage.Advance(5);
        Connect();
        Assert.Equal((before + 110, 2, false), (Service<PlayerStore>().Find(Player.Pid)!.Coins, Streak.claimed, Streak.RedDotActive));
    }

    [Fact]
    public void What_is_collected_is_seen_once_although_the_window_was_closed_and_opened_again_meanwhile()
    {
        Begin(1, first: """{ "assets": { "reward": { "dice": { "id": ["4"] } } } }""");
        Play("W");
        // The answer is held back until Arrive. By then the window was closed and opened again,
        // and the claim may have two places waiting for it.
        var late = Delay("/user/vantor/");
        StreakEventController.Instance.Open();
        Await(() => late.IsGiven);
        PopupController.Instance.HidePopup(POPUPS.STREAK_EVENT_POPUP);
        stage.Advance(1);
        StreakEventController.Instance.Open();
        stage.Advance(5);
        late.Arrive();
        Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        Await(AllIsAnswered);
        CollectGrant();
        stage.Advance(3);
        // Closing the one grant must not bring up a second for the same reward.
        Assert.False(IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
    }

    [Fact]
    public void Its_coins_follow_the_players_level_and_stay_as_promised_whatever_level_is_reached_meanwhile()
    {
        // The level is 8 as the event is first met and 20 before the reward is earned. The 10
        // coins in the content become 20 at level 8, and that amount has to stay.
        Levels.Reach(backend, 8);
        Begin(1);
        Levels.Reach(backend, 20);
        Play("W");
        Assert.Equal(20, StreakEventController.Instance.Config.AllRewards["1"]["coins"].Int);
        var before = Service<PlayerStore>().Find(Player.Pid)!.Coins;
        StreakEventController.Instance.Open();
        Await(() => Streak.claimed == 1);
        Assert.Equal(before + 20, Service<PlayerStore>().Find(Player.Pid)!.Coins);
    }

    /// <summary>
    /// Five wins and a loss without shields break the run at 5 points. Restoring costs what the
    /// next milestone, 6, asks: 50 - 9 = 41 cash with the points kept. Letting go costs no cash and
    /// falls back to the milestone at 3.
    /// </summary>
    [Theory, InlineData("RecoverButton", 5, 41), InlineData("LoseButton", 3, 50)]
    public void A_broken_streak_waits_in_the_lobby_and_is_restored_for_its_price_or_falls_back(string choice, int points, int cash)
    {
        Begin(0);
        Play("WWWWWL");
        AwaitTurn(POPUPS.STREAK_EVENT_GS);
        stage.Advance(6);
        // The first answer is lost, so the choice has to reach the server again without being
        // charged twice.
        Lose("/user/vantor/");
        play.Tap(choice);
        // Nothing is taken without asking.
        if (choice == "RecoverButton")
        {
            stage.Advance(1);
            Assert.Equal(50, Service<PlayerStore>().Find(Player.Pid)!.Cash);
            play.Tap("PrimaryButton");
        }
        // The server tells of it before it answers.
        Await(() => Streak.state == FeatureUserState.USER_ACTIVE && !IsShown(POPUPS.STREAK_EVENT_GS));
        stage.Advance(5);
        Assert.False(IsShown(POPUPS.STREAK_EVENT_GS));
        Assert.Equal((points, cash), (Streak.currPoint, Service<PlayerStore>().Find(Player.Pid)!.Cash));
    }

    [Fact]
    public void Who_collects_just_as_the_event_ends_has_all_at_once_and_reads_no_refusal()
    {
        Begin(1);
        Play("WWWW");
        var before = Player.Coins;
        // Just past the 66 hours that the event had left. The client still has the popup of a
        // running event, while for the server it is over.
        Backend.ServerTime.Ahead = TimeSpan.FromHours(66.01);
        StreakEventController.Instance.Open();
        // Both rewards, 10 and 100, come together, and what the client asks for after that must
        // not end in a message.
        Await(() => Player.Coins == before + 110);
        stage.Advance(5);
        Await(AllIsAnswered);
        Assert.DoesNotContain(LanguageManager.Instance.GetText("COLLECTED_ALREADY"), play.Texts);
    }

    [Fact]
    public void Only_a_game_that_counts_asks_about_a_broken_streak_before_it_begins()
    {
        Begin(0);
        // The popup of an offline game is opened before the run breaks, so the lobby doesn't get
        // to ask its question first.
        ActionShowOnlineGamePopup.CreateOffline().RunAction();
        Play("WWWWWL");
        Tap("StartButton");
        Await(GameController.Instance.IsActive);
        // An offline game brings no points and puts none at risk, so it begins without the
        // question.
        Assert.False(IsShown(POPUPS.STREAK_EVENT_GS));
        GameController.Instance.ManualUserLeaveGame();
        Await(() => InLobby);

        ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_1v1, RuleType.CLASSIC).RunAction();
        stage.Advance(1);
        Tap("StartButton");
        Await(() => IsShown(POPUPS.STREAK_EVENT_GS));
        stage.Advance(6);
        play.Tap("LoseButton");
        Await(GameController.Instance.IsActive);
        // Letting go has taken 5 points back to the milestone at 3, and the game has begun without
        // a second question.
        Assert.Equal((3, 0, FeatureUserState.USER_ACTIVE), Now);
        Assert.False(IsShown(POPUPS.STREAK_EVENT_GS));
    }

    /// <summary>The server refuses, or a link closes the question.</summary>
    [Theory, InlineData("RecoverButton", false), InlineData("", false), InlineData("LoseButton", true)]
    public void A_game_begins_only_when_a_broken_streak_is_restored_or_let_go(string pressed, bool begins)
    {
        Begin(0);
        // The lobby would ask first.
        ActionShowOnlineGamePopup.CreateOffline().RunAction();
        Play("WWWWWL");
        // Clears away the offline popup, so that the question comes from joining the room and not
        // from the lobby.
        PopupController.Instance.HideAllActivePopups();
        GameController.Instance.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 100, default);
        Await(() => IsShown(POPUPS.STREAK_EVENT_GS));
        stage.Advance(6);
        // The link leads to the store and takes the question away without either button having
        // been pressed.
        if (pressed.Length == 0) LinkRoutes.Follow(new Dictionary<string, string> { ["promo"] = "/store" });
        else
        {
            Refuse("/user/vantor/", "ERROR_POPUP_TITLE");
            play.Tap(pressed);
            stage.Advance(1);
            if (pressed == "RecoverButton") play.Tap("PrimaryButton");
            Await(() => play.Find("ContinueButton") != null);
            // The message about the refusal lies above the question. Closing is tried again and
            // again until both are gone.
            Await(() =>
            {
                stage.Advance(1);
                PopupController.Instance.TryClosingActivePopup();
                return !IsShown(POPUPS.STREAK_EVENT_GS);
            });
        }
        // Waits for the end of the attempt, whichever way it goes; before that a missing game
        // would prove nothing.
        Await(() => !GameController.Instance.IsJoiningRoom());
        Assert.Equal(begins, GameController.Instance.Game != null);
    }

    [Fact]
    public void A_broken_streak_keeps_nobody_who_has_no_connection()
    {
        Begin(0);
        Play("WWWWWL");
        AwaitTurn(POPUPS.STREAK_EVENT_GS);
        stage.Advance(6);
        // A question wants an answer, as long as it can be given.
        PopupController.Instance.TryClosingActivePopup();
        Assert.True(IsShown(POPUPS.STREAK_EVENT_GS));
        // So many answers are lost that trying again doesn't help, and the client has to give up
        // and say so. From then on the question can be closed.
        Lose("/user/vantor/", 100);
        play.Tap("LoseButton");
        Await(() => play.Texts.Contains("We can't reach the game right now."));
        // First the message, then the question.
        Await(() =>
        {
            stage.Advance(1);
            PopupController.Instance.TryClosingActivePopup();
            return !IsShown(POPUPS.STREAK_EVENT_GS);
        });
    }

    [Fact]
    public void What_was_decided_on_another_device_is_asked_no_more()
    {
        Begin(0);
        Play("WWWWWL");
        AwaitTurn(POPUPS.STREAK_EVENT_GS);
        stage.Advance(6);
        // The same reset is sent to the server past this client, which goes on showing a question
        // that is already settled.
        DoElsewhere(FeatureApiRoutes.Action(FEATURE_NAME.Streak), new GameAction
        {
            fid = "torchValley", Uri = VANTOR_GAME_ACTION.RESET, featureUri = FEATURE_URI.Streak,
        });
        play.Tap("LoseButton");
        Await(() => !IsShown(POPUPS.STREAK_EVENT_GS));
        // The tap here finds nothing more to reset: the run stays at the milestone of 3, and the
        // question closes.
        Assert.Equal((3, FeatureUserState.USER_ACTIVE), (Streak.currPoint, Streak.state));
    }

    [Fact]
    public void What_is_left_of_an_event_waits_and_the_next_one_begins_anew()
    {
        Begin(1);
        Play("WWWW");
        // Seven days on, the next event has begun. It has its own season number, no points and a
        // fresh shield, while the 110 coins of the old one are kept under "torchValley_1".
        Backend.ServerTime.Ahead = TimeSpan.FromDays(7);
        Connect();
        Assert.Equal(("torchValley_2", 0, 1, "torchValley_1"),
            (StreakEventController.Instance.GetIdWithSeason(), Streak.currPoint, Streak.currLife, StreakEventController.Instance.Uncollected.Single()));
        AwaitTurn(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP);
        stage.Advance(2);
        // Something else has closed it: it's offered again at the next visit.
        PopupController.Instance.HidePopup(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP);
        stage.Advance(5);
        Assert.False(IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
        // Tells the client that the lobby was loaded anew, which is what brings the offer back.
        VantorController.Instance.TriggerGameLifeCycleEvent(GameObserverEvents.LobbyLoaded);
        AwaitTurn(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP);
        stage.Advance(2);
        var before = Player.Coins;
        // With the first answer lost the claim is sent again, and the balance shows that the coins
        // were paid once.
        Lose("/user/vantor/");
        play.Tap("CollectButton");
        Await(() => !StreakEventController.Instance.Uncollected.Any());
        Assert.Equal(before + 110, Service<PlayerStore>().Find(Player.Pid)!.Coins);
    }

    [Theory, InlineData(1), InlineData(0)]
    public void Whoever_leaves_a_game_is_told_what_it_costs_and_pays_that_once(int shields)
    {
        Begin(shields);
        Play("WW");
        JoinTable();
        PlayUntil(() => GameController.Instance.IsActive());
        stage.Advance(2);
        // Goes through the menu to the question about leaving. It is used twice, since going back
        // to the game must leave everything as it was.
        void Ask()
        {
            Tap("Menubutton");
            Tap("LeaveButton");
            Assert.True(IsShown(POPUPS.STREAK_EVENT_GS));
        }

        Ask();
        Tap("BackToGameButton");
        Assert.Equal((true, 2), (GameController.Instance.IsActive(), Streak.currPoint));
        Ask();
        Tap("LoseButton");
        // It's seen what that has cost, until the player goes on.
        Assert.True(GameController.Instance.IsActive() && IsShown(POPUPS.STREAK_EVENT_GS));
        PopupController.Instance.TryClosingActivePopup();
        Await(() => play.Find("SkipButton") != null);
        stage.Advance(1);
        // New players are asked why.
        Tap("SkipButton");
        Await(() => InLobby);
        Connect();
        // With a shield the 2 points stay and the shield is gone. Without one they fall back to
        // the milestone at 1. The run is active and not paused, because the player has already
        // accepted the loss and isn't asked again.
        Assert.Equal((shields == 1 ? 2 : 1, 0, FeatureUserState.USER_ACTIVE), Now);
    }

    [Fact]
    public void What_a_bet_has_made_of_its_points_may_be_told_after_the_result()
    {
        Begin(1);
        JoinTable();
        PlayUntil(() => GameController.Instance.IsActive());
        // The packet tells the 4 points after the multiplier of 2, so the client has to work out
        // the 4 / 2 = 2 that the game was worth before it.
        EventsMultiplierController.Instance.UpdateMultipliersExtraData(Engine.Records.Read<WinMetaExtraDataPacket>($$"""
            { "RI": "{{Match.Current!.RoomId}}", "EM": { "VTRAR": { "MSC": { "torchValley": { "DP": 4, "EP": 6 } } }, "FD": { "streak": { "MLT": 2 } } } }
            """));
        var (name, points) = EventsMultiplierController.Instance.Results.Single();
        Assert.Equal((EventMultiplierEvents.STREAK, 2, 4), (name, points.initialValue, points.finalValue));
    }

    /// <param name="wondersAboutLeaving">Whether the player is reading what leaving would cost as the game ends.</param>
    [Theory, InlineData(1, 1), InlineData(0, 0), InlineData(0, 1), InlineData(1, 1, true), InlineData(0, 1, true)]
    public void After_a_game_the_flame_grows_or_a_shield_breaks_before_the_result_is_shown(int won, int shields, bool wondersAboutLeaving = false)
    {
        Begin(1);
        Play("WW");
        JoinTable();
        PlayUntil(() => GameController.Instance.IsActive());
        Await(() => play.Find("StreakCounter") != null);
        Assert.Equal("2", play.Text("StreakCounter"));
        if (wondersAboutLeaving)
        {
            Tap("Menubutton");
            Tap("LeaveButton");
            Assert.True(IsShown(POPUPS.STREAK_EVENT_GS));
        }
        // The end is told first and the streak's result after it, marked as over. The result scene
        // is held back only if there is something to show.
        GameController.Instance.GameEnded.Tell(new() { RoomId = Match.Current!.RoomId });
        var result = new EventDetail { DP = won, EP = 2 + won, Lives = new() { TotalLives = shields }, State = FeatureUserState.USER_ACTIVE };
        VantorController.Instance.OnActionResultV2(Engine.JSONNode.Parse($$"""{ "MSC": { "torchValley": {{Engine.Records.Write(result)}} } }"""), isOver: true);
        // A lost game may cost nothing.
        var isTold = won > 0 || shields == 0;
        Assert.Equal(isTold, GameController.Instance.HasBlockedGameScene());
        stage.Advance(5);
        // If nothing is told, this also checks that the question about leaving has gone, since it
        // uses the same popup.
        Assert.Equal(isTold, IsShown(POPUPS.STREAK_EVENT_GS));
        if (!isTold) return;
        Assert.Equal((true, $"{2 + won}"), (IsShown(POPUPS.STREAK_EVENT_GS), play.Text("StreakCounter")));
        stage.Advance(8);
        // The popup closes without a tap and lets go of the game scene, so that the result can
        // follow.
        Assert.Equal((false, false), (IsShown(POPUPS.STREAK_EVENT_GS), GameController.Instance.HasBlockedGameScene()));
    }

    /// <summary>
    /// The player is asked to restore a streak for four cash. On another device it was restored meanwhile, and broke again farther on, where it costs nine.
    /// </summary>
    [Fact]
    public void Nobody_pays_for_another_streak_than_they_were_asked_about()
    {
        Begin(0);
        Play("WWL");
        AwaitTurn(POPUPS.STREAK_EVENT_GS);
        stage.Advance(6);
        play.Tap("RecoverButton");
        stage.Advance(1);
        var action = new GameAction { fid = "torchValley", Uri = VANTOR_GAME_ACTION.RECOVER, featureUri = FEATURE_URI.Streak };
        // The other device restores the run for 4, which leaves 46 cash. Two wins and a loss then
        // break it at 4 points, where the next milestone asks 9.
        DoElsewhere(FeatureApiRoutes.Action(FEATURE_NAME.Streak), action);
        foreach (var won in new[] { true, true, false })
        {
            var room = $"{Guid.NewGuid()}";
            // Games are settled directly on the backend, so this client keeps the old question on
            // the screen.
            Service<Bets>().Take(room, [Player.Pid], 100);
            Service<Bets>().Settle(room, [new(Player.Pid, RuleType.CLASSIC, GameType.TYPE_1v1, won ? 190 : 0, 0, won, 0)]);
        }
        // Confirms the price of 4 for a run that is no longer the one on the server. No cash may
        // go, and the question has to come again with the new price.
        play.Tap("PrimaryButton");
        ReadChange();
        Assert.Equal(46, Service<PlayerStore>().Find(Player.Pid)!.Cash);
        Await(() => play.Find("RecoverButton")!.GetComponentsInChildren<Label>().Any(label => label.Text == "9"));
    }

    [Fact]
    public void A_second_broken_streak_is_restored_after_a_lost_answer()
    {
        Begin(0);
        // Answers the question by restoring and confirms the price. GoUnheard runs it once with
        // the answer lost, and it is called again for the second break.
        void Restore()
        {
            AwaitTurn(POPUPS.STREAK_EVENT_GS);
            stage.Advance(6);
            play.Tap("RecoverButton");
            stage.Advance(1);
            play.Tap("PrimaryButton");
        }
        Play("WWL");
        GoUnheard("/user/vantor/", Restore);
        Await(() => !IsShown(POPUPS.STREAK_EVENT_GS));
        // Breaks the run again at the same 2 points and the same price of 4. The second payment
        // must not be taken for a repetition of the first.
        Play("L");
        // As the table tells it.
        Player.GamesPLayed++;
        Restore();
        // Two restorings have been paid, each once: 50 - 4 - 4 = 42.
        Await(() => Service<PlayerStore>().Find(Player.Pid)!.Cash == 42);
        Await(() => Streak.state == FeatureUserState.USER_ACTIVE);
    }
}
