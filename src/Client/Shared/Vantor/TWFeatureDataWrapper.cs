using Duzu;

namespace Vantor;

/// <summary>What servers have told of a feature.</summary>
public sealed class TWFeatureDataWrapper
{
    /// <summary>By event, as is the next.</summary>
    public Dictionary<string, EventConfig> FeatureConfigs { get; } = [];
    public Dictionary<string, EventFeatureInfo> FeatureInfos { get; } = [];
    /// <summary>By season: "torchValley_4", or "wayfarers-moon_2" for a part of it.</summary>
    public Dictionary<string, FeatureResultsInfo> FeatureResultInfos { get; } = [];
}
