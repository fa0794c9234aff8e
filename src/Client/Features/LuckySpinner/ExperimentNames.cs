namespace Duzu;

public static partial class ExperimentNames
{
    public const string LUCKY_SPINNER = "duzu_lucky_spin";
    /// <summary>The experiment with the wheels: 2 always shows the golden one first.</summary>
    public const string LUCKY_SPINNER_ENHANCEMENT = "duzu_lucky_spin_enhancement";
}
