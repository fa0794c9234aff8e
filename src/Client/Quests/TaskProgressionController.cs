/*
 * Passes progress on to the daily challenge, mini event and pass controllers. Packets during a
 * game and progress in answers enter by separate methods, because they carry different data.
 */
namespace Duzu;

/// <summary>Hands the progress that many answers carry to the features that count it.</summary>
public sealed class TaskProgressionController : AbstractController<TaskProgressionController>
{
    /// <summary>While a game runs: what it has added.</summary>
    public void ProcessInGameProgress(TaskProgressNotificationPacket packet)
    {
        if (packet.tokkaraPassProgress is { } pass) TokkaraPassController.Instance.AddDayProgress(pass.taskProgression);
        if (packet.dailyChallengeProgress is { Count: > 0 } tasks) DailyChallengeController.Instance.OnInGameTaskProgressionReceived(tasks);
    }

    public void ProcessTaskProgress(TaskProgress taskProgress)
    {
        DailyChallengeController.Instance.OnTaskProgressionReceived(taskProgress.dailyChallenge);
        // A missing object and a milestone of -1 are both skipped, while milestone 0 counts as
        // progress.
        if (taskProgress.miniEvents is { milestone: >= 0 } miniEvent) MiniEventController.Instance.OnTaskProgress(miniEvent);
        if (taskProgress.tokkaraPass is { milestone: >= 0 } pass) TokkaraPassController.Instance.OnTaskProgress(pass);
    }
}

public static partial class LoginSteps
{
    /// <summary>
    /// Initialising the field registers the step, so progress in a login receipt takes the same
    /// way.
    /// </summary>
    public static readonly bool Progress = Receipt.Add(receipt => TaskProgressionController.Instance.ProcessTaskProgress(receipt.taskProgress));
}
