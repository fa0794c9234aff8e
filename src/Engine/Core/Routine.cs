/*
 * Runs iterators in slices, as coroutines that belong to a component. A Routine holds a stack of
 * nested iterators; Step advances the top one until it yields a wait, which WaitFor turns into the
 * test that later Steps ask first. Routines takes the first step at once in Start, and each of its
 * passes steps either the routines that wait for the end of the frame or the others. However a
 * routine ends, it sets IsDone, tells its owner and disposes what is left on the stack.
 */
using System.Collections;

namespace Engine;

/// <summary>
/// What a routine can wait for with <c>yield return</c>: null (the next frame), one of these,
/// a task, another routine, an iterator, or anything that is <see cref="IWaitable"/>.
/// </summary>
public static class Wait
{
    public static readonly object EndOfFrame = new();
    /// <summary>
    /// The time counts from when the routine yields this, not from the call.
    /// </summary>
    public static object Seconds(float seconds) => new Delay(seconds, false);
    public static object RealSeconds(float seconds) => new Delay(seconds, true);
    public static object Until(Func<bool> condition) => new Condition(condition);
    public static object While(Func<bool> condition) => new Condition(() => !condition());

    internal sealed record Delay(float Length, bool Real);
    internal sealed record Condition(Func<bool> Test);
}

public interface IWaitable
{
    bool IsDone { get; }
}

public sealed class Routine : IWaitable
{
    private readonly Stack<IEnumerator> steps_ = new();
    private Func<bool>? ready_;
    private bool stepping_;
    internal readonly Component Owner;
    internal bool AtEndOfFrame;

    internal Routine(Component owner, IEnumerator steps)
    {
        Owner = owner;
        steps_.Push(steps);
    }

    public bool IsDone { get; private set; }

    public void Stop()
    {
        if (IsDone) return;
        IsDone = true;
        Owner.Ended(this);
        // A running iterator can't be disposed, so a routine that stops itself is closed at the
        // end of Step.
        if (!stepping_) Close();
    }

    /// <summary>Runs what stands in "finally" around the last wait.</summary>
    private void Close()
    {
        while (steps_.TryPop(out var steps))
            if (steps is IDisposable open) Log.Guard(open.Dispose);
    }

    /// <summary>Runs up to the next wait, if the present one is over.</summary>
    internal void Step()
    {
        if (IsDone || stepping_) return;
        stepping_ = true;
        try
        {
            // Asked inside the try, so a test that throws ends the routine.
            if (ready_ != null && !ready_()) return;
            ready_ = null;
            AtEndOfFrame = false;
            while (!IsDone && steps_.TryPeek(out var steps))
            {
                if (!steps.MoveNext())
                {
                    steps_.Pop();
                    (steps as IDisposable)?.Dispose();
                    // The outer iterator goes on in the same step, so nesting costs no frame.
                    continue;
                }
                if (steps.Current is IEnumerator inner) { steps_.Push(inner); continue; }
                WaitFor(steps.Current);
                return;
            }
            // After a Stop from within, the owner has been told already.
            if (!IsDone) { IsDone = true; Owner.Ended(this); }
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
            IsDone = true;
            Owner.Ended(this);
        }
        finally
        {
            stepping_ = false;
            if (IsDone) Close();
        }
    }

    /// <summary>Whether a task is over. If it failed, this throws, which ends the routine that waits for it.</summary>
    private static bool IsOver(Task task)
    {
        if (task.IsCompleted) task.GetAwaiter().GetResult();
        return task.IsCompleted;
    }

    private void WaitFor(object? wait)
    {
        switch (wait)
        {
            case null: break;
            case Wait.Delay { Real: true } delay:
                var real = Clock.RealTime + delay.Length;
                // A wait of 0.5 begun at 2 is over from 2.499999, so a rounding error doesn't cost
                // another step.
                ready_ = () => Clock.RealTime >= real - 1e-6;
                break;
            case Wait.Delay delay:
                var due = Clock.Time + delay.Length;
                ready_ = () => Clock.Time >= due - 1e-6;
                break;
            case Wait.Condition condition: ready_ = condition.Test; break;
            // A routine that failed or was stopped is done too, so whoever waits for it goes on.
            case IWaitable other: ready_ = () => other.IsDone; break;
            case Task task: ready_ = () => IsOver(task); break;
            default:
                if (ReferenceEquals(wait, Wait.EndOfFrame)) AtEndOfFrame = true;
                else throw new InvalidOperationException($"A routine of {Owner.GetType().Name} waits for a {wait.GetType().Name}");
                break;
        }
    }
}

internal sealed class Routines
{
    private readonly List<Routine> running_ = [];
    private readonly List<Routine> pass_ = [];

    public void Start(Routine routine)
    {
        routine.Step();
        if (!routine.IsDone) running_.Add(routine);
    }

    public void Step(bool endOfFrame)
    {
        // A copy, since a step may start another routine and so change running_; the new one has
        // its next turn in a later pass.
        pass_.AddRange(running_);
        foreach (var routine in pass_)
            if (routine.AtEndOfFrame == endOfFrame) routine.Step();
        pass_.Clear();
        // Done routines stay listed until here; their Step returns at once.
        if (endOfFrame) running_.RemoveAll(static r => r.IsDone);
    }
}
