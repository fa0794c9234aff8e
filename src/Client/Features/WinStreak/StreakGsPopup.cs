using System.Collections;
using Vantor;

namespace Duzu;

/// <summary>What a game has done to the streak, or leaving the game would do.</summary>
public sealed class StreakGameEndPopupContext
{
    public required StreakEventViewData Streak { get; init; }
    public FeatureUserState State { get; init; }
    public int CurrentLife { get; init; }
    public int NewLife { get; init; }
    public int CurrentPoints { get; init; }
    /// <summary>The points that were won.</summary>
    public int DP { get; init; }
    /// <summary>The stake that is lost, too, when the player leaves a game.</summary>
    public long Stake { get; init; }
    public Action? Leave { get; init; }

    public bool LostLife => NewLife < CurrentLife;

    public static StreakGameEndPopupContext OfPaused(StreakEventViewData now) => new() { Streak = now, State = now.state, CurrentPoints = now.currPoint };

    public static StreakGameEndPopupContext OfLeaving(StreakEventViewData now, long stake, Action leave) => new()
    {
        Streak = now, State = now.currLife > 0 ? FeatureUserState.USER_ACTIVE : FeatureUserState.USER_PAUSED, CurrentLife = now.currLife,
        NewLife = Math.Max(0, now.currLife - 1), CurrentPoints = now.currPoint,
        Stake = stake, Leave = leave,
    };
}

/// <summary>
/// Tells what has become of a streak. After a game: the flame grows, a shield breaks, or the player says what becomes of a broken streak. Before leaving one:
/// what that would cost.
/// </summary>
public sealed class StreakGsPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float ClosesAfter = 3, ClosesAfterAnswer = 2, UntilGone = .1f, FadeTime = .3f;

    [Bound] private StreakFire fire = null!;
    [Bound] private StreakShield shield = null!;
    [Bound] private StreakEventProgressBar ProgressBar = null!;
    [Bound] private StreakFinalReward finalReward = null!;
    [Bound] private ScheduleTimerUI timerUI = null!;
    [Bound] private Label lostText = null!, Explanation = null!, recoveryCost = null!;
    [Bound] private Picture RecoveryCurrency = null!;
    [Bound] private Button LoseButton = null!, RecoverButton = null!, BackToGameButton = null!;
    [Bound] private CanvasGroup ButtonLayer = null!;

    private StreakGameEndPopupContext _ctx = null!;
    private Action<bool> _onClosed = _ => { };
    /// <summary>Whether the player has agreed to what leaving costs.</summary>
    private bool hasLeft_;
    /// <summary>Whether the popup can be closed without an answer, as the server hasn't taken the player's choice.</summary>
    private bool canWait_;
    private bool isAsking_;
    /// <summary>Whether the player has let a broken streak go.</summary>
    private bool isLetGo_;

    private static StreakEventController Streaks => StreakEventController.Instance;
    private bool IsUserLeaveCase => _ctx.Leave != null;
    private bool IsBroken => _ctx.State == FeatureUserState.USER_PAUSED;
    /// <summary>What it costs to have the streak back; null when it can't be restored.</summary>
    private RecoveryCostConfig? Price => _ctx.Streak.GetCurrentRecoveryCostConfig(_ctx.CurrentPoints);
    private int Kept => _ctx.Streak.GetCurrentMilestoneForPoints(_ctx.CurrentPoints);
    private static string _source => SceneController.Instance.isGameScene() ? "gamescene" : "lobby";

    /// <param name="context">What the popup tells.</param>
    /// <param name="onClosed">Called however it's closed, with whether a broken streak was let go.</param>
    public static void Show(StreakGameEndPopupContext context, Action<bool> onClosed)
    {
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.STREAK_EVENT_GS)!;
        popup.GetComponent<StreakGsPopup>()!.Init(context, onClosed);
        PopupController.Instance.ShowPopup(popup);
    }

    /// <summary>Sets what the popup shows, and who hears the answer. While it's open, those who have asked before hear the answer, too.</summary>
    public void Init(StreakGameEndPopupContext context, Action<bool> onClosed) =>
        (_ctx, _onClosed) = (context, PopupComponent.IsActive ? _onClosed + onClosed : onClosed);

    public void OnPopupEnable()
    {
        fire.Init(_ctx.CurrentPoints, !IsUserLeaveCase && IsBroken, !IsUserLeaveCase && _ctx.LostLife);
        shield.Init(_ctx.CurrentLife);
        shield.Object.SetActive(IsUserLeaveCase || _ctx.CurrentLife > 0);
        ProgressBar.Init(_ctx.Streak, _ctx.CurrentPoints);
        finalReward.Init(_ctx.Streak.milestones[^1], isClaimed: false);
        Prepare(IsUserLeaveCase ? [LoseButton, BackToGameButton] : !IsBroken ? [] : Price == null ? [LoseButton] : [LoseButton, RecoverButton]);
        (hasLeft_, canWait_, isLetGo_) = (false, false, false);
        Follow(Streaks.Changed, CloseWhenDecided);
        // With the event its questions end, too: the game goes on.
        timerUI.UpdateSchedule(Streaks.GetStateModel(), () =>
        {
            isLetGo_ = true;
            Hide();
        });
        if (IsUserLeaveCase)
        {
            HandleUserLeave();
            return;
        }
        // What it has done to the flame is seen first.
        ProgressBar.HideProgressBar();
        StartRoutine(_ctx.DP > 0 ? HandleProgresGain() : IsBroken ? HandleStreakLoss() : HandleLifeLoss());
    }

    public void OnPopupDisable()
    {
        StopAllRoutines();
        _onClosed(isLetGo_);
        // Also when something else has closed it. It must be gone by then.
        if (hasLeft_) Tween.Call(UntilGone, _ctx.Leave!);
    }

    private static (string, string) Number(int number) => ("NUM", $"{number}");

    private void Say(string headline, string explanation, params (string Name, string Value)[] words)
    {
        lostText.UpdateTokenAndRefresh(headline);
        Explanation.UpdateTokenAndRefresh(explanation, words);
    }

    private IEnumerator HandleProgresGain()
    {
        Say("STREAK_WON", "STREAK_WON_INFO", Number(_ctx.DP));
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_STREAK_WIN, SOUNDPOOL.COMMON);
        yield return fire.AnimateStreakCounter(_ctx.CurrentPoints + _ctx.DP);
        ProgressBar.SpawnProgressBar(FadeTime);
        yield return ProgressBar.HandleTransition(_ctx.DP, 2);
        yield return ClosePopupWithDelay(ClosesAfter);
    }

    private IEnumerator ClosePopupWithDelay(float delay)
    {
        yield return Wait.Seconds(delay);
        Hide();
    }

    /// <summary>Lets the flame go out, and shows what was won since the last milestone and is at stake.</summary>
    private IEnumerator FireLost(float delay, float duration)
    {
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_STREAK_LOSS, SOUNDPOOL.COMMON);
        yield return fire.FireLost(delay);
        ProgressBar.SpawnProgressBar(FadeTime);
        yield return ProgressBar.HandleTransitionstate(TileTransitionState.ProgressToLoss, duration);
    }

    /// <summary>Shows how a shield saves the streak.</summary>
    private IEnumerator HandleLifeLoss()
    {
        Say("STREAK_SAVED", "STREAK_SAVED_INFO", Number(_ctx.CurrentPoints));
        yield return FireLost(1.5f, .7f);
        yield return Wait.Seconds(1.2f);
        shield.LifeLost();
        yield return Wait.Seconds(.5f);
        yield return ProgressBar.HandleTransitionstate(TileTransitionState.LossToProgress, 1.5f);
        yield return fire.LitFire(.1f);
        yield return ClosePopupWithDelay(ClosesAfter);
    }

    /// <summary>Asks the player what becomes of the streak.</summary>
    private IEnumerator HandleStreakLoss()
    {
        SayWhatIsLost();
        yield return FireLost(1, .5f);
        ShowButtons(true);
    }

    private void SayWhatIsLost()
    {
        Say("LOSE_STREAK", "STREAK_BROKEN_INFO", Number(_ctx.CurrentPoints), ("KEPT", $"{Kept}"));
        LoseButton.Label!.UpdateTokenAndRefresh("STREAK_LET_GO", Number(Kept));
        if (Price is { } price)
            (RecoveryCurrency.Art, recoveryCost.Text) = ($"Art/{(price.Currency == ItemTypes.Cash ? "cash" : "coin")}", Utils.GetLocaleNumber(price.Cost));
    }

    private void HandleUserLeave()
    {
        TW.StatsController.CountV2("popup", 1, "streak_event", "mid_game_leave", $"{_ctx.CurrentLife}", _source);
        Say(_ctx.LostLife ? "LOSE_SHIELD" : "STREAK_AT_STAKE", _ctx.LostLife ? "STREAK_LEAVE_SHIELD" : "STREAK_LEAVE_POINTS",
            ("COINS", Utils.GetLocaleNumber(_ctx.Stake)), Number(_ctx.CurrentPoints), ("KEPT", $"{Kept}"));
        LoseButton.Label!.UpdateTokenAndRefresh("LEAVE_GAME_TOKEN");
        ShowButtons(true);
    }

    private Button[] Buttons => [LoseButton, RecoverButton, BackToGameButton];

    /// <summary>Locks the choices: each is made once.</summary>
    private void MakeButtonInteractable(bool interactable)
    {
        foreach (var button in Buttons) button.Interactable = interactable;
    }

    /// <summary>Keeps room for the choices before they appear and after they have gone, so that the panel keeps its size.</summary>
    private void Prepare(Button[] choices)
    {
        foreach (var button in Buttons) button.Object.SetActive(choices.Contains(button));
        ButtonLayer.Object.SetActive(choices.Length > 0);
        ShowButtons(false);
    }

    private void ShowButtons(bool isShown)
    {
        (isAsking_, ButtonLayer.Opacity, ButtonLayer.BlocksPointer) = (isShown, isShown ? 1 : 0, isShown);
        MakeButtonInteractable(isShown);
        if (!isShown) return;
        ButtonLayer.Frame.Scale = new(.8f);
        ButtonLayer.Frame.Scale(1, .3f).Ease(Ease.OutBack);
    }

    private void Count(string what, string choice) => TW.StatsController.CountV2("button", 1, "streak_event", what, choice, _source);

    private async Task OnLoseClick()
    {
        if (IsUserLeaveCase)
        {
            OnLoseShieldClick();
            return;
        }
        isLetGo_ = true;
        Count("game_end", "Lose Streak");
        if (await TakeAction(LoseButton, VANTOR_GAME_ACTION.RESET) && IsRunning) StartRoutine(LoseStreak());
    }

    /// <summary>Leaves the game, whatever that costs.</summary>
    private void OnLoseShieldClick()
    {
        if (_ctx.LostLife) Count("mid_game_leave", "Lose Shield");
        else Count("game_end", "Lose Streak");
        // It's seen what that has cost; a tap goes on.
        hasLeft_ = true;
        ShowButtons(false);
        StartRoutine(_ctx.LostLife ? HandleLifeLoss() : LoseStreak());
    }

    /// <summary>Asks for what the player has chosen. Whoever didn't get it can choose again.</summary>
    private async Task<bool> TakeAction(Button button, string action, int? price = null)
    {
        MakeButtonInteractable(false);
        canWait_ = false;
        var isDone = await Streaks.TakeAction(button, action, price);
        canWait_ = !isDone;
        if (!isDone && this.Exists()) MakeButtonInteractable(true);
        return isDone;
    }

    private IEnumerator LoseStreak()
    {
        ShowButtons(false);
        if (IsUserLeaveCase) yield return FireLost(0, .5f);
        fire.Init(Kept);
        yield return ProgressBar.LoseProgress(Kept);
        yield return ClosePopupWithDelay(ClosesAfterAnswer);
    }

    private async Task OnRecoverClick()
    {
        isLetGo_ = false;
        Count("game_end", "restore_via_cash");
        var (currency, cost) = Price!;
        MakeButtonInteractable(false);
        if (await VantorController.Instance.VantorBridge!.InGameCurrencyPurchaseHandler.OnPurchaseClicked(currency, cost))
        {
            if (!await TakeAction(RecoverButton, VANTOR_GAME_ACTION.RECOVER, cost)) return;
            UserController.Instance.Purse.Pay(currency == ItemTypes.Cash ? 0 : cost, currency == ItemTypes.Cash ? cost : 0);
            if (IsRunning) StartRoutine(Restore());
        }
        else if (this.Exists()) MakeButtonInteractable(true);
    }

    private IEnumerator Restore()
    {
        ShowButtons(false);
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_STREAK_WIN, SOUNDPOOL.COMMON);
        yield return fire.LitFire(0);
        yield return ProgressBar.HandleTransitionstate(TileTransitionState.LossToProgress, .5f);
        yield return ClosePopupWithDelay(ClosesAfterAnswer);
    }

    /// <summary>
    /// After a choice that the server hasn't taken: closes the popup if the streak isn't broken any more, or else shows the streak as it is now.
    /// </summary>
    private void CloseWhenDecided()
    {
        if (!canWait_) return;
        if (Streaks.Event.state != FeatureUserState.USER_PAUSED) Hide();
        _ctx = StreakGameEndPopupContext.OfPaused(Streaks.Event);
        SayWhatIsLost();
    }

    private void OnBackToGamePressed()
    {
        Count("mid_game_leave", "Continue playing");
        Hide();
    }

    /// <summary>Closes the popup at a tap, unless it asks something that can still be answered.</summary>
    private void OnTapped()
    {
        if (canWait_ || !isAsking_ && (hasLeft_ || !IsBroken)) Hide();
    }

    public override bool OnBack()
    {
        if (IsUserLeaveCase && !hasLeft_) OnBackToGamePressed();
        else OnTapped();
        return true;
    }
}
