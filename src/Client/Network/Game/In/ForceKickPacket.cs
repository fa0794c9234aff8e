using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu;

public enum ForceKickReason
{
    UNKNOWN = 0,
    INVALID_TOURNAMENT_ROOM = 1,
    TOURNAMENT_MATCH_REJECTED = 2,
}

public static class ForceKickFlows
{
    public const string REMATCH_NOT_AVAILABLE = "rematchNotAvailable";
}

/// <summary>The server removes the player from a game, or refuses a join.</summary>
[GameMessage("FK")]
public sealed class ForceKickPacket : InGamePacket
{
    public string RoomId = "";
    public long Coins;
    public bool RetryReceipt;
    public bool InvalidBet;
    public bool Disconnect;
    public bool InstantFetchReceipt;
    public string flowId = "";
    public int Reason;

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(ROOM_ID, ref RoomId);
        mp.Read(CASH_IN_HAND, ref Coins);
        mp.ReadStrict(RECEIPT_RETRY, ref RetryReceipt);
        mp.ReadStrict(INVALID_BET, ref InvalidBet);
        mp.ReadStrict(KICK_DISCONECT, ref Disconnect);
        mp.ReadStrict(INSTANT_FETCH_RECIEPT, ref InstantFetchReceipt);
        mp.Read(FLOWID, ref flowId);
        Reason = mp[KICK_REASON_TYPE].Int;
    }
}

/// <summary>A computer player could take over a seat; unanswered, the offer is accepted when the time is up.</summary>
[GameMessage("RTWB")]
public sealed class ReplaceWithBotMessage : InGamePacket
{
    public long timer;
    public string pid = "";

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(USER_ID, ref pid);
        mp.Read(REPLACE_BOT_TIMER, ref timer);
    }
}
