using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>
/// What the player has of voice chat, and what more of it costs. Whoever opens a private table with it pays; the friends there talk for
/// nothing.
/// </summary>
public sealed class VoiceChatInfo
{
    [Key("topups")] public List<VoicePack> VoicePacks = [];
    public VoiceChatBalanceInfo balance = new();

    /// <summary>Until when the player can open any number of tables with voice chat, in milliseconds since 1970 by this device's clock.</summary>
    [NonSerialized] public long VoiceChatAvailableTime;

    public void updateBalance(VoiceChatBalanceInfo told, long now) => (balance, VoiceChatAvailableTime) = (told, now + told.timeRemaining);
}

public sealed class VoiceChatBalanceInfo
{
    /// <summary>The voice time that is left: in minutes, and more exactly in milliseconds.</summary>
    public long voice_time, timeRemaining;
    /// <summary>Tables that were bought or won, and not opened yet.</summary>
    public long voice_game;
    /// <summary>All tables with voice chat that the player has ever bought or won.</summary>
    public long bought;
    /// <summary>Tables for clips: how many the player has watched clips for, and how many of them they have opened.</summary>
    public long games_creation_allowed_by_ads, game_created_by_ads;

    public long TablesLeft => voice_game + Math.Max(0, games_creation_allowed_by_ads - game_created_by_ads);
}

public sealed class VoicePack
{
    [Key("pkg_id")] public string PkgId = "";
    public Contents grantItems = new();
    /// <summary>How long the pack lasts, such as "7 days", and how long it lasts without a sale.</summary>
    [Key("rewardText")] public string VoiceTime = "";
    [Key("crossRewardText")] public string? DiscountVoiceTime;
    public Price purchaseInfo = new();
    /// <summary>For how many days the pack usually lasts and, on sale, for how many it lasts now.</summary>
    [Key("reward_in_days")] public List<float>? days;
    [Key("image")] public string? StoreImage;

    public sealed class Contents
    {
        /// <summary>What the pack holds: minutes, or tables.</summary>
        public long? voice_time, voice_game;
    }

    public sealed class Price
    {
        /// <summary>A <see cref="PurchaseType"/> by its name, in any case.</summary>
        public string purchaseWith = "";
        /// <summary>The price in rupees and in dollars.</summary>
        public List<double> amount = [];
    }

    /// <summary>How the pack is paid for; NONE for what this version can't sell.</summary>
    public PurchaseType PurchaseWith =>
        purchaseInfo.amount.Count > 0 && Enum.TryParse(purchaseInfo.purchaseWith, ignoreCase: true, out PurchaseType kind) ? kind : PurchaseType.NONE;
    public List<double> PurchaseAmount => purchaseInfo.amount;
    public float RewardInDaysActual => days is { Count: > 0 } ? days[0] : -1;
    public float RewardInDaysDiscounted => days is { Count: > 1 } ? days[1] : -1;
}

/// <summary>Buys one table with cash.</summary>
public sealed class PurchaseVoiceGame
{
    public const string Voice = "voice_game";

    public string purchaseItem = Voice, packId = "";
    /// <summary>Where in the game the table is bought: "bet_select_popup" or "rematch_voice_popup".</summary>
    public string src = "";
    /// <summary>The price, and how many tables the player had had before.</summary>
    [Seen] public long? price, bought;
}

public sealed class PurchaseWithGameCurrencyResponse : GenericReceiptGetResponse
{
    public string purchaseType = "", packId = "";
    /// <summary>The cash and the coins that the player has paid.</summary>
    public long cash, coins;
}

/// <summary>The voice rooms' part in the login.</summary>
public sealed class VoiceRoomLogin
{
    /// <summary>Seconds until a player is told again of somebody to talk to.</summary>
    public long vcrNotifCoolDownTime = 10_800;
    /// <summary>The level from which guests may come in, too.</summary>
    public int vcrGuestLevel = 2;
    /// <summary>Whether made-up people may invite the player when no friend is around.</summary>
    public bool vcrFakeProfiles;
}

/// <summary>The part of voice chat in receipts, and in grants.</summary>
public sealed class VoiceReceipt
{
    public VoiceChatBalanceInfo? voiceChatBalanceInfo;
}

public abstract partial class GameStatePacket
{
    /// <summary>The talk of friends at the table: "channelKey" opens the line. Null where nobody talks.</summary>
    [Key(AVCONFIG)] public Dictionary<string, string>? CurrentPlayerAvlTalkKeys;
    /// <summary>By player, whether their microphone is closed.</summary>
    [Key(SELF_MUTE_STATE)] public Dictionary<string, bool>? selfMuteState;
    /// <summary>The players whom the message's receiver doesn't want to hear.</summary>
    [Key("LMS")] public Dictionary<string, bool>? localMuteState;
    /// <summary>Whether talking is paid for by a clip, as the player sits down.</summary>
    [Key("SIA")] public bool? showInterstitialAds;
}

public sealed partial class RematchAckPacket
{
    /// <summary>The keys to the rematch's voice chat, when friends talk there, too.</summary>
    [Key(AVCONFIG)] public Dictionary<string, string>? CurrentPlayerAvlTalkKeys;
    [Key(SELF_MUTE_STATE)] public Dictionary<string, bool>? selfMuteState;
}

/// <summary>The key to a room's voice line.</summary>
public sealed class VoiceKey
{
    public string channelKey = "";
}

/// <summary>Tells the back end whom the player no longer mutes.</summary>
[Choice]
public sealed class HearAgain
{
    public string other = "";
}

/// <summary>A player on a voice line.</summary>
public sealed class VoiceMember
{
    /// <summary>The number that stands before each piece of sound from this player.</summary>
    public byte number;
    public string pid = "";
    /// <summary>Whether the microphone is open.</summary>
    public bool isOpen;
    public bool hasLeft;
}

/// <summary>Where friends talk without playing. It's there as long as somebody is in it.</summary>
public sealed class VoiceRoom
{
    /// <summary>The host, whose friends can come in.</summary>
    public string host = "";
    public List<string> pids = [];
}

public sealed class VoiceRooms
{
    public List<VoiceRoom> rooms = [];
}

/// <summary>Enters a friend's room, or the own one, which opens then.</summary>
public sealed class EnterVoiceRoom
{
    /// <summary>The answer for a room in which nobody is any more.</summary>
    public const string Closed = "VOICE_ROOM_CLOSED";

    public string host = "";
}

/// <summary>Says that a friend has opened their room.</summary>
[RouterMessage("VR", "OPEN")]
public sealed class VoiceRoomNews
{
    public string pid = "";
}

/// <summary>Tells a player who has broken the rules that nobody hears them for a while.</summary>
[RouterMessage("VR", "BAN")]
public sealed class VoiceBanNews
{
    /// <summary>When the ban ends, in milliseconds since 1970.</summary>
    public long until;
}
