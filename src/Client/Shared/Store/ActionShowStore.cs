namespace Duzu;

/// <summary>Opens the store at a section or a bundle, or where it begins.</summary>
public sealed class ActionShowStore : PopupAction
{
    private string currencyType_ = "", bundlePackId_ = "", source_ = "";

    /// <param name="currencyType">The name of a section, such as "coins" or "cash"; empty for where the store begins.</param>
    /// <param name="bundlePackId">The id in payments of a bundle to show; empty for none.</param>
    /// <param name="source">Where the player comes from, for statistics.</param>
    public static ActionShowStore Create(string currencyType = "", string bundlePackId = "", string source = "") => new()
    {
        currencyType_ = currencyType, bundlePackId_ = bundlePackId, source_ = source,
    };

    public override void Start()
    {
        if (Utils.CheckAndShowOfflinePopup()) return;
        TW.StatsController.CountV2("popup", 1, "store", "items", source_);
        ActionShowPopup.Create(POPUPS.STORE_POPUP_NEW, source: source_).RunAction();
        if (PopupController.Instance.GetPopup(POPUPS.STORE_POPUP_NEW, true)?.GetComponent<BuyPopupnew>() is not { } store) return;
        if (DuzuCache.ShowStoreHighlight)
        {
            DuzuCache.ShowStoreHighlight = false;
            ActionShowStoreHighlight.Create().RunAction();
        }
        if (bundlePackId_.Length > 0) store.ScrollToBundles(bundlePackId_);
        else if (currencyType_.Length > 0) store.ScrollTo(currencyType_);
    }
}

/// <summary>Brings the lobby's button to the store up to date, which stands out as long as there is something new.</summary>
public sealed class ActionShowStoreHighlight : LobbyAction
{
    public static ActionShowStoreHighlight Create() => new();

    protected override void Start(LobbyComponent lobby, LobbyHudComponent hud)
    {
        StoreController.Instance.Tell();
        TW.StatsController.CountV2("debug", 1, "store_new_animation", "", $"{DuzuCache.ShowStoreHighlight}");
    }
}
