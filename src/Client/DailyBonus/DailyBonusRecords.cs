/*
 * Reads the server's JSON for the daily bonus into records. PDBData.From fills the plain fields
 * through Records.Read and then builds the progressive part with its own constructor, which makes
 * one ProgressiveDBDay for each numbered day. DailyBonusController takes the finished PDBData
 * apart and keeps its pieces.
 */
namespace Duzu;

/// <summary>The daily bonus, which grows from day to day.</summary>
public sealed class ProgressiveDailyBonusMeta
{
    public int CurrentDay;
    public Dictionary<int, ProgressiveDBDay> RewardData = [];
    /// <summary>What was granted for today.</summary>
    public DuzuRewards? reward;

    public ProgressiveDailyBonusMeta() { }

    public ProgressiveDailyBonusMeta(JSONNode node)
    {
        if (node["currentDay"].Kind == JSONKind.Number) CurrentDay = node["currentDay"].Int;
        // Without a config the reward isn't read either, and RewardData stays empty, which rules
        // out the progressive bonus in DailyBonusController.
        if (!node["config"].Exists) return;
        // A key that isn't a whole number is skipped. Key "3" becomes day 3 and takes its doubled
        // flag from "doubleup" under the same key.
        foreach (var (key, day) in node["config"].Entries)
            if (int.TryParse(key, out var number)) RewardData[number] = new(day) { Doubleup = node["doubleup"][key].Bool };
        if (node["reward"].Exists) reward = DuzuRewards.FromJson(node["reward"]);
    }
}

public sealed class ProgressiveDBDay
{
    /// <summary>It was doubled, and whether it can be.</summary>
    public bool Doubleup, isDoubleUpEnabled;
    public long Coins;
    public int Cash, Xp;
    public DailyBonusBoosterConfig? Booster;
    public string ChestType = "";
    public DailyBonusAssetUIConfig? AssetUIConfig;
    public DailyBonusFragmentUIConfig? fragments;

    public ProgressiveDBDay() { }

    public ProgressiveDBDay(JSONNode node)
    {
        (Coins, Cash, Xp, ChestType) = (node["coins"].Long, node["gems"].Int, node["xp"].Int, node["chest"].Text);
        // An explicit "2x" decides, even when it is false. Without one, a day can be doubled just
        // when it lists coins.
        isDoubleUpEnabled = node.Has("2x") ? node["2x"].Bool : node.Has("coins");
        if (node["booster"].IsObject) Booster = new() { type = node["booster"]["type"].Int, pkgID = node["booster"]["id"].Text };
        if (node["assets"].IsObject) AssetUIConfig = Records.Read<DailyBonusAssetUIConfig>(node["assets"]);
        if (node["fragments"].IsObject) fragments = Records.Read<DailyBonusFragmentUIConfig>(node["fragments"]);
    }
}

public sealed class DailyBonusBoosterConfig
{
    public int type;
    public string pkgID = "";
}

public sealed class DailyBonusAssetUIConfig
{
    public string assetId = "", type = "";
}

/// <summary>Fragments by rarity: those that may come, and those that came.</summary>
public sealed class DailyBonusFragmentUIConfig
{
    public SkuByRarityNumber skuByRarityNumber = new(), grantedFragmentsByRarity = new();
}

public sealed class SkuByRarityNumber
{
    public int COMMON, RARE, EPIC;
}

/// <summary>How a player's daily bonus stands.</summary>
public sealed class PDBData
{
    [NonSerialized] public ProgressiveDailyBonusMeta progressiveDbData = new();
    /// <summary>Seconds.</summary>
    public int time_remaining_in_next_collect;
    /// <summary>
    /// When this is false in a grant's answer while the bonus still seemed open here, OnTaken tells
    /// the player it was collected already.
    /// </summary>
    public bool daily_bonus_granted;
    public DailyBonusMeta bMeta = new();

    public static PDBData From(JSONNode node)
    {
        var data = Records.Read<PDBData>(node);
        // The field is marked NonSerialized and has a constructor of its own for the node, so it
        // is set after the plain fields are read.
        data.progressiveDbData = new(node["progressiveDbData"]);
        return data;
    }
}

/// <summary>What the daily bonus brings.</summary>
public sealed class DailyBonusMeta
{
    public long coins, gems;
}
