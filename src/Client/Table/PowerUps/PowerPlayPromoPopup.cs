/*
 * Shows the offer of power play or its remaining time, drawing its state from PowerPlayController
 * at each refresh. Opening follows two signals and starts a clock. One signal redraws price and
 * buttons; the other, for activation, plays the emblems and, where power play is paid for,
 * schedules the closing. The clock also closes the popup once the feature isn't active any more,
 * and disabling the popup cancels what is scheduled.
 */
namespace Duzu;

/// <summary>
/// Says what power play is and what it costs, and then how long it runs. Once it has been bought, the popup has done its part and goes by itself.
/// </summary>
public sealed class PowerPlayPromoPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float Jump = 60, JumpTime = .18f, Beat = .12f, StaysAfterPurchase = 5.2f;

    [Bound] private Label activatedText = null!, activatedTimer = null!, priceText = null!;
    [Bound] private SceneObject cashIcon = null!, multiRollImg = null!, freeLayer = null!;
    [Bound] private Button BuyBtn = null!, letsGoBtn = null!;
    [Bound] private Frame[] Emblem = [];
    /// <summary>When the popup was opened, in seconds since 1970.</summary>
    private long ppEnableTimer;

    private static PowerPlayController Power => PowerPlayController.Instance;

    public void OnPopupEnable()
    {
        PopupController.PowerDebugStat("popup", 1, "OnPopupEnable");
        Follow(Power.OnActivateButtonClicked, OnActivateHandler);
        ppEnableTimer = Utils.SecondsNow();
        multiRollImg.SetActive(MultiRollController.IsMultirollEnabled);
        UpdateUiData();
        Follow(Power.UpdateInGameBtnImage, UpdateUiData);
        // The first tick comes without delay, so the popup closes at once if the feature isn't
        // active when it opens.
        Schedule(UpdateTimerText, 0, 1);
    }

    public void OnPopupDisable()
    {
        Count("popup", 0, "hide", $"{Utils.SecondsNow() - ppEnableTimer}");
        TW.StatsController.CountV2("popup", 1, "hide", PowerPlayController.Phylum, "", "lobby");
        // Without this, the clock or the closing after a purchase could still call HidePopup on a
        // hidden popup, and count another close.
        CancelAll();
    }

    private static void Count(string counter, int count, string what, string detail = "") =>
        TW.StatsController.CountV2(counter, count, what, "powerup_booster", detail, SceneController.Instance.isGameScene() ? "game" : "lobby");

    private void UpdateUiData()
    {
        UpdateBuyButtonData();
        UiState();
    }

    private void UpdateBuyButtonData()
    {
        cashIcon.SetActive(Power.IsFreePowerUpPaid);
        priceText.UpdateTextAndRefresh(Utils.GetLocaleNumber(Power.GetFreePowerUpPrice));
    }

    /// <summary>Shows the buttons. Free power play begins by itself: there is nothing to decide, and one button closes the popup.</summary>
    private void UiState()
    {
        // Free power play shows only the button that closes the popup. Paid power play has the
        // close button instead, with the buy button until it runs. The "show" statistic is counted
        // at each refresh, so one opening can count several times.
        var (runs, isPaid) = (Power.IsRewardCollected(), Power.IsFreePowerUpPaid);
        Count("popup", 1, "show", $"{Power.GetFreePowerUpPrice}");
        letsGoBtn.Object.SetActive(!isPaid);
        GetComponent<PopupComponent>()!.CloseButton!.Object.SetActive(isPaid);
        BuyBtn.Object.SetActive(isPaid && !runs);
        freeLayer.SetActive(runs);
        activatedText.Object.SetActive(!runs);
        Power.UpdateSubHeaderText(activatedText, "POWER_PLAY_RULES");
    }

    private void UpdateTimerText()
    {
        if (!Power.IsFeatureFreePowerUpActive()) HidePopup();
        else activatedTimer.UpdateTextAndRefresh(LobbyCard.TimeText(Power.GetCurrentTimeLeft()));
    }

    private async Task OnBuyButtonClicked()
    {
        // Nothing on screen is changed here: the popup reacts through the signals followed in
        // OnPopupEnable.
        if (!Utils.CheckAndShowOfflinePopup()) await Power.BuyActivateRewards(BuyBtn);
    }

    private void OnActivateHandler()
    {
        UpdateTimerText();
        ActivateAnimationHandler();
        // Free power play schedules no closing, so the popup stays until the player closes it or
        // the feature ends.
        if (Power.IsFreePowerUpPaid) Schedule(HidePopup, StaysAfterPurchase);
    }

    private void ActivateAnimationHandler()
    {
        // The emblems jump one after another in array order. The third (index 2) waits 2 × 0.12 =
        // 0.24 s, rises 60 in 0.18 s and falls as far, ending at 0.6 s. The two moves cancel out,
        // so each emblem lands where it started.
        foreach (var (i, emblem) in Emblem.Index())
            new Sequence().Wait(i * Beat).Append(emblem.MoveBy(new(0, Jump), JumpTime).Ease(Ease.OutQuad))
                .Append(emblem.MoveBy(new(0, -Jump), JumpTime).Ease(Ease.InQuad)).Target(emblem);
    }

    private void LetsGoButtonClicked()
    {
        SoundManager.Instance.PlayClickSound();
        HidePopup();
    }

    private void PlayOnlineGame()
    {
        SoundManager.Instance.PlayClickSound();
        // Offline, the popup stays open and no "play" is counted.
        if (Utils.CheckAndShowOfflinePopup()) return;
        Count("button", 1, "play");
        HidePopup();
        ActionShowOnlineGamePopup.CreateOnline(GameType.NONE, RuleType.NONE).RunAction();
    }

    private void HidePopup()
    {
        Count("button", 0, "close");
        Hide();
    }
}
