/*
 * Decodes what changes in a room: arrivals, seats taken or left, the countdown and the answer to a
 * start request. An arrival has a message of its own, while the other five come through
 * RoomUpdatePacket, which reads a number, creates the matching packet and lets it read the same
 * message. Those five have no GameMessage attribute and are handed on in HackyPacket. A new kind
 * therefore needs both a class and a case in the switch.
 */
using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>Somebody entered the room and has no seat yet.</summary>
[GameMessage("RE")]
public sealed partial class RoomJoinUpdatePacket : InGamePacket
{
    public string RoomId = "";
    public string Pid = "";
    public int Snid;
    public string Snuid = "";
    public string Name = "";
    public int Level;
    public string Country = "";
    public long Coins;
    public bool NameInGold;
    public bool NameInDiamond;
    public string PicUrlID = "";
    public int Avatar;
    public int SnAvt;
    public int League;
    public Dictionary<string, string> questAssetUsed = [];
    public Dictionary<string, int> questAssetUsedLevel = [];
    public ProfileMeta? profileMeta;
    /// <summary>The room's bet when it changes; -1 when it doesn't.</summary>
    public long BetAmount = -1;

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(ROOM_ID, ref RoomId);
        mp.Read(USER_ID, ref Pid);
        mp.Read(SNID, ref Snid);
        mp.Read(PacketConstants.FID.SNUID, ref Snuid);
        mp.Read(FIRST_NAME, ref Name);
        mp.Read(LEVEL, ref Level);
        mp.Read(AVATAR, ref Avatar);
        mp.Read(COUNTRY, ref Country);
        // The league's short key is the level's too, which always comes: only the long name is the league.
        League = mp[nameof(League)].Int;
        mp.Read(SN_AVATAR_ID, ref SnAvt);
        mp.Read(CASH_IN_HAND, ref Coins);
        // Stays null when no profile came, so users of the field must check it.
        if (mp[PROFILE_META].Exists) profileMeta = Records.Read<ProfileMeta>(mp[PROFILE_META]);
        mp.Read(NAME_IN_GOLD, ref NameInGold);
        mp.Read(NAME_IN_DIAMOND, ref NameInDiamond);
        PicUrlID = mp[PIC_URL_ID].Text;
        // Tests for the node so that -1 survives when no bet was sent, while a sent 0 is taken as
        // a bet of 0.
        if (mp[BET_AMOUNT].Exists) BetAmount = mp[BET_AMOUNT].Long;
        ReadAchievement(mp);
        questAssetUsed = mp[QUEST_ASSET_USED].TextMap();
        questAssetUsedLevel = mp[QUEST_ASSET_USED_LEVEL].NumberMap();
    }

    /// <summary>
    /// Optional hook for a feature: without a body the call in Deserialize vanishes. It runs before
    /// the quest assets are read, so a body can't use those yet.
    /// </summary>
    partial void ReadAchievement(JSONNode mp);
}

/// <summary>Carries one of five messages about the room, told apart by a number.</summary>
[GameMessage("RU")]
public sealed class RoomUpdatePacket : InGamePacket
{
    public int PacketType;
    /// <summary>
    /// Null when the number matched no case; whoever handles the packet must check.
    /// </summary>
    public InGamePacket? HackyPacket;

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(PACKET_TYPE, ref PacketType);
        // A 13 creates a CountdownStartPacket; a 10 matches nothing and gives null, so an unknown
        // kind is passed over without an exception.
        HackyPacket = PacketType switch
        {
            8 => new JoinTablePacket(),
            9 => new UserLeavePacket(),
            13 => new CountdownStartPacket(),
            15 => new StandupPacket(),
            33 => new UserStartPacket(),
            _ => null,
        };
        // The inner packet gets the whole message, as its parameters stand beside PACKET_TYPE and
        // not in a node of their own.
        HackyPacket?.Deserialize(mp);
    }
}

/// <summary>Somebody took a seat.</summary>
public sealed class JoinTablePacket : InGamePacket
{
    public string RoomId = "";
    public int Index;
    /// <summary>Seconds; the wire says milliseconds.</summary>
    public int Timer;
    public string UserId = "";
    public Dictionary<string, Team> TeamMap = [];
    public int RematchStat;
    public Dictionary<int, int> PawnIndexes = [];

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(ROOM_ID, ref RoomId);
        mp.Read(USER_ID, ref UserId);
        mp.Read(INDEX, ref Index);
        // Whole-number division drops the rest: 15000 gives 15, 1999 gives 1 and 999 gives 0.
        Timer = mp.Pick(TIMER, nameof(Timer)).Int / 1000;
        RematchStat = mp[REMATCH_STATUS].Int;
        PawnIndexes = mp.Pick(USER_PAWN_PROGRESS, nameof(PawnIndexes)).NumberedMap();
        TeamMap = mp.Pick(TEAM_INFO, nameof(TeamMap)).Teams();
    }
}

/// <summary>Somebody left the room.</summary>
public sealed class UserLeavePacket : InGamePacket
{
    public string Pid = "";
    /// <summary>Whose turn it is now; -1 leaves the turn where it is.</summary>
    public int NextIndex = -1;
    public string NewHostPid = "";
    public Dictionary<string, PlayerScoreInfo> PlayerScoreInfoMap = [];

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(USER_ID, ref Pid);
        mp.Read(NEXT_INDEX, ref NextIndex);
        mp.Read(CREATOR_PID, ref NewHostPid);
        PlayerScoreInfoMap = mp[PLAYER_SCORES].Scores();
    }
}

/// <summary>The game is about to start.</summary>
public sealed class CountdownStartPacket : InGamePacket
{
    public string RoomId = "";
    public string InstanceId = "";
    public long Timer;
    public AssetOverrides? GameAssetOverrides;

    public override void Deserialize(JSONNode mp)
    {
        RoomId = mp[ROOM_ID].Text;
        InstanceId = mp[INSTANCE_ID].Text;
        Timer = mp[TIMER].Long;
        // GameAssetOverrides stays null without the key; code added after this return would be
        // skipped as well.
        if (!mp.Has(ASSET_OVERRIDES)) return;
        GameAssetOverrides = new();
        GameAssetOverrides.Deserialize(mp[ASSET_OVERRIDES]);
    }
}

/// <summary>Somebody stood up from a seat.</summary>
public sealed class StandupPacket : InGamePacket
{
    public string RoomId = "";
    public int Index;
    /// <summary>
    /// Starts at -1, the same mark that UserLeavePacket uses for a turn that stays where it is.
    /// </summary>
    public int NextIndex = -1;
    public int Timer;
    public string UserId = "";
    public string StandupReason = "";
    /// <summary>
    /// Read from a second user key, so it can differ from UserId, the player who stood up.
    /// </summary>
    public string initiatorId = "";

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(ROOM_ID, ref RoomId);
        mp.Read(USER_ID, ref UserId);
        mp.Read(INDEX, ref Index);
        mp.Read(NEXT_INDEX, ref NextIndex);
        mp.Read(STANDUP_REASON, ref StandupReason);
        mp.Read(USER_ID2, ref initiatorId);
        // Kept as sent, without the division by 1000 that JoinTablePacket applies to its timer.
        mp.Read(TIMER, ref Timer);
    }
}

/// <summary>The answer to a request to start the game.</summary>
public sealed class UserStartPacket : InGamePacket
{
    public bool IsRoomDestroyed;
    public bool IsRematch;
    public bool IsPlayerStartAccepted;

    public override void Deserialize(JSONNode mp)
    {
        // Direct assignments: the three flags are set from this message, whatever they held
        // before.
        IsRoomDestroyed = mp[IS_DESTROYED].Bool;
        IsRematch = mp[IS_REMATCH].Bool;
        IsPlayerStartAccepted = mp[CAN_START].Bool;
    }
}
