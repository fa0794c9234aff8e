namespace Duzu;

/// <summary>The dice machine at a table: three faces are asked for, and whoever rolls all of them wins.</summary>
public sealed class InGameDiceJackPotClientData
{
    public const string FeatureKey = "igdj";

    [Key("rc")] public int rollCount;
    /// <summary>The faces that are asked for: "3_5_1".</summary>
    [Key("edr")] public string expectedRoll = "";
    /// <summary>The machine's settings; null when nobody plays it here.</summary>
    [Key("cfg")] public DiceRollConfig? clientConfig;
    /// <summary>Seconds between two hints that introduce the machine.</summary>
    [Key("ttrt")] public int toolTipResurfaceTime;
    [Key("eg")] public List<RuleGameTypeEligibility> eligibleGames = [];
}

public sealed class RuleGameTypeEligibility
{
    public RuleType ruleType;
    public List<GameType> allowedGameTypes = [];
}

public sealed class DiceRollConfig
{
    /// <summary>The price of a roll in cash; 0 for a free one.</summary>
    public int cost;
    public CashPrize rewards = new();
}

public sealed class CashPrize
{
    public int cash;
}

/// <summary>Asks for a roll, with what the client knows of the machine. The server decides by what it knows itself.</summary>
public sealed class PlayDiceJackpot
{
    [Key("rc")] public int rollCount;
    [Key("edr")] public string expectedRoll = "";
}

public sealed class PlayDiceJackpotPayload
{
    [Key("cr")] public DiceJackpotClientResponse? clientResponse;
}

public sealed class DiceJackpotClientResponse
{
    [Key("rc")] public int rollCount;
    [Key("pdr")] public string playedDiceRoll = "";
    [Key("nrv")] public string nextRollValues = "";
    [Key("uw")] public bool userWon;
    /// <summary>The price and the prize of the next roll; null when there is none.</summary>
    [Key("cfg")] public DiceRollConfig? config;
    [Key("rw")] public CashPrize? rewards;
}
