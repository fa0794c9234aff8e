namespace Duzu;

/// <summary>Clips that unlock the next step of a ladder.</summary>
public sealed class LadderSaleAdsPurchaseRequirementHandler(LadderSaleAbstract owner, string featureSource)
{
    private const string RewardedAdPlacement = "ladder_sale_watch_ads";

    /// <summary>Watched for the next step.</summary>
    private int _tierAdProgress;

    public void OnConfigPayloadUpdated(LadderPayload payload) => _tierAdProgress = payload.tierAdProgress;
    public void OnRewardCollected() => _tierAdProgress = 0;

    private int GetRequirementProgress(int tierPointer) => tierPointer == owner.LadderProgressPointer ? _tierAdProgress : 0;

    /// <summary>0 when the step takes none, or has had all of them.</summary>
    public int GetAdsRemaining(int tierPointer) => Math.Max(0, (owner.getTierReward(tierPointer)?.Clips ?? 0) - GetRequirementProgress(tierPointer));

    /// <summary>Shows one. After the last one the step is taken at once.</summary>
    public void HandlePurchaseAction(Button button, Frame from)
    {
        var tier = owner.LadderProgressPointer;
        AdsController.Instance.ShowRewardedVideo(RewardedAdPlacement, new() { ["featureSource"] = featureSource, ["eventId"] = owner.EventId, ["tierId"] = $"{tier}" }, () =>
        {
            if (tier != owner.LadderProgressPointer) return;
            _tierAdProgress++;
            LadderSaleFeatureController.Instance.Tell();
            if (GetAdsRemaining(tier) == 0) Log.Watch(owner.ClaimLadderSaleReward(button, from));
        });
    }
}
