using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>What the player has of voice chat, and what more of it costs. Whoever opens a private table with it pays; the friends there talk for nothing.</summary>
public sealed class VoiceChatInfo
{
    /// <summary>Nobody needs to pay for it.</summary>
    public bool isFree;
    /// <summary>Tables that can still be opened with it.</summary>
    public int games;
    /// <summary>Milliseconds in which any number can be.</summary>
    public long timeLeft;
    /// <summary>Cash for one table.</summary>
    public int cash;
    /// <summary>Time, for money.</summary>
    public List<VoicePack> packs = [];
}

public sealed class VoicePack
{
    public string pkgId = "";
    public double price;
    public int days;
    /// <summary>What the same money buys without the sale; 0 when there is none.</summary>
    public int usualDays;
}

/// <summary>Buys one table for the price that the player has read.</summary>
public sealed class BuyVoiceGame
{
    public int cash;
}

public abstract partial class GameStatePacket
{
    /// <summary>Where friends talk at the table: "channelKey" opens the line. Null where nobody does.</summary>
    [Key(AVCONFIG)] public Dictionary<string, string>? CurrentPlayerAvlTalkKeys;
    /// <summary>By player, whether their microphone is closed.</summary>
    [Key(SELF_MUTE_STATE)] public Dictionary<string, bool>? selfMuteState;
    /// <summary>Whom the player who is told doesn't want to hear.</summary>
    [Key("LMS")] public Dictionary<string, bool>? localMuteState;
}

/// <summary>What opens the line of a room.</summary>
public sealed class VoiceKey
{
    public string channelKey = "";
}

/// <summary>Somebody on the line.</summary>
public sealed class VoiceMember
{
    /// <summary>Stands before each piece of sound that comes from there.</summary>
    public byte number;
    public string pid = "";
    /// <summary>The microphone is open.</summary>
    public bool isOpen;
    public bool hasLeft;
}

/// <summary>Where friends talk without playing. It's there as long as somebody is in it.</summary>
public sealed class VoiceRoom
{
    /// <summary>Whose room it is: their friends can come in.</summary>
    public string host = "";
    public List<string> pids = [];
}

public sealed class VoiceRooms
{
    public List<VoiceRoom> rooms = [];
}

/// <summary>Into a friend's room, or the own one, which opens then.</summary>
public sealed class EnterVoiceRoom
{
    public string host = "";
}

/// <summary>A friend has opened their room.</summary>
[RouterMessage("VR", "OPEN")]
public sealed class VoiceRoomNews
{
    public string pid = "";
}
