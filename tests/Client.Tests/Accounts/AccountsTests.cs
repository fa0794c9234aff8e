using Duzu.Backend.Players;
using System.Web;

namespace Duzu.Tests;

public sealed class AccountsTests : OnlineLobby
{
    private readonly HttpClient browser_ = new();
    private string account_ = "Ada";

    public AccountsTests() => LoginAccountOAuthController.OpenPage = address =>
    {
        _ = Task.Run(() => Browse(address));
        return true;
    };

    public override void Dispose()
    {
        LoginAccountOAuthController.OpenPage = Engine.Application.OpenLink;
        browser_.Dispose();
        base.Dispose();
    }

    /// <summary>Reads the page, chooses an account and follows where that leads.</summary>
    private async Task Browse(string address)
    {
        Assert.Contains("Local test sign-in", await browser_.GetStringAsync(address));
        var asked = HttpUtility.ParseQueryString(new Uri(address).Query);
        var form = asked.AllKeys.ToDictionary(key => key!, key => asked[key]!);
        form["account"] = account_;
        await browser_.PostAsync(address.Split('?')[0], new FormUrlEncodedContent(form));
    }

    private void Link(string provider)
    {
        if (!IsShown(POPUPS.LOGIN_ACCOUNT_LINK_POPUP))
        {
            ActionShowPopup.Create(POPUPS.LOGIN_ACCOUNT_LINK_POPUP).RunAction();
            stage.Advance(1);
        }
        TapText(provider);
    }

    private void TapText(string text) =>
        play.Tap(stage.Scenes.All.SelectMany(scene => scene.Roots).SelectMany(root => root.GetComponentsInChildren<Engine.Label>()).Last(label => label.Text == text).Object);

    private static bool IsLinked(string provider) => LoginAccountController.Instance.IsProviderLinked(provider);

    /// <summary>Another computer, on which nobody has played.</summary>
    private void StartAnew()
    {
        DuzuCache.SaveUserModel("");
        DuzuCache.SaveUserInfo("", 0, "", "");
        LoginController.Instance.ReloadGame();
        Await(() => !InLobby);
        Await(() => InLobby);
        stage.Advance(1);
        if (play.Find("FTUEOverlay") is { } veil) veil.GetComponent<Engine.Button>()!.Click();
    }

    [Fact]
    public void A_guest_links_an_account_and_has_everything_back_on_another_device()
    {
        var first = Player.Pid;
        Link("Google");
        Await(() => IsLinked("google") && Player.Coins == 7500);
        StartAnew();
        Assert.NotEqual(first, Player.Pid);
        var second = Player.Pid;

        // Looking at the two and going away changes neither.
        Link("Google");
        Await(() => IsShown(POPUPS.LOGIN_ACCOUNT_CONFLICT_POPUP));
        stage.Advance(1);
        PopupController.Instance.HidePopup(POPUPS.LOGIN_ACCOUNT_CONFLICT_POPUP);
        stage.Advance(1);
        Assert.Equal((second, false), (Player.Pid, IsLinked("google")));
        Assert.Equal((7500, 5000), (Service<PlayerStore>().Find(first)!.Coins, Service<PlayerStore>().Find(second)!.Coins));

        Link("Google");
        Await(() => IsShown(POPUPS.LOGIN_ACCOUNT_CONFLICT_POPUP));
        stage.Advance(1);
        Tap("Saved");
        TapText(LanguageManager.Instance.GetText("CONFIRM_TOKEN"));
        Await(() => InLobby && Player.Pid == first);
        Assert.Equal((true, 7500), (IsLinked("google"), Player.Coins));
    }

    [Fact]
    public void The_last_way_back_stays_and_who_signs_out_comes_back_by_it()
    {
        var pid = Player.Pid;
        Link("Apple");
        Await(() => IsLinked("apple"));
        stage.Advance(3);
        Link("Apple");
        stage.Advance(1);
        TapText(LanguageManager.Instance.GetText("LOGIN_ACCOUNT_UNLINK_BUTTON"));
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("LOGIN_ACCOUNT_LAST_LINK")));
        Assert.True(IsLinked("apple"));
        stage.Advance(1);
        Tap("ContinueButton");

        LoginController.Instance.OnLogout();
        Await(() => play.Texts.Any(text => text.Contains("Apple")));
        stage.Advance(1);
        TapText(play.Texts.First(text => text.Contains("Apple")));
        Await(() => InLobby);
        Assert.Equal(pid, Player.Pid);
    }
}
