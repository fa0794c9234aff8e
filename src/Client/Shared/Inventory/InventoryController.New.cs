namespace Duzu;

/// <summary>What the player has not looked at yet: things they got, and those that a newer catalogue has brought. It's remembered on the device.</summary>
public sealed partial class InventoryController
{
    /// <summary>Things are new for a day. Those that came with the game count as if that day had ended a second ago.</summary>
    private const long NEW_TAG_EXPIRY_TIME = TIME_IN_SECONDS.DAY, PACKED_CONFIG_EXPIRY_OFFSET = 1;
    private const string NewItemVersion = "1";
    /// <summary>Until when things are new, by kind and pack: seconds since 1970.</summary>
    private readonly Dictionary<InventoryCardType, Dictionary<string, long>> NewItemConfigByType = [];
    private HashSet<string>? seen_;
    private HashSet<string> Seen => seen_ ??= [.. DuzuCache.SeenItems.Split(' ', StringSplitOptions.RemoveEmptyEntries)];

    private static string KeyOf(string kind, string id) => $"{kind}:{id}";
    // Whoever has looked at a thing on sale finds it new once more when they have got it.
    private static string KeyOf(InventoryCardInfo card) => (card.IsOwned ? "" : "~") + KeyOf(card.Kind, card.assetId);

    /// <summary>The name of a kind in the list of new things; empty for those whose things are never new.</summary>
    private static string GetNewItemConfigName(InventoryCardType cardType) => cardType switch
    {
        InventoryCardType.DICE => "DiceNewConfiguration",
        InventoryCardType.FRAME => "FrameNewConfiguration",
        InventoryCardType.EMOJIPACK => "EmojiPackNewConfiguration",
        InventoryCardType.BOARD => "BoardNewConfiguration",
        InventoryCardType.PAWN => "PawnNewConfiguration",
        _ => "",
    };

    /// <summary>
    /// Marks the new things of a catalogue: they are new for a day. Those that came with the game aren't, and at the first launch nothing is.
    /// </summary>
    /// <param name="viewNames">All packs of the catalogue.</param>
    public void PrepareNewItemData(InventoryCardType cardType, IEnumerable<string> viewNames, bool isPackedConfiguration)
    {
        if (GetNewItemConfigName(cardType).Length == 0) return;
        var (stored, now) = (LoadNewItemConfig(cardType), Utils.SecondsNow());
        var expiry = isPackedConfiguration || ApplicationController.Instance.isFirstLaunch ? now - PACKED_CONFIG_EXPIRY_OFFSET : now + NEW_TAG_EXPIRY_TIME;
        var all = NewItemConfigByType[cardType] = viewNames.Distinct().ToDictionary(name => name, name => stored.GetValueOrDefault(name, expiry));
        if (all.Count != stored.Count || all.Keys.Any(name => !stored.ContainsKey(name))) SaveNewItemConfig(cardType, all);
    }

    private Dictionary<string, long> LoadNewItemConfig(InventoryCardType cardType)
    {
        if (!NewItemConfigByType.TryGetValue(cardType, out var known)) NewItemConfigByType[cardType] = known = ReadNewItemConfig(cardType);
        return known;
    }

    private static Dictionary<string, long> ReadNewItemConfig(InventoryCardType cardType)
    {
        var name = GetNewItemConfigName(cardType);
        if (!File.Exists(ConfigurationController.PathOf(name, NewItemVersion)))
        {
            // Earlier versions kept the new things of all kinds together.
            var prefix = KeyOf(GetTypeString(cardType), "");
            return ParseNewItemConfig(JSONNode.Parse(DuzuCache.NewItems)).Where(item => item.Key.StartsWith(prefix, StringComparison.Ordinal))
                .ToDictionary(item => item.Key[prefix.Length..], item => item.Value);
        }
        Dictionary<string, long> stored = [];
        ConfigurationController.Instance.LoadConfigurationAsJson(name, NewItemVersion, document => stored = ParseNewItemConfig(document));
        return stored;
    }

    private static Dictionary<string, long> ParseNewItemConfig(JSONNode jsonData) => Maps.Of(jsonData, time => time.Long);

    private static void SaveNewItemConfig(InventoryCardType cardType, Dictionary<string, long> expiryByViewName) =>
        ConfigurationController.Instance.SaveConfigurationFile(NewItemVersion, NewItemVersion, Records.ToNode(expiryByViewName),
            GetNewItemConfigName(cardType), null);

    // Each session has a new controller, but catalogues are read only once: the file knows what they brought.
    private bool IsNewItem(InventoryCardType cardType, string viewName) =>
        GetNewItemConfigName(cardType).Length > 0 && LoadNewItemConfig(cardType).GetValueOrDefault(viewName) > Utils.SecondsNow();

    private bool IsNew(InventoryCardType type, string id, ItemInfo item) => IsInventoryIdOwned(GetTypeString(type), id)
        ? item.purchaseInfo.purchaseWithNew != PurchaseType.NONE && !Seen.Contains(KeyOf(GetTypeString(type), id))
        : IsNewItem(type, item.viewName) && !Seen.Contains("~" + KeyOf(GetTypeString(type), id));

    public void See(params IEnumerable<InventoryCardInfo> cards)
    {
        if (cards.Count(card => card.isNew && Seen.Add(KeyOf(card))) == 0) return;
        DuzuCache.SeenItems = string.Join(' ', Seen);
        RearrangeOrders();
    }
}

public static partial class DuzuCache
{
    /// <summary>What the player has looked at, with blanks between: "dice:7" for a thing they had, "~dice:7" for one they didn't have yet.</summary>
    public static string SeenItems { get => seenItems_.Value; set => seenItems_.Value = value; }
    private static readonly CacheValue<string> seenItems_ = Text(PerPlayer("tw:t:inventory_seen"));

    /// <summary>Until when each thing is new, as "dice:7": only earlier versions wrote it.</summary>
    public static string NewItems => newItems_.Value;
    private static readonly CacheValue<string> newItems_ = Text("tw:t:new_items", "{}");
}
