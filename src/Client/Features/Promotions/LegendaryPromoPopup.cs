/*
 * Sells a single item that is on sale, through a popup that can open by itself and through an
 * entry in the lobby. Both ask OnSale, which is worked out anew at each call, so they agree on
 * whether there is an offer. Create checks it once more, and Init fills the popup before anyone
 * shows it. From then on the popup closes when its clock runs out or its own pack has been bought.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int LEGENDARY_PROMO_POPUP = Add("Popups/Lobby/LegendaryPromoPopup");
}

/// <summary>Offers one precious thing for money, and shows it in full size.</summary>
public sealed class LegendaryPromoPopup : PopupBase, IPopupEnable
{
    private const string Kingdom = "LegendaryPromoPopup", Completed = "purchaseComplete";

    [Bound] private Picture AssetPlaceholder = null!;
    [Bound] private Label Name = null!;
    [Bound] private OfferClock timeLeftTextComp = null!;
    [Bound] private OfferButton BuyButtonComp = null!;
    [Bound] private FakeSaleCounterView fakeSaleCounterView = null!;
    private NewStoreConfig storeItemConfigData = new();
    /// <summary>
    /// Set by Init and read by the preview button, which relies on it not being null.
    /// </summary>
    private TokkaraPassReward? reward_;

    /// <summary>The thing on sale; null when there is none that the player could want, and while its picture is on its way.</summary>
    internal static NewStoreConfig? OnSale =>
        StoreController.Instance.GetStoreConfigForItemInSale(out _) is { } pack && StoreController.CheckToShowItems(pack.GrantItems)
            && ThingIn(pack) is { } thing && RewardAssets.EnsureAssetAvailable(thing)
            ? pack
            : null;

    internal static TokkaraPassReward? ThingOnSale => OnSale is { } pack ? ThingIn(pack) : null;

    /// <summary>
    /// The card's kind must be the name of a reward type, in the same case; a pack without a card,
    /// or with another kind, gives null and so can't be offered. The amount is always 1.
    /// </summary>
    private static TokkaraPassReward? ThingIn(NewStoreConfig pack) =>
        StoreController.CardOf(pack) is { } card && Enum.TryParse<TokkaraPassReward.RewardType>(card.Kind, out var type) ? new(type, card.assetId, 1) : null;

    /// <summary>
    /// Needs a pack from which ThingIn can make a reward, as OnSale guarantees for Create; the sale
    /// may be null.
    /// </summary>
    public void Init(NewStoreConfig storeItemConfig, SaleMeta? sale)
    {
        (storeItemConfigData, reward_) = (storeItemConfig, ThingIn(storeItemConfig));
        AssetPlaceholder.Art = RewardRendererHelper.GetRenderValues(reward_!).Art;
        Name.Text = BundleItemCard.Describe(reward_!);
        BuyButtonComp.Set(storeItemConfig.Pkg_Id, storeItemConfig.Price, "legendaryPromoPopup");
        BuyButtonComp.Pressed = () => TW.StatsController.CountV2("button", 1, Kingdom, "buy", storeItemConfig.Pkg_Id);
        fakeSaleCounterView.Init(sale);
    }

    public void OnPopupEnable()
    {
        Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchaseCompleted);
        // The pack is read at each call, so the clock follows whichever pack Init set last.
        timeLeftTextComp.Count(() => StoreController.Instance.SecondsLeft(storeItemConfigData), Hide);
    }

    private void OnPurchaseCompleted(string packId, bool status)
    {
        // The event tells of every pack bought, also of those from elsewhere, which mustn't close
        // this popup.
        if (packId != storeItemConfigData.Pkg_Id) return;
        TW.StatsController.CountV2("debug", 1, Kingdom, Completed, "start", packId, $"{status}");
        // Success and failure are counted under different names: Kingdom for the one,
        // "legendary_popup" for the other. After a failure the popup stays open, so that the
        // player can try again.
        TW.StatsController.CountV2("debug", 1, status ? Kingdom : "legendary_popup", Completed, status ? "completed" : "failed", packId, $"{status}");
        if (status) Hide();
    }

    private void OnPreview() => RewardPreviewHandler.TryShowPreview(reward_!);

    /// <summary>The popup, ready to be shown; null when the thing isn't sold any more.</summary>
    public static SceneObject? Create()
    {
        // The sale may have ended since CanShow or the lobby entry last looked, so it's asked for
        // again.
        if (OnSale is not { } pack) return null;
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.LEGENDARY_PROMO_POPUP);
        popup?.GetComponent<LegendaryPromoPopup>()!.Init(pack, StoreController.Instance.GetItemViewMeta(pack.Type, pack.Pkg_Id)?.SaleMeta);
        return popup;
    }
}

/// <summary>Shows the popup by itself, as often as the server says of that sale.</summary>
public sealed class LegendaryAutoShow : ILobbyAutoShow
{
    private static CurrentSaleMeta? Sale => StoreController.Instance.CurrentSaleMeta_;

    public int GetPopUpId() => POPUPS.LEGENDARY_PROMO_POPUP;
    public int GetPriority() => 200;
    public bool Sells => true;
    /// <summary>
    /// The sale must be there, its item must be ready to be shown, and the cache must still allow a
    /// showing for this sale.
    /// </summary>
    public bool CanShow() => Sale != null && LegendaryPromoPopup.OnSale != null && SalePopupCache.CanShow(Sale);
    /// <summary>
    /// Passes on the null when the offer is gone by now.
    /// </summary>
    public void GetPopUp(Action<SceneObject?> onLoaded) => onLoaded(LegendaryPromoPopup.Create());

    public void OnShowComplete(bool shown)
    {
        // The showing is noted under the id of the sale, whatever shown says; the sale itself may
        // have gone in the meantime.
        if (Sale != null) SalePopupCache.SavePopupShown(Sale.SaleId);
    }
}

public sealed class LegendaryPromoFeature : Feature
{
    public override IEnumerable<object> Rows => [legendaryEntry_];

    /// <summary>
    /// The entry is made once, but its functions look up the sale whenever they're called, so face,
    /// title and time follow a change of offer. With nothing on sale they fall back to the crown,
    /// the general title and 0 seconds.
    /// </summary>
    private static readonly LobbyEntry legendaryEntry_ = new()
    {
        Name = "legendary", Place = LobbyPlace.Offer, FeatureSprite = "Art/crown", TitleText = "PROMO_LEGENDARY", Colour = "berry",
        Face = () => LegendaryPromoPopup.ThingOnSale is { } thing ? RewardRendererHelper.GetRenderValues(thing).Art : "Art/crown",
        Title = () => LegendaryPromoPopup.ThingOnSale is { } thing ? BundleItemCard.Describe(thing) : "PROMO_LEGENDARY",
        IsThere = () => LegendaryPromoPopup.OnSale != null,
        SecondsLeft = () => LegendaryPromoPopup.OnSale is { } pack ? StoreController.Instance.SecondsLeft(pack) : 0,
        OnCardClick = () => { if (LegendaryPromoPopup.Create() is { } popup) PopupController.Instance.ShowPopup(popup); },
    };
}
