/*
 * Reads what arrives when a game ends: the final result with the last action, and the answer to
 * leaving the room with balances and exit data. The small classes below hold optional parts. Their
 * From methods return null for a missing node, so the packets assign the result unchecked and null
 * means that nothing was sent. Reading a GameEndPacket also raises the factory's ActionResult
 * event, so decoding one has an effect beyond its fields.
 */
using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>The game is over, with the last action that ended it.</summary>
[GameMessage("GE")]
public sealed class GameEndPacket : InGamePacket
{
    public string RoomId = "";
    public string InstanceId = "";
    public int Index;
    public string Pid = "";
    public bool IsInDiceRoll;
    /// <summary>
    /// Exists from the start and is filled in place, so without a result in the message it holds
    /// its initial values, not null.
    /// </summary>
    public WinMeta WinMeta = new();
    public List<PawnProgressInfo> PawnProgressArray = [];
    public List<CaptureMetaInfo> CaptureInfoArray = [];
    public int DiceRoll;
    public int[] DoubleDiceRoll = [0, 0];
    public bool IsRematchAvailable;
    public long RematchTimer;
    public int PowerupCount;
    public int PowerupPrice;
    public string PowerupId = "";
    public long GamesCompleted;
    public ScoreBoardModel? scoreBoardMeta { get; set; }
    public Dictionary<string, PlayerScoreInfo> PlayerScoreInfoMap = [];
    public bool SelfGameCompleted;
    public DiceRollType diceRollType;
    [NonSerialized] public RecoverCoinMeta? recoverCoinMeta;
    [NonSerialized] public VantorActionResult? VantorActionResult;

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(ROOM_ID, ref RoomId);
        mp.Read(INSTANCE_ID, ref InstanceId);
        mp.Read(USER_ID, ref Pid);
        mp.Read(INDEX, ref Index);
        ReadDice(mp);
        mp.Read(IS_IN_DICE_ROLL, ref IsInDiceRoll);
        mp.Read(IS_REMATCH, ref IsRematchAvailable);
        mp.Read(REMATCH_TIMER, ref RematchTimer);
        mp.Read(POWERUP_COUNT, ref PowerupCount);
        mp.Read(POWERUP_PRICE, ref PowerupPrice);
        mp.Read(POWERUP_ID, ref PowerupId);
        mp.Read(GAMES_COMPLETED, ref GamesCompleted);
        // The movements lie either under PAWN_MOVEMENT or directly in the message. Falling back to
        // the message itself lets the two lines below serve both layouts.
        var moves = mp.Has(PAWN_MOVEMENT) ? mp[PAWN_MOVEMENT] : mp;
        PawnProgressArray = moves.Pick(PROGRESS_META, nameof(PawnProgressArray)).Movements<PawnProgressInfo>();
        CaptureInfoArray = moves.Pick(CAPTURE_META, nameof(CaptureInfoArray)).Movements<CaptureMetaInfo>();
        PlayerScoreInfoMap = mp[PLAYER_SCORES].Scores();
        if (mp.Pick(WIN_META, nameof(WinMeta)) is { Exists: true } win) WinMeta.Deserialize(win);
        mp.Read(PLAYER_SELF_GAME_COMPLETED, ref SelfGameCompleted);
        mp.Read(DICE_ROLL_TYPE, ref diceRollType);
        recoverCoinMeta = RecoverCoinMeta.From(mp[RECOVER_COIN_META]);
        VantorActionResult = VantorActionResult.From(mp[VANTOR_ACTION]);
        // Listeners receive the node while this packet is still being read, before Decode has
        // returned it; a missing node raises nothing.
        GameInMessagesFactory.RaiseActionResult(mp[VANTOR_ACTION]);
        scoreBoardMeta = ScoreBoardModel.From(mp[SCOREBOARD_META]);
    }

    /// <summary>
    /// Parcheesi takes the first two elements, so [2, 6] fills DoubleDiceRoll. Other games accept a
    /// number or an array's first element and leave DoubleDiceRoll at its zeros.
    /// </summary>
    private void ReadDice(JSONNode mp)
    {
        var dice = mp.Pick(DICE_ROLL, nameof(DiceRoll));
        if (RunningMatch.IsParcheesi) DoubleDiceRoll = [dice[0].Int, dice[1].Int];
        else DiceRoll = (dice.IsArray ? dice[0] : dice).Int;
    }
}

/// <summary>The player has left a room; the server says with what.</summary>
[GameMessage("CK")]
public sealed class CloseConnectionAckPacket : InGamePacket
{
    /// <summary>The balances after the game; -1 when the server gives none and they stay as they are.</summary>
    public long Coins = -1;
    public long Cash = -1;
    [NonSerialized] public GameExitData? gameExitData;
    public int gameExitType;
    public ScoreBoardModel? scoreBoardMeta { get; set; }
    /// <summary>Progress by event, milestone and task.</summary>
    [NonSerialized] public Dictionary<string, Dictionary<string, Dictionary<string, int>>>? QuestProgress;

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(CASH_IN_HAND, ref Coins);
        // The names cross over: Cash comes from GEMS, while Coins comes from CASH_IN_HAND.
        mp.Read(GEMS, ref Cash);
        gameExitData = GameExitData.From(mp[GAME_ROOM_EXIT_DATA]);
        mp.Read(GAME_EXIT_TYPE, ref gameExitType);
        // Three levels deep: QuestProgress[event][milestone][task] is a number. Without an object
        // here the field stays null, whereas an empty object gives an empty dictionary.
        if (mp[QUEST_PROGRESS].IsObject)
            QuestProgress = mp[QUEST_PROGRESS].Entries.ToDictionary(quest => quest.Key,
                quest => quest.Value.Entries.ToDictionary(milestone => milestone.Key, milestone => milestone.Value.NumberMap()));
        scoreBoardMeta = ScoreBoardModel.From(mp[SCOREBOARD_META]);
    }
}

/// <summary>The score board of a room that plays like a tournament.</summary>
public sealed class ScoreBoardModel
{
    public Dictionary<string, int> scoreBoardMeta { get; set; } = [];

    /// <summary>
    /// An empty node that exists still gives a board, with no entries, so null and empty mean
    /// different things.
    /// </summary>
    internal static ScoreBoardModel? From(JSONNode node) => !node.Exists ? null : new() { scoreBoardMeta = node.NumberMap() };
}

/// <summary>The bounds of the coins that a lost game offers back.</summary>
public sealed class RecoverCoinMeta
{
    public long minAmount;
    public long maxAmount;

    internal static RecoverCoinMeta? From(JSONNode node) => node.Exists ? Records.Read<RecoverCoinMeta>(node) : null;
}

/// <summary>The results that live-ops features made of a game, by feature id.</summary>
public sealed class VantorActionResult
{
    /// <summary>
    /// Keeps the node unread, for the features to interpret; From wraps the same node that
    /// GameEndPacket passes to RaiseActionResult.
    /// </summary>
    public JSONNode Packet { get; set; } = JSONNode.None;
    public bool consumed;

    internal static VantorActionResult? From(JSONNode results) => results.Exists ? new() { Packet = results } : null;
}

/// <summary>What leaving a game leads to.</summary>
public sealed class GameExitData
{
    /// <summary>
    /// Either part can be null even when the exit data exists, since each has a key of its own
    /// within it.
    /// </summary>
    public RecoverCoinMeta? recoverCoinMeta;
    public VantorActionResult? vantorActionResult;

    internal static GameExitData? From(JSONNode node) => !node.Exists ? null : new()
    {
        recoverCoinMeta = RecoverCoinMeta.From(node[RECOVER_COIN_META]),
        vantorActionResult = VantorActionResult.From(node[VANTOR_ACTION]),
    };
}

/// <summary>What a game put into the piggy bank.</summary>
public sealed class PiggyMeta
{
    public long PiggyUserContribution;
    public long PiggyGameContribution;
    public long PiggyMandatedGameContribution;

    /// <summary>
    /// Unlike the classes above, this fills an object that the caller has made, and doesn't report
    /// whether the node held anything.
    /// </summary>
    public void Deserialize(JSONNode node)
    {
        node.Read(PIGGY_USER_CONTRIBUTION, ref PiggyUserContribution);
        node.Read(PIGGY_GAME_CONTRIBUTION, ref PiggyGameContribution);
        node.Read(PIGGY_MANDATED_CONTRIBUTION, ref PiggyMandatedGameContribution);
    }
}
