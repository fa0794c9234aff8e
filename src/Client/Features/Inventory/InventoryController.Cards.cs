namespace Duzu;

/// <summary>What the player can do with a thing.</summary>
public enum InventoryCardState { NONE = 0, LOCKED = 1, OWNED = 2, EQUIPPED = 3, PURCHASE_MONEY = 4, PURCHASE_ADS = 5, FRAGMENTS_COLLECTING = 6, FRAGMENTS_COMPLETE = 7, RENTED = 8, DECK_CARD = 9, FEATURE_SPECIAL = 10 }

/// <summary>How things are come by: sold or given by a feature, for clips, from pieces, as prizes; and those that the player has.</summary>
public enum InventoryAssetCategory { NONE, SPECIAL, ADS, CHEST, EVENTS, OWNED }

/// <summary>What can be done with things, in the order in which they are listed.</summary>
public enum InventorySortOrderEnum { Default, Claim, Ads, Cards, Buy, Locked, Owned }

/// <param name="Level">0 for what isn't owned.</param>
/// <param name="MaxLevel">0 for what has only one.</param>
/// <param name="Fragments">The player's pieces of it, or the clips watched for it.</param>
/// <param name="MaxFragments">What it takes to put it together, or to make it better; 0 when pieces are of no use.</param>
/// <param name="IsNew">Not looked at yet.</param>
/// <param name="Special">The feature that gives it now, to whoever lacks it.</param>
public sealed record InventoryCardInfo(InventoryCardType Type, string AssetId, ItemInfo Item, InventoryCardState State, int Level, int MaxLevel, int Fragments, int MaxFragments, bool IsNew, RewardSource? Special)
{
    public string Kind => InventoryController.GetTypeString(Type);
    public string Rarity => Item.Price.Rarity;
    public bool IsOwned => Level > 0;
    /// <summary>Only the store has it, now and then.</summary>
    public bool IsSoldOut => State == InventoryCardState.LOCKED && Item.Price.purchaseWithNew == PurchaseType.MONEY;
    public bool CanUpgrade => IsOwned && MaxFragments > 0 && Fragments >= MaxFragments;
    /// <summary>Whether or not the player has it already.</summary>
    public InventoryAssetCategory Category => Special != null ? InventoryAssetCategory.SPECIAL : Item.Price.purchaseWithNew switch
    {
        PurchaseType.COINS or PurchaseType.CASH or PurchaseType.MONEY => InventoryAssetCategory.SPECIAL,
        PurchaseType.ADS => InventoryAssetCategory.ADS,
        PurchaseType.FRAGMENTS => InventoryAssetCategory.CHEST,
        _ => InventoryAssetCategory.EVENTS,
    };
    /// <summary>The look of its level.</summary>
    public string Picture => LookAt(Level);

    /// <summary>Some things change with their level.</summary>
    public string LookAt(int level)
    {
        var look = level < 2 ? "" : Type switch
        {
            InventoryCardType.DICE when ConfigurationController.Instance.DiceConfiguration is var dice && dice.GetDiceInfo(AssetId) is { } die => dice.GetUpgradeAssetBundleInfoForLevel(die, (uint)level)?.assetBundleName,
            InventoryCardType.FRAME => ConfigurationController.Instance.FrameConfiguration.GetUpgradeAssetBundleInfoForLevel(AssetId, (uint)level)?.assetBundleName,
            _ => "",
        };
        return string.IsNullOrEmpty(look) ? Item.Picture : look;
    }
}

public sealed partial class InventoryController
{
    /// <summary>Null when this version of the game doesn't know it.</summary>
    public InventoryCardInfo? GetInventoryCardInfo(InventoryCardType type, string assetId)
    {
        var kind = GetTypeString(type);
        if (FindItem(kind, assetId) is not { } item) return null;
        var (level, top) = (GetAssetLevel(kind, assetId), GetAssetMaxLevel(assetId, type));
        var needed = level > 0 ? level < top ? upgrades_.Fragments(kind, item.Price.Rarity, level + 1) : 0 : item.Price.purchaseWithNew is PurchaseType.FRAGMENTS or PurchaseType.ADS ? item.Price.amount : 0;
        var pieces = level == 0 && item.Price.purchaseWithNew == PurchaseType.ADS ? needed - (ProgressLeft.GetValueOrDefault(kind)?.GetValueOrDefault(assetId, needed) ?? needed)
            : FragmentProgress.GetValueOrDefault(kind)?.GetValueOrDefault(assetId) ?? 0;
        var special = level > 0 ? null : GetSpecialFeature(type, assetId);
        return new(type, assetId, item, GetCardState(type, assetId, item.Price, pieces, special), level, top, pieces, needed, IsNew(kind, assetId), special);
    }

    /// <param name="key">As in rewards: "dice_12".</param>
    public InventoryCardInfo? FindCard(string key) => key.Split('_', 2) is [var kind, var id] ? GetInventoryCardInfo(GetTypeFromString(kind), id) : null;

    private InventoryCardState GetCardState(InventoryCardType type, string id, PurchaseInfo price, int pieces, RewardSource? special)
    {
        var kind = GetTypeString(type);
        var owned = IsInventoryIdOwned(kind, id);
        var isRented = !owned && RentItemController.Instance.AssetInRentPeriod(kind, id);
        if (type == InventoryCardType.EMOJI) return PlayerEmojiDeck.Contains(id) ? InventoryCardState.DECK_CARD : owned ? InventoryCardState.OWNED : isRented ? InventoryCardState.RENTED : InventoryCardState.LOCKED;
        if ((owned || isRented) && IsInUse(type, id)) return InventoryCardState.EQUIPPED;
        if (owned) return InventoryCardState.OWNED;
        if (isRented) return InventoryCardState.RENTED;
        // Whoever has begun with the pieces wants to know how many there are.
        if (price.purchaseWithNew == PurchaseType.FRAGMENTS && pieces > 0) return pieces >= price.amount ? InventoryCardState.FRAGMENTS_COMPLETE : InventoryCardState.FRAGMENTS_COLLECTING;
        if (special != null) return InventoryCardState.FEATURE_SPECIAL;
        return price.purchaseWithNew switch
        {
            // Only bundles have it, now and then.
            PurchaseType.MONEY when price.packageId.Length == 0 => InventoryCardState.LOCKED,
            PurchaseType.COINS or PurchaseType.CASH or PurchaseType.MONEY => InventoryCardState.PURCHASE_MONEY,
            PurchaseType.ADS => InventoryCardState.PURCHASE_ADS,
            PurchaseType.FRAGMENTS when FragmentProgress.GetValueOrDefault(kind)?.ContainsKey(id) == true => InventoryCardState.FRAGMENTS_COLLECTING,
            _ => InventoryCardState.LOCKED,
        };
    }

    /// <summary>Who has chosen nothing plays with what everybody has.</summary>
    private bool IsInUse(InventoryCardType type, string id)
    {
        var used = UserController.GetCurrentUser()?.GetItemInUse(type) ?? "";
        return used.Length > 0 ? used == id : id == "default" && type is not InventoryCardType.EMOJIPACK;
    }

    private readonly Dictionary<(InventoryCardType, string), RewardSource?> specialOrder_ = [];

    /// <summary>The feature that gives it now. What the shop has of it takes nobody elsewhere.</summary>
    private RewardSource? GetSpecialFeature(InventoryCardType type, string assetId)
    {
        if (specialOrder_.TryGetValue((type, assetId), out var special)) return special;
        special = Enum.TryParse<TokkaraPassReward.RewardType>(GetTypeString(type), out var kind) ? RewardSources.Find(kind, assetId.Split('_')[^1]) : null;
        return specialOrder_[(type, assetId)] = special?.Feature == DuzuFeature.STORE ? null : special;
    }

    /// <summary>What the catalogue offers of a kind, in the order that this player sees.</summary>
    private IEnumerable<string> GetOrder(InventoryCardType type)
    {
        var (all, order) = (ConfigurationController.Instance, InventoryOrdering.GetValueOrDefault(GetTypeString(type), ""));
        IEnumerable<string?> ids = type switch
        {
            InventoryCardType.DICE => all.DiceConfiguration.OrderList.Named(order).Select(pack => all.DiceConfiguration.DicePackList.GetValueOrDefault(pack)?.assetId),
            InventoryCardType.FRAME => all.FrameConfiguration.OrderList.Named(order).Select(pack => all.FrameConfiguration.FramePackList.GetValueOrDefault(pack)?.assetId),
            InventoryCardType.BOARD => all.BoardConfiguration.OrderList.Named(order).Select(pack => all.BoardConfiguration.BoardPackList.GetValueOrDefault(pack)?.AssetId),
            InventoryCardType.PAWN => ConfigurationController.Pawn.Config?.GetOrder(order) ?? [],
            InventoryCardType.TRAIL => ConfigurationController.TileTrail.Config?.GetOrder(order) ?? [],
            InventoryCardType.EMOJIPACK => all.EmojiPackConfiguration.OrderList.Named(order),
            InventoryCardType.EMOJI => all.EmojiConfiguration.OrderList.Named(order),
            _ => [],
        };
        return ids.OfType<string>();
    }

    /// <summary>Everything of a kind, in the order in which it's shown.</summary>
    /// <param name="type">The kind.</param>
    /// <param name="category">Only what is come by like that; the player's own things are the last of them.</param>
    public List<InventoryCardInfo> GetOrders(InventoryCardType type, InventoryAssetCategory category = InventoryAssetCategory.NONE)
    {
        var kind = GetTypeString(type);
        // What isn't offered any more stays with whoever has it.
        var ids = GetOrder(type).Union(Inventory.GetValueOrDefault(kind)?.Keys ?? Enumerable.Empty<string>());
        var cards = ids.Select(id => GetInventoryCardInfo(type, id!)).OfType<InventoryCardInfo>();
        // Emojis are shown one by one as soon as their pack is the player's; until then the pack is for sale.
        if (type == InventoryCardType.EMOJIPACK) cards = GetOrders(InventoryCardType.EMOJI).Where(card => card.State is InventoryCardState.OWNED or InventoryCardState.RENTED).Concat(cards.Where(card => !card.IsOwned && card.State != InventoryCardState.RENTED));
        if (category == InventoryAssetCategory.OWNED) cards = cards.Where(card => card.IsOwned || card.State is InventoryCardState.RENTED or InventoryCardState.EQUIPPED);
        else if (category != InventoryAssetCategory.NONE) cards = cards.Where(card => card.Category == category);
        // Whoever looks for something new finds it before what they have.
        if (category is not (InventoryAssetCategory.NONE or InventoryAssetCategory.OWNED)) return [.. cards.OrderBy(card => card.IsOwned).ThenByDescending(card => card.IsNew).ThenByDescending(RarityOf).ThenByDescending(card => card.Special != null).ThenByDescending(card => card.State == InventoryCardState.FRAGMENTS_COMPLETE).ThenByDescending(card => card.Item.Price.amount)];
        var groups = Groups();
        return [.. cards.OrderBy(card => LoanForClips(card) == null).ThenBy(card => Array.IndexOf(groups, GroupOf(card))).ThenBy(PlaceAmongOwn).ThenByDescending(RarityOf).ThenByDescending(card => card.Item.Price.amount)];
    }

    private static InventoryItemRarity RarityOf(InventoryCardInfo card) => InventoryHelper.GetRarityFromText(card.Rarity);

    private static InventorySortOrderEnum GroupOf(InventoryCardInfo card) => card.State switch
    {
        InventoryCardState.FRAGMENTS_COMPLETE => InventorySortOrderEnum.Claim,
        InventoryCardState.PURCHASE_ADS => InventorySortOrderEnum.Ads,
        InventoryCardState.FRAGMENTS_COLLECTING => InventorySortOrderEnum.Cards,
        InventoryCardState.PURCHASE_MONEY or InventoryCardState.FEATURE_SPECIAL => InventorySortOrderEnum.Buy,
        InventoryCardState.LOCKED => InventorySortOrderEnum.Locked,
        _ => InventorySortOrderEnum.Owned,
    };

    /// <summary>What is in use, what can be made better, and what is new come before the rest; borrowed things follow.</summary>
    private static int PlaceAmongOwn(InventoryCardInfo card) => card switch
    {
        { State: InventoryCardState.EQUIPPED } => 0,
        { CanUpgrade: true } => 1,
        { IsNew: true } => 2,
        { State: InventoryCardState.RENTED } => 4,
        _ => 3,
    };

    /// <summary>What the server thinks best for the player comes first.</summary>
    private InventorySortOrderEnum GetDefaultSorting() => ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_INVENTORY_FILTER) < 2 ? InventorySortOrderEnum.Default : defaultFilter_ switch
    {
        InventoryFilter.Ads => InventorySortOrderEnum.Ads,
        InventoryFilter.Cards => InventorySortOrderEnum.Cards,
        InventoryFilter.Buy => InventorySortOrderEnum.Buy,
        InventoryFilter.Owned => InventorySortOrderEnum.Owned,
        _ => InventorySortOrderEnum.Default,
    };

    private InventorySortOrderEnum[] Groups() => [GetDefaultSorting(), .. Enum.GetValues<InventorySortOrderEnum>()];
}

public static partial class ExperimentNames
{
    /// <summary>From 2 the server says what comes first.</summary>
    public const string DUZU_INVENTORY_FILTER = "duzu_inventory_filter";
}
