using System.Text.Json.Serialization;

namespace Duzu;

/// <summary>Puts a thing into use, such as a die or a frame.</summary>
[Choice]
public sealed class EquipAsset
{
    /// <summary>The kind is "dice", "frame", "board", "pawn" or "trail"; the pack is how the catalogue lists it.</summary>
    public string assetId = "", assetName = "", packId = "";
    /// <summary>Whether the thing is only borrowed.</summary>
    public bool isLtv;
}

public sealed class PurchaseAsset
{
    public string assetId = "", assetType = "", packId = "";
    /// <summary>A <see cref="PurchaseType"/> by its name.</summary>
    public string purchaseWith = "";
    [Seen] public int? price;
}

public sealed class UpgradeAsset
{
    public string assetType = "", assetId = "", upgrade_type = "fragment";
    /// <summary>The level that the player wants, and the price that they saw.</summary>
    [Seen] public int? level, price;
}

/// <summary>Puts a thing together from its pieces.</summary>
public sealed class CompleteCollectible
{
    public string collectible_type = "", collectible_id = "";
    [Seen] public int? price;
}

/// <summary>Puts an emoji among those at hand in games: in place of another one, or in a free place when none is named.</summary>
[Choice]
public sealed class UpdateEmojiDeck
{
    public string assetId = "", assetType = "emoji", assetToReplace = "";
}

/// <summary>What the store sells for coins and cash.</summary>
public static class PurchaseItems
{
    public const string CHEST_ON_STORE = "1", FRAGMENT_ON_STORE = "2", RENT_ITEMS = "3";
}

public sealed class PurchaseWithGameCurrency
{
    /// <summary>One of the <see cref="PurchaseItems"/>.</summary>
    public string purchaseItem = "";
    /// <summary>The thing that pieces or a loan belong to.</summary>
    public string? assetId, assetType;
    /// <summary>What describes a chest: "RUBY", "storeChest", "cash", and what the player has agreed to pay.</summary>
    public string? chestType, featureName, purchaseWith, purchase_amount;
    /// <summary>The rarity of pieces.</summary>
    public string? rarity;
    /// <summary>Where a loan comes from: a <see cref="RentSource"/>.</summary>
    public string? rentSource;
    /// <summary>The price that the player saw, and how many of these pieces they have, or how many such chests they have bought today.</summary>
    [Seen] public int? price, had;
    /// <summary>For how many milliseconds the thing is lent.</summary>
    [Seen] public long? lasts;
}

/// <summary>The answer to <see cref="PurchaseWithGameCurrency"/>. Its status is false when nothing has changed.</summary>
public sealed class RentItemPurchaseStatus
{
    public bool status;
    public List<string> emojiDeck = [];
    /// <summary>
    /// How many pieces the player has got. <see cref="fragmentAssetProgress"/> is how many they have now, which a receipt may have told before.
    /// </summary>
    public int? fragments;
    public Dictionary<string, Dictionary<string, int>>? fragmentAssetProgress;
}

/// <summary>Asks which pieces of things are on sale to the player now.</summary>
public sealed class RefreshOffer
{
    public const string Fragments = "1";

    public string refreshItem = Fragments;
}

/// <summary>What the player owns after they have done something with it. What isn't told is as it was.</summary>
public class ChangedItems : GenericReceiptGetResponse
{
    /// <summary>The level of each thing, by kind and id.</summary>
    public Dictionary<string, Dictionary<string, int>>? questInventory;
    /// <summary>How many pieces the player has, by kind and id.</summary>
    public Dictionary<string, Dictionary<string, int>>? fragmentAssetProgress;
    /// <summary>The emojis at hand in games.</summary>
    public List<string>? emojiDeck;
    /// <summary>The coins and the cash that the player has paid.</summary>
    public long coins, cash;
}

public sealed class AssetPurchaseResponse : ChangedItems
{
    public string assetId = "", assetType = "", packId = "";
}

public sealed class AssetUpgradeResponse : ChangedItems;
public sealed class ChestCompleteCollectibleResponse : ChangedItems;
public sealed class EmojiUpdateResponse : ChangedItems;

public sealed class AssetEquipResponse : ChangedItems
{
    public string assetId = "", assetType = "";
}

/// <summary>All that a login tells of the player's things.</summary>
public sealed class InventoryLogin : OwnedItems
{
    /// <summary>Which of the catalogue's orders the player sees, by kind.</summary>
    public Dictionary<string, string> inventoryOrdering = [];
    public string emojiPopupArrangement = "";
    /// <summary>What the player sees first: an <see cref="InventoryFilter"/>.</summary>
    public int inventoryDefaultSelection;
    public AssetUpgradeConfig assetUpgradeConfig = new();
    public FragmentOnStoreConfig fragment_on_store_meta = new();
    /// <summary>
    /// What clips lend, by kind: the thing as "rented", the end of the loan as "dice_expiry", and the end of the offer as "dice_offer_expiry".
    /// </summary>
    public Dictionary<string, Dictionary<string, string>> ltvRent = [];
    public string rentConfigVersion = "";
    /// <summary>What can be borrowed; null when the client has this version.</summary>
    public RentItemConfig? rentConfig;
    /// <summary>What the player may borrow, by kind.</summary>
    public Dictionary<string, string[]> rentalableAssets = [];
}

/// <summary>What a player owns beside money; receipts have it, too.</summary>
public class OwnedItems
{
    public Dictionary<string, Dictionary<string, int>>? questInventory, fragmentAssetProgress;
    /// <summary>How many clips the player still has to watch for a thing, by kind and id.</summary>
    public Dictionary<string, Dictionary<string, int>>? inventoryAssetProgressLeft;
    /// <summary>The things in use by kind, and those that clips have lent.</summary>
    public InventoryAssetUsed? questAssetUsed, ltvAssetUsed;
    public EmojiData? emojiData;
    public RentItemData? rentItemData;
    /// <summary>How many more clips count for things today; null for no limit.</summary>
    public int? clipsLeft;
    public LtvOffer? ltvOffer;
    /// <summary>How many clips are missing for a loan, by kind; -1 before the first.</summary>
    public Dictionary<string, int>? ltvAssetProgressLeft;
    /// <summary>Further things that are lent for clips, by kind and id. <see cref="newltvAssetProgress"/> has the clips watched for them.</summary>
    public UserLTVConfig? newltvOffer;
    public LTVProgressMeta? newltvAssetProgress;
}

public sealed class EmojiData
{
    /// <summary>The emojis at hand: { "emoji_deck": ["1"] }, or the list alone.</summary>
    public JSONNode emojiDeck = JSONNode.None;
    public int emojiDeckSlotCount = 8;
    public bool eligibleForEmojiRevamp;

    public List<string> Deck => [.. (emojiDeck.IsArray ? emojiDeck : emojiDeck["emoji_deck"]).Texts()];

    public static EmojiData Of(IEnumerable<string> deck, int places)
    {
        var node = JSONNode.Object();
        node["emoji_deck"] = JSONNode.Array(deck.Select(id => (JSONNode)id));
        return new() { emojiDeck = node, emojiDeckSlotCount = places, eligibleForEmojiRevamp = true };
    }
}

/// <summary>The dice and frames that are lent for clips: those on offer now, and the next ones.</summary>
public sealed class LtvOffer
{
    public LtvPack? ltvDicePack, ltvFramePack, futureLtvDicePack, futureLtvFramePack;
}

public sealed class LtvPack
{
    public string viewName = "", assetId = "", purchaseWithNew = "ads";
    /// <summary>How many clips the loan takes.</summary>
    [AsText] public int amount;
    /// <summary>For how many milliseconds the thing is lent.</summary>
    [Key("Timeoffset"), AsText] public long RentalTime;
    /// <summary>The date at which the offer ends.</summary>
    public string offerExpiry = "";
}

/// <summary>Other things that are lent for clips, by their ids.</summary>
public sealed class UserLTVConfig
{
    public Dictionary<string, ItemDetails>? Pawn, Board, Emoji, EmojiPack, Dice;
}

/// <summary>How many clips the player has watched for each thing that is lent for clips.</summary>
public sealed class LTVProgressMeta
{
    public Dictionary<string, int> Pawn = [];
    public Dictionary<string, int>? Dice, Frame, Board, Emoji, EmojiPack;
}

/// <summary>A thing that is lent for clips.</summary>
public sealed class ItemDetails
{
    public int MaxAdsCount;
    public string PackId = "", Rarity = "";
    /// <summary>For how many milliseconds the thing is lent.</summary>
    public long RentalTime;
}

/// <summary>What the inventory shows first: what costs clips, what is put together from pieces, what is for sale, or the player's own things.</summary>
public enum InventoryFilter { Default = 0, Ads = 2, Cards = 3, Buy = 4, Owned = 5 }

/// <summary>A rented item and for how long.</summary>
public sealed class RentedAsset
{
    public string assetId = "";
    /// <summary>For how many milliseconds the item is lent.</summary>
    public long rentDur;
}

/// <summary>How a player has come to a borrowed thing: for coins, for clips, for nothing, or as a prize.</summary>
public enum RentSource { Store, LTV, Event, Reward }

/// <summary>What may be said to a player of borrowing: that something went back some time ago, or that it can be done at all.</summary>
public enum RentPopupType { none, expired, promotion }

/// <summary>A loan that is over.</summary>
public sealed class ExpiryMeta
{
    public string assetType = "", assetId = "";
    /// <summary>How often the player may be told that the loan is over.</summary>
    public long promoSurfaceCount;
    /// <summary>A <see cref="RentSource"/>.</summary>
    public string rentItemExpirySource = "";
}

/// <summary>What players are to be told of borrowed things. It's repeated as long as it's true: clients know what has been seen.</summary>
public sealed class RentItemData
{
    public RentPopupType promoPopup;
    /// <summary>The thing that is lent for nothing at this moment: "dice_16"; empty for none.</summary>
    public string freeItem = "";
    /// <summary>The loan that has just ended.</summary>
    public ExpiryMeta? expiryMeta;
    /// <summary>The milliseconds that loans still last, by kind and id.</summary>
    public Dictionary<string, Dictionary<string, long>>? rentedItems;
}

public sealed class ItemPrice
{
    /// <summary>"coins", which some call "coin", or "cash".</summary>
    public string purchaseWith = "coins";
    [JsonRequired] public int amount;
    public string Currency => purchaseWith == "cash" ? "cash" : "coins";
}

/// <summary>What it costs to raise a thing to a level, besides pieces.</summary>
public sealed class CostConfigInfo
{
    public string purchaseWith = "coins";
    [JsonRequired] public int quantity;
}

/// <summary>What can be made better, how far, and what it takes. The keys are kinds, then groups or rarities, then levels.</summary>
public sealed class AssetUpgradeConfig
{
    public Dictionary<string, Dictionary<string, string[]>> assetGroup = [];
    public Dictionary<string, Dictionary<string, int>> maxLevelInfo = [];
    public Dictionary<string, Dictionary<string, Dictionary<int, CostConfigInfo>>> costInfo = [];
    /// <summary>The pieces that each level takes, by rarity, kind and level.</summary>
    public Dictionary<string, Dictionary<string, Dictionary<int, int>>> fragmentReq = [];

    /// <summary>The group of a thing; empty for what has only one level.</summary>
    public string GetAssetGroupName(string kind, string id) => assetGroup.GetValueOrDefault(kind)?.FirstOrDefault(group => group.Value.Contains(id)).Key ?? "";
    /// <summary>The highest level of a thing; 0 for what has only one.</summary>
    public int GetAssetMaxLevel(string kind, string id) => maxLevelInfo.GetValueOrDefault(kind)?.GetValueOrDefault(GetAssetGroupName(kind, id)) ?? 0;
    /// <summary>What a level costs; null when there is no such level.</summary>
    public ItemPrice? GetUpgradeCostInfo(string kind, string id, int level) =>
        costInfo.GetValueOrDefault(kind)?.GetValueOrDefault(GetAssetGroupName(kind, id))?.GetValueOrDefault(level) is { } cost
            ? new() { purchaseWith = cost.purchaseWith, amount = cost.quantity }
            : null;
    public int GetFragmentForUpgrade(string kind, string rarity, int level) =>
        fragmentReq.GetValueOrDefault(rarity)?.GetValueOrDefault(kind)?.GetValueOrDefault(level) ?? 0;
    /// <summary>How many pieces it takes from a level to the highest.</summary>
    public int GetFragmentsToTop(string kind, string id, string rarity, int level) =>
        Enumerable.Range(level + 1, Math.Max(0, GetAssetMaxLevel(kind, id) - level)).Sum(next => GetFragmentForUpgrade(kind, rarity, next));
}

/// <summary>Pieces of certain things, sold to a player for some hours.</summary>
public sealed class FragmentOnStoreConfig
{
    /// <summary>Milliseconds until the offer ends.</summary>
    public long expiry;
    /// <summary>The pieces on sale by rarity, then by kind and id: "dice_12".</summary>
    public Dictionary<string, Dictionary<string, FragmentCardProperties>> fragments = [];
    /// <summary>Whether the lobby tells of the pieces on sale: it does until the player has followed that once.</summary>
    public bool toolTip;
    /// <summary>Whether players get, and pay for, only those pieces of a card that they can use. Other servers only sell whole cards.</summary>
    public bool soldByNeed;
}

public sealed class FragmentCardProperties
{
    /// <summary>How often the card can be bought; -1 for as often as the player likes.</summary>
    [Key("maxBuyCount")] public int maxOpenCount;
    public int openCount, fragments;
    public ItemPrice purchaseInfo = new();
    public bool isFragmentBuyLimitReached => maxOpenCount >= 0 && openCount >= maxOpenCount;

    /// <summary>How many pieces the card has for a player who lacks so many, and their price: nobody pays for pieces that they can't use.</summary>
    public (int Fragments, ItemPrice Price) For(int missing)
    {
        var count = Math.Clamp(missing, 0, fragments);
        var price = Math.Ceiling((double)purchaseInfo.amount * count / Math.Max(1, fragments));
        return (count, new() { purchaseWith = purchaseInfo.purchaseWith, amount = (int)price });
    }

    /// <summary>Counts a purchase; what has no limit isn't counted.</summary>
    public void incrementFragmentBuyCount()
    {
        if (maxOpenCount >= 0) openCount++;
    }
}

/// <summary>What can be borrowed, by the variant of an experiment.</summary>
public sealed class RentItemConfig
{
    [Key("experiment")] public Dictionary<string, RentItemPackList> experiments = [];
}

/// <summary>What can be borrowed, by kind.</summary>
public class RentItemPackList
{
    /// <summary>The days between two popups that tell players of borrowing.</summary>
    public int popupGaps;
    public Dictionary<string, RentItemAsset> assets = [];

    /// <summary>What a thing's loan costs; null for what can't be borrowed.</summary>
    public RentItemPackInfo? Find(string kind, string id) => assets.GetValueOrDefault(kind)?.packs.GetValueOrDefault(id);

    /// <summary>The price of a loan for players of that level.</summary>
    public ItemPrice? Price(string kind, string id, int level) => Find(kind, id) is not { } pack ? null
        : Array.Find(assets[kind].costLevels.GetValueOrDefault(pack.purchaseWith, []),
            cost => cost.minLvl <= level && level <= cost.maxLvl) is { amt: > 0 } cost
            ? new() { purchaseWith = pack.purchaseWith, amount = cost.amt }
        : null;
}

public sealed class RentItemAsset
{
    public Dictionary<string, RentItemPackInfo> packs = [];
    /// <summary>The prices by currency, each for a range of the player's levels.</summary>
    public Dictionary<string, CostInfo[]> costLevels = [];
}

public sealed class RentItemPackInfo
{
    public string purchaseWith = "coins";
    /// <summary>For how many milliseconds the thing is lent.</summary>
    public long rentalDuration;
}

public sealed class CostInfo
{
    public int minLvl, maxLvl, amt;
}
