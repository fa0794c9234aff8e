using SkiaSharp;
using Vantor;

namespace Duzu;

/// <summary>The names and colours of an album. Albums can come without a new version of the game.</summary>
public sealed class AlbumAssetConfig : LocalizeFeatureAsset
{
    /// <summary>The token of the album's name.</summary>
    public string titleTextToken = "";
    /// <summary>The colour below all of the album's pages; empty for the usual one.</summary>
    public string mainEventBgColor = "";
    public AlbumPageConfig[] pageConfigs = [];
    /// <summary>
    /// The bundle with the album's scene, its pattern and the pictures of its pages; null when they are in the same bundle as this configuration.
    /// </summary>
    public AssetBundleDetails? albumAssetDetails;
}

public sealed class AlbumPageConfig
{
    public string id = "", titleTextToken = "", bgColor = "";
    public AlbumCardConfig[] cardConfigs = [];
    /// <summary>The bundle with the pictures of the page's stickers; null when they are in the album's own bundle.</summary>
    public AssetBundleDetails? pageAssetDetails;

    public SKColor Colour => ViewExtension.ConvertStringToColor(bgColor) ?? new(0x7E, 0x35, 0x60);
}

/// <summary>A page and its stickers, as their bundles have them.</summary>
public sealed class PageAbData(AlbumAssetDataWrapper album, AlbumPageConfig pageConfig)
{
    public AlbumPageConfig PageConfig => pageConfig;
    /// <summary>The stickers by their whole ids, such as "kitchen-3". Of two with the same id the later one counts.</summary>
    public IReadOnlyDictionary<string, AlbumCardConfig> cardsAbData { get; } = pageConfig.cardConfigs
        .GroupBy(card => AlbumAssetDataWrapper.DeriveCardAssetMainId(pageConfig.id, card.pageLevelId)).ToDictionary(same => same.Key, same => same.Last());

    public bool PageAllAssetsLoaded => pageConfig.pageAssetDetails is not { } own || AssetBundleRequestController.Instance.IsAssetAvailable(own);
    public SKImage? GetSummarySprite() => album.GetSprite(pageConfig.id);
    /// <summary>The picture of a sticker; null while it isn't there.</summary>
    public SKImage? GetCardSprite(string cardId) =>
        pageConfig.pageAssetDetails is { } own ? AssetBundleManager.getAssetBundle(own.name) is { } bundle
            ? bundle.Picture(cardId) ?? bundle.Picture(cardId[(cardId.IndexOf('-') + 1)..])
            : null
        : album.GetOwnSprite(cardId);
}

/// <summary>A sticker's name.</summary>
public sealed class AlbumCardConfig
{
    public string titleTextToken = "";
    /// <summary>The sticker's id, with or without its page's: "3" or "kitchen-3".</summary>
    public string pageLevelId = "";
}

/// <summary>
/// What an album looks like. "mainEventThemeBg" is its scene, "mainEventPromoThemeBg" that of its invitation, "lobbyIconTemplate" the
/// lobby's picture, and "mainEventPattern" lies below its pages and in the places of missing stickers; pages and
/// stickers are called by their ids. The stickers of each page can follow in a bundle of their own, so that the album opens sooner.
/// </summary>
public sealed class AlbumAssetDataWrapper()
    : EventAssets<AlbumAssetConfig>(config => config.pageConfigs.Select(page => page.id).Prepend(MainEventPattern).Prepend("mainEventThemeBg"))
{
    public const string MainEventPattern = "mainEventPattern";
    private const char CardAssetIdSeparator = '-';

    private sealed record Index(AlbumAssetConfig? Of, IReadOnlyDictionary<string, PageAbData> Pages);
    private volatile Index? index_;

    /// <summary>The pages by their ids; empty until the album is loaded. Other threads read it, too, so it's replaced as a whole.</summary>
    public IReadOnlyDictionary<string, PageAbData> pageData
    {
        get
        {
            var (config, index) = (Config, index_);
            if (index == null || index.Of != config)
            {
                var pages = new Dictionary<string, PageAbData>();
                foreach (var page in config?.pageConfigs ?? []) pages[page.id] = new(this, page);
                index_ = index = new(config, pages);
            }
            return index.Pages;
        }
    }

    public string EventNameToken => Config?.titleTextToken ?? "ALBUM_TITLE";
    /// <summary>The colour behind the event; null for the usual one.</summary>
    public SKColor? MainEventBgColor => ViewExtension.ConvertStringToColor(Config?.mainEventBgColor);
    public AlbumPageConfig? GetPage(string pageId) => pageData.GetValueOrDefault(pageId)?.PageConfig;
    private PageAbData? PageOf(string cardId) => pageData.GetValueOrDefault(cardId.Split(CardAssetIdSeparator)[0]);

    protected override void OnResolved(Action ready)
    {
        foreach (var details in Config!.pageConfigs.Select(page => page.pageAssetDetails).Prepend(Config.albumAssetDetails)
            .OfType<AssetBundleDetails>().Where(details => details.name.Length > 0))
            AssetBundleRequestController.Instance.DownloadBundle(details, ready, DownloadPriority.OWNED);
    }

    protected override string PictureBundle => Config?.albumAssetDetails is { name.Length: > 0 } own ? own.name : base.PictureBundle;

    /// <summary>The picture with the given name in the album's bundles; a sticker's id gives its picture.</summary>
    public override SKImage? GetSprite(string name) => PageOf(name) is { } page && name != page.PageConfig.id ? page.GetCardSprite(name) : GetOwnSprite(name);
    internal SKImage? GetOwnSprite(string name) => base.GetSprite(name);

    /// <summary>Whether the bundles of the album and of all its pages are loaded.</summary>
    public bool AllAssetsLoaded => AssetBundleLoaded && pageData.Values.All(page => page.PageAllAssetsLoaded);

    public string GetLocalizedEventNameToken() => LanguageManager.Instance.GetText(EventNameToken);
    /// <summary>The name of a page in the player's language; empty for an unknown page.</summary>
    public string GetLocalizedSetNameToken(string setId) => GetPage(setId) is { } page ? LanguageManager.Instance.GetText(page.titleTextToken) : "";

    public string GetCardNameToken(string cardId) => PageOf(cardId)?.cardsAbData.GetValueOrDefault(cardId)?.titleTextToken ?? "";

    internal static string DeriveCardAssetMainId(string pageId, string cardId)
    {
        (pageId, cardId) = (pageId.Trim(), cardId.Trim());
        return pageId.Length == 0 || cardId.StartsWith(pageId + CardAssetIdSeparator, StringComparison.Ordinal) ? cardId
            : cardId.Length == 0 ? pageId : $"{pageId}{CardAssetIdSeparator}{cardId}";
    }
}
