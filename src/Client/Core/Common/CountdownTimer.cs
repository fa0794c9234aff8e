/*
 * Runs a routine on the owner that asks remainingSource anew at each tick, so the timer keeps no
 * time of its own and follows a source that changes.
 */
using System.Collections;

namespace Common.Utils;

/// <summary>Ticks on a component until the remaining time is over.</summary>
public sealed class CountdownTimer(Component owner, Func<TimeSpan>? remainingSource, float tickIntervalSeconds)
{
    private Routine? routine;

    public event Action<TimeSpan>? OnTick;
    public event Action? OnComplete;

    public bool IsRunning => routine != null;
    public TimeSpan Remaining => remainingSource?.Invoke() is { } left && left > TimeSpan.Zero ? left : TimeSpan.Zero;

    public bool Start()
    {
        Stop();
        // Without an owner or time left nothing starts, and neither event is raised.
        if (!owner.Exists() || Remaining == TimeSpan.Zero) return false;
        routine = owner.StartRoutine(Tick());
        return true;
    }

    public void Stop()
    {
        routine?.Stop();
        routine = null;
    }

    private IEnumerator Tick()
    {
        while (true)
        {
            // Read once, so that the time reported is the time tested; the last tick reports zero.
            var left = Remaining;
            OnTick?.Invoke(left);
            if (left == TimeSpan.Zero) break;
            yield return Wait.Seconds(tickIntervalSeconds);
        }
        // Cleared before OnComplete, so that a handler sees IsRunning as false and may call Start
        // again.
        routine = null;
        OnComplete?.Invoke();
    }
}
