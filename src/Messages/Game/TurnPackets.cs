using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>What the answers to a roll and to a move have in common: who played, what moved, who is next.</summary>
public abstract class TurnAckPacket : NextDicePacket, IFTUEV2GamePacket
{
    [Key(USER_ID)] public string Pid = "";
    [Key(INDEX)] public int Index;
    /// <summary>The seat whose turn follows; -1 leaves the turn where it is.</summary>
    [Key(NEXT_INDEX)] public int NextIndex;
    /// <summary>The pawns that can move, by the value of the dice.</summary>
    [Key(PAWN_HIGHLIGHT)] public Dictionary<int, List<PawnIdentifier>> PawnHighlight = [];
    [Key(PLAYER_SCORES)] public Dictionary<string, PlayerScoreInfo> PlayerScoreInfoMap = [];
    /// <summary>Whether a player has finished the game with this turn.</summary>
    [Key(PLAYER_WON)] public bool HasPlayerWinInfo;
    [Key(WIN_META, "WinMeta")] public WinMeta? Win;
    /// <summary>All pawns of the player are home.</summary>
    [Key(PLAYER_SELF_GAME_COMPLETED)] public bool SelfGameCompleted;
    [Key(PAWNS_CAPTURED)] public int PawnsCaptured;
    /// <summary>Whose home lane is open, by seat.</summary>
    [Key(HOME_LANE_UNLOCK_STATUS)] public Dictionary<int, bool> HouseUnlockStats = [];
    /// <summary>How many power-ups the player has, and their price; -1 when the server doesn't say, and both stay as they are.</summary>
    [Key(POWERUP_COUNT)] public int PowerupCount = -1;
    [Key(POWERUP_PRICE)] public int PowerupPrice = -1;
    [Key(NEXT_POWERUP_PRICE)] public int NextPowerupPrice;
    /// <summary>The power-up that the client should suggest, and why.</summary>
    [Key(POWERUP_HIGHLIGHT_ID, "PowerupHighlightId")] public string HighlightId = "";
    [Key(POWERUP_HIGHLIGHT_ID_NUDGE, "PowerupHighlightIdNudge")] public PowerUpNudge HighlightNudge;
    [Key(POWERUP_CONTEXTUAL_FTUE, "PowerupContextualFtueData")] public PowerupContextualFtueData? ContextualFtue;
    [Key(POWERUP_PAWN_NUDGE)] public PowerupPawnNudgeData? PawnNudge;
    [Key(RE_ROLL_NUDGE)] public bool ShowRerollNudge;
    [Key(FTUE_KEYS.FTUE_STEPS)] public FtueStepData? Steps;

    [NonSerialized] public bool WasSimulated;

    /// <summary>The pawns that moved, and those that were sent back.</summary>
    public abstract List<PawnProgressInfo> PawnProgressArray { get; set; }
    public abstract List<CaptureMetaInfo> CaptureInfoArray { get; set; }
    /// <summary>How many rolls, or moves, the game has had.</summary>
    public abstract int Counter { get; set; }

    public WinMeta WinMeta
    {
        get => HasPlayerWinInfo && Win != null ? Win : new();
        set => Win = value;
    }

    public Dictionary<int, int> MoveIndexMap => PawnIdentifier.MoveIndexes(PawnHighlight);

    public PowerupHighlightData PowerupHighlight => new(HighlightId, HighlightNudge, ContextualFtue, PawnNudge is { IsValid: true } ? PawnNudge : null);
    public FtueStepData? FtueStepsData => Steps;

    public override void Deserialize(JSONNode mp)
    {
        base.Deserialize(mp);
        debugData = mp;
    }
}

/// <summary>Somebody rolled.</summary>
[GameMessage("DRA")]
public sealed class DiceRollAckPacket : TurnAckPacket
{
    /// <summary>One value, or two where there are two dice.</summary>
    [Key(DICE_ROLL, "DiceRoll", "DoubleDiceRoll")] public int[] Dice = [];
    [Key(DICE_ROLL_TYPE)] public DiceRollType diceRollType;
    [Key(WASTE_TURN)] public bool IsWasteTurn;
    [Key(POWERUP_ID)] public string PowerupId = "";
    /// <summary>The roller's cash after the roll, which a power-up may have cost; null when the server doesn't say it.</summary>
    [Key(GEMS)] public int? PlayerCurrency;
    [Key(DICE_COUNTER, "Counter")] public int Rolls;
    [Key(PAWN_MOVEMENT)] public PawnMovements Movements = new();

    [NonSerialized] public bool ServerMsg;

    public int DiceRoll
    {
        get => Dice is [var value] ? value : 0;
        set => Dice = [value];
    }

    public int[] DoubleDiceRoll => Dice is [_, _] ? Dice : [0, 0];
    public override List<PawnProgressInfo> PawnProgressArray { get => Movements.Progress; set => Movements.Progress = value; }
    public override List<CaptureMetaInfo> CaptureInfoArray { get => Movements.Captures; set => Movements.Captures = value; }
    public List<CaptureMetaInfo> SelfCaptureInfoArray => Movements.SelfCaptures ?? [];
    public override int Counter { get => Rolls; set => Rolls = value; }

    public override void Deserialize(JSONNode mp)
    {
        base.Deserialize(mp);
        if (!mp.Has(PAWN_MOVEMENT)) Records.Fill(Movements, mp);
    }
}

/// <summary>What moved with a roll.</summary>
public sealed class PawnMovements
{
    [Key(PROGRESS_META, "PawnProgressArray")] public List<PawnProgressInfo> Progress = [];
    [Key(CAPTURE_META, "CaptureInfoArray")] public List<CaptureMetaInfo> Captures = [];
    /// <summary>Pawns that a rule sent back as a penalty.</summary>
    [Key(SELF_CAPTURE_META, "SelfCaptureInfoArray")] public List<CaptureMetaInfo>? SelfCaptures;
}

/// <summary>Somebody moved a pawn.</summary>
[GameMessage("PPA")]
public sealed class PawnMoveAckPacket : TurnAckPacket
{
    [Key(INSTANCE_ID)] public string InstanceId = "";
    [Key(PAWN_COUNTER, "Counter")] public int Moves;
    [Key(PROGRESS_META, "PawnProgressArray")] public List<PawnProgressInfo> Progress = [];
    [Key(CAPTURE_META, "CaptureInfoArray")] public List<CaptureMetaInfo> Captures = [];
    /// <summary>The turn timed out and the server moved for the player.</summary>
    [Key(EXPILICIT_TIMEOUT)] public bool ExplicitTimeout;

    public override List<PawnProgressInfo> PawnProgressArray { get => Progress; set => Progress = value; }
    public override List<CaptureMetaInfo> CaptureInfoArray { get => Captures; set => Captures = value; }
    public override int Counter { get => Moves; set => Moves = value; }
}

/// <summary>Tells only the player who has rolled what came up and which pawns can move: the roll can still be taken back.</summary>
[GameMessage("SRA")]
public sealed class SelfRollAckPacket : RoomPacket
{
    [Key(USER_ID)] public string Pid = "";
    [Key(INDEX)] public int Index;
    [Key(DICE_ROLL, "DiceRoll")] public int[] Dice = [];
    [Key(PAWN_HIGHLIGHT)] public Dictionary<int, List<PawnIdentifier>> PawnHighlight = [];
    [Key(TIMER)] public long Timer;
    [Key(REROLL_VAL)] public int RerollValue;
    public bool WasSimulated, ServerMsg;

    public int DiceRoll
    {
        get => Dice.FirstOrDefault();
        set => Dice = [value];
    }
}

/// <summary>The cells that each value of the dice would lead to.</summary>
[GameMessage("MQR")]
public sealed class MoveQueryResponsePacket : RoomPacket
{
    [Key(INDEX)] public int Index;
    [Key(MOVE_POS)] public Dictionary<int, List<CellIdentifier>> MovePosMap = [];
}

/// <summary>The server plays for somebody, or no longer does.</summary>
[GameMessage("AP")]
public sealed class AutoplayPacket : RoomPacket
{
    [Key(INSTANCE_ID)] public string InstanceId = "";
    [Key(USER_ID)] public string Pid = "";
    [Key(INDEX)] public int Index;
    [Key(AUTOPLAY)] public bool Autoplay;
    [Key(DICE_ROLL_CHECKPOINT)] public DiceRollCheckPoint? DiceRollCheckPoint;
}
