/*
 * Seats a scripted host and the player at one private table through Meet, then cuts and mends the
 * player's line around the moments when the host starts a game, asks for a rematch or is left. The
 * host speaks in packets, and host_.Game shows how the table stands while the player can't hear of
 * it. Each test decides by the order of cut, packet and mend what the player has missed, and then
 * checks where they end up: in the game, at the result or in the lobby.
 */
using Duzu.Backend.Tests;

namespace Duzu.Tests;

/// <summary>A friend's private table, to which the player's line is cut at the worst moments.</summary>
public sealed class FriendsWithBadLinesTests : SlowTable
{
    /// <summary>
    /// Set by Meet, which a test has to call before it uses the host.
    /// </summary>
    private ScriptedClient host_ = null!;

    private void Meet(GameType mode)
    {
        wire.Delay = 100;
        host_ = NewPlayer(reaction: 700);
        host_.OpenPrivateTable(RuleType.CLASSIC, mode, 100);
        Pass(() => host_.Game != null);
        DuzuCache.StreakInfoShown = true;
        // The player always joins as TYPE_PRIVATE, even where the host has opened the table with
        // another mode; the room's id leads them to it.
        Match.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100, ConstantsDuzu.GameColorOrder[0], host_.Game!.RoomId);
        // Both sides have to be ready: the host must see two seated, and the player's own board
        // must be built.
        Pass(() => host_.Game.GetSeatedPlayers() == 2 && Table is { boardComponent.IsInitialized: true });
    }

    [Theory]
    [InlineData(GameType.TYPE_PRIVATE)]
    [InlineData(GameType.TYPE_2v2)]
    public void Who_was_cut_off_as_the_host_began_comes_back_into_the_game(GameType mode)
    {
        Meet(mode);
        Pass(2);
        wire.Cut();
        host_.Say(new GameStartActionPacket(false, 0));
        // The host's view is asked, because the player's can't change while the line is cut. Three
        // more seconds let the game run on without them before the mending.
        Pass(() => host_.Game!.IsActive());
        Pass(3);
        wire.Mend();
        Pass(() => Match.IsActive());
        PlayOn(() => Match.IsMyTurn());
        Assert.False(PopupController.Instance.IsAnyPopupActive());
        Assert.Equal(host_.Game!.InstanceId, Game.InstanceId);
        // The game counts once for the player, though they were cut off when it began.
        Assert.Equal(1, Player.GamesPLayed);
        PlayOn(() => Game.IsGameOver);
    }

    [Fact]
    public void Who_waits_on_a_dead_line_is_asked_to_try_again_and_not_to_leave()
    {
        Meet(GameType.TYPE_PRIVATE);
        Pass(2);
        wire.Cut();
        Pass(() => play.Texts.Contains("Try again"));
        Pass(1);
        Assert.DoesNotContain(LanguageManager.Instance.GetText("LEAVE_GAME_CONFIRM_TEXT"), play.Texts);
        // The line is mended before the tap, so that this new try can succeed.
        wire.Mend();
        Tap("PrimaryButton");
        Pass(() => !Match.IsReconnecting());
        host_.Say(new GameStartActionPacket(false, 0));
        Pass(() => Match.IsActive());
    }

    [Fact]
    public void Who_has_gone_to_the_lobby_on_a_dead_line_doesnt_pay_for_the_game_that_the_host_begins()
    {
        Meet(GameType.TYPE_PRIVATE);
        Pass(2);
        wire.Cut();
        Pass(() => play.Texts.Contains("Try again"));
        Pass(1);
        play.Tap(play.All<Engine.Button>("SecondaryButton")[0].Object);
        Pass(() => InLobby);
        wire.Mend();
        // The router's line is a real one.
        Await(() =>
        {
            Pass(.1);
            // The host may begin only after the server has given up the player's seat, or the
            // start would still include them. Each try also moves the table's time on by a tenth
            // of a second.
            return Service<GameServer>().FindTableOf(Player.Pid) == null;
        });
        Assert.Equal(1, host_.Game!.GetSeatedPlayers());
        host_.Say(new GameStartActionPacket(false, 1));
        Pass(() => host_.Game.IsActive());
        // A stake of 100 would have left 4900.
        Assert.Equal(5000, Service<PlayerStore>().Find(Player.Pid)!.Coins);
    }

    [Fact]
    public void Who_leaves_just_as_the_line_comes_back_stays_in_the_lobby()
    {
        Meet(GameType.TYPE_PRIVATE);
        host_.Say(new GameStartActionPacket(false, 0));
        PlayOn(() => Match.IsMyTurn());
        wire.Cut();
        Pass(Match.IsReconnecting);
        // The longer delay is set before the mending, so that the table's answer is still on its
        // way when the player leaves.
        wire.Delay = 500;
        wire.Mend();
        // The table has been asked, and hasn't answered yet.
        Pass(() => !Match.IsReconnecting());
        Match.ManualUserLeaveGame();
        Pass(() => InLobby);
        var left = Clock.RealTime;
        // The check stands inside the condition, so it is made on every pass for fifteen seconds
        // and also catches a short return to the table.
        Pass(() =>
        {
            Assert.False(SceneController.Instance.IsInGame());
            return Clock.RealTime > left + 15;
        });
        Assert.Null(Match.Game);
    }

    /// <summary>A server that is told to pass a table by wouldn't lead there.</summary>
    [Fact]
    public void Who_has_left_a_game_of_friends_and_comes_back_for_the_next_one_doesnt_ask_to_pass_their_table_by()
    {
        Meet(GameType.TYPE_PRIVATE);
        // Kept here because the player leaves this game and needs the id to come back.
        var room = Game.RoomId;
        // With a third player seated, two are left at the table when the player goes.
        NewPlayer().Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100, room);
        host_.Say(new GameStartActionPacket(false, 0));
        PlayOn(() => Match.IsMyTurn());
        Match.ManualUserLeaveGame();
        Pass(() => InLobby && host_.Game!.IsGameOver);
        host_.Say(new RematchRequestPacket(room, 0));
        Match.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100, ConstantsDuzu.GameColorOrder[0], room);
        Pass(() => Match.Game?.RoomId == room);
        // FindLast takes the join of the return, not the first one that Meet has sent.
        Assert.Equal("", JSONNode.Parse(wire.Said.FindLast(text => text.Contains(RoomJoinPacket.Id))!)["MP"]["SP"].Text);
    }

    [Fact]
    public void Nobody_is_said_to_be_invited_on_a_dead_line()
    {
        var pid = backend.Players.Create("IN", 0).Player.Pid;
        backend.Database.Change(() => Service<Friendships>().Befriend(pid, Player.Pid));
        // The friendship was written straight into the database, so the client has to fetch its
        // list before it can offer this friend.
        Log.Watch(FriendController.Instance.Refresh());
        Await(() => FriendController.GetCombinedFriends().Any(friend => friend.Pid == pid));
        Meet(GameType.TYPE_PRIVATE);
        Pass(2);
        FriendsActionsPopup.ShowInGameInvite();
        Pass(() => play.Find("actionButton") != null);
        // Looks the button up anew on each call, since the popup is closed and shown again in
        // between.
        Engine.Button Invite() => play.Find<Engine.Button>("actionButton");
        wire.Cut();
        Pass(() => Match.IsReconnecting());
        play.Tap("actionButton");
        Pass(1);
        Assert.Contains("We can't reach the game right now.", play.Texts);
        // A failed invitation must leave the button ready for another tap.
        Assert.Equal(("Invite", true), (Invite().Label!.Text, Invite().Interactable));
        PopupController.Instance.TryClosingActivePopup();
        PopupController.Instance.HidePopup(POPUPS.FRIENDS_ACTIONS_POPUP);
        wire.Mend();
        Pass(() => !Match.IsReconnecting());
        Pass(2);
        FriendsActionsPopup.ShowInGameInvite();
        Pass(1);
        play.Tap("actionButton");
        Pass(1);
        Assert.Equal(("Sent", false), (Invite().Label!.Text, Invite().Interactable));
    }

    [Theory]
    [InlineData(15)]
    [InlineData(0)]
    public void Who_was_cut_off_as_the_host_asked_has_time_to_answer(int thinks)
    {
        Meet(GameType.TYPE_PRIVATE);
        host_.Say(new GameStartActionPacket(false, 0));
        PlayOn(() => Match.Game?.IsGameOver == true);
        var first = Game.InstanceId;
        Pass(() => ResultPopups.IsShown);
        wire.Cut();
        host_.Say(new RematchRequestPacket(host_.Game!.RoomId, 0));
        // The request is twelve seconds old when the line comes back. With 15 more to think and
        // one before the tap, the answer comes some 28 seconds after the question and must still
        // count.
        Pass(12);
        wire.Mend();
        Pass(() => IsShown(POPUPS.REMATCH_RECIEVER));
        // With 0 the host begins before the player has answered; with 15 the start is said only
        // after the yes.
        Pass(thinks);
        // The host can't know.
        if (thinks == 0) host_.Say(new GameStartActionPacket(false, 1));
        Pass(1);
        Tap("acceptButton");
        Pass(1);
        if (thinks > 0) host_.Say(new GameStartActionPacket(false, 0));
        Pass(() => Match.IsActive());
        Assert.NotEqual(first, Game.InstanceId);
        PlayOn(() => Match.IsMyTurn());
        Assert.False(PopupController.Instance.IsAnyPopupActive());
    }

    [Fact]
    public void Who_says_yes_on_a_dead_line_to_a_host_who_begins_without_them_comes_to_the_lobby()
    {
        Meet(GameType.TYPE_PRIVATE);
        host_.Say(new GameStartActionPacket(false, 0));
        PlayOn(() => Match.Game?.IsGameOver == true);
        Pass(() => ResultPopups.IsShown);
        host_.Say(new RematchRequestPacket(host_.Game!.RoomId, 0));
        Pass(() => IsShown(POPUPS.REMATCH_RECIEVER));
        Pass(1);
        wire.Cut();
        Tap("acceptButton");
        Pass(1);
        host_.Say(new GameStartActionPacket(false, 1));
        // The line is mended only once the host's game runs, so the yes tapped on the dead line
        // comes too late for a seat.
        Pass(() => host_.Game.IsActive());
        wire.Mend();
        Pass(() => InLobby);
        Assert.Contains(LanguageManager.Instance.GetText("SEAT_LOST"), play.Texts);
    }
}
