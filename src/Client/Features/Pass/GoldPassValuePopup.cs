/*
 * Shows players what a pass would have brought by the tier they have reached, and leads to buying
 * one. The auto show loads the popup that Name picks, for gold or for diamond, and calls Init
 * before handing it on. Init needs a season to be present, as it reads it without a check. With
 * the diamond feature the button opens the offer of passes; otherwise it starts the purchase of
 * gold directly. The popup hides when a pass is activated.
 */
namespace Duzu;

/// <summary>The tiers from which on players hear what a pass would add.</summary>
public static class TOKKARA_PASS_MILESTONES
{
    public const int MILESTONE_10 = 10, MILESTONE_20 = 20, MILESTONE_30 = 30;
}

/// <summary>Tells how much a pass would have brought by now: the further the player has come, the more there is in the picture.</summary>
public sealed class GoldPassValuePopup : SeasonPopup
{
    [Bound] private Picture milestoneAssets = null!;
    [Bound] private NameInGold nameInGold = null!;
    [Bound] private Label AtOnce = null!;
    [Bound] private Button ActivateBtn = null!;
    private bool isWanted_;

    /// <summary>
    /// Both popups have to carry this component, since GetPopUp looks for it in whichever was
    /// loaded.
    /// </summary>
    internal static int Name => TokkaraPassController.Instance.IsDiamondFeatureActive() ? POPUPS.DIAMONDPASS_VALUE_POPUP : POPUPS.GOLDPASS_VALUE_POPUP;

    public void Init()
    {
        isWanted_ = false;
        var season = Pass.TokkaraPassData!;
        // The tier reached picks the picture: 19 gives 0, 20 and 29 give 1, and 30 or more gives
        // 2.
        Pass.ShowMilestone(milestoneAssets, season.CurrentMilestone switch
        {
            < TOKKARA_PASS_MILESTONES.MILESTONE_20 => 0,
            < TOKKARA_PASS_MILESTONES.MILESTONE_30 => 1,
            _ => 2,
        });
        nameInGold.Activate(Utils.TruncateString(UserController.GetCurrentUser()?.Name ?? "", 13), season.isDiamondFeatureActive ? "diamond" : "gold");
        // Counts one for each tier, and two when the diamond feature is active and isPaidUser is
        // false: at tier 12 that makes 24, otherwise 12.
        AtOnce.UpdateTokenAndRefresh("PASS_AT_ONCE", ("NUM", $"{season.CurrentMilestone * (season.isDiamondFeatureActive && !season.isPaidUser ? 2 : 1)}"));
        // The price is put on the button just where pressing it buys at once; with the diamond
        // feature it opens an offer first.
        if (!season.isDiamondFeatureActive) ActivateBtn.Label!.UpdateTextAndRefresh(Pass.GetPriceForTokkaraPass().Price);
        TW.StatsController.CountV2("popup", 1, "goldpass_value_popup", "show");
    }

    public override void OnPopupEnable()
    {
        base.OnPopupEnable();
        Follow(Pass.OnTokkaraPassActivated, OnTokkaraPassActivated);
    }

    public override void OnPopupDisable()
    {
        base.OnPopupDisable();
        if (!isWanted_) TW.StatsController.CountV2("button", 1, "goldpass_value_popup", "close");
        TW.StatsController.CountV2("popup", 1, "goldpass_value_popup", "hide");
    }

    private void OnTokkaraPassActivated(TokkaraPassData season) => Hide();

    /// <summary>Leads to the pass; where there are two, both are shown first.</summary>
    private void OnClickBuyNow()
    {
        // Keeps OnPopupDisable from counting a close, so it must be set before the popup hides.
        isWanted_ = true;
        Pass.LogPackageId("tp_value");
        if (Pass.IsDiamondFeatureActive())
        {
            ActionShowTokkaraPassPurchasePopup.Create("diamond_value_popup", false).RunAction();
            return;
        }
        var package = Pass.TokkaraPassData!.PriceOf(SEASONREWARDS.GOLD).pkgId;
        TW.StatsController.CountV2("button", 1, "goldpass_value_popup", "buy_now", package);
        Pass.PurchasedFrom = "goldpass_value_popup";
        Hide();
        PaymentController.Instance.Purchase(package, "GoldPassValuePopup");
    }
}

/// <summary>Lets the popup come after a game for whoever has come far without a pass.</summary>
public sealed class GoldPassValueLobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => GoldPassValuePopup.Name;
    public int GetPriority() => 0;
    public bool Sells => true;
    public bool CanShow() => Match.Last.Initialized && TokkaraPassController.Instance.CanShowValuePopUp();

    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), popup =>
    {
        popup?.GetComponent<GoldPassValuePopup>()!.Init();
        onLoaded(popup);
    });

    public void OnShowComplete(bool shown)
    {
        // Kept under a key of player and season, so each season has its own time.
        if (shown) DuzuCache.GoldPassValuePopUpLastShown = Utils.SecondsNow();
    }
}
