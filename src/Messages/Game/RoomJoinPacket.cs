namespace Duzu;

/// <summary>The match of a tournament that the player joins; empty for any other game.</summary>
public sealed class TournamentGameMetaInfo
{
    public string TournamentProvider = "";
    public string BracketId = "";
    public bool IsJoinRejected;
    /// <summary>The tournament's own game server, when it has one.</summary>
    public ServerMapping? GameServerMapping;

    /// <summary>Whether the tournament allows power-ups, and re-rolls.</summary>
    public bool HasPowerUps = true, HasReRolls = true;
    public bool IsTournament => TournamentProvider.Length > 0 && BracketId.Length > 0;
}

/// <summary>One game server, plain and encrypted.</summary>
public sealed class ServerMapping
{
    public string host = "", sslHost = "";
}

/// <summary>Asks for a room: a named one, or any that fits.</summary>
public sealed class RoomJoinPacket : WsGameMessage<RoomJoinPacketParams>
{
    public const string Id = "jr";

    public RoomJoinPacket() => MI = Id;

    public RoomJoinPacket(string pid, string name, string receipt, int ruleType, int gameType, string roomId = "", string skipRoomId = "",
        long betAmount = 0, int partnerType = 0, string chestSlotStatus = "", int communicationAddOn = 0,
        PlayerGamePrefServerPacket? gamePrefServerPacket = null,
        int flowId = 0, TournamentGameMetaInfo? tournamentGameMetaInfo = null, string featurePayloadData = "") : this()
    {
        MP.UI = pid;
        MP.FN = name;
        MP.AT = receipt;
        MP.BAMT = betAmount;
        MP.SP = skipRoomId;
        MP.RI = roomId;
        MP.GID = gameType;
        MP.MID = ruleType;
        MP.CP = gameType == (int)GameType.TYPE_PRIVATE && string.IsNullOrEmpty(roomId);
        MP.TPT = partnerType;
        MP.CSS = chestSlotStatus;
        MP.PGP = gamePrefServerPacket ?? new() { RRE = false };
        MP.CAO = communicationAddOn;
        MP.VC = communicationAddOn == (int)InGameCommunicationAddOn.AUDIO_CHAT;
        MP.GFPD = featurePayloadData;
        MP.FID = flowId;
        MP.TPI = tournamentGameMetaInfo?.TournamentProvider ?? "";
        MP.TBI = tournamentGameMetaInfo?.BracketId ?? "";
        MP.TMR = tournamentGameMetaInfo?.IsJoinRejected ?? false;
    }

    /// <summary>Sets the options of a private table that the player opens.</summary>
    /// <param name="betAmount">In coins.</param>
    /// <param name="ruleType">What is played.</param>
    /// <param name="gameType">How many play, and whether in teams.</param>
    /// <param name="challengePid">A player to challenge; empty for none.</param>
    public void InitPrivateOptions(long betAmount, int ruleType, int gameType, string challengePid = "")
    {
        MP.CP = string.IsNullOrEmpty(MP.RI);
        MP.CO = new()
        {
            BAMT = betAmount,
            GID = gameType,
            MID = ruleType,
            is_challenge = challengePid.Length > 0,
            CLP = challengePid.Length > 0 ? [challengePid] : [],
        };
    }
}

public sealed class RoomJoinPacketParams
{
    public string UI = "";
    public string AT = "";
    public string FN = "";
    public string SP = "";
    public int RT;
    public int GID;
    public int MID;
    public string RI = "";
    public long BAMT;
    public int TPT;
    public int CL;
    public int LL;
    public string VI = "";
    public string TE = "";
    public int CE;
    public PrivateRoomOptions CO = new();
    public bool CP;
    public string CSS = "";
    public bool VC;
    public int CAO;
    public PlayerGamePrefServerPacket PGP = new();
    public bool IR;
    public int FID;
    public string TBI = "";
    public string TPI = "";
    public string GFPD = "";
    public bool TMR;

    public string Pid => UI;
    public string Name => FN;
    public string Receipt => AT;
    /// <summary>The table that the player wants; empty for any that fits.</summary>
    public string RoomId => RI;
    /// <summary>The table that the player leaves for another game.</summary>
    public string SkipRoomId => SP;
    /// <summary>The id of the tournament's match that the player joins; empty for any other game.</summary>
    public string BracketId => TBI;
    public bool IsMatchRejected => TMR;
    public int RuleType => MID;
    public int GameType => GID;
    public long BetAmount => BAMT;
    public TeamPartnerType Partner => (TeamPartnerType)TPT;
    public int FlowId => FID;
    public PrivateRoomOptions Options => CO;
}

public sealed class PrivateRoomOptions
{
    public int room_type;
    public bool is_challenge;
    public long BAMT;
    public int GID;
    public int CL;
    public int MID;
    public List<string> CLP = [];

    public int RuleType => MID;
    public int GameType => GID;
    public long BetAmount => BAMT;
    public bool AreGiven => MID > 0;
    public IReadOnlyCollection<string> Challenged => CLP;
}

public enum InGameCommunicationAddOn
{
    NONE = 0,
    AUDIO_CHAT = 1,
}
