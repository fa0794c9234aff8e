namespace Duzu;

/// <summary>The ways to sign in, and the bar while a login runs. A way that isn't there yet has no button.</summary>
public sealed class LoginButtonHolderComponent : Component
{
    private const float GuestSpinnerSeconds = 6;

    [Bound] private LoadingBar LoadingBar = null!;
    [Bound] private Label SpinnerText = null!;
    [Bound] private Button guestLoginButton = null!;
    [Bound(Optional = true)] private Button? fbLoginButton = null, googleLoginButton = null, appleLoginButton = null;

    private IEnumerable<Button> Buttons => new[] { guestLoginButton, fbLoginButton, googleLoginButton, appleLoginButton }.OfType<Button>();

    protected override void OnCreated()
    {
        HideLoginButtons();
        HideLoading();
        guestLoginButton.Clicked += OnGuestPressed;
        if (fbLoginButton != null) fbLoginButton.Clicked += OnFbPressed;
    }

    public void Show()
    {
        TW.StatsController.OpenV2("loginChoose", (int)ApplicationController.Instance.TimeSinceResume);
        Object.SetActive(true);
        HideLoading();
        ApplyProviderButtonVisibility();
    }

    public void ApplyProviderButtonVisibility()
    {
        guestLoginButton.Object.SetActive(true);
        fbLoginButton?.Object.SetActive(ShouldShowFacebookLogin());
        googleLoginButton?.Object.SetActive(Lists("google"));
        appleLoginButton?.Object.SetActive(Lists("apple"));
    }

    /// <summary>Shown unless the server lists other providers only.</summary>
    private static bool ShouldShowFacebookLogin() =>
        LoginController.SocialNetwork != null && (LoginController.LinkedAccounts?.ProviderOrder is not { Count: > 0 } || Lists("facebook"));

    private static bool Lists(string provider) => LoginController.LinkedAccounts?.ProviderOrder?.Contains(provider) == true;

    public void HideLoginButtons()
    {
        foreach (var button in Buttons) button.Object.SetActive(false);
    }

    public void ShowLoading() => LoadingBar.TurnOnGO(true);
    public void HideLoading() => LoadingBar.TurnOnGO(false);
    public void UpdateLoadingPercentage(float percentageToAdd) => LoadingBar.UpdateLoadingPercentage(percentageToAdd);
    public void SetSpinnerText(string token) => SpinnerText.UpdateTokenAndRefresh(token);

    /// <summary>Guests are first asked whether they would rather keep their progress, where that can be offered.</summary>
    private void OnGuestPressed()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("button", 1, "guest_login_screen");
        if (LoginController.SocialNetwork is not { } network)
        {
            LoginController.Instance.StartLogin(Network.Reachability == Reachability.NotReachable ? LoginModes.LOGIN_OFFLINE : LoginModes.LOGIN_ANONYMOUS);
            return;
        }
        Utils.ShowSpinner(guestLoginButton.Object, GuestSpinnerSeconds, 1);
        var (isCash, amount) = network.ConnectReward;
        var texts = LanguageManager.Instance;
        NativeDialogController.Instance.Show(texts.GetText("LOGIN_NATIVE_TITLE"),
            texts.GetText(isCash ? "LOGIN_NATIVE_DESC_CASH" : "LOGIN_NATIVE_DESC", new Dictionary<string, string> { ["NUM"] = $"{amount}" }),
            texts.GetText("LOGIN_BUTTON_FB"), texts.GetText("LOGIN_BUTTON_GUEST"),
            () => Answer("fb", LoginModes.LOGIN_FACEBOOK), () => Answer("guest", LoginModes.LOGIN_ANONYMOUS));
    }

    private static void Answer(string choice, LoginModes mode)
    {
        TW.StatsController.CountV2("button", 1, "login_screen_native_popup", choice);
        LoginController.Instance.StartLogin(mode);
    }

    private static void OnFbPressed()
    {
        TW.StatsController.CountV2("button", 1, "fbconnect_login_screen");
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        LoginController.Instance.OnExternalFbLogin();
    }
}
