namespace Duzu;

/// <summary>Lets the start popup now and then propose a bet above what the player can afford. The server says how far above, and how often.</summary>
public sealed class MaxPlusNBetController : AbstractController<MaxPlusNBetController>
{
    private const string FeatureName = "maxBetPlusN";

    /// <summary>Games between two proposals; 0 for never.</summary>
    public int cooldown { get; private set; }
    /// <summary>How many tiers the proposed bet lies above the highest that the player can afford.</summary>
    public int betExceedCount { get; private set; }
    public bool isFeatureEnabled() => ExperimentController.Variant(ExperimentNames.DUZU_MAX_PLUS_N) > 1;
    public void AddExtendedLoginParams(Dictionary<string, string> req) => req[FeatureName] = "0";

    public void InitialiseData(JSONNode data)
    {
        if (!isFeatureEnabled()) return;
        var settings = data[FeatureName]["data"];
        if (settings.Has("cooldown")) cooldown = settings["cooldown"].Int;
        if (settings.Has("betExceedCount")) betExceedCount = settings["betExceedCount"].Int;
    }
}
