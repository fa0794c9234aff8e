using Engine;

namespace Duzu;

/// <summary>Where a player stands in a live event; servers know it by number.</summary>
public enum FeatureUserState
{
    USER_NONE = -2,
    USER_ACTIVE = 4,
    /// <summary>The streak is broken, and waits for the player to restore it or to let it go.</summary>
    USER_PAUSED = 6,
    USER_COMPLETED = 50,
}

public enum RewardStatus { COLLECTED = 0, AVAILABLE = 1, NOT_AVAILABLE = 2 }

public sealed class MileStoneDef
{
    /// <summary>Points; a streak never falls below one that it has reached.</summary>
    public int Target;
    public JSONNode reward = JSONNode.None;
    /// <summary>What a streak costs back that broke on the way here.</summary>
    public ItemPrice recovery = new();
}

/// <summary>Which games count, and how many points a win brings: by rule, by kind of table, by the bet from which on.</summary>
public sealed class StreakGameConfigs
{
    public Dictionary<int, Dictionary<int, Dictionary<long, int>>> StreakPointsConfig = [];

    public int GetStreakPointsForRuleGameAndBet(RuleType rule, GameType type, long bet) =>
        IsGameRuleEligible(rule, type) ? StreakPointsConfig[(int)rule][(int)type].Where(tier => tier.Key <= bet).OrderBy(tier => tier.Key).LastOrDefault().Value : 0;

    public bool IsGameRuleEligible(RuleType rule, GameType type) => StreakPointsConfig.GetValueOrDefault((int)rule)?.ContainsKey((int)type) == true;

    public IEnumerable<RuleType> GetEligibleRules() => StreakPointsConfig.Keys.Select(rule => (RuleType)rule);

    /// <summary>Where somebody plays who only wants to play for it.</summary>
    public RuleType GetDefaultRuleType() => GetEligibleRules().FirstOrDefault(RuleType.CLASSIC);
    public GameType GetDefaultGameType() => (GameType)(StreakPointsConfig.GetValueOrDefault((int)GetDefaultRuleType())?.Keys.FirstOrDefault((int)GameType.TYPE_1v1) ?? (int)GameType.TYPE_1v1);
}

/// <summary>The event of wins in a row, and how far the player has come in it.</summary>
public sealed class StreakEventInfo
{
    /// <summary>Another one each time; empty when none runs.</summary>
    public string id = "";
    public FeatureUserState state = FeatureUserState.USER_NONE;
    public int points;
    /// <summary>Shields: each saves the streak once.</summary>
    public int lives;
    /// <summary>Milestones whose reward the player has.</summary>
    public int claimed;
    /// <summary>Games after which players take part.</summary>
    public int games;
    /// <summary>Milliseconds until it ends or, when none runs, until the next one begins: clients' clocks may be wrong.</summary>
    public long changesIn;
    public MileStoneDef[] milestones = [];
    public StreakGameConfigs gameConfigs = new();
    /// <summary>Rewards of earlier events that nobody has collected.</summary>
    public JSONNode[] left = [];

    /// <summary>What the player keeps whatever happens: the last milestone reached.</summary>
    public int Kept => milestones.LastOrDefault(milestone => milestone.Target <= points)?.Target ?? 0;
    /// <summary>Null after the last one.</summary>
    public MileStoneDef? Next => Array.Find(milestones, milestone => milestone.Target > points);
    public bool HasReward => claimed < milestones.Length && milestones[claimed].Target <= points;

    public RewardStatus StatusOf(int milestone) => milestone < claimed ? RewardStatus.COLLECTED : milestone == claimed && HasReward ? RewardStatus.AVAILABLE : RewardStatus.NOT_AVAILABLE;
}

/// <summary>What players at a table are told of their streaks.</summary>
public sealed class StreaksAtTable
{
    public const string Key = "MSC";

    /// <summary>By player, only of those who have one.</summary>
    public Dictionary<string, int> points = [];
    /// <summary>After a game that has changed the own one.</summary>
    public StreakResult? result;
}

/// <summary>What a game has done to a streak.</summary>
public sealed class StreakResult
{
    /// <summary>Points won, and how many there are now.</summary>
    public int DP, EP;
    public int Lives;
    public FeatureUserState State;
}

/// <summary>The next milestone's reward.</summary>
public sealed class CollectStreakReward
{
    public string fid = "";
    public int milestone;
}

/// <summary>What becomes of a broken streak.</summary>
public sealed class StreakAction
{
    /// <summary>It falls back to the last milestone.</summary>
    public const string RESET = "RP";
    /// <summary>It goes on as it was, for the price that the player has seen.</summary>
    public const string RECOVER = "RE";

    public string fid = "", Uri = "";
    public int cost;
}

public sealed class StreakAnswer
{
    public StreakEventInfo streak = new();
}
