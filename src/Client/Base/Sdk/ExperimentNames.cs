/*
 * Holds an experiment's key as a compile-time constant for callers to share.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_NOTIFICATION_REVAMP = "duzu_notification_revamp";
}
