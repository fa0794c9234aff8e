/*
 * When settled, reports a new session, then turns crash logs on for variants below 2.
 */
namespace Duzu;

public sealed class NewSessionFeature : Feature
{
    public override void OnSettled(UserGetResponse answer)
    {
        EventTracker.Instance.OnNewSesssion();
        TWLogger.SetCrashLogsEnabled(ExperimentController.Variant(ExperimentNames.DUZU_FIREBASE_DISABLE) < 2);
    }
}
