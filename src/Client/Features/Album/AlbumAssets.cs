using SkiaSharp;
using Vantor;

namespace Duzu;

/// <summary>The names and colours of an album, which came later than this version of the game.</summary>
public sealed class AlbumAssetConfig : LocalizeFeatureAsset
{
    /// <summary>A text.</summary>
    public string titleTextToken = "";
    /// <summary>Lies below all of its pages; without it, it's the usual one.</summary>
    public string mainEventBgColor = "";
    public AlbumPageConfig[] pageConfigs = [];
}

public sealed class AlbumPageConfig
{
    public string id = "", titleTextToken = "", bgColor = "";
    public AlbumCardConfig[] cardConfigs = [];
    /// <summary>Has the pictures of its stickers; null when they came with the album's.</summary>
    public AssetBundleDetails? pageAssetDetails;

    public SKColor Colour => SKColor.TryParse(bgColor, out var colour) ? colour : new(0x7E, 0x35, 0x60);
}

/// <summary>A sticker's name.</summary>
public sealed class AlbumCardConfig
{
    public string titleTextToken = "";
    /// <summary>With or without its page's: "3" or "kitchen-3".</summary>
    public string pageLevelId = "";
}

/// <summary>
/// What an album looks like. "mainEventThemeBg" is its scene, and "mainEventPattern" lies below its pages and in the places of missing stickers; pages and
/// stickers are called by their ids. The stickers of each page can follow in a bundle of their own, so that the album opens sooner.
/// </summary>
public sealed class AlbumAssetDataWrapper() : EventAssets<AlbumAssetConfig>("album", config => config.pageConfigs.Select(page => page.id).Prepend(MainEventPattern).Prepend("mainEventThemeBg"))
{
    public const string MainEventPattern = "mainEventPattern";
    private const char CardAssetIdSeparator = '-';

    public string EventNameToken => Config?.titleTextToken ?? "ALBUM_TITLE";
    /// <summary>Null for the usual one.</summary>
    public SKColor? MainEventBgColor => SKColor.TryParse(Config?.mainEventBgColor ?? "", out var colour) ? colour : null;
    public AlbumPageConfig? GetPage(string pageId) => Array.Find(Config?.pageConfigs ?? [], page => page.id == pageId);
    protected override void OnResolved(Action ready)
    {
        foreach (var details in Config!.pageConfigs.Select(page => page.pageAssetDetails).OfType<AssetBundleDetails>()) AssetBundleRequestController.Instance.DownloadBundle(details, ready, DownloadPriority.OWNED);
    }

    public override SKImage? GetSprite(string name) => name.Split(CardAssetIdSeparator) is [var pageId, _] && GetPage(pageId)?.pageAssetDetails is { } own ? AssetBundleManager.getAssetBundle(own.name)?.Picture(name) : base.GetSprite(name);

    /// <summary>Everything that it names is there.</summary>
    public bool AllAssetsLoaded => AssetBundleLoaded && Config!.pageConfigs.All(page => page.pageAssetDetails == null || AssetBundleRequestController.Instance.IsAssetAvailable(page.pageAssetDetails));

    public string GetLocalizedEventNameToken() => LanguageManager.Instance.GetText(EventNameToken);
    /// <summary>Empty for a page without a name.</summary>
    public string GetLocalizedSetNameToken(string setId) => GetPage(setId) is { } page ? LanguageManager.Instance.GetText(page.titleTextToken) : "";

    public string GetCardNameToken(string cardId) => GetPage(cardId.Split(CardAssetIdSeparator)[0]) is { } page
        ? Array.Find(page.cardConfigs, card => DeriveCardAssetMainId(page.id, card.pageLevelId) == cardId)?.titleTextToken ?? "" : "";

    private static string DeriveCardAssetMainId(string pageId, string cardId) => cardId.StartsWith(pageId + CardAssetIdSeparator, StringComparison.Ordinal) ? cardId : $"{pageId}{CardAssetIdSeparator}{cardId}";
}
