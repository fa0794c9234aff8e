namespace Duzu;

/// <summary>Privileges that can be granted.</summary>
public enum Perk { NONE = -1, NAME_IN_GOLD = 0, CHEST_QUEUE = 1, GOLDPASS_DISCOUNT = 2, FREE_POWERUP = 3, FIFTH_CHEST_SLOT = 4, CE_POINTS_MODIFIER = 5, NAME_IN_DIAMOND = 6, NO_ADS = 7 }

/// <summary>A chest that has been opened.</summary>
public sealed class ChestRewardResponse
{
    /// <summary>"GOLD", "RUBY" and so on.</summary>
    public string type = "";
    /// <summary>What was in it; null when it isn't told.</summary>
    [NonSerialized] public DuzuRewards? content;
    /// <summary>What it offers beside that; null when it has no offer.</summary>
    public MysteryItemData? bonus;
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

public sealed class VoiceChatBalanceInfo
{
    public long voice_time, voice_game, timeRemaining, games_creation_allowed_by_ads, game_created_by_ads;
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
}

public sealed class ChestSlotUnlockScheduleProperties
{
    public string chestSlotId = "";
    public long unlockTime;
}

/// <summary>Points of the collection event count more: "add" or "multiply", and by how much.</summary>
public sealed class PointsModifierPerkMeta
{
    public string operation = "";
    public int qty;
}
