namespace Duzu;

// Which bundles show themselves.
public sealed partial class BundleController
{
    private const string OfferType = "bundlePopup", LastShown = "lastShownTime";

    /// <summary>
    /// Whether offers are hard to close: they ask the player once more, and their close button appears late. Only an experiment switches that on.
    /// </summary>
    internal static bool IsInsistent => ExperimentController.Variant(ExperimentNames.INSISTENT_OFFERS) >= 2;

    /// <summary>The store's bundle that <see cref="CanShowSalePopup"/> last found; null for none.</summary>
    public BundlePackData? CurrentEligiblePopup { get; private set; }
    public BundlePackData? CurrentOfferBundlePackData { get; private set; }

    public void ResetCurrentPopupData() => CurrentEligiblePopup = null;
    public void ResetCurrentOfferPackData() => CurrentOfferBundlePackData = null;

    public bool CanShowSalePopup(bool byPassCondition) => (CurrentEligiblePopup = GetRandomFilteredBundleMeta(byPassCondition)) != null;

    /// <summary>Whether an offer pack may show itself: one on each visit to the lobby, and each once a day.</summary>
    public bool CanShowOfferPackBundlePopup() =>
        (CurrentOfferBundlePackData = DuzuCache.OfferPackLastShownVisit == DuzuCache.LobbyVisitCount
            ? null
            : GetEligibleOfferPackBundles().FirstOrDefault(pack => !isPopupShownForBundleId(pack.BundleId))) != null;

    /// <summary>The store's bundle that may show itself now; null for none. Only bundles with a background for their popup show themselves.</summary>
    /// <param name="byPassCondition">Whether it may be one that the player has seen today.</param>
    public BundlePackData? GetRandomFilteredBundleMeta(bool byPassCondition)
    {
        if (ExperimentController.Variant(ExperimentNames.BUNDLE_SALE_POPUP) < 2
            || ExperimentController.Variant(ExperimentNames.BUNDLE_POPUP_SURFACING) == 3 && UserController.GetCurrentUser() is { IsFirstLoginOfTheDay: true })
            return null;
        var packs = At(BundleShelf.Place).Where(pack => pack.PopupBg != 0 && CanBuy(pack) && (byPassCondition || !isPopupShownForBundleId(pack.BundleId)))
            .ToArray();
        return packs.Length == 0 ? null
            : ExperimentController.Variant(ExperimentNames.BUNDLE_SALE_POPUP_V2) >= 2 ? packs.MinBy(pack => pack.Priority)
            : packs[Random.Shared.Next(packs.Length)];
    }

    /// <summary>The offer packs that can be had, in their order; each is bought once.</summary>
    public IEnumerable<BundlePackData> GetEligibleOfferPackBundles() =>
        At(BundleMeta.OfferBundle).Where(pack => pack.PopupBg != 0 && GetBundlePackMetaDataForPackageId(pack.PackageId) is { TotalCount: 0 })
            .OrderBy(pack => pack.Priority);

    /// <summary>The offer pack that the lobby's tile is for.</summary>
    public BundlePackData? GetOfferPackbundleDataForLobby() => GetEligibleOfferPackBundles().FirstOrDefault();

    public static bool isPopupShownForBundleId(string bundleId) => Shown[bundleId].Int > 0;

    public static void MarkPopupShownForBundleId(string bundleId)
    {
        var shown = Shown;
        shown[bundleId] = 1;
        DuzuCache.SetOfferPopupFreq(shown, OfferType);
    }

    /// <summary>The record of the bundles that have shown themselves today, by the player's own calendar.</summary>
    private static JSONNode Shown
    {
        get
        {
            var shown = DuzuCache.GetOfferPopupFreq(OfferType);
            if (shown.IsObject && Utils.EpochUTC.AddSeconds(shown[LastShown].Long).ToLocalTime().Date >= Clock.UtcNow.ToLocalTime().Date) return shown;
            shown = JSONNode.Object();
            shown[LastShown] = Utils.SecondsNow();
            return shown;
        }
    }
}

public static partial class ExperimentNames
{
    /// <summary>The experiment with bundles that show themselves, from 2 on.</summary>
    public const string BUNDLE_SALE_POPUP = "duzu_bundle_sale_popup";
    /// <summary>The experiment that decides which of the store's bundles shows itself: from 2 on the most important one, otherwise any.</summary>
    public const string BUNDLE_SALE_POPUP_V2 = "duzu_bundle_sale_popup_v2";
    /// <summary>The experiment with the first visit of a day: 3 keeps bundles away from it.</summary>
    public const string BUNDLE_POPUP_SURFACING = "duzu_bundle_popup_surfacing_test";
    /// <summary>The experiment with offers that are hard to close, from 2 on. Nobody is in it.</summary>
    public const string INSISTENT_OFFERS = "duzu_insistent_offers";
    /// <summary>The experiment with offers for players who have run out of something, from 2 on.</summary>
    public const string TRIGGERED_OFFERS = "duzu_triggered_offers_v1";
}

public static partial class DuzuCache
{
    /// <summary>The visit to the lobby on which an offer pack has shown itself.</summary>
    public static int OfferPackLastShownVisit { get => offerPackLastShownVisit_.Value; set => offerPackLastShownVisit_.Value = value; }
    private static readonly CacheValue<int> offerPackLastShownVisit_ = Number(PerPlayer("offerPackLastShownVisit", wasShared: true));

    /// <summary>The name of the offer that was last shown between two games: the next time it's another one's turn.</summary>
    public static string LastShownIapPopup { get => lastShownIapPopup_.Value; set => lastShownIapPopup_.Value = value; }
    private static readonly CacheValue<string> lastShownIapPopup_ = Text(PerPlayer(CacheKeys.LAST_SHOWN_POPUP_IAP + "_"));

    /// <summary>How often an offer has stood between two games.</summary>
    public static int ShownIapPopupCount { get => shownIapPopupCount_.Value; set => shownIapPopupCount_.Value = value; }
    private static readonly CacheValue<int> shownIapPopupCount_ = Number(PerPlayer(CacheKeys.LAST_POPUP_IAP_SHOWN_COUNT + "_"));
}
