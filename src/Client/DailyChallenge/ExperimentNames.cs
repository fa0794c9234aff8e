/*
 * Holds the name of the daily challenge experiment as a constant.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_DAILY_CHALLENGES = "duzu_daily_challenges";
}
