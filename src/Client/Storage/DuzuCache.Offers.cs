namespace Duzu;

/// <summary>How often offers were shown.</summary>
public static partial class DuzuCache
{
    /// <summary>Times the early-payer purchase popup was shown.</summary>
    public static int EarlyPayerIapKey { get => earlyPayerIapKey_.Value; set => earlyPayerIapKey_.Value = value; }
    private static readonly CacheValue<int> earlyPayerIapKey_ = Number(PerPlayer(CacheKeys.EARLY_PAYER_PROPENSITY_IAP_KEY));

    /// <summary>Times the early-payer ads popup was shown.</summary>
    public static int EarlyPayerAdsKey { get => earlyPayerAdsKey_.Value; set => earlyPayerAdsKey_.Value = value; }
    private static readonly CacheValue<int> earlyPayerAdsKey_ = Number(PerPlayer(CacheKeys.EARLY_PAYER_PROPENSITY_ADS_KEY));

    /// <summary>Times the early-payer free-coins popup was shown.</summary>
    public static int EarlyPayerFreeCoinsGrantKey { get => earlyPayerFreeCoinsGrantKey_.Value; set => earlyPayerFreeCoinsGrantKey_.Value = value; }
    private static readonly CacheValue<int> earlyPayerFreeCoinsGrantKey_ = Number(PerPlayer(CacheKeys.EARLY_PAYER_PROPENSITY_FREE_REWARD_KEY));

    /// <summary>Name of the purchase popup last shown ("false" none).</summary>
    public static string lastShownIapPopup { get => lastShownIapPopup_.Value; set => lastShownIapPopup_.Value = value; }
    private static readonly CacheValue<string> lastShownIapPopup_ = Text(PerPlayer(CacheKeys.LAST_SHOWN_POPUP_IAP + "_"), "false");

    /// <summary>Number of purchase popups shown.</summary>
    public static int shownIapPopupCount { get => shownIapPopupCount_.Value; set => shownIapPopupCount_.Value = value; }
    private static readonly CacheValue<int> shownIapPopupCount_ = Number(PerPlayer(CacheKeys.LAST_POPUP_IAP_SHOWN_COUNT + "_"));

    /// <summary>Number of lobby visits.</summary>
    public static int LobbyVisitCount { get => lobbyVisitCount_.Value; set => lobbyVisitCount_.Value = value; }
    private static readonly CacheValue<int> lobbyVisitCount_ = Number("lobbyVisit", when: When.Positive);

    /// <summary>Lobby visit at which the offer pack was last shown.</summary>
    public static int OfferPackLastShownVisit { get => offerPackLastShownVisit_.Value; set => offerPackLastShownVisit_.Value = value; }
    private static readonly CacheValue<int> offerPackLastShownVisit_ = Number("offerPackLastShownVisit");

    /// <summary>Login sessions counted for offers.</summary>
    public static int loginSessionCountOffer { get => loginSessionCountOffer_.Value; set => loginSessionCountOffer_.Value = value; }
    private static readonly CacheValue<int> loginSessionCountOffer_ = Number("tw:t:loginSessionCountOffer");

    /// <summary>Placement counter of the referral popup.</summary>
    public static int ReferralPopupPlacement { get => referralPopupPlacement_.Value; set => referralPopupPlacement_.Value = value; }
    private static readonly CacheValue<int> referralPopupPlacement_ = Number(PerPlayer("tw:t:referralPopupPlacement"));

    /// <summary>Pick-your-items bundle last interacted with; null is written as empty text.</summary>
    public static string CustomBundleInteractedId { get => customBundleInteractedId_.Value; set => customBundleInteractedId_.Value = value; }
    private static readonly CacheValue<string> customBundleInteractedId_ = Text(PerPlayer(CacheKeys.CUSTOM_BUNDLE_INTERACTED_ID));
}
