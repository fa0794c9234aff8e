/*
 * Reads the two answers to a roll: one with the dice, the movements and the result, the other with
 * the roller's own dice and movable pawns. The first is a TurnAckPacket and mixes inherited
 * readers with its own ReadDice and ReadMovements. Those two accept the protocol's keys or,
 * failing these, keys named after the fields. Whether one die or two are expected comes from
 * RunningMatch, which must be set before decoding.
 */
using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>Somebody rolled.</summary>
[GameMessage("DRA")]
public sealed class DiceRollAckPacket : TurnAckPacket
{
    /// <summary>
    /// ReadDice sets at most one of this and DoubleDiceRoll; the other keeps its zeros.
    /// </summary>
    public int DiceRoll;
    public int[] DoubleDiceRoll = [0, 0];
    public bool IsWasteTurn;
    [NonSerialized] public bool ServerMsg;
    public List<CaptureMetaInfo> SelfCaptureInfoArray = [];
    /// <summary>The roller's cash after a paid power-up; absent when it didn't change.</summary>
    public int? PlayerCurrency;
    public string PowerupId = "";
    public DiceRollType diceRollType;

    public override void Deserialize(JSONNode mp)
    {
        ReadPlayer(mp);
        ReadDice(mp);
        mp.Read(WASTE_TURN, ref IsWasteTurn);
        mp.Read(DICE_COUNTER, ref Counter);
        mp.Read(POWERUP_ID, ref PowerupId);
        ReadMovements(mp);
        // Only Parcheesi passes MoveIndexMap along; with one die there is null in its place.
        mp[PAWN_HIGHLIGHT].ReadHighlights(PawnHighlight, RunningMatch.IsParcheesi ? MoveIndexMap : null);
        mp.Read(DICE_ROLL_TYPE, ref diceRollType);
        // Nullable, so that a balance of 0 differs from one that wasn't sent.
        if (mp[GEMS].Exists) PlayerCurrency = mp[GEMS].Int;
        ReadResult(mp);
    }

    /// <summary>
    /// In Parcheesi [3, 5] becomes DoubleDiceRoll; with one die both 4 and [4] give DiceRoll 4. A
    /// Parcheesi roll that is no array is logged and leaves [0, 0].
    /// </summary>
    private void ReadDice(JSONNode mp)
    {
        var dice = mp[DICE_ROLL];
        if (mp.Has(DICE_ROLL) && RunningMatch.IsParcheesi)
        {
            if (dice.IsArray) DoubleDiceRoll = [dice[0].Int, dice[1].Int];
            else Log.Exception(new FormatException("DiceRollAckPacket::Deserialize Parcheesi dice roll parsing errr"));
        }
        else if (mp.Has(DICE_ROLL)) DiceRoll = (dice.IsArray ? dice[0] : dice).Int;
        else if (mp.Has(nameof(DiceRoll))) DiceRoll = mp[nameof(DiceRoll)].Int;
        else if (mp[nameof(DoubleDiceRoll)] is { IsArray: true } pair) DoubleDiceRoll = [pair[0].Int, pair[1].Int];
    }

    /// <summary>
    /// The nested layout is tried first, then the flat one; with neither, the lists stay as they
    /// were.
    /// </summary>
    private void ReadMovements(JSONNode mp)
    {
        if (mp.Has(PAWN_MOVEMENT))
        {
            var moves = mp[PAWN_MOVEMENT];
            PawnProgressArray = moves[PROGRESS_META].Movements<PawnProgressInfo>();
            CaptureInfoArray = moves[CAPTURE_META].Movements<CaptureMetaInfo>();
            if (RunningMatch.IsParcheesi) SelfCaptureInfoArray = moves[SELF_CAPTURE_META].Movements<CaptureMetaInfo>();
        }
        else if (mp.Has(nameof(PawnProgressArray)))
        {
            PawnProgressArray = mp[nameof(PawnProgressArray)].Movements<PawnProgressInfo>();
            CaptureInfoArray = mp[nameof(CaptureInfoArray)].Movements<CaptureMetaInfo>();
            SelfCaptureInfoArray = mp[nameof(SelfCaptureInfoArray)].Movements<CaptureMetaInfo>();
        }
    }
}

/// <summary>The roller's own dice and the pawns that can move.</summary>
[GameMessage("SRA")]
public sealed class SelfRollAckPacket : InGamePacket
{
    public string RoomId = "";
    public string Pid = "";
    public int Index;
    public Dictionary<int, List<PawnIdentifier>> PawnHighlight = [];
    public int DiceRoll;
    public long Timer;
    public bool WasSimulated;
    public bool ServerMsg;
    public int RerollValue;

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(ROOM_ID, ref RoomId);
        mp.Read(USER_ID, ref Pid);
        mp.Read(INDEX, ref Index);
        // One die is kept here: from an array the first element, otherwise the number itself.
        var dice = mp.Pick(DICE_ROLL, nameof(DiceRoll));
        DiceRoll = (dice.IsArray ? dice[0] : dice).Int;
        WasSimulated = mp[nameof(WasSimulated)].Bool;
        ServerMsg = mp[nameof(ServerMsg)].Bool;
        mp[PAWN_HIGHLIGHT].ReadHighlights(PawnHighlight, null);
        mp.Read(REROLL_VAL, ref RerollValue);
        mp.Read(TIMER, ref Timer);
    }
}
