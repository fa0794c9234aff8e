/*
 * Names the experiment whose variant 2 turns the gold spinner on.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string LUCKY_SPINNER_ENHANCEMENT = "duzu_lucky_spin_enhancement";
}
