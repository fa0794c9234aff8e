using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>The server's sign of life.</summary>
[GameMessage("HB")]
public sealed class HeartBeatPacket : RoomPacket;

/// <summary>The game that the player wanted can't go on.</summary>
[GameMessage("RP")]
public sealed class RejoinPacket : InGamePacket;

/// <summary>Somebody entered the room and has no seat yet.</summary>
[GameMessage("RE")]
public sealed partial class RoomJoinUpdatePacket : RoomPacket
{
    [Key(USER_ID)] public string Pid = "";
    [Key(SNID)] public int Snid;
    [Key(PacketConstants.FID.SNUID)] public string Snuid = "";
    [Key(FIRST_NAME)] public string Name = "";
    [Key(LEVEL)] public int Level;
    [Key(COUNTRY)] public string Country = "";
    [Key(CASH_IN_HAND)] public long Coins;
    [Key(NAME_IN_GOLD)] public bool NameInGold;
    [Key(NAME_IN_DIAMOND)] public bool NameInDiamond;
    [Key(PIC_URL_ID)] public string? PicUrlID;
    [Key(AVATAR)] public int Avatar;
    [Key(SN_AVATAR_ID)] public int SnAvt;
    /// <summary>The player's league. It has no short key, as the level has "LE".</summary>
    public int League;
    [Key(QUEST_ASSET_USED)] public Dictionary<string, string> questAssetUsed = [];
    [Key(QUEST_ASSET_USED_LEVEL)] public Dictionary<string, int> questAssetUsedLevel = [];
    [Key(PROFILE_META)] public ProfileMeta? profileMeta;
    /// <summary>The room's bet when it changes; -1 when it doesn't.</summary>
    [Key(BET_AMOUNT)] public long BetAmount = -1;
}

/// <summary>Carries one of five messages about the room, told apart by a number.</summary>
[GameMessage(RoomUpdatePacket.Id)]
public sealed class RoomUpdatePacket : InGamePacket
{
    public const string Id = "RU";

    [Key(PACKET_TYPE)] public int PacketType;
    [NonSerialized] public InGamePacket? HackyPacket;

    public override void Deserialize(JSONNode mp)
    {
        base.Deserialize(mp);
        if (PacketType > 0) HackyPacket = GameInMessagesFactory.Make(Id, PacketType);
        HackyPacket?.Deserialize(mp);
    }
}

/// <summary>Somebody took a seat.</summary>
[GameMessage(RoomUpdatePacket.Id, PacketType = 8)]
public sealed class JoinTablePacket : RoomPacket
{
    [Key(INDEX)] public int Index;
    [Key(TIMER, "Timer")] public long Milliseconds;
    [Key(USER_ID)] public string UserId = "";
    [Key(TEAM_INFO, "TeamMap")] public List<Team> Teams = [];
    [Key(REMATCH_STATUS)] public int RematchStat;
    [Key(USER_PAWN_PROGRESS)] public Dictionary<int, int> PawnIndexes = [];

    /// <summary>The time in seconds.</summary>
    public int Timer => (int)(Milliseconds / 1000);
    public Dictionary<string, Team> TeamMap => Team.ById(Teams);
}

/// <summary>Somebody left the room.</summary>
[GameMessage(RoomUpdatePacket.Id, PacketType = 9)]
public sealed class UserLeavePacket : InGamePacket
{
    [Key(USER_ID)] public string Pid = "";
    /// <summary>Whose turn it is now; -1 leaves the turn where it is.</summary>
    [Key(NEXT_INDEX)] public int NextIndex;
    [Key(CREATOR_PID)] public string NewHostPid = "";
    [Key(PLAYER_SCORES)] public Dictionary<string, PlayerScoreInfo> PlayerScoreInfoMap = [];
}

/// <summary>The game is about to start.</summary>
[GameMessage(RoomUpdatePacket.Id, PacketType = 13)]
public sealed class CountdownStartPacket : RoomPacket
{
    [Key(INSTANCE_ID)] public string InstanceId = "";
    [Key(TIMER)] public long Timer;
    [Key(ASSET_OVERRIDES)] public Dictionary<string, AssetOverrideItem>? GameAssetOverrides;
}

/// <summary>Somebody stood up from a seat.</summary>
[GameMessage(RoomUpdatePacket.Id, PacketType = 15)]
public sealed class StandupPacket : RoomPacket
{
    /// <summary>A reason: nobody else has come to a tournament's match.</summary>
    public const string NotEnoughPlayers = "5";

    [Key(INDEX)] public int Index;
    [Key(NEXT_INDEX)] public int NextIndex = -1;
    [Key(TIMER)] public int Timer;
    [Key(USER_ID)] public string UserId = "";
    [Key(STANDUP_REASON)] public string StandupReason = "";
    [Key(USER_ID2)] public string initiatorId = "";
}

/// <summary>The answer to a request to start the game.</summary>
[GameMessage(RoomUpdatePacket.Id, PacketType = 33)]
public sealed class UserStartPacket : InGamePacket
{
    [Key(IS_DESTROYED)] public bool IsRoomDestroyed;
    [Key(IS_REMATCH)] public bool IsRematch;
    [Key(CAN_START)] public bool IsPlayerStartAccepted;
}

/// <summary>A computer player could take over a seat; unanswered, the offer is accepted when the time is up.</summary>
[GameMessage("RTWB")]
public sealed class ReplaceWithBotMessage : InGamePacket
{
    [Key(REPLACE_BOT_TIMER)] public long timer;
    [Key(USER_ID)] public string pid = "";
}

/// <summary>The rematch starts.</summary>
[GameMessage("RMA")]
public sealed partial class RematchAckPacket : RoomPacket
{
    [Key(INSTANCE_ID)] public string InstanceId = "";
    [Key(IS_REMATCH)] public bool IsRematchAvailable;
    [Key(TIMER)] public long Timer;
    [Key(PID)] public List<string> Pids = [];
}

/// <summary>Another player asks for a rematch.</summary>
[GameMessage("RMI")]
public sealed class RematchRequestAckPacket : RoomPacket
{
    [Key(PacketConstants.FID.SNUID)] public string Snuid = "";
    [Key(AVATAR), Strict] public int Avatar = -1;
    [Key(BET_AMOUNT)] public long BetAmount;
    /// <summary>Seconds that the request stays open.</summary>
    [Key(TIMER)] public long Timer;
    [Key(FIRST_NAME)] public string Name = "";
    [Key(GAME_TYPE)] public int GType;
    [Key(RULE_TYPE)] public int RType;
    [Key(COMMUNICATION_ADD_ON)] public int CommunicationAddOn;
}

/// <summary>A player refused a rematch, or let the offer lapse ("timeout_decline").</summary>
[GameMessage("RMD")]
public sealed class RematchDeclineAckPacket : RoomPacket
{
    [Key(PID)] public string Pid = "";
    [Key(FLOWID)] public string declineSource = "";
}
