/*
 * Plays friendship against a running server: requests, cards, blocking, presence, invitations to
 * private tables and the reward for linked accounts. Most tests change the server's data through
 * Change, make the game hear of it by Refresh or by the router, and wait until People or the cards
 * show it. Other players are only imitated: OpenLine gives them a line to the router, OpenTable
 * and GameLine a seat at the game server, Ask a web request. Service reaches into the server
 * itself, so both sides can be compared. A line must stay open and keep talking for its owner to
 * count as present.
 */
using System.Net.Sockets;
using System.Text;

namespace Duzu.Tests;

public sealed class FriendsTests : OnlineLobby
{
    /// <summary>
    /// Exists on the server only; the game under test knows nothing of this player until it asks or
    /// is told. The returned pid is what the other helpers work with.
    /// </summary>
    private string NewPlayer(string name)
    {
        var players = Service<PlayerStore>();
        var (player, _) = players.Create("IN", 0);
        Change(() => players.SetProfile(player.Pid, name, 3, "IN"));
        return player.Pid;
    }

    private void Change(Action work) => backend.Database.Change(work);
    private Friendships Friendships => Service<Friendships>();

    /// <summary>
    /// The page opens before the friends are loaded, so both the data and the movement of the page
    /// are waited for before anything is pressed.
    /// </summary>
    private void Open()
    {
        Tap("friends");
        Await(() => FriendController.Instance.IsInitialized());
        stage.Advance(1);
    }

    /// <summary>The people on the page in front.</summary>
    private IEnumerable<(SceneObject Card, string Name)> Shown => from label in play.Find("Page")!.GetComponentsInChildren<Label>()
        where label.Object.Name == "Name"
        orderby label.Frame.Position.Y descending
        select ((label.Object.GetComponentInParent<FriendsCard>() as Component ?? label.Object.GetComponentInParent<CommonManageFriendsCard>())!.Object,
            label.Text);
    /// <summary>
    /// Read from the screen at each use, so a wait on it sees cards come and go.
    /// </summary>
    private string[] Cards => [.. Shown.Select(card => card.Name)];

    /// <summary>
    /// Needs exactly one card with this name and exactly one button called so on it; none or two
    /// make Single throw. The second before lets cards settle, the one after lets the press take
    /// effect.
    /// </summary>
    private void Press(string name, string deed)
    {
        stage.Advance(1);
        play.Tap(Shown.Single(card => card.Name == name).Card.Descendants(false).Single(button => button.Name == deed));
        stage.Advance(1);
    }

    /// <summary>
    /// Empties the field before tapping it, so the text replaces what an earlier call typed instead
    /// of being added to it.
    /// </summary>
    private void Type(string field, string text)
    {
        play.Find<TextField>(field).Text = "";
        Tap(field);
        play.Type(text);
        stage.Advance(1);
    }

    /// <summary>A player's card grows when the rest of it comes.</summary>
    private void PressOnCard(string button)
    {
        Await(() => play.Find(button) != null);
        stage.Advance(1);
        Await(() => play.Find("SpinnerContainerForPartialData") == null);
        stage.Advance(.5);
        Tap(button);
    }

    [Fact]
    public void Who_asks_to_be_a_friend_can_be_refused_on_their_card()
    {
        var ada = NewPlayer("Ada");
        Change(() => Friendships.Ask(ada, Player.Pid));
        Log.Watch(FriendController.Instance.Refresh());
        FriendRequestUIState State() => FriendRequestService.Instance.GetFriendRequestUIState(ada);
        Await(() => State() == FriendRequestUIState.RequestRecieved);
        ActionShowPlayerProfile.Create(ada, "Ada", 3).RunAction();
        PressOnCard("reject");
        // After a refusal the state is that of a stranger, so the player could now ask Ada. The
        // card must follow and lose its reject button.
        Await(() => State() == FriendRequestUIState.SendFriendRequest);
        stage.Advance(1);
        Assert.Null(play.Find("reject"));
    }

    [Fact]
    public void Who_has_refused_somebody_at_a_table_is_not_asked_again()
    {
        var ada = NewPlayer("Ada");
        // Ada's line to the game server; what the server sends her is thrown away. She sits down
        // first at a table for two with a bet of 100, and the game then asks for the same rules,
        // type and bet, so the two meet.
        var line = new GameLine(Service<GameServer>(), _ => { });
        Log.Watch(line.Receive(new RoomJoinPacket(ada, "", Service<Receipts>().Issue(ada), (int)RuleType.CLASSIC, (int)GameType.TYPE_1v1, betAmount: 100).ToText()));
        GameController.Instance.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 100, ConstantsDuzu.GameColorOrder[0]);
        Await(() => SceneController.Instance.IsInGame() && GameController.Instance.Game?.IsInGame(ada) == true);
        Log.Watch(line.Receive(new FriendRequestPacket(Player.Pid, GameController.Instance.Game!.RoomId, FriendRequestType.FRIEND_REQUEST_ADD).ToText()));
        var requests = FriendRequestService.Instance;
        // By mail and at the table.
        Await(() => requests.GetFriendRequests().Count == 1 && requests.IngameFriendRequest.HasRecievedFriendREquest(ada));
        Log.Watch(requests.Reject(ada, FriendRequestSource.Legacy));
        // Checked right after Reject, without a wait: the request by mail and the one at the table
        // must both be gone here before the server has answered. The server's side is awaited
        // afterwards.
        Assert.Equal((0, FriendRequestUIState.SendFriendRequest), (requests.GetFriendRequests().Count, requests.GetFriendRequestUIState(ada)));
        Await(() => !Friendships.HasAsked(ada, Player.Pid));
    }

    /// <summary>A friend whose game is open elsewhere.</summary>
    private string Befriend(string name)
    {
        var pid = NewPlayer(name);
        Change(() => Friendships.Befriend(pid, Player.Pid));
        Log.Watch(FriendController.Instance.Refresh());
        Await(() => FriendController.People.getFriendByPid(pid)?.Name == name && RouterController.Instance.IsConnected());
        return pid;
    }

    /// <summary>
    /// Writes one message in the router's text form with its closing code, without which the reader
    /// couldn't tell where it ends. ASCII turns other letters into question marks, so only plain
    /// text may be sent this way.
    /// </summary>
    private static void Say<T>(TcpClient line, WsRouterMessage<T> message) =>
        line.GetStream().Write(Encoding.ASCII.GetBytes(RouterText.Of(message) + RouterText.EndMessageCode));

    /// <summary>
    /// A bare TCP line to the server's own port, joined in the name of pid with a freshly issued
    /// token. The caller owns it: closing it makes that player go offline.
    /// </summary>
    private TcpClient OpenLine(string pid)
    {
        var line = new TcpClient("127.0.0.1", new Uri(backend.Address).Port);
        Say(line, new WsRouterMessage<JoinRouterPacketParams>(PacketConstants.ROUTER_SERVICE.ROUTER, PacketConstants.ROUTER_URI.JOIN, 0, pid, new())
        {
            AT = Service<Receipts>().Issue(pid),
        });
        return line;
    }

    /// <summary>
    /// Seats the host at a private table and names the guest to be invited; an empty guest invites
    /// nobody. Opening a second table for the same host moves them there, which ends the first
    /// invitation.
    /// </summary>
    private GameLine OpenTable(string pid, long bet, string guest)
    {
        var line = new GameLine(Service<GameServer>(), _ => { });
        var join = new RoomJoinPacket(pid, "", Service<Receipts>().Issue(pid), (int)RuleType.CLASSIC, (int)GameType.TYPE_PRIVATE, betAmount: bet);
        join.InitPrivateOptions(bet, (int)RuleType.CLASSIC, (int)GameType.TYPE_PRIVATE, guest);
        Log.Watch(line.Receive(join.ToText()));
        return line;
    }

    /// <summary>
    /// True only while the host counts as playing and their invitation still stands. Asking has a
    /// side effect: it sends a sign of life on the line, so polling it in a wait keeps the host
    /// present. The line must therefore be open.
    /// </summary>
    private static bool IsAsked(string host, TcpClient line)
    {
        // Who is silent for long counts as gone.
        line.GetStream().Write("HB`"u8);
        return StatusController.Instance.StatusOf(host).status == PlayerStatus.STATUS_GAME && FriendController.People.InvitationOf(host) != null;
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_is_asked_to_a_table_sees_when_the_game_begins_or_the_host_sits_at_another(bool begins)
    {
        var ada = Befriend("Ada");
        using var presence = OpenLine(ada);
        var table = OpenTable(ada, 100, Player.Pid);
        Await(() => IsShown(POPUPS.INGAME_NOTIFICATION) && IsAsked(ada, presence));

        if (begins) Log.Watch(table.Receive(new GameStartActionPacket(false, 1).ToText()));
        else OpenTable(ada, 500, "");
        Await(() => !IsShown(POPUPS.INGAME_NOTIFICATION) && !IsAsked(ada, presence));
        // The host is in a game in both cases, so the notice went because the invitation ended,
        // not because the host was lost from sight.
        Assert.Equal(PlayerStatus.STATUS_GAME, StatusController.Instance.StatusOf(ada).status);
    }

    [Fact]
    public void Who_had_no_line_when_a_friends_table_began_is_no_longer_invited_there()
    {
        var (ada, ben) = (Befriend("Ada"), Befriend("Ben"));
        var table = OpenTable(ada, 100, Player.Pid);
        OpenTable(ben, 100, Player.Pid);
        static bool IsInvited(string pid) => FriendController.People.InvitationOf(pid) != null;
        Await(() => IsInvited(ada) && IsInvited(ben));
        var link = stage.Scenes.FindComponents<RouterConnectionHandler>(false).Single();
        // Leads the link away from the server. The game may begin only after the server counts the
        // player as absent, otherwise the news would still reach them over the old line.
        link.ConnectToRouter("127.0.0.1:1");
        Await(() => !Service<Routers>().IsPresent(Player.Pid));
        Log.Watch(table.Receive(new GameStartActionPacket(false, 1).ToText()));
        Await(() => Service<Invitations>().Of(Player.Pid).Count == 1);
        // The server is down to one invitation while the game, having heard nothing, still shows
        // both. Ada's must vanish on reconnecting, and Ben's must stay, so the list isn't simply
        // emptied.
        Assert.True(IsInvited(ada));
        link.ConnectToRouter(new Uri(backend.Address).Authority);
        Await(() => !IsInvited(ada));
        Assert.True(IsInvited(ben));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Nobody_gives_up_a_game_for_a_friends_table_that_begins_or_is_full(bool begins)
    {
        var ada = Befriend("Ada");
        using var presence = OpenLine(ada);
        JoinTable();
        Await(() => GameController.Instance.IsActive() && SceneController.Instance.IsInGame());
        // Remembered to prove at the end that the player still sits in the very same game.
        var game = GameController.Instance.Game!.InstanceId;
        // Set after the player's own game has begun and before the friend's table opens, so that
        // this table doesn't start by its countdown while the question is on the screen.
        ChangeContent("games", "\"Countdown\":1,", "\"Countdown\":10000000,");
        var table = OpenTable(ada, 100, Player.Pid);
        Await(() => IsAsked(ada, presence));
        // Kept from now on, because People no longer has it once the table begins or is full,
        // while its roomId is needed to fill the seats.
        var invitation = FriendController.People.InvitationOf(ada)!;
        SliderNotificationController.OnInviteAccept(new(invitation));
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("SWITCH_TABLE")));

        if (begins) Log.Watch(table.Receive(new GameStartActionPacket(false, 1).ToText()));
        else
            foreach (var other in new[] { "Ben", "Cleo", "Dora" }.Select(NewPlayer))
                Log.Watch(new GameLine(Service<GameServer>(), _ => { }).Receive(new RoomJoinPacket(other, "", Service<Receipts>().Issue(other),
                    (int)RuleType.CLASSIC, (int)GameType.TYPE_PRIVATE, invitation.roomId, betAmount: 100).ToText()));
        Await(() => !IsAsked(ada, presence));
        stage.Advance(1);
        // The question was put while the table was still open and is answered only after it has
        // closed. The yes must then bring the message that it is too late, and not leave the
        // current game.
        Tap("PrimaryButton");
        Assert.Contains(LanguageManager.Instance.GetText("INVITE_TOO_LATE"), play.Texts);
        Assert.Equal((true, game), (GameController.Instance.IsActive(), GameController.Instance.Game?.InstanceId));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whom_the_player_blocks_or_parts_with_asks_them_to_no_table_any_more(bool blocks)
    {
        var ada = Befriend("Ada");
        using var presence = OpenLine(ada);
        OpenTable(ada, 100, Player.Pid);
        // That they are friends now is told first.
        Await(() => IsShown(POPUPS.INGAME_NOTIFICATION) && play.Texts.Contains(LanguageManager.Instance.GetText("FRIEND_JOIN")));
        Log.Watch(blocks ? FriendController.Instance.BlockFriend(ada) : FriendController.Instance.RemoveFriends(ada));
        Await(() => !FriendController.People.IsFriend(ada));
        // Time for a notice that is waiting its turn to come up; the invitation must not appear
        // late.
        stage.Advance(2);
        Assert.False(IsShown(POPUPS.INGAME_NOTIFICATION));
    }

    [Fact]
    public void That_a_friend_waits_has_the_line_to_itself_and_can_be_read_in_all_languages()
    {
        var ada = Befriend("Ada");
        using var line = OpenLine(ada);
        Open();
        // The coins are seen first, so that their absence later shows that the waiting note has
        // taken their place.
        Await(() => play.Find("CoinIcon") != null);
        OpenTable(ada, 100, Player.Pid);
        Await(() => IsAsked(ada, line) && play.Find("Join") != null);
        stage.Advance(5);
        foreach (var language in LanguageTable.All)
        {
            LanguageManager.Instance.ChangeLanguage(language);
            // Cards don't have to notice a change of language by themselves here; this has them
            // written again before the text is measured.
            FriendController.Instance.NotifyFriendsListChanged();
            stage.Advance(.5);
            play.KeepPicture($"friend-waits-{language}");
            Assert.Null(play.Find("CoinIcon"));
            var note = play.Find("LastActiveText")!.GetComponent<Label>()!;
            // The text must be the translated one and also fit its place; the picture kept above
            // helps when a language fails.
            Assert.Equal((LanguageManager.Instance.GetText("FRIEND_WAITS"), true), (note.Text, note.Standing.Fits));
        }
    }

    [Fact]
    public void A_host_whose_line_was_cut_still_waits_and_who_presses_Join_twice_on_a_slow_line_is_on_the_way_once()
    {
        var ada = Befriend("Ada");
        var line = OpenLine(ada);
        OpenTable(ada, 100, Player.Pid);
        Await(() => IsAsked(ada, line));
        // Only the router's line is cut, the table stays. When Ada comes back without opening
        // another, her invitation must be there again.
        line.Dispose();
        Await(() => StatusController.Instance.StatusOf(ada) == FriendStatus.Offline);
        using var next = OpenLine(ada);
        Await(() => IsAsked(ada, next));

        // The system accepts the connection, but nobody answers the WebSocket greeting, so joining
        // neither succeeds nor fails and the game stays on its way. Port 0 lets the system choose
        // a free one.
        using var silent = new TcpListener(System.Net.IPAddress.Loopback, 0);
        silent.Start();
        var dialled = 0;
        // Counts the attempts to connect and sends them to the silent listener instead of the game
        // server.
        stage.Scenes.FindComponents<GameConnectionHandler>(false).Single().Dial = _ =>
        {
            dialled++;
            return DotNetConnection.Create($"ws://{silent.LocalEndpoint}");
        };
        Open();
        for (var i = 0; i < 2; i++)
        {
            SliderNotificationController.OnInviteAccept(new(FriendController.People.InvitationOf(ada)!));
            stage.Advance(1);
        }
        // Has the cards drawn anew, so the busy look of Join must come from the state of the
        // joining and not from the button that was pressed.
        FriendController.Instance.NotifyFriendsListChanged();
        stage.Advance(1);
        Assert.Equal((1, true), (dialled, Utils.IsBusy(play.Find("Join")!)));
        // Giving up the attempt must free the button again.
        GameController.Instance.Disconnect(false);
        stage.Advance(2);
        Assert.False(Utils.IsBusy(play.Find("Join")!));
    }

    [Fact]
    public void Who_has_a_bad_line_comes_only_once()
    {
        // There is one place for news.
        DuzuCache.VCRNotifierLastShown = Utils.SecondsNow();
        var ada = Befriend("Ada");
        // Counts how often the notice that a friend has come was taken away again, which happens
        // once for one showing.
        int Told() => counted.Count(row => row.StartsWith("popup/online_challenge_toaster/hide", StringComparison.Ordinal));
        void Come(TcpClient line) => Say(line, new WsRouterMessage<StatusSendPayload>("ST", "SS", 0, ada, new() { status = 1 }));
        using (var line = OpenLine(ada))
        {
            Come(line);
            Await(() => Told() == 1);
            // Sets the count of newcomers back, so the 0 at the end shows that the second coming
            // added nothing.
            FriendController.Instance.MarkSeen();
        }
        Await(() => StatusController.Instance.StatusOf(ada) == FriendStatus.Offline);
        using var next = OpenLine(ada);
        Come(next);
        Await(() => StatusController.Instance.StatusOf(ada).status == PlayerStatus.STAUS_LOBBY);
        // Long enough for a second notice to come and go, if there were one.
        stage.Advance(10);
        Assert.Equal((1, 0), (Told(), FriendController.Instance.CameOnlineCount));
    }

    [Fact]
    public void The_code_of_a_table_stays_when_nobody_could_be_asked_for_it()
    {
        ActionShowPopup.Create(POPUPS.PRIVATE_CODE_ENTRY).RunAction();
        stage.Advance(1);
        play.Type("K7MPA2Q");
        // The order matters: the code is typed only once. After the lost answer it must still be
        // there, and the second round sends it again; then the server can say that no such table
        // exists, and the field is emptied.
        foreach (var isCut in new[] { true, false })
        {
            Lose("/user/getPrivateTableInfo", isCut ? 99 : 0);
            Tap("EntryCode");
            Await(() => play.Texts.Contains(LanguageManager.Instance.GetText(isCut ? "LIVESERVER_CONNECTION_ISSUE_TEXT" : "PRIVATE_POP_TEXT4")));
            Assert.Equal(isCut ? "K7MPA2Q" : "", play.Find<TextField>("UserInputText").Text);
            stage.Advance(1);
            Tap("ContinueButton");
        }
    }

    [Fact]
    public void Somebody_found_by_their_code_becomes_a_friend_when_they_say_yes()
    {
        var ada = NewPlayer("Ada");
        Open();
        Assert.Empty(Cards);
        Tap("SearchByRefCodeBtn");
        var code = backend.Database.Change(() => Service<PlayerCodes>().Of(ada));
        // Not a whole code, so the button stays off.
        Type("codeInput", "fox 00");
        Assert.False(play.Find("submitButton")!.GetComponent<Button>()!.Interactable);
        // A code may be typed in small letters and with a gap: one that starts with ABC is entered
        // as "abc", a space and the rest.
        Type("codeInput", $"{code[..3].ToLowerInvariant()} {code[3..]}");
        Tap("submitButton");
        Await(() => play.Find("Add") != null);
        stage.Advance(1);
        Tap("Add");
        Await(() => FriendRequestService.Instance.GetFriendRequestUIState(ada) == FriendRequestUIState.FriendRequestSent);
        // Ada's yes is given on the server directly, so the game needs a Refresh to hear of it.
        Change(() => Friendships.Befriend(ada, Player.Pid));
        Log.Watch(FriendController.Instance.Refresh());
        Await(() => FriendController.People.IsFriend(ada));
        Tap("CloseButton");
        Await(() => Cards is ["Ada"]);
    }

    [Fact]
    public void Requests_are_answered_and_friends_left_or_blocked()
    {
        var (ada, ben, cleo) = (NewPlayer("Ada"), NewPlayer("Ben"), NewPlayer("Cleo"));
        Change(() => { foreach (var pid in new[] { ada, ben, cleo }) Friendships.Ask(pid, Player.Pid); });
        Log.Watch(FriendController.Instance.Refresh());
        Await(() => FriendRequestService.Instance.GetNewFriendRequestCount() == 3);
        Open();
        Assert.Equal(["Ada", "Ben", "Cleo"], Cards);
        // Answered cards leave the list one by one, so the expected rest is awaited before the
        // next press; otherwise a card could move under it.
        Press("Cleo", "Reject");
        Await(() => Cards is ["Ada", "Ben"]);
        Press("Ada", "Accept");
        Await(() => Cards is ["Ben"]);
        Press("Ben", "Accept");
        Await(() => Cards.Length == 0);
        Tap("Yours");
        Await(() => Cards is ["Ada", "Ben"]);

        Tap("Corner");
        Press("Ben", "optionsButton");
        // The server's list may come only now, with somebody above him.
        float Place(string part) => play.Find(part)!.Frame.Position.Y;
        // The menu belongs to Ben's card. A new friend who sorts above him pushes the card down,
        // and the menu must go with it by at least one unit, or it would seem to belong to
        // somebody else.
        var before = Place("optionsPopover");
        Befriend("Abe");
        stage.Advance(1);
        Assert.Equal(["Abe", "Ada", "Ben"], Cards);
        Assert.InRange(Place("optionsPopover"), float.MinValue, before - 1);
        Tap("removeFriendButton");
        // It's asked first.
        Assert.True(FriendController.People.IsFriend(ben));
        Tap("PrimaryButton");
        Await(() => !FriendController.People.IsFriend(ben));
        // The server's own list comes after it.
        Await(AllIsAnswered);
        Press("Ada", "optionsButton");
        Tap("viewProfileButton");
        PressOnCard("block");
        stage.Advance(1);
        Tap("PrimaryButton");
        Await(() => FriendController.People.IsBlocked(ada));
        // The block has to be kept by the server too, not only shown in the game.
        Assert.True(Friendships.AreApart(Player.Pid, ada));
        stage.Advance(1);
        PopupController.Instance.HidePopup(POPUPS.PLAYER_PROFILE_POPUP);
        stage.Advance(1);
        Tap("blocklistTabButton");
        Press("Ada", "unblockButton");
        // Blocking didn't end the friendship for good: once unblocked, Ada is a friend again
        // without a new request.
        Await(() => FriendController.People.IsFriend(ada));
    }

    [Fact]
    public void In_a_broad_window_the_menu_of_the_last_friend_is_on_the_screen_too()
    {
        foreach (var pid in new[] { "Ada", "Ben", "Cleo", "Dora" }.Select(NewPlayer)) Change(() => Friendships.Befriend(pid, Player.Pid));
        Open();
        // Done after opening, so the page must also cope with a window that changes beneath it.
        stage.Fit(new(1280, 720));
        stage.Advance(1);
        Tap("Corner");
        // Their names come after their number.
        Await(() => Cards.Contains("Dora"));
        Press("Dora", "optionsButton");
        // Zero is the middle of the screen and minus half its height the lower edge, so the button
        // must lie in the lower half without leaving the screen.
        Assert.InRange(play.Find("removeFriendButton")!.Frame.WorldBounds.Y, -stage.ScreenSize.Y / 2, 0);
    }

    [Fact]
    public void Whoever_has_too_many_friends_is_led_to_those_they_can_part_with()
    {
        Change(() => Friendships.Befriend(NewPlayer("Ada"), Player.Pid));
        Open();
        // The number of friends is part of the popup's text, so it has to be known before the
        // popup is made.
        Await(() => FriendController.People.GetTotalFriendsCount() == 1);
        FriendController.Instance.ShowFriendLimitReachedPopup();
        Await(() => IsShown(POPUPS.FRIENDS_LIMIT_REACH_POPUP));
        Assert.Contains("1 of 1,000", play.Texts);
        Tap("PrimaryButton");
        // Both are checked right after the tap: one popup makes way for the other.
        Assert.Equal((false, true), (IsShown(POPUPS.FRIENDS_LIMIT_REACH_POPUP), IsShown(POPUPS.MANAGE_FRIENDS_POPUP)));
    }

    [Fact]
    public void Several_friends_are_left_at_once()
    {
        var pids = new[] { "Ada", "Ben", "Cleo" }.Select(NewPlayer).ToArray();
        Change(() => { foreach (var pid in pids) Friendships.Befriend(pid, Player.Pid); });
        ActionShowPopup.Create(POPUPS.FRIENDS_POPUP).RunAction();
        Await(() => Cards.Length == 3);
        stage.Advance(1);
        Tap("Corner");
        Press("Ada", "Unmarked");
        Press("Ben", "Unmarked");
        // Cleo is marked and unmarked again, so she must be left out when the marked ones are
        // removed.
        Press("Cleo", "Unmarked");
        Press("Cleo", "Marked");
        Tap("Deletebtn");
        Await(() => Cards is ["Cleo"]);
        // The cards alone could be right while too many were removed, so the server's list is
        // compared as well.
        Assert.Equal([pids[2]], Friendships.FriendsOf(Player.Pid));
    }

    [Fact]
    public void Cards_tell_for_a_month_when_friends_were_there_last()
    {
        (string Name, int Hours, string Note)[] friends =
        [
            ("Ada", -1, "Recently active"), ("Ben", 23, "Recently active"), ("Cleo", 25, "Seen 1d ago"), ("Dan", 719, "Seen 29d ago"),
            ("Eve", 720, ""),
        ];
        var pids = friends.ToDictionary(friend => NewPlayer(friend.Name));
        Change(() => { foreach (var pid in pids.Keys) Friendships.Befriend(pid, Player.Pid); });
        ActionShowPopup.Create(POPUPS.FRIENDS_POPUP).RunAction();
        Await(() => Cards.Length == friends.Length);
        stage.Advance(2);
        // Written into the game's own records, as the server would have no such old times for
        // players just made. The cards change only after the notification below.
        foreach (var (pid, friend) in pids) FriendController.People.getFriendByPid(pid)!.LastActive = Utils.MillisecondsNow() - friend.Hours * 3_600_000L;
        FriendController.Instance.NotifyFriendsListChanged();
        stage.Advance(.2);
        // Ordered by name, which is also the order of the table above, so each note is compared
        // with its own friend.
        Assert.Equal(friends.Select(friend => friend.Name + friend.Note),
            Shown.OrderBy(card => card.Name).Select(card => card.Name + card.Card.FindDeep("LastActiveText")!.GetComponent<Label>()!.Text));
    }

    /// <summary>
    /// Volatile because the test sets it while answers may be delivered on another thread.
    /// </summary>
    private volatile bool isSilent_;

    /// <summary>
    /// Holds back the list of friends while the server is to be silent; other answers pass through
    /// unchanged.
    /// </summary>
    protected override string? Deliver(string path, string answer) => isSilent_ && path == "/user/getFriendList" ? null : base.Deliver(path, answer);

    [Fact]
    public void Friends_are_there_before_the_server_has_told_them()
    {
        var ada = NewPlayer("Ada");
        Change(() => Friendships.Befriend(ada, Player.Pid));
        Log.Watch(FriendController.Instance.Refresh());
        // The file must be written before the restart, since it is the only place the friend can
        // come from once the server's list is held back.
        Await(() => FriendController.People.IsFriend(ada) && File.Exists(AppFolder.Inside("inappfriends.json")));
        isSilent_ = true;
        Restart();
        Await(() => InLobby && FriendController.People.IsFriend(ada));
    }

    /// <summary>What somebody else's game asks of the server.</summary>
    private void Ask((Backend.Players.Player Player, string Token) who, string what, string field, string value)
    {
        using var http = new HttpClient();
        using var form = new FormUrlEncodedContent(new Dictionary<string, string> { ["pid"] = who.Player.Pid, ["access_token"] = who.Token, [field] = value });
        http.Send(new(HttpMethod.Post, $"{backend.Address}/user/{what}") { Content = form }).EnsureSuccessStatusCode();
    }

    /// <summary>
    /// The name is quoted in the way labels quote it, otherwise the text on the screen would not be
    /// found.
    /// </summary>
    private bool Says(string token, string name) =>
        play.Texts.Contains(LanguageManager.Instance.GetText(token, ("NAME", Label.Quote(name))));

    [Fact]
    public void What_others_do_is_seen_at_once()
    {
        var ada = Service<PlayerStore>().Create("IN", 0);
        // The router must know that the player is in the lobby before anybody acts. This test
        // never calls Refresh, so the game depends on the server's own word.
        Await(() => Service<Backend.Presence.Routers>().StatusOf(Player.Pid).status == PlayerStatus.STAUS_LOBBY);
        Await(() => FriendController.Instance.IsInitialized());
        Ask(ada, "friends/sendRequest", "toPid", Player.Pid);
        Await(() => Says("FRIEND_REQUEST_BANNER", ada.Player.Name));
        stage.Advance(1);
        Tap("acceptButton");
        Await(() => Friendships.AreFriends(ada.Player.Pid, Player.Pid) && FriendController.People.IsFriend(ada.Player.Pid));
        // Here the other side ends the friendship, and the game must drop it without being asked
        // to look.
        Ask(ada, "social", "friend_pid", Player.Pid);
        Await(() => !FriendController.People.IsFriend(ada.Player.Pid));
    }

    [Fact]
    public void Many_who_asked_at_once_are_told_by_the_badge()
    {
        string[] others = [.. new[] { "Ada", "Ben", "Cleo" }.Select(NewPlayer)];
        Change(() => Array.ForEach(others, other => Friendships.Ask(other, Player.Pid)));
        Log.Watch(FriendController.Instance.Refresh());
        Await(() => FriendRequestService.Instance.GetNewFriendRequestCount() == 3);
        // Time enough for a notice to appear; three requests at once must only raise the count.
        stage.Advance(5);
        Assert.False(IsShown(POPUPS.INGAME_NOTIFICATION));
    }

    [Fact]
    public void Who_has_parted_from_a_new_friend_can_ask_again()
    {
        var ada = NewPlayer("Ada");
        Await(() => FriendController.Instance.IsInitialized());
        Log.Watch(FriendRequestService.Instance.SendFriendRequest(FriendRequestSource.FriendSection, "", ada, "Ada"));
        FriendRequestUIState State() => FriendRequestService.Instance.GetFriendRequestUIState(ada);
        Await(() => State() == FriendRequestUIState.FriendRequestSent);
        Change(() => Friendships.Befriend(ada, Player.Pid));
        Log.Watch(FriendController.Instance.Refresh());
        // The request that was sent must give way to the friendship. If it were kept, it would
        // show again after the parting and stand in the way of a new one.
        Await(() => State() == FriendRequestUIState.AlreadyFRiends);
        Log.Watch(FriendController.Instance.RemoveFriends(ada));
        Await(() => State() == FriendRequestUIState.SendFriendRequest);
    }

    [Fact]
    public void Who_meets_somebody_again_is_asked_whether_they_would_be_friends()
    {
        var ada = Service<PlayerStore>().Create("IN", 0).Player;
        Await(() => Service<Backend.Presence.Routers>().StatusOf(Player.Pid).status == PlayerStatus.STAUS_LOBBY);
        Await(() => FriendController.Instance.IsInitialized());
        // Puts both players at one table by a message as the game server would send it, without a
        // real table behind it.
        GameController.Instance.ProcessMessage(GameInMessagesFactory.Decode($$"""
            {"MI":"RA","MP":{"RI":"r","II":"r-0","UI":"{{Player.Pid}}","RS":3,"GID":1,"MID":1,"PI":{"{{Player.Pid}}":{"pid":"{{Player.Pid}}","index":0},
              "{{ada.Pid}}":{"pid":"{{ada.Pid}}","index":2} } } }
            """)!);
        Await(SceneController.Instance.IsInGame);
        stage.Advance(2);
        // The server's hint that these two have met before. It only asks the player; the request
        // goes out when they accept.
        foreach (var row in FeatureList.Rows<ITableRow>()) row.Hear(new FriendRequestNudgePacket { RoomId = "r", Pid = ada.Pid, ConditionStr = "games_2" });
        Await(() => Says("ADD_AS_FRIEND_NUDGE", ada.Name));
        stage.Advance(1);
        Tap("acceptButton");
        Await(() => Friendships.HasAsked(Player.Pid, ada.Pid));

        // They have become friends, and the game ends.
        Change(() => Friendships.Befriend(ada.Pid, Player.Pid));
        Log.Watch(FriendController.Instance.Refresh());
        Await(() => FriendController.People.IsFriend(ada.Pid));
        var before = FriendController.Instance.getOpponentScore(ada.Pid);
        // The end of the game is told twice, as can happen, yet must count once: the score rises
        // from before to before + 1. Ada has 26 against the player's 0, so the point is hers.
        foreach (var _ in new int[2])
            foreach (var row in FeatureList.Rows<ITableRow>())
                row.Hear(new CloseConnectionAckPacket { scoreBoardMeta = new() { [Player.Pid] = 0, [ada.Pid] = 26 } });
        Assert.Equal((0, before + 1), (FriendController.Instance.getUsersScore(ada.Pid), FriendController.Instance.getOpponentScore(ada.Pid)));
    }

    [Fact]
    public void A_thousand_friends_are_found_by_name()
    {
        var pids = Enumerable.Range(0, 1000).Select(number => (Pid: $"{number + 1}", Name: number == 700 ? "Zoë" : $"Friend {number}")).ToArray();
        foreach (var (pid, name) in pids)
        {
            // The pid is entered as a friend of the game first; the card with the name is added to
            // it afterwards.
            FriendController.People.AddInGameFriendPid(pid);
            FriendController.People.AddFriend(new() { Pid = pid, Name = name });
        }
        ActionShowPopup.Create(POPUPS.MANAGE_FRIENDS_POPUP).RunAction();
        stage.Advance(1);
        // A thousand friends get only as many cards as the page needs, between 5 and 20, so cards
        // are not a measure of how many friends there are.
        Assert.InRange(Cards.Length, 5, 20);
        // Capitals don't matter: ZO finds Zoë, the only name among the thousand that has these
        // letters.
        Type("searchInputField", "ZO");
        Assert.Equal(["Zoë"], Cards);
        Type("searchInputField", "nobody");
        Assert.Empty(Cards);
        Assert.Contains(LanguageManager.Instance.GetText("FRIENDS_NOT_FOUND"), play.Texts);
    }

    [Fact]
    public void The_reward_for_friends_of_a_linked_account_is_not_offered_once_the_link_has_gone()
    {
        // Gives the whole list of linked accounts anew, so a call without names means that none is
        // linked. The state of the friends' sync is the same in all calls.
        static void Link(params string[] providers) => LoginAccountController.Instance.Take(new()
        {
            linkedProviders = [.. providers], friendSync = new() { provider = LoginAccountProviders.Facebook },
        });
        FriendsSyncController.SetSyncRewardClaimPending(true);
        Link();
        // No link was there before, so none has gone, and the reward stays pending. Only the step
        // from linked to not linked below takes it away.
        Assert.True(DuzuCache.PendingFbSyncRewardClaim);
        Link(LoginAccountProviders.Facebook);
        var popups = PopupController.Instance;
        // Queued rather than shown, to prove that losing the link also removes what is still
        // waiting its turn.
        popups.QueueForShow(popups.CreateAndGetPopup(POPUPS.FRIENDS_SYNC_POPUP)!, null, false);
        Assert.True(popups.IsQueuedForShow(POPUPS.FRIENDS_SYNC_POPUP));
        Link();
        Assert.Equal((false, false), (popups.IsQueuedForShow(POPUPS.FRIENDS_SYNC_POPUP), DuzuCache.PendingFbSyncRewardClaim));
    }
}
