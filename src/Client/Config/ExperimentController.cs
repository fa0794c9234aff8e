namespace Duzu;

public sealed partial class ExperimentController : AbstractController<ExperimentController>
{
    /// <summary>The player's variant; 0 when not in the experiment.</summary>
    public int GetVariantForExperiment(string experimentName) => 0;
}
