/*
 * Static initialisers add two steps to ServerHandOver: a new-session notice to EventTracker, and
 * crash logs, enabled for variants below 2.
 */
namespace Duzu;

public static partial class LoginSteps
{
    public static readonly bool NewSession = ServerHandOver.Add(ServerHandOverStep.EventTracker, _ => EventTracker.Instance.OnNewSesssion());
    public static readonly bool CrashLogs = ServerHandOver.Add(ServerHandOverStep.CrashLogs, _ =>
        TWLogger.SetCrashLogsEnabled(ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_FIREBASE_DISABLE) < 2));
}
