/*
 * Keeps at most one pending task per id on the application controller. Starting a task stops the
 * earlier one of that id, and a task leaves the dictionary either when it is stopped or just
 * before it runs.
 */
using System.Collections;

namespace Duzu;

public enum DelayedTaskId { NONE, SIMULATION_REROLL_TIMER, FTUE, OFFER_PACK_NUDGE }

public sealed partial class ApplicationController
{
    private readonly Dictionary<DelayedTaskId, Routine> delayedTasks = [];

    /// <summary>Runs a task later, whatever scene is shown then. The next task of the same id takes its place.</summary>
    public void StartDelayedExecution(DelayedTaskId taskId, float waitSec, Action task)
    {
        StopDelayedExecution(taskId);
        TW.StatsController.CountV2("debug", 1, "DE", "start", $"{taskId}", FormattableString.Invariant($"{waitSec}"));
        delayedTasks[taskId] = StartRoutine(Run());

        IEnumerator Run()
        {
            yield return Wait.Seconds(waitSec);
            TW.StatsController.CountV2("debug", 1, "DE", "execute", $"{taskId}");
            // Removed before the call, so that the task can start its own id again without
            // stopping the routine it runs in.
            delayedTasks.Remove(taskId);
            task();
        }
    }

    public void StopDelayedExecution(DelayedTaskId taskId)
    {
        if (!delayedTasks.Remove(taskId, out var routine)) return;
        TW.StatsController.CountV2("debug", 1, "DE", "forceStop", $"{taskId}");
        routine.Stop();
    }

    public void StopAllDelayedExecutions()
    {
        foreach (var taskId in Enum.GetValues<DelayedTaskId>()) StopDelayedExecution(taskId);
    }
}
