namespace Duzu;

/// <summary>How the player's account at a provider stands.</summary>
/// <param name="providerId">The provider.</param>
/// <param name="isLinked">Whether the player is found again by it.</param>
/// <param name="rewardAmount">The reward that linking it still brings; 0 for nothing.</param>
/// <param name="isCashReward">Whether the reward is in cash, not in coins.</param>
/// <param name="isRewarded">Whether the player has had the reward.</param>
public sealed record ProviderToggleRowInitData(string providerId, bool isLinked, long rewardAmount, bool isCashReward, bool isRewarded);

/// <summary>The row of one provider. A tap asks to link or unlink the account; the row changes only when that has worked.</summary>
public sealed class ProviderToggleRow : Component
{
    [Bound] private ProviderBadge icon = null!;
    [Bound] private Label label = null!, saveProgressText = null!, statusText = null!, amountText = null!;
    [Bound] private SceneObject collectRewardLayer = null!, rewardCollectedText = null!;
    [Bound] private Picture currencyIcon = null!;
    [Bound] private Toggle toggleButton = null!;

    /// <summary>Where the picture of the reward is.</summary>
    public Frame RewardFrame => collectRewardLayer.Frame;

    /// <param name="initData">What it shows.</param>
    /// <param name="onAction">Hears whether the provider is to be linked or unlinked.</param>
    public void Init(ProviderToggleRowInitData initData, Action<bool> onAction)
    {
        icon.Show(initData.providerId);
        label.Text = LoginAccountController.GetProviderDisplayName(initData.providerId);
        saveProgressText.UpdateTokenAndRefresh(initData.providerId == LoginAccountProviders.Facebook ? "SAVE_PLAY_FRIENDS" : "BACKUP_SIGNIN");
        statusText.UpdateTokenAndRefresh(initData.isLinked ? "LOGIN_ACCOUNT_ON" : "LOGIN_ACCOUNT_OFF");
        toggleButton.SetSilently(initData.isLinked);
        collectRewardLayer.SetActive(initData.rewardAmount > 0);
        rewardCollectedText.SetActive(initData.isRewarded);
        (amountText.Text, currencyIcon.Art) = (Utils.GetLocaleNumber(initData.rewardAmount), initData.isCashReward ? "Art/cash" : "Art/coin");
        GetComponent<Button>()!.SetClickListener(() =>
        {
            SoundManager.Instance.PlayClickSound();
            if (!Utils.CheckAndShowOfflinePopup()) onAction(!initData.isLinked);
        });
    }
}
