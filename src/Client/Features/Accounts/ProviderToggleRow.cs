namespace Duzu;

/// <summary>One provider: a tap links the player's account there, or asks whether to unlink it.</summary>
public sealed class ProviderToggleRow : Component
{
    [Bound] private ProviderBadge Badge = null!;
    [Bound] private Label Provider = null!, Status = null!, Amount = null!;
    [Bound] private SceneObject Reward = null!, Check = null!;
    [Bound] private Picture RewardPicture = null!;
    private Button button_ = null!;
    private string provider_ = "";

    private static LoginAccountController Accounts => LoginAccountController.Instance;

    public void Init(string provider)
    {
        Badge.Show(provider_ = provider);
        Provider.Text = LoginAccountController.NameOf(provider);
        button_ = GetComponent<Button>()!;
        button_.Clicked += OnTap;
        Refresh();
    }

    public void Refresh()
    {
        var (isLinked, reward) = (Accounts.IsProviderLinked(provider_), Accounts.RewardOf(provider_));
        Status.UpdateTokenAndRefresh(isLinked ? "LOGIN_ACCOUNT_ON" : "LOGIN_ACCOUNT_OFF");
        Check.SetActive(isLinked);
        Reward.SetActive(reward != null);
        if (reward == null) return;
        var seen = RewardRendererHelper.GetRenderValues(reward);
        (Amount.Text, RewardPicture.Art) = (seen.Text, seen.Art);
    }

    private void OnTap()
    {
        SoundManager.Instance.PlayClickSound();
        var isLinked = Accounts.IsProviderLinked(provider_);
        TW.StatsController.CountV2("button", 1, "auth", provider_ + (isLinked ? "_off" : "_on"), "link_progress");
        if (isLinked && Accounts.IsOnlyLink(provider_))
            ActionShowGenericPopup.Create("ATTENTION_TEXT", "LOGIN_ACCOUNT_LAST_UNLINK_WARNING_BODY", LoginController.Instance.OnLogout, () => Log.Watch(Unlink()), "LOGOUT", "LOGIN_ACCOUNT_UNLINK_BUTTON", twoButtons: true, showClose: true,
                primaryButtonColor: PopupButtonColor.Yellow, secondaryButtonColor: PopupButtonColor.Red).RunAction();
        else if (isLinked)
            ActionShowGenericPopup.Create("ATTENTION_TEXT", "LOGIN_ACCOUNT_UNLINK_WARNING_BODY", null, () => Log.Watch(Unlink()), "CANCEL_TOKEN", "LOGIN_ACCOUNT_UNLINK_BUTTON", twoButtons: true, bodyArgs: LoginAccountController.Named(provider_),
                secondaryButtonColor: PopupButtonColor.Red).RunAction();
        else Log.Watch(AccountLink.Link(provider_, button_, Reward.Frame));
    }

    private async Task Unlink()
    {
        if (await Claim.Take<LoginAccountResponse>(button_, "/user/loginAccount/unlink", new UnlinkAccount { provider = provider_ }, closes: false) is { } links) Accounts.Take(links);
    }
}
