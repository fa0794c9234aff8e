/*
 * Shows whether one provider is linked and what linking it pays, and turns a tap into a request to
 * link or unlink. Init ties the row to its provider and must come before Refresh, which reads
 * everything from LoginAccountController. OnTap asks that controller for the current link instead
 * of trusting the toggle, then passes on to RequestUnlink or Link.
 */
namespace Duzu;

/// <summary>One provider: a tap links the player's account there, or asks whether to unlink it.</summary>
public sealed class ProviderToggleRow : Component
{
    [Bound] private ProviderBadge icon = null!;
    [Bound] private Label label = null!, saveProgressText = null!, statusText = null!, amountText = null!;
    [Bound] private SceneObject collectRewardLayer = null!, rewardCollectedText = null!;
    [Bound] private Picture currencyIcon = null!;
    [Bound] private Toggle toggleButton = null!;
    private Button button_ = null!;
    private string providerId = "";

    private static LoginAccountController Accounts => LoginAccountController.Instance;

    public void Init(string provider)
    {
        icon.Show(providerId = provider);
        label.Text = LoginAccountController.GetProviderDisplayName(provider);
        saveProgressText.UpdateTokenAndRefresh(provider == LoginAccountProviders.Facebook ? "SAVE_PLAY_FRIENDS" : "BACKUP_SIGNIN");
        button_ = GetComponent<Button>()!;
        // Init is meant for one call per row: a second would add the handler again, and each tap
        // would act twice.
        button_.Clicked += OnTap;
        Refresh();
    }

    public void Refresh()
    {
        var (isOn, amount) = (Accounts.IsProviderLinked(providerId), Accounts.GetProviderRewardAmount(providerId));
        statusText.UpdateTokenAndRefresh(isOn ? "LOGIN_ACCOUNT_ON" : "LOGIN_ACCOUNT_OFF");
        toggleButton.SetSilently(isOn);
        collectRewardLayer.SetActive(amount > 0);
        rewardCollectedText.SetActive(Accounts.IsProviderRewarded(providerId));
        (amountText.Text, currencyIcon.Art) = (Utils.GetLocaleNumber(amount), Accounts.IsProviderRewardCash(providerId) ? "Art/cash" : "Art/coin");
    }

    private void OnTap()
    {
        SoundManager.Instance.PlayClickSound();
        if (Utils.CheckAndShowOfflinePopup()) return;
        var isOn = Accounts.IsProviderLinked(providerId);
        // The suffix names what the tap asks for, not what is: a linked "google" counts as
        // "google_off".
        LinkProgressPopup.Count("button", providerId + (isOn ? "_off" : "_on"));
        if (isOn) Accounts.RequestUnlink(providerId, button_);
        else Log.Watch(Link());
    }

    private async Task Link()
    {
        // RequestLink also returns false when two accounts conflict. It opens the popup for that
        // choice itself, so no success is announced here.
        if (await Accounts.RequestLink(providerId, button_, collectRewardLayer.Frame)) LoginAccountController.ShowSuccessPopup("LOGIN_ACCOUNT_ACCOUNT_LINKED_BODY", LoginAccountController.Named(providerId));
    }
}
