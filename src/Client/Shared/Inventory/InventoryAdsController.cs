namespace Duzu;

/// <summary>Lets players watch clips for things: some are theirs after enough clips, others are lent.</summary>
public static class InventoryAdsController
{
    /// <summary>The placement whose clips bring a thing; null for what they don't bring.</summary>
    private static string? PlacementOf(InventoryCardInfo card, bool isLtv) => !isLtv ? AdsController.RewardedPlacements.COLLECTABLE : card.type switch
    {
        InventoryCardType.DICE => AdsController.RewardedPlacements.DICE_RENT,
        InventoryCardType.FRAME => AdsController.RewardedPlacements.FRAME_RENT,
        InventoryCardType.PAWN => AdsController.RewardedPlacements.PAWN_RENT,
        _ => null,
    };

    /// <summary>Whether clips bring the thing.</summary>
    public static bool IsForClips(InventoryCardInfo card) =>
        InventoryController.Instance.LoanForClips(card) != null || card is { IsOwned: false, Item.purchaseInfo.purchaseWithNew: PurchaseType.ADS };

    /// <summary>Whether there is another clip for the thing today.</summary>
    public static bool IsAdsAvailable(InventoryCardInfo card)
    {
        var isLtv = InventoryController.Instance.LoanForClips(card) != null;
        return PlacementOf(card, isLtv) is { } placement && AdsController.Instance.IsVideoAvailable(placement)
            && (isLtv || InventoryController.Instance.ClipsLeft != 0);
    }

    public static void TriggerAd(InventoryCardInfo card)
    {
        var (loan, askedAt) = (InventoryController.Instance.LoanForClips(card), Match.Here);
        if (PlacementOf(card, loan != null) is not { } placement) return;
        var parameters = new Dictionary<string, string> { ["packId"] = card.Item.viewName, ["AssetType"] = card.Kind };
        if (loan != null) parameters["isLtv"] = "true";
        AdsController.Instance.ShowRewardedVideo(placement, parameters, () =>
        {
            // Other clips for the same thing may have been watched before the answer.
            if (loan != null) loan = InventoryController.Instance.LoanForClips(card) ?? loan;
            if (card.type != InventoryCardType.PAWN && InventoryController.Instance.ClipsMissing(card, loan) == 1)
                FeatureList.Tell(feature => feature.OnUnlockedByClips(card.Kind));
            if (loan != null) InventoryController.Instance.DecreaseLtvProgressLeft(card, loan, askedAt);
            else InventoryController.Instance.DecreaseProgressLeft(card, askedAt);
            ShowWhatIsMissing(card);
        });
    }

    /// <summary>Opens the thing's popup as long as it takes more clips: the next one is a tap away.</summary>
    private static void ShowWhatIsMissing(InventoryCardInfo card)
    {
        // The next clip may run already.
        if (!AdsManager.Provider.IsRewardedVideoOpen && PopupController.Instance.GetPopup(POPUPS.ASSET_PREVIEW_POPUP, true) == null
            && InventoryController.Instance.GetInventoryCardInfo(card.type, card.assetId) is { } now && IsForClips(now))
            ActionShowAssetPreviewPopup.Create(card.type, card.assetId).RunAction();
    }
}
