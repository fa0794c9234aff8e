/*
 * Drives the client's lobby against a back end running in the same test, to check that letters,
 * gifts and friend requests survive lost, late or refused answers and restarts on either side. A
 * test puts letters into the back end through Service<Letters>(), taps through the inbox as a
 * player would, and polls with Await until screen, client state or database agree. Delay, Refuse
 * and the Deliver override below decide what the client hears and when, so they have to be set
 * before the tap or reload they are meant for. The sums build on a newcomer's 5000 coins and 50
 * cash, plus a welcome letter worth 250 coins.
 */
using Duzu.Backend.Inbox;

namespace Duzu.Tests;

public sealed class InboxTests : OnlineLobby
{
    private static string Title(string token) => LanguageManager.Instance.GetText(token);
    /// <summary>
    /// The test sets loses_ and reads hasLost_, Deliver does the reverse. Both are volatile so that
    /// a polling loop sees a change even if Deliver runs on another thread.
    /// </summary>
    private volatile bool loses_, hasLost_;

    /// <summary>
    /// The answer already exists when this is called, so the back end has done its work. Returning
    /// null for "/inbox/take" therefore gives the awkward case: the gift is paid, but the client
    /// doesn't know.
    /// </summary>
    protected override string? Deliver(string path, string answer)
    {
        if (!loses_ || path != "/inbox/take") return answer;
        hasLost_ = true;
        return null;
    }

    [Fact]
    public void Every_gift_is_paid_once_whatever_ends_in_between()
    {
        // A newcomer is welcomed, in the lobby and with the next login only once.
        Assert.Equal(1, play.Find("inbox")!.GetComponentInChildren<Engine.ReddotNotif>()!.Count);
        // The second argument tells letters apart for one player. Sent twice as "league", this
        // stays a single letter, so with the welcome the button below counts 2 gifts, not 3.
        Service<Letters>().Send(Player.Pid, "league", new("cup", "INBOX_NEWS", "INBOX_EMPTY_TEXT") { Gift = Reward.Of(cash: 7) });
        Service<Letters>().Send(Player.Pid, "league", new("cup", "INBOX_NEWS", "INBOX_EMPTY_TEXT") { Gift = Reward.Of(cash: 7) });
        Tap("inbox");
        Await(() => play.Texts.Contains("Collect 2 gifts"));

        // The answer is lost, and the back end starts anew before it's asked again.
        loses_ = true;
        play.Tap("TakeAll");
        // Restarting before the answer was lost would test a call that never reached the back end.
        // The loss is switched off only after the restart, so that the repeated call gets through.
        Await(() => hasLost_);
        RestartBackend();
        loses_ = false;
        // 5000 + 250 coins from the welcome and 50 + 7 cash from the cup. A second payment would
        // give 5500 and 64.
        Await(() => play.Texts.Contains(Title("INBOX_EMPTY_TITLE")) && (Player.Coins, Player.Cash) == (5250, 57));
        // Leaves time for a further repeat to arrive, since the sums were right at the moment the
        // wait ended.
        stage.Advance(3);
        Assert.Equal((5250, 57), (Player.Coins, Player.Cash));
        // The store is asked as well, because the client could show the right sum while the back
        // end has booked another.
        Assert.Equal((5250, 57), (Service<PlayerStore>().Find(Player.Pid)!.Coins, Service<PlayerStore>().Find(Player.Pid)!.Cash));

        // The client, too, starts again.
        BeginAnew();
        stage.Advance(1);
        Assert.Equal((5250, 57, 0), (Player.Coins, Player.Cash, LettersInboxHandler.Instance.Letters.Count));
    }

    [Fact]
    public void Whose_game_broke_off_with_the_back_end_is_told_and_gets_the_bet_back()
    {
        // The stake lowers 5000 to 4500, and no game ever ends it. The restart finds the open bet
        // and returns it, so 5000 stands again before any gift from the letter is collected.
        Service<Bets>().Take("room", [Player.Pid], 500);
        RestartBackend();
        FetchReceipt();
        Tap("inbox");
        Assert.Contains("Your game was cut short, and that was our fault. Your bet of 500 coins is back, and this is for the trouble.", play.Texts);
        Assert.Equal(5000, Player.Coins);
    }

    [Fact]
    public void A_letter_from_a_player_bears_their_face_and_leads_to_their_card()
    {
        var friend = Service<PlayerStore>().Create("DE", 1).Player;
        Service<Letters>().Send(Player.Pid, "present", new("gift", "INBOX_NEWS", "INBOX_EMPTY_TEXT") { From = friend.Pid });
        Tap("inbox");
        // The name and the art must belong to the same picture. It is polled, as the face may come
        // later than the card.
        Await(() => play.Find("Sender") is { } sender
            && stage.Scenes.FindComponents<Engine.Picture>()
                .Any(picture => picture.Object.Name == sender.Name && picture.Art == Portrait.ArtOf(friend.Pid, friend.Avatar)));
        play.Tap(stage.Scenes.FindComponents<Engine.Picture>()
            .First(picture => picture.Art == Portrait.ArtOf(friend.Pid, friend.Avatar) && picture.Object.Name == "Sender").Object);
        Await(() => IsShown(POPUPS.PLAYER_PROFILE_POPUP) && play.Text("Name") == friend.Name);
    }

    [Fact]
    public void A_request_is_answered_in_the_inbox_and_many_letters_have_few_cards()
    {
        var ada = Service<PlayerStore>().Create("IN", 0).Player;
        // Letters and request go in within a single change, before the client is told to look.
        backend.Database.Change(() =>
        {
            foreach (var number in Enumerable.Range(1, 60))
                Service<Letters>().Send(Player.Pid, $"letter {number}", new("cup", "INBOX_NEWS", "INBOX_EMPTY_TEXT") { Gift = Reward.Of(cash: 1) });
            Service<Duzu.Backend.Friends.Friendships>().Ask(ada.Pid, Player.Pid);
        });
        Engine.Log.Watch(FriendController.Instance.Refresh());
        Await(() => FriendRequestService.Instance.GetNewFriendRequestCount() == 1);
        Tap("inbox");
        // 60 letters and the welcome make 61.
        Await(() => LettersInboxHandler.Instance.Letters.Count > 60);
        stage.Advance(1);
        // Cards are made for what is in view and a little around it, not for all 61 letters.
        // Without that the upper bound of 20 breaks.
        Assert.InRange(play.Find("Announcements")!.GetComponentsInChildren<LetterCard>().Count(), 5, 20);
        Assert.Equal(1, play.Find("RequestsTab")!.GetComponentInChildren<Engine.ReddotNotif>()!.Count);

        Assert.NotNull(play.Find("TakeAll"));
        Tap("RequestsTab");
        stage.Advance(1);
        // Collecting everything belongs to the announcements, so the button must go with the
        // change of tab.
        Assert.Null(play.Find("TakeAll"));
        Tap("Accept");
        Await(() => FriendController.People.IsFriend(ada.Pid));
        // It says so before it goes.
        Await(() => play.Texts.Contains(Title("FRIEND_REQUEST_ACCEPTED")));
        Await(() => play.Texts.Contains(Title("INBOX_EMPTY_TITLE")));
        // It opens where something waits.
        Tap("CloseButton");
        // The tap below has to meet the lobby's button, not a popup that is still closing.
        Await(() => !IsShown(POPUPS.INGAME_NOTIFICATION));
        Tap("inbox");
        stage.Advance(1);
        // The requests are done but the letters' gifts are not, so the inbox must open on the
        // announcements. The button is there only on that tab.
        Assert.NotNull(play.Find("TakeAll"));
    }

    [Fact]
    public void Many_requests_can_be_scrolled_through()
    {
        backend.Database.Change(() =>
        {
            // Every request needs a sender of its own, so 60 players are created.
            for (var i = 0; i < 60; i++) Service<Duzu.Backend.Friends.Friendships>().Ask(Service<PlayerStore>().Create("IN", 0).Player.Pid, Player.Pid);
        });
        Engine.Log.Watch(FriendController.Instance.Refresh());
        Await(() => FriendRequestService.Instance.GetNewFriendRequestCount() == 60);
        Tap("inbox");
        Tap("RequestsTab");
        var view = play.Find("Requests")!.GetComponentInChildren<Engine.ScrollView>()!;
        // Rows lie 210 apart, so 60 of them reach to about 12600 and the last place is close to
        // the end.
        foreach (var place in new[] { 0, 3000, 9000, 12000 })
        {
            view.ScrollTo(new(0, place));
            stage.Advance(1);
            var window = view.Frame.WorldBounds;
            var cards = view.Object.GetComponentsInChildren<FriendRequestListItemView>().Select(card => card.Frame.WorldBounds).ToArray();
            Assert.All(cards, card => Assert.Equal(190, card.Height));
            // At least as many cards as whole rows fit must overlap the window: one 1050 high
            // needs 5. Fewer would mean a gap after a jump.
            Assert.InRange(cards.Count(window.Overlaps), (int)(window.Height / 210), 20);
        }
    }

    [Fact]
    public void A_letter_whose_gift_is_on_its_way_keeps_its_card()
    {
        backend.Database.Change(() =>
        {
            foreach (var number in Enumerable.Range(1, 40))
                Service<Letters>().Send(Player.Pid, $"letter {number}", new("cup", "INBOX_NEWS", "INBOX_EMPTY_TEXT") { Gift = Reward.Of(cash: 1) });
        });
        Tap("inbox");
        Await(() => LettersInboxHandler.Instance.Letters.Count > 40);
        stage.Advance(1);
        // The delay is set before the tap. IsGiven says that the back end has answered, Arrive
        // lets that answer through.
        var (late, tab) = (Delay("/inbox/take"), play.Find("Announcements")!);
        Button[] Waiting() => [.. tab.GetComponentsInChildren<Button>().Where(button => button.IsWaiting)];
        play.Tap(tab.GetComponentInChildren<LetterCard>()!.Object.FindDeep("TakeButton")!);
        Await(() => late.IsGiven);
        var pressed = Assert.Single(Waiting());
        var list = tab.GetComponentInChildren<Engine.ScrollView>()!;
        // Stops at 3000, 2000 and 1000, all away from the pressed card. A card reused for another
        // letter must not show the waiting state of this one.
        for (var offset = 3000; offset > 0; offset -= 1000)
        {
            list.Offset = new(0, offset);
            stage.Advance(.1);
            Assert.Empty(Waiting());
        }
        list.Offset = default;
        stage.Advance(.1);
        // Not just some waiting button but the same one: the card was kept for its letter while it
        // was out of view.
        Assert.Equal([pressed], Waiting());
        late.Arrive();
        Await(() => Waiting().Length == 0 && Player.Cash == 51);
    }

    [Fact]
    public void A_new_letter_leaves_the_keys_where_the_player_is()
    {
        void Send(int number) =>
            Service<Letters>().Send(Player.Pid, $"letter {number}", new("cup", "INBOX_NEWS", "INBOX_EMPTY_TEXT") { Gift = Reward.Of(cash: 1) });
        for (var i = 1; i < 4; i++) Send(i);
        Tap("inbox");
        Await(() => LettersInboxHandler.Instance.Letters.Count > 3);
        stage.Advance(1);
        // Four letters are listed, and the second one's button gets the focus. The new letter goes
        // in above it, so the same button must be third of five afterwards, still focused.
        var button = play.All<Button>("TakeButton")[1];
        button.Focus();
        Send(4);
        Engine.Log.Watch(LettersInboxHandler.Instance.Fetch());
        Await(() => play.All<Button>("TakeButton").Length == 5);
        stage.Advance(.1);
        Assert.True(button.HasFocus);
        Assert.Equal(button, play.All<Button>("TakeButton")[2]);
    }

    [Fact]
    public void A_gift_is_asked_for_once_and_its_letter_stays_until_it_has_come()
    {
        Service<Letters>().Send(Player.Pid, "league", new("cup", "INBOX_NEWS", "INBOX_EMPTY_TEXT") { Gift = Reward.Of(cash: 7) });
        Tap("inbox");
        Await(() => play.Texts.Contains("Collect 2 gifts"));
        var late = Delay("/inbox/take");
        play.Tap("TakeAll");
        Await(() => late.IsGiven);
        // What is told meanwhile has them no more.
        FetchReceipt();
        stage.Advance(.1);
        // The back end has already paid, so its fresh list lacks both letters. The client must
        // hold them until the answer to its own call is there.
        Assert.Equal(2, LettersInboxHandler.Instance.Letters.Count);
        // Presses a letter that the open call already covers. This must neither pay again nor end
        // in a message to be dismissed.
        play.Tap(play.Find("Announcements")!.GetComponentInChildren<LetterCard>()!.Object.FindDeep("TakeButton")!);
        stage.Advance(.1);
        late.Arrive();
        Await(() => play.Texts.Contains(Title("INBOX_EMPTY_TITLE")) && (Player.Coins, Player.Cash) == (5250, 57));
        Await(AllIsAnswered);
        stage.Advance(1);
        Assert.Null(play.Find("ContinueButton"));
    }

    [Fact]
    public void A_gift_that_was_taken_doesnt_come_back_with_an_older_answer()
    {
        // This list is made while the letter still has its gift, but is held until after the gift
        // was taken.
        var late = Delay("/inbox/list");
        Tap("inbox");
        Await(() => late.IsGiven);
        play.Tap("TakeButton");
        Await(() => play.Texts.Contains(Title("INBOX_EMPTY_TITLE")));
        var returned = false;
        // Listens from here on, after the count has dropped to zero, and remembers any rise. A
        // letter that only flashed up would escape a look at the end.
        InboxController.Instance.UnseenMsgChange.Add(count => returned |= count > 0);
        late.Arrive();
        Await(() => NetworkController.Instance.OpenCalls == 0);
        stage.Advance(2);
        Assert.False(returned);
    }

    [Fact]
    public void Who_presses_before_the_login_has_its_answer_reads_so_and_comes_in_with_it()
    {
        // The reload draws the lobby from this cache, so the inbox button must be in it before the
        // login is held back.
        Await(() => DuzuCache.LastLobby.GetValueOrDefault($"{LobbyPlace.Top}")?.Exists(entry => entry.name == "inbox") == true);
        DuzuCache.FirstGameLoadDone = true;
        var login = Delay("/get_v2");
        LoginController.Instance.ReloadGame();
        // The lobby stands as it was at the last visit.
        do stage.Advance(.5); while (!SceneController.Instance.IsLobbyLoaded());
        Tap("inbox");
        stage.Advance(4);
        Assert.Contains(Title("CONNECTING_TOKEN"), play.Texts);
        login.Arrive();
        Await(() => play.Texts.Contains(Title("LETTER_WELCOME_TITLE")));
        // The letters take the place of the connecting text in the same popup. A second one on top
        // would give 2.
        Assert.Equal(1, PopupController.Instance.StackCount);
    }

    [Fact]
    public void Letters_can_be_read_once_a_server_that_was_busy_at_the_login_answers()
    {
        // What the server can't say stands there as it was seen last.
        Await(() => DuzuCache.LastLobby.GetValueOrDefault($"{LobbyPlace.Top}")?.Exists(entry => entry.name == "inbox") == true);
        Refuse("/user/getUserExtendedInfo", "BUSY");
        LoginController.Instance.ReloadGame();
        // The old lobby must be gone first, or the next wait would be over at once.
        Await(() => !InLobby);
        Await(() => InLobby);
        stage.Advance(10);
        Tap("inbox");
        stage.Advance(1);
        Assert.DoesNotContain(Title("LETTER_WELCOME_TITLE"), play.Texts);
        // Lifts the refusal. The open inbox must then fill by itself, without another tap.
        Refuse("", null);
        Await(() => play.Texts.Contains(Title("LETTER_WELCOME_TITLE")));
    }

    /// <summary>
    /// Stands in for the desktop's notifications and keeps the messages in the order shown, leaving
    /// out title and action.
    /// </summary>
    private sealed class Desktop : TW.INotificationService
    {
        public List<string> Shown { get; } = [];
        public void Show(string title, string message, Action pressed) => Shown.Add(message);
    }

    [Fact]
    public void A_game_that_is_left_open_has_the_days_letters_and_who_has_taken_all_gifts_isnt_called_to_them()
    {
        var desktop = new Desktop();
        TW.TWSDK.LNInstance.Service = desktop;
        // The time is the server's present one, read at the call, so a push made after the clock
        // was moved is due then too.
        string Push(string name, string text, bool needsGift) =>
            $$"""{ "at": "{{Backend.ServerTime.Now:O}}", "name": "{{name}}", "title": "INBOX_TITLE", "text": "{{text}}", "link": "", "needsGift": {{(needsGift ? "true" : "false")}} }""";
        Await(() => Service<Backend.Presence.Routers>().StatusOf(Player.Pid).status == PlayerStatus.STAUS_LOBBY);
        SetContent("pushes", $$"""{ "pushes": [{{Push("gift", "INBOX_GIFTS", true)}}] }""");
        Await(() => desktop.Shown is ["To collect"]);

        Backend.ServerTime.Ahead = TimeSpan.FromDays(1);
        FetchReceipt();
        Await(() => LettersInboxHandler.Instance.Letters.Exists(letter => letter.title == "LETTER_DAY1_TITLE"));
        // With no gift left to take, "gift 2" must be held back for its needsGift, while "news"
        // has no such condition and still comes.
        backend.Database.Change(() => backend.Database.Execute("UPDATE letters SET isDone = 1"));
        SetContent("pushes", $$"""{ "pushes": [{{Push("gift 2", "INBOX_GIFTS", true)}}, {{Push("news", "INBOX_NEWS", false)}}] }""");
        Await(() => desktop.Shown.Count == 2);
        Assert.Equal(["To collect", "News"], desktop.Shown);
    }

    [Fact]
    public void Who_comes_back_after_days_is_greeted_once()
    {
        // Moves the last login back by whole days of 86400 seconds, then reloads. Waiting until
        // the lobby is left keeps later waits from seeing the old one.
        void ComeBack(int days)
        {
            backend.Database.Change(() => backend.Database.Execute($"UPDATE players SET lastLogin = lastLogin - {days} * 86400"));
            LoginController.Instance.ReloadGame();
            Await(() => !InLobby);
        }

        ComeBack(6);
        AwaitTurn(POPUPS.USER_REWARD_POPUP);
        // Who leaves it has it the next time.
        ComeBack(0);
        AwaitTurn(POPUPS.USER_REWARD_POPUP);
        stage.Advance(1);
        Tap("CollectButton");
        // 5000 + 300 for the return. The welcome letter's 250 isn't part of it, as it is never
        // collected here.
        Await(() => InLobby && Player.Coins == 5300);
        ComeBack(0);
        Await(() => InLobby);
        stage.Advance(5);
        Assert.Equal((5300, false), (Player.Coins, IsShown(POPUPS.USER_REWARD_POPUP)));
    }
}
