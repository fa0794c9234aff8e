namespace Duzu;

public static partial class ExperimentNames
{
    public const string LUCKY_SPINNER = "duzu_lucky_spin";
    /// <summary>2: the golden wheel is always the first to be shown.</summary>
    public const string LUCKY_SPINNER_ENHANCEMENT = "duzu_lucky_spin_enhancement";
}
