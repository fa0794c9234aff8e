namespace Duzu;

/// <summary>Clips that unlock the next step of a ladder.</summary>
public sealed class LadderSaleAdsPurchaseRequirementHandler(LadderSaleAbstractWithPurchaseHandlers owner) : ILadderTierPurchaseRequirementHandler
{
    private const string RewardedAdPlacement = "ladder_sale_watch_ads";

    /// <summary>How many clips were watched for the next step.</summary>
    private int _tierAdProgress;

    public void OnConfigPayloadUpdated(LadderPayload payload) => _tierAdProgress = payload.tierAdProgress;
    public void OnRewardCollected() => _tierAdProgress = 0;

    private int GetRequirementTarget(int tierPointer) => Math.Max(0, owner.getTierReward(tierPointer)?.Clips ?? 0);
    private int GetRequirementProgress(int tierPointer) =>
        tierPointer == owner.LadderProgressPointer ? Math.Clamp(_tierAdProgress, 0, GetRequirementTarget(tierPointer)) : 0;

    /// <summary>How many clips a step still takes; 0 when it takes none, or has had all of them.</summary>
    public int GetAdsRemaining(int tierPointer) => GetRequirementTarget(tierPointer) - GetRequirementProgress(tierPointer);
    public bool HasPendingRequirement(int tierPointer) => GetAdsRemaining(tierPointer) > 0;

    /// <summary>Shows a clip. After the last one the step is taken at once.</summary>
    public void HandlePurchaseAction(int tierPointer, Button button, Frame from)
    {
        if (tierPointer != owner.LadderProgressPointer || !HasPendingRequirement(tierPointer)) return;
        if (!AdsController.Instance.IsVideoAvailable(RewardedAdPlacement))
        {
            AdsController.TellVideoOver(owner.getRewardStatsPhylum(), RewardedAdPlacement);
            return;
        }
        AdsController.Instance.ShowRewardedVideo(RewardedAdPlacement, new()
        {
            ["featureSource"] = owner.getFeatureSource(), ["eventId"] = owner.EventId, ["tierId"] = $"{tierPointer}",
        }, () =>
        {
            if (tierPointer != owner.LadderProgressPointer) return;
            _tierAdProgress++;
            owner.NotifyTierPurchaseRequirementUpdated(tierPointer);
            if (!HasPendingRequirement(tierPointer)) Log.Watch(owner.ClaimLadderSaleReward(button, from));
        });
    }
}
