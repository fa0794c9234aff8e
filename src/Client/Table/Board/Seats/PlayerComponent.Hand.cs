namespace Duzu;

/// <summary>The hand that shows where to tap.</summary>
public sealed partial class PlayerComponent
{
    private const float HandTime = .42f, HandDistance = 26, SideHandTime = .42f, SideHandDistance = 26;

    /// <summary>Whether the hand waits because power-ups are explained or chosen first.</summary>
    private bool showHandAfterPowerupTooltip_;

    public void ShowHand()
    {
        showHandAfterPowerupTooltip_ = false;
        if (GameController.Instance.Game is not { } game) return;
        // At a shared device everybody rolls in turn; elsewhere only the own die takes taps.
        var isShared = GameController.Instance.IsLocalModeGame();
        if (!isShared && (game.MyIndex != game.CurrentIndex || game.GetMyPlayer() is { AutoPlay: true })) return;
        EnableChargeAnim(m_powerUpState != PowerUpState.DISABLE);
        // A lesson points with its own, and only at what is lit.
        if (GameController.Instance.IsLessonLeading()) return;
        (isShared ? SideHand : HandImg).SetActive(true);
        HandMove();
    }

    public void HideHand()
    {
        showHandAfterPowerupTooltip_ = false;
        CancelHandMove();
        HandImg.SetActive(false);
        SideHand.SetActive(false);
    }

    /// <summary>Lets the hand wait until <see cref="ShowHandAfterPowerupTooltipIfApplicable"/>.</summary>
    public void HoldHandBack()
    {
        var isDue = showHandAfterPowerupTooltip_ || HandImg.ActiveSelf || SideHand.ActiveSelf;
        HideHand();
        showHandAfterPowerupTooltip_ = isDue;
    }

    public void ShowHandAfterPowerupTooltipIfApplicable()
    {
        if (showHandAfterPowerupTooltip_) ShowHand();
    }

    private void HandMove()
    {
        CancelHandMove();
        (HandImg.Frame.AnchoredPosition, SideHand.Frame.AnchoredPosition) = (handInitPos_, sideHandInitPos_);
        // Away from the die, on whichever side of the seat that is.
        UiAnimations.PlayPingPongMoveX(SideHand.Frame, SideHand.Frame.AnchorMin.X > .5f ? SideHandDistance : -SideHandDistance, SideHandTime);
        UiAnimations.PlayBounceRoutine(HandImg.Frame, HandDistance, HandTime);
    }

    private void CancelHandMove()
    {
        Tweens.Kill(HandImg);
        Tweens.Kill(SideHand);
    }
}
