using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>The game is over, with the last action that ended it.</summary>
[GameMessage("GE")]
public sealed class GameEndPacket : RoomPacket
{
    [Key(INSTANCE_ID)] public string InstanceId = "";
    [Key(USER_ID)] public string Pid = "";
    [Key(INDEX)] public int Index;
    /// <summary>Whether the game ended on a roll rather than on a move.</summary>
    [Key(IS_IN_DICE_ROLL)] public bool IsInDiceRoll;
    [Key(DICE_ROLL, "DiceRoll")] public int[] Dice = [];
    [Key(DICE_ROLL_TYPE)] public DiceRollType diceRollType;
    [Key(PAWN_MOVEMENT)] public PawnMovements Movements = new();
    [Key(POWERUP_COUNT)] public int PowerupCount;
    [Key(POWERUP_PRICE)] public int PowerupPrice;
    [Key(POWERUP_ID)] public string PowerupId = "";
    [Key(WIN_META)] public WinMeta WinMeta = new();
    [Key(PLAYER_SCORES)] public Dictionary<string, PlayerScoreInfo> PlayerScoreInfoMap = [];
    [Key(PLAYER_SELF_GAME_COMPLETED)] public bool SelfGameCompleted;
    [Key(IS_REMATCH)] public bool IsRematchAvailable;
    [Key(REMATCH_TIMER)] public long RematchTimer;
    [Key(GAMES_COMPLETED)] public long GamesCompleted;
    [Key(RECOVER_COIN_META)] public RecoverCoinMeta? recoverCoinMeta;
    /// <summary>What live-ops features made of the game, by feature id.</summary>
    [Key(VANTOR_ACTION)] public JSONNode? VantorActionResult;
    [Key(SCOREBOARD_META)] public Dictionary<string, int>? scoreBoardMeta;

    public int DiceRoll => Dice is [var value] ? value : 0;
    public int[] DoubleDiceRoll => Dice is [_, _] ? Dice : [0, 0];
    public List<PawnProgressInfo> PawnProgressArray => Movements.Progress;
    public List<CaptureMetaInfo> CaptureInfoArray => Movements.Captures;

    public override void Deserialize(JSONNode mp)
    {
        base.Deserialize(mp);
        if (!mp.Has(PAWN_MOVEMENT)) Records.Fill(Movements, mp);
    }
}

/// <summary>The answer when the player has left a room, with their balances.</summary>
[GameMessage("CK")]
public sealed class CloseConnectionAckPacket : InGamePacket
{
    /// <summary>The balances after the game; -1 when the server gives none and they stay as they are.</summary>
    [Key(CASH_IN_HAND)] public long Coins = -1;
    [Key(GEMS)] public long Cash = -1;
    [Key(GAME_EXIT_TYPE)] public int gameExitType;
    [Key(GAME_ROOM_EXIT_DATA)] public GameExitData? gameExitData;
    /// <summary>How far quests' tasks are, by event, milestone and task.</summary>
    [Key(QUEST_PROGRESS)] public Dictionary<string, Dictionary<string, Dictionary<string, int>>>? QuestProgress;
    [Key(SCOREBOARD_META)] public Dictionary<string, int>? scoreBoardMeta;
}

/// <summary>What the end of a game leads to for a player.</summary>
public sealed class GameExitData
{
    [Key(RECOVER_COIN_META)] public RecoverCoinMeta? recoverCoinMeta;
    /// <summary>What live-ops features made of the game, by feature id.</summary>
    [Key(VANTOR_ACTION)] public JSONNode? vantorActionResult;
}

/// <summary>The bounds of the coins that a lost game offers back.</summary>
public sealed class RecoverCoinMeta
{
    public long minAmount;
    public long maxAmount;
}

/// <summary>Details of a player's result that were known only after it.</summary>
[GameMessage("WMED")]
public sealed class WinMetaExtraDataPacket : RoomPacket
{
    [Key(EVENT_MULTIPLIER)] public WinMetaExtraData? Extra;

    public JSONNode? VantorActionResult => Extra?.VantorActionResult;
    /// <summary>The factor by which each feature counts the game, by the feature's key.</summary>
    public Dictionary<string, float>? FeatureMultipliers => Extra?.Multipliers?.ToDictionary(feature => feature.Key, feature => feature.Value.Multiplier);
}

public sealed class WinMetaExtraData
{
    [Key(VANTOR_ACTION)] public JSONNode? VantorActionResult;
    [Key(FEATURE_MULTIPLIER_DATA)] public Dictionary<string, FeatureMultiplier>? Multipliers;
}

public sealed class FeatureMultiplier
{
    [Key(MULTIPLIER_VALUE)] public float Multiplier;
}

public enum ForceKickReason
{
    UNKNOWN = 0,
    INVALID_TOURNAMENT_ROOM = 1,
    TOURNAMENT_MATCH_REJECTED = 2,
}

public static class ForceKickFlows
{
    public const string REMATCH_NOT_AVAILABLE = "rematchNotAvailable";
    /// <summary>The reason when the game's prize differs from the one that the player has read.</summary>
    public const string PrizeChanged = "prizeChanged";
}

/// <summary>The server removes the player from a game, or refuses a join.</summary>
[GameMessage("FK")]
public sealed class ForceKickPacket : RoomPacket
{
    [Key(CASH_IN_HAND)] public long Coins;
    [Key(RECEIPT_RETRY), Strict] public bool RetryReceipt;
    [Key(INVALID_BET), Strict] public bool InvalidBet;
    [Key(KICK_DISCONECT), Strict] public bool Disconnect;
    [Key(INSTANT_FETCH_RECIEPT), Strict] public bool InstantFetchReceipt;
    [Key(FLOWID)] public string flowId = "";
    [Key(KICK_REASON_TYPE)] public int Reason;

    /// <summary>Whether the server has told the player's coins. Only then does 0 mean an empty purse.</summary>
    public bool AreCoinsTold { get; private set; }

    public override void Deserialize(JSONNode mp)
    {
        base.Deserialize(mp);
        AreCoinsTold = mp.Has(CASH_IN_HAND) || mp.Has(nameof(Coins));
    }
}
