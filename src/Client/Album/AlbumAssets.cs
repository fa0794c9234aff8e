using SkiaSharp;
using Vantor;

namespace Duzu;

/// <summary>The names and colours of an album, which came later than this version of the game.</summary>
public sealed class AlbumAssetConfig : LocalizeFeatureAsset
{
    /// <summary>A text.</summary>
    public string titleTextToken = "";
    public AlbumPageConfig[] pageConfigs = [];
}

public sealed class AlbumPageConfig
{
    public string id = "", titleTextToken = "", bgColor = "";
    /// <summary>The names of its stickers.</summary>
    public string[] cardTokens = [];

    public SKColor Colour => SKColor.TryParse(bgColor, out var colour) ? colour : new(0x7E, 0x35, 0x60);
}

/// <summary>What an album shows that isn't the player's: fetched when it's known, and until then its pictures are missing.</summary>
public sealed class AlbumAssets
{
    private const string Kind = "album";

    private string bundle_ = "";
    private uint version_;

    private AlbumAssetConfig? Config { get; set; }

    public bool AssetBundleLoaded => Config != null;
    public string EventNameToken => Config?.titleTextToken ?? "ALBUM_TITLE";

    public void Resolve(AlbumInfo album, Action ready)
    {
        if (album.bundle.Length == 0 || (album.bundle, album.version) == (bundle_, version_) && AssetBundleLoaded) return;
        (bundle_, version_, Config) = (album.bundle, album.version, null);
        // Whoever asks first says what it must be like.
        AssetBundleManager.getAssetBundle(album.bundle, Kind, album.version, album.crc, DownloadPriority.OWNED);
        AssetBundleRequestController.Instance.RequestAsset<AlbumAssetConfig>(new() { name = album.bundle, type = Kind, version = (int)album.version }, config =>
        {
            // Another album may have begun meanwhile.
            if (album.bundle != bundle_) return;
            Config = config;
            Prepare(config.pageConfigs.Select(page => page.id).Prepend("scene"));
            ready();
        }, initializeLocalization: true);
    }

    public SKImage? GetSprite(string name) => AssetBundleManager.getAssetBundle(bundle_)?.Picture(name);

    /// <summary>They are drawn by the time that somebody wants to see them.</summary>
    public void Prepare(IEnumerable<string> names)
    {
        var all = names.ToArray();
        Log.Watch(Task.Run(() => { foreach (var name in all) GetSprite(name); }));
    }

    public AlbumPageConfig? GetPage(string pageId) => Array.Find(Config?.pageConfigs ?? [], page => page.id == pageId);
}
