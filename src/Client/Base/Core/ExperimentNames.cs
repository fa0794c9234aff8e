/*
 * Keeps experiment names as constants, so that callers share one spelling.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_BACK_BUTTON_OPT = "duzu_back_button_opt";
    public const string DUZU_FIREBASE_DISABLE = "duzu_firebase_disable";
}
