namespace Duzu;

public static partial class POPUPS
{
    public static readonly int STORE_ASSET_PREVIEW_POPUP = Add("Popups/Lobby/StoreAssetPreviewPopup");
}

/// <summary>What a <see cref="StoreAssetPreview"/> shows of a reward.</summary>
public sealed record AssetPreviewInfo
{
    /// <summary>The kind of a thing that players own; NONE for all else, which has a picture.</summary>
    public InventoryCardType itemTypes { get; init; }
    public string assetId { get; init; } = "";
    public string assetSprite { get; init; } = "";
    /// <summary>The amount of the reward, as text.</summary>
    public string amount { get; init; } = "";
    /// <summary>The player's name, for a reward that turns it golden; else empty.</summary>
    public string nameInGold { get; init; } = "";
    public string nameInDiamond { get; init; } = "";
    /// <summary>Milliseconds until the season's end, for a reward that ends with it.</summary>
    public long seasonTimeLeft { get; init; }
    /// <summary>The name of the text that describes the reward. Things have one of their own.</summary>
    public string descriptionToken { get; init; } = "";
    public string overideTitleToken { get; init; } = "";
}

/// <summary>Shows something that is sold or promised, large, with one button: to buy it, or to close the popup.</summary>
public sealed class StoreAssetPreview : PopupBase, IPopupDisable
{
    private const float Beat = 1;

    [Bound] private Label TitleTextOutline = null!, DescriptionText = null!, rarityText = null!, rewardAmt = null!, nameInGold = null!, CashText = null!;
    [Bound] private ItemPreviewComponent preview = null!;
    [Bound] private Shape rarityLayer = null!;
    [Bound] private Picture rarityMark = null!, CashImage = null!;
    [Bound] private SceneObject ArrowLayer = null!, LeftArrow = null!, RightArrow = null!, seasonLimitedPerk = null!;
    [Bound] private RentDurationView rentDurationView = null!;
    [Bound] private TimerDurationView timerDurationView = null!;
    [Bound] private FakeSaleCounterView fakeSaleCounterView = null!;
    [Bound] private Button BuyButton = null!;
    private InventoryCardType assetType_;
    private string assetId_ = "", packageId_ = "";
    private Action? onBuyAction_, externalLeftArrowCallback_, externalRightArrowCallback_;

    /// <param name="fill">Tells the popup what to show, and with which button.</param>
    /// <param name="tracking">The names by which the popup is counted, in place of its own.</param>
    public static void Show(Action<StoreAssetPreview> fill, TrackingData? tracking = null)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.STORE_ASSET_PREVIEW_POPUP) is not { } popup) return;
        PopupController.Instance.ShowPopup(popup, statOverride: tracking);
        fill(popup.GetComponent<StoreAssetPreview>()!);
    }

    public void OnPopupDisable() => ResetLayers();

    private void ResetLayers()
    {
        CancelAll();
        preview.Stop();
        (assetType_, assetId_, packageId_) = (InventoryCardType.NONE, "", "");
        (externalLeftArrowCallback_, externalRightArrowCallback_) = (null, null);
        foreach (var layer in new[]
        {
            ArrowLayer, seasonLimitedPerk, rarityLayer.Object, rewardAmt.Object.Parent!, nameInGold.Object.Parent!,
            fakeSaleCounterView.Object,
        })
            layer.SetActive(false);
        rentDurationView.Init(0);
        timerDurationView.ResetLayer();
    }

    /// <param name="assetId">The thing's id within its kind.</param>
    /// <param name="itemTypes">Its kind.</param>
    /// <param name="packageId">The pack in which the thing is sold, whose sale is shown; empty for none.</param>
    /// <param name="description">A text; without one the thing's own.</param>
    public void SetAssetPreviewPopup(string assetId, InventoryCardType itemTypes, string packageId = "", string description = "")
    {
        ResetLayers();
        (assetType_, assetId_, packageId_) = (itemTypes, assetId, packageId);
        if (InventoryController.Instance.GetInventoryCardInfo(itemTypes, assetId) is not { } card) return;
        // Legendary and elite things are in play at once.
        preview.Play(new(card.Kind, card.assetId, IsAnimated: card.rarity is "LEGENDARY" or "ELITE"));
        rarityLayer.Object.SetActive(itemTypes != InventoryCardType.EMOJI);
        rarityLayer.Material = InventoryViewUtils.GetMaterialForRarityBtnBGBasedOnRarity(card.rarity);
        rarityMark.Art = $"Art/rarity-{card.rarity.ToLowerInvariant()}";
        rarityText.UpdateTokenAndRefresh(InventoryHelper.GetLocaleTokenForRarity(InventoryHelper.GetRarityFromText(card.rarity)));
        Say(card.Item.Title, description.Length > 0 ? description : card.Description);
        if (SaleOfItem is not { } sale) return;
        EnableClock((sale.EndTime - Utils.SecondsNow()) * 1000);
        Schedule(UpdateSaleView, 0, Beat);
    }

    public void SetAssetPreviewPopupFromInfo(AssetPreviewInfo info)
    {
        if (info.itemTypes != InventoryCardType.NONE)
        {
            SetAssetPreviewPopup(info.assetId, info.itemTypes, description: info.descriptionToken);
            return;
        }
        ResetLayers();
        preview.Play(new("", "", StaticSprite: info.assetSprite));
        rewardAmt.Object.Parent!.SetActive(info.amount.Length > 0);
        rewardAmt.Text = info.amount;
        var name = info.nameInGold + info.nameInDiamond;
        nameInGold.Object.Parent!.SetActive(name.Length > 0);
        nameInGold.Text = name;
        nameInGold.GetComponent<Looks>()!.Set("diamond", info.nameInDiamond.Length > 0);
        seasonLimitedPerk.SetActive(info.seasonTimeLeft > 0);
        EnableClock(info.seasonTimeLeft);
        Say(info.overideTitleToken.Length > 0 ? info.overideTitleToken : "PREVIEW_TXT_TOKEN", info.descriptionToken);
    }

    private void Say(string title, string description)
    {
        TitleTextOutline.UpdateTokenAndRefresh(title);
        DescriptionText.Object.SetActive(description.Length > 0);
        if (description.Length > 0) DescriptionText.UpdateTokenAndRefresh(description);
    }

    /// <summary>The sale of the thing; null when it's not on sale, or not any more.</summary>
    private SaleMeta? SaleOfItem =>
        packageId_.Length > 0 && StoreController.Instance.GetStoreConfigForItemInSale(out var view)?.Pkg_Id == packageId_ ? view!.SaleMeta : null;

    /// <summary>Closes when the sale is over: nobody is shown a price that no longer holds.</summary>
    private void UpdateSaleView()
    {
        if (SaleOfItem is { } sale) fakeSaleCounterView.Init(sale);
        else Hide();
    }

    /// <summary>Shows for how long the thing is lent.</summary>
    public void EnableRental(long rentDurrInMs) => rentDurationView.Init(rentDurrInMs);

    /// <summary>Shows how long the thing or reward is still there.</summary>
    private void EnableClock(long timeLeftInMs) => timerDurationView.Init(timeLeftInMs);

    public void SetCloseButton()
    {
        TW.StatsController.CountV2("popup", 1, "buy_preview", $"{assetType_}", assetId_, "store");
        SetButton(isForSale: false);
    }

    /// <param name="purchaseType">"money", "cash" or "coins"; anything else is a text that names what brings it.</param>
    /// <param name="price">The price as text.</param>
    /// <param name="onBuyAction">Buys the thing, once the popup has been closed by the button.</param>
    /// <param name="canBuyBtnIntract">Whether it isn't sold out.</param>
    public void SetBuyButton(string purchaseType, string price, Action onBuyAction, bool canBuyBtnIntract = true)
    {
        SetButton(isForSale: true);
        (onBuyAction_, BuyButton.Interactable) = (onBuyAction, canBuyBtnIntract);
        CashImage.Object.SetActive(purchaseType is ItemTypes.Cash or ItemTypes.Coins);
        CashImage.Art = purchaseType == ItemTypes.Cash ? "Art/cash" : "Art/coin";
        if (purchaseType is ItemTypes.Money or ItemTypes.Cash or ItemTypes.Coins) CashText.UpdateTextAndRefresh(price);
        else CashText.UpdateTokenAndRefresh(purchaseType);
    }

    private void SetButton(bool isForSale)
    {
        BuyButton.Object.SetActive(isForSale);
        PopupComponent.CloseButton!.Object.SetActive(!isForSale);
    }

    private void OnBuyButtonClicked()
    {
        var buy = onBuyAction_;
        Hide();
        buy?.Invoke();
    }

    /// <summary>Shows arrows to what stands beside this reward in a list, which the caller knows.</summary>
    public void SetExternalPagination(bool hasPrev, bool hasNext, Action onPrev, Action onNext)
    {
        ArrowLayer.SetActive(hasPrev || hasNext);
        LeftArrow.SetActive(hasPrev);
        RightArrow.SetActive(hasNext);
        (externalLeftArrowCallback_, externalRightArrowCallback_) = (onPrev, onNext);
    }

    private void LeftArrowClicked() => externalLeftArrowCallback_?.Invoke();
    private void RightArrowClicked() => externalRightArrowCallback_?.Invoke();

    private void HidePopup() => PopupComponent.HidePopup();
}
