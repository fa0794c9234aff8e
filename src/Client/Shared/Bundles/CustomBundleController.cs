/*
 * Decides which choose-your-own bundle the player is offered, remembers what they have seen and
 * bought of it, and leads them to its popup from the lobby. Available is the gate that the auto
 * show, the lobby entry and the popup action share; it is worked out anew at each read, so it can
 * turn null between two of them. Purchases and the seen mark live in DuzuCache under keys for each
 * player, and the purchases decide in turn which item stands for each option. The tracking methods
 * build their names from the same options that the popup shows.
 */
namespace Duzu;

/// <summary>A bundle of which the player chooses a part.</summary>
public sealed class CustomBundleController : AbstractController<CustomBundleController>
{
    private const string StatsKingdom = "custom_bundle_lobby", EmojiPack = "emojiPack", EmojiPrefix = "emoji_pack_";

    /// <summary>
    /// The last bundle counted by TrackLobbyButtonVisible. It is held in memory only, not in the
    /// cache.
    /// </summary>
    private string lastTracked_ = "";

    /// <summary>Told when the player has seen the bundle for the first time.</summary>
    public News InteractionChanged { get; } = new();

    /// <summary>The first bundle to choose from that the player can buy; null for none.</summary>
    public BundlePackData? Available =>
        BundleController.Instance.At(BundleMeta.CustomBundle).FirstOrDefault(pack => BundleController.Instance.CanBuy(pack) && HasEnoughUnownedOptions(pack));

    /// <summary>The first thing of an option that the player lacks, or has bought in this bundle; null when there is none.</summary>
    public static BundleItem? ResolveSelectableItem(BundlePackData pack, BundleItem option)
    {
        // An option has several candidates so that owned ones can be passed over. With A owned
        // from elsewhere and B not owned, the result is B. Once B is bought here it is owned too,
        // but its key is in the purchases, so the option stays on B instead of moving on to a
        // third candidate.
        var bought = GetPurchaseState(pack.BundleId).PurchasedItems;
        // Both keys are tried because the popup sends SelectionType and SelectionId to the
        // checkout, and these may differ from the item's own type and id.
        return option.Candidates.FirstOrDefault(item => !item.IsOwned() || bought.Contains(GetItemKey(item.Type, item.GetId()))
            || bought.Contains(GetItemKey(item.SelectionType, item.SelectionId)));
    }

    /// <summary>
    /// Options without a result are dropped, so there can be fewer entries than the pack has
    /// options. The order stays that of the pack.
    /// </summary>
    public static IEnumerable<BundleItem> OptionsOf(BundlePackData pack) =>
        (pack.SelectableItems?.Options ?? []).Select(option => ResolveSelectableItem(pack, option)).OfType<BundleItem>();

    /// <summary>
    /// Items bought here are still among the options but don't count. With 2 required and 3
    /// options, one bought leaves 2 and the bundle is still offered; two bought leave 1 and it is
    /// not. A required count of zero gives false.
    /// </summary>
    public static bool HasEnoughUnownedOptions(BundlePackData pack) =>
        pack.SelectableItems is { RequiredCount: > 0 and var required }
            && OptionsOf(pack).Count(item => item.GetId().Length > 0 && !item.IsOwned()) >= required;

    /// <summary>
    /// Only one id is remembered, so a bundle with another id counts as not seen.
    /// </summary>
    public static bool HasInteracted(BundlePackData pack) => DuzuCache.CustomBundleInteractedId == pack.BundleId;

    public void MarkInteracted(BundlePackData pack)
    {
        if (pack.BundleId.Length == 0 || HasInteracted(pack)) return;
        // Stored before listeners are told, so that those who ask HasInteracted in response get
        // the new answer.
        DuzuCache.CustomBundleInteractedId = pack.BundleId;
        InteractionChanged.Tell();
    }

    /// <summary>What the player has bought of a bundle; empty when the device remembers another player or another bundle.</summary>
    public static CustomBundlePurchaseState GetPurchaseState(string bundleId) =>
        DuzuCache.CustomBundlePurchaseState is { } state && state.Pid == DuzuCache.Pid && state.BundleId == bundleId
            ? state
            : new() { Pid = DuzuCache.Pid, BundleId = bundleId };

    /// <summary>Notes that the server has given what was chosen.</summary>
    public static void MarkItemsPurchased(string packageId, BundleSelectionContext? selection)
    {
        // Does nothing for a purchase without a selection, for an unknown package, or for a pack
        // without a bundle id.
        if (selection == null || BundleController.Instance.Find(packageId) is not { BundleId.Length: > 0 } pack) return;
        // Except also removes repeats within the selection, so each key is added once, even when
        // the same purchase is reported twice.
        var state = GetPurchaseState(pack.BundleId);
        var items = selection.SelectedItems.Where(item => item is { Type.Length: > 0, ItemId.Length: > 0 }).Select(item => GetItemKey(item.Type, item.ItemId))
            .Except(state.PurchasedItems).ToArray();
        if (items.Length == 0) return;
        state.PurchasedItems.AddRange(items);
        // GetPurchaseState may have made a new record that the cache doesn't hold yet; without
        // this assignment the purchase would be forgotten.
        DuzuCache.CustomBundlePurchaseState = state;
    }

    /// <summary>
    /// The format of the stored purchases. Changing it would make keys already in the cache match
    /// nothing.
    /// </summary>
    public static string GetItemKey(string type, string id) => $"{type}:{id}";

    public static void TrackButton(string action, string source) => TW.StatsController.CountV2("button", 1, StatsKingdom, action, source);
    public static void TrackPopupClose(BundlePackData pack) => TW.StatsController.CountV2("popup", 1, StatsKingdom, "close", GetStatsBundleId(pack));

    /// <summary>Counts for statistics that the lobby shows a button to the bundle, once for each bundle.</summary>
    public void TrackLobbyButtonVisible(BundlePackData pack)
    {
        if (lastTracked_ == GetStatsBundleId(pack)) return;
        lastTracked_ = GetStatsBundleId(pack);
        TW.StatsController.CountV2("button_state", 1, StatsKingdom, "visible", "lobby", lastTracked_);
    }

    public static TrackingData GetPopupTrackingData(BundlePackData pack) => new()
    {
        kingdom = StatsKingdom, class_ = GetStatsBundleId(pack), family = GetDisplayedItems(pack),
    };

    private static string GetStatsBundleId(BundlePackData pack) => $"{pack.BundleId}_{pack.PackageId}";
    private static string GetDisplayedItems(BundlePackData pack) =>
        string.Join('_', OptionsOf(pack).Where(item => item.GetId().Length > 0).Select(GetStatsItem));
    private static string GetStatsItem(BundleItem item) => $"{GetStatsItemType(item.Type)}_{GetStatsItemId(item.Type, item.GetId())}";
    private static string GetStatsItemType(string type) => type == EmojiPack ? "emoji" : type;
    /// <summary>
    /// Takes the prefix off emoji packs only: emoji_pack_7 becomes 7, and GetStatsItem then gives
    /// emoji_7.
    /// </summary>
    private static string GetStatsItemId(string type, string id) =>
        type == EmojiPack && id.StartsWith(EmojiPrefix, StringComparison.Ordinal) ? id[EmojiPrefix.Length..] : id;

    public static void TrackItemSelected(BundleItem item)
    {
        if (item.GetId().Length > 0) TW.StatsController.CountV2("button", 1, StatsKingdom, "item_select", "popup", GetStatsItem(item));
    }
}

/// <summary>Shows the bundle by itself once, unless the player has found it before.</summary>
public sealed class CustomBundleLobbyAutoShow : ILobbyAutoShow
{
    private BundlePackData? pack_;

    public int GetPopUpId() => POPUPS.CUSTOM_BUNDLES_POPUP;
    public int GetPriority() => 400;
    public bool Sells => true;
    /// <summary>
    /// Also stores the pack for GetPopUp and OnShowComplete, so it has to be called before them.
    /// The assignment stands first so that HasInteracted gets a pack that isn't null.
    /// </summary>
    public bool CanShow() => (pack_ = CustomBundleController.Instance.Available) != null && !CustomBundleController.HasInteracted(pack_);

    public void GetPopUp(Action<SceneObject?> onLoaded) => onLoaded(pack_ != null ? CustomBundlesPopup.Create(pack_) : null);

    public void OnShowComplete(bool shown)
    {
        // A popup that wasn't shown leaves the bundle unseen, so it can still be offered by itself
        // later.
        if (shown && pack_ != null) CustomBundleController.Instance.MarkInteracted(pack_);
    }
}

public sealed class ActionShowCustomBundlePopup : PopupAction
{
    public static ActionShowCustomBundlePopup Create() => new();

    public override void Start()
    {
        // The checks run from left to right, so no popup is created outside the lobby or when
        // there is no bundle to sell.
        if (PersistentLobbyComponent.Exists() && CustomBundleController.Instance.Available is { } pack && CustomBundlesPopup.Create(pack) is { } popup)
            PopupController.Instance.ShowPopup(popup, statOverride: CustomBundleController.GetPopupTrackingData(pack));
    }
}

public sealed class CustomBundleFeature : Feature
{
    public override IEnumerable<object> Rows => [customBundleEntry_];

    /// <summary>
    /// Everything that changes is a lambda, so the entry can be made once and still asks for the
    /// current bundle each time. In IsThere a lobby that doesn't exist yet counts as not blocking.
    /// </summary>
    private static readonly LobbyEntry customBundleEntry_ = new()
    {
        Name = "custom_bundle", Place = LobbyPlace.Offer, FeatureSprite = "Art/bundle", TitleText = "CUSTOM_BUNDLE", Colour = "berry",
        News = () => CustomBundleController.Instance.Available is { } pack && !CustomBundleController.HasInteracted(pack)
            ? new(pack.BundleId, "CUSTOM_BUNDLE_NEWS")
            : null,
        // Newcomers are shown where to begin, and nothing else.
        IsThere = () => CustomBundleController.Instance.Available != null
            && ActionController.NullableInstance?.GetLobbyComponentHolder()?.GetLobbyComponent() is not { IsBlockingLobbyPointerFtue: true },
        SecondsLeft = () => CustomBundleController.Instance.Available is { } pack ? BundleController.Instance.SecondsLeft(pack) : 0,
        OnCardClick = ShowCustomBundlePopup,
        Shown = () =>
        {
            // In the list of all events it's one of many.
            if (!PopupController.Instance.IsActive(POPUPS.EVENT_HUB_POPUP) && CustomBundleController.Instance.Available is { } pack)
                CustomBundleController.Instance.TrackLobbyButtonVisible(pack);
        },
    };

    private static void ShowCustomBundlePopup()
    {
        CustomBundleController.TrackButton("show", "lobby");
        // Marked before the popup opens, which ends the entry's news and keeps
        // CustomBundleLobbyAutoShow from offering the same bundle again.
        if (CustomBundleController.Instance.Available is { } pack) CustomBundleController.Instance.MarkInteracted(pack);
        ActionShowCustomBundlePopup.Create().RunAction();
    }
}

public static partial class DuzuCache
{
    /// <summary>The bundle to choose from that the player has had before their eyes.</summary>
    public static string CustomBundleInteractedId { get => customBundleInteractedId_.Value; set => customBundleInteractedId_.Value = value; }
    private static readonly CacheValue<string> customBundleInteractedId_ = Text(PerPlayer(CacheKeys.CUSTOM_BUNDLE_INTERACTED_ID));

    /// <summary>
    /// Null when nothing has been stored. Read it through GetPurchaseState, which also checks that
    /// the record belongs to this player and bundle.
    /// </summary>
    public static CustomBundlePurchaseState? CustomBundlePurchaseState
    {
        get => customBundlePurchaseState_.Value;
        set => customBundlePurchaseState_.Value = value;
    }
    private static readonly CacheValue<CustomBundlePurchaseState?> customBundlePurchaseState_ =
        Record<CustomBundlePurchaseState>(PerPlayer(CacheKeys.CUSTOM_BUNDLE_PURCHASE_STATE));
}
