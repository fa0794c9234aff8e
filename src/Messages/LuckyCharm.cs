namespace Duzu;

public enum LuckyCharmConsumptionType { OncePerEvent, OncePerGame }

/// <summary>The charm at a table, for whoever comes, comes back, or begins a game.</summary>
public sealed class LuckyCharmState
{
    public const string FeatureKey = "iglc";

    /// <summary>What new ones cost now, in cash; 0 when there is no need. And what they cost last.</summary>
    [Key("p")] public int price;
    [Key("lpp")] public int lastPurchasePrice;
    /// <summary>How many charms are left of five.</summary>
    [Key("lc")] public int luckCounter;
    public string type = $"{LuckyCharmConsumptionType.OncePerGame}";
    /// <summary>How often an empty one breathes.</summary>
    [Key("mdb")] public int maxDeactivatedBreatheEffect = 20;
    /// <summary>One works in this game.</summary>
    [Key("act")] public bool? isActivated;

    public LuckyCharmConsumptionType Kind =>
        Enum.TryParse<LuckyCharmConsumptionType>(type, true, out var kind) && Enum.IsDefined(kind) ? kind : LuckyCharmConsumptionType.OncePerGame;
}

/// <summary>One has worked, or new ones are offered, in the middle of a game.</summary>
public sealed class LuckyCharmNews
{
    public bool canShowGratification, canShowNudge;
    [Key("lc")] public int luckCounter;
    [Key("p")] public int price;
}

public sealed class LuckyCharmPurchaseRequest
{
    public string action = "purchase";
}

public sealed class LuckyCharmRefill
{
    [Key("lc")] public int? luckCounter;
    [Key("p")] public int price;
    /// <summary>What was paid.</summary>
    [Key("d")] public int cash;
    [Key("act")] public bool isActivated;
}
