namespace Duzu;

public static partial class ExperimentNames
{
    public const string LUCKY_SPINNER = "duzu_lucky_spin";
}
