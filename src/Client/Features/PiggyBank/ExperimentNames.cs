namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_PIGGY_BANK = "duzu_piggy_bank";
    public const string DUZU_MIDDLE_EAST_PIGGY = "duzu_middle_east_piggy";
}
