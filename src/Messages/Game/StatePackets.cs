using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>A message about a room that also tells which dice may come next.</summary>
public abstract class NextDicePacket : RoomPacket
{
    /// <summary>Milliseconds left in the turn.</summary>
    [Key(TIMER)] public long Timer;
    [Key(ASSET_NUM)] public int? Scramble;
    /// <summary>The power-ups by the value that they would roll; "0" is the plain roll. With two dice, the values by power-up.</summary>
    [Key(NEXT_DICE_META)] public Dictionary<string, string[]> NextDice = [];
    /// <summary>What a re-roll would bring.</summary>
    [Key(REROLL_VAL)] public int RerollValue;

    private Dictionary<string, int>? powerupDiceMeta_;

    /// <summary>The die that each power-up would roll.</summary>
    public Dictionary<string, int> PowerupDiceMeta
    {
        get => powerupDiceMeta_ ??= ReadDice();
        set => powerupDiceMeta_ = value;
    }

    public Dictionary<string, List<int>> NextDiceMeta =>
        NextDice.ToDictionary(power => power.Key, power => power.Value.Select(value => int.TryParse(value, out var die) ? die : 0).ToList());

    private Dictionary<string, int> ReadDice()
    {
        var dice = new Dictionary<string, int>();
        foreach (var (value, powers) in NextDice)
            if (int.TryParse(value, out var number) && number != 0)
                foreach (var power in powers) dice[power] = GameNumbers.decodeNum(number, Scramble ?? 0, GameNumbers.getRoomNum(RoomId));
        return dice;
    }
}

/// <summary>The players of a room. Their keys differ by message: only a record's own id and seat are certain.</summary>
public sealed class StringToPlayerInfoDictionary : Dictionary<string, PlayerInfo>;

/// <summary>All there is to know of a running game.</summary>
public abstract partial class GameStatePacket : NextDicePacket
{
    [Key(INSTANCE_ID)] public string InstanceId = "";
    /// <summary>Whose turn it is.</summary>
    [Key(INDEX)] public int CurrentIndex;
    /// <summary>Milliseconds left in the game.</summary>
    [Key(GAME_TIMER)] public long TimerLeft;
    [Key(PLAYER_INFO)] public StringToPlayerInfoDictionary? PlayerInfoMap;
}

/// <summary>The room that the player has entered.</summary>
[GameMessage("RA")]
public class RoomJoinAckPacket : GameStatePacket
{
    [Key(SESSION_KEY)] public string SessionKey = "";
    [Key(USER_ID)] public string UserId = "";
    [Key(BET_AMOUNT)] public long BetAmount;
    [Key(ROOM_INFO)] public RoomInfo? RoomInfo;
    [Key(ROOM_STATE)] public int State = (int)RoomState.UNINITIALIZED;
    [Key(RULE_TYPE)] public int GameRuleType = (int)RuleType.CLASSIC;
    [Key(GAME_TYPE)] public int GameType = (int)Duzu.GameType.TYPE_1v1;
    [Key(PRIVATE_GAME_TYPE)] public int PrivateGameType;
    [Key(TEAM_PARTNER_TYPE)] public int TeamPartnerType;
    [Key(TEAM_INFO)] public List<Team> Teams = [];
    [Key(SAFE_LOCATIONS)] public List<int> SafeLocations = [];
    [Key(CREATOR_PID)] public string hostPid = "";
    [Key(PRIVATE_KEY)] public string PrivateKey = "";
    /// <summary>Coins by finishing rank, 1 being the winner's.</summary>
    [Key(REWARDS_INFO)] public Dictionary<string, long> RewardsByRank = [];
    [Key(PLAYER_SCORES)] public Dictionary<string, PlayerScoreInfo> PlayerScoreInfoMap = [];
    [Key(GIFT_PRICE_LIST)] public List<GiftPriceInfo> GiftPriceList = [];
    /// <summary>Whether a rematch can be asked for after the game, and for how many milliseconds.</summary>
    [Key(IS_REMATCH)] public bool IsRematchAvailable;
    [Key(REMATCH_TIMER)] public long RematchTimer;
    /// <summary>The result of the last player who has finished; null while nobody has.</summary>
    [Key(WIN_META, "WinMeta")] public WinMeta? LastWin;
    [Key(DISABLE_SIMULATION)] public bool DisableSimulation;
    [Key(REROLL_CONF)] public RerollConfig RerollConf = new();
    [Key(HB_DATA)] public HeartbeatConfig Heartbeat = new();
    [Key(GAME_PLAYER_TOKEN)] public string gamePlayerToken = "";
    [Key(MATCH_COUNT)] public int matchCount;
    /// <summary>The player's cash.</summary>
    [Key(GEMS)] public int? PlayerCurrency;
    /// <summary>The power-up that has brought two dice, while they wait to be chosen from.</summary>
    [Key(POWERUP_ID)] public string? StoredPowerup;
    /// <summary>How far the tutorial is; null when the game is none.</summary>
    [Key(FTUE_KEYS.FTUE_GAME_META)] public FtueGameMeta? FtueGameMeta;

    public RoomJoinAckPacket() => CurrentIndex = -1;

    public Dictionary<string, Team> TeamMap => Team.ById(Teams);
    public Dictionary<int, long> Rewards =>
        RewardsByRank.GroupBy(rank => int.TryParse(rank.Key, out var number) ? number : 0).ToDictionary(rank => rank.Key, rank => rank.Last().Value);
    public bool HasPlayerWinInfo => LastWin != null;
    public WinMeta WinMeta => LastWin ?? new();
    public int opponentMissedHeartBeat => Heartbeat.Opponent;
    public int selfMissedHeartBeat => Heartbeat.Self;
    public float heartBeatInterval => Heartbeat.Interval;

    public override void Deserialize(JSONNode mp)
    {
        base.Deserialize(mp);
        if (GameRuleType < 1) GameRuleType = (int)RuleType.CLASSIC;
        if (GameType < 1) GameType = (int)Duzu.GameType.TYPE_1v1;
        foreach (var (key, value) in mp.Entries)
            if (key is not (SESSION_KEY or REWARDS_INFO or PLAYER_SCORES or ROOM_INFO or WIN_META or GIFT_PRICE_LIST or SELF_MUTE_STATE or AVCONFIG
                or PLAYER_INFO))
                debugData[key] = value;
    }
}

/// <summary>The answer after a lost link: the whole room again, when the server takes the player back.</summary>
[GameMessage("RK")]
public sealed class ReconnectAckPacket : RoomJoinAckPacket
{
    [Key(RESULT)] public bool Success;
}

/// <summary>The room as it stands, for a client that lost track; or a seat that a computer player took over.</summary>
[GameMessage("RIA")]
public sealed class ReinitializeAckPacket : GameStatePacket
{
    public sealed class ReplaceData
    {
        [Key("prevPid")] public string PrevPid = "";
        [Key("newId")] public string NewPid = "";
    }

    [Key(ROOM_STATE)] public int State = (int)RoomState.UNINITIALIZED;
    [Key(REPLACED_WITH_BOT)] public ReplaceData? ReplaceInfo;
    [Key(REROLL_CONF), AsText] public RerollConfig? RerollConf;

    public ReinitializeAckPacket() => CurrentIndex = -1;

    public override void Deserialize(JSONNode mp)
    {
        base.Deserialize(mp);
        debugData = mp;
    }
}

/// <summary>The game starts: bets are collected and the first turn is given.</summary>
[GameMessage("BC")]
public sealed class BootCollectPacket : GameStatePacket, IFTUEV2GamePacket
{
    [Key(ROOM_INFO)] public RoomInfo? RInfo;
    [Key(GAME_PLAYER_TOKEN)] public string gamePlayerToken = "";
    /// <summary>The cells that introduce power-ups and safe tiles; -1 for none.</summary>
    [Key(POWERUP_TILE_CELL)] public int PowerupTileCell = -1;
    [Key(SAFE_TILE_INTRO)] public int SafeTileIntroCell = -1;
    [Key(MATCH_COUNT)] public int MatchCount;
    [Key(FREE_POWERUP_GRANTED)] public bool ShowFreePowerupGrantedPopup;
    /// <summary>Properties that statistics record with the start of the game.</summary>
    [Key(UX_CAM_PROPERTIES)] public Dictionary<string, string>? uxCamProperties;
    [Key(FTUE_KEYS.FTUE_STEPS)] public FtueStepData? Steps;

    public FtueStepData? FtueStepsData => Steps;
}

/// <summary>After how many checks without a message the client opens a new connection.</summary>
public sealed class HeartbeatConfig
{
    /// <summary>Milliseconds between checks.</summary>
    [Key(HB_INTERVAL)] public float Interval;
    /// <summary>The limit while the last turn message was about the player's own seat; <see cref="Opponent"/> holds for any other seat.</summary>
    [Key(SELF_MISSED_HB_THRESHOLD)] public int Self;
    [Key(OPPONENT_MISSED_HB_THRESHOLD)] public int Opponent;
}

public sealed class GiftPriceInfo
{
    [Key("giftId")] public string GiftId = "";
    [Key("costType")] public string CostType = "";
    [Key("price")] public long Cost;
}
