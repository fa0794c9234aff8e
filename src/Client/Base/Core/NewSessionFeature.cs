namespace Duzu;

public sealed class NewSessionFeature : Feature
{
    public override void OnSettled(UserGetResponse answer)
    {
        EventTracker.Instance.OnNewSesssion();
        TWLogger.SetCrashLogsEnabled(ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_FIREBASE_DISABLE) < 2);
    }
}
