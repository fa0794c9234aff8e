/*
 * Runs the wheel screen: opening it picks a wheel, and Refresh then sets texts and buttons from
 * the controller's state for type_, once a second and after changes. A spin first asks the server,
 * then turns the wheel to the field it named, and ends in the congratulation layer; isBusy_ spans
 * that path and holds Refresh back. Switching wheels changes type_ at once, but the wheel's
 * picture only after the old one has slid out. Arrange derives the wheel's resting place from the
 * frame, so it has to run before a wheel slides in.
 */
using System.Numerics;
using Vantor;

namespace Duzu;

/// <summary>Two wheels, one of them shown at a time, and below it the ways to get another turn.</summary>
public sealed class LuckySpinnerPopup : PopupBase, IPopupEnable, IPopupDisable
{
    /// <summary>The chance in a hundred turns below which a prize is celebrated.</summary>
    private const double Rare = 5;
    /// <summary>
    /// Above and Below are the heights kept free in the narrow layout, Beside the width kept free
    /// in the broad one. ToHub is the way from the wheel's top to the middle of the rays at scale
    /// 1.
    /// </summary>
    private const float SlideTime = .35f, Margin = 48, Above = 210, Below = 524, Beside = 768, ToHub = 625;

    [Bound] private SpinnerWheelSystem currentSpinner = null!;
    [Bound] private Label Header = null!, LineText = null!, TaskText = null!, TaskCountText = null!, OtherName = null!;
    [Bound] private Picture Ticket = null!, OtherPicture = null!;
    [Bound] private ReddotNotif OtherTurns = null!;
    [Bound]
    private Button BackButton = null!, InfoButton = null!, OtherButton = null!, TaskLayer = null!, SpinButton = null!, WatchAd = null!,
        PurchaseButton = null!, WaitButton = null!;
    [Bound] private Frame Rays = null!;

    private SpinnerType type_;
    /// <summary>
    /// hasAsked_ remembers that the current end of the golden wait has already led to a request.
    /// </summary>
    private bool isBusy_, hasAsked_;

    private static LuckySpinnerController Spinner => LuckySpinnerController.Instance;
    private WheelReward[] Shown => Spinner.FieldsOf(type_);
    private SpinnerType Other => type_ == SpinnerType.normalSpinner ? SpinnerType.goldSpinner : SpinnerType.normalSpinner;

    /// <summary>
    /// A prize not yet collected counts as ready even with no turns left, because the same button
    /// collects it.
    /// </summary>
    private static bool IsReady(SpinnerType type) => Spinner.HasPrize(type) || Spinner.TurnsOn(type) > 0;

    public void OnPopupEnable()
    {
        currentSpinner.Object.SetActive(true);
        // The wheel must be chosen before the lines below, which all read type_.
        CheckAndSetSpinner();
        TW.StatsController.CountV2("popup", 1, $"{type_}", "show");
        if (Shown.Length == 0) LuckySpinnerController.CountMissingConfig(nameof(SetSpinnerData));
        if (!IsGold && !IsReady(type_) && !HasClips) TW.StatsController.CountV2("button", 1, "ad_not_available", $"{type_}");
        // Cleared before SetBusy, whose Refresh reaches AskForGold, so each opening may ask the
        // server anew.
        hasAsked_ = false;
        SetBusy(false);
        // Closing in the middle of a slide may have left the wheel away from its place.
        Arrange();
        Follow(Spinner.Changed, SetSpinnerData);
        SetSpinnerData();
        SoundManager.Instance.StopMusic();
        Schedule(Refresh, 1, 1);
        // A prize left over from an earlier turn is offered without a press.
        if (Spinner.HasPrize(type_)) Schedule(SetCongratulationLayer, SlideTime);
    }

    /// <summary>Shows the wheel that the lobby shows.</summary>
    private void CheckAndSetSpinner() => type_ = Spinner.GoldSpinnerEnabled ? SpinnerType.goldSpinner : SpinnerType.normalSpinner;

    public void OnPopupDisable()
    {
        CancelAll();
        // A closed popup lives on unseen: nobody hears the wheel in the lobby.
        currentSpinner.Object.SetActive(false);
        SoundManager.Instance.PlayBGMusic();
        TW.StatsController.CountV2("popup", 1, $"{type_}", "hide");
    }

    private void SetSpinnerData()
    {
        currentSpinner.SetData(Shown, type_);
        // playIdelAnim cancels what the wheel has scheduled and hides its shade, so new data
        // arriving during a turn must not start it.
        if (!isBusy_) currentSpinner.playIdelAnim();
        Refresh();
    }

    private bool IsGold => type_ == SpinnerType.goldSpinner;
    private static bool HasClips => AdsController.Instance.IsVideoAvailable(LuckySpinnerController.Clips);

    private void Refresh()
    {
        // What was won isn't told before the wheel stands still.
        if (isBusy_) return;
        AskForGold();
        Header.UpdateTokenAndRefresh(IsGold ? "LS_GOLDEN_WHEEL_TEXT" : "LS_LUCKY_WHEEL_TEXT");
        CheckAndSetButtons();
        CheckAndSetTimer();
        CheckAndShowTasks();
        OtherPicture.Art = IsGold ? "Art/spin-wheel" : "Art/spin-wheel-gold";
        OtherName.UpdateTokenAndRefresh(IsGold ? "LS_LUCKY_WHEEL_TEXT" : "LS_GOLDEN_WHEEL_TEXT");
        // A prize still to be collected counts as one more: two turns and a prize show 3.
        OtherTurns.UpdateNum(Spinner.TurnsOn(Other) + (Spinner.HasPrize(Other) ? 1 : 0));
    }

    /// <summary>Asks the server, once, whether a golden turn can be bought again when the wait for it is over.</summary>
    private void AskForGold()
    {
        // True on every refresh from the end of the wait until a purchase is possible or a new
        // wait runs.
        var isDue = IsGold && Spinner.LuckySpinnerUserData.goldSpinnerPurchaseLeft == 0 && Spinner.GetSpinnerRemaingTimeGoldSpinner() == 0;
        if (isDue && !hasAsked_) Log.Watch(Spinner.OnCollectLuckySpinnerReward());
        // Keeping isDue here makes one request per wait: the first due refresh asks, the next ones
        // find true, and a refresh that isn't due arms it again.
        hasAsked_ = isDue;
    }

    private void CheckAndSetButtons()
    {
        var isReady = IsReady(type_);
        SpinButton.Label!.UpdateTokenAndRefresh(Spinner.HasPrize(type_) ? "COLLECT_TEXT" : "SPINNER_SPIN");
        SpinButton.Object.SetActive(isReady);
        // Of spin, clip, purchase and wait, one button shows: a ready wheel gets spin, the normal
        // one a clip if there is one, the golden one a purchase if any is left.
        WatchAd.Object.SetActive(!isReady && !IsGold && HasClips);
        PurchaseButton.Object.SetActive(!isReady && IsGold && Spinner.LuckySpinnerUserData.goldSpinnerPurchaseLeft > 0);
        PurchaseButton.Label!.UpdateTextAndRefresh(BundleController.PriceOf(Spinner.GoldPack, Spinner.GoldPrice));
        // Reads the states set just above, so it has to come after them.
        WaitButton.Object.SetActive(!isReady && !WatchAd.Object.ActiveSelf && !PurchaseButton.Object.ActiveSelf);
        // The golden wheel counts down its own wait while that is above zero, and otherwise the
        // wait for the free turn.
        WaitButton.Label!.UpdateTokenAndRefresh("SPINNER_AGAIN_IN",
            Named("TIME", LobbyCard.TimeText(IsGold && Spinner.GetSpinnerRemaingTimeGoldSpinner() is > 0 and var untilGold
                ? untilGold
                : Spinner.GetSpinnerRemaingTime())));
    }

    /// <summary>Shows how many turns there are or can be bought, or when the next free one comes.</summary>
    private void CheckAndSetTimer()
    {
        var (turns, untilFree) = (Spinner.TurnsOn(type_), Spinner.GetSpinnerRemaingTime());
        Ticket.Art = IsGold ? "Art/ticket-spin-gold" : "Art/ticket-spin";
        // The first case that fits wins. On the normal wheel, 2 turns show the number 2, while 1
        // turn with no wait running shows SPINNER_FREE. With 0 turns and a wait, the countdown
        // needs a clip to be available, or else SPINNER_FREE shows again.
        var (token, value) = turns > 0 && (IsGold || turns > 1 || untilFree > 0) ? ("SPINNER_TURNS", Named("NUM", $"{turns}"))
            : IsGold ? ("LS_PURCHASE_LEFT_TOKEN", Named("NUM", $"{Spinner.LuckySpinnerUserData.goldSpinnerPurchaseLeft}"))
            : untilFree > 0 && HasClips ? ("LS_NEXT_FREE_SPIN_TIMER_TOKEN", Named("TIME", LobbyCard.TimeText(untilFree)))
            : ("SPINNER_FREE", null);
        LineText.UpdateTokenAndRefresh(token, value);
    }

    private void CheckAndShowTasks()
    {
        var done = Spinner.LuckySpinnerUserData.tasks.taskProgress;
        // Tasks earn a free turn, so they show on the normal wheel alone, while a wait runs and
        // some are still undone.
        TaskLayer.Object.SetActive(!IsGold && Spinner.GetSpinnerRemaingTime() > 0 && done < Spinner.TaskCount);
        TaskText.UpdateTokenAndRefresh("LS_GET_FREE_SPIN_TOKEN", Named("NUM", $"{Spinner.TaskCount}"));
        TaskCountText.Text = $"{done} / {Spinner.TaskCount}";
    }

    private static Dictionary<string, string> Named(string name, string value) => new() { [name] = value };

    /// <summary>Locks the way out while the wheel turns.</summary>
    private void SetBusy(bool isBusy)
    {
        // Set before Refresh, which returns early when busy; on release the same call catches up
        // on what was held back.
        isBusy_ = isBusy;
        SetUsable(!isBusy);
        Refresh();
    }

    private void SetUsable(bool isUsable)
    {
        foreach (var button in new[] { BackButton, InfoButton, OtherButton, TaskLayer, SpinButton }) button.Interactable = isUsable;
    }

    private async Task OnSpinClick()
    {
        if (isBusy_) return;
        SoundManager.Instance.PlayClickSound();
        // An open prize is collected before another turn is asked for, and this needs no check for
        // being offline.
        if (Spinner.HasPrize(type_))
        {
            SetCongratulationLayer();
            return;
        }
        // Checked before SetBusy, so leaving here has nothing to unlock.
        if (Utils.CheckAndShowOfflinePopup()) return;
        SetBusy(true);
        Utils.ShowSpinner(SpinButton.Object);
        // When the popup has been closed and opened again, it offers the prize by itself.
        var showing = PopupComponent.Showing;
        try
        {
            LuckySpinnerResponse? turn;
            try { turn = await Spinner.OnLuckySpinnerSpins(type_); }
            finally { Utils.HideSpinner(SpinButton.Object, changeDisableState: false); }
            // No answer means no turn; the outer finally unlocks the popup.
            if (turn == null) return;
            // Lasts until the wheel has stopped and its field has been on view for a moment.
            await currentSpinner.Spin(turn.spinWinIndex);
            if (!showing.IsOpen) return;
            // A chance of 5 still gets confetti, while 5.1 and 0 don't. An index outside the wheel
            // gives null and so none either.
            if (Shown.ElementAtOrDefault(turn.spinWinIndex)?.chance is > 0 and <= Rare)
                ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
            SetCongratulationLayer();
        }
        finally
        {
            // After closing, the state belongs to the next opening, which resets it itself;
            // unlocking here could break into a turn begun there.
            if (showing.IsOpen) SetBusy(false);
        }
    }

    private void SetCongratulationLayer() => Spinner.CheckAndShowCongratualionLayer(type_);

    /// <summary>
    /// Pressing the wheel stands in for the spin button, but only while that is shown and usable,
    /// so nothing happens during a slide.
    /// </summary>
    private void OnWheelPressed()
    {
        if (isBusy_) currentSpinner.Hurry();
        else if (SpinButton is { Interactable: true, Object.ActiveSelf: true }) SpinButton.Click();
    }

    public override bool OnBack()
    {
        // Hurry does nothing before the wheel has begun to turn or when less than a field is left.
        if (isBusy_) currentSpinner.Hurry();
        return isBusy_;
    }

    private async Task OnOtherPressed()
    {
        SoundManager.Instance.PlayClickSound();
        type_ = Other;
        // Texts and buttons change at once, while the old wheel is still sliding out.
        Refresh();
        await SwitchSpinnerAnimation();
    }

    private async Task SwitchSpinnerAnimation()
    {
        SetUsable(false);
        var wheel = currentSpinner.Frame;
        await wheel.MoveAnchored(wheel.AnchoredPosition + new Vector2(Frame.Width, 0), SlideTime).Ease(Ease.InQuad);
        // If closed meanwhile, the buttons stay locked until OnPopupEnable frees them and places
        // the wheel again.
        if (!IsRunning) return;
        // The wheel is out of view now, so nobody sees its fields change.
        SetSpinnerData();
        Arrange();
        var home = wheel.AnchoredPosition;
        // Starts one frame width left of home, so the new wheel comes in from the side opposite to
        // where the old one left.
        wheel.AnchoredPosition -= new Vector2(Frame.Width, 0);
        await wheel.MoveAnchored(home, SlideTime).Ease(Ease.OutBack);
        SetUsable(true);
    }

    private void OnWatchAdClick()
    {
        SoundManager.Instance.PlayClickSound();
        if (Utils.CheckAndShowOfflinePopup()) return;
        TW.StatsController.CountV2("button", 1, "watch_ad", "free_spinner");
        Spinner.TriggerAd();
    }

    private void OnClickPurchase()
    {
        // Counted before the offline check, so presses without a connection are included.
        TW.StatsController.CountV2("button", 1, "buy", "gold_spinner");
        SoundManager.Instance.PlayClickSound();
        if (!Utils.CheckAndShowOfflinePopup()) PaymentController.Instance.Purchase(Spinner.GoldPack, "lucky_spinner");
    }

    private void OnPlayCtaClick()
    {
        SoundManager.Instance.PlayClickSound();
        if (Utils.CheckAndShowOfflinePopup()) return;
        TW.StatsController.CountV2("button", 1, "play_now", "free_spinner");
        Hide();
        ActionShowOnlineGamePopup.Create(RuleType.NONE, GameType.NONE).RunAction();
    }

    private void OnInfoPressed()
    {
        SoundManager.Instance.PlayClickSound();
        LuckySpinnerOddsPopup.Show(type_);
    }

    private void OnBackPressed()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
    }

    protected override void OnRectChanged()
    {
        // A wheel that is on its way has another place to go to.
        Tweens.Kill(currentSpinner.Frame);
        Arrange();
    }

    /// <summary>Makes the wheel as large as what stands below it, or beside it, leaves room for.</summary>
    private void Arrange()
    {
        // A narrow frame of 1080 by 1920 leaves a room of 1080 by 1186, as 210 and 524 go off the
        // height.
        var isBroad = PopupLayer.IsBroad(Frame.Size);
        // The feet may be out of sight.
        var (middle, room) = isBroad ? ((Frame.Width - Beside) / 2, new Vector2(Frame.Width - Beside - 2 * Margin, (Frame.Height - Margin) / .88f))
            : (Frame.Width / 2, new Vector2(Frame.Width, Frame.Height - Above - Below));
        var wheel = currentSpinner.Frame;
        // The tighter side decides: in that room a wheel of 1200 by 1000 gets min(0.9, 1.186) =
        // 0.9.
        var scale = Math.Min(room.X / wheel.Width, room.Y / wheel.Height);
        // In the narrow layout the spare height is halved to centre the wheel: 210 + (1186 - 900)
        // / 2 = 353.
        var top = isBroad ? Margin / 2 : Above + (room.Y - wheel.Height * scale) / 2;
        (wheel.Scale, wheel.AnchoredPosition) = (new(scale), new(middle, -top));
        // The rays follow the scaled wheel, here at 353 + 625 * 0.9 = 915.5 below the top.
        Rays.AnchoredPosition = new(middle, -top - ToHub * scale);
    }
}
