/*
 * Plays the life of one trail mark as a coroutine: appear, loop, then hide. The trail manager
 * attaches a pooled mark to a cell, lets it appear and later disables it with a callback, through
 * which the mark goes back to the pool. All phases share stateRoutine, so starting one ends the
 * other.
 */
using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>One mark of a trail: it pops in on its cell, stays, and goes.</summary>
public sealed class TileTrailMarker : Component
{
    [Bound] private Picture Mark = null!;
    private Routine? stateRoutine;
    private Animator animator => GetComponent<Animator>()!;

    public void AttachTo(DuzuCell cell, string art)
    {
        Object.SetParent(cell.Object, keepPlace: false);
        Frame.AnchoredPosition = TrailConsatantData.MarkerOffset * Board.Unit;
        (Frame.Rotation, Frame.Scale) = (0, new Vector2(cell.Frame.Height / Frame.Height));
        Mark.Art = art;
    }

    public void PlayAppear()
    {
        Object.SetActive(true);
        RestartRoutine(Appear());
    }

    public void PlayDisable(float delay, Action<TileTrailMarker> onComplete) => RestartRoutine(Hide(delay, onComplete));

    /// <summary>
    /// Ends at once, without the hide animation and without calling onComplete.
    /// </summary>
    public void ForceComplete()
    {
        stateRoutine?.Stop();
        Object.SetActive(false);
    }

    private void RestartRoutine(IEnumerator routine)
    {
        // Otherwise a mark hidden during its pop would still be switched to the loop state by
        // Appear.
        stateRoutine?.Stop();
        stateRoutine = StartRoutine(routine);
    }

    private IEnumerator Appear()
    {
        animator.Play(TrailConsatantData.PopState);
        yield return Wait.Seconds(TrailConsatantData.TransitionDelay);
        animator.Play(TrailConsatantData.LoopState);
    }

    private IEnumerator Hide(float delay, Action<TileTrailMarker> onComplete)
    {
        if (delay > 0) yield return Wait.Seconds(delay);
        animator.Play(TrailConsatantData.HideState);
        yield return Wait.Seconds(TrailConsatantData.HideStateDuration);
        Object.SetActive(false);
        // Comes last, since the receiver may hand this mark back to the pool.
        onComplete(this);
    }
}
