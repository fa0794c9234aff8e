/*
 * Shows the provider buttons and the guest button, and the loading bar that is switched apart from
 * them. A press ends in LoginController by one of two roads: ProviderButton.SignIn waits for an
 * identity from the browser and hands it on, while BeginAsGuest starts a login at once. Between a
 * guest press and that login a popup may stand, which offers a provider with a reward and leads
 * into either road.
 */
namespace Duzu;

/// <summary>The ways to sign in, and the bar while a login runs.</summary>
public sealed class LoginButtonHolderComponent : Component
{
    [Bound] private LoadingBar LoadingBar = null!;
    [Bound] private Label SpinnerText = null!;
    [Bound] private SceneObject Ways = null!;
    [Bound] private Button guestLoginButton = null!;
    [Bound] private ProviderButton ProviderButton = null!;
    /// <summary>
    /// Holds the copies from the latest Show, without the bound ProviderButton they are made from;
    /// so they can be destroyed and that one copied again.
    /// </summary>
    private ProviderButton[] providers_ = [];

    protected override void OnCreated()
    {
        HideLoginButtons();
        HideLoading();
        guestLoginButton.Clicked += OnGuestPressed;
    }

    public void Show()
    {
        TW.StatsController.OpenV2("loginChoose", (int)ApplicationController.Instance.TimeSinceResume);
        Object.SetActive(true);
        HideLoading();
        Ways.SetActive(true);
        ApplyProviderButtonVisibility();
    }

    /// <summary>The server may have said something else since the game was started.</summary>
    private void ApplyProviderButtonVisibility()
    {
        // Show can run again, and without this the new row would stand beside the old one.
        foreach (var button in providers_) button.Object.Destroy();
        providers_ = [.. LoginAccountController.GetProviderOrder().Select(provider =>
        {
            var button = Views.Copy(ProviderButton, ProviderButton.Object.Parent!);
            button.Show(provider);
            return button;
        })];
    }

    public void HideLoginButtons() => Ways.SetActive(false);
    public void ShowLoading() => LoadingBar.TurnOnGO(true);
    public void HideLoading() => LoadingBar.TurnOnGO(false);
    public void UpdateLoadingPercentage(float percentageToAdd) => LoadingBar.UpdateLoadingPercentage(percentageToAdd);
    public void SetSpinnerText(string token) => SpinnerText.UpdateTokenAndRefresh(token);

    /// <summary>Whoever would get something for an account elsewhere hears of it first.</summary>
    private static void OnGuestPressed()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("button", 1, "guest_login_screen");
        // The first provider in order with a reward wins: given google, apple, facebook and
        // rewards for the last two, the popup names apple. Offline, or with no reward at all, the
        // guest login starts without a popup.
        if (Network.Reachability == Reachability.NotReachable || LoginAccountController.GetProviderOrder().FirstOrDefault(provider => LoginRewardIncentiveView.RewardOf(provider) != null) is not { } provider)
        {
            BeginAsGuest();
            return;
        }
        var (isCash, amount) = LoginRewardIncentiveView.RewardOf(provider)!.Value;
        ActionShowGenericPopup.Create("LOGIN_NATIVE_TITLE", isCash ? "LOGIN_NATIVE_DESC_CASH" : "LOGIN_NATIVE_DESC", () => NativeClickProvider(provider), NativeClickGuest,
            "LOGIN_BUTTON_FB", "LOGIN_BUTTON_GUEST", twoButtons: true, bodyArgs: new() { ["NUM"] = Utils.GetLocaleNumber(amount), ["PROVIDER"] = LoginAccountController.GetProviderDisplayName(provider) }).RunAction();
    }

    private static void NativeClickProvider(string provider)
    {
        TW.StatsController.CountV2("button", 1, "login_screen_native_popup", provider == LoginAccountProviders.Facebook ? "fb" : provider);
        Log.Watch(ProviderButton.SignIn(provider));
    }

    private static void NativeClickGuest()
    {
        TW.StatsController.CountV2("button", 1, "login_screen_native_popup", "guest");
        BeginAsGuest();
    }

    /// <summary>
    /// Reachability is read again here, since the connection may have gone while the popup stood
    /// open.
    /// </summary>
    private static void BeginAsGuest() => LoginController.Instance.StartLogin(Network.Reachability == Reachability.NotReachable ? LoginModes.LOGIN_OFFLINE : LoginModes.LOGIN_ANONYMOUS);
}

/// <summary>Signs in with an account at a provider.</summary>
public sealed class ProviderButton : Component
{
    [Bound] private ProviderBadge Badge = null!;
    [Bound] private LoginRewardIncentiveView Reward = null!;

    /// <summary>
    /// Call it once for each copy: Clicked gains a handler every time, so a second call would make
    /// one press sign in twice.
    /// </summary>
    public void Show(string provider)
    {
        Badge.Show(provider);
        Reward.Show(provider);
        var button = GetComponent<Button>()!;
        button.Label!.UpdateTokenAndRefresh("SIGN_IN_WITH", new Dictionary<string, string> { ["PROVIDER"] = LoginAccountController.GetProviderDisplayName(provider) });
        button.Clicked += () => Log.Watch(SignIn(provider));
    }

    /// <summary>
    /// Static, so that the guest popup can take the same road without a button.
    /// </summary>
    internal static async Task SignIn(string provider)
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("button", 1, provider switch { LoginAccountProviders.Facebook => "fbconnect_login_screen", LoginAccountProviders.Apple => "apple_login", _ => provider + "_login_screen" });
        // Null means that the player left, was offline or met a failure; the OAuth controller has
        // dealt with that, and the screen stays as it is.
        if (await LoginAccountOAuthController.Instance.StartProviderLogin(provider) is { } identity) LoginController.Instance.StartProviderLogin(identity);
    }
}
