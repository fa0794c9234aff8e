namespace Duzu;

/// <summary>The state of a player's daily bonus.</summary>
public class PDBData
{
    public ProgressiveDailyBonusMeta? progressiveDbData;
    /// <summary>Seconds until the next bonus.</summary>
    public int time_remaining_in_next_collect;
    /// <summary>Whether today's bonus is in the purse, but hasn't been shown to the player yet.</summary>
    public bool daily_bonus_granted;
    public DailyBonusMeta bMeta = new();
}

/// <summary>What the plain bonus brings.</summary>
public sealed class DailyBonusMeta
{
    public long coins, gems;
}

/// <summary>Seven days, each with a reward of its own.</summary>
public sealed class ProgressiveDailyBonusMeta
{
    public JSONNode currentDay = JSONNode.None;
    /// <summary>The rewards by the number of the day, as text.</summary>
    [Key("config")] public Dictionary<string, ProgressiveDBDay> RewardData = [];
    /// <summary>Whether a day's bonus was doubled, by the number of the day.</summary>
    public Dictionary<string, bool> doubleup = [];
    /// <summary>What was granted for today.</summary>
    public JSONNode? reward;

    public int CurrentDay => currentDay.Kind == JSONKind.Number ? currentDay.Int : 0;
    public bool IsDoubled(int day) => doubleup.GetValueOrDefault($"{day}");
    public ProgressiveDBDay? Find(int day) => RewardData.GetValueOrDefault($"{day}");
}

/// <summary>
/// The reward of a day, with one thing of each kind at most. Where there is room for one thing only, the first field that is set counts.
/// </summary>
public sealed class ProgressiveDBDay
{
    [Key("coins")] public long? Coins;
    [Key("gems")] public int? Cash;
    [Key("xp")] public int? Xp;
    [Key("booster")] public DailyBonusBoosterConfig? Booster;
    [Key("chest")] public string? ChestType;
    [Key("assets")] public DailyBonusAssetUIConfig? AssetUIConfig;
    public DailyBonusFragmentUIConfig? fragments;
    [Key("2x")] public bool? doubles;
    /// <summary>All things of the day, where there are more than one, or one of a kind that the other fields don't know.</summary>
    public JSONNode? things;

    public bool isDoubleUpEnabled => doubles ?? Coins != null;
}

public sealed class DailyBonusBoosterConfig
{
    public int type;
    [Key("id")] public string pkgID = "";
}

public sealed class DailyBonusAssetUIConfig
{
    public string assetId = "", type = "";
}

/// <summary>Fragments by rarity: of how many things, and how many in all.</summary>
public sealed class DailyBonusFragmentUIConfig
{
    public Dictionary<string, int> skuByRarityNumber = [], grantedFragmentsByRarity = [];
}

/// <summary>The answer to asking for today's bonus after a login.</summary>
public sealed class PdbNewGrantFlowResponse
{
    [Key("rcpt")] public string Receipt = "";
    [Key("pdbMeta")] public PDBData? PDBConfig;
}

/// <summary>The answer to asking for a bonus whose time has come while the game is open.</summary>
public sealed class ClaimDailyBonusResponse
{
    public bool daily_bonus_value;
    /// <summary>Seconds until the next bonus.</summary>
    public long next_daily_bonus;
    /// <summary>The player's new receipt; empty when there was no bonus.</summary>
    public string rcpt = "";
    /// <summary>Milliseconds until the player is reminded of the next bonus; -1 for no reminder, and null when the device decides.</summary>
    public long? dlb_off;
    public DailyBonusMeta bMeta = new();
    [Key("progressiveDailyBonusData")] public ProgressiveDailyBonusMeta? progressiveDbData;
}
