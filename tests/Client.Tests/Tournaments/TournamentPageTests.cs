/*
 * Plays tournaments from the announcement to the prize, with a client and a backend in one test.
 * Announce writes a cup into the backend's content, Enter and CheckIn change its database
 * directly, and ServerTime.Ahead moves the clock to the next stage instead of waiting. The client
 * then hears of it over the router or by asking, and the tests look at its texts, popups and
 * desktop calls. Times ahead are absolute and not added up, so they must be read against the
 * minutes given to Announce.
 */
using System.Globalization;
using Duzu.Backend;

namespace Duzu.Tests;

public sealed class TournamentPageTests : OnlineLobby
{
    private static ZederuController Cups => ZederuController.Instance;
    /// <summary>
    /// Read from the backend's store at every use, so the tests compare what was really paid and
    /// not what the client shows.
    /// </summary>
    private long Coins => Service<PlayerStore>().Find(Player.Pid)!.Coins;

    /// <param name="minutes">Until it begins.</param>
    /// <param name="window">Seconds to come to a match.</param>
    private void Announce(int minutes, int window = 60)
    {
        // The cup is for two, costs 500 and pays 4000 and 1500. Its start is written in the
        // round-trip format and the invariant culture, so that the machine's culture can't change
        // it.
        SetContent("tournaments", $$"""
            { "players": 2, "firstCheckIn": 300, "checkIn": 90, "window": {{window}}, "computerNames": ["Clover", "Pepper"],
              "cups": [{ "id": "frost", "name": "Frost cup", "picture": "cup", "begins": "{{Calendar.Now.AddMinutes(minutes).ToString("O", CultureInfo.InvariantCulture)}}",
                         "everyMinutes": 600, "openMinutes": 60, "price": 500, "rule": "CLASSIC", "prizes": [{ "coins": 4000 }, { "coins": 1500 }] }] }
            """);
        // Both are needed: the client must know of the cup, and the line must stand before
        // anything is pushed over it.
        Await(() => Cups.CanShowLobbyButton() && RouterController.Instance.IsConnected());
    }

    private void Enter()
    {
        // The cup's id is that of the plan with a number, "frost-0" for the first one. Entering
        // before the backend lists it would find no such cup, hence the wait.
        Await(() => backend.Database.Change(() => Service<Backend.Tournaments.Tournaments>().PageOf(Player.Pid)).cups.Any(cup => cup.id == "frost-0"));
        backend.Database.Change(() => Service<Backend.Tournaments.Tournaments>().Enter(Player.Pid, "frost-0"));
    }

    /// <summary>Five minutes from now the player's match begins.</summary>
    private void EnterCup()
    {
        Announce(minutes: 10);
        Enter();
        // The cup begins in ten minutes and check-in opens 300 seconds before it. Six minutes
        // ahead leaves four, which lies inside that time.
        ServerTime.Ahead = TimeSpan.FromMinutes(6);
        backend.Database.Change(() => Service<Backend.Tournaments.Tournaments>().CheckIn(Player.Pid, "frost-0"));
    }

    [Fact]
    public void Where_no_cup_is_planned_the_page_says_so()
    {
        // Having no cup is an ordinary state, so the page must apologise without a failure being
        // logged.
        var failures = Log.Failures;
        Cups.UpdateRedDotVisibility(true);
        ZederuController.ShowPopup();
        // Whichever way has led here, the player has seen it.
        Assert.False(Cups.IsRedDotShown);
        Await(() => play.Find("Apology") is { IsActive: true });
        Assert.Equal(failures, Log.Failures);
    }

    [Fact]
    public void What_comes_while_the_page_is_open_doesnt_wait_for_it()
    {
        Announce(minutes: 20);
        ZederuController.ShowPopup();
        // The result of Tell is what is waited for, so the invitation is sent again until it gets
        // through. Its time to expire is reckoned anew with each attempt.
        Await(() => Service<Routers>().Tell(Player.Pid, new StatusUpdatePacket
        {
            InviteStatuses =
            [
                new() { isRematch = true, roomId = "r", senderName = "Clover", rule_type = 1, gameType = 1, ExpireTimeMS = UserController.Instance.ServerNow + 20_000 },
            ],
        }));
        Await(() => IsShown(POPUPS.REMATCH_RECIEVER));
        Assert.True(IsShown(POPUPS.ZEDERU_LOBBY_POPUP));
    }

    [Fact]
    public void The_purse_leads_to_the_shop_and_nothing_is_offered_before_the_first_answer()
    {
        Announce(minutes: 20);
        var failures = Log.Failures;
        // The page's answer is held back until Arrive is called. In between the page is open
        // without data, and must offer no button that acts on a cup.
        var answer = Delay("/zederu/page");
        ZederuController.ShowPopup();
        stage.Advance(1);
        Assert.Null(play.Find("ActionButton"));
        Tap("HudCoins");
        Await(() => IsShown(POPUPS.STORE_POPUP_NEW));
        // The answer now comes while the shop is open, and that must not log a failure either.
        answer.Arrive();
        Assert.Equal(failures, Log.Failures);
    }

    [Fact]
    public void Who_enters_sees_that_it_takes_a_while()
    {
        Announce(minutes: 20);
        var coins = Coins;
        ZederuController.ShowPopup();
        Await(() => play.Texts.Contains("Frost cup"));
        var button = play.Find("ActionButton")!.GetComponent<Engine.Button>()!;
        // The delay has to be set up before the taps, or the answer could come before the waiting
        // button is looked at.
        var answer = Delay("/zederu/enter");
        Tap("ActionButton");
        Tap("PrimaryButton");
        Assert.True(button.IsWaiting);
        answer.Arrive();
        // The button is free again only with the answer, and by then the backend has taken the
        // 500.
        Await(() => Coins == coins - 500 && !button.IsWaiting);
    }

    [Fact]
    public void Who_sees_an_old_price_pays_nothing_and_sees_the_new_one()
    {
        Announce(minutes: 20);
        var coins = Coins;
        ZederuController.ShowPopup();
        Await(() => play.Texts.Contains("Frost cup"));
        Tap("ActionButton");
        // The price changes while the question is open, so the player agrees to 500 when the
        // backend already asks 700.
        ChangeContent("tournaments", "\"price\": 500", "\"price\": 700");
        Tap("PrimaryButton");
        ReadChange();
        // The entry is refused as a whole: neither the old price nor the new one is taken until
        // the player has agreed to 700.
        Assert.Equal(coins, Coins);
        Await(() => play.Texts.Any(text => text.Contains("700")));
        Tap("ActionButton");
        Tap("PrimaryButton");
        Await(() => Coins == coins - 700);
    }

    [Fact]
    public void From_the_page_into_the_match_and_to_the_prize()
    {
        Announce(minutes: 20);
        var coins = Coins;
        ZederuController.ShowPopup();
        Await(() => play.Texts.Contains("Frost cup"));
        // First the player declines, then agrees. The check between the taps shows that asking
        // costs nothing and, in the second round, that declining cost nothing either.
        foreach (var answer in new[] { "SecondaryButton", "PrimaryButton" })
        {
            Tap("ActionButton");
            Assert.Equal(coins, Coins);
            Tap(answer);
        }
        Await(() => Coins == coins - 500 && play.Texts.Any(text => text.StartsWith("Check-in in", StringComparison.Ordinal)));

        // This cup begins after 20 minutes, so at 16 there are four left and check-in is open.
        ServerTime.Ahead = TimeSpan.FromMinutes(16);
        // A look at the page can tell it before the answer to the entry, which is older and takes it back.
        Engine.Button? Next() => play.Find("ActionButton")?.GetComponent<Engine.Button>();
        // The button is looked up anew at each attempt, since the page may build another one when
        // an answer arrives.
        Await(() => Next() is { IsWaiting: false } next && next.Label!.Text.StartsWith("Check in · ", StringComparison.Ordinal));
        Next()!.Click();
        Await(() => play.Texts.Any(text => text.StartsWith("You’re in", StringComparison.Ordinal)));

        // Another game would keep the player from the match: they are asked.
        Await(Cups.IsTournamentMatchToStart);
        PopupController.Instance.TryClosingActivePopup();
        // Each way is a list of buttons to tap, split at the blanks: one for an online game, two
        // for a game against the computer.
        foreach (var way in new[] { "OnlineButton", "ComputerButton StartButton" })
        {
            Await(() => !PopupController.Instance.IsAnyPopupActive());
            foreach (var id in way.Split(' ')) Tap(id);
            Await(() => play.Texts.Contains("If you start another game now, you may miss it. Play anyway?"));
            stage.Advance(1);
            // Declining keeps the player in the lobby, from where the match can fetch them.
            Tap("SecondaryButton");
            PopupController.Instance.TryClosingActivePopup();
        }

        // Who is in the lobby is taken along.
        ServerTime.Ahead = TimeSpan.FromMinutes(21);
        Await(() => GameController.Instance.IsActive());
        Assert.True(GameController.Instance.isTournamentRoom());
        Assert.False(Cups.IsTournamentMatchToStart());
        // Such a match counts for none of the day's tasks.
        Assert.False(InGameEventTaskTrayView.IsInGameEventTaskHudGameActive);
        // Only the entry has been paid; the match itself takes no bet.
        Assert.Equal(coins - 500, Coins);
        Await(() => play.Find("Menubutton") != null);
        stage.Advance(2);
        Tap("Menubutton");
        Tap("LeaveButton");
        Assert.Contains("If you leave now, you lose this match and are out of the tournament.", play.Texts);
        Tap("SecondaryButton");
        // Leaving loses the match, and in a cup for two that means second place and its prize of
        // 1500.
        GameController.Instance.ManualUserLeaveGame();
        Await(() => InLobby && IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
        stage.Advance(3);
        Assert.Contains("Place 2 in the tournament", play.Texts);
        // Something else has closed it: the next visit offers it again.
        PopupController.Instance.HidePopup(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP);
        Await(() => !IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
        VisitLobby();
        AwaitTurn(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP);
        stage.Advance(3);
        // Whoever just wants to go on gets it, too.
        PopupController.Instance.TryClosingActivePopup();
        // The 500 paid and the 1500 won make 1000 more than at the beginning.
        Await(() => Coins >= coins + 1000);
        // Whoever is told anew how things stand comes from no match: the page doesn't open after their next game.
        FetchExtended();
        stage.Advance(1);
        Assert.False(Cups.ShowLobbyPopupAfterGame);
        // There is nothing to go back to.
        Cups.CheckAndShowPopups(false);
        // Looks 20 times over five seconds, so that a message which shows only briefly is caught
        // as well.
        for (var i = 0; i < 20; i++)
        {
            stage.Advance(.25);
            Assert.DoesNotContain("Your tournament match is still going on.", play.Texts);
        }
    }

    /// <summary>
    /// Takes the place of the desktop's notifications and keeps each message in order. The title
    /// and the action on a press are dropped, as the tests only compare texts.
    /// </summary>
    private sealed class Desktop : TW.INotificationService
    {
        public List<string> Shown { get; } = [];
        public void Show(string title, string message, Action pressed) => Shown.Add(message);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_is_taken_to_their_match_behind_another_window_hears_of_it(bool isBehind)
    {
        // Forgotten before and after the test, so that calls remembered from one test can't
        // silence or add to those of another.
        TW.LocalNotif.Forget();
        var desktop = new Desktop();
        TW.TWSDK.LNInstance.Service = desktop;
        EnterCup();
        stage.Focus(!isBehind);
        ServerTime.Ahead = TimeSpan.FromMinutes(11);
        Await(GameController.Instance.IsActive);
        // One comparison serves both cases: the desktop calls if the window is behind another, and
        // keeps quiet if the player is looking at it.
        Assert.Equal(isBehind, desktop.Shown.Contains("Your tournament match is live!"));
        TW.LocalNotif.Forget();
    }

    /// <summary>On the cups' page and at another table no banner comes.</summary>
    [Theory]
    [InlineData("page", "match"), InlineData("page", "cup"), InlineData("table", "match"), InlineData("table", "cup")]
    [InlineData("table, left later", "match"), InlineData("table, left later", "cup"), InlineData("table, left too late", "cup")]
    public void Who_is_to_check_in_is_called_once_by_the_desktop_where_no_banner_comes(string place, string what)
    {
        const string next = "Check in for your next match.", first = "Check in: your tournament begins soon.";
        TW.LocalNotif.Forget();
        var desktop = new Desktop();
        TW.TWSDK.LNInstance.Service = desktop;
        // Beside these the desktop reminds of the cup.
        string[] Calls() => [.. desktop.Shown.Where(text => text is next or first)];
        Announce(minutes: 10);
        // Only the cup has to be entered. The match of the other case is made up, and its update
        // alone must be enough for a call.
        if (what == "cup") Enter();
        if (place == "page")
        {
            ZederuController.ShowPopup();
            Await(() => IsShown(POPUPS.ZEDERU_LOBBY_POPUP));
        }
        else
        {
            JoinTable();
            Await(GameController.Instance.IsActive);
        }
        // The flags are read from the wording of the case: "table, left later" gives (true,
        // false), "table, left too late" gives (true, true), and the others give (false, false).
        var (isLater, isTooLate) = (place.Contains("left", StringComparison.Ordinal), place.EndsWith("too late", StringComparison.Ordinal));
        // In the plain cases the window is out of focus from the start. In the later ones it keeps
        // the focus while the updates come and loses it afterwards.
        stage.Focus(isLater);
        if (what == "cup") ServerTime.Ahead = TimeSpan.FromMinutes(6);
        // A new line says it again.
        for (var i = 0; i < 2; i++, stage.Advance(2))
            Cups.ParseZederuStatusServerUpdate(what == "cup" ? ZederuUpdatePacket.Write(ZederuUpdateType.EVENT_CHECK_IN_OPENED, "frost-0")
                : ZederuUpdatePacket.Write(ZederuUpdateType.MATCH_CHECK_IN_OPENED, "other", "other-1"));
        if (isLater)
        {
            // While the player is at the window the desktop keeps quiet, and the call must wait
            // until they leave.
            Assert.Empty(Calls());
            // At eleven minutes the cup has begun, so a call to check in for it would come too
            // late and none is expected.
            if (isTooLate) ServerTime.Ahead = TimeSpan.FromMinutes(11);
            stage.Focus(false);
        }
        // When a cup has begun nobody says so: the game asks.
        Await(() => isTooLate ? counted.Contains("request_parsed/page/success///") : Calls().Length > 0);
        // Two more seconds give a second call the time to appear. The exact comparison then proves
        // that two updates led to one call at most.
        stage.Advance(2);
        Assert.Equal(isTooLate ? [] : [what == "cup" ? first : next], Calls());
        TW.LocalNotif.Forget();
    }

    [Fact]
    public void The_inbox_announces_the_next_cup_once_the_one_of_its_name_has_begun_but_not_to_who_is_in_that()
    {
        var inbox = new ZederuInboxHandler();
        EnterCup();
        FetchExtended();
        // The only cup near enough to announce is the one the player has entered, so nothing is
        // upcoming.
        Assert.Empty(Cups.UpcomingScheduledEvents);
        ServerTime.Ahead = TimeSpan.FromMinutes(11);
        // They are taken to their match.
        Await(GameController.Instance.IsActive);
        FetchExtended();
        // The next cup of the name is known now, but the inbox holds it back while the player is
        // still in the one that has begun.
        Assert.Equal((1, 0), (Cups.UpcomingScheduledEvents.Count, inbox.GetInboxData().Count));
        // Leaving the match puts the player out of that cup, and with it goes the reason to hold
        // the next one back.
        GameController.Instance.ManualUserLeaveGame();
        Await(() => InLobby);
        ZederuController.ShowPopup();
        Await(() => inbox.GetInboxData().Count == 1);
    }

    [Fact]
    public void An_offer_to_play_again_that_runs_out_takes_only_its_own_question_with_it()
    {
        const string question = "If you start another game now, you may miss it. Play anyway?";
        EnterCup();
        Await(Cups.IsTournamentMatchToStart);
        // Sends an offer that runs out five seconds after it was sent, and waits until it is on
        // the screen. It is called twice, for the two ways its question can end.
        void Offer()
        {
            Await(() => Service<Routers>().Tell(Player.Pid, new StatusUpdatePacket
            {
                InviteStatuses =
                [
                    new()
                    {
                        isRematch = true, roomId = "r", senderName = "Clover", rule_type = 1, gameType = 1,
                        ExpireTimeMS = UserController.Instance.ServerNow + 5_000,
                    },
                ],
            }));
            Await(() => IsShown(POPUPS.REMATCH_RECIEVER));
            stage.Advance(1);
        }
        Offer();
        Tap("acceptButton");
        Await(() => play.Texts.Contains(question));
        // Nobody answers: the offer runs out and takes along the question that was asked because
        // of it.
        Await(() => !PopupController.Instance.IsAnyPopupActive());

        Offer();
        Tap("acceptButton");
        Await(() => play.Texts.Contains(question));
        // This question is asked for a game of its own while the offer is still open. It must
        // outlive the offer and still deliver its answer, which the completed task shows.
        var other = BeforeGame.Ask(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        Await(() => !IsShown(POPUPS.REMATCH_RECIEVER));
        stage.Advance(1);
        Tap("PrimaryButton");
        Await(() => other.IsCompletedSuccessfully && other.Result);

        // Of another game the player hears it as they begin that.
        Tap("ComputerButton");
        // The question comes with the start button and not with the choice of the mode, so the
        // popup has to open undisturbed first.
        Await(OnlineGameStartPopupResolver.IsActive);
        Tap("StartButton");
        Await(() => play.Texts.Contains(question));
        Tap("PrimaryButton");
        Await(GameController.Instance.IsActive);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_match_that_began_while_nobody_could_be_told_calls_the_player_when_there_is_a_line_again(bool isBackendAway)
    {
        EnterCup();
        // There are two ways to miss the call. Either the backend is away for five minutes, which
        // with the six already gone passes the start at ten, or only the client's line is cut
        // while the backend goes on.
        if (isBackendAway) RestartBackend(away: TimeSpan.FromMinutes(5));
        else
        {
            var line = stage.Scenes.FindComponents<RouterConnectionHandler>(false).Single();
            // The client is sent to another port, which cuts its line to the backend without
            // stopping anything there.
            line.ConnectToRouter($"127.0.0.1:{Ports.Take()}");
            // The clock may move only when the backend has noticed the player's absence; otherwise
            // it could still tell them of the match.
            Await(() => !Service<Routers>().IsPresent(Player.Pid));
            ServerTime.Ahead = TimeSpan.FromMinutes(11);
            // The match must be live on the backend before the line returns, or the client would
            // just hear the ordinary call.
            Await(() => Service<Backend.Tournaments.Tournaments>().EventsOf(Player.Pid, 0).GetMatchInfo(ZederuUserMatchState.MATCH_LIVE) != null);
            line.ConnectToRouter(new Uri(backend.Address).Authority);
        }
        Await(() => GameController.Instance.IsActive());
        Assert.True(GameController.Instance.isTournamentRoom());
    }

    [Fact]
    public void A_match_that_broke_off_is_played_again_for_what_was_paid()
    {
        EnterCup();
        ServerTime.Ahead = TimeSpan.FromMinutes(11);
        Await(GameController.Instance.IsActive);
        // Kept from before the break: the new match must have another room, while the coins must
        // be the same, as nothing is paid twice.
        var (coins, room) = (Coins, GameController.Instance.Game!.RoomId);
        RestartBackend();
        Await(() => play.Texts.Contains("The connection was lost, and the match has ended in the meantime. If it was cut short, you can play it again for free."));
        stage.Advance(1);
        Tap("ContinueButton");
        Await(() => play.Texts.Contains("Your tournament match is live!"));
        stage.Advance(1);
        Tap("acceptButton");
        Await(() => GameController.Instance.IsActive() && GameController.Instance.Game!.RoomId != room);
        Assert.Equal((true, coins), (GameController.Instance.isTournamentRoom(), Coins));
    }

    [Fact]
    public void Whoever_has_closed_the_game_in_a_match_is_called_back_once_to_play_on_for_the_cup()
    {
        const string call = "Your tournament match is still going on.", cost = "If you leave now, you lose this match and are out of the tournament.";
        EnterCup();
        ServerTime.Ahead = TimeSpan.FromMinutes(11);
        Await(GameController.Instance.IsActive);
        BeginAnew();
        Await(() => play.Texts.Contains(call));
        stage.Advance(1);
        // The usual offer to go on with a game must not appear beside the tournament's own call.
        Assert.DoesNotContain("Your game is still on", play.Texts);
        // Another game would end it, and the X is no way to lose what was paid for.
        ActionShowOnlineGamePopup.CreateOffline().RunAction();
        stage.Advance(1);
        Tap("StartButton");
        Await(() => play.Texts.Contains("If you start another game now, you may miss it. Play anyway?"));
        stage.Advance(1);
        // Declining the other game brings the call back, since the match is still waiting.
        Tap("SecondaryButton");
        PopupController.Instance.TryClosingActivePopup();
        Await(() => play.Texts.Contains(call));
        stage.Advance(1);
        // Declining the call doesn't give up the match at once. It first names the cost, and the
        // second button there leads back to the call.
        Tap("declineButton");
        Await(() => play.Texts.Contains(cost));
        stage.Advance(1);
        Tap("SecondaryButton");
        Await(() => play.Texts.Contains(call));
        stage.Advance(1);
        Tap("acceptButton");
        Await(GameController.Instance.IsActive);
        Await(() => play.Find("Menubutton") != null);
        stage.Advance(2);
        Tap("Menubutton");
        Tap("LeaveButton");
        Assert.Contains(cost, play.Texts);
        // The player stays at the table here, so what follows is a lost line and no decision to
        // leave.
        Tap("SecondaryButton");
        // So is whoever has given up on a line over which nobody has heard it.
        GameController.Instance.RouterForceKick();
        Await(() => InLobby && play.Texts.Contains(call));
    }

    [Fact]
    public void Nobody_is_called_away_from_a_game_and_a_match_without_a_table_is_forgotten()
    {
        const string called = "Your tournament match is live!";
        Await(() => Cups.CanShowLobbyButton() && RouterController.Instance.IsConnected());
        // It's their own match that calls: they have paid for it.
        DuzuCache.NotificationEnabled = false;
        JoinTable();
        Await(GameController.Instance.IsActive);
        // The update is handed straight to the client and names a match the backend knows nothing
        // of, so a later attempt to join it must fail.
        Cups.ParseZederuStatusServerUpdate(ZederuUpdatePacket.Write(ZederuUpdateType.MATCH_LIVE, "other", "other-1"));
        stage.Advance(3);
        Assert.DoesNotContain(called, play.Texts);
        Assert.True(GameController.Instance.IsActive());
        GameController.Instance.ManualUserLeaveGame();
        // The call was kept during the game and is shown once the player is back in the lobby.
        Await(() => InLobby && play.Texts.Contains(called));

        // A colour is chosen before the attempt to show that a match which doesn't start leaves
        // the player's choice as it was.
        PawnSelectionController.Instance.SetPawnColor(PawnSelectionController.ToColor("blue"));
        stage.Advance(1);
        Tap("acceptButton");
        Await(() => play.Texts.Contains("This tournament game couldn't start. Please try again."));
        Assert.Equal("blue", PawnSelectionController.Instance.SelectedPawnColorName);
        stage.Advance(1);
        Tap("ContinueButton");
        Await(() => IsShown(POPUPS.ZEDERU_LOBBY_POPUP));
        // Asking again for anything still open must find nothing: the failed match is not offered
        // a second time.
        Cups.CheckAndShowPopups(false);
        stage.Advance(3);
        Assert.DoesNotContain("Your tournament match is still going on.", play.Texts);
    }

    [Fact]
    public void A_prize_that_another_device_has_collected_is_offered_no_longer()
    {
        Announce(minutes: 20);
        backend.Database.Change(() =>
        {
            // The prize is written into the player's state directly, for a cup that was never
            // played here. Reading and saving happen in one change of the database.
            var won = Service<PlayerStates>().Read<Backend.Tournaments.TournamentPrizes>(Player.Pid);
            won.prizes["frost-9"] = new() { rank = 1, reward = JSONNode.Parse("""{ "coins": 4000 }""") };
            Service<PlayerStates>().Save(won);
        });
        FetchExtended();
        AwaitTurn(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP);
        stage.Advance(3);
        var coins = Coins;
        // The prize is claimed past this client, which still shows it as open.
        DoElsewhere("/user/zederu/claim", new ClaimTournamentReward { eventId = "frost-9" });
        PopupController.Instance.TryClosingActivePopup();
        Await(() => !IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
        // Closing the popup must not collect the prize again: 4000 are added once, by the other
        // device.
        Assert.Equal(coins + 4000, Coins);
        VisitLobby();
        stage.Advance(3);
        Assert.False(IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
    }

    /// <summary>
    /// The cup begins at ten minutes. At 7 there are three left and the call still makes sense; at
    /// 11 it has begun and the call must not come.
    /// </summary>
    [Theory]
    [InlineData(7, true)]
    [InlineData(11, false)]
    public void Who_comes_from_a_game_is_called_to_a_cup_that_can_still_be_entered(int minutes, bool isCalled)
    {
        const string call = "Check in: your tournament begins soon.";
        Announce(minutes: 10);
        Await(() => backend.Database.Change(() => Service<Backend.Tournaments.Tournaments>().PageOf(Player.Pid)).cups.Any(cup => cup.id == "frost-0"));
        backend.Database.Change(() => Service<Backend.Tournaments.Tournaments>().Enter(Player.Pid, "frost-0"));
        JoinTable();
        Await(GameController.Instance.IsActive);
        // The update arrives during the game and is kept, so whether it is still of use is decided
        // when the player returns.
        Cups.ParseZederuStatusServerUpdate(ZederuUpdatePacket.Write(ZederuUpdateType.EVENT_CHECK_IN_OPENED, "frost-0"));
        ServerTime.Ahead = TimeSpan.FromMinutes(minutes);
        GameController.Instance.ManualUserLeaveGame();
        Await(() => InLobby);
        if (isCalled)
        {
            Await(() => play.Texts.Contains(call));
            // There are some minutes left.
            Assert.Null(play.Find("ModeLabel"));
        }
        else for (var i = 0; i < 40; i++)
        {
            stage.Advance(.25);
            Assert.DoesNotContain(call, play.Texts);
        }
    }

    /// <summary>Begins a cup's match with a rival who won't come.</summary>
    private void CallToMatch(int window)
    {
        // Both places of the cup are taken by players, the second of them created only in the
        // store. Nobody plays for that one, so the rival is checked in but never comes to the
        // table.
        Announce(minutes: 10, window);
        var away = Service<PlayerStore>().Create("IN", 0).Player.Pid;
        // Does the same for both players within a single change of the database.
        void ForBoth(Action<string> act) => backend.Database.Change(() => { foreach (var pid in new[] { Player.Pid, away }) act(pid); });
        Await(() => backend.Database.Change(() => Service<Backend.Tournaments.Tournaments>().PageOf(away)).cups.Any(cup => cup.id == "frost-0"));
        ForBoth(pid => Service<Backend.Tournaments.Tournaments>().Enter(pid, "frost-0"));
        ServerTime.Ahead = TimeSpan.FromMinutes(6);
        ForBoth(pid => Service<Backend.Tournaments.Tournaments>().CheckIn(pid, "frost-0"));
        ServerTime.Ahead = TimeSpan.FromMinutes(11);
    }

    [Fact]
    public void Who_waits_at_the_table_in_vain_is_told_and_goes_on()
    {
        // A window of three seconds keeps the wait for the missing rival short.
        CallToMatch(window: 3);
        Await(() => play.Texts.Contains("Your opponent didn’t come. You go on!"));
        stage.Advance(1);
        Tap("ContinueButton");
        // The cup is won with it: the prize comes first when it's known by then.
        Await(() => InLobby && (IsShown(POPUPS.ZEDERU_LOBBY_POPUP) || IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP)));
    }

    /// <summary>A player who was among strangers gets a seat at any other table.</summary>
    [Theory]
    [InlineData("strangers")]
    [InlineData("a friend")]
    [InlineData("a cup")]
    public void Who_has_lost_their_seat_before_the_game_comes_to_the_lobby_from_a_friend_and_back_to_a_cups_match(string table)
    {
        if (table == "a cup") CallToMatch(window: 60);
        else
        {
            ChangeContent("games", "3000", "60000");
            DuzuCache.StreakInfoShown = true;
            GameController.Instance.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_2v2, 100, ConstantsDuzu.GameColorOrder[0],
                partnerType: table == "a friend" ? TeamPartnerType.FRIENDS : TeamPartnerType.STRANGERS);
        }
        Await(() => GameController.Instance.Game != null && SceneController.Instance.IsInGame());
        // Kept to tell a new game from the old one, since a game is present before and after.
        var before = GameController.Instance.Game!;
        stage.Advance(1);
        // An acknowledgement with nothing filled in is handed to the client as the table's answer,
        // and the client takes it to mean that the seat is gone.
        GameController.Instance.ProcessMessage(new ReconnectAckPacket());
        // Among strangers the client may go straight on to another table, so the lobby is awaited
        // only in the other two cases.
        if (table != "strangers") Await(() => InLobby);
        if (table == "a friend") Await(() => play.Texts.Contains("You're no longer at the table."));
        else Await(() => GameController.Instance.Game is { } game && game != before);
        // Only the cup's player is back in a tournament match; among strangers it is an ordinary
        // table, and with a friend there is no new one.
        Assert.Equal(table == "a cup", GameController.Instance.isTournamentRoom());
    }

    /// <summary>Who wins quickly is asked to check in again within minutes.</summary>
    [Fact]
    public void Whoever_has_heard_nothing_as_they_checked_in_can_do_so_for_the_next_round()
    {
        string[] names = ["Clover", "Pepper", "Mochi", "Maple"];
        Announce(minutes: 20);
        // Four names and four players make a cup of two rounds, so that a winner has a next match
        // to check in for.
        ChangeContent("tournaments", "\"Clover\", \"Pepper\"", string.Join(',', names.Select(name => $"\"{name}\"")));
        ChangeContent("tournaments", "\"players\": 2", "\"players\": 4");
        backend.Database.Change(() => Service<Backend.Tournaments.Tournaments>().Enter(Player.Pid, "frost-0"));
        ServerTime.Ahead = TimeSpan.FromMinutes(16);
        void CheckIn()
        {
            // All popups are closed so that the page is opened afresh and shows the check-in as it
            // stands now.
            PopupController.Instance.HideAllActivePopups();
            stage.Advance(1);
            ZederuController.ShowPopup();
            Await(() => play.Texts.Any(text => text.StartsWith("Check in ", StringComparison.Ordinal)));
            play.Find("ActionButton")!.GetComponent<Engine.Button>()!.Click();
        }
        GoUnheard("/zederu/checkIn", CheckIn);
        // Reads the stored state anew at each call and returns a copy of it. Single relies on
        // there being exactly one cup in the table.
        Backend.Tournaments.Cup Cup() =>
            backend.Database.Query("SELECT state FROM cups", row => Engine.Records.Read<Backend.Tournaments.Cup>(row.GetString(0))).Single();
        backend.Database.Change(() =>
        {
            // The copy is read once, changed step by step and written back below; without that
            // last step the backend would see none of it.
            var (cup, now) = (Cup(), Backend.ServerTime.Now.ToUnixTimeMilliseconds());
            // The numbers repeat the announced content: four players, 300 and 90 for the check-ins
            // and 60 for the window. They have to be changed together with it.
            var plan = new Backend.Tournaments.TournamentPlan(4, 300, 90, 60, names, []);
            cup.Begin(plan, now);
            // The order matters: the cup must begin before the player has a match, and that match
            // must be decided for them before the cup can play on to the next round.
            Backend.Tournaments.Cup.Decide(cup.MatchOf(Player.Pid)!, cup.Find(Player.Pid));
            cup.PlayOn(plan, now, _ => false);
            backend.Database.Execute("UPDATE cups SET state = $state", ("$state", Engine.Records.Write(cup)));
        });
        CheckIn();
        // Checked in the stored cup and not on the page, as only this shows that the second
        // check-in has reached the backend. Find gives the player's index in the list.
        Await(() => Cup().players[Cup().Find(Player.Pid)].isCheckedIn);
    }
}
