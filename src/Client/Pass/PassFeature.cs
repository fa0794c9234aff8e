/*
 * Hands pass progress from table packets and task results to TokkaraPassController; a missing
 * table value becomes 0, which OnTableProgress ignores, and milestones below 0 are dropped.
 */
namespace Duzu;

public sealed class PassFeature : Feature
{
    public override IEnumerable<object> Rows => [new AtTable<TaskProgressNotificationPacket>(news => TokkaraPassController.Instance.OnTableProgress(news.tokkaraPassProgress ?? 0))];

    public override void OnTaskProgress(TaskProgress progress)
    {
        if (progress.tokkaraPass is { milestone: >= 0 } earned) TokkaraPassController.Instance.OnTaskProgress(earned);
    }
}
