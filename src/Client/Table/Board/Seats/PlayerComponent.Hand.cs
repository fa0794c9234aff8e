namespace Duzu;

/// <summary>The hand that shows where to tap.</summary>
public sealed partial class PlayerComponent
{
    private const float HandTime = .42f, HandDistance = 26, Hesitation = 6;
    private const int FirstGames = 3;

    public void ShowHand()
    {
        if (GameController.Instance.Game is not { } game) return;
        // At a shared device everybody throws in turn; elsewhere only the own die takes taps.
        if (!GameController.Instance.IsLocalModeGame() && (game.MyIndex != game.CurrentIndex || game.GetMyPlayer() is { AutoPlay: true })) return;
        EnableChargeAnim(m_powerUpState != PowerUpState.DISABLE);
        // Later it only helps who hesitates.
        if (UserController.GetCurrentUser() is { GamesPLayed: >= FirstGames }) Schedule(PointAtDie, Hesitation);
        else PointAtDie();
    }

    private void PointAtDie()
    {
        HandImg.SetActive(true);
        HandMove();
    }

    public void HideHand()
    {
        Cancel(nameof(PointAtDie));
        CancelHandMove();
        HandImg.SetActive(false);
    }

    private void HandMove()
    {
        CancelHandMove();
        HandImg.Frame.AnchoredPosition = handInitPos_;
        UiAnimations.PlayBounceRoutine(HandImg.Frame, HandDistance, HandTime);
    }

    private void CancelHandMove() => Tweens.Kill(HandImg);
}
