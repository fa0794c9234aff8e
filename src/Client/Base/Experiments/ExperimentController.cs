namespace Duzu;

/// <summary>Which variant of each experiment the player is in. The server decides at login; before that all are 0.</summary>
public sealed partial class ExperimentController : AbstractController<ExperimentController>
{
    private Dictionary<string, int> experiments = [];

    public IReadOnlyDictionary<string, int> Experiments => experiments;
    /// <summary>The signed-in player's variant of an experiment; 0 when they aren't in it.</summary>
    public static int Variant(string experiment) => Instance.GetVariantForExperiment(experiment);

    /// <summary>The player's variant of an experiment; 0 when they aren't in it.</summary>
    public int GetVariantForExperiment(string experimentName) => experiments.GetValueOrDefault(experimentName);

    /// <summary>Goes back to the defaults: the next player must not keep the variants of the one before.</summary>
    public void ReInitialize() => experiments = new(CachedExperiments.duzuDictionary);

    public void AddExperiment(string experimentName, int variant) => experiments[experimentName] = variant;
}
