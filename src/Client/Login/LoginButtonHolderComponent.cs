/*
 * Offers the ways to sign in and turns a press into a login. OnCreated builds one button per
 * listed provider and then hides both the buttons and the loading bar, so nothing can be chosen
 * until Show. A guest press goes straight to LoginController.StartLogin; a provider press first
 * awaits an identity and hands it to LoginWith.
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

    protected override void OnCreated()
    {
        // The bound ProviderButton serves as the template: copies go under its own parent, in the
        // order that GetProviderOrder gives.
        foreach (var provider in LoginAccountController.GetProviderOrder()) Views.Copy(ProviderButton, ProviderButton.Object.Parent!).Show(provider);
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
    }

    public void HideLoginButtons() => Ways.SetActive(false);
    public void ShowLoading() => LoadingBar.TurnOnGO(true);
    public void HideLoading() => LoadingBar.TurnOnGO(false);
    public void UpdateLoadingPercentage(float percentageToAdd) => LoadingBar.UpdateLoadingPercentage(percentageToAdd);
    public void SetSpinnerText(string token) => SpinnerText.UpdateTokenAndRefresh(token);

    private static void OnGuestPressed()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("button", 1, "guest_login_screen");
        // The anonymous login asks the server, so without a network the offline mode is taken.
        LoginController.Instance.StartLogin(Network.Reachability == Reachability.NotReachable ? LoginModes.LOGIN_OFFLINE : LoginModes.LOGIN_ANONYMOUS);
    }
}

/// <summary>Signs in with an account at a provider.</summary>
public sealed class ProviderButton : Component
{
    [Bound] private ProviderBadge Badge = null!;

    /// <summary>
    /// Call it once per button: each call adds another click handler, and a second one would start
    /// two sign-ins per press.
    /// </summary>
    public void Show(string provider)
    {
        Badge.Show(provider);
        var button = GetComponent<Button>()!;
        button.Label!.UpdateTokenAndRefresh("SIGN_IN_WITH", new Dictionary<string, string> { ["PROVIDER"] = LoginAccountController.NameOf(provider) });
        button.Clicked += () => Log.Watch(SignIn(provider));
    }

    private static async Task SignIn(string provider)
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("button", 1, "login_screen", provider);
        // Without an identity no login starts and the buttons stay as they are.
        if (await LoginAccountOAuthController.Instance.SignIn(provider) is { } identity) LoginController.Instance.LoginWith(identity);
    }
}
