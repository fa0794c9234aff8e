using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>Chat lines and emoji.</summary>
[GameMessage("SO")]
public sealed class SocialInPacket : RoomPacket
{
    [Key(PLAYER_ID)] public string receiverId = "";
    [Key(SOCIAL_MESSAGES)] public List<string> messages = [];
    /// <summary>For each line, whether it is a preset one.</summary>
    [Key(ARE_FAST_MESSAGES)] public List<bool> areFastMsgs = [];
    /// <summary>The emojis to suggest, when the moment calls for one.</summary>
    [Key(SHOW_QUICK_SUGGEST)] public JSONNode? quickSuggestionData;

    public override void Deserialize(JSONNode mp)
    {
        base.Deserialize(mp);
        if (!mp[ARE_FAST_MESSAGES].IsArray) areFastMsgs = [.. messages.Select(_ => false)];
    }
}

/// <summary>A gift to one player, or to all others at the table when no receiver is named.</summary>
[GameMessage("PG")]
public sealed class RoomPlayerGiftPacket : RoomPacket
{
    [Key(PID, USER_ID)] public string Pid = "";
    [Key(USER_ID)] public string FromUserId = "";
    [Key(NEXT_INDEX)] public string ToUserId = "";
    [Key(REWARD_ID)] public string GiftId = "";
    /// <summary>The sender's balances after the gift.</summary>
    [Key(CASH_IN_GAME, CASH_IN_HAND)] public long CashInGame;
    [Key(CASH_IN_HAND)] public long CashInHand;
    [Key(GEMS)] public long Gems;
}

/// <summary>Somebody has closed or opened their microphone.</summary>
[GameMessage("SMU")]
public sealed class SelfMuteUpdateAckPacket : InGamePacket
{
    [Key(MUTE_STATE)] public bool muteState;
    [Key(USER_ID)] public string pid = "";
}

/// <summary>The statistics of the player at a seat.</summary>
[GameMessage("VP")]
public sealed class ProfileGetPacket : RoomPacket
{
    [Key(USER_ID)] public string Pid = "";
    [Key(INDEX)] public int Index;
    [Key(GAMES_WON)] public long GamesWon;
    [Key(GAMES_PLAYED)] public long GamesPlayed;
    [Key(GAMES_PLAYED_PARCHEESI)] public long GamesPlayedParcheesi;
    [Key(USER_XP)] public long Xp;
    [Key(TOTAL_EARNING)] public long TotalEarning;
    [Key(ONE_V_ONE_WIN)] public long OneV1Win;
    [Key(TWO_V_TWO_WIN)] public long TwoV2Win;
    [Key(FOUR_P_WIN)] public long FourPWin;
    [Key(PAWNS_CAPTURED)] public long PawnsCaptured;
    [Key(LEVEL)] public int Level;
}

/// <summary>Somebody at the table has been liked.</summary>
[GameMessage("RSU")]
public sealed class GameResultSocialUpdatePacket : RoomPacket
{
    [Key(PID)] public string Pid = "";
    /// <summary>The likes; null when something else is told.</summary>
    [Key(LIKE)] public LikeCount? Like;

    /// <summary>How many likes the player has by now; null when something else is told.</summary>
    public int? Likes => Like?.Count;
}

public sealed class LikeCount
{
    [Key(CNT)] public int Count;
}

/// <summary>A player changed items during the game.</summary>
[GameMessage("EAU")]
public sealed class EquippedAssetUpdatePacket : RoomPacket
{
    [Key(PID)] public string Pid = "";
    [Key(QUEST_ASSET_USED)] public Dictionary<string, string> QuestAssetUsed = [];
    [Key(QUEST_ASSET_USED_LEVEL)] public Dictionary<string, int> Levels = [];
}

/// <summary>An invitation to another game, received during one.</summary>
[GameMessage("IGI")]
public sealed class InGameInvitePacket : RoomPacket
{
    [Key(USER_ID)] public string Pid = "";
    [Key(GAME_TYPE)] public int GameT;
    [Key(RULE_TYPE)] public int RuleT;
    [Key(BET_AMOUNT)] public long BetAmount;
    [Key(ADDRESS)] public string InviteAddress = "";
    [Key(SSL_ADDRESS)] public string SslInviteAddress = "";
    /// <summary>When the invitation was sent, in milliseconds since 1970.</summary>
    [Key(TIMER)] public long TimeInMs;
    [Key(SHOW_UPDATE)] public bool ShowUpdate;
    [Key(COMMUNICATION_ADD_ON)] public int CommunicationAddOn;

    public override void Deserialize(JSONNode mp)
    {
        // It's no invitation without a sender and a room.
        if (mp[USER_ID].Text.Length > 0 && mp[ROOM_ID].Text.Length > 0) base.Deserialize(mp);
    }
}

/// <summary>Two players at the table have become friends or parted, or one has sent the other a friend request.</summary>
[GameMessage("FU")]
public sealed class FriendRequestUpdatePacket : RoomPacket
{
    /// <summary>What has happened: the first player has sent the second a friend request, or the two have become friends or parted.</summary>
    public const int Asked = 26, Changed = 27;

    [Key(PID)] public string Pid = "";
    [Key(PID2)] public string Pid2 = "";
    [Key("SD")] public string Snuid = "";
    [Key("SDII")] public string Snuid2 = "";
    [Key(PACKET_TYPE)] public int Packet;
    /// <summary>The change: 1 for new friends, -1 for those who part.</summary>
    [Key(DELTA)] public int Delta;
}

/// <summary>Somebody at the table whom the player has met before, and could befriend.</summary>
[GameMessage("FRN")]
public sealed class FriendRequestNudgePacket : RoomPacket
{
    [Key(PID)] public string Pid = "";
    [Key(ADD_FRIEND_NUDGE_CONDITION)] public string ConditionStr = "";
    [Key(INSTANCE_ID)] public string GameInstanceId = "";
}
