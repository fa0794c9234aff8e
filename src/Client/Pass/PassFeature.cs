namespace Duzu;

public sealed class PassFeature : Feature
{
    public override void OnTaskProgress(TaskProgress progress)
    {
        if (progress.tokkaraPass is { milestone: >= 0 } earned) TokkaraPassController.Instance.OnTaskProgress(earned);
    }
}
