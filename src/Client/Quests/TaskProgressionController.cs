namespace Duzu;

/// <summary>Hands the progress that many answers carry to the features that count it.</summary>
public sealed class TaskProgressionController : AbstractController<TaskProgressionController>
{
    public void ProcessTaskProgress(TaskProgress taskProgress)
    {
        DailyChallengeController.Instance.OnTaskProgressionReceived(taskProgress.dailyChallenge);
        if (taskProgress.miniEvents is { milestone: >= 0 } miniEvent) MiniEventController.Instance.OnTaskProgress(miniEvent);
        if (taskProgress.tokkaraPass is { milestone: >= 0 } pass) TokkaraPassController.Instance.OnTaskProgress(pass);
    }
}

public static partial class LoginSteps
{
    public static readonly bool Progress = Receipt.Add(ReceiptStep.TaskProgressionController, receipt => TaskProgressionController.Instance.ProcessTaskProgress(receipt.taskProgress));
}
