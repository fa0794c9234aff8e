namespace Duzu;

/// <summary>Shows clips that shorten the time of a chest, or pay for the bonus item that it offers.</summary>
public sealed class ChestAdsController : AbstractController<ChestAdsController>
{
    private const string Timer = AdsController.RewardedPlacements.CHEST_TIMER, Bonus = AdsController.RewardedPlacements.BONUS_ITEM;

    private Action<bool>? bonusItemAdsAvailableAction_;
    private bool bonusItemAdsRewarded_;

    private static VictoryChestModule Chests => ChestController.Instance.getVictoryChestModule();

    // The time of a chest

    public bool IsChestAdsAvailable() => AdsController.Instance.IsVideoAvailable(Timer);

    /// <param name="slotIndex">The number of the chest's slot, from "1" on.</param>
    public void TriggerChestAd(string slotIndex)
    {
        TW.StatsController.CountV2("ads", 1, "chest_ad");
        AdsController.Instance.ShowRewardedVideo(Timer, new Dictionary<string, string> { ["slotIndex"] = slotIndex }, () => OnChestAdsReward(slotIndex));
    }

    private static void OnChestAdsReward(string slotIndex)
    {
        if (UserController.GetCurrentUser() is not { } user) return;
        Chests.DecreaseTimeLeft(slotIndex);
        user.ChestAdsWatchedCount++;
        if (!Chests.HasNotCrossedChestAdsLimit()) TW.StatsController.CountV2("chest", 1, "chest_ad_limit");
        ActionChestAdsUpdate.Create(slotIndex).RunAction();
        ChestController.Instance.Tell();
        UserController.Instance.FetchPlayerReceipt(false);
    }

    // The bonus item of a chest

    public bool IsBonusItemAdsAvailable() => AdsController.Instance.IsVideoAvailable(Bonus);

    /// <summary>Tells the callback every second whether there is a clip for the bonus item.</summary>
    public void SubscribeBonusAdsAvailabilityAction(Action<bool> callback)
    {
        bonusItemAdsAvailableAction_ += callback;
        Schedule(CheckBonusItemAdsAvailability, 0, 1);
    }

    public void ClearBonusAdsAvailabilityAction(Action<bool> callback)
    {
        bonusItemAdsAvailableAction_ -= callback;
        if (bonusItemAdsAvailableAction_ == null) Cancel(nameof(CheckBonusItemAdsAvailability));
    }

    private void CheckBonusItemAdsAvailability() => bonusItemAdsAvailableAction_?.Invoke(IsBonusItemAdsAvailable());

    public void TriggerBonusItemAds(MysteryItemData offer)
    {
        CheckBonusItemAdsAvailability();
        bonusItemAdsRewarded_ = false;
        if (IsBonusItemAdsAvailable()) AdsController.Instance.ShowRewardedVideo(Bonus, () => OnBonusItemAdsReward(offer), OnBonusItemAdsClosed);
        else LetGoOn();
    }

    private void OnBonusItemAdsReward(MysteryItemData offer)
    {
        bonusItemAdsRewarded_ = true;
        Log.Watch(GrantBonusItem(offer));
    }

    private static async Task GrantBonusItem(MysteryItemData offer)
    {
        var answer = await AdsController.Instance.SendClientAdsCallback();
        if (!answer.Success)
        {
            Claim.Explain(answer);
            LetGoOn();
            return;
        }
        // Some servers only say that the clip counts.
        if (answer.Granted == null) DuzuRewardController.ApplyAllRewards(DuzuRewards.FromJson(new BonusGrant().Read(Records.ToNode(offer)).Single()));
        ChestController.Opening?.OnBonusItemRewarded();
    }

    /// <summary>Lets the player choose again after closing a clip before its end, which brings nothing.</summary>
    private void OnBonusItemAdsClosed()
    {
        if (!bonusItemAdsRewarded_) LetGoOn();
    }

    private static void LetGoOn()
    {
        ChestController.Opening?.ResetWatchAdsSpinner();
        ActionUpdateTapChestRewardPopup.Create(false, 0).RunAction();
    }
}

/// <summary>Tells the popup of a chest that a clip has shortened its time.</summary>
public sealed class ActionChestAdsUpdate : AbstractAction
{
    private string slotIndex = "";

    public static ActionChestAdsUpdate Create(string slotIndex) => new() { slotIndex = slotIndex };

    public override bool IsQueueable() => false;
    public override void Start() => PopupController.Instance.GetPopup(POPUPS.CHEST_POPUP, true)?.GetComponent<ChestPopup>()?.OnAdsWatched(slotIndex);
    public override void ForceStop() { }
}
