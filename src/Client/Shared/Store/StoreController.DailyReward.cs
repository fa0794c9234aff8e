namespace Duzu;

// What the store gives away, again and again.
public sealed partial class StoreController
{
    public StoreRewardMeta storeRewardMeta { get; private set; } = new();

    private StoreRewardMeta.CurrencyType[] Gifts => [storeRewardMeta.Coin, storeRewardMeta.Cash];
    /// <param name="assetType">"coins" or "cash".</param>
    internal StoreRewardMeta.CurrencyType GiftOf(string assetType) => assetType == ItemTypes.Cash ? storeRewardMeta.Cash : storeRewardMeta.Coin;

    /// <summary>Whether a gift can be collected, for a clip or for nothing.</summary>
    public bool canClaimDailyStoreReward => Gifts.Any(IsReady);
    private static bool IsReady(StoreRewardMeta.CurrencyType gift) => gift is { ClaimStatus: true, Qty: > 0 };

    /// <summary>How many gifts wait that cost no clip. At a table the store has none.</summary>
    internal int PresentCount => PresentsIn(StoreSectionType.Coins) + PresentsIn(StoreSectionType.Cash);
    internal int PresentsIn(StoreSectionType tab) =>
        storeRewardMeta.RewardType != StoreRewardType.AD && !SceneController.Instance.IsInGame()
            && (tab == StoreSectionType.Coins && IsReady(storeRewardMeta.Coin) || tab == StoreSectionType.Cash && IsReady(storeRewardMeta.Cash)) ? 1 : 0;
    /// <summary>Whether the lobby tells of gifts: only until the player has been in the store, where they are seen.</summary>
    internal bool DailyStoreRewardLobbyToolTip => canClaimDailyStoreReward && StoreVisitCountInSession == 0;

    public void OnStoreRewardConfigReceived(StoreRewardMeta meta)
    {
        storeRewardMeta = meta;
        UpdateStoreRewardClaimEndTime();
        EndOffers();
    }

    private void UpdateStoreRewardClaimEndTime()
    {
        foreach (var gift in Gifts) gift.NextClaimStartTime = Utils.MillisecondsNow() + gift.CooldownTime;
    }

    /// <param name="assetType">"coins" or "cash".</param>
    /// <param name="button">The button that was pressed; it waits for the answer.</param>
    /// <param name="from">Where it flies from.</param>
    internal async Task ClaimDailyStoreReward(string assetType, Button button, Frame from)
    {
        // Read now, as the answer tells of the next gift already.
        var cashAmountToGrant = CashIn(assetType);
        if (await Claim.Take<StoreRewardClaimResponse>(button, "/user/claimDailyStoreRewards", new ClaimStoreReward { assetType = assetType }, from,
            closes: false) is not { } answer)
            return;
        OnClaimedDailyStoreReward(answer, assetType);
        if (answer.cashTreasureTrailObj is { } way) CashTreasureTrailController.Instance.ProcessFinishResponse(way);
        else await TriggerCashTreasureTrailApi(cashAmountToGrant);
    }

    private void OnClaimedDailyStoreReward(StoreRewardClaimResponse answer, string assetType)
    {
        CountReward(assetType, "free");
        // Only this gift is taken from the answer: not every server repeats the other one.
        var isCash = assetType == ItemTypes.Cash;
        var next = isCash ? storeRewardMeta.Cash = answer.storeMeta.Cash : storeRewardMeta.Coin = answer.storeMeta.Coin;
        next.NextClaimStartTime = Utils.MillisecondsNow() + next.CooldownTime;
        EndOffers();
    }

    /// <summary>Counts a gift as seen and as collected, as both happen at once.</summary>
    private static void CountReward(string assetType, string how)
    {
        TW.StatsController.CountV2("popup", 1, "collect_popup_reward", "show", "daily_store_reward", assetType);
        TW.StatsController.CountV2("button", 1, "collect_popup_primary_button", "daily_store_reward", assetType, how);
    }

    private static string PlacementOf(string assetType) =>
        assetType == ItemTypes.Cash ? AdsController.RewardedPlacements.DAILY_STORE_REWARD_CASH : AdsController.RewardedPlacements.DAILY_STORE_REWARD_COIN;
    internal static bool HasClip(string assetType) => AdsController.Instance.IsVideoAvailable(PlacementOf(assetType));

    internal void ShowDailyRewardAd(string assetType, Button button, Frame from) =>
        AdsController.Instance.ShowRewardedVideo(PlacementOf(assetType),
            () => Log.Watch(TakeForClip(assetType, button, from)), customParams: new() { ["dailyStoreRewardType"] = assetType });

    private async Task TakeForClip(string assetType, Button button, Frame from)
    {
        if (await AdsController.Instance.Collect(button, from, closes: false) == null) return;
        OnAdRewardSuccessFakingClient(assetType);
        await TriggerCashTreasureTrailApi(CashIn(assetType));
    }

    /// <summary>Sets the time of the next gift after one for a clip, as the server doesn't send it.</summary>
    private void OnAdRewardSuccessFakingClient(string assetType)
    {
        CountReward(assetType, "ad");
        var gift = GiftOf(assetType);
        (gift.ClaimStatus, gift.NextClaimStartTime) = (false, GetNextClaimStartTime());
        EndOffers();
    }

    private long GetNextClaimStartTime()
    {
        var now = Utils.MillisecondsNow();
        return storeRewardMeta.IntervalInMin switch
        {
            0 => storeRewardMeta.Coin.NextClaimStartTime,
            60 => (now / TIME_IN_MILLISECONDS.HOUR + 1) * TIME_IN_MILLISECONDS.HOUR,
            var minutes => now + minutes * TIME_IN_MILLISECONDS.MINUTE,
        };
    }

    /// <summary>Lets free cash lead along the treasure trail, too.</summary>
    private static Task TriggerCashTreasureTrailApi(long cashAmountToGrant) =>
        cashAmountToGrant > 0 ? CashTreasureTrailController.Instance.CashPurchased(cashAmountToGrant) : Task.CompletedTask;

    private long CashIn(string assetType) => assetType == ItemTypes.Cash ? storeRewardMeta.Cash.Qty : 0;
}
