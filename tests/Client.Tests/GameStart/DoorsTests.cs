/*
 * Plays a real client against a test backend and checks the questions that stand between the
 * player and another game: the cup they may miss, the table they would leave, the bet they would
 * lose and the coins they lack. A scripted friend hosts a private table, and the player heads for
 * it by invitation, rematch, link, code, login or return. Tests call Host before anything that
 * reads the friend's table, and CheckIn at the moment from which the cup question is due. Each
 * refusal must leave things as they were, and each consent must lead on to the game.
 */
using Duzu.Backend.Tests;

namespace Duzu.Tests;

/// <summary>Whichever way leads to a game or out of one, the player hears first what it costs them elsewhere.</summary>
public sealed partial class DoorsTests : SlowTable
{
    private const string MayMissCup = "If you start another game now, you may miss it. Play anyway?";

    /// <summary>
    /// Null until Host has run; Room, Call, Enter and AssertLeavingCosts all read it.
    /// </summary>
    private ScriptedClient host_ = null!;

    /// <summary>
    /// The text has to match in full, and only an active popup counts, so this turns false once the
    /// question is answered.
    /// </summary>
    private bool IsAsked(string question) =>
        stage.Scenes.FindComponents<PopUp>(false).Any(message => message.PopupComponent.IsActive && message.BodyTxt.Text == question);

    /// <summary>Opens a table at which a friend waits.</summary>
    private void Host(long bet = 100)
    {
        wire.Delay = 20;
        host_ = NewPlayer(reaction: 700);
        // The friendship is in place before the table opens, and the wait below lasts until the
        // friend has a game, because the room id and key are read from it.
        backend.Database.Change(() => Service<Friendships>().Befriend(host_.Pid, Player.Pid));
        host_.OpenPrivateTable(RuleType.CLASSIC, GameType.TYPE_PRIVATE, bet);
        Pass(() => host_.Game != null);
        DuzuCache.StreakInfoShown = true;
    }

    /// <summary>
    /// The friend's room as the server would report it to a returning player; the login and back
    /// doors use it.
    /// </summary>
    private UserGetRoomInfo Room => new()
    {
        RoomId = host_.Game!.RoomId, LiveServerAddress = Player.GlobalAddress, BetAmount = 100, RType = RuleType.CLASSIC,
        gameType = (int)GameType.TYPE_PRIVATE,
    };

    /// <summary>
    /// A rematch is a public game of type 1 and an invitation a private one of type 4, though both
    /// name the friend's room. The call expires 20 seconds after the server time at which it is
    /// built, so each entry builds its own.
    /// </summary>
    private InviteStatus Call(bool isRematch) => new()
    {
        friendPid = host_.Pid, isRematch = isRematch, roomId = host_.Game!.RoomId, senderName = "Clover", showUpdate_ = false, betAmount = 100, rule_type = 1,
        gameType = isRematch ? 1 : 4, isPrivateTable = !isRematch, canLowerPrivateBet = true, timeInMs = UserController.Instance.ServerNow,
        ExpireTimeMS = UserController.Instance.ServerNow + 20_000,
    };

    /// <summary>Goes through a door that leads to the friend's table.</summary>
    private void Enter(string door)
    {
        void Accept(InviteStatus call)
        {
            // Telling is tried again until the router reports success, as the player may not be
            // connected yet.
            Await(() => Service<Routers>().Tell(Player.Pid, new StatusUpdatePacket { InviteStatuses = [call] }));
            // The one before may still be there, and one that has just come takes no taps.
            Await(() => play.Find("acceptButton") is { } accept
                && stage.Pointers.At(accept.Frame.WorldBounds.Center).FirstOrDefault()?.Object.IsWithin(accept) == true);
            stage.Advance(1);
            Tap("acceptButton");
        }

        switch (door)
        {
            case "call": Accept(Call(isRematch: false)); break;
            case "rematch": Accept(Call(isRematch: true)); break;
            case "link": ApplicationController.Instance.setAppLaunchURI(PromoController.GenerateReferralLink("", host_.Game!.PrivateRoomKey)); break;
            case "login": UserController.Instance.TakeRooms(new() { RoomInfo = Room }); break;
            case "code":
                // Enter can run twice in one test, so whatever the first round left open is
                // cleared before the code entry appears.
                PopupController.Instance.HideAllActivePopups();
                ActionOpenCodeEntryPopup.Create().RunAction();
                stage.Advance(1);
                play.Type(host_.Game!.PrivateRoomKey);
                Tap("EntryCode");
                break;
            case "back":
                // The same room is offered again on a second entry, so the remembered last room is
                // emptied first.
                DuzuCache.LastGameRoom = "";
                UserController.Instance.CheckOldRoomJoinInfo(Room);
                stage.Advance(1);
                Tap("ContinueButton");
                break;
            // A misspelt door in the test data fails here instead of passing as a door that asks
            // nothing.
            default: throw new ArgumentException(door);
        }
    }

    private void CheckIn()
    {
        // The update is handed straight to the controller, so the cup and the connection must be
        // ready before it.
        Await(() => ZederuController.Instance.CanShowLobbyButton() && RouterController.Instance.IsConnected());
        ZederuController.Instance.ParseZederuStatusServerUpdate(
            ZederuUpdatePacket.Write(ZederuUpdateType.PLAYER_CHECKED_IN_FOR_MATCH, "frost-0", "frost-0-next"));
    }

    [Theory, InlineData("ComputerButton", "StartButton"), InlineData("LocalButton", "StrtButton")]
    public void Who_is_expected_at_a_cup_is_asked_when_they_begin_a_game_and_may_choose_on(string choice, string start)
    {
        CheckIn();
        Tap(choice);
        // Choosing the kind of game commits to nothing yet; the question belongs to the start
        // button.
        Assert.False(IsAsked(MayMissCup));
        Tap(start);
        Assert.True(IsAsked(MayMissCup));
        Tap("SecondaryButton");
        // Declining has to free the button again, or the next tap could not bring the question
        // back.
        Assert.False(Utils.IsBusy(play.Find(start)!));
        Tap(start);
        Assert.True(IsAsked(MayMissCup));
        Tap("PrimaryButton");
        Pass(Match.IsActive);
        Assert.False(IsAsked(MayMissCup));
    }

    [Theory, InlineData("NextBtn"), InlineData("RematchBtn")]
    public void Who_is_expected_at_a_cup_is_asked_before_they_play_on_and_may_stay_at_the_result(string button)
    {
        Host();
        // The friend gives up the private table and joins the same kind of game for the same bet,
        // so that the two can meet.
        host_.Leave();
        host_.Join(RuleType.RUSH, GameType.TYPE_1v1, 100);
        Join(RuleType.RUSH, GameType.TYPE_1v1);
        PlayOn(() => Game.IsGameOver);
        var before = Game;
        // Checking in only after the game is over keeps the question away from the first join; it
        // must come from the button on the result.
        CheckIn();
        Pass(() => play.Texts.Contains("Play again"));
        stage.Advance(1);
        Tap(button);
        Assert.True(IsAsked(MayMissCup));
        Tap("SecondaryButton");
        // Staying means that the result is still shown, nothing is being joined and the finished
        // game is the same object as before.
        Assert.Equal((true, false, before), (ResultPopups.IsShown, Match.IsJoiningRoom(), Match.Game));
        Tap(button);
        Tap("PrimaryButton");
        // Next leads to a different game than the finished one, whereas a rematch is proven by the
        // answer that the friend hears.
        if (button == "NextBtn") AwaitGame(before);
        else Pass(() => host_.Heard.Exists(packet => packet is RematchRequestAckPacket));
    }

    /// <summary>
    /// Each door is used twice, declined and then accepted, so a refusal must neither block the
    /// door nor silence the question.
    /// </summary>
    [Theory, InlineData("call"), InlineData("rematch"), InlineData("link"), InlineData("code"), InlineData("login"), InlineData("back")]
    public void Who_is_expected_at_a_cup_is_asked_at_every_door_and_once(string door)
    {
        Host();
        CheckIn();
        void Answer(string button)
        {
            Enter(door);
            Await(() => IsAsked(MayMissCup));
            stage.Advance(1);
            Tap(button);
        }

        Answer("SecondaryButton");
        stage.Advance(3);
        // One seated player is the friend alone: the refusal came before any seat was taken.
        Assert.Equal((false, 1), (Match.IsJoiningRoom(), host_.Game!.GetSeatedPlayers()));
        Assert.Null(play.Find("LoadingLayer"));
        // The next game isn't the friend's.
        Assert.Equal("", Player.InviteLiveServerAddress + Player.InviteSslServerAddress);
        Answer("PrimaryButton");
        Pass(() => host_.Game.GetSeatedPlayers() == 2);
        Assert.False(IsAsked(MayMissCup));
    }

    [Fact]
    public void Who_would_leave_a_game_for_a_friends_hears_of_their_cup_before_they_go()
    {
        Host();
        Join(RuleType.CLASSIC, GameType.TYPE_1v1);
        // The pattern also fails while there is no table, so the test goes on only with a board
        // that is ready.
        Pass(() => Table is { boardComponent.IsInitialized: true });
        CheckIn();
        Enter("call");
        Await(() => play.Texts.Contains("Change tables?"));
        stage.Advance(1);
        Tap("PrimaryButton");
        // Two questions come in turn, first about changing tables and then about the cup. The own
        // game must still run during the second, since a refusal there has to leave it intact.
        Await(() => IsAsked(MayMissCup));
        Assert.True(Match.IsActive());
        Tap("PrimaryButton");
        Pass(() => host_.Game!.GetSeatedPlayers() == 2);
        Assert.False(IsAsked(MayMissCup));
    }

    /// <param name="stay">The button that leads back to the game.</param>
    private void AssertLeavingCosts(string way, string stay, params string[] costs)
    {
        // Needs Host first. The player gets a game of their own, tries to leave it and must read
        // each cost as part of some text on screen; afterwards that game still runs and the friend
        // still sits alone.
        Join(RuleType.CLASSIC, GameType.TYPE_1v1);
        Pass(() => Table is { boardComponent.IsInitialized: true });
        stage.Advance(2);
        // The menu is the one way that leads to no other table, so Enter does not know it.
        if (way != "menu") Enter(way);
        else
        {
            Tap("Menubutton");
            Tap("LeaveButton");
        }
        Await(() => costs.All(cost => play.Texts.Any(text => text.Contains(cost, StringComparison.Ordinal))));
        stage.Advance(1);
        Tap(stay);
        Assert.Equal((true, 1), (Match.IsActive(), host_.Game!.GetSeatedPlayers()));
    }

    [Theory, InlineData("menu"), InlineData("call"), InlineData("link")]
    public void Whoever_leaves_a_game_reads_what_it_costs_whichever_way_they_go(string way)
    {
        Host();
        AssertLeavingCosts(way, "SecondaryButton", "your bet of 100 coins");
    }

    /// <summary>
    /// Both amounts are below the bet of 100, and 0 covers the empty purse. The window is opened,
    /// or the first game finished, before the coins go, so the client still shows the old sum.
    /// </summary>
    [Theory, InlineData("StartButton", 40), InlineData("StartButton", 0), InlineData("NextBtn", 40)]
    public void Who_has_fewer_coins_than_the_window_shows_is_helped_as_whoever_knows_it(string button, long left)
    {
        if (button == "NextBtn")
        {
            Join(RuleType.CLASSIC, GameType.TYPE_1v1);
            PlayOn(() => Game.IsGameOver);
            Pass(() => play.Texts.Contains("Play again"));
            stage.Advance(1);
        }
        else
        {
            ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_1v1, RuleType.CLASSIC).RunAction();
            stage.Advance(1);
        }
        // Spent on another device, and nobody has told this one.
        backend.Database.Change(() => Service<Purses>().Spend(Player.Pid, "test", Service<PlayerStore>().Find(Player.Pid)!.Coins - left));
        Tap(button);
        // Either of the two popups will do. The balance afterwards shows that the client has also
        // taken over the server's sum.
        Pass(() => IsShown(POPUPS.NEW_INSUFFICIENT_FUNDS_POPUP) || IsShown(POPUPS.INSUFFICIENT_FUNDS_POPUP));
        Assert.Equal(left, Player.Coins);
    }

    [Fact]
    public void Who_cant_pay_at_a_friends_table_hears_it_before_they_leave_theirs()
    {
        Join(RuleType.CLASSIC, GameType.TYPE_1v1);
        Pass(() => Table is { boardComponent.IsInitialized: true });
        // The bet of 90,000 is beyond the player's coins, so the lack must be told at once,
        // without first asking them to give up their table.
        UserController.Instance.ProcessPrivateTableJoin("friends", "ws://invited", "", RuleType.CLASSIC, 90_000, ConstantsDuzu.JOIN_THROUGH_CODE,
            GameType.TYPE_PRIVATE, false);
        stage.Advance(1);
        Assert.DoesNotContain("Change tables?", play.Texts);
        Assert.True(IsShown(POPUPS.NEW_INSUFFICIENT_FUNDS_POPUP) || IsShown(POPUPS.INSUFFICIENT_FUNDS_POPUP));
        // No other game can begin here while this one goes on.
        Assert.DoesNotContain("Play offline", play.Texts);
    }
}
