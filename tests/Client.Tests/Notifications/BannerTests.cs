namespace Duzu.Tests;

public sealed class BannerTests : OnlineLobby
{
    private readonly List<string> heard_ = [];

    private void Show(string pid, string token, float seconds = 4, Func<bool>? canStillShow = null) =>
        SliderNotificationController.Instance.Enqueue(new FriendNotificationInfo
        {
            popupName = "test", pid = pid, Token = token, Seconds = seconds, CanStillShow = canStillShow ?? (() => true),
            primaryCallback = () => heard_.Add("yes " + token), secondaryCallback = () => heard_.Add("no " + token),
        });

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
        Show(other.Pid, "OKAY_TOKEN", canStillShow: () => isFresh);
        Show(other.Pid, "COPY_TOKEN", 0);
        stage.Advance(1);
        Assert.False(Says("OK"));
        // What is no longer true when its turn comes isn't said.
        isFresh = false;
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
        stage.Advance(5);
        Assert.False(IsShown(POPUPS.INGAME_NOTIFICATION));

        DuzuCache.NotificationEnabled = false;
        Show(other.Pid, "INVITE_TOKEN");
        stage.Advance(2);
        Assert.False(IsShown(POPUPS.INGAME_NOTIFICATION));
    }

    [Fact]
    public void News_of_progress_comes_below_who_waits_for_an_answer()
    {
        Show(Service<Backend.Players.PlayerStore>().Create("DE", 1).Player.Pid, "COPY_TOKEN", 0);
        Await(() => Says("Copy"));
        SliderNotificationController.Instance.Enqueue(new BaseProgressionInfo { title_token = "Torch", to = 1, max = 2 });
        Await(() => IsShown(POPUPS.PROGRESS_NOTIF_TOASTER));
        stage.Advance(1);
        Assert.True(play.Find("FeatureIcon")!.Frame.WorldBounds.Y + play.Find("FeatureIcon")!.Frame.WorldBounds.Height
            < play.Find("acceptButton")!.Frame.WorldBounds.Y);
        Await(() => !IsShown(POPUPS.PROGRESS_NOTIF_TOASTER));
        Assert.True(Says("Copy"));
    }

    private sealed class Desktop : TW.INotificationService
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
        stage.Advance(10);
        Assert.False(IsShown(POPUPS.INGAME_NOTIFICATION));
        desktop.Press!();
        Await(() => IsShown(POPUPS.INGAME_NOTIFICATION));
        stage.Advance(1);
        Tap("acceptButton");
        Assert.Equal(["yes"], heard_);
    }

    [Fact]
    public void What_everybody_is_told_is_said_once_and_leads_to_its_place()
    {
        var desktop = new Desktop();
        TW.TWSDK.LNInstance.Service = desktop;
        // The router joins a moment after the login.
        Await(() => Service<Backend.Presence.Routers>().StatusOf(Player.Pid).status == PlayerStatus.STAUS_LOBBY);
        void Tell(string name) => Service<Backend.Presence.Routers>().TellAll(new PushMessage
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
        Tell("rain");
        Await(() => desktop.Press != first);
    }
}
