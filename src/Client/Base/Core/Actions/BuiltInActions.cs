/*
 * Supplies queue steps that pass time or run a callback in turn; the next step starts only once
 * they call OnComplete or are removed.
 */
using System.Collections;

namespace Duzu;

/// <summary>Holds the queue for a while.</summary>
public sealed class ActionDelay : AbstractAction
{
    private float duration_;

    public static ActionDelay Create(float duration) => new() { duration_ = duration };

    public override bool IsQueueable() => true;
    public override void Start() => ActionController.Instance.StartRoutine(WaitThenComplete());
    /// <summary>
    /// The routine runs on after a removal, but ActionController ignores its late OnComplete, since
    /// this step is no longer current.
    /// </summary>
    public override void ForceStop() { }

    public override void OnStateChangeEvent(EventArgs args)
    {
        if (args.GetType() == typeof(ResetBoardEventArgs)) ActionController.Instance.RemoveActionFromQueue(this);
    }

    private IEnumerator WaitThenComplete()
    {
        yield return Wait.Seconds(duration_);
        OnComplete();
    }
}

/// <summary>A callback in the queue. Outside of the game scene it is passed over.</summary>
public sealed class ActionGeneric : AbstractAction
{
    private Action? Act;

    public static ActionGeneric Create(Action act) => new() { Act = act };

    public override bool IsQueueable() => true;

    public override void Start()
    {
        if (PersistentComponent.Exists()) Act?.Invoke();
        // Completes even when the callback was skipped, or the queue would wait for ever.
        OnComplete();
    }

    public override void ForceStop() { }
}
