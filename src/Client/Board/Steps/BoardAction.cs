/*
 * Gives the steps their way to the match, the board and the seats, and short calls for sounds,
 * delays and further steps. The board, pawns and seats are looked up at each use and are null when
 * the persistent component is gone, so a step checks HasBoard or the null before it draws.
 */
using System.Collections;

namespace Duzu;

/// <summary>Base of the steps that are seen on the board.</summary>
public abstract class BoardAction : AbstractAction
{
    protected static Game? Game => GameController.Instance.Game;
    protected static int MyIndex => GameController.Instance.MyIndex;
    protected Board? Board => PersistentComponent.Exists() ? PersistentComponent.boardComponent : null;
    protected PawnManager? Pawns => PersistentComponent.Exists() ? PersistentComponent.PawnManager : null;
    protected bool HasBoard => Board is { IsInitialized: true };
    protected PlayerComponent? Seat(int index) => PersistentComponent.Exists() ? PersistentComponent.PlayerController.GetPlayerComponent(index) : null;

    /// <summary>A board that is set anew makes the step void.</summary>
    protected virtual bool EndsWithReset => false;

    /// <summary>
    /// Does nothing by default; a step that leaves something running has to override it.
    /// </summary>
    public override void ForceStop() { }

    public override void OnStateChangeEvent(EventArgs args)
    {
        if (EndsWithReset && args is ResetBoardEventArgs) ActionController.Instance.RemoveActionFromQueue(this);
    }

    protected static void Run(IAction action) => ActionController.Instance.RunAction(action);
    protected static void Play(string sound) => SoundManager.Instance.PlaySound(sound, SOUNDPOOL.GAME);
    /// <summary>
    /// The routine belongs to the ActionController and not to the step, so it goes on after the
    /// step has ended. The call must check for itself that the board is still there.
    /// </summary>
    protected static void After(float seconds, Action call) => ActionController.Instance.StartRoutine(Later(seconds, call));

    private static IEnumerator Later(float seconds, Action call)
    {
        yield return Wait.Seconds(seconds);
        call();
    }
}
