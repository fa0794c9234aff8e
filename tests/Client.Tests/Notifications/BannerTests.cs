/*
 * Checks the queue of slider notifications in a simulated lobby: when a friend's banner appears,
 * how long it stays, where its card lies and which callback its buttons run. A test enqueues
 * notifications, moves the clock with stage.Advance or waits on a condition with Await, then looks
 * at the screen and at heard_, into which the callbacks write. The tests about the desktop put a
 * Desktop in place of the notification service before they enqueue, so that they can read the
 * message and press it later.
 */
namespace Duzu.Tests;

public sealed class BannerTests : OnlineLobby
{
    /// <summary>
    /// Answers in the order the callbacks ran, so a banner that is answered twice shows up here.
    /// xUnit makes a new instance for every test case, so the list starts empty.
    /// </summary>
    private readonly List<string> heard_ = [];

    /// <summary>
    /// With seconds at 0 the banner waits for an answer; a positive value lets it go by itself.
    /// canStillShow is asked when the banner's turn comes, not here. An accepted COPY_TOKEN is
    /// logged as "yes COPY_TOKEN", a declined one as "no COPY_TOKEN".
    /// </summary>
    private void Show(string pid, string token, float seconds = 4, Func<bool>? canStillShow = null) =>
        SliderNotificationController.Instance.Enqueue(new FriendNotificationInfo
        {
            popupName = "test", pid = pid, Token = token, Seconds = seconds, CanStillShow = canStillShow ?? (() => true),
            primaryCallback = () => heard_.Add("yes " + token), secondaryCallback = () => heard_.Add("no " + token),
        });

    /// <summary>
    /// Takes width and height as "1280x800", which gives 1280 and 800. The second that passes
    /// afterwards gives the layout time to follow before a test measures anything.
    /// </summary>
    private void Fit(string size)
    {
        stage.WidthFor = Engine.CanvasScaleController.ReferenceWidth;
        stage.Fit(new(int.Parse(size.Split('x')[0]), int.Parse(size.Split('x')[1])));
        stage.Advance(1);
    }

    /// <summary>
    /// Asks for the popup as well, since the same words could stand elsewhere on the screen. The
    /// text has to match a whole entry of play.Texts, not a part of one.
    /// </summary>
    private bool Says(string text) => IsShown(POPUPS.INGAME_NOTIFICATION) && play.Texts.Contains(text);

    [Fact]
    public void Banners_about_players_come_one_after_another_with_their_names()
    {
        var other = Service<Backend.Players.PlayerStore>().Create("DE", 1).Player;
        var name = other.Name;
        // Nobody has that id, and that one isn't wanted.
        Show("1", "INVITE_TOKEN");
        Player.MyFriends.AddBlockedFriend("2");
        Show("2", "INVITE_TOKEN");
        Show(other.Pid, "INVITE_TOKEN");
        var isFresh = true;
        Await(() => Says(Engine.Label.Quote(name) + " invites you to play"));
        // This one and the next are queued behind the invitation on the screen. It turns untrue
        // before its turn, so the queue must pass over it and go on to "Copy".
        Show(other.Pid, "OKAY_TOKEN", canStillShow: () => isFresh);
        Show(other.Pid, "COPY_TOKEN", 0);
        stage.Advance(1);
        Assert.False(Says("OK"));
        // What is no longer true when its turn comes isn't said.
        isFresh = false;
        // The second tap comes at the same moment as the first. It may neither run the callback
        // again nor answer the next banner in the queue, so heard_ must hold a single yes.
        play.Tap("acceptButton");
        play.Tap("acceptButton");
        play.Advance(1);
        Assert.Equal(["yes INVITE_TOKEN"], heard_);
        Await(() => Says("Copy"));
        // It waits for an answer.
        stage.Advance(60);
        Tap("declineButton");
        stage.Advance(1);
        Assert.Equal(("yes INVITE_TOKEN no COPY_TOKEN", false), (string.Join(' ', heard_), IsShown(POPUPS.INGAME_NOTIFICATION)));

        Show(other.Pid, "INVITE_TOKEN");
        Await(() => IsShown(POPUPS.INGAME_NOTIFICATION));
        // Five seconds outlast the default of 4, so the banner must have gone without an answer.
        stage.Advance(5);
        Assert.False(IsShown(POPUPS.INGAME_NOTIFICATION));

        DuzuCache.NotificationEnabled = false;
        Show(other.Pid, "INVITE_TOKEN");
        stage.Advance(2);
        Assert.False(IsShown(POPUPS.INGAME_NOTIFICATION));
    }

    [Fact]
    public void Who_waits_for_an_answer_lets_others_speak_and_comes_back()
    {
        // After 8 seconds this question still stands although the toaster is queued; later it
        // gives way, and comes back when the toaster has gone. Giving way is no answer, so heard_
        // stays empty.
        Show(Service<Backend.Players.PlayerStore>().Create("DE", 1).Player.Pid, "COPY_TOKEN", 0);
        Await(() => Says("Copy"));
        SliderNotificationController.Instance.Enqueue(new BaseProgressionInfo { title_token = "Torch", to = 1, max = 2 });
        stage.Advance(8);
        Assert.True(Says("Copy") && !IsShown(POPUPS.PROGRESS_NOTIF_TOASTER));
        Await(() => IsShown(POPUPS.PROGRESS_NOTIF_TOASTER));
        Assert.False(IsShown(POPUPS.INGAME_NOTIFICATION));
        Await(() => Says("Copy"));
        Assert.Empty(heard_);
    }

    /// <summary>One friend waits, or two take turns.</summary>
    [Theory, InlineData(1), InlineData(2)]
    public void A_friend_who_waits_for_an_answer_keeps_nothing_else_from_the_lobby(int friends)
    {
        for (var i = 0; i < friends; i++) Show(Service<Backend.Players.PlayerStore>().Create("DE", 1).Player.Pid, "COPY_TOKEN", 0);
        Await(() => Says("Copy"));
        LobbyTurn.ShowSoon(() => heard_.Add("prize"));
        stage.Advance(8);
        Assert.Empty(heard_);
        // By now 8 + 16 = 24 seconds have passed since the prize was asked for. It must have had
        // its turn once in that time, although nobody answered a friend.
        stage.Advance(16);
        Assert.Equal(["prize"], heard_);
    }

    [Fact]
    public void What_something_else_covers_is_said_again_where_there_is_room()
    {
        Fit("1280x800");
        // Zero seconds keeps the question open through the popup and the change of scene, so one
        // Enqueue has to be enough for it to return each time.
        Show(Service<Backend.Players.PlayerStore>().Create("DE", 1).Player.Pid, "INVITE_TOKEN", 0);
        Await(() => IsShown(POPUPS.INGAME_NOTIFICATION));
        stage.Advance(2);
        // It leaves no room for news.
        PopupController.Instance.ShowPopup(POPUPS.INBOX_POPUP);
        stage.Advance(15);
        Assert.False(IsShown(POPUPS.INGAME_NOTIFICATION));
        PopupController.Instance.HidePopup(POPUPS.INBOX_POPUP);
        stage.Advance(2);
        Assert.True(IsShown(POPUPS.INGAME_NOTIFICATION));
        // Another scene takes away whatever stands there.
        VisitLobby();
        Await(() => IsShown(POPUPS.INGAME_NOTIFICATION));
        stage.Advance(1);
        Tap("acceptButton");
        stage.Advance(5);
        Assert.Equal(("yes INVITE_TOKEN", false), (string.Join(' ', heard_), IsShown(POPUPS.INGAME_NOTIFICATION)));
    }

    [Fact]
    public void A_suggestion_doesnt_follow_the_player_from_popup_to_popup()
    {
        Show(Service<Backend.Players.PlayerStore>().Create("DE", 1).Player.Pid, "INVITE_TOKEN", 10);
        Await(() => IsShown(POPUPS.INGAME_NOTIFICATION));
        var seen = 0;
        for (var popup = 0; popup < 8; popup++)
        {
            PopupController.Instance.ShowPopup(POPUPS.SETTING_POPUP);
            for (var moment = 0; moment < 6; moment++, stage.Advance(.5)) seen += IsShown(POPUPS.INGAME_NOTIFICATION) ? 1 : 0;
            PopupController.Instance.HidePopup(POPUPS.SETTING_POPUP);
            stage.Advance(.5);
        }
        // Two samples make a second, so 18 of them are 9 seconds. A banner of 10 seconds lands
        // within 5 to 11, while one that started its time anew with every popup could reach 8
        // rounds of 6 samples, which is 24 seconds.
        Assert.InRange(seen / 2.0, 5, 11);
    }

    [Theory]
    [InlineData("1280x800"), InlineData("720x1280")]
    public void A_short_answer_stands_in_the_lobbys_place_for_news_and_over_a_popup_at_its_foot(string size)
    {
        // Also when the window gets that shape while it's there.
        Fit(size == "720x1280" ? "1280x800" : "720x1280");
        Toast.Show("CHEST_WIN_ONE_HINT");
        stage.Advance(.5);
        // The toast is already on the screen when the window changes shape, so placing the card
        // once at its creation would not be enough.
        Fit(size);
        stage.Advance(.5);
        var card = play.Find("Card")!.Frame.WorldBounds;
        // Buttons at least half as wide as the screen are left out of the check, so on a screen
        // 1280 wide a button of 640 may lie under the card.
        Assert.DoesNotContain(play.Find("LobbyMainCanvasTrans")!.Parent!.GetComponentsInChildren<Engine.Button>(false),
            button => button.Frame.WorldBounds.Width < stage.ScreenSize.X / 2 && button.Frame.WorldBounds.Overlaps(card));
        // The last word of a popup that closes.
        stage.Advance(3);
        PopupController.Instance.ShowPopup(POPUPS.SETTING_POPUP);
        stage.Advance(1);
        Toast.Show("CODE_COPIED");
        stage.Advance(.5);
        Assert.NotNull(play.Find("MessageText"));
        PopupController.Instance.HidePopup(POPUPS.SETTING_POPUP);
        stage.Advance(.5);
        Assert.Equal(card.Top, play.Find("Card")!.Frame.WorldBounds.Top, 1f);
    }

    /// <summary>A title, a cross and what else can be pressed stay free.</summary>
    [Theory]
    [InlineData("1280x800", true), InlineData("1920x1010", true), InlineData("1920x1080", false), InlineData("1280x800", false), InlineData("720x1280", false)]
    public void A_card_lies_on_nothing_that_can_be_pressed(string size, bool isOverPopup)
    {
        Fit(size);
        Player.GamesPLayed = 5;
        if (size == "1920x1010") PopupController.Instance.ShowPopup(POPUPS.STORE_POPUP_NEW);
        else if (isOverPopup) Tap("OnlineButton");
        Show(Service<Backend.Players.PlayerStore>().Create("DE", 1).Player.Pid, "INVITE_TOKEN", 0);
        Await(() => IsShown(POPUPS.INGAME_NOTIFICATION));
        stage.Advance(1);
        play.KeepPicture($"card-{size}-{isOverPopup}");
        var card = play.Find("acceptButton")!.GetComponentInParent<InGameNotification>()!;
        // Looks through the foremost popup if the card lies over one, else through the lobby. The
        // card's own buttons have to be left out, since they overlap it by nature.
        var others = (isOverPopup ? PopupController.Instance.Foremost! : play.Find("LobbyMainCanvasTrans")!.Parent!).GetComponentsInChildren<Engine.Button>(false)
            .Where(button => !button.Object.IsWithin(card.Object) && button.Frame.WorldBounds.Width < stage.ScreenSize.X / 2);
        Assert.DoesNotContain(others, button => button.Frame.WorldBounds.Overlaps(card.Frame.WorldBounds));
    }

    /// <summary>In the longest words, and beside a charm; a strip for who sees ads leaves the least room.</summary>
    [Theory]
    [InlineData("720x1280", false), InlineData("720x1280", true), InlineData("1440x900", false)]
    public void A_question_at_a_table_can_be_read_leaves_the_own_die_free_and_makes_way(string size, bool seesAds)
    {
        Fit(size);
        JoinTable();
        Await(() => GameController.Instance.IsActive() && ActionController.Instance.componentHolder_ != null);
        if (seesAds) ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_BANNER_V1, 2);
        UserController.GetCurrentUser()!.ShowAds = seesAds;
        var table = ActionController.Instance.componentHolder_!;
        // Stands for whatever the player opens at the own seat. It starts inactive, so the banner
        // has room until the loop switches it on.
        var opens = new SceneObject("opens");
        opens.SetParent(table.InGameHudComponent.Object);
        opens.SetActive(false);
        table.InGameHudComponent.Layout.PlaceBesideAdvice(new SceneObject("charm").Frame, 1);
        Show(Service<Backend.Players.PlayerStore>().Create("DE", 1).Player.Pid, "ADD_AS_FRIEND_NUDGE", 0);
        // One banner serves all three languages. It gives way at the end of a round, and the wait
        // in the next round proves that it comes back once the seat is free.
        foreach (var language in new[] { Languages.GERMAN, Languages.HINDI, Languages.MALAY })
        {
            LanguageManager.Instance.ChangeLanguage(language);
            Await(() => IsShown(POPUPS.INGAME_NOTIFICATION));
            stage.Advance(1);
            play.KeepPicture($"question-{size}-{seesAds}-{language}");
            var card = play.Find("acceptButton")!.GetComponentInParent<InGameNotification>()!.Frame;
            var words = play.Find("InvitedLabel")!.GetComponent<Engine.Label>()!;
            Assert.False(card.WorldBounds.Overlaps(table.PlayerController.GetPlayerComponent(GameController.Instance.MyIndex)!.DiceRef.Frame.WorldBounds));
            // Fitting alone would also pass for words squeezed into a narrow column, so the label
            // must take more than half of the card's width too.
            Assert.True(words.Standing.Fits && words.Frame.WorldBounds.Width > card.WorldBounds.Width / 2, $"{words.Standing} {words.Frame.WorldBounds}");
            // What the player opens there goes first.
            opens.SetActive(true);
            table.InGameHudComponent.Layout.PlaceAtOwnSeat(opens.Frame);
            stage.Advance(1);
            Assert.False(IsShown(POPUPS.INGAME_NOTIFICATION));
            opens.SetActive(false);
        }
    }

    /// <summary>
    /// Records what would go to the desktop. Shown is empty and Press null until the first call,
    /// and a later call replaces both, so a test that wants to notice a second message has to keep
    /// the earlier Press.
    /// </summary>
    internal sealed class Desktop : TW.INotificationService
    {
        public string Shown { get; private set; } = "";
        public Action? Press { get; private set; }

        public void Show(string title, string message, Action pressed) => (Shown, Press) = (message, pressed);
    }

    [Fact]
    public void Who_has_another_window_in_front_is_called_by_the_desktop_and_comes_back_to_the_banner()
    {
        var (desktop, other) = (new Desktop(), Service<Backend.Players.PlayerStore>().Create("DE", 1).Player);
        TW.TWSDK.LNInstance.Service = desktop;
        Show(other.Pid, "COPY_TOKEN");
        Await(() => Says("Copy"));
        Assert.Equal("", desktop.Shown);
        SliderNotificationController.Instance.Enqueue(new FriendNotificationInfo
        {
            popupName = "test", pid = other.Pid, Token = "INVITE_TOKEN", Seconds = 4, CallsPlayer = true,
            primaryCallback = () => heard_.Add("yes"),
        });
        Await(() => desktop.Shown == other.Name + " invites you to play");
        // Ten seconds are longer than the banner's 4, so it has gone by the time the desktop
        // message is pressed. The press must bring it back even so.
        stage.Advance(10);
        Assert.False(IsShown(POPUPS.INGAME_NOTIFICATION));
        desktop.Press!();
        Await(() => IsShown(POPUPS.INGAME_NOTIFICATION));
        stage.Advance(1);
        Tap("acceptButton");
        Assert.Equal(["yes"], heard_);
    }

    [Fact]
    public void Who_is_called_while_a_popup_leaves_no_room_for_the_banner_is_led_to_it()
    {
        Fit("1280x800");
        var (desktop, other) = (new Desktop(), Service<Backend.Players.PlayerStore>().Create("DE", 1).Player);
        TW.TWSDK.LNInstance.Service = desktop;
        PopupController.Instance.ShowPopup(POPUPS.INBOX_POPUP);
        stage.Advance(1);
        SliderNotificationController.Instance.Enqueue(new FriendNotificationInfo
        {
            popupName = "test", pid = other.Pid, Token = "COPY_TOKEN", Seconds = 0, CallsPlayer = true, primaryCallback = () => heard_.Add("yes"),
        });
        Await(() => desktop.Shown == "Copy");
        // Kept to compare at the end, as a second message would put its own action in Press.
        var call = desktop.Press!;
        stage.Advance(5);
        Assert.False(IsShown(POPUPS.INGAME_NOTIFICATION));
        call();
        Await(() => IsShown(POPUPS.INGAME_NOTIFICATION));
        stage.Advance(1);
        Tap("acceptButton");
        // Neither the wait nor the banner has called them again.
        Assert.Equal(("yes", call), (string.Join(' ', heard_), desktop.Press));
    }

    [Fact]
    public void Who_comes_by_the_desktop_while_a_question_lets_others_speak_is_asked_once()
    {
        var (desktop, other) = (new Desktop(), Service<Backend.Players.PlayerStore>().Create("DE", 1).Player);
        TW.TWSDK.LNInstance.Service = desktop;
        SliderNotificationController.Instance.Enqueue(new FriendNotificationInfo
        {
            popupName = "test", pid = other.Pid, Token = "COPY_TOKEN", Seconds = 0, CallsPlayer = true, primaryCallback = () => heard_.Add("yes"),
        });
        Await(() => desktop.Shown == "Copy");
        SliderNotificationController.Instance.Enqueue(new BaseProgressionInfo { title_token = "Torch", to = 1, max = 2 });
        Await(() => IsShown(POPUPS.PROGRESS_NOTIF_TOASTER));
        // Pressed while the toaster has the turn and the question waits to come back. Both ways
        // lead to the same question, which may be asked once.
        desktop.Press!();
        Await(() => Says("Copy"));
        stage.Advance(1);
        Tap("acceptButton");
        stage.Advance(5);
        Assert.Equal(("yes", false), (string.Join(' ', heard_), IsShown(POPUPS.INGAME_NOTIFICATION)));
    }

    [Fact]
    public void What_everybody_is_told_is_said_once_and_leads_to_its_place()
    {
        var desktop = new Desktop();
        TW.TWSDK.LNInstance.Service = desktop;
        // The router joins a moment after the login.
        Await(() => Service<Backend.Presence.Routers>().StatusOf(Player.Pid).status == PlayerStatus.STAUS_LOBBY);
        // The name tells one message from another, and the link decides where a press leads. Here
        // the text token comes out as "OK" and the path /inbox opens the inbox popup.
        void Tell(string name) => Service<Backend.Presence.Routers>().Tell(Player.Pid, new PushMessage
        {
            name = name, title = "INVITE_TOKEN", text = "OKAY_TOKEN", data = { [PushKeys.Link] = "tokkara://open?promo=/inbox" },
        });
        Tell("party");
        Await(() => desktop.Shown == "OK");
        desktop.Press!();
        Await(() => IsShown(POPUPS.INBOX_POPUP));

        // A back end that was started again tells it a second time.
        var first = desktop.Press;
        Tell("party");
        stage.Advance(1);
        Assert.Same(first, desktop.Press);
        // A new name must get through, which shows that the silence before came from the repeated
        // name.
        Tell("rain");
        Await(() => desktop.Press != first);
    }
}
