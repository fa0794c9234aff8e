namespace Duzu;

/// <summary>Privileges that can be granted.</summary>
public enum Perk
{
    NONE = -1, NAME_IN_GOLD = 0, CHEST_QUEUE = 1, GOLDPASS_DISCOUNT = 2, FREE_POWERUP = 3, FIFTH_CHEST_SLOT = 4, CE_POINTS_MODIFIER = 5,
    NAME_IN_DIAMOND = 6, NO_ADS = 7,
}

public sealed class VoicePacksData
{
    public VoicePackRes? voice_pack;
}

public sealed class VoicePackRes
{
    public VoiceChatBalanceInfo? voiceChatBalanceInfo;
    public int durationInHours;
}

/// <summary>Cosmetic items of one kind that were granted, and what the player has now.</summary>
public sealed class AssetData
{
    public JSONNode questInventory = JSONNode.None;
    public int[] assetId = [];
    public string assetType = "";
    public List<string> emojiDeck = [];
}

public sealed class RentedAssetData
{
    public List<string> emojiDeck = [];
    public List<RentedAsset> assetsRented = [];
}

public sealed class UnlockChestQueueClientData
{
    public ChestSlotUnlockScheduleProperties[] chestUnlockQueue = [];
    public bool enabled;
    public int maxLength;
    /// <summary>Milliseconds until the queue loses a place that is only lent to the player.</summary>
    public long? lentLeft;
}

public sealed class ChestSlotUnlockScheduleProperties
{
    public string chestSlotId = "";
    public long unlockTime;
}

/// <summary>How points of the collection event count more: "add" or "multiply", and by how much.</summary>
public sealed class PointsModifierPerkMeta
{
    public string operation = "";
    public int qty;
}

/// <summary>Something that was given to a player who hadn't asked. It's told until it was seen.</summary>
public sealed class PurchaseMeta
{
    public string PackageId = "", Type = "", TransactionId = "";
    public Assets Assets = new();
    /// <summary>All that was given, as calls grant it. Without it there is only what <see cref="Assets"/> can say.</summary>
    public JSONNode Rewards = JSONNode.None;
}

/// <summary>Things that were given: one of each kind at most; empty for none.</summary>
public sealed class Assets
{
    /// <summary>Coins and cash, and what older packs had.</summary>
    public double Chips, Gems, Hearts;
    public string Dice = "", Frame = "", Board = "", Pawn = "", EmojiPack = "";
}
