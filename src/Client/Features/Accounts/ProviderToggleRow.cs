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
        Provider.Text = LoginAccountController.GetProviderDisplayName(provider);
        button_ = GetComponent<Button>()!;
        button_.Clicked += OnTap;
        Refresh();
    }

    public void Refresh()
    {
        var (isLinked, amount) = (Accounts.IsProviderLinked(provider_), Accounts.GetProviderRewardAmount(provider_));
        Status.UpdateTokenAndRefresh(isLinked ? "LOGIN_ACCOUNT_ON" : "LOGIN_ACCOUNT_OFF");
        Check.SetActive(isLinked);
        Reward.SetActive(amount > 0);
        (Amount.Text, RewardPicture.Art) = (Utils.GetLocaleNumber(amount), Accounts.IsProviderRewardCash(provider_) ? "Art/cash" : "Art/coin");
    }

    private void OnTap()
    {
        SoundManager.Instance.PlayClickSound();
        var isLinked = Accounts.IsProviderLinked(provider_);
        TW.StatsController.CountV2("button", 1, "auth", provider_ + (isLinked ? "_off" : "_on"), "link_progress");
        if (isLinked) Accounts.RequestUnlink(provider_, button_);
        else Log.Watch(Link());
    }

    private async Task Link()
    {
        if (await Accounts.RequestLink(provider_, button_, Reward.Frame))
            LoginAccountController.ShowStatusPopup("all_set", "LOGIN_ACCOUNT_ACCOUNT_LINKED_BODY", ("OKAY_TOKEN", "awesome", null, PopupButtonColor.Green), null, LoginAccountController.Named(provider_), "LOGIN_ACCOUNT_ALL_SET_TITLE");
    }
}
