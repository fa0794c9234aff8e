using Duzu;

namespace Vantor;

/// <summary>A feature of the library, as a row of the game's <see cref="Feature"/>.</summary>
public abstract class VantorFeatureEntry
{
    /// <summary>The feature's address, one of <see cref="FEATURE_URI"/>.</summary>
    public required string featureId { get; init; }
    /// <summary>The feature's name in paths and rewards: "streak".</summary>
    public required string featureName { get; init; }
    /// <summary>The text over rewards that an ended event has left.</summary>
    public string UITitle { get; init; } = "";
    /// <summary>The type of the chest that its rewards come out of; empty for none.</summary>
    public string showCaseValue { get; init; } = "";

    internal abstract AbstractFeatureController Create();
}

/// <typeparam name="T">Its controller. There is one in each player's session.</typeparam>
public sealed class VantorFeatureEntry<T> : VantorFeatureEntry where T : AbstractFeatureController, new()
{
    internal override AbstractFeatureController Create()
    {
        var controller = new SceneObject(typeof(T).Name).AddComponent<T>();
        controller.Entry = this;
        controller.Object.SurviveSceneChanges();
        return controller;
    }
}
