/*
 * Names the experiment whose variant decides whether the pig is there.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_PIGGY_BANK = "duzu_piggy_bank";
}
