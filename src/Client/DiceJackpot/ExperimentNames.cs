/*
 * Holds the name under which DiceJackpotController asks for its variant.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_DICEJACKPOT_BUCKETING = "duzu_dicejackpot_bucketing";
}
