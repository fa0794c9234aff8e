using System.Collections;

namespace Duzu;

/// <summary>
/// Starts the same game again, at another table. While it is being looked for, the player waits; when none is found, they choose again in the lobby.
/// </summary>
public sealed class NextGameButton : Component
{
    private Routine? joiningGame_;

    /// <summary>Whether the player has left the game, which is gone already.</summary>
    public bool AfterLeaving { get; set; }
    /// <summary>Whether a table is being looked for.</summary>
    public bool IsJoining => joiningGame_ != null;
    public event Action? JoiningChanged;
    /// <summary>Called when no table was found, and the one before has been left.</summary>
    public event Action? Failed;

    private static GameController Games => GameController.Instance;

    protected override void OnCreated() => GetComponent<Button>()!.Clicked += OnClicked;

    private void OnClicked()
    {
        SoundManager.Instance.PlayClickSound();
        if (AfterLeaving) Games.NextGameInternal(userLeaveFlow: true, ShowWaiting);
        else Games.OnNextGame(ShowWaiting);
    }

    private void ShowWaiting()
    {
        Utils.ShowSpinner(Object);
        joiningGame_ = StartRoutine(WaitForTable());
        JoiningChanged?.Invoke();
    }

    private IEnumerator WaitForTable()
    {
        yield return Wait.Until(() => !Games.IsJoiningRoom());
        if (Games.Game != null) PopupController.Instance.HidePopup(Object.GetComponentInParent<PopupComponent>());
        joiningGame_ = null;
        Utils.HideSpinner(Object);
        JoiningChanged?.Invoke();
        if (Games.Game != null) yield break;
        Object.SetActive(false);
        Failed?.Invoke();
    }
}
