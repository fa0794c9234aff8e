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
    public AlbumCardConfig[] cardConfigs = [];

    public SKColor Colour => SKColor.TryParse(bgColor, out var colour) ? colour : new(0x7E, 0x35, 0x60);
}

/// <summary>A sticker's name.</summary>
public sealed class AlbumCardConfig
{
    public string titleTextToken = "";
    /// <summary>With or without its page's: "3" or "kitchen-3".</summary>
    public string pageLevelId = "";
}

/// <summary>What an album looks like. Its pictures are called as what they show: "scene", pages and stickers by their ids.</summary>
public sealed class AlbumAssetDataWrapper() : EventAssets<AlbumAssetConfig>("album", config => config.pageConfigs.Select(page => page.id).Prepend("scene"))
{
    private const char CardAssetIdSeparator = '-';

    public string EventNameToken => Config?.titleTextToken ?? "ALBUM_TITLE";
    public AlbumPageConfig? GetPage(string pageId) => Array.Find(Config?.pageConfigs ?? [], page => page.id == pageId);
    public string GetLocalizedEventNameToken() => LanguageManager.Instance.GetText(EventNameToken);
    /// <summary>Empty for a page without a name.</summary>
    public string GetLocalizedSetNameToken(string setId) => GetPage(setId) is { } page ? LanguageManager.Instance.GetText(page.titleTextToken) : "";

    public string GetCardNameToken(string cardId) => GetPage(cardId.Split(CardAssetIdSeparator)[0]) is { } page
        ? Array.Find(page.cardConfigs, card => DeriveCardAssetMainId(page.id, card.pageLevelId) == cardId)?.titleTextToken ?? "" : "";

    private static string DeriveCardAssetMainId(string pageId, string cardId) => cardId.StartsWith(pageId + CardAssetIdSeparator, StringComparison.Ordinal) ? cardId : $"{pageId}{CardAssetIdSeparator}{cardId}";
}
