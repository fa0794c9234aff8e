namespace Duzu;

public enum LuckyCharmConsumptionType { OncePerEvent, OncePerGame }

/// <summary>The charm at a table, for whoever comes, comes back, or begins a game.</summary>
public sealed class LuckyCharmState
{
    public const string FeatureKey = "iglc";

    /// <summary>The price of new charms in cash, 0 while the player has all of them; and the price that the player paid last.</summary>
    [Key("p")] public int price;
    [Key("lpp")] public int lastPurchasePrice;
    /// <summary>How many charms are left of five.</summary>
    [Key("lc")] public int luckCounter;
    public string type = $"{LuckyCharmConsumptionType.OncePerGame}";
    /// <summary>How often an empty charm pulses to draw the eye.</summary>
    [Key("mdb")] public int maxDeactivatedBreatheEffect = 20;
    /// <summary>Whether a charm works in this game.</summary>
    [Key("act")] public bool? isActivated;

    public LuckyCharmConsumptionType Kind =>
        Enum.TryParse<LuckyCharmConsumptionType>(type, true, out var kind) && Enum.IsDefined(kind) ? kind : LuckyCharmConsumptionType.OncePerGame;
}

/// <summary>Says in the middle of a game that a charm has worked, or that new ones are offered.</summary>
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
    /// <summary>The price that was paid.</summary>
    [Key("d")] public int cash;
    [Key("act")] public bool isActivated;
}
