/*
 * Plays sign-ins, links, conflicts, guests, deletions and changes of server through the game's own
 * screens, against a running back end and its local sign-in page. A tap on a provider opens that
 * page through Browser, and Browse fills it in on another thread from account_, tellsFriends_,
 * isLeft_ and forgery_, so a test sets these fields before it taps. It then waits with Await for
 * the lobby, a text or a popup and lets the stage advance before the next tap. Whether somebody is
 * still the same player is judged by Player.Pid.
 */
using System.Net;
using System.Web;

namespace Duzu.Tests;

public sealed class AccountsTests : OnlineLobby
{
    /// <summary>
    /// Plays the player's browser, and in one test another device that takes a link away.
    /// </summary>
    private readonly HttpClient browser_ = new();
    /// <summary>
    /// The name given on the provider's page. Another name is another account there, and an empty
    /// one is refused.
    /// </summary>
    private string account_ = "Ada";
    /// <summary>
    /// Whether the form allows the provider to tell the game about the account's friends.
    /// </summary>
    private bool tellsFriends_ = true;

    /// <summary>Whether the player leaves the provider's page, and goes back to the game.</summary>
    private bool isLeft_;

    /// <summary>What somebody else's page on this machine says to the game before the provider's does.</summary>
    private string forgery_ = "";
    /// <summary>
    /// The game's answer to the forgery. Browse stores it before it sends the real form, so it is
    /// there once a link has been made.
    /// </summary>
    private HttpStatusCode told_;

    /// <summary>
    /// Create is static and holds for the whole process, which is why Dispose sets it back. The
    /// lambda reads isLeft_ at each opening, so a test can change it between two sign-ins.
    /// </summary>
    public AccountsTests() => OAuthPlatformFactory.Create = _ => new Browser(address => isLeft_ ? Task.CompletedTask : Browse(address));

    /// <summary>
    /// Open returns at once, as a real browser would: the game has to run on while the page is
    /// being filled in.
    /// </summary>
    private sealed class Browser(Func<string, Task> browse) : IOAuthBrowserHandler
    {
        public void Open(string url) => _ = Task.Run(() => browse(url));
    }

    public override void Dispose()
    {
        // Later tests would otherwise still open their pages through this object's fields.
        OAuthPlatformFactory.Create = controller => new DefaultOAuthBrowserHandler(controller);
        browser_.Dispose();
        base.Dispose();
    }

    /// <summary>Reads the page, chooses an account and follows where that leads.</summary>
    private async Task Browse(string address)
    {
        Assert.Contains("Local test sign-in", await browser_.GetStringAsync(address));
        // What the game put into the address goes back as form fields, and the form is posted to
        // the same address without its query.
        var asked = HttpUtility.ParseQueryString(new Uri(address).Query);
        var form = asked.AllKeys.ToDictionary(key => key!, key => asked[key]!);
        form["account"] = account_;
        if (tellsFriends_) form["friends"] = "yes";
        // Sent ahead of the real answer: the game has to turn it down and still be there for its
        // own.
        if (forgery_.Length > 0) told_ = (await browser_.GetAsync(asked["redirect_uri"] + forgery_)).StatusCode;
        // HttpClient follows redirects by default, so this request also carries the provider's
        // answer back to the game.
        await browser_.PostAsync(address.Split('?')[0], new FormUrlEncodedContent(form));
    }

    /// <summary>
    /// Opens the popup if it isn't there yet and taps the provider by its visible name, such as
    /// "Google". For a provider that is already linked, the same tap leads to unlinking.
    /// </summary>
    private void Link(string provider)
    {
        if (!IsShown(POPUPS.LOGIN_ACCOUNT_LINK_POPUP))
        {
            ActionShowPopup.Create(POPUPS.LOGIN_ACCOUNT_LINK_POPUP).RunAction();
            stage.Advance(1);
        }
        TapText(provider);
    }

    /// <summary>
    /// Compares the whole text. The query is lazy, so each use searches the scenes as they are at
    /// that moment.
    /// </summary>
    private IEnumerable<Engine.Label> Labels(string text) =>
        stage.Scenes.All.SelectMany(scene => scene.Roots).SelectMany(root => root.GetComponentsInChildren<Engine.Label>()).Where(label => label.Text == text);

    /// <summary>
    /// Where the text stands in several places, the last one found is tapped. Last throws if there
    /// is none, so a test waits for the text first.
    /// </summary>
    private void TapText(string text) => play.Tap(Labels(text).Last().Object);
    /// <summary>
    /// The provider's name may also stand outside its button. Labels without a ProviderButton above
    /// them are dropped before the last is taken.
    /// </summary>
    private void SignInWith(string provider) =>
        play.Tap(Labels(provider).Select(name => name.Object.GetComponentInParent<ProviderButton>()).Last(button => button != null)!.Object);

    /// <summary>After a link the game begins anew, with all that the server knows by then.</summary>
    private void GoOnLinked()
    {
        // Gives the popup that reports the link time to appear before its button is tapped.
        stage.Advance(3);
        Tap("ContinueButton");
        // Waits until the lobby is gone; otherwise the next wait would be met by the old one,
        // before the reload.
        Await(() => !InLobby);
        Await(() => InLobby && LoginController.Instance.IsLoggedIn);
        stage.Advance(1);
    }

    /// <summary>
    /// Takes the server's lower-case name, "google", and not the label "Google" that Link and
    /// SignInWith use.
    /// </summary>
    private static bool IsLinked(string provider) => LoginAccountController.Instance.IsProviderLinked(provider);

    /// <summary>Begins as on another computer, on which nobody has played.</summary>
    private void StartAnew()
    {
        // Empties what the device remembers of the player and the session, so that the new start
        // creates another guest.
        DuzuCache.SaveUserModel("");
        DuzuCache.SaveUserInfo("", 0, "", "");
        BeginAnew();
        stage.Advance(1);
        // A newcomer may find the tutorial's overlay in the lobby; it is clicked away so that it
        // doesn't cover what is tapped next.
        if (play.Find("FTUEOverlay") is { } veil) veil.GetComponent<Engine.Button>()!.Click();
    }

    [Fact]
    public void A_guest_links_an_account_and_has_everything_back_on_another_device()
    {
        var first = Player.Pid;
        Link("Google");
        // The 5000 coins of a new player and 2500 for the link.
        Await(() => IsLinked("google") && Player.Coins == 7500);
        StartAnew();
        Assert.NotEqual(first, Player.Pid);
        var second = Player.Pid;

        // Looking at the two and going away changes neither.
        Link("Google");
        Await(() => IsShown(POPUPS.LOGIN_ACCOUNT_CONFLICT_POPUP));
        stage.Advance(1);
        // Closing the popup instead of choosing has to leave the link and both balances alone,
        // which the store confirms for the two players.
        PopupController.Instance.HidePopup(POPUPS.LOGIN_ACCOUNT_CONFLICT_POPUP);
        stage.Advance(1);
        Assert.Equal((second, false), (Player.Pid, IsLinked("google")));
        Assert.Equal((7500, 5000), (Service<PlayerStore>().Find(first)!.Coins, Service<PlayerStore>().Find(second)!.Coins));

        Link("Google");
        Await(() => IsShown(POPUPS.LOGIN_ACCOUNT_CONFLICT_POPUP));
        stage.Advance(1);
        TapText(LanguageManager.Instance.GetText("LOGIN_ACCOUNT_ON_CLOUD"));
        Tap("confirmButton");
        // The choice is made in two steps: a card with its button, then a question that has to be
        // confirmed as well.
        stage.Advance(1);
        TapText(LanguageManager.Instance.GetText("CONFIRM_TOKEN"));
        Await(() => InLobby && Player.Pid == first);
        Assert.Equal((true, 7500), (IsLinked("google"), Player.Coins));

        // The guest there has never played: they needn't choose again, and the guest is still behind the button for guests.
        stage.Advance(3);
        LoginController.Instance.OnLogout();
        Await(() => play.Texts.Contains("Google"));
        stage.Advance(1);
        SignInWith("Google");
        // Waits for either outcome, so that an unwanted question is reported by the comparison
        // below and not by a wait that is never met.
        Await(() => InLobby || IsShown(POPUPS.LOGIN_ACCOUNT_CONFLICT_POPUP));
        Assert.Equal((first, false), (Player.Pid, IsShown(POPUPS.LOGIN_ACCOUNT_CONFLICT_POPUP)));
        stage.Advance(3);
        LoginController.Instance.OnLogout();
        PlayAsGuest();
        Assert.Equal(second, Player.Pid);
    }

    [Fact]
    public void Of_two_accounts_the_one_on_this_device_takes_the_link_over()
    {
        Link("Apple");
        Await(() => IsLinked("apple"));
        StartAnew();
        var pid = Player.Pid;
        ActionShowPopup.Create(POPUPS.LOGIN_ACCOUNT_LINK_POPUP).RunAction();
        stage.Advance(1);
        // The switch is part of its row.
        play.Tap(Labels("Apple").Last().Object.GetComponentInParent<ProviderToggleRow>()!.Object.GetComponentInChildren<Engine.Toggle>()!.Object);
        // Apple already belongs to the first guest, so switching it on for the second one leads to
        // the conflict.
        Await(() => IsShown(POPUPS.LOGIN_ACCOUNT_CONFLICT_POPUP));
        stage.Advance(1);
        TapText(LanguageManager.Instance.GetText("LOGIN_ACCOUNT_ON_DEVICE"));
        Tap("confirmButton");
        stage.Advance(1);
        TapText(LanguageManager.Instance.GetText("CONFIRM_TOKEN"));
        Await(() => IsLinked("apple"));
        GoOnLinked();
        // The player on the device stays and the link moves to them, the opposite of choosing the
        // saved one in the test before.
        Assert.Equal((pid, true), (Player.Pid, IsLinked("apple")));
        ActionShowPopup.Create(POPUPS.LOGIN_ACCOUNT_LINK_POPUP).RunAction();
        stage.Advance(1);
        Tap("CloseButton");
        // The rows aren't cleared during this test, so closing the popup may have been counted
        // just once in the whole run.
        Assert.Single(counted, row => row.StartsWith("button/auth/close/link_progress", StringComparison.Ordinal));
    }

    [Fact]
    public void Who_signs_out_comes_back_by_the_linked_account_and_a_guest_by_the_button_for_guests()
    {
        var pid = Player.Pid;
        Link("Apple");
        Await(() => IsLinked("apple"));
        GoOnLinked();
        LoginController.Instance.OnLogout();
        Await(() => play.Texts.Contains("Apple"));
        stage.Advance(1);
        // The player has to come back with account and link even though Lose is set on the sign-in
        // route.
        Lose("loginAccount/signIn");
        SignInWith("Apple");
        Await(() => InLobby);
        Assert.Equal((pid, true), (Player.Pid, IsLinked("apple")));
        stage.Advance(3);

        // Nothing else leads back then: that is said first.
        Link("Apple");
        // Apple is linked already, so the tap above opens the way to unlinking it.
        stage.Advance(1);
        Assert.Contains(LanguageManager.Instance.GetText("LOGIN_ACCOUNT_LAST_UNLINK_WARNING_BODY"), play.Texts);
        TapText(LanguageManager.Instance.GetText("LOGIN_ACCOUNT_UNLINK_BUTTON"));
        Await(() => !IsLinked("apple"));
        LoginController.Instance.OnLogout();
        var guest = LanguageManager.Instance.GetText("LOGIN_BUTTON_GUEST");
        Await(() => play.Texts.Contains(guest));
        stage.Advance(1);
        TapText(guest);
        // Signing in would bring something: that is said before.
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("LOGIN_NATIVE_TITLE")));
        stage.Advance(1);
        // This text can be on the screen and on the question at once. Here the first label found
        // is the one to tap, where TapText would take the last.
        play.Tap(Labels(guest).First().Object);
        Await(() => InLobby);
        Assert.Equal(pid, Player.Pid);
    }

    /// <summary>
    /// With hasAccount the Google account already has a player and the guest is a second one.
    /// Without it the account gets its player only when the guest is declined. The guest has to be
    /// found again in both cases.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_guest_is_still_there_when_somebody_with_an_account_has_played(bool hasAccount)
    {
        if (hasAccount)
        {
            Link("Google");
            Await(() => IsLinked("google"));
            StartAnew();
        }
        // A guest who has never played isn't asked about, so one game is won first. The new start
        // then brings the coins into the game.
        WinGames(1, prize: 200);
        BeginAnew();
        var (guest, coins) = (Player.Pid, Player.Coins);
        LoginController.Instance.OnLogout();
        SignInAsOther();
        TapText(LanguageManager.Instance.GetText("LOGIN_GUEST_NO"));
        // A changed pid alone would also fit a new guest; the link shows that the account's player
        // has come in.
        Await(() => InLobby && Player.Pid != guest && IsLinked("google"));
        stage.Advance(3);

        LoginController.Instance.OnLogout();
        SignInAsOther();
        // Whoever goes back has chosen nothing.
        PopupController.Instance.HideAllActivePopups();
        stage.Advance(1);
        PlayAsGuest();
        // The guest's coins are compared with those from before both sign-outs, so neither sign-in
        // may have moved them.
        Assert.Equal((guest, coins, false), (Player.Pid, Player.Coins, IsLinked("google")));
    }

    /// <summary>Signs in with an account on a device where a guest has played before, up to the question what becomes of the guest.</summary>
    private void SignInAsOther()
    {
        Await(() => play.Texts.Contains("Google"));
        stage.Advance(1);
        SignInWith("Google");
        // The token shows that the provider has answered, the text that the question about the
        // guest is on the screen.
        Await(() => DuzuCache.GoogleIdToken.Length > 0 && play.Texts.Contains(LanguageManager.Instance.GetText("LOGIN_GUEST_NO")));
        stage.Advance(1);
    }

    [Fact]
    public void Of_several_guests_on_a_device_each_can_go_on()
    {
        WinGames(1, prize: 200);
        BeginAnew();
        var (first, name) = (Player.Pid, Player.Name);
        LoginController.Instance.OnLogout();
        SignInAsOther();
        TapText(LanguageManager.Instance.GetText("LOGIN_GUEST_NO"));
        Await(() => InLobby && Player.Pid != first && IsLinked("google"));
        stage.Advance(3);
        var (second, otherName) = (Player.Pid, Player.Name);
        // Unlinking turns this player into a second guest, known to the device beside the first.
        Link("Google");
        stage.Advance(1);
        TapText(LanguageManager.Instance.GetText("LOGIN_ACCOUNT_UNLINK_BUTTON"));
        Await(() => !IsLinked("google"));

        // Goes to the first, to the second twice in a row and back to the first, so that both a
        // change and a repetition are covered.
        foreach (var (pid, guest) in new[] { (first, name), (second, otherName), (second, otherName), (first, name) })
        {
            LoginController.Instance.OnLogout();
            PlayAsGuest(guest);
            // A player whom the device remembers is in the lobby before the server has answered,
            // so being there doesn't yet mean being logged in.
            Await(() => LoginController.Instance.IsLoggedIn);
            Assert.Equal(pid, Player.Pid);
            stage.Advance(3);
        }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_guest_who_wants_to_be_deleted_can_begin_anew_or_change_their_mind(bool signsIn)
    {
        var guest = Player.Pid;
        // Deletion is planned and not carried out here: the player stays in the store, and the end
        // of the test goes back to them.
        var isPlanned = UserController.DeleteUserAccount();
        Await(() => isPlanned.IsCompleted);
        LoginController.Instance.ReloadGame();
        Await(() => !InLobby);
        Await(() => InLobby && Player.DeleteAccountStarted && IsShown(POPUPS.ACCOUNT_DELETION_POPUP));
        stage.Advance(1);
        Tap("LogoutBtn");
        if (signsIn)
        {
            SignInAsOther();
            TapText(LanguageManager.Instance.GetText("LOGIN_GUEST_NO"));
            Await(() => InLobby);
        }
        else PlayAsGuest(LanguageManager.Instance.GetText("KEY_LOST_NEW"));
        Await(() => LoginController.Instance.IsLoggedIn);
        // Either way it is another player without a planned deletion, and linked only after a
        // sign-in.
        Assert.Equal((false, signsIn), (Player.Pid == guest || Player.DeleteAccountStarted, IsLinked("google")));

        stage.Advance(3);
        // Two people are waiting on the device by now, and the list of guests is tapped by name.
        var name = Service<PlayerStore>().Find(guest)!.Name;
        LoginController.Instance.OnLogout();
        PlayAsGuest(name);
        Await(() => Player.DeleteAccountStarted);
        Assert.Equal(guest, Player.Pid);
    }

    [Theory]
    [InlineData(10)]
    [InlineData(20)]
    public void Who_keeps_their_account_comes_back_into_the_lobby_however_slow_the_server_is(int seconds)
    {
        var isPlanned = UserController.DeleteUserAccount();
        Await(() => isPlanned.IsCompleted);
        LoginController.Instance.ReloadGame();
        Await(() => !InLobby);
        Await(() => InLobby && IsShown(POPUPS.ACCOUNT_DELETION_POPUP));
        stage.Advance(1);
        DuzuCache.FirstGameLoadDone = true;
        // Has to be set up before the tap, so that the login which the tap leads to is the one
        // held back.
        var login = Delay("get_v2");
        Tap("RevokeBtn");
        play.Until(() =>
        {
            // No faster than life: the login waits for the first answer.
            Thread.Sleep(15);
            return login.IsGiven;
        });
        // 10 seconds stay below the time after which the loading screen is given up, and 20 go
        // beyond it. In that case the question about the deletion is shown again.
        stage.Advance(seconds);
        // After a while nobody is left on the loading screen.
        Assert.Equal(seconds > 15, IsShown(POPUPS.ACCOUNT_DELETION_POPUP));
        // The answer still has to count when it comes after the loading screen was given up.
        login.Arrive();
        Await(() => InLobby && !IsShown(POPUPS.ACCOUNT_DELETION_POPUP));
        // Leaves time for a popup that would wrongly come back.
        stage.Advance(2);
        Assert.Equal((false, false), (Player.DeleteAccountStarted, IsShown(POPUPS.ACCOUNT_DELETION_POPUP)));
    }

    [Fact]
    public void Whose_account_is_gone_by_now_chooses_how_to_go_on_and_isnt_offered_it_again()
    {
        var gone = Player.Pid;
        var isPlanned = UserController.DeleteUserAccount();
        Await(() => isPlanned.IsCompleted);
        LoginController.Instance.ReloadGame();
        Await(() => !InLobby);
        Await(() => InLobby && Player.DeleteAccountStarted);
        // Carries the deletion out on the server alone, so the device still remembers a player who
        // no longer exists.
        Service<PlayerStore>().Delete(gone);
        LoginController.Instance.ReloadGame();
        Await(() => !InLobby);
        PlayAsGuest();
        Await(() => LoginController.Instance.IsLoggedIn);
        // An entry left in WaitingPlayers would offer the deleted player again at the next
        // sign-out.
        Assert.Equal((false, 0), (Player.Pid == gone, DuzuCache.WaitingPlayers.Count));
    }

    [Fact]
    public void Who_waits_for_their_link_on_the_sign_in_screen_sees_it_and_cant_begin_something_else()
    {
        var pid = Player.Pid;
        LoginController.Instance.OnLogout();
        Await(() => play.Texts.Contains("Google"));
        stage.Advance(1);
        Delay("loginAccount/page");
        SignInWith("Google");
        stage.Advance(1);
        // The label is only part of the button, so the test climbs from it to the ProviderButton
        // and asks whether that one is busy.
        Assert.True(Utils.IsBusy(Labels("Google").Select(name => name.Object.GetComponentInParent<ProviderButton>()).Last(button => button != null)!.Object));
        // Set up before the token arrives, so that the screen can be looked at while the link is
        // still unanswered.
        var link = Delay("loginAccount/link");
        Await(() => DuzuCache.GoogleIdToken.Length > 0);
        stage.Advance(1);
        // With the provider's answer in hand, a guest login could run against the link; the button
        // for it has to be gone until the link arrives.
        Assert.DoesNotContain(LanguageManager.Instance.GetText("LOGIN_BUTTON_GUEST"), play.Texts);
        Assert.Contains(LanguageManager.Instance.GetText("STATE_LOGIN_DESCR_TEXT"), play.Texts);
        link.Arrive();
        Await(() => InLobby);
        Assert.Equal((pid, true), (Player.Pid, IsLinked("google")));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whom_another_server_doesnt_know_is_back_as_soon_as_their_own_answers(bool isLinked)
    {
        var home = Player.Pid;
        if (isLinked)
        {
            Link("Google");
            Await(() => IsLinked("google"));
            GoOnLinked();
        }
        // The change is meant to be noticed by a game that is connected, so the connection has to
        // stand first.
        Await(RouterController.Instance.IsConnected);
        // The line to a friend's machine, with the game open.
        ChangeBackend();
        // A player with a link isn't made a guest at the other server by themselves: the sign-in
        // screen comes up and they choose.
        if (isLinked) PlayAsGuest();
        Await(() => InLobby && Player.Pid != home);
        var there = Player.Pid;
        Await(RouterController.Instance.IsConnected);
        // Each call changes to the other of two servers, so this second one leads back home.
        ChangeBackend();
        Await(() => InLobby && Player.Pid == home);
        Assert.Equal(isLinked, IsLinked("google"));

        // Between two starts of the game.
        foreach (var pid in new[] { there, home, there })
        {
            // The loop begins at home, so the three changes lead there, home and there again, in
            // step with the pids of the list.
            ChangeBackend();
            Restart();
            BeginAnew();
            Assert.Equal(pid, Player.Pid);
        }
        // Whoever signs in elsewhere leaves nobody behind.
        LoginController.Instance.OnLogout();
        // The loop ended at the other server, so this leads home. The Apple account of Zoe is new
        // there and is joined to the player from before instead of bringing another one.
        ChangeBackend();
        account_ = "Zoe";
        Await(() => play.Texts.Contains("Apple"));
        stage.Advance(1);
        SignInWith("Apple");
        Await(() => InLobby);
        Assert.Equal(home, Player.Pid);
    }

    [Fact]
    public void Who_only_looks_at_another_server_is_back_at_home_without_a_question()
    {
        var home = Player.Pid;
        Link("Google");
        Await(() => IsLinked("google"));
        GoOnLinked();
        ChangeBackend();
        Restart();
        LoginController.Instance.ReloadGame();
        // The other server doesn't know this player and asks. The test leaves the question
        // unanswered and changes back.
        Await(() => play.Texts.Contains("Apple"));
        ChangeBackend();
        Restart();
        // Reaches the lobby without a sign-in in between, so the visit has cost neither the
        // session nor the link.
        BeginAnew();
        Assert.Equal((home, true), (Player.Pid, IsLinked("google")));
    }

    [Fact]
    public void Whoever_plays_on_after_a_sign_out_doesnt_come_upon_the_account_at_another_server()
    {
        var home = Player.Pid;
        Link("Google");
        Await(() => IsLinked("google"));
        GoOnLinked();
        Await(RouterController.Instance.IsConnected);
        ChangeBackend();
        Await(() => play.Texts.Contains("Apple"));
        stage.Advance(1);
        // The same account gets a player of its own here, with another pid than at home, because
        // each server keeps its own players.
        SignInWith("Google");
        Await(() => InLobby && Player.Pid != home && IsLinked("google"));
        var there = Player.Pid;
        Await(RouterController.Instance.IsConnected);
        ChangeBackend();
        Await(() => InLobby && Player.Pid == home && IsLinked("google"));

        // Signs out at home, while the other server still has a player for the same account.
        LoginController.Instance.OnLogout();
        Await(() => play.Texts.Contains("Apple"));
        PlayAsGuest();
        var guest = Player.Pid;
        Await(RouterController.Instance.IsConnected);
        ChangeBackend();
        Await(() => InLobby && LoginController.Instance.IsLoggedIn && Player.Pid != guest);
        // The player at the other server is neither the account's one there nor anybody from home,
        // and has no link.
        Assert.Equal((true, false), (Player.Pid != there && Player.Pid != home, IsLinked("google")));
    }

    /// <summary>
    /// isHeard says whether the game knows, when its player signs out, that the link has gone to
    /// somebody else.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whose_link_goes_to_another_device_hears_it_and_stays_behind_the_button_for_guests(bool isHeard)
    {
        var pid = Player.Pid;
        Link("Google");
        Await(() => IsLinked("google"));
        GoOnLinked();
        Await(RouterController.Instance.IsConnected);
        // The list of links as it was before the other device took the link, kept so that it can
        // be put back below.
        var links = new LoginAccountResponse { linkedProviders = ["google"] };
        // Goes through the provider's page once more for a fresh token, which the other player's
        // request needs.
        var signIn = LoginAccountOAuthController.Instance.StartProviderLogin("google");
        Await(() => signIn.IsCompleted);
        // The other device is played by a second player, created in the store, who posts a link
        // request with a session of their own.
        var (other, token) = Service<PlayerStore>().Create("IN", 0);
        // With target_pid naming the other player, the link moves to them instead of ending in a
        // conflict.
        var taken = browser_.PostAsync(backend.Address + LoginAccountService.LinkRoute, new FormUrlEncodedContent(new Dictionary<string, string>
        {
            ["pid"] = other.Pid, ["access_token"] = token, ["google_id_token"] = DuzuCache.GoogleIdToken, ["target_pid"] = other.Pid,
        }));
        // Waits for the server's answer and also until the running game has heard of it, so that
        // the old list put back below isn't overwritten afterwards.
        Await(() => taken.IsCompleted && !IsLinked("google"));
        // A machine that was asleep doesn't know it.
        if (!isHeard) LoginAccountController.Instance.Take(links);
        LoginAccountController.Instance.RequestLogout();
        stage.Advance(1);
        // Whoever knows that no link is left is warned that nothing else leads back. Whoever
        // doesn't gets the ordinary question, and the button LOGOUT is on both.
        Assert.Equal(isHeard, play.Texts.Contains(LanguageManager.Instance.GetText("LOGIN_ACCOUNT_LAST_UNLINK_WARNING_BODY")));
        TapText(LanguageManager.Instance.GetText("LOGOUT"));
        PlayAsGuest();
        Assert.Equal(pid, Player.Pid);
    }

    [Fact]
    public void Who_signs_out_just_as_the_network_comes_back_still_chooses_how_to_go_on()
    {
        LoginController.Instance.ReloadGame();
        Await(() => !InLobby);
        Await(() => InLobby);
        // Signs out as soon as the lobby is there, while the line that the login asked for may
        // still be opening.
        LoginController.Instance.OnLogout();
        counted.Clear();
        // The line that the login has asked for opens only now.
        Thread.Sleep(100);
        // A single short step lets the game take in what has arrived during the sleep, without
        // running much further.
        stage.Step(.01);
        LoginController.Instance.ProcessNetworkChange();
        Await(() => play.Texts.Contains("Google"));
        // Such a request after the sign-out would mean that the game goes on loading for a player
        // who has left.
        Assert.DoesNotContain(counted, row => row.Contains("receipt/get", StringComparison.Ordinal));
    }

    [Theory]
    [InlineData("Google")]
    [InlineData("Facebook")]
    public void Who_leaves_the_providers_page_or_is_refused_there_still_has_the_choice(string provider)
    {
        LoginController.Instance.OnLogout();
        Await(() => play.Texts.Contains(provider));
        // Until they have chosen, every start asks.
        LoginController.Instance.ReloadGame();
        stage.Advance(3);
        Assert.Contains(provider, play.Texts);
        // The page is opened but nobody fills it in, so the game goes on waiting until it is told
        // to stop.
        isLeft_ = true;
        SignInWith(provider);
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("SIGN_IN_WAITING_TITLE")));
        stage.Advance(1);
        TapText(LanguageManager.Instance.GetText("CANCEL_TOKEN"));
        stage.Advance(3);
        // Cancelling has to end the sign-in that was under way as well, or the next tap on a
        // provider would meet it.
        Assert.False(InLobby || LoginAccountOAuthController.Instance.IsAuthInProgress());

        (isLeft_, account_) = (false, "");
        // The second try reaches the provider with an empty account name and is refused there; the
        // third, with a name, succeeds.
        SignInWith(provider);
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("LOGIN_ACCOUNT_UHOH_TITLE")));
        stage.Advance(1);
        Tap("ContinueButton");
        stage.Advance(1);
        account_ = "Ada";
        SignInWith(provider);
        Await(() => InLobby);
        Assert.True(IsLinked(provider.ToLowerInvariant()));
    }

    /// <summary>
    /// The three answers carry a wrong state, none at all, or an empty one together with an error.
    /// Each gets NotFound, and the real sign-in still goes through.
    /// </summary>
    [Theory]
    [InlineData("?code=stolen&state=another")]
    [InlineData("?code=stolen")]
    [InlineData("?error=access_denied&state=")]
    public void Only_the_answer_that_the_game_has_asked_for_signs_in(string forgery)
    {
        forgery_ = forgery;
        Link("Google");
        Await(() => IsLinked("google"));
        Assert.Equal(HttpStatusCode.NotFound, told_);
    }

    [Fact]
    public void Who_was_signed_out_elsewhere_is_asked_to_come_back_and_isnt_made_a_guest()
    {
        var pid = Player.Pid;
        Link("Apple");
        Await(() => IsLinked("apple"));
        GoOnLinked();
        // Ends the session on the server alone. The device keeps its token and learns of it at the
        // next start.
        Service<PlayerStore>().SignOut(pid, DuzuCache.AccessToken);
        LoginController.Instance.ReloadGame();
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("SESSION_ENDED_TEXT")));
        stage.Advance(1);
        Tap("ContinueButton");
        stage.Advance(1);
        SignInWith("Apple");
        Await(() => InLobby);
        Assert.Equal(pid, Player.Pid);
    }

    [Fact]
    public void Where_the_server_wants_it_who_comes_back_signs_in_again_after_some_time()
    {
        void Start()
        {
            // HasLaunched is static and would otherwise still tell of the launch before.
            LoginAccountController.HasLaunched = false;
            LoginController.Instance.ReloadGame();
            Await(() => !InLobby);
        }
        var pid = Player.Pid;
        Link("Google");
        Await(() => IsLinked("google"));
        // Takes the shipped rules, raises their version from 1 to 2 and lets a Google session last
        // 3600 seconds. The version is what shows below that the game has taken them over.
        var rules = Engine.JSONNode.Parse(File.ReadAllText(Sources.Inside("src", "Backend", "Shared", "Accounts", "Content", "loginAccount.json")));
        (rules["version"], rules["providerSessionReauthTtlSeconds"]) = (rules["version"].Int + 1, Engine.JSONNode.Parse("""{ "google": 3600 }"""));
        SetContent("loginAccount", rules.ToString());
        Start();
        Await(() => InLobby && DuzuCache.LoginAccountConfigVersion == 2);
        // The start before brought the new rules; this one already runs under them and passes, as
        // the sign-in is recent.
        Start();
        Await(() => InLobby);
        // Moves the sign-in back by the whole time allowed instead of waiting an hour.
        DuzuCache.ProviderSignInTime -= 3600;
        Start();
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("SESSION_ENDED_TEXT")));
        stage.Advance(1);
        Tap("ContinueButton");
        stage.Advance(1);
        SignInWith("Google");
        Await(() => InLobby);
        Assert.Equal(pid, Player.Pid);

        // Whoever would rather not is still the same player, and isn't asked at every start.
        DuzuCache.ProviderSignInTime -= 3600;
        Start();
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("SESSION_ENDED_TEXT")));
        stage.Advance(1);
        Tap("ContinueButton");
        PlayAsGuest();
        Assert.Equal(pid, Player.Pid);
        // The time has still run out, but having gone on as a guest counts as an answer, so this
        // start leads straight to the lobby.
        Start();
        Await(() => InLobby);
        Assert.Equal(pid, Player.Pid);
    }

    [Fact]
    public void Guests_come_in_by_themselves_unless_the_server_wants_them_asked()
    {
        var pid = Player.Pid;
        DuzuCache.IsGuestEligibleForAutoLogin = false;
        LoginAccountController.HasLaunched = false;
        LoginController.Instance.ReloadGame();
        // Begins by waiting for the button for guests, so it would fail if the game went to the
        // lobby by itself.
        PlayAsGuest();
        Assert.Equal(pid, Player.Pid);
    }

    [Fact]
    public void A_guest_who_signs_in_after_signing_out_stays_the_same_player()
    {
        var pid = Player.Pid;
        LoginController.Instance.OnLogout();
        Await(() => play.Texts.Contains("Google"));
        stage.Advance(1);
        SignInWith("Google");
        Await(() => InLobby);
        Assert.Equal((pid, true), (Player.Pid, IsLinked("google")));
        // Read from the store: the reward of 2500 for the link has reached the same player there,
        // too.
        Assert.Equal(7500, Service<PlayerStore>().Find(pid)!.Coins);

        // Another guest chooses between the two, and nobody is lost without a word.
        backend.Database.Change(() => backend.Database.Execute("UPDATE players SET avatar = -1"));
        // An avatar of -1 is the picture from the account, as ChangeProfile.OwnPicture says, so
        // the saved player's card will have one to fetch.
        StartAnew();
        var other = Player.Pid;
        LoginController.Instance.OnLogout();
        Await(() => play.Texts.Contains("Google"));
        stage.Advance(1);
        SignInWith("Google");
        Await(() => IsShown(POPUPS.LOGIN_ACCOUNT_CONFLICT_POPUP));
        var saved = Labels(LanguageManager.Instance.GetText("LOGIN_ACCOUNT_ON_CLOUD")).Last().Object.GetComponentInParent<AccountSnapshotCard>()!.Object;
        // The card is there before its picture, which is loaded on its own.
        Await(() => saved.GetComponentsInChildren<Engine.Picture>().Any(picture => picture.Image != null));
        stage.Advance(1);
        TapText(LanguageManager.Instance.GetText("LOGIN_ACCOUNT_ON_DEVICE"));
        Tap("confirmButton");
        stage.Advance(1);
        TapText(LanguageManager.Instance.GetText("CONFIRM_TOKEN"));
        Await(() => InLobby);
        Assert.Equal((other, true), (Player.Pid, IsLinked("google")));
    }

    /// <summary>The answers are spelled as by other servers.</summary>
    [Theory]
    [InlineData("""{ "link_status": "conflict" }""", "")]
    [InlineData("""{ "linkStatus": "conflict", "conflict": { "provider_name": "google", "target_pid": "p2" } }""", "Guest")]
    [InlineData("""{ "status": "conflict", "conflicts": [], "conflict_account": { "existing_pid": "p2", "userName": "Asha", "level": 7 } }""", "Asha")]
    [InlineData("""{ "status": "conflict", "conflict_accounts": [{ "existingPid": "p2", "snapshot": { "name": "", "username": "Asha" } }] }""", "Asha")]
    public void Whoever_stands_between_two_accounts_sees_what_the_server_knows_of_them_and_can_go_on(string answer, string other)
    {
        // Hands the answer over directly, without a server, so that the different spellings pass
        // through the same reading as real ones.
        LoginAccountController.Instance.OnLinkResponse(Engine.Records.Read<LoginAccountResponse>(answer), new() { provider = "google" });
        stage.Advance(1);
        // The first answer names nobody, so no name can be looked for; the others must show
        // theirs.
        Assert.True(other == "" || Labels(other).Any());
        TapText(LanguageManager.Instance.GetText("LOGIN_ACCOUNT_ON_DEVICE"));
        Tap("confirmButton");
        stage.Advance(1);
        // The way back shows that the second question has come up, even where the answer said
        // nothing about the other account.
        Assert.Contains(LanguageManager.Instance.GetText("LOGIN_ACCOUNT_GO_BACK"), play.Texts);
    }

    [Fact]
    public void What_an_answer_leaves_out_stays_as_it_was()
    {
        Link("Google");
        Await(() => IsLinked("google"));
        // Only the status is given. The lists that are missing must not be read as empty, which
        // would remove the link.
        LoginAccountController.Instance.OnLinkResponse(Engine.Records.Read<LoginAccountResponse>("""{ "status": "already_linked" }"""),
            new() { provider = "google" });
        // The link is still there, its reward isn't promised again, and the banner for friends
        // still has a provider.
        Assert.Equal((true, 0, true),
            (IsLinked("google"), LoginAccountController.Instance.GetProviderRewardAmount("google"), FriendsSyncController.Instance.BannerModel.Provider.Length > 0));
    }

    [Fact]
    public void Whoever_wants_to_be_deleted_and_signs_out_can_begin_anew()
    {
        var pid = Player.Pid;
        Link("Google");
        Await(() => IsLinked("google"));
        GoOnLinked();
        var isPlanned = UserController.DeleteUserAccount();
        Await(() => isPlanned.IsCompleted);
        Assert.True(isPlanned.Result.Success);
        LoginController.Instance.ReloadGame();
        Await(() => !InLobby);
        Await(() => InLobby && Player.DeleteAccountStarted);
        LoginController.Instance.OnLogout();
        PlayAsGuest();
        // After an ordinary sign-out this button leads back to the same player. With a planned
        // deletion it has to begin with a new one.
        Assert.NotEqual(pid, Player.Pid);
    }

    /// <param name="name">The guest's name, where there are several.</param>
    private void PlayAsGuest(string name = "")
    {
        // Starts from the sign-in screen and ends in the lobby, passing whatever questions come
        // between.
        var guest = LanguageManager.Instance.GetText("LOGIN_BUTTON_GUEST");
        Await(() => play.Texts.Contains(guest));
        stage.Advance(1);
        TapText(guest);
        // Where signing in would bring something, that is said before.
        bool IsAsked() => play.Texts.Contains(LanguageManager.Instance.GetText("LOGIN_NATIVE_TITLE"));
        // Three ways are open after the tap: straight into the lobby, the hint at what signing in
        // would bring, or the list of guests.
        Await(() => InLobby || IsAsked() || IsShown(POPUPS.GUESTS_POPUP));
        stage.Advance(1);
        if (IsAsked()) play.Tap(Labels(guest).First().Object);
        // A name has to be given where the list comes up, since nothing else here chooses from it
        // and the lobby would not be reached.
        if (name.Length > 0)
        {
            Await(() => IsShown(POPUPS.GUESTS_POPUP));
            stage.Advance(1);
            TapText(name);
        }
        Await(() => InLobby);
    }

    [Fact]
    public void Now_and_then_a_player_is_offered_the_social_network_and_what_it_brings()
    {
        var offer = new FbLoginLobbyAutoShow();
        Assert.False(offer.CanShow());
        // Changes the number of logins on the server; the game learns of it with the new start
        // below.
        backend.Database.Change(() => backend.Database.Execute("UPDATE players SET logins = 11"));
        BeginAnew();
        // After a game.
        Assert.False(offer.CanShow());
        // Marks a match as played, the last thing that the offer still waits for.
        Match.Last.Initialized = true;
        Assert.True(offer.CanShow());
        // Asked a second time it says no: the first yes has used the offer up, so CanShow isn't to
        // be called just to look.
        Assert.False(offer.CanShow());
        var cash = Player.Cash;
        stage.Advance(3);
        ActionShowPopup.Create(POPUPS.GET_CONNECTED_POPUP).RunAction();
        stage.Advance(1);
        Tap("FbConnect");
        // The link and its 15 cash have to arrive while the popup is still open.
        Await(() => IsLinked("facebook") && Player.Cash == cash + 15);
        Assert.True(IsShown(POPUPS.GET_CONNECTED_POPUP));
        GoOnLinked();
        // The session there outlives the game, and is this player's only.
        Assert.True(FacebookManager.Instance.IsLoggedIn);
        // The user there is "ada", from the account name "Ada" that Browse filled in.
        Assert.Equal((true, "ada"), (DuzuCache.FbSession.Length > 0, FacebookManager.Instance.CurrentUserId));
    }

    [Fact]
    public void A_server_without_the_social_network_offers_it_nowhere()
    {
        Assert.Contains("facebook", LoginAccountController.GetProviderOrder());
        // Only Google is left among the providers, so the order that the game asks for next must
        // lose "facebook".
        SetContent("signIn", """{ "google": { "name": "Google", "issuer": "", "clientId": "duzu", "clientSecret": "" } }""");
        // Asks the server again without a new start, which is why the change is awaited.
        LoginController.Setup();
        Await(() => !LoginAccountController.GetProviderOrder().Contains("facebook"));
    }

    /// <summary>Somebody else's game, in which friends from elsewhere are welcome.</summary>
    private string SyncedPlayer(string account)
    {
        var pid = Service<PlayerStore>().Create("IN", 0).Player.Pid;
        // Two things make this player findable: an identity at the network, and a state in which
        // finding friends is turned on. Both are written in one change.
        backend.Database.Change(() =>
        {
            backend.Database.Execute("INSERT INTO identities (provider, subject, pid) VALUES ('facebook', $subject, $pid)",
                ("$subject", account), ("$pid", pid));
            var state = Service<PlayerStates>().Read<Backend.Accounts.FriendSyncState>(pid);
            state.isOn = true;
            Service<PlayerStates>().Save(state);
        });
        return pid;
    }

    [Fact]
    public void Friends_of_a_linked_account_become_friends_in_the_game()
    {
        // Has to exist before the account is linked, so that the link finds somebody.
        var ben = SyncedPlayer("ben");
        var cash = Player.Cash;
        Tap("friends");
        stage.Advance(1);
        Tap("SyncButton");
        stage.Advance(1);
        // Who doesn't let the provider tell is linked, and told what lacks.
        tellsFriends_ = false;
        Tap("ActionButton");
        // The first try links the account but finds nobody, as the provider was not allowed to
        // tell. The button stays for a second one.
        Await(() => play.Texts.Any(text => text.Contains("allowed Facebook")));
        stage.Advance(1);
        Tap("ContinueButton");
        stage.Advance(3);
        tellsFriends_ = true;
        Tap("ActionButton");
        Await(() => FriendController.People.IsFriend(ben));
        // 25 cash over both tries together, so the try without friends can't have paid something
        // extra.
        Await(() => Player.Cash == cash + 25);
        // There they have a name, here they are still a guest.
        Await(() => FriendController.People.getFriendByPid(ben)?.Name == "Ben");
        stage.Advance(3);
        Assert.False(IsShown(POPUPS.FRIENDS_SYNC_POPUP));
        Assert.Null(play.Find("SyncButton"));

        // Who comes later is asked for by themselves, and nobody's name here is taken for theirs there.
        var cleo = SyncedPlayer("cleo");
        // Made friends directly on the server, and not by a new sign-in, so the game meets Cleo as
        // a friend whose name it still has to ask for.
        backend.Database.Change(() =>
        {
            Service<Backend.Friends.Friendships>().Introduce(Player.Pid, cleo);
            Service<Backend.Friends.Friendships>().Befriend(Player.Pid, cleo);
        });
        BeginAnew();
        Await(() => FriendController.People.getFriendByPid(cleo)?.Name == "Cleo");
        Assert.Equal("Ben", FriendController.People.getFriendByPid(ben)!.Name);
    }

    [Fact]
    public void Who_was_found_long_ago_is_asked_to_sign_in_once_more_so_that_new_friends_are_found()
    {
        Link("Facebook");
        Await(() => IsLinked("facebook"));
        // Created after the link, so the friends told at that time can't include Ben.
        var ben = SyncedPlayer("ben");
        backend.Database.Change(() =>
        {
            // 1 is a moment long past, which makes the provider's last word on this player's
            // friends an old one.
            backend.Database.Execute("UPDATE identities SET toldFriendsAt = 1 WHERE pid = $pid", ("$pid", Player.Pid));
            // Finding friends is on and already rewarded, so the age of that word is what remains
            // as a reason to ask.
            var state = Service<PlayerStates>().Read<Backend.Accounts.FriendSyncState>(Player.Pid);
            (state.isOn, state.isRewarded) = (true, true);
            Service<PlayerStates>().Save(state);
        });
        // The first two logins in which it could be said pass without a word.
        for (var login = 1; login <= 3; login++)
        {
            Assert.False(IsShown(POPUPS.FACEBOOK_RECONNECT_POPUP));
            LoginController.Instance.ReloadGame();
            Await(() => !InLobby);
            Await(() => InLobby && LoginController.Instance.IsLoggedIn);
            // False at logins 1 and 2 and true at 3. It is asked once in each login, after the
            // login is complete.
            Assert.Equal(login == 3, LoginAccountController.Instance.CanShowLinkedFacebookSyncPrompt());
        }
        stage.Advance(3);
        ActionShowPopup.Create(POPUPS.FACEBOOK_RECONNECT_POPUP).RunAction();
        stage.Advance(1);
        // Somebody else at the same browser is not taken for the player.
        account_ = "Eve";
        Tap("ReconnectButton");
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("LOGIN_ACCOUNT_FB_MISMATCH_BODY")));
        // The session of the wrong person has to be given up, or it would stand for this player
        // from then on.
        Await(() => !FacebookManager.Instance.IsLoggedIn);
        // The mismatch doesn't count as an answer: the player is still asked to reconnect until
        // the retry with the right account.
        Assert.True(LoginAccountController.Instance.ShouldShowLinkedFacebookReconnectUi());
        stage.Advance(1);
        account_ = "Ada";
        TapText(LanguageManager.Instance.GetText("BTN_RETRY"));
        Await(() => FriendController.People.IsFriend(ben));
        Assert.False(LoginAccountController.Instance.ShouldShowLinkedFacebookReconnectUi());
    }

    [Fact]
    public void The_face_from_a_linked_account_is_shown_where_the_player_wants_it()
    {
        // SELECT 1 gives one row, so NameOf is called once, inside a query on the back end's
        // database, and its result is the one element read.
        string PictureSeen() => backend.Database.Query("SELECT 1", _ => Service<PlayerPictures>().NameOf(Player.Pid))[0];
        void Edit()
        {
            ActionShowPopup.Create(POPUPS.EDIT_POPUP).RunAction();
            stage.Advance(1);
        }
        // Searches the scenes anew at each call and throws if there is nothing of that type, so it
        // is called once the popup is open.
        T First<T>() where T : class => stage.Scenes.All.SelectMany(scene => scene.Roots).SelectMany(root => root.GetComponentsInChildren<T>()).First();
        AvatarSelectCard Own() => First<AvatarSelectCard>();

        Edit();
        // The card for the account's picture comes first where there is one. Before the link
        // another avatar is in that place.
        Assert.NotEqual($"{ChangeProfile.OwnPicture}", Own().Id);
        Tap("CloseButton");
        Link("Google");
        Await(() => IsLinked("google"));
        GoOnLinked();
        Edit();
        Assert.Equal("-1", Own().Id);
        // Looked at, but not saved.
        play.Tap(Own().Object);
        // Closing without saving must not keep the choice, so the card is tapped again in a newly
        // opened popup before saving.
        PopupController.Instance.HidePopup(POPUPS.EDIT_POPUP);
        stage.Advance(1);
        Edit();
        play.Tap(Own().Object);
        Tap("SaveButton");
        // Saved means saved on the server; the store is asked, not the game.
        Await(() => Service<PlayerStore>().Find(Player.Pid)!.Avatar == ChangeProfile.OwnPicture);
        Assert.NotEqual("", PictureSeen());
        ActionShowPlayerProfile.Create(Player.Pid, Player.Name, Player.SnAvatarId).RunAction();
        play.Until(() =>
        {
            // No faster than life: a picture that takes long is given up.
            Thread.Sleep(15);
            return First<Portrait>().Object.GetComponentInChildren<Engine.Picture>()!.Image != null;
        });

        // At the next start the lobby is there before the server has said a word.
        bool IsSeenInLobby() => play.Find("profileComponent")?.GetComponentInChildren<Engine.Picture>()?.Image != null;
        DuzuCache.FirstGameLoadDone = true;
        // With its name kept, the picture has to be in the lobby while the login is still held
        // back. Without it the lobby alone is awaited, and the picture may come with the answer.
        foreach (var isKept in new[] { true, false })
        {
            // Earlier versions didn't keep its name.
            if (!isKept) DuzuCache.OwnPicture = "";
            var login = Delay("get_v2");
            LoginController.Instance.ReloadGame();
            play.Until(() =>
            {
                // Nor here: a silent server is told of after a while.
                Thread.Sleep(15);
                return SceneController.Instance.IsLobbyLoaded() && (!isKept || IsSeenInLobby());
            });
            login.Arrive();
            // In both rounds the picture is there in the end, so a name that was lost is learnt
            // again from the login.
            Await(() => InLobby && IsSeenInLobby());
        }
    }
}
