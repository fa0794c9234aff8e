/*
 * Turns the JSON of won rewards into nested dictionaries: event, for premium rewards the pass
 * tier, then milestone, task and reward. The constructors do all the parsing. Afterwards only the
 * collected flags change, through MarkAllCollected and MarkCollected, while the rewards stay
 * listed.
 */
namespace Duzu;

/// <summary>What a player has won in an event, by milestone, and what of it was collected.</summary>
public sealed class EventRewardData(JSONNode node)
{
    /// <summary>
    /// Keys that aren't whole numbers are dropped before int.Parse, which would throw on them.
    /// </summary>
    public Dictionary<int, MilestoneRewardData> MilestoneData { get; } =
        node.Entries.Where(m => int.TryParse(m.Key, out _)).ToDictionary(m => int.Parse(m.Key), m => new MilestoneRewardData(m.Value));

    /// <summary>By event.</summary>
    public static Dictionary<string, EventRewardData> Map(JSONNode node) => Maps.Of(node, rewards => new EventRewardData(rewards));
    /// <summary>By event and tier of its pass.</summary>
    public static Dictionary<string, Dictionary<string, EventRewardData>> PremiumMap(JSONNode node) => Maps.Of(node, Map);
}

public sealed class MilestoneRewardData
{
    private const string Own = "rewardValue";

    public MilestoneRewardData(JSONNode node)
    {
        foreach (var (name, value) in node.Entries)
        {
            var reward = new TaskRewardData(value);
            // From {"rewardValue": {"coins": 500, "collected": true}, "3": {...}} the milestone
            // gets coins = "500" and is collected, and "3" becomes a task. Without that key
            // Rewards stays empty and HasCollected false.
            if (name == Own) (Rewards, HasCollected) = (reward.Rewards, reward.HasCollected);
            else TaskRewardData[name] = reward;
        }
    }

    /// <summary>Reward and amount.</summary>
    public Dictionary<string, string> Rewards { get; } = [];
    public Dictionary<string, TaskRewardData> TaskRewardData { get; } = [];
    public bool HasCollected { get; private set; }

    public void MarkAllCollected()
    {
        HasCollected = true;
        foreach (var task in TaskRewardData.Values) task.MarkCollected();
    }
}

public sealed class TaskRewardData
{
    private const string Collected = "collected";

    public TaskRewardData(JSONNode node)
    {
        // Only a JSON true counts, not 1 or "true". A "collected" of another kind is kept below as
        // a reward of that name.
        HasCollected = node[Collected] is { Kind: JSONKind.Bool, Bool: true };
        foreach (var (reward, value) in node.Entries)
            if (reward != Collected || value.Kind != JSONKind.Bool) Rewards[reward] = value.Kind is JSONKind.Text or JSONKind.Number ? value.Text : value.ToString();
    }

    public Dictionary<string, string> Rewards { get; } = [];
    public bool HasCollected { get; private set; }
    public void MarkCollected() => HasCollected = true;
}
