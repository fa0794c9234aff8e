/*
 * Offers the challenges in the menu of an online game, and hides itself in offline games or when
 * there are no tasks. The badge is read when the button is enabled; a press closes the menu before
 * the popup opens.
 */
namespace Duzu;

/// <summary>The way to the day's challenges during an online game.</summary>
public sealed class DailyChallengeMenuButton : Component
{
    [Bound] private Badge RedDot = null!;

    private static DailyChallengeController Challenge => DailyChallengeController.Instance;

    protected override void OnEnabled()
    {
        RedDot.Count = Challenge.ReadyCount;
        Object.SetActive(GameController.Instance.Game is { IsOfflineGame: false } && Challenge.HasData);
    }

    private void OnPressed()
    {
        SoundManager.Instance.PlayClickSound();
        Object.GetComponentInParent<BurgerMenu>()!.CloseMenu();
        ActionShowPopup.Create(POPUPS.DAILY_CHALLENGE_POPUP).RunAction();
    }
}
