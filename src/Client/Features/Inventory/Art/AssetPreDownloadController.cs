/*
 * Keeps lists of popular things and downloads the art of the dice and boards among them. At login
 * PopularAssetsFeature sends the versions held, and passes the "popularAssets" of the answer to
 * OnUserLogin. There Keep merges the news into DuzuCache, and Fetch then starts downloads from
 * what the cache holds, old lists included.
 */
namespace Duzu;

public sealed class AssetPreDownloadItem
{
    public string assetType = "";
    public List<string> ids = [];
}

public sealed class AssetPreDownloadResponse
{
    public List<AssetPreDownloadItem> assets = [];
    /// <summary>The server names the things again only when it has newer lists.</summary>
    public Dictionary<string, int> versions = [];
}

/// <summary>Fetches the art of what many players have before anybody meets it. A kind keeps its list until the server has another.</summary>
public sealed class AssetPreDownloadController : AbstractController<AssetPreDownloadController>
{
    public void OnUserLogin(JSONNode data)
    {
        // An answer without such an object changes no list and starts no download.
        if (!data.IsObject) return;
        Log.Guard(() => Keep(Records.Read<AssetPreDownloadResponse>(data)));
        Fetch();
    }

    private static void Keep(AssetPreDownloadResponse popular)
    {
        var lists = DuzuCache.AssetPreDownloadAssets ?? [];
        // Entries of a kind are joined whatever their case: "Dice" with a and b, and "dice" with b
        // and c, give "dice" with a, b and c. A kind that comes without ids keeps its old list.
        foreach (var kind in popular.assets.Where(item => item.assetType.Length > 0).GroupBy(item => item.assetType.ToLowerInvariant()))
            if (kind.SelectMany(item => item.ids).Where(id => id.Length > 0).Distinct().ToList() is { Count: > 0 } ids) lists[kind.Key] = ids;
        DuzuCache.AssetPreDownloadAssets = lists;
        // Versions come after the lists: should merging those fail, the old versions are still the
        // ones sent at the next login. Names that the answer leaves out keep their number.
        var versions = DuzuCache.AssetPreDownloadVersions ?? [];
        foreach (var (name, version) in popular.versions) versions[name] = version;
        DuzuCache.AssetPreDownloadVersions = versions;
    }

    /// <summary>Again when a newer list of dice has come: it may hold what was missing.</summary>
    internal static void Fetch()
    {
        var lists = DuzuCache.AssetPreDownloadAssets ?? [];
        // The list has ids, but the download wants the bundle's name from the configuration. Dice
        // that it doesn't know yet are passed over until a later Fetch.
        foreach (var id in lists.GetValueOrDefault(AssetBundleType.DICE) ?? [])
            if (ConfigurationController.Instance.DiceConfiguration.GetDiceInfo(id) is { } dice) AssetController.Instance.CheckAndDownloadDice(dice.assetBundleName, false);
        foreach (var id in lists.GetValueOrDefault(AssetBundleType.BOARD) ?? []) AssetController.Instance.CheckAndDownloadBoardAssets(id);
    }
}

public sealed class PopularAssetsFeature : Feature
{
    public override void AddExtendedParams(Dictionary<string, string> form) => form["featureAssetsVersions"] = Records.WriteTyped(DuzuCache.AssetPreDownloadVersions ?? []);
    public override void OnExtendedLogin(UserGetExtendedResponse answer) => AssetPreDownloadController.Instance.OnUserLogin(answer.dataNode["popularAssets"]);
}

public static partial class DuzuCache
{
    internal static Dictionary<string, int>? AssetPreDownloadVersions { get => assetPreDownloadVersions_.Value; set => assetPreDownloadVersions_.Value = value; }
    private static readonly CacheValue<Dictionary<string, int>?> assetPreDownloadVersions_ = Record<Dictionary<string, int>>("tw:t:asset_pre_download_versions");

    internal static Dictionary<string, List<string>>? AssetPreDownloadAssets { get => assetPreDownloadAssets_.Value; set => assetPreDownloadAssets_.Value = value; }
    private static readonly CacheValue<Dictionary<string, List<string>>?> assetPreDownloadAssets_ = Record<Dictionary<string, List<string>>>("tw:t:asset_pre_download_assets");
}
