namespace Duzu;

public sealed class AssetPreDownloadItem
{
    public string assetType = "";
    public List<string> ids = [];
}

public sealed class AssetPreDownloadResponse
{
    public List<AssetPreDownloadItem> assets = [];
    /// <summary>The versions of the lists: the server names the things again only when it has newer ones.</summary>
    public Dictionary<string, int> versions = [];
}

/// <summary>Fetches the art of things that many players have, before this player meets them. A kind keeps its list until the server has another.</summary>
public sealed class AssetPreDownloadController : AbstractController<AssetPreDownloadController>
{
    public void OnUserLogin(JSONNode data)
    {
        if (!data.IsObject) return;
        Log.Guard(() => Keep(Records.Read<AssetPreDownloadResponse>(data)));
        Fetch();
    }

    private static void Keep(AssetPreDownloadResponse popular)
    {
        DuzuCache.UpdateAssetPreDownloadAssets(popular.assets.GroupBy(item => item.assetType.ToLowerInvariant())
            .ToDictionary(kind => kind.Key, kind => kind.SelectMany(item => item.ids).Where(id => id.Length > 0).ToList()));
        DuzuCache.UpdateAssetPreDownloadVersions(popular.versions);
    }

    /// <summary>Fetches the art; again when a newer list of dice has come: it may hold what was missing.</summary>
    internal static void Fetch()
    {
        var lists = DuzuCache.AssetPreDownloadAssets;
        foreach (var id in lists.GetValueOrDefault(AssetBundleType.DICE) ?? []) AssetController.Instance.CheckAndDownloadDiceId(id);
        foreach (var id in lists.GetValueOrDefault(AssetBundleType.BOARD) ?? []) AssetController.Instance.CheckAndDownloadBoardAssets(id);
    }
}

public sealed class PopularAssetsFeature : Feature
{
    public override void AddExtendedParams(Dictionary<string, string> form) => form["featureAssetsVersions"] = DuzuCache.AssetPreDownloadVersionsJson;

    public override void OnExtendedLogin(UserGetExtendedResponse answer)
    {
        AssetPreDownloadController.Instance.OnUserLogin(answer.dataNode["popularAssets"]);
        // Of the other lists.
        if (answer.dataNode["versions"] is { IsObject: true } versions)
            DuzuCache.UpdateAssetPreDownloadVersions(Records.Read<Dictionary<string, int>>(versions));
    }
}

public static partial class DuzuCache
{
    /// <summary>The versions of the lists that are known, by name.</summary>
    internal static Dictionary<string, int> AssetPreDownloadVersions => assetPreDownloadVersions_.Value ?? [];
    public static string AssetPreDownloadVersionsJson => Records.WriteTyped(AssetPreDownloadVersions);
    private static readonly CacheValue<Dictionary<string, int>?> assetPreDownloadVersions_ =
        Record<Dictionary<string, int>>(CacheKeys.ASSET_PRE_DOWNLOAD_VERSIONS);

    /// <summary>The things whose art comes early, by kind.</summary>
    internal static Dictionary<string, List<string>> AssetPreDownloadAssets => assetPreDownloadAssets_.Value ?? [];
    private static readonly CacheValue<Dictionary<string, List<string>>?> assetPreDownloadAssets_ =
        Record<Dictionary<string, List<string>>>(CacheKeys.ASSET_PRE_DOWNLOAD_ASSETS);

    public static void UpdateAssetPreDownloadVersions(Dictionary<string, int> versions)
    {
        var known = AssetPreDownloadVersions;
        foreach (var (name, version) in versions) known[name] = version;
        assetPreDownloadVersions_.Value = known;
    }

    /// <summary>Stores the lists that the server has sent; a kind without a new list keeps its old one.</summary>
    public static void UpdateAssetPreDownloadAssets(Dictionary<string, List<string>> assets)
    {
        var known = AssetPreDownloadAssets;
        foreach (var (kind, ids) in assets.Where(list => list.Key.Length > 0 && list.Value.Count > 0)) known[kind] = [.. ids.Distinct()];
        assetPreDownloadAssets_.Value = known;
    }
}
