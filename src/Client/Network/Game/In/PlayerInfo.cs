/*
 * Builds the client's picture of a room's players from the JSON that room messages carry.
 * StringToPlayerInfoDictionary.From makes one PlayerInfo for each seat entry, and the PlayerInfo
 * constructor hands the same node to one reader for each topic, such as person, turn, power-ups
 * and score. The two-dice reader runs only while RunningMatch.IsParcheesi is true, so that shared
 * state has to be right before a message is decoded. Some optional parts, such as the asset
 * overrides, stay null when their key is absent.
 */
using Engine;

namespace Duzu;

/// <summary>The players of a room, keyed by seat as text.</summary>
public sealed class StringToPlayerInfoDictionary : Dictionary<string, PlayerInfo>
{
    public StringToPlayerInfoDictionary() { }
    /// <summary>
    /// Copies the entries but not the players: both dictionaries then hold the same PlayerInfo
    /// objects, and a change through one shows in the other.
    /// </summary>
    public StringToPlayerInfoDictionary(IDictionary<string, PlayerInfo> players) : base(players) { }

    internal static StringToPlayerInfoDictionary From(JSONNode players)
    {
        var result = new StringToPlayerInfoDictionary();
        foreach (var (seat, node) in players.Entries) result[seat] = new(node);
        return result;
    }
}

/// <summary>One player as the game server sees it. Features add what they read from it in their own files.</summary>
public sealed partial class PlayerInfo
{
    public string pid = "";
    public int snid;
    public string snuid = "";
    public string name = "";
    public long cashInHand;
    public long gems;
    /// <summary>4 while playing; 3 before the start, standing or finished.</summary>
    public int state;
    /// <summary>The seat; -1 without one.</summary>
    public int index;
    public int avatar;
    public int snavt;
    public int level;
    public int Captures;
    public int PendingDiceRoll;
    public bool rolling;
    public bool autoplay;
    public string ctr = "GLO";
    public string fbPhotoUrl = "";
    public Dictionary<int, List<PawnIdentifier>> PawnHighlight = [];
    public Dictionary<int, int> MoveIndexMap = [];
    public Dictionary<string, string> questAssetUsed = [];
    public Dictionary<string, int> questAssetUsedLevel = [];
    public int queuedTurns;
    public int sixRolledInTurn;
    public Dictionary<int, int> pawnIndexes = [];
    public Dictionary<string, string>? Powerups;
    public int powerupCount;
    public int powerupPrice;
    public int NextPowerupPrice;
    public bool freePowerupPerkClaimed;
    public BoosterActiveData BoosterRoomData = new();
    public int league;
    public string TeamId = "";
    public bool SelfGameCompleted;
    public int rank;
    public int gameScore;
    public int ownScore;
    public long lastScoreUpdatedTime;
    public int DebugDiceVal;
    public List<int> DoubleDebugDiceVal = [];
    public string lastRecievedGift = "";
    public List<LocalMoveObject> extraMoves = [];
    public List<int> PreviousDiceRoll = [];
    public List<LocalMoveObject> AvailableValues = [];
    public bool CanEnterHouse;
    public ProfileMeta profileMeta = new();
    public bool nameInGold;
    public bool nameInDiamond;
    public int ReRollCount;
    public int ReRollPrice;
    public string PicUrlID = "";
    public DiceRollCheckPoint? DiceRollCheckPoint;
    public PlayerGamePrefServerPacket gamePrefServerPacket = new();
    public AssetOverrides? assetOverrides;

    public PlayerInfo() { }

    public PlayerInfo(JSONNode node)
    {
        ReadPerson(node);
        ReadTurn(node);
        ReadPowerups(node);
        // In another kind of match the lists that ReadTwoDice fills stay empty, DoubleDebugDiceVal
        // included, so code that indexes them must check first.
        if (RunningMatch.IsParcheesi) ReadTwoDice(node);
        ReadScore(node);
        ReadAchievement(node);
        gamePrefServerPacket = Records.Read<PlayerGamePrefServerPacket>(node["PGP"]);
        // AssetOverrides fills itself in place, so it is created first; null means that the node
        // brought none.
        if (node.Has("AO"))
        {
            assetOverrides = new();
            assetOverrides.Deserialize(node["AO"]);
        }
    }

    private void ReadPerson(JSONNode node)
    {
        pid = node["pid"].Text;
        snid = node["snid"].Int;
        snuid = node["snuid"].Text;
        name = node["name"].Text;
        cashInHand = node.Pick("inHand", "cashInHand").Long;
        gems = node["gems"].Long;
        index = node["index"].Int;
        level = node["level"].Int;
        if (node.Has("ctr")) ctr = node["ctr"].Text;
        fbPhotoUrl = node["fbPhotoUrl"].Text;
        avatar = node["avt"].Int;
        snavt = node["snavt"].Int;
        // Everything but 3 is folded into 4, so later code has two states to tell apart: a sent 0,
        // 1 or 5 becomes 4.
        state = node["state"].Int == 3 ? 3 : 4;
        TeamId = node["teamId"].Text;
        profileMeta = Records.Read<ProfileMeta>(node["profileMeta"]);
        nameInGold = node["nameInGold"].Bool;
        nameInDiamond = node["NID"].Bool;
        PicUrlID = node["PUID"].Text;
        questAssetUsed = node["questAssetUsed"].TextMap();
        questAssetUsedLevel = node["questAssetUsedLevel"].NumberMap();
    }

    private void ReadTurn(JSONNode node)
    {
        rolling = node["rolling"].Bool;
        autoplay = node["autoplay"].Bool;
        // Takes just the first die: [5, 2] gives 5.
        PendingDiceRoll = node["dice"][0].Int;
        queuedTurns = node["queuedTurns"].Int;
        sixRolledInTurn = node["sixRolledInTurn"].Int;
        pawnIndexes = node["pawns"].NumberedMap();
        // One call fills both dictionaries, which are passed in and not replaced.
        node["highlight"].ReadHighlights(PawnHighlight, MoveIndexMap);
        CanEnterHouse = node["canEnterHouse"].Bool;
        DebugDiceVal = node["debugDiceVal"].Int;
        // The checkpoint is given the player's node, not the value under DRC.
        if (node.Has("DRC")) DiceRollCheckPoint = new(node);
    }

    private void ReadPowerups(JSONNode node)
    {
        // Maps each power-up's key to its levelUnlock as text. Null means that the node had no
        // powerups, which differs from an empty map.
        if (node.Has("powerups")) Powerups = node["powerups"].Entries.ToDictionary(e => e.Key, e => e.Value["levelUnlock"].Text);
        powerupCount = node["powerupCount"].Int;
        powerupPrice = node["powerupPrice"].Int;
        NextPowerupPrice = node["nextPowerupPrice"].Int;
        freePowerupPerkClaimed = node["freePowerupPerkClaimed"].Bool;
        ReRollCount = node["reRollCount"].Int;
        ReRollPrice = node["reRollPrice"].Int;
        BoosterRoomData = new(node);
    }

    private void ReadTwoDice(JSONNode node)
    {
        var debug = node["doubleDebugDiceVal"];
        // A full pair is needed: fewer than two numbers become [-1, -1], so [4] is dropped whole,
        // while [4, 6] is kept.
        DoubleDebugDiceVal = debug.Count < 2 ? [-1, -1] : [.. debug.Ints()];
        PreviousDiceRoll = [.. node["previousDiceRoll"].Ints()];
        // Splits the moves by size and keeps their order: a MoveCount of 10 goes to extraMoves, 9
        // to AvailableValues. Both lists are added to and not cleared, which works because the
        // constructor runs once, on new lists.
        foreach (var move in node["move"].Select(Records.Read<LocalMoveObject>))
            (move.MoveCount >= 10 ? extraMoves : AvailableValues).Add(move);
    }

    private void ReadScore(JSONNode node)
    {
        Captures = node["captures"].Int;
        SelfGameCompleted = node["gameCompleted"].Bool;
        league = node["league"].Int;
        rank = node["rank"].Int;
        gameScore = node["gameScore"].Int;
        // With a gameScore of 40 and no ownScore, both fields hold 40.
        ownScore = node.Pick("ownScore", "gameScore").Int;
        lastScoreUpdatedTime = node["lastScoreUpdatedTime"].Long;
        lastRecievedGift = node["lastRecievedGift"].Text;
    }

    /// <summary>
    /// Has a body only where a feature supplies one; otherwise the constructor's call is dropped.
    /// It runs after ReadScore, so a body may use the fields read so far, but not yet
    /// gamePrefServerPacket or assetOverrides.
    /// </summary>
    partial void ReadAchievement(JSONNode node);
}

/// <summary>
/// The numbers are the keys of bActive in the message, which BoosterActiveData casts straight to
/// this type. Renumbering a member would give it another booster's flag.
/// </summary>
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
public sealed class BoosterActiveData
{
    /// <summary>
    /// Null until a node with bActive is read, and then filled even if no entry was usable.
    /// </summary>
    public Dictionary<BoosterType, bool>? BoosterActiveStatus;

    public BoosterActiveData() { }

    public BoosterActiveData(JSONNode player)
    {
        if (!player.Has("bActive")) return;
        BoosterActiveStatus = [];
        // Keys that aren't whole numbers are skipped. A number without a member is still stored:
        // "9" becomes (BoosterType)9.
        foreach (var (type, active) in player["bActive"].Entries)
            if (int.TryParse(type, out var number)) BoosterActiveStatus[(BoosterType)number] = active.Bool;
    }

    /// <summary>
    /// Without a stored flag the answer is false in two ways: no dictionary, where ?. gives null,
    /// and a dictionary without this type, where the default of bool applies.
    /// </summary>
    public bool GetBoosterActiveStatus(BoosterType type) => BoosterActiveStatus?.GetValueOrDefault(type) ?? false;
}
