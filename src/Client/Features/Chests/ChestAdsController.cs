namespace Duzu;

/// <summary>Clips that shorten the time of a chest, or pay for what it offers.</summary>
public sealed class ChestAdsController : AbstractController<ChestAdsController>
{
    private const string Placement = AdsController.RewardedPlacements.CHEST_TIMER, Bonus = AdsController.RewardedPlacements.BONUS_ITEM;

    private static VictoryChestModule Chests => ChestController.Instance.getVictoryChestModule();

    public bool IsChestAdsAvailable() => AdsController.Instance.IsVideoAvailable(Placement);

    /// <param name="slotIndex">From "1" on.</param>
    /// <param name="rewarded">The chest opens earlier now.</param>
    public void TriggerChestAd(string slotIndex, Action rewarded)
    {
        TW.StatsController.CountV2("ads", 1, "chest_ad");
        AdsController.Instance.ShowRewardedVideo(Placement, new Dictionary<string, string> { ["slotIndex"] = slotIndex }, () =>
        {
            OnChestAdsReward(slotIndex);
            rewarded();
        });
    }

    public bool IsBonusItemAdsAvailable() => AdsController.Instance.IsVideoAvailable(Bonus);
    public void TriggerBonusItemAds(Action rewarded) => AdsController.Instance.ShowRewardedVideo(Bonus, rewarded);

    private static void OnChestAdsReward(string slotIndex)
    {
        if (UserController.GetCurrentUser() is not { } user) return;
        Chests.DecreaseTimeLeft(slotIndex);
        user.ChestAdsWatchedCount++;
        if (!Chests.HasNotCrossedChestAdsLimit()) TW.StatsController.CountV2("chest", 1, "chest_ad_limit");
        ChestController.Instance.Tell();
        UserController.Instance.FetchPlayerReceipt(false);
    }
}
