/*
 * Names two experiments; bets multiply event points only when both reach variant 2.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_BET_AMOUNT_BELOW_START_V1 = "duzu_bet_amount_below_start_v1";
    public const string DUZU_EVENTS_MULTIPLIER = "duzu_events_multiplier";
}
