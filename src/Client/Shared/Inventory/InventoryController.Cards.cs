namespace Duzu;

/// <summary>What the player can do with a thing.</summary>
public enum InventoryCardState
{
    NONE = 0, LOCKED = 1, OWNED = 2, EQUIPPED = 3, PURCHASE_MONEY = 4, PURCHASE_ADS = 5, FRAGMENTS_COLLECTING = 6, FRAGMENTS_COMPLETE = 7,
    RENTED = 8, DECK_CARD = 9, FEATURE_SPECIAL = 10,
}

/// <summary>How things are come by: sold or given by a feature, for clips, from pieces, as prizes; and those that the player has.</summary>
public enum InventoryAssetCategory { NONE, SPECIAL, ADS, CHEST, EVENTS, OWNED }

/// <summary>What can be done with things, in the order in which they are listed.</summary>
public enum InventorySortOrderEnum { Default, Claim, Ads, Cards, Buy, Locked, Owned }

/// <param name="Level">The level; 0 for what isn't owned.</param>
/// <param name="MaxLevel">The highest level; 0 for what has only one.</param>
/// <param name="Fragments">The player's pieces of it, or the clips watched for it.</param>
/// <param name="MaxFragments">How many pieces or clips it takes to get the thing, or its next level; 0 when they are of no use.</param>
/// <param name="isNew">Whether it wasn't looked at yet.</param>
/// <param name="specialFeature">The feature that gives the thing now; null when there is none, or the player owns it.</param>
public sealed record InventoryCardInfo(InventoryCardType type, string assetId, ItemInfo Item, InventoryCardState state, int Level, int MaxLevel, int Fragments,
    int MaxFragments, bool isNew, RewardSource? specialFeature)
{
    public string Kind => InventoryController.GetTypeString(type);
    public string rarity => Item.purchaseInfo.Rarity;
    public bool IsOwned => Level > 0;
    /// <summary>The name by which the thing's pieces are sold.</summary>
    internal string PiecesName => $"{Kind}_pack_{assetId}_fragment";
    /// <summary>The token of the description; empty where nothing is said of it.</summary>
    public string Description => Item.Description.Length > 0 && LanguageManager.Instance.GetText(Item.Description) != Item.Description ? Item.Description : "";
    /// <summary>Whether the thing isn't on sale: bundles have it only now and then.</summary>
    public bool isSoldOut => state == InventoryCardState.LOCKED && Item.purchaseInfo.purchaseWithNew == PurchaseType.MONEY;
    public bool IsUpgradePossible => IsOwned && MaxFragments > 0 && Fragments >= MaxFragments;
    /// <summary>How the thing is come by, whether or not the player has it already.</summary>
    public InventoryAssetCategory Category =>
        specialFeature != null ? InventoryAssetCategory.SPECIAL : GetCategoryFromPurchaseType(Item.purchaseInfo.purchaseWithNew);

    private static InventoryAssetCategory GetCategoryFromPurchaseType(PurchaseType purchaseType) => purchaseType switch
    {
        PurchaseType.COINS or PurchaseType.CASH or PurchaseType.MONEY => InventoryAssetCategory.SPECIAL,
        PurchaseType.ADS => InventoryAssetCategory.ADS,
        PurchaseType.FRAGMENTS => InventoryAssetCategory.CHEST,
        _ => InventoryAssetCategory.EVENTS,
    };

    /// <summary>The picture of the thing at its level.</summary>
    public string Picture => LookAt(Level);

    /// <summary>The picture at a level; a level without a picture of its own looks like the one before.</summary>
    public string LookAt(int level)
    {
        for (; level > 1; level--)
            if (OwnLookAt(level) is { Length: > 0 } look && (Art.Pictures.Named(look) != null || AssetBundleManager.IsOnItsWay(look))) return look;
        return Item.Picture;
    }

    private string? OwnLookAt(int level) => type switch
    {
        InventoryCardType.DICE when ConfigurationController.Instance.DiceConfiguration is var dice && dice.GetDiceInfo(assetId) is { } die =>
            dice.GetUpgradeAssetBundleInfoForLevel(die, (uint)level)?.assetBundleName,
        InventoryCardType.FRAME => ConfigurationController.Instance.FrameConfiguration.GetUpgradeAssetBundleInfoForLevel(assetId, (uint)level)?.assetBundleName,
        _ => "",
    };
}

public sealed partial class InventoryController
{
    /// <summary>The card of a thing; null when this version of the game doesn't know it.</summary>
    public InventoryCardInfo? GetInventoryCardInfo(InventoryCardType type, string assetId)
    {
        var kind = GetTypeString(type);
        if (GetAssetInfo(kind, assetId) is not { } item) return null;
        var (level, top) = (GetAssetLevel(kind, assetId), GetAssetMaxLevel(assetId, type));
        var needed = level == 0 ? GetMaxProgress(item.purchaseInfo)
            : CanUpgrade && level < top ? upgrades_.GetFragmentForUpgrade(kind, item.purchaseInfo.Rarity, level + 1)
            : 0;
        var pieces = level == 0 && item.purchaseInfo.purchaseWithNew == PurchaseType.ADS
            ? GetProgress(kind, assetId, needed)
            : GetFragmentProgress(kind, assetId);
        var special = level > 0 ? null : GetSpecialFeature(type, assetId);
        return new(type, assetId, item, GetCardState(type, assetId, item.purchaseInfo, pieces, special), level, top, pieces, needed,
            IsNew(type, assetId, item), special);
    }

    /// <summary>Whether things have levels at all.</summary>
    public static bool CanUpgrade => ExperimentController.Variant(ExperimentNames.DUZU_CHEST_EXCESS_FRAGMENT_CONSUMPTION_UPGRADE) >= 2;

    /// <summary>How many pieces or clips a thing costs; 0 for what is come by in another way.</summary>
    private static int GetMaxProgress(PurchaseInfo price) => price.purchaseWithNew is PurchaseType.FRAGMENTS or PurchaseType.ADS ? price.amount : 0;

    /// <summary>How many clips the player has watched for a thing that costs clips.</summary>
    private int GetProgress(string kind, string id, int needed) => needed - (ProgressLeft.GetValueOrDefault(kind)?.GetValueOrDefault(id, needed) ?? needed);

    private int GetFragmentProgress(string kind, string id) => FragmentProgress.GetValueOrDefault(kind)?.GetValueOrDefault(id) ?? 0;

    /// <param name="key">The kind and id, as in rewards: "dice_12".</param>
    public InventoryCardInfo? FindCard(string key) => key.Split('_', 2) is [var kind, var id] ? GetInventoryCardInfo(GetTypeFromString(kind), id) : null;

    private InventoryCardState GetCardState(InventoryCardType type, string id, PurchaseInfo price, int pieces, RewardSource? special)
    {
        var kind = GetTypeString(type);
        var owned = IsInventoryIdOwned(kind, id);
        var isRented = !owned && RentItemController.Instance.AssetInRentPeriod(kind, id);
        if (type == InventoryCardType.EMOJI) return GetEmojiState(id, owned, isRented);
        if ((owned || isRented) && IsInUse(type, id)) return InventoryCardState.EQUIPPED;
        if (owned) return InventoryCardState.OWNED;
        if (isRented) return InventoryCardState.RENTED;
        if (price.purchaseWithNew == PurchaseType.FRAGMENTS && pieces > 0 && pieces >= price.amount) return InventoryCardState.FRAGMENTS_COMPLETE;
        // What can be had now comes before what takes more pieces.
        if (special != null) return InventoryCardState.FEATURE_SPECIAL;
        if (price.purchaseWithNew == PurchaseType.FRAGMENTS && pieces > 0) return InventoryCardState.FRAGMENTS_COLLECTING;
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

    private InventoryCardState GetEmojiState(string emojiId, bool owned, bool isRented) =>
        ChosenEmojis.Contains(emojiId) ? InventoryCardState.DECK_CARD
            : owned ? InventoryCardState.OWNED
            : isRented ? InventoryCardState.RENTED
            : InventoryCardState.LOCKED;

    /// <summary>Whether a thing is borrowed, or can be: for coins, cash or clips, or from a feature that lends it.</summary>
    public bool IsRentableInventoryCard(InventoryCardInfo card) =>
        !card.IsOwned && RentItemController.Instance.AssetInRentPeriod(card.Kind, card.assetId) || card.specialFeature is { IsLent: true }
            || LoanForClips(card) != null || RentItemController.Instance.GetPurchaseInfo(card.Kind, card.assetId) != null;

    /// <summary>Whether a thing is in use. Players who have chosen nothing use what everybody has.</summary>
    private bool IsInUse(InventoryCardType type, string id)
    {
        var used = UserController.GetCurrentUser()?.GetCurrentEquippedAsset(type) ?? "";
        return used.Length > 0 ? used == id : id == "default" && type is not InventoryCardType.EMOJIPACK;
    }

    private readonly Dictionary<(InventoryCardType, string), RewardSource?> m_specialOrder = [];

    /// <summary>The feature that gives a thing now; null when there is none, or when it's the store, which sells only pieces of it.</summary>
    private RewardSource? GetSpecialFeature(InventoryCardType type, string assetId)
    {
        if (m_specialOrder.TryGetValue((type, assetId), out var special)) return special;
        special = Enum.TryParse<TokkaraPassReward.RewardType>(GetTypeString(type), out var kind) ? RewardSources.Find(kind, assetId.Split('_')[^1]) : null;
        return m_specialOrder[(type, assetId)] = special?.Feature == DuzuFeature.STORE ? null : special;
    }

    /// <summary>What the catalogue offers of a kind, in the order that this player sees.</summary>
    private IEnumerable<string> GetOrder(InventoryCardType type)
    {
        var (all, order) = (ConfigurationController.Instance, InventoryOrdering.GetValueOrDefault(GetTypeString(type), ""));
        IEnumerable<string?> ids = type switch
        {
            InventoryCardType.DICE => all.DiceConfiguration.OrderList.Named(order)
                .Select(pack => all.DiceConfiguration.DicePackList.GetValueOrDefault(pack)?.assetId),
            InventoryCardType.FRAME => all.FrameConfiguration.OrderList.Named(order)
                .Select(pack => all.FrameConfiguration.FramePackList.GetValueOrDefault(pack)?.assetId),
            InventoryCardType.BOARD => all.BoardConfiguration.OrderList.Named(order)
                .Select(pack => all.BoardConfiguration.BoardPackList.GetValueOrDefault(pack)?.AssetId),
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
    /// <param name="category">How the things are come by; the player's own are the last category.</param>
    /// <param name="isAsSold">Whether emojis stay in their packs, also those that the player has.</param>
    public List<InventoryCardInfo> GetOrders(InventoryCardType type, InventoryAssetCategory category = InventoryAssetCategory.NONE, bool isAsSold = false)
    {
        var kind = GetTypeString(type);
        // What isn't offered any more stays with whoever has it.
        var ids = GetOrder(type).Union(Inventory.GetValueOrDefault(kind)?.Keys ?? Enumerable.Empty<string>());
        var cards = ids.Select(id => GetInventoryCardInfo(type, id!)).OfType<InventoryCardInfo>();
        if (type == InventoryCardType.EMOJIPACK && !isAsSold && IsEligibleForEmojiRevamp()) cards = GetEmojiDisplayOrder(cards);
        if (category == InventoryAssetCategory.OWNED) cards = cards.Where(IsHeld);
        else if (category != InventoryAssetCategory.NONE) cards = cards.Where(card => card.Category == category);
        // News comes first, whoever has it; then what the player lacks.
        if (category is not (InventoryAssetCategory.NONE or InventoryAssetCategory.OWNED))
            return [.. cards.OrderByDescending(card => card.isNew).ThenBy(IsHeld).ThenByDescending(RarityOf)
                .ThenByDescending(card => category == InventoryAssetCategory.CHEST ? (int)card.state : card.specialFeature != null ? 1 : 0)
                .ThenByDescending(card => card.Item.purchaseInfo.amount)];
        var groups = Groups();
        // One's own pawns come before all others.
        return [.. cards.OrderBy(card => type == InventoryCardType.PAWN && !IsHeld(card)).ThenBy(card => LoanForClips(card) == null)
            .ThenBy(card => Array.IndexOf(groups, GroupOf(card))).ThenBy(PlaceAmongOwn)
            .ThenByDescending(RarityOf).ThenByDescending(card => card.Item.purchaseInfo.amount)];
    }

    /// <summary>
    /// Emojis as the inventory lists them: the player's own one by one, then the packs that the player lacks. Emojis in the deck stand above the list.
    /// </summary>
    private IEnumerable<InventoryCardInfo> GetEmojiDisplayOrder(IEnumerable<InventoryCardInfo> packs) =>
        GetOrders(InventoryCardType.EMOJI).Where(card => card.state is InventoryCardState.OWNED or InventoryCardState.RENTED
                || card.state == InventoryCardState.LOCKED && IsInNoPack(card.assetId))
            .Concat(packs.Where(card => !card.IsOwned && card.state != InventoryCardState.RENTED));

    private static bool IsInNoPack(string emojiId) =>
        !ConfigurationController.Instance.EmojiPackConfiguration.EmojiPackInfo.Any(pack => pack.emojis.Contains(emojiId));

    /// <summary>The categories in which a kind has things, each with the rarities in it; NONE stands for all categories.</summary>
    public Dictionary<InventoryAssetCategory, InventoryItemRarity[]> GetActiveTabs(InventoryCardType type)
    {
        static InventoryItemRarity[] Rarities(IEnumerable<InventoryCardInfo> cards) => [.. cards.Select(RarityOf).Distinct()];
        var cards = GetOrders(type);
        var tabs = cards.GroupBy(card => card.Category).ToDictionary(some => some.Key, Rarities);
        (tabs[InventoryAssetCategory.NONE], tabs[InventoryAssetCategory.OWNED]) = (Rarities(cards), Rarities(cards.Where(IsHeld)));
        return tabs;
    }

    /// <summary>Whether the player has it, if only for a while.</summary>
    private static bool IsHeld(InventoryCardInfo card) => card.IsOwned || card.state is InventoryCardState.RENTED or InventoryCardState.EQUIPPED;

    private static InventoryItemRarity RarityOf(InventoryCardInfo card) => InventoryHelper.GetRarityFromText(card.rarity);

    private static InventorySortOrderEnum GroupOf(InventoryCardInfo card) => card.state switch
    {
        InventoryCardState.FRAGMENTS_COMPLETE => InventorySortOrderEnum.Claim,
        InventoryCardState.PURCHASE_ADS => InventorySortOrderEnum.Ads,
        InventoryCardState.FRAGMENTS_COLLECTING => InventorySortOrderEnum.Cards,
        InventoryCardState.PURCHASE_MONEY or InventoryCardState.FEATURE_SPECIAL => InventorySortOrderEnum.Buy,
        InventoryCardState.LOCKED => InventorySortOrderEnum.Locked,
        _ => InventorySortOrderEnum.Owned,
    };

    /// <summary>
    /// The place among the player's own things: what is in use, what can be made better, and what is new come before the rest; borrowed things follow.
    /// </summary>
    private static int PlaceAmongOwn(InventoryCardInfo card) => card switch
    {
        { state: InventoryCardState.EQUIPPED } => 0,
        { IsUpgradePossible: true } => 1,
        { isNew: true } => 2,
        { state: InventoryCardState.RENTED } => 4,
        _ => 3,
    };

    /// <summary>What the inventory lists first, as the server has chosen it for the player; Default without such a choice.</summary>
    private InventorySortOrderEnum GetDefaultSorting() =>
        ExperimentController.Variant(ExperimentNames.DUZU_INVENTORY_FILTER) < 2
            ? InventorySortOrderEnum.Default
            : defaultFilter_ switch
            {
                InventoryFilter.Ads => InventorySortOrderEnum.Ads,
                InventoryFilter.Cards => InventorySortOrderEnum.Cards,
                InventoryFilter.Buy => InventorySortOrderEnum.Buy,
                InventoryFilter.Owned => InventorySortOrderEnum.Owned,
                _ => InventorySortOrderEnum.Default,
            };

    /// <summary>The category that the inventory opens with: all things when the server has chosen what comes first, otherwise the special ones.</summary>
    internal InventoryAssetCategory FirstCategory =>
        GetDefaultSorting() == InventorySortOrderEnum.Default ? InventoryAssetCategory.SPECIAL : InventoryAssetCategory.NONE;

    private InventorySortOrderEnum[] Groups() => [GetDefaultSorting(), .. Enum.GetValues<InventorySortOrderEnum>()];
}

public static partial class ExperimentNames
{
    /// <summary>The experiment in which, from variant 2 on, the server says what the inventory lists first.</summary>
    public const string DUZU_INVENTORY_FILTER = "duzu_inventory_filter";
    /// <summary>The experiment in which, from variant 2 on, things have levels, which left-over pieces bring.</summary>
    public const string DUZU_CHEST_EXCESS_FRAGMENT_CONSUMPTION_UPGRADE = "duzu_chest_excess_fragment_consumption_upgrade";
    public const string DUZU_EMOJI_REDESIGN = "duzu_emoji_redesign";
    /// <summary>The experiment in which, from variant 2 on, it can cost something to put a thing together from its pieces.</summary>
    public const string DUZU_CHEST_CLAIM_COST = "duzu_chest_claim_cost";
}
