/*
 * Turns the JSON of five in-game messages into public fields for the rest of the client: chat,
 * gifts, muting, a player's statistics and invitations. Each class is tied to its message by the
 * code in GameMessage and overrides Deserialize, which copies values out by the keys of
 * PacketConstants.FID. Four of them hand their fields to Read by reference, while the invitation
 * assigns its own and may stop early. The classes share no state, so a new value needs only a
 * field and a line in that class's Deserialize.
 */
using Engine;
using SkiaSharp;
using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>Chat lines and emoji.</summary>
[GameMessage("SO")]
public sealed class SocialInPacket : InGamePacket
{
    public int PacketType;
    public string RoomId = "";
    public string receiverId = "";
    public JSONNode? quickSuggestionData;
    public List<string> messages = [];
    /// <summary>For each line, whether it is a preset one.</summary>
    public List<bool> areFastMsgs = [];

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(PACKET_TYPE, ref PacketType);
        mp.Read(ROOM_ID, ref RoomId);
        mp.Read(PLAYER_ID, ref receiverId);
        // Anything but an array leaves the list empty, so readers can loop over it without a null
        // check.
        if (mp[SOCIAL_MESSAGES].IsArray) messages = [.. mp[SOCIAL_MESSAGES].Texts()];
        var fast = mp[ARE_FAST_MESSAGES];
        // Without an array of flags one false is made per line, so two messages give [false,
        // false] and the indexes of both lists match. This needs messages to be read first.
        areFastMsgs = fast.IsArray ? [.. fast.Select(flag => flag.Bool)] : [.. messages.Select(_ => false)];
        // Stays null when the key is absent, which tells "nothing sent" from an empty suggestion.
        if (mp[SHOW_QUICK_SUGGEST].Exists) quickSuggestionData = mp[SHOW_QUICK_SUGGEST];
    }
}

/// <summary>A gift to one seat, or to every other one when no receiver is named.</summary>
[GameMessage("PG")]
public sealed class RoomPlayerGiftPacket : InGamePacket
{
    public string RoomId = "";
    public string Pid = "";
    public string FromUserId = "";
    public string ToUserId = "";
    public long CashInHand;
    /// <summary>The sender's balances after the gift.</summary>
    public long CashInGame;
    public long Gems;
    public string GiftId = "";

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(ROOM_ID, ref RoomId);
        mp.Read(USER_ID, ref Pid);
        // PID wins over USER_ID when both are there, so this must follow the read above.
        // FromUserId below takes USER_ID again and isn't touched by PID.
        if (mp.Has(PID)) Pid = mp[PID].Text;
        mp.Read(CASH_IN_HAND, ref CashInHand);
        mp.Read(CASH_IN_GAME, ref CashInGame);
        mp.Read(USER_ID, ref FromUserId);
        // The receiver comes under the key NEXT_INDEX, yet is read as text and not as a seat
        // number.
        mp.Read(NEXT_INDEX, ref ToUserId);
        mp.Read(REWARD_ID, ref GiftId);
        mp.Read(GEMS, ref Gems);
    }
}

[GameMessage("SMU")]
public sealed class SelfMuteUpdateAckPacket : InGamePacket
{
    public bool muteState;
    public string pid = "";

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(MUTE_STATE, ref muteState);
        mp.Read(USER_ID, ref pid);
    }
}

/// <summary>The statistics of the player at a seat.</summary>
[GameMessage("VP")]
public sealed class ProfileGetPacket : InGamePacket
{
    public string RoomId = "";
    public string Pid = "";
    public int Index;
    public long GamesWon;
    public long GamesPlayed;
    public long GamesPlayedParcheesi;
    public long Xp;
    public long TotalEarning;
    public long OneV1Win;
    public long TwoV2Win;
    public long FourPWin;
    public long PawnsCaptured;
    public int Level;

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(ROOM_ID, ref RoomId);
        mp.Read(USER_ID, ref Pid);
        mp.Read(INDEX, ref Index);
        mp.Read(GAMES_WON, ref GamesWon);
        mp.Read(GAMES_PLAYED, ref GamesPlayed);
        mp.Read(GAMES_PLAYED_PARCHEESI, ref GamesPlayedParcheesi);
        mp.Read(USER_XP, ref Xp);
        mp.Read(TOTAL_EARNING, ref TotalEarning);
        mp.Read(ONE_V_ONE_WIN, ref OneV1Win);
        mp.Read(TWO_V_TWO_WIN, ref TwoV2Win);
        mp.Read(FOUR_P_WIN, ref FourPWin);
        mp.Read(PAWNS_CAPTURED, ref PawnsCaptured);
        mp.Read(LEVEL, ref Level);
    }
}

/// <summary>An invitation to another game, received during one.</summary>
[GameMessage("IGI")]
public sealed class InGameInvitePacket : InGamePacket
{
    public string Pid = "";
    public string RoomId = "";
    public int GameT;
    public long BetAmount;
    public string InviteAddress = "";
    public string SslInviteAddress = "";
    public long TimeInMs;
    public int RuleT;
    public SKColorF color;
    public bool ShowUpdate;
    public int CommunicationAddOn;

    public override void Deserialize(JSONNode mp)
    {
        Pid = mp[USER_ID].Text;
        RoomId = mp[ROOM_ID].Text;
        // Without a player or a room nothing more is read: BetAmount stays 0 and ShowUpdate false.
        // An empty Pid or RoomId therefore marks an invitation that can't be used.
        if (Pid == "" || RoomId == "") return;
        BetAmount = mp[BET_AMOUNT].Long;
        GameT = mp[GAME_TYPE].Int;
        RuleT = mp[RULE_TYPE].Int;
        InviteAddress = mp[ADDRESS].Text;
        SslInviteAddress = mp[SSL_ADDRESS].Text;
        ShowUpdate = mp[SHOW_UPDATE].Bool;
        TimeInMs = mp[TIMER].Long;
        CommunicationAddOn = mp[COMMUNICATION_ADD_ON].Int;
        // The colour is a nested object under a plain key, with one float for each channel.
        var tint = mp["color"];
        color = new(tint["r"].Float, tint["g"].Float, tint["b"].Float, tint["a"].Float);
    }
}
