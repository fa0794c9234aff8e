using Duzu;

namespace Vantor;

/// <summary>What servers have told of a feature.</summary>
public sealed class TWFeatureDataWrapper
{
    /// <summary>The configurations, by event.</summary>
    public Dictionary<string, EventConfig> FeatureConfigs { get; } = [];
    public Dictionary<string, EventFeatureInfo> FeatureInfos { get; } = [];
    /// <summary>The rewards that wait, by season: "torchValley_4", or "wayfarers-moon_2" for a part of it.</summary>
    public Dictionary<string, FeatureResultsInfo> FeatureResultInfos { get; } = [];
}
