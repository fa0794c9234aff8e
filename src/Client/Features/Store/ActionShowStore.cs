namespace Duzu;

/// <summary>Opens the store at a section, or where it begins.</summary>
public sealed class ActionShowStore : PopupAction
{
    private string section_ = "", source_ = "";

    /// <param name="section">"coins", "cash", or as sections and bundles are called.</param>
    /// <param name="source">Where the player comes from, for statistics.</param>
    public static ActionShowStore Create(string section = "", string source = "") => new() { section_ = section, source_ = source };

    public override void Start()
    {
        if (Utils.CheckAndShowOfflinePopup()) return;
        TW.StatsController.CountV2("popup", 1, "store", "items", source_);
        ActionShowPopup.Create(POPUPS.STORE_POPUP_NEW, source: source_).RunAction();
        if (section_.Length > 0) PopupController.Instance.GetPopup(POPUPS.STORE_POPUP_NEW, true)?.GetComponent<BuyPopupnew>()?.ScrollTo(section_);
    }
}
