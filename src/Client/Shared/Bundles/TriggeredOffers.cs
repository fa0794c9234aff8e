namespace Duzu;

/// <summary>What a popup says of an offer; all of it is text.</summary>
public readonly record struct OfferPopupData(string offerText, string offerCurrencyType, string timeLeft, string itemId, string url = "");

/// <summary>Offers coins or cash to players who have run out of them.</summary>
public sealed class WalletTriggerController : AbstractController<WalletTriggerController>
{
    private int eachSessionCount;
    /// <summary>The number of the last offer: only that one is shown, and earlier ones that still wait are dropped.</summary>
    private int said_;

    public static bool IsFeatureEligible() => ExperimentController.Variant(ExperimentNames.TRIGGERED_OFFERS) > 1;

    /// <summary>The bundle for a player who has run out of something; null when there is none any more. The lobby leads to it, too.</summary>
    public BundlePackData? Pack => SecondsLeft > 0 ? Find(DuzuCache.RescueOffer!.Pack) : null;
    private static BundlePackData? Find(string id) =>
        BundleController.Instance.Find(id) is { } pack && BundleController.Instance.CanBuy(pack) ? pack : null;
    public long SecondsLeft => DuzuCache.RescueOffer is { } offer ? Math.Max(0, UserController.Instance.SecondsUntil(offer.Ends)) : 0;

    protected override void Initialize() => Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchase);

    private void OnPurchase(string pack, bool isBought)
    {
        if (isBought && pack == DuzuCache.RescueOffer?.Pack) DuzuCache.RescueOffer = null;
    }

    public void onWalletTriggerResponse(WalletTriggerOfferData? offer, OfferPopupSource source)
    {
        if (offer == null || !IsFeatureEligible()) return;
        var isCash = offer.discountType == ItemTypes.Cash;
        long Owned() => UserController.Instance.Purse.Owned is var owned && isCash ? owned.Cash : owned.Coins;
        var isBundle = offer.offerType == WalletTriggerOfferData.Bundle;
        // A bundle may have no end.
        var (ends, before) = (isBundle && offer.timeLeft == 0 ? long.MaxValue : Utils.MillisecondsNow() + offer.timeLeft, Owned());
        // Who has come to money meanwhile lacks nothing.
        var said = ++said_;
        bool IsTrue() => said == said_ && Utils.MillisecondsNow() < ends && Owned() <= before;
        if (isBundle && BundleController.Instance.Find(offer.bundleId) is { } pack)
        {
            // The server says it no more often than it may show itself.
            DuzuCache.RescueOffer = new()
            {
                Pack = pack.PackageId, Currency = offer.discountType, Ends = (UserController.Instance.ServerNow + offer.timeLeft) / 1000,
            };
            LobbyTurn.ShowWhenCalm(() => Open(Find(pack.PackageId), offer.discountType), () => IsTrue() && Find(pack.PackageId) != null);
        }
        else if (PopupSurfacingHelper.isPopupAllowed(offer.activatedTime, offer.popupFrequency, source, ref eachSessionCount))
            LobbyTurn.ShowWhenCalm(
                ActionShowOfferPopup.Create(new($"{offer.overallDiscount}%", offer.discountType, LobbyCard.TimeText(offer.timeLeft / 1000), "NA")).RunAction,
                IsTrue);
    }

    internal void Open() => Open(Pack, DuzuCache.RescueOffer?.Currency ?? "");

    private static void Open(BundlePackData? pack, string currency)
    {
        if (pack != null) ActionShowBundlePopup.Create(pack, new("NA", currency, "NA", pack.PackageId)).RunAction();
    }
}

/// <summary>A bundle for a player who has run out of something. The server tells of it only as often as it may show itself.</summary>
public sealed class RescueOffer
{
    public string Pack = "", Currency = "";
    /// <summary>When the offer ends, by the server's clock, in seconds since 1970.</summary>
    public long Ends;
}

public static partial class DuzuCache
{
    public static RescueOffer? RescueOffer { get => rescueOffer_.Value; set => rescueOffer_.Value = value; }
    private static readonly CacheValue<RescueOffer?> rescueOffer_ = Record<RescueOffer>(PerPlayer("tw:t:rescueOffer"));
}

/// <summary>Tells players who have never paid how much more their first pack brings.</summary>
public sealed class FirstTimeOfferController : AbstractController<FirstTimeOfferController>
{
    private int eachSessionCount;
    /// <summary>The number of the last offer: only that one is shown, and earlier ones that still wait are dropped.</summary>
    private int said_;
    private FirstTimeOfferData? _firstTimeOfferData;
    private long ends_;

    protected override void Initialize() => Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchase);

    private void OnPurchase(string pack, bool isBought)
    {
        if (isBought) _firstTimeOfferData = null;
    }

    public void onFirstTimeOfferResponse(FirstTimeOfferData? offer)
    {
        if (offer == null) return;
        (_firstTimeOfferData, ends_) = (offer, Utils.MillisecondsNow() + offer.timeLeft);
        ShowPromo(OfferPopupSource.USER_LOGIN);
    }

    public void ShowPromo(OfferPopupSource source)
    {
        if (_firstTimeOfferData is not { } offer || UserController.GetCurrentUser() is not { IsPayer: false }) return;
        // One offer at a time.
        if (EarlyPayerIapController.Instance.canShowIAP) return;
        if (!PopupSurfacingHelper.isPopupAllowed(offer.activatedTime, offer.popupFrequency, source, ref eachSessionCount, "fto")) return;
        var said = ++said_;
        LobbyTurn.ShowWhenCalm(ActionShowOfferPopupAnimated.Create(
            new($"{offer.overallDiscount}%", offer.discountType, LobbyCard.TimeText(Utils.GetTimeRemaining(ends_) / 1000), "NA", offer.url),
            "FIRST_PURCHASE_OFFER_TOKEN", "fto").RunAction, () => said == said_ && _firstTimeOfferData == offer && Utils.MillisecondsNow() < ends_);
    }
}

public sealed class TriggeredOffersFeature : Feature
{
    public override void OnExtendedLogin(UserGetExtendedResponse answer)
    {
        var told = answer.Part<OffersExtended>();
        UserController.GetCurrentUser()?.SetEligibleFeatureOfferMeta(told.eligibleOfferMeta);
        WalletTriggerController.Instance.onWalletTriggerResponse(told.walletTriggerOffer, OfferPopupSource.USER_LOGIN);
        FirstTimeOfferController.Instance.onFirstTimeOfferResponse(told.fto);
    }

    public override void OnReceipt(ReceiptGetResponse receipt)
    {
        var told = receipt.Part<OffersExtended>();
        WalletTriggerController.Instance.onWalletTriggerResponse(told.walletTriggerOffer, OfferPopupSource.RECEIPT_FETCH);
        UserController.GetCurrentUser()?.SetEligibleFeatureOfferMeta(told.eligibleOfferMeta);
    }

    public override void OnPurchase(PurchaseResult result)
    {
        if (result.Part<OffersExtended>().eligibleOfferMeta is { } sale) UserController.GetCurrentUser()?.SetEligibleFeatureOfferMeta(sale);
    }

    public override void OnLobby(LobbyComponent lobby) => FirstTimeOfferController.Instance.ShowPromo(OfferPopupSource.RECEIPT_FETCH);

    public override IEnumerable<object> Rows =>
    [
        new LobbyEntry
        {
            Name = "rescue_pack", Place = LobbyPlace.Offer, FeatureSprite = "Art/bag-coins", TitleText = "OUT_OF_CURRENCY_TITLE", Colour = "berry",
            IsThere = () => WalletTriggerController.Instance.Pack != null, SecondsLeft = () => WalletTriggerController.Instance.SecondsLeft,
            OnCardClick = () => WalletTriggerController.Instance.Open(),
        },
    ];
}

/// <summary>Shows a bundle to a player who has run out of something.</summary>
public sealed class ActionShowBundlePopup : PopupAction
{
    private BundlePackData _bundlePackData = new();
    private OfferPopupData _offerPopupData;

    public static ActionShowBundlePopup Create(BundlePackData bundlePackData, OfferPopupData offerPopupData) => new()
    {
        _bundlePackData = bundlePackData, _offerPopupData = offerPopupData,
    };

    public override void Start()
    {
        if (PersistentLobbyComponent.Exists() && !PopupController.Instance.IsActiveOrQueued(POPUPS.BUNDLE_POPUP)
            && BundlePopup.Create(_bundlePackData, _offerPopupData) is { } popup)
            PopupController.Instance.QueueForShow(popup, null, true);
    }
}

/// <summary>Shows a sale of coins or of cash.</summary>
public sealed class ActionShowOfferPopup : PopupAction
{
    private OfferPopupData _offerPopupData;

    public static ActionShowOfferPopup Create(OfferPopupData offerPopupData) => new() { _offerPopupData = offerPopupData };

    public override void Start()
    {
        if (!PersistentLobbyComponent.Exists() || PopupController.Instance.CreateAndGetPopup(POPUPS.OFFER_POPUP) is not { } popup) return;
        popup.GetComponent<OfferPopup>()!.Init(_offerPopupData);
        PopupController.Instance.QueueForShow(popup, null, true);
    }
}

public sealed class ActionShowOfferPopupAnimated : PopupAction
{
    private OfferPopupData _offerPopupData;
    private string _offerToken = "", _offerType = "";

    public static ActionShowOfferPopupAnimated Create(OfferPopupData offerPopupData, string offerToken, string offerType) => new()
    {
        _offerPopupData = offerPopupData, _offerToken = offerToken, _offerType = offerType,
    };

    public override void Start()
    {
        if (!PersistentLobbyComponent.Exists() || PopupController.Instance.CreateAndGetPopup(POPUPS.OFFER_POPUP_ANIMATED) is not { } popup) return;
        popup.GetComponent<OfferPopupAnimated>()!.Init(_offerPopupData, _offerToken, _offerType);
        PopupController.Instance.QueueForShow(popup, null, true);
    }
}
