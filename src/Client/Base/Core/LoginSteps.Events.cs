/*
 * Registers two handlers with Settled as the static fields initialize; crash logs go on for
 * variants below 2.
 */
namespace Duzu;

public static partial class LoginSteps
{
    public static readonly bool NewSession = Settled.Add(_ => EventTracker.Instance.OnNewSesssion());
    public static readonly bool CrashLogs = Settled.Add(_ =>
        TWLogger.SetCrashLogsEnabled(ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_FIREBASE_DISABLE) < 2));
}
