using System.Text.Json.Serialization;

namespace Duzu;

public sealed class PurchaseOption
{
    /// <summary>How the booster is paid for: 3 for cash, 8 for the season pass. With any other number it can't be bought.</summary>
    [JsonPropertyName("type")] public int PurchaseType;
    /// <summary>How long the booster lasts, in milliseconds, whatever the field's name says.</summary>
    [JsonPropertyName("durationInMS")] public long DurationInSeconds;
    /// <summary>How long the booster lasts, as players read it: "3h".</summary>
    [JsonPropertyName("dString")] public string DurationForView = "";
    [JsonPropertyName("cost")] public long Cost;
    [JsonPropertyName("id")] public string PackageId = "";
    /// <summary>What the booster does, in the server's words. A purchase sends it back, so that the server knows what the player has read.</summary>
    [JsonPropertyName("effect")] public string? Effect;

    public bool IsForSale => PurchaseType is BoosterPrimitive.ForCash or BoosterPrimitive.BySeasonPass;
}

/// <summary>What a player has of one kind of booster, and what more would cost.</summary>
public sealed class BoosterData
{
    [JsonPropertyName("maxAllowed")] public int MaxAllowed;
    [JsonPropertyName("showInInventory")] public bool showInInventory = true;
    [JsonPropertyName("purchaseOptions")] public Dictionary<string, PurchaseOption> PurchaseOption = [];
    /// <summary>How many boosters the player holds and hasn't used yet.</summary>
    [JsonPropertyName("bought")] public int Bought;
    /// <summary>When the running effect ends, in seconds since 1970 by the server's clock; 0 without one.</summary>
    [JsonPropertyName("activationET")] public double activationEndTime;
    [JsonIgnore] public BoosterReward? RewardConfig;
    /// <summary>What the running booster does, which may differ from what the next one will do. Null when the server doesn't tell it separately.</summary>
    [JsonIgnore] public BoosterReward? Running;

    /// <summary>Reads what a booster of that kind does.</summary>
    public void applyRewardData(BoosterType boosterType, JSONNode node)
    {
        if (BoosterKind.Of(boosterType) is not { } kind) return;
        if (node["rewardConfig"] is { IsObject: true } config) RewardConfig = kind.ReadEffect(config);
        if (node["running"] is { IsObject: true } running) Running = kind.ReadEffect(running);
    }
}

public abstract class BoosterReward
{
    /// <summary>The factor of the effect; for the booster of power-ups their number.</summary>
    internal abstract float Value { get; }
}

public sealed class XpBoosterReward : BoosterReward
{
    [JsonPropertyName("factor")] public int Factor;
    internal override float Value => Factor;
}

public sealed class RecoinBoosterReward : BoosterReward
{
    [JsonPropertyName("most")] public int Most;
    [JsonPropertyName("factor")] public int Factor;
    internal override float Value => Factor;
}

public sealed class PowerUpBoosterReward : BoosterReward
{
    [JsonPropertyName("maxTimesReward")] public int MaxTimesCounter;
    [JsonPropertyName("cost")] public Dictionary<int, PowerUpCost> RewardData = [];
    internal override float Value => RewardData.Count;
}

public sealed class PowerUpCost
{
    [JsonPropertyName("cash")] public int Cost;
}

public sealed class LeagueBoosterReward : BoosterReward
{
    [JsonPropertyName("factor")] public float Factor;
    internal override float Value => Factor;
}

public sealed class FreePowerUpBoosterReward : BoosterReward
{
    [JsonPropertyName("factor")] public float Factor;
    internal override float Value => Factor;
}

/// <summary>Boosters of a kind that were granted.</summary>
public sealed class BoosterInfo
{
    public float durationInHours;
    public int count;
}

/// <summary>The boosters of a grant, and what the player has of them now.</summary>
public sealed class BoostersData
{
    public Dictionary<BoosterType, BoosterInfo>? grantedBoosters;
    public List<Dictionary<BoosterType, BoosterData>> userBoosterData = [];

    public BoostersData() { }

    public BoostersData(JSONNode node)
    {
        userBoosterData = [.. node["userBoosterData"].Select(ReadUserData)];
        if (node["grantedBoosters"].Exists) grantedBoosters = Maps.ByEnum<BoosterType, BoosterInfo>(node["grantedBoosters"], Records.Read<BoosterInfo>);
    }

    /// <summary>Joins the boosters of several grants; null when none has any.</summary>
    public static BoostersData? Merge(IEnumerable<BoostersData?> grants)
    {
        var all = grants.OfType<BoostersData>().ToArray();
        return all.Length == 0 ? null : new()
        {
            userBoosterData = [.. all.SelectMany(some => some.userBoosterData)],
            grantedBoosters = all.SelectMany(some => some.grantedBoosters ?? []).GroupBy(kind => kind.Key).ToDictionary(kind => kind.Key,
                kind => new BoosterInfo { count = kind.Sum(info => info.Value.count), durationInHours = kind.First().Value.durationInHours }),
        };
    }

    internal static Dictionary<BoosterType, BoosterData> ReadUserData(JSONNode node)
    {
        var all = new Dictionary<BoosterType, BoosterData>();
        foreach (var (key, value) in node.Entries)
        {
            // Beside the kinds stand a count and a duration.
            if (!int.TryParse(key, out var type) || !value.IsObject) continue;
            var data = Records.ReadTyped<BoosterData>(value) ?? new();
            data.applyRewardData((BoosterType)type, value);
            all[(BoosterType)type] = data;
        }
        return all;
    }
}
