namespace Duzu;

public enum ChestStatus { EMPTY = 0, LOCKED = 1, UNLOCKING = 2, OPEN = 3, QUABLE = 4, QUEUED = 5 }

/// <summary>A chest that a player owns, or that can be had.</summary>
public sealed class Chest
{
    private const long NotStarted = long.MinValue;

    public string chestId = "";
    /// <summary>Milliseconds since 1970.</summary>
    public long opensAt = NotStarted;
    public bool isFresh;
    public string chestType = "", chestName = "", description = "";
    /// <summary>Milliseconds.</summary>
    public int timeToUnlock;
    public int cashToUnlock, cashToUnlockPerHour;
    /// <summary>Least and most.</summary>
    public int[] coinRange = new int[2], cashRange = new int[2], fragmentRange = new int[2];
    public FragmentGuarantee? fragmentGuarantee;
    /// <summary>Only of those that the store sells.</summary>
    [NonSerialized] public ChestPurchaseProperties? purchaseProperties;

    public Chest() { }
    public Chest(JSONNode node) => Deserialize(node);

    public void Deserialize(JSONNode node)
    {
        var ranges = (coinRange, cashRange, fragmentRange);
        Records.Fill(this, node);
        (coinRange, cashRange, fragmentRange) = (Range(node["coinRange"], ranges.coinRange), Range(node["cashRange"], ranges.cashRange), Range(node["fragmentRange"], ranges.fragmentRange));
        if (node.Has("opensAfterMilliseconds")) opensAt = Utils.MillisecondsNow() + node["opensAfterMilliseconds"].Long;
        if (node["fragmentGuarantee"].Exists) fragmentGuarantee = FragmentGuarantee.From(node["fragmentGuarantee"]);
    }

    private static int[] Range(JSONNode node, int[] before) => node.IsArray ? [node.Count > 0 ? node[0].Int : before[0], node.Count > 1 ? node[1].Int : before[1]] : before;

    public ChestStatus GetChestStatus() => opensAt == NotStarted ? ChestStatus.LOCKED : opensAt < Utils.MillisecondsNow() ? ChestStatus.OPEN : ChestStatus.UNLOCKING;
    /// <summary>-1 as long as nobody unlocks it.</summary>
    public long GetTimeLeftToUnlockInMs() => opensAt == NotStarted ? -1 : Math.Max(0, opensAt - Utils.MillisecondsNow());
    public bool ContainsInfo() => chestName.Length > 0 && description.Length > 0;
}

/// <summary>How many fragments of each rarity are in a chest at least.</summary>
public sealed class FragmentGuarantee
{
    public int common, rare, epic;

    public static FragmentGuarantee From(JSONNode node)
    {
        int Of(string rarity) => (node.Has(rarity.ToUpperInvariant()) ? node[rarity.ToUpperInvariant()] : node[rarity]).Int;
        return new() { common = Of("common"), rare = Of("rare"), epic = Of("epic") };
    }
}

/// <summary>A chest with what was in it.</summary>
public sealed record ChestReward(Chest Chest, Rewards Rewards);

/// <summary>Which features' chests may hold packs of album cards.</summary>
public sealed class ChestRewardIntegrationResponse
{
    public Dictionary<string, ChestFeatureIntegration?> Features { get; init; } = [];
    public bool GetEligibility(string featureId) => Features.GetValueOrDefault(featureId)?.AlbumPackCard?.Eligible ?? false;
}

public sealed class ChestFeatureIntegration
{
    public RewardEligibility? AlbumPackCard { get; set; }
}

public sealed class RewardEligibility
{
    public bool Eligible { get; set; }
}

/// <summary>The limits of the lucky chest.</summary>
public sealed class LuckyUserMeta
{
    /// <summary>-1 for no limit.</summary>
    public int maxOpenPerDay;
    public int dayOpenProgress;
    public bool showFbLoginPopup;
}
