/*
 * Tells whether clips can bring a thing, and shows one. A loan from
 * InventoryController.LoanForClips decides which way it goes: with a loan the clip counts towards
 * lending, without one towards the thing's own progress. TriggerAd doesn't look at how the thing
 * is sold, so callers ask IsAdsAvailable first.
 */
namespace Duzu;

/// <summary>Clips for things: some cost nothing else, and others are lent for them.</summary>
public static class InventoryAdsController
{
    /// <summary>Null for what clips don't bring.</summary>
    private static string? PlacementOf(InventoryCardInfo card, bool isLtv) => !isLtv ? AdsController.RewardedPlacements.COLLECTABLE : card.type switch
    {
        InventoryCardType.DICE => AdsController.RewardedPlacements.DICE_RENT,
        InventoryCardType.FRAME => AdsController.RewardedPlacements.FRAME_RENT,
        InventoryCardType.PAWN => AdsController.RewardedPlacements.PAWN_RENT,
        _ => null,
    };

    public static bool IsAdsAvailable(InventoryCardInfo card) => InventoryController.Instance.LoanForClips(card) != null || card is { IsOwned: false, Item.purchaseInfo.purchaseWithNew: PurchaseType.ADS };

    public static void TriggerAd(InventoryCardInfo card)
    {
        var loan = InventoryController.Instance.LoanForClips(card);
        // A loan of anything but dice, frames and pawns has no placement, and ends here without a
        // clip.
        if (PlacementOf(card, loan != null) is not { } placement) return;
        var parameters = new Dictionary<string, string> { ["packId"] = card.Item.viewName, ["AssetType"] = card.Kind };
        if (loan != null) parameters["isLtv"] = "true";
        AdsController.Instance.ShowRewardedVideo(placement, parameters, () =>
        {
            // The loan is the one found before the clip began, even if its offer runs out
            // meanwhile.
            if (loan != null) InventoryController.Instance.DecreaseLtvProgressLeft(card, loan);
            else InventoryController.Instance.DecreaseProgressLeft(card);
        });
    }
}
