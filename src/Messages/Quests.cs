using Engine;

namespace Duzu;

/// <summary>What a task counts: in online games, and from chests on outside them.</summary>
public enum QuestDeed { Play, Win, Home, Capture, Six, Out, Chest, Gift, Share, Spin }

/// <summary>The quest of a week, and how far the player has come in it. Times are milliseconds from now: clients' clocks may be wrong.</summary>
public sealed class DuzuEvent
{
    public string id = "";
    /// <summary>Texts.</summary>
    public string name = "", story = "";
    /// <summary>A picture.</summary>
    public string theme = "";
    public long startsIn, endsIn;
    public int levelToUnlock;
    /// <summary>Nothing counts before the player has set out.</summary>
    public bool hasUnlocked;
    /// <summary>The pass brings a second reward at each milestone.</summary>
    public bool hasPass;
    /// <summary>In dollars.</summary>
    public double passPrice;
    public EventMilestone[] milestones = [];
    /// <summary>Rewards of earlier weeks that nobody has collected.</summary>
    public JSONNode[] left = [];

    /// <summary>The one whose tasks count now; null before the first.</summary>
    public EventMilestone? CurrentMilestone => milestones.LastOrDefault(milestone => milestone.isAvailable);
    public bool HasUncollectedRewards => milestones.Any(milestone => milestone.HasUncollectedRewards);
}

/// <summary>Some tasks, and what there is for all of them together.</summary>
public sealed class EventMilestone
{
    public bool isAvailable, hasCollected, hasCollectedPass;
    /// <summary>The player has the pass, and has come that far.</summary>
    public bool isPassReady;
    /// <summary>It also needs all tasks of the one before.</summary>
    public long opensIn;
    /// <summary>Cash for which it opens now; 0 when it can't.</summary>
    public int unlockCash;
    public EventTask[] tasks = [];
    public JSONNode reward = JSONNode.None, passReward = JSONNode.None;

    public bool HasCompletedAllTasks => isAvailable && tasks.All(task => task.HasCompleted);
    public bool HasUncollectedRewards => UncollectedRewards.Any();

    /// <summary>All that the player can collect here by now.</summary>
    public IEnumerable<JSONNode> UncollectedRewards =>
        [.. tasks.Where(task => task is { HasCompleted: true, hasCollected: false }).Select(task => task.reward), .. HasCompletedAllTasks && !hasCollected ? new[] { reward } : [], .. isPassReady ? new[] { passReward } : []];
}

public class EventTask
{
    public QuestDeed deed;
    public int progress, quantity;
    /// <summary>The only games that count; NONE for all.</summary>
    public RuleType mode;
    public GameType playerNum;
    public long minBet;
    public JSONNode reward = JSONNode.None;
    public bool hasCollected;
    /// <summary>Cash that completes it, the less the further it is; 0 when that can't be.</summary>
    public int skipCash;

    public bool HasCompleted => progress >= quantity;
}

public sealed class QuestAnswer : CollectedInGame
{
    public DuzuEvent quest = new();
}

/// <summary>The player sets out.</summary>
public sealed class BeginQuest
{
    /// <summary>The quest that they see.</summary>
    public string event_id = "";
}

/// <summary>Collects the reward of a task or, without one, all that a milestone has by now.</summary>
public sealed class CollectQuestReward : CollectInGame
{
    public string event_id = "";
    /// <summary>Counted from 1, as they are told; 0 for all tasks.</summary>
    public int mile_id, task_id;
}

/// <summary>Completes a task or, without one, opens a milestone before its time.</summary>
public sealed class SkipInQuest
{
    public string event_id = "";
    public int mile_id, task_id;
    /// <summary>What the player has agreed to pay.</summary>
    public int cash;
}

/// <summary>A task has come further during a game.</summary>
public sealed class QuestTaskNews
{
    public const string Key = "quest";

    public string event_id = "";
    public int mile_id, task_id, progress;
}

/// <summary>What payments go by.</summary>
public static class QuestPacks
{
    public const string Pass = "quest_pass";
}
