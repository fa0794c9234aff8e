namespace Duzu;

/// <summary>The art of things in use, at the table and elsewhere. Much of it ships with the game; the rest is fetched for whoever shows it.</summary>
public static class ItemArt
{
    private static readonly Dictionary<string, ConfigType> lists_ = new()
    {
        ["dice"] = ConfigType.DICECONFIG, ["frame"] = ConfigType.FRAMECONFIG, ["board"] = ConfigType.BOARDCONFIG, ["pawn"] = ConfigType.PAWN,
        ["trail"] = ConfigType.TRAIL,
        ["emoji"] = ConfigType.EMOJICONFIG, ["gift"] = ConfigType.GIFTCONFIG,
    };

    /// <summary>The picture of an emoji or a gift, as the configuration names it: new ones may come without a new version of the game.</summary>
    public static string Picture(string kind, string id)
    {
        var all = ConfigurationController.Instance;
        var name = kind == "emoji" ? all.EmojiConfiguration.GetInfo(id).SpriteName : all.GiftConfiguration.GiftList.GetValueOrDefault(id)?.IconName;
        return (string.IsNullOrEmpty(name) ? null : Art.Pictures.Named(name)) ?? Art.Pictures.Find(kind, id)!;
    }

    /// <summary>Shows an emoji or a gift, and shows it anew once its picture has come.</summary>
    public static void Show(Picture place, string kind, string id)
    {
        var shown = place.Art = Picture(kind, id);
        Await(kind, id, 1, place, () =>
        {
            // It may show something else by now.
            if (place.Art == shown) place.Art = Picture(kind, id);
        });
    }

    /// <summary>
    /// Fetches the art of a thing. True when it's all here, or can't be had; otherwise the thing looks like the one that everybody has, and
    /// <paramref name="arrived"/> is called when more of its art has come.
    /// </summary>
    /// <param name="kind">"dice", "pawn", "frame", "board", "trail", "emoji" or "gift"; of all others everything ships.</param>
    /// <param name="shower">The component that shows the thing: once it has gone, nobody is called back.</param>
    public static bool Await(string kind, string id, int level, Component shower, Action arrived)
    {
        void Tell()
        {
            if (shower.Exists()) arrived();
        }
        if (Bundles(kind, id, (uint)level) is not { } bundles)
        {
            AwaitList(lists_[kind], Tell);
            return false;
        }
        var absent = bundles.Where(art => art.Version > 0 && !AssetBundleManager.IsBundleInMemory(art.BundleName)).ToArray();
        foreach (var art in absent)
            AssetBundleRequestController.Instance.DownloadBundle(new() { name = art.BundleName, type = art.Type, version = (int)art.Version },
                Tell, DownloadPriority.OWNED, art.Crc, givenUp: Tell);
        var missing = Array.FindAll(absent, art => AssetBundleManager.IsOnItsWay(art.BundleName));
        if (missing.Length > 0) CountMissing(kind, id, level, missing[0].BundleName);
        return missing.Length == 0;
    }

    private static void CountMissing(string kind, string id, int level, string bundle)
    {
        if (kind == "pawn") TW.StatsController.CountV2("debug", 2, "pawntheme", id, bundle);
        else if (kind == "frame" && level > 1) TW.StatsController.CountV2("debug", 1, "asset_issue", "asset_bundle_null", $"frame_{id}_{level}");
        else if (kind == "dice" && level > 1) TW.StatsController.CountV2("debug", 1, "asset_issue", "asset_bundle_null", $"dice{id}_{level}", bundle);
    }

    /// <summary>Waits for a list: others may have things that this client is still to hear of.</summary>
    private static void AwaitList(ConfigType list, Action loaded)
    {
        ConfigurationController.Instance.RegisterCallbackForConfigLoad(list, Once);

        void Once()
        {
            ConfigurationController.Instance.UnRegisterCallbackForConfigLoad(list, Once);
            loaded();
        }
    }

    /// <summary>The bundles of a thing; null for what isn't in the list. What everybody has needs none.</summary>
    private static AssetBundleParams[]? Bundles(string kind, string id, uint level)
    {
        var all = ConfigurationController.Instance;
        if (id is "" or "default" || !lists_.ContainsKey(kind)) return [];
        if (kind == "dice" && all.DiceConfiguration.GetDiceInfo(id) is { } die)
        {
            var better = all.DiceConfiguration.GetUpgradeAssetBundleInfoForLevel(die, level);
            return [new(better?.assetBundleName ?? die.assetBundleName, better?.version ?? die.version, AssetBundleType.DICE, die.crc),
                new(die.inventoryImageName, die.inventoryImageVersion, AssetBundleType.DICEINVENTORYIMG, die.crc)];
        }
        if (kind == "frame" && all.FrameConfiguration.GetFrameInfo(id) is { } frame)
        {
            var better = all.FrameConfiguration.GetUpgradeAssetBundleInfoForLevel(id, level);
            return [new(better?.assetBundleName ?? frame.AssetBundleName, better?.version ?? frame.Version, AssetBundleType.FRAME, frame.Crc)];
        }
        if (kind == "board" && all.BoardConfiguration.BoardList.GetValueOrDefault(id) is { } board)
            return [new(board.AssetBundleName, board.Version, AssetBundleType.BOARD, board.Crc)];
        if (kind == "emoji" && all.EmojiConfiguration.EmojiList.GetValueOrDefault(id) is { } emoji)
            return [new(emoji.AssetBundleName, emoji.Version, AssetBundleType.EMOJI, emoji.Crc)];
        if (kind == "gift" && all.GiftConfiguration.GiftList.GetValueOrDefault(id) is { } gift)
            return [new(gift.GiftAssetName, gift.GiftAssetVerion, AssetBundleType.GIFT, gift.GiftAssetCrc)];
        return kind switch
        {
            "pawn" => Bundle(ConfigurationController.Pawn.Config, AssetBundleType.PAWN),
            "trail" => Bundle(ConfigurationController.TileTrail.Config, AssetBundleType.TRAIL),
            _ => null,
        };

        AssetBundleParams[]? Bundle(CollectibleConfiguration? things, string type) =>
            things?.AssetInfo.GetValueOrDefault(id)?.assetDlc is { } art ? [new(art.bundleName, art.version, type, 0)] : null;
    }
}
