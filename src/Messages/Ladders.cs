using Engine;

namespace Duzu;

/// <summary>One step of a ladder, and what it brings.</summary>
public sealed class TierReward
{
    /// <summary>Rewards, as features promise them.</summary>
    public List<JSONNode> rewards = [];
    /// <summary>In dollars; 0 when it's free.</summary>
    public double price;
    /// <summary>What all of it costs at least, one by one, in dollars.</summary>
    public double worth;
    /// <summary>Clips to watch before it's free.</summary>
    public int clips;
    /// <summary>What payments go by, when it has a price.</summary>
    public string packId = "";
}

/// <summary>Rewards that are taken one after the other: some are free, some are sold.</summary>
public sealed class LadderSale
{
    /// <summary>What it's asked for by, and the token of its name.</summary>
    public string id = "", title = "";
    /// <summary>The bundle with its own look; empty for the usual one.</summary>
    public string theme = "";
    public int themeVersion;
    public List<TierReward> tiers = [];
    /// <summary>The one that comes next; as many as there are when all have been taken.</summary>
    public int progressPointer;
    /// <summary>Clips that were watched for it.</summary>
    public int tierAdProgress;
    /// <summary>Milliseconds until it ends.</summary>
    public long timeLeft;
}

public sealed class LadderSales
{
    public List<LadderSale> ladders = [];
}

/// <summary>Takes the next step, which is free, or has watched a clip for it.</summary>
public sealed class CollectTier
{
    public string ladder = "";
    public int tierId;
}
