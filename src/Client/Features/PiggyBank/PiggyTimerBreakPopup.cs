/*
 * Offers the player the hammer in a popup, and decides when the lobby brings that popup up by
 * itself. The auto show reads the pig's timer and fill from PiggyController and remembers earlier
 * showings in two DuzuCache flags: CanShow clears a flag once its occasion is past, and
 * OnShowComplete sets one after a real showing. The popup displays the same state and hands the
 * purchase on to the pig's own popup.
 */
namespace Duzu;

/// <summary>Leads to the hammer when the pig is full, or about to go.</summary>
public sealed class PiggyTimerBreakPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Picture Pig = null!;
    [Bound] private Label Plate = null!, Hint = null!, PiggyBalance = null!, PiggyTimerText = null!;
    [Bound] private SceneObject PiggyTimerLayer = null!;

    private static PiggyController Piggy => PiggyController.Instance;

    public void OnPopupEnable()
    {
        Pig.Art = Piggy.Art;
        Plate.UpdateTokenAndRefresh(Piggy.NameToken);
        PiggyBalance.Text = Utils.GetLocaleNumber(UserController.GetCurrentUser()!.PiggyWallet);
        Hint.UpdateTokenAndRefresh(Piggy.IsPiggyFull() ? "PIGGY_IS_FULL" : "PIGGY_LEAVES_TOKEN");
        ShowTime();
        Schedule(ShowTime, 1, 1);
        // The delay is 2 seconds for one variant and 0 otherwise; 0 fails the pattern, so the
        // close button then stays as it is.
        if (PiggyController.GetCloseBtnDelayTimeForPiggyFullPopUp() is not (> 0 and var wait)) return;
        PopupComponent.HideCloseButton();
        Schedule(() => PopupComponent.ShowCloseButton(true), wait);
    }

    public void OnPopupDisable() => CancelAll();

    private void ShowTime()
    {
        PiggyTimerLayer.SetActive(Piggy.GetPiggyTimerState == PiggyTimerState.ACTIVE);
        // Whole seconds, rounded down: 1,999 ms gives 1. The state can stay ACTIVE after the time
        // has run out, until the controller ends it in the lobby, so the value is held at 0.
        PiggyTimerText.Text = LobbyCard.TimeText(Math.Max(0, Piggy.GetResetRemainingTime / 1000));
    }

    private void OnClickBreakNow()
    {
        TW.StatsController.CountV2("button", 1, "piggy_break_lobby");
        Hide();
        Piggy.Open();
        // Open shows nothing when the online check fails, so there may be no popup here, and then
        // no purchase starts.
        PiggyController.GetPiggyBankPopupComponent()?.PaymentThroughPiggyPurchasePopup();
    }
}

/// <summary>Shows the offer to break the pig in the lobby: once on the pig's last day, and once on the day when it became full.</summary>
public sealed class PiggyBreakLobbyAutoShow : ILobbyAutoShow
{
    private const long Day = 90_000_000;

    private static PiggyController Piggy => PiggyController.Instance;

    private static bool IsLeaving => Piggy.GetPiggyTimerState == PiggyTimerState.ACTIVE && Piggy.GetResetRemainingTime < Day;
    private static bool IsLastDay => IsLeaving && !DuzuCache.PiggyResetPopupShown;
    /// <summary>
    /// A pig that only the local count has filled still has 0 as its time; the difference is then
    /// far beyond Day, and the offer waits for the server's time.
    /// </summary>
    private static bool IsNewlyFull =>
        Piggy.IsPiggyFull() && PiggyController.CanShowPiggyFullPopUpWithin24HrOfMaxingOut()
            && UserController.Instance.ServerNow - Piggy.TimeWhenPiggyMaxedOut < Day && !DuzuCache.PiggyResetPopupShownWithin24HrOfMaxingOut;

    public int GetPopUpId() => POPUPS.PIGGY_RESET_BREAK_POPUP;
    public int GetPriority() => 292;
    public bool Sells => true;

    public bool CanShow()
    {
        // Another pig may have come.
        if (!IsLeaving) DuzuCache.PiggyResetPopupShown = false;
        if (Piggy.TimeWhenPiggyMaxedOut == 0) DuzuCache.PiggyResetPopupShownWithin24HrOfMaxingOut = false;
        return Piggy.IsPiggyFeaturePresent() && (IsLastDay || IsNewlyFull);
    }

    public void OnShowComplete(bool shown)
    {
        if (!shown) return;
        TW.StatsController.CountV2("popup", 1, "piggy_full_lobby");
        DuzuCache.EnableLobbyPiggyRedDot = true;
        // IsLastDay must be read before its flag is set. When both occasions hold, only this flag
        // is used up, and the offer for the full pig can still come later.
        if (IsLastDay) DuzuCache.PiggyResetPopupShown = true;
        else DuzuCache.PiggyResetPopupShownWithin24HrOfMaxingOut = true;
    }
}
