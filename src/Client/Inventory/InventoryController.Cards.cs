namespace Duzu;

/// <summary>What the player can do with a thing.</summary>
public enum InventoryCardState { NONE = 0, LOCKED = 1, OWNED = 2, EQUIPPED = 3, PURCHASE_MONEY = 4, FRAGMENTS_COLLECTING = 6, FRAGMENTS_COMPLETE = 7, RENTED = 8, DECK_CARD = 9 }

/// <summary>The player's things first, or what there is still to get.</summary>
public enum InventorySortOrderEnum { Owned, Claim }

/// <param name="Level">0 for what isn't owned.</param>
/// <param name="MaxLevel">0 for what has only one.</param>
/// <param name="Fragments">The player's pieces of it.</param>
/// <param name="MaxFragments">What it takes to put it together, or to make it better; 0 when pieces are of no use.</param>
/// <param name="IsNew">Got and not looked at yet.</param>
public sealed record InventoryCardInfo(InventoryCardType Type, string AssetId, ItemInfo Item, InventoryCardState State, int Level, int MaxLevel, int Fragments, int MaxFragments, bool IsNew)
{
    public string Kind => InventoryController.GetTypeString(Type);
    public string Rarity => Item.Price.rarityNew;
    public bool IsOwned => Level > 0;
    public bool CanUpgrade => IsOwned && MaxFragments > 0 && Fragments >= MaxFragments;
    /// <summary>The look of its level.</summary>
    public string Picture => Type == InventoryCardType.DICE && ConfigurationController.Instance.DiceConfiguration is var all && all.GetDiceInfo(AssetId) is { } die && Level > 1
        ? all.GetUpgradeAssetBundleNameOrDefault(die, (uint)Level) : Item.Picture;
}

public sealed partial class InventoryController
{
    private static readonly string[] rarities_ = ["COMMON", "RARE", "EPIC", "ELITE", "LEGENDARY"];

    /// <summary>Null when this version of the game doesn't know it.</summary>
    public InventoryCardInfo? GetInventoryCardInfo(InventoryCardType type, string assetId)
    {
        var kind = GetTypeString(type);
        if (FindItem(kind, assetId) is not { } item) return null;
        var (level, top) = (GetAssetLevel(kind, assetId), GetAssetMaxLevel(assetId, type));
        var needed = level > 0 ? level < top ? upgrades_.Fragments(kind, item.Price.rarityNew, level + 1) : 0 : item.Price.purchaseWithNew == PurchaseType.FRAGMENTS ? item.Price.amount : 0;
        var pieces = FragmentProgress.GetValueOrDefault(kind)?.GetValueOrDefault(assetId) ?? 0;
        return new(type, assetId, item, GetCardState(type, assetId, item.Price, pieces), level, top, pieces, needed, IsNew(kind, assetId));
    }

    /// <param name="key">As in rewards: "dice_12".</param>
    public InventoryCardInfo? FindCard(string key) => key.Split('_', 2) is [var kind, var id] ? GetInventoryCardInfo(GetTypeFromString(kind), id) : null;

    private InventoryCardState GetCardState(InventoryCardType type, string id, PurchaseInfo price, int pieces)
    {
        var kind = GetTypeString(type);
        var owned = IsInventoryIdOwned(kind, id);
        if (type == InventoryCardType.EMOJI) return PlayerEmojiDeck.Contains(id) ? InventoryCardState.DECK_CARD : owned ? InventoryCardState.OWNED : InventoryCardState.LOCKED;
        var isRented = !owned && RentalSecondsLeft(kind, id) > 0;
        if ((owned || isRented) && IsInUse(type, id)) return InventoryCardState.EQUIPPED;
        if (owned) return InventoryCardState.OWNED;
        if (isRented) return InventoryCardState.RENTED;
        return price.purchaseWithNew switch
        {
            PurchaseType.COINS or PurchaseType.CASH => InventoryCardState.PURCHASE_MONEY,
            PurchaseType.FRAGMENTS => pieces >= price.amount ? InventoryCardState.FRAGMENTS_COMPLETE : InventoryCardState.FRAGMENTS_COLLECTING,
            _ => InventoryCardState.LOCKED,
        };
    }

    /// <summary>Who has chosen nothing plays with what everybody has.</summary>
    private bool IsInUse(InventoryCardType type, string id)
    {
        var used = UserController.GetCurrentUser()?.GetItemInUse(type) ?? "";
        return used.Length > 0 ? used == id : id == "default" && type is not InventoryCardType.EMOJIPACK;
    }

    /// <summary>Everything of a kind, in the order in which it's shown.</summary>
    public List<InventoryCardInfo> GetOrders(InventoryCardType type, InventorySortOrderEnum order = InventorySortOrderEnum.Owned)
    {
        var all = ConfigurationController.Instance;
        var ids = type switch
        {
            InventoryCardType.DICE => all.DiceConfiguration.DicePacks.Select(pack => pack.assetId),
            InventoryCardType.FRAME => all.FrameConfiguration.FramePacks.Select(pack => pack.assetId),
            InventoryCardType.BOARD => all.BoardConfiguration.BoardPacks.Select(pack => pack.AssetId),
            InventoryCardType.PAWN => ConfigurationController.Pawn.Config?.packs.Select(pack => pack.assetId) ?? [],
            InventoryCardType.TRAIL => ConfigurationController.TileTrail.Config?.packs.Select(pack => pack.assetId) ?? [],
            InventoryCardType.EMOJIPACK => all.EmojiPackConfiguration.EmojiPackInfo.Select(pack => pack.Id),
            InventoryCardType.EMOJI => all.EmojiConfiguration.Emojis.Select(emoji => emoji.Id),
            _ => [],
        };
        var cards = ids.Select(id => GetInventoryCardInfo(type, id)).OfType<InventoryCardInfo>();
        // Emojis are shown one by one as soon as their pack is the player's; until then the pack is for sale.
        if (type == InventoryCardType.EMOJIPACK) cards = GetOrders(InventoryCardType.EMOJI).Where(card => card.IsOwned && card.State != InventoryCardState.DECK_CARD).Concat(cards.Where(card => !card.IsOwned));
        return [.. cards.OrderBy(card => Place(card, order)).ThenByDescending(card => Array.IndexOf(rarities_, card.Rarity)).ThenByDescending(card => card.Item.Price.amount)];
    }

    private static int Place(InventoryCardInfo card, InventorySortOrderEnum order)
    {
        var place = card switch
        {
            { State: InventoryCardState.EQUIPPED } => 0,
            { State: InventoryCardState.FRAGMENTS_COMPLETE } or { CanUpgrade: true } => 1,
            { IsNew: true } => 2,
            { IsOwned: true } => 3,
            { State: InventoryCardState.RENTED } => 4,
            { State: InventoryCardState.FRAGMENTS_COLLECTING, Fragments: > 0 } => 5,
            { State: InventoryCardState.PURCHASE_MONEY } => 6,
            { State: InventoryCardState.FRAGMENTS_COLLECTING } => 7,
            _ => 8,
        };
        // Can be had at once, then what takes longer, then what is there already.
        return order == InventorySortOrderEnum.Claim && place is not 1 and < 5 ? place + 10 : place;
    }
}
