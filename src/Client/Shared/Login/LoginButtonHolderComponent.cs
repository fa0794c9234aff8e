/*
 * Offers the ways to sign in on the loading screen and swaps them for a loading bar while a login
 * runs. Show brings the choice up and works out anew which provider buttons belong there, from the
 * settings that LoginAccountController keeps in the cache. A press at Google or Apple first goes
 * through LoginAccountOAuthController and starts the game's login only when that succeeds. The
 * social network and guests go to LoginController, guests sometimes by way of a dialog or the
 * popup of guests.
 */
namespace Duzu;

/// <summary>The ways to sign in, and the bar while a login runs.</summary>
public sealed class LoginButtonHolderComponent : Component
{
    [Bound] private LoadingBar LoadingBar = null!;
    [Bound] private Label SpinnerText = null!;
    [Bound] private SceneObject Ways = null!;
    [Bound] private Button guestLoginButton = null!;
    [Bound] private ProviderButton fbLoginButton = null!, googleLoginButton = null!, appleLoginButton = null!;

    protected override void OnCreated()
    {
        HideLoginButtons();
        HideLoading();
        guestLoginButton.Clicked += OnGuestPressed;
        fbLoginButton.Clicked += OnFbPressed;
        // The spinner is tied to the task here, so it ends however the sign-in ends. The social
        // network's button has no task to wait for and is freed by Show.
        googleLoginButton.Clicked += () => Log.Watch(Utils.SpinUntil(googleLoginButton.Object, OnGooglePressed()));
        appleLoginButton.Clicked += () => Log.Watch(Utils.SpinUntil(appleLoginButton.Object, OnAppleLoginPressed()));
    }

    public void Show()
    {
        TW.StatsController.OpenV2("loginChoose", (int)ApplicationController.Instance.TimeSinceResume);
        Object.SetActive(true);
        HideLoading();
        Ways.SetActive(true);
        // Nothing else in this class takes away the spinner that OnFbPressed puts up, so without
        // this the button would still spin when the choice comes back.
        Utils.HideSpinner(fbLoginButton.Object);
        ApplyProviderButtonVisibility();
    }

    /// <summary>Shows the buttons anew, as the server may have allowed other ways to sign in since the game was started.</summary>
    private void ApplyProviderButtonVisibility()
    {
        fbLoginButton.Show(LoginAccountProviders.Facebook, ShouldShowFacebookLogin());
        googleLoginButton.Show(LoginAccountProviders.Google, ShouldShowGoogleLogin());
        appleLoginButton.Show(LoginAccountProviders.Apple, ShouldShowAppleLogin());
    }

    /// <summary>
    /// With the experiment on, the provider order decides, and it already leaves the social network
    /// out when the server has switched it off. With the experiment off, that switch alone decides.
    /// The order only tells whether a button is shown here, not where it stands.
    /// </summary>
    private static bool ShouldShowFacebookLogin() =>
        LoginAccountController.IsExperimentEnabled()
            ? LoginAccountController.GetProviderOrder().Contains(LoginAccountProviders.Facebook)
            : !LoginAccountController.IsFacebookLoginBypassed();
    private static bool ShouldShowGoogleLogin() =>
        LoginAccountController.IsExperimentEnabled() && LoginAccountController.GetProviderOrder().Contains(LoginAccountProviders.Google);
    private static bool ShouldShowAppleLogin() =>
        LoginAccountController.IsExperimentEnabled() && LoginAccountController.GetProviderOrder().Contains(LoginAccountProviders.Apple);

    /// <summary>
    /// Read from the bar itself, so there is no second flag to keep in step.
    /// </summary>
    public bool IsLoading => LoadingBar.Object.ActiveSelf;
    public void HideLoginButtons() => Ways.SetActive(false);
    public void ShowLoading() => LoadingBar.TurnOnGO(true);
    public void HideLoading() => LoadingBar.TurnOnGO(false);
    public void UpdateLoadingPercentage(float percentageToAdd) => LoadingBar.UpdateLoadingPercentage(percentageToAdd);
    public void SetSpinnerText(string token) => SpinnerText.UpdateTokenAndRefresh(token);

    /// <summary>Goes on as a guest. Whoever would get something at the social network hears of it first.</summary>
    private static void OnGuestPressed()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "guest_login_screen");
        // The dialog needs a connection, a button that is offered and a reward to name. If one of
        // them is missing, the guest login begins at once.
        if (Network.Reachability == Reachability.NotReachable || !ShouldShowFacebookLogin()
            || LoginRewardIncentiveView.RewardOf(LoginAccountProviders.Facebook) is not { } reward)
        {
            BeginAsGuest();
            return;
        }
        var (texts, args) = (LanguageManager.Instance, LoginAccountController.Named(LoginAccountProviders.Facebook));
        // Named builds a new dictionary for each call, so adding to it changes nobody else's
        // texts.
        args["NUM"] = Utils.GetLocaleNumber(reward.Amount);
        NativeDialogController.Instance.Show(texts.GetText("LOGIN_NATIVE_TITLE"),
            texts.GetText(reward.IsCash ? "LOGIN_NATIVE_DESC_CASH" : "LOGIN_NATIVE_DESC", args),
            texts.GetText("LOGIN_BUTTON_FB"), texts.GetText("LOGIN_BUTTON_GUEST"), NativeClickFacebook, NativeClickGuest);
    }

    private static void NativeClickFacebook()
    {
        TW.StatsController.CountV2("button", 1, "login_screen_native_popup", "fb");
        LoginController.Instance.StartLogin(LoginModes.LOGIN_FACEBOOK);
    }

    private static void NativeClickGuest()
    {
        TW.StatsController.CountV2("button", 1, "login_screen_native_popup", "guest");
        BeginAsGuest();
    }

    private static void BeginAsGuest()
    {
        var guests = LoginController.FindGuests();
        // One guest who isn't leaving, or none at all, goes straight to the login; two guests, or
        // a single one who is leaving, bring up the popup instead.
        if (guests.Count > 1 || guests.Values.Any(GuestsPopup.IsLeaving)) GuestsPopup.Show(guests);
        else LoginController.Instance.StartLogin(Network.Reachability == Reachability.NotReachable ? LoginModes.LOGIN_OFFLINE : LoginModes.LOGIN_ANONYMOUS);
    }

    /// <summary>Signs in at the social network; the button waits until the choice is offered again.</summary>
    private void OnFbPressed()
    {
        Utils.ShowSpinner(fbLoginButton.Object);
        TW.StatsController.CountV2("button", 1, "fbconnect_login_screen");
        SoundManager.Instance.PlayClickSound();
        LoginController.Instance.OnExternalFbLogin();
    }

    private static async Task OnGooglePressed()
    {
        TW.StatsController.CountV2("button", 1, "google_login_screen");
        SoundManager.Instance.PlayClickSound();
        // Null means success; any other answer is the reason for failing. Pressing another
        // provider meanwhile cancels this attempt, which then returns a reason and starts no
        // login.
        if (await LoginAccountOAuthController.Instance.StartProviderLogin(LoginAccountProviders.Google) == null)
            LoginController.Instance.OnGoogleLoginSuccess();
    }

    private static async Task OnAppleLoginPressed()
    {
        TW.StatsController.CountV2("button", 1, "apple_login");
        SoundManager.Instance.PlayClickSound();
        if (await LoginAccountOAuthController.Instance.StartProviderLogin(LoginAccountProviders.Apple) == null)
            LoginController.Instance.OnAppleLoginSuccessFromOAuth();
    }
}

/// <summary>Signs in with an account at a provider, and says what the first time brings.</summary>
public sealed class ProviderButton : Component
{
    [Bound] private ProviderBadge Badge = null!;
    [Bound] private LoginRewardIncentiveView Reward = null!;
    [Bound] private Label Provider = null!;

    /// <summary>
    /// Handlers go straight to the button on the same object, so this component keeps no list of
    /// its own.
    /// </summary>
    public event Action Clicked { add => GetComponent<Button>()!.Clicked += value; remove => GetComponent<Button>()!.Clicked -= value; }

    public void Show(string provider, bool isOffered)
    {
        Object.SetActive(isOffered);
        if (!isOffered) return;
        Badge.Show(provider);
        Reward.Show(provider);
        // Named holds a single entry, the provider's name with its first letter in upper case. A
        // second entry there would make First unreliable.
        Provider.Text = LoginAccountController.Named(provider).Values.First();
    }
}
