namespace Duzu;

/// <summary>What a player wants to buy, use, put together, upgrade or borrow.</summary>
public class ChosenItem
{
    /// <summary>"dice", "frame", "board", "pawn", "trail" or "emojiPack".</summary>
    public string assetType = "";
    public string assetId = "";
}

/// <summary>An emoji comes to hand in place of another; in a free place when that is empty.</summary>
public sealed class ChosenEmoji
{
    public string assetId = "", assetToReplace = "";
}

/// <summary>All that a player owns beside money.</summary>
public sealed class PlayerItems
{
    /// <summary>The level of each thing, by kind and id.</summary>
    public Dictionary<string, Dictionary<string, int>> questInventory = [];
    /// <summary>How many pieces there are of each.</summary>
    public Dictionary<string, Dictionary<string, int>> fragmentAssetProgress = [];
    /// <summary>What is in use, by kind.</summary>
    public Dictionary<string, string> questAssetUsed = [];
    /// <summary>What is borrowed, and for how many more milliseconds.</summary>
    public Dictionary<string, Dictionary<string, long>> rentedItems = [];
    /// <summary>Those at hand in games.</summary>
    public List<string> emojiDeck = [];
    /// <summary>Clips that are paid for things today.</summary>
    public int clipsLeft;
    /// <summary>What can be borrowed for clips today; null when the player has it, or has borrowed it.</summary>
    public LoanForClips? loanForClips;
}

/// <summary>Something that is lent for a while to whoever watches some clips on one day.</summary>
public sealed class LoanForClips : ChosenItem
{
    public int clips, watched;
    /// <summary>Milliseconds; and how many are left until there is another one.</summary>
    public long rentalDuration, timeLeft;
}

/// <summary>What the inventory shows first: the player's own things, or what they could get for clips, from pieces or for money.</summary>
public enum InventoryOrder { Own = 0, Ads = 2, Cards = 3, Buy = 4 }

/// <summary>A rented item and for how long.</summary>
public sealed class RentedAsset
{
    public string assetId = "";
    /// <summary>Milliseconds.</summary>
    public long rentDur;
}

/// <summary>How a player has come to a borrowed thing: for coins, for clips, for nothing, or as a prize.</summary>
public enum RentSource { Store, LTV, Event, Reward }

/// <summary>What may be said to a player of borrowing: that something went back some time ago, or that it can be done at all.</summary>
public enum RentPopupType { none, expired, promotion }

/// <summary>A borrowed thing, and when its time is over, in milliseconds since 1970.</summary>
public sealed class Loan : ChosenItem
{
    public RentSource source;
    public long until;
}

/// <summary>What players are to be told of borrowed things. It's repeated as long as it's true: clients know what has been seen.</summary>
public sealed class RentItemData
{
    public RentPopupType promoPopup;
    /// <summary>Lent for nothing at this moment.</summary>
    public Loan? freeItem;
    /// <summary>Has just gone back.</summary>
    public Loan? expiryMeta;
}

public sealed class ItemPrice
{
    /// <summary>"coins" or "cash".</summary>
    public string purchaseWith = "coins";
    public int amount;
}

/// <summary>What can be made better, how far, and what it takes. The keys are kinds, then groups or rarities, then levels.</summary>
public sealed class AssetUpgradeConfig
{
    public Dictionary<string, Dictionary<string, string[]>> assetGroup = [];
    public Dictionary<string, Dictionary<string, int>> maxLevelInfo = [];
    public Dictionary<string, Dictionary<string, Dictionary<int, ItemPrice>>> costInfo = [];
    /// <summary>By rarity, kind and level.</summary>
    public Dictionary<string, Dictionary<string, Dictionary<int, int>>> fragmentReq = [];

    /// <summary>Empty for what has only one level.</summary>
    public string GroupOf(string kind, string id) => assetGroup.GetValueOrDefault(kind)?.FirstOrDefault(group => group.Value.Contains(id)).Key ?? "";
    /// <summary>0 for what has only one level.</summary>
    public int MaxLevel(string kind, string id) => maxLevelInfo.GetValueOrDefault(kind)?.GetValueOrDefault(GroupOf(kind, id)) ?? 0;
    /// <summary>Null when there is no such level.</summary>
    public ItemPrice? Cost(string kind, string id, int level) => costInfo.GetValueOrDefault(kind)?.GetValueOrDefault(GroupOf(kind, id))?.GetValueOrDefault(level);
    public int Fragments(string kind, string rarity, int level) => fragmentReq.GetValueOrDefault(rarity)?.GetValueOrDefault(kind)?.GetValueOrDefault(level) ?? 0;
}

/// <summary>Pieces of certain things, sold to a player for some hours.</summary>
public sealed class FragmentOnStoreConfig
{
    /// <summary>Milliseconds left.</summary>
    public long expiry;
    /// <summary>By rarity, then by kind and id: "dice_12".</summary>
    public Dictionary<string, Dictionary<string, FragmentCardProperties>> fragments = [];
}

public sealed class FragmentCardProperties
{
    public int maxBuyCount, openCount, fragments;
    public ItemPrice purchaseInfo = new();
    public bool IsSoldOut => openCount >= maxBuyCount;
}

/// <summary>What can be borrowed, by kind.</summary>
public class RentItemPackList
{
    /// <summary>Days between two times that players are told of it.</summary>
    public int popupGaps;
    public Dictionary<string, RentItemAsset> assets = [];

    /// <summary>Null for what can't be borrowed.</summary>
    public RentItemPackInfo? Find(string kind, string id) => assets.GetValueOrDefault(kind)?.packs.GetValueOrDefault(id);

    /// <summary>What players of that level pay.</summary>
    public ItemPrice? Price(string kind, string id, int level) => Find(kind, id) is not { } pack ? null
        : Array.Find(assets[kind].costLevels[pack.purchaseWith], cost => cost.minLvl <= level && level <= cost.maxLvl) is { } cost ? new() { purchaseWith = pack.purchaseWith, amount = cost.amt } : null;
}

public sealed class RentItemAsset
{
    public Dictionary<string, RentItemPackInfo> packs = [];
    /// <summary>By currency.</summary>
    public Dictionary<string, CostInfo[]> costLevels = [];
}

public sealed class RentItemPackInfo
{
    public string purchaseWith = "coins";
    /// <summary>Milliseconds.</summary>
    public long rentalDuration;
}

public sealed class CostInfo
{
    public int minLvl, maxLvl, amt;
}
