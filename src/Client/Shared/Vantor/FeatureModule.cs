using Duzu;

namespace Vantor;

/// <summary>The library's features by their addresses.</summary>
public sealed class FeatureModule
{
    private readonly Dictionary<string, AbstractFeatureController> featureControllers = [];

    public IEnumerable<AbstractFeatureController> All => featureControllers.Values;

    public bool isFeatureRegistered(string featureUri) => featureControllers.ContainsKey(featureUri);

    /// <summary>Adds a feature; the first one at an address stays.</summary>
    public void RegisterFeature(VantorFeatureEntry entry)
    {
        if (!isFeatureRegistered(entry.featureId)) featureControllers.Add(entry.featureId, entry.Create());
    }

    /// <param name="feature">Its address or its name: servers use both.</param>
    public AbstractFeatureController? GetFeatureControllerInternal(string feature)
    {
        var controller = featureControllers.GetValueOrDefault(feature) ?? featureControllers.Values.FirstOrDefault(one => one.GetFeatureName() == feature);
        if (controller == null) TWLogger.LogException($"FeatureModule: controller not found for: {feature}");
        return controller;
    }

    /// <summary>The versions of features' data that the client has, by address, for features whose data come with the library's own answer.</summary>
    public Dictionary<string, FeatureServiceConnectRequestPayload> BuildVantorZeroFeatureParams(IEnumerable<string> featureUris) =>
        featureUris.Where(isFeatureRegistered).ToDictionary(uri => uri, uri => featureControllers[uri].BuildVantorZeroFeatureParams());

    /// <summary>Hands a feature its part of the library's answer.</summary>
    /// <param name="featureId">The feature's address.</param>
    /// <param name="aggregatedFeaturePayload">The feature's data: a number when there are none. When nothing has come, the feature asks by itself.</param>
    public void HandleFeatureConnection(string featureId, JSONNode aggregatedFeaturePayload)
    {
        if (GetFeatureControllerInternal(featureId) is not { } feature) return;
        if (aggregatedFeaturePayload.IsObject) feature.HandleServiceConnectAck(aggregatedFeaturePayload);
        else if (aggregatedFeaturePayload.Exists) feature.IsTold = true;
        else feature.SendServiceConnect();
    }
}
