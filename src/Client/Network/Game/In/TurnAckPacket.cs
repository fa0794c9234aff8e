/*
 * Holds what the packets for a roll and for a move share, and reads it in two steps. ReadPlayer
 * takes the player, the seats and the power-up state; ReadResult takes scores, open home lanes, a
 * possible win, the timer and the dice. Neither calls the other, so a derived packet has to call
 * both from its own reading. The pawn lists and maps are filled by neither.
 */
using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>What the answers to a roll and to a move have in common: who played, what moved, who is next.</summary>
public abstract class TurnAckPacket : InGamePacket, IFTUEV2GamePacket
{
    public string RoomId = "";
    public string Pid = "";
    public int Index;
    /// <summary>The seat whose turn follows; -1 leaves the turn where it is.</summary>
    public int NextIndex;
    public bool HasPlayerWinInfo;
    public WinMeta WinMeta = new();
    /// <summary>Milliseconds left in the turn.</summary>
    public long Timer;
    [NonSerialized] public bool WasSimulated;
    public List<PawnProgressInfo> PawnProgressArray = [];
    public List<CaptureMetaInfo> CaptureInfoArray = [];
    public Dictionary<int, List<PawnIdentifier>> PawnHighlight = [];
    public Dictionary<int, int> MoveIndexMap = [];
    /// <summary>-1: the server sent none, the current one stays.</summary>
    public int PowerupCount = -1;
    public int PowerupPrice = -1;
    public int NextPowerupPrice;
    public Dictionary<string, int> PowerupDiceMeta = [];
    public Dictionary<string, List<int>> NextDiceMeta = [];
    public PowerupHighlightData PowerupHighlight = new();
    public int Counter;
    public Dictionary<string, PlayerScoreInfo> PlayerScoreInfoMap = [];
    public bool SelfGameCompleted;
    public int PawnsCaptured;
    /// <summary>Whose home lane is open, by seat.</summary>
    public Dictionary<int, bool> HouseUnlockStats = [];
    public bool ShowRerollNudge;
    public int RerollValue;
    public FtueStepData? FtueStepsData { get; set; }

    protected void ReadPlayer(JSONNode mp)
    {
        mp.Read(ROOM_ID, ref RoomId);
        mp.Read(USER_ID, ref Pid);
        mp.Read(INDEX, ref Index);
        mp.Read(NEXT_INDEX, ref NextIndex);
        PowerupHighlight = PowerupHighlightData.Deserialize(mp);
        // Count and price start at -1 and are passed by reference, so 0 is a real value from the
        // server and not a sign that it was missing.
        mp.Read(POWERUP_COUNT, ref PowerupCount);
        mp.Read(POWERUP_PRICE, ref PowerupPrice);
        mp.Read(NEXT_POWERUP_PRICE, ref NextPowerupPrice);
    }

    protected void ReadResult(JSONNode mp)
    {
        PlayerScoreInfoMap = mp[PLAYER_SCORES].Scores();
        mp.Read(PLAYER_WON, ref HasPlayerWinInfo);
        mp.Read(PLAYER_SELF_GAME_COMPLETED, ref SelfGameCompleted);
        mp.Read(PAWNS_CAPTURED, ref PawnsCaptured);
        // A new map for each read, so no seat stays open from an earlier one.
        HouseUnlockStats = [];
        // Keys are seats written as text: "2": true becomes HouseUnlockStats[2] = true. A key that
        // is no whole number is passed over.
        foreach (var (seat, open) in mp.Pick(HOME_LANE_UNLOCK_STATUS, nameof(HouseUnlockStats)).Entries)
            if (int.TryParse(seat, out var index)) HouseUnlockStats[index] = open.Bool;
        // Relies on PLAYER_WON having been read above. When it's false WinMeta isn't filled and
        // its Index stays -1.
        if (HasPlayerWinInfo)
        {
            // The record may stand under its short key or under the field's own name; the short
            // key goes first.
            var win = mp[WIN_META].Exists ? mp[WIN_META] : mp[nameof(WinMeta)];
            if (win.Exists) WinMeta.Deserialize(win);
        }
        mp.Read(TIMER, ref Timer);
        // The empty id asks for the running match's room. Both dictionaries are handed over to be
        // filled in place, so they must not be null.
        mp.ReadDiceMeta(RunningMatch.RoomNumber(""), PowerupDiceMeta, NextDiceMeta);
        mp.Read(REROLL_VAL, ref RerollValue);
        mp.Read(RE_ROLL_NUDGE, ref ShowRerollNudge);
        ((IFTUEV2GamePacket)this).DeserialiseFtueData(mp);
        debugData = mp;
    }
}
