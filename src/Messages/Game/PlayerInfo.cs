using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>One player as the game server sees it. Features add what they tell of a player in their own files.</summary>
public sealed partial class PlayerInfo : ISerializationCallbacks
{
    public string pid = "";
    public int snid;
    public string snuid = "";
    public string name = "";
    [Key("inHand", "cashInHand")] public long cashInHand;
    public long gems;
    /// <summary>4 while playing; 3 before the start, standing or finished.</summary>
    public int state;
    /// <summary>The seat; -1 without one.</summary>
    public int index;
    [Key("avt")] public int avatar;
    public int snavt;
    public int level;
    [Key("captures")] public int Captures;
    /// <summary>What has been rolled and not played.</summary>
    [Key("dice")] public int[] Dice = [];
    public bool rolling;
    public bool autoplay;
    public string ctr = "GLO";
    public string? fbPhotoUrl;
    [Key("highlight")] public Dictionary<int, List<PawnIdentifier>> PawnHighlight = [];
    public Dictionary<string, string> questAssetUsed = [];
    public Dictionary<string, int> questAssetUsedLevel = [];
    public int queuedTurns;
    public int sixRolledInTurn;
    [Key("pawns")] public Dictionary<int, int> pawnIndexes = [];
    [Key("powerups")] public Dictionary<string, PowerupLevel>? PowerupLevels;
    public int powerupCount;
    public int powerupPrice;
    [Key("nextPowerupPrice")] public int NextPowerupPrice;
    /// <summary>Whether the player's first power-up in this match is free.</summary>
    public bool? freePowerupPerkClaimed;
    /// <summary>The boosters that work for the player in this room, by their number.</summary>
    [Key("bActive")] public Dictionary<int, bool>? Boosters;
    public int league;
    [Key("teamId")] public string TeamId = "";
    [Key("gameCompleted")] public bool SelfGameCompleted;
    public int rank;
    public int gameScore;
    [Key("ownScore")] public int? PartOfScore;
    public long lastScoreUpdatedTime;
    public string? lastRecievedGift;
    [Key("canEnterHouse")] public bool CanEnterHouse;
    public ProfileMeta profileMeta = new();
    public bool nameInGold;
    [Key(NAME_IN_DIAMOND)] public bool nameInDiamond;
    [Key(PIC_URL_ID)] public string? PicUrlID;
    [Key(DICE_ROLL_CHECKPOINT)] public DiceRollCheckPoint? DiceRollCheckPoint;
    [Key(PLAYER_GAME_PREF)] public PlayerGamePrefServerPacket gamePrefServerPacket = new();
    [Key(ASSET_OVERRIDES)] public Dictionary<string, AssetOverrideItem>? assetOverrides;

    // Where there are two dice.
    [Key("doubleDebugDiceVal")] public int[]? DebugDice;
    [Key("previousDiceRoll")] public int[]? PreviousDiceRoll;
    [Key("move")] public List<LocalMoveObject>? Moves;

    /// <summary>The player's own part of a team's score.</summary>
    public int ownScore => PartOfScore ?? gameScore;
    public int[] DoubleDebugDiceVal => DebugDice is [_, _, ..] ? DebugDice : [-1, -1];
    public int PendingDiceRoll => Dice.FirstOrDefault();
    public Dictionary<int, int> MoveIndexMap => PawnIdentifier.MoveIndexes(PawnHighlight);
    /// <summary>By power-up, the level that unlocks it.</summary>
    public Dictionary<string, string>? Powerups => PowerupLevels?.ToDictionary(power => power.Key, power => power.Value.levelUnlock);
    public BoosterActiveData BoosterRoomData => new(Boosters);
    public IEnumerable<LocalMoveObject> AvailableValues => Moves?.Where(move => move.MoveCount < ExtraMove) ?? [];
    public IEnumerable<LocalMoveObject> extraMoves => Moves?.Where(move => move.MoveCount >= ExtraMove) ?? [];
    private const int ExtraMove = 10;

    void ISerializationCallbacks.OnBeforeSerialize() { }
    void ISerializationCallbacks.OnAfterDeserialize() => state = state == 3 ? 3 : 4;
}

public sealed class PowerupLevel
{
    public string levelUnlock = "";
}

public enum BoosterType
{
    None = -1,
    XpBooster = 0,
    RecoverCoinBooster = 1,
    PowerUpBooster = 2,
    LeagueBooster = 3,
    FreePowerUpBooster = 4,
}

/// <summary>The boosters that work for a player in this room.</summary>
public sealed class BoosterActiveData(IReadOnlyDictionary<int, bool>? active = null)
{
    public bool GetBoosterActiveStatus(BoosterType type) => active?.GetValueOrDefault((int)type) ?? false;
}

/// <summary>An item of one player that the whole table plays with, such as "board".</summary>
public sealed class AssetOverrideItem
{
    /// <summary>The item that each player at the table sees, by the player's id.</summary>
    [Key("assetSelectedData")] public Dictionary<string, SelectedAsset> Selected = [];
    [Key("selectedAssetUserMeta")] public AssetOwner Owner = new();

    public string AssetIdFor(string pid) => Selected.GetValueOrDefault(pid)?.assetId ?? "";
    /// <summary>Whether the player is shown whose item was chosen.</summary>
    public bool IsEligible(string pid) => Selected.GetValueOrDefault(pid)?.isEligible ?? false;
}

public sealed class SelectedAsset
{
    public string assetId = "";
    public bool isEligible;
}

/// <summary>The player whose item it is.</summary>
public sealed class AssetOwner
{
    public string pid = "", name = "";
}
