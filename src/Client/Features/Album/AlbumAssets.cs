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

public sealed class AlbumAssets() : EventAssets<AlbumAssetConfig>("album", config => config.pageConfigs.Select(page => page.id).Prepend("scene"))
{
    public string EventNameToken => Config?.titleTextToken ?? "ALBUM_TITLE";
    public AlbumPageConfig? GetPage(string pageId) => Array.Find(Config?.pageConfigs ?? [], page => page.id == pageId);
}
