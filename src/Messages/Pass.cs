using Engine;

namespace Duzu;

/// <summary>Whose rewards are collected, or those that earlier seasons have left; as the numbers of requests.</summary>
public enum TokkaraPassRewardType { ALL = 0, FREE = 1, GOLD_PASS = 2, UNCOLLECTED = 3, DIAMOND_PASS = 4, LUCKY_DROP = 5 }

/// <summary>Collects what is ready up to a tier, of one track or of all.</summary>
public sealed class CollectPass
{
    /// <summary>The season that the player sees.</summary>
    public string season = "";
    public TokkaraPassRewardType type;
    public int tier;
}

/// <summary>Reaches the next tier at once.</summary>
public sealed class SkipTier
{
    public string season = "";
    public int tier;
    /// <summary>What the player has agreed to pay.</summary>
    public int cash;
}

public sealed class AskForPass
{
    /// <summary>Of the seasons that the client knows already.</summary>
    public string tokkarapass_version = "";
}

/// <summary>How far the player has come in the season.</summary>
public sealed class PassAnswer
{
    public JSONNode tokkaraPassData = JSONNode.None;
}
