namespace Duzu;

/// <summary>Opens the season, while there is one.</summary>
public sealed class ActionShowTokkaraPassUI : AbstractAction
{
    private string source_ = "";
    private int tier_;

    /// <param name="source">The place where the player was, for statistics.</param>
    /// <param name="tier">The tier at which it opens; 0 for what can be taken next.</param>
    public static ActionShowTokkaraPassUI Create(string source, int tier = 0) => new() { source_ = source, tier_ = tier };
    public override bool IsQueueable() => false;
    public override void ForceStop() { }

    public override void Start()
    {
        if (!TokkaraPassController.Instance.IsTokkaraPassRunning() || PopupController.Instance.CreateAndGetPopup(POPUPS.TOKKARA_PASS_POPUP) is not { } popup)
            return;
        var season = popup.GetComponent<TokkaraPassEventPopup>()!;
        season.SetOpenSource(source_);
        PopupController.Instance.ShowPopup(popup);
        if (tier_ > 0) season.ScrollToCard(tier_);
    }
}

/// <summary>Shows all that a pass brings, and its price.</summary>
public sealed class ActionShowTokkaraPassPurchasePopup : AbstractAction
{
    private string calledFrom_ = "";
    private bool isDiamond_;

    public static ActionShowTokkaraPassPurchasePopup Create(string calledFrom, bool isDiamond) => new() { calledFrom_ = calledFrom, isDiamond_ = isDiamond };
    public override bool IsQueueable() => false;
    public override void ForceStop() { }

    public override void Start()
    {
        var pass = TokkaraPassController.Instance;
        // Who has the gold pass lacks only the other.
        var isDiamond = pass.IsDiamondFeatureActive() && (isDiamond_ || pass.IsTokkaraPassBought());
        if (!pass.IsOpen || PopupController.Instance.CreateAndGetPopup(pass.GetFeaturePurchasePopUp(isDiamond)) is not { } popup) return;
        var offer = popup.GetComponent<PassPurchasePopup>()!;
        offer.SetCalledFrom(isDiamond, calledFrom_);
        offer.OnPopupInitialize();
        PopupController.Instance.ShowPopup(popup);
    }
}
