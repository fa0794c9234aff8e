/*
 * Builds the popup that sells the starter pack and puts it on show. Create takes the pack that
 * StarterPackController offers at that moment and fills the popup through Init, for the lobby's
 * automatic show as well as for ActionShowStarterPackPromo. Init has to come before showing, since
 * the clock and the purchase listener that start on enabling both read pack_. The end of the clock
 * or a purchase of this pack hides the popup.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int STARTERPACK_POPUP = Add("Popups/Common/StarterPackPopup");
}

/// <summary>Offers newcomers the starter pack: its things, its coins and cash, and for how long it keeps ads away.</summary>
public sealed class StarterPackPromoPopup : PopupBase, IPopupEnable
{
    internal const string Source = "starterPackPromoPopup";

    [Bound] private Label Title = null!, leftPriceText = null!, rightPriceText = null!, discountPricePrev = null!, percentText = null!;
    [Bound] private Label NoAdsTimer = null!, Note = null!;
    [Bound] private SceneObject DiscountLayer = null!, PercentLayer = null!, NoAdsLayer = null!, CashLayer = null!, CoinLayer = null!;
    [Bound] private BundleScene ItemLayer = null!;
    [Bound] private OfferClock TimerLayer = null!;
    [Bound] private OfferButton BuyButton = null!;
    private BundlePackData pack_ = new();

    public void Init(BundlePackData pack)
    {
        pack_ = pack;
        Title.UpdateTokenAndRefresh(pack.TitleText);
        Note.UpdateTextAndRefresh(BundleController.NoteOf(pack));
        Note.Object.SetActive(Note.Text.Length > 0);
        ItemLayer.Show(pack, pack.Items.Shown().Where(reward => reward.IsAssetReward));
        ShowMoney(ItemTypes.Cash, CashLayer, leftPriceText);
        ShowMoney(ItemTypes.Coins, CoinLayer, rightPriceText);
        // StarterPackController.Offer adds an item of this type when the pack has NoAds; without
        // one the layer is hidden.
        var quiet = pack.Items.Find(item => item.Type == "noAdsPack");
        NoAdsLayer.SetActive(quiet != null);
        if (quiet != null) NoAdsTimer.Text = RewardRendererHelper.GetRenderValues(TokkaraPassReward.Of(quiet)).Text;
        // Servers say how much more there is for the money; else it's told what is saved.
        var told = StarterPackController.Instance.StarterPack;
        // A PercentOffer of 40 gives "40%"; with 0, or no starter pack, SavingOf supplies the
        // text, and an empty one hides the layer.
        percentText.Text = told?.PercentOffer > 0 ? $"{told.PercentOffer}%" : BundleController.SavingOf(pack);
        PercentLayer.SetActive(percentText.Text.Length > 0);
        // The local price of the crossed-out package comes first; when that is null or empty, the
        // bundle's own earlier price takes its place.
        discountPricePrev.Text = PaymentController.Instance.GetLocalCurrencyData(told?.crossedPricePkgID ?? "") is { Length: > 0 } local ? local
            : BundleController.PriceBefore(pack);
        DiscountLayer.SetActive(discountPricePrev.Text.Length > 0);
        BuyButton.Set(pack.PackageId, BundleController.PricesOf(pack), Source);
        BuyButton.Pressed = () =>
        {
            TW.StatsController.CountV2("button", 1, "starter_pack_lobby_buy");
            TW.StatsController.CountV2("button", 1, "store", "", pack.PackageId);
        };
    }

    /// <summary>
    /// Adds up the items of one currency, so two entries of 500 coins show as 1000, and hides the
    /// layer when the sum is zero. It reads pack_, which Init sets beforehand.
    /// </summary>
    private void ShowMoney(string currency, SceneObject layer, Label amount)
    {
        var sum = pack_.Items.Where(item => item.Type == currency).Sum(item => item.Quantity);
        layer.SetActive(sum > 0);
        amount.Text = Utils.GetLocaleNumber(sum);
    }

    public void OnPopupEnable()
    {
        Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchase);
        TimerLayer.Count(() => BundleController.Instance.SecondsLeft(pack_), Hide);
    }

    private void OnPurchase(string pack, bool isBought)
    {
        // Other packs and failed purchases mustn't close this offer, so both the outcome and the
        // package are checked.
        if (isBought && pack == pack_.PackageId) Hide();
    }

    /// <summary>The popup, ready to be shown; null when the pack isn't offered any more.</summary>
    public static SceneObject? Create()
    {
        if (StarterPackController.Instance.Pack is not { } pack) return null;
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.STARTERPACK_POPUP);
        popup?.GetComponent<StarterPackPromoPopup>()!.Init(pack);
        return popup;
    }
}

public sealed class ActionShowStarterPackPromo : PopupAction
{
    public static ActionShowStarterPackPromo Create() => new();

    public override void Start()
    {
        // The lobby is checked first, so that no popup is created where it wouldn't be shown.
        if (PersistentLobbyComponent.Exists() && StarterPackPromoPopup.Create() is { } popup) PopupController.Instance.ShowPopup(popup);
    }
}
