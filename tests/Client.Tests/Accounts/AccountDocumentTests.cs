/*
 * Tries logins and linked accounts in a lobby that DocumentedLobby sets up: what a player brings
 * along from before, starts with a linked account, what links promise and pay, and a login
 * answered late. The tests call the game's controllers or tap its buttons, wait with Await for
 * what should follow, and let the stage advance before a tap. Through retellLogin a test can
 * change the login's answer or hold it back, and asked tells which routes were called.
 */
namespace Duzu.Tests;

public sealed class AccountDocumentTests() : DocumentedLobby("Login")
{
    [Fact]
    public void What_somebody_had_before_comes_along()
    {
        // The server wants players reminded of it.
        Await(() => PopupController.Instance.IsActive(POPUPS.SNAP_PORT_DETAILS_POPUP));
        stage.Advance(1);
        // So are others.
        if (PopupController.Instance.IsActive(POPUPS.GET_CONNECTED_POPUP)) PopupController.Instance.HidePopup(POPUPS.GET_CONNECTED_POPUP);
        stage.Advance(1);
        Tap("SnapIdInputField");
        play.Type("SN4471");
        Tap("PortButton");
        // 48250 coins and 137 cash were there already; 3400 and 12 come along from before.
        Await(() => UserController.Instance.Purse.Owned is { Coins: 48250 + 3400, Cash: 137 + 12 });
        Await(() => PopupController.Instance.IsActive(POPUPS.GRANT_ITEM_POPUP));
        Assert.False(SnapUserMigrationController.Instance.shouldShowPortButton());
        // Joined into one text, so that a failure shows the differences themselves and not just
        // their number.
        Assert.Equal("", string.Join("; ", Differences));
    }

    /// <summary>The account was linked on another device: here nobody has ever signed in with it.</summary>
    [Fact]
    public void Who_has_a_linked_account_stays_the_same_player_at_each_start()
    {
        // HasLaunched is static and outlives ReloadGame, so it is reset to make this a first
        // launch. Waiting until the lobby is gone keeps the next wait from being met by the old
        // one.
        void Start()
        {
            asked.Clear();
            LoginAccountController.HasLaunched = false;
            LoginController.Instance.ReloadGame();
            Await(() => !SceneController.Instance.IsInLobby());
        }
        bool IsIn() => SceneController.Instance.IsInLobby() && LoginController.Instance.IsLoggedIn;
        var token = DuzuCache.AccessToken;
        Start();
        Await(IsIn);
        Assert.Equal(("70415523", token), (DuzuCache.Pid, DuzuCache.AccessToken));

        // After a day the server wants them to sign in there. Who can't goes on by the button for guests.
        DuzuCache.ProviderSignInTime -= 86400;
        Start();
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("SESSION_ENDED_TEXT")));
        stage.Advance(1);
        Tap("ContinueButton");
        // The notice alone forgets nobody: player and token are still on the device for the guest
        // login that follows.
        Assert.Equal(("70415523", token), (DuzuCache.Pid, DuzuCache.AccessToken));
        LoginController.Instance.StartLogin(LoginModes.LOGIN_ANONYMOUS);
        Await(IsIn);
        // asked was cleared by the last Start, so this speaks of the start after the day. No new
        // player may have been asked for.
        Assert.DoesNotContain("/user/new_v2", asked);
    }

    [Fact]
    public void A_link_promises_what_it_brings_and_leads_on_to_friends()
    {
        var accounts = LoginAccountController.Instance;
        // Type and amount as one pair, or null where nothing is promised.
        static (TokkaraPassReward.RewardType, double)? Promised() => GetConnectedPopup.Reward is { } reward ? (reward.type, reward.point) : null;
        accounts.Take(new() { rewardedProviders = [] });
        Assert.Equal((TokkaraPassReward.RewardType.coins, 1750), Promised());
        // The variant alone changes the promise from 1750 coins to 35 cash.
        DuzuCache.LoginAccountExperimentVariant = 1;
        Assert.Equal((TokkaraPassReward.RewardType.cash, 35), Promised());

        FriendsSyncController.Instance.InitialiseData(new());
        Assert.Equal(FbSyncState.NotConnected, FriendsSyncController.Instance.BannerModel.CurrentState);
        // Linking moves the banner on by one state: connected, but the friends are still to be
        // fetched.
        accounts.Take(new() { linkedProviders = ["facebook"] });
        Assert.Equal(FbSyncState.ConnectedNeedsSync, FriendsSyncController.Instance.BannerModel.CurrentState);
        // The link's own reward is no part of it any more.
        DuzuCache.LoginAccountExperimentVariant = 2;
        Assert.NotEmpty(accounts.RewardsOf("facebook"));
        Assert.Null(FriendsSyncController.Instance.BannerModel.Reward);
        // It may wait for who finds friends there already.
        FriendsSyncController.Instance.InitialiseData(new() { on = true, rw = JSONNode.Parse("""{ "cash": 20 }""") });
        // The 20 cash come from the "rw" of the friends' own data, not from the link.
        Assert.Equal((FbSyncState.ConnectedNeedsSync, 20),
            (FriendsSyncController.Instance.BannerModel.CurrentState, FriendsSyncController.Instance.BannerModel.Reward?.point));
        // With the network switched off no banner is due, even though nothing is linked any more.
        DuzuCache.FbLoginEnabled = false;
        accounts.Take(new());
        Assert.False(SyncBanner.IsDue);
    }

    [Theory, InlineData("linked", true), InlineData("already_linked", false)]
    public void Only_a_new_link_begins_the_session_anew(string status, bool begins)
    {
        // The count runs on from earlier reloads, so the test compares with its value from before.
        var reloads = ApplicationController.Instance.ReloadCount;
        PopupController.Instance.HideAllActivePopups();
        LoginAccountController.Instance.OnLinkResponse(new() { status = status }, new() { provider = "google" });
        LoginAccountController.ShowSuccessPopup("LOGIN_ACCOUNT_ACCOUNT_LINKED_BODY", LoginAccountController.Named("google"));
        stage.Advance(1);
        // The answer has settled whether a reload is due; it is looked for after the popup is
        // confirmed.
        Tap("ContinueButton");
        Assert.Equal(begins, ApplicationController.Instance.ReloadCount > reloads);
    }

    /// <summary>Players whom the device remembers are in the lobby before the server has answered their login.</summary>
    [Fact]
    public void Whose_word_on_their_friends_has_run_out_is_asked_as_soon_as_the_server_says_so()
    {
        // Holds the login's answer until Set, so that the lobby is entered on what the device
        // remembers.
        using var isAwaited = new ManualResetEventSlim();
        retellLogin = login =>
        {
            isAwaited.Wait();
            login["user"]["fb_access_token_expired"] = true;
            login["user"]["linkedProviders"] = JSONNode.Parse("""["google", "facebook"]""");
        };
        LoginController.Instance.ReloadGame();
        // First the old lobby has to go, or the next wait would be met at once.
        Await(() => !SceneController.Instance.IsInLobby());
        Await(() => SceneController.Instance.IsLobbyLoaded());
        stage.Advance(1);
        Assert.False(PopupController.Instance.IsActive(POPUPS.FACEBOOK_RECONNECT_POPUP));
        // Set while the login is still held back, so that the flag stands when the answer arrives.
        UserController.GetCurrentUser()!.IsFirstLoginOfTheDay = true;
        isAwaited.Set();
        Await(() => PopupController.Instance.IsActive(POPUPS.FACEBOOK_RECONNECT_POPUP));
        // That is so all the time until the next visit.
        Assert.True(UserController.GetCurrentUser()!.IsFirstLoginOfTheDay);
    }
}
