using TW;

namespace Duzu;

// Features with several configurations at once, as one for each event: each is kept until its event is over.
public sealed partial class ConfigurationController
{
    private sealed class StoredFeatureData
    {
        public string FeatureId = "", JsonData = "";
        public long ExpiryUnixSeconds;
    }

    private static string SectionOf(string featureName, string featureId) => $"{featureName}/{featureId}/config";

    /// <param name="expiry">When it's out of date, in seconds since 1970.</param>
    public void SaveFeatureConfigs(string featureName, string featureId, JSONNode featureConfig, long expiry) =>
        DiskCacheHandler.getInstance().UpdateData(SectionOf(featureName, featureId), featureId,
            Records.Write(new StoredFeatureData { FeatureId = featureId, JsonData = featureConfig.ToString(), ExpiryUnixSeconds = expiry }));

    /// <summary>The feature's configurations that haven't expired, by id. Expired ones are deleted.</summary>
    public Dictionary<string, JSONNode> LoadFeatureConfigs(string featureName)
    {
        var cache = DiskCacheHandler.getInstance();
        var found = new Dictionary<string, JSONNode>();
        foreach (var section in cache.GetAllSectionsWithPrefix(featureName + "/"))
        {
            if (section.Split('/') is not [_, var id, .., "config"] || JSONNode.ParseOrNone(cache.Value(section, id, "")) is not { IsObject: true } stored)
                continue;
            var data = Records.Read<StoredFeatureData>(stored);
            if (Utils.SecondsNow() > data.ExpiryUnixSeconds) cache.deleteSectionAndChildren($"{featureName}/{id}");
            else found[id] = JSONNode.ParseOrNone(data.JsonData);
        }
        return found;
    }
}
