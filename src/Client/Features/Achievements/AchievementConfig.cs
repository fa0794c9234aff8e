namespace Duzu;

/// <summary>What one star pays.</summary>
public sealed record AchievementRewardConfig(string RewardId, long Coins, long Cash, int Xp);

/// <summary>The tasks that bring stars, and their rewards.</summary>
public sealed class AchievementConfig
{
    public Dictionary<string, AchievementTaskConfig> TaskConfiguration { get; } = [];
    /// <summary>The ids of tasks by achievement, in the order in which they are shown.</summary>
    public Dictionary<string, string[]> TaskList { get; } = [];
    public Dictionary<string, AchievementRewardConfig> RewardConfiguration { get; } = [];

    public AchievementConfig(JSONNode achievements, JSONNode tasks, JSONNode rewards)
    {
        RewardConfiguration = rewards.Entries.ToDictionary(r => r.Key,
            r => new AchievementRewardConfig(r.Key, r.Value["coins"].Long, r.Value["cash"].Long, r.Value["xp"].Int));
        var variant = $"{ExperimentController.Variant(ExperimentNames.ACHIEVEMENT)}";
        TaskConfiguration = tasks.Entries.ToDictionary(t => t.Key, t => new AchievementTaskConfig(t.Key, t.Value, RewardConfiguration, variant));
        TaskList = Lists(achievements, list => list.Texts());
    }

    /// <summary>Copies a configuration, with the counts and rewards of another variant of the experiment.</summary>
    public AchievementConfig(AchievementConfig reference, string variant)
    {
        (TaskList, RewardConfiguration) = (reference.TaskList, reference.RewardConfiguration);
        TaskConfiguration = reference.TaskConfiguration.ToDictionary(task => task.Key, task => task.Value.With(variant));
    }

    /// <summary>The id of the task with a fixed name such as "DICE_HUNTER"; null when there is none.</summary>
    public string? GetTaskIndex(string taskName) => TaskConfiguration.Values.FirstOrDefault(task => task.Title == taskName)?.TaskId;

    internal static Dictionary<string, T[]> Lists<T>(JSONNode node, Func<JSONNode, T[]> read) =>
        node.Entries.Where(e => e.Value.IsArray).ToDictionary(e => e.Key, e => read(e.Value));
}

public sealed class AchievementTaskConfig(string taskId, JSONNode node, IReadOnlyDictionary<string, AchievementRewardConfig> rewards, string variant)
{
    public string TaskId => taskId;
    public string Title { get; } = node["title"].Text;
    public string Label { get; } = node["label"].Text;
    public string Description { get; } = node["description"].Text;
    /// <summary>The games that count for the task.</summary>
    private readonly (RuleType Mode, GameType Players, long Bet) games_ = ((RuleType)node["rule"].Int, (GameType)node["type"].Int, node["bet"].Long);

    /// <summary>For each star, the token of a name in its description, such as a league's.</summary>
    private readonly string[] rankings_ = node["ranking"].Texts();

    /// <summary>The token of the name in a star's description: the one that the server sends, or else that of a league above Gold.</summary>
    private string RankingOf(int star, int target) =>
        rankings_.Length > 0 ? rankings_[Math.Clamp(star, 0, rankings_.Length - 1)] : target switch
        {
            1 => "LEAGUE_NAME_MASTER",
            2 => "LEAGUE_NAME_EPIC",
            3 => "LEAGUE_NAME_LEGEND",
            _ => "",
        };

    /// <summary>The task in words: "Win 30 games · Rush".</summary>
    public string Describe(int star, int target)
    {
        var what = LanguageManager.Instance.GetText(Description,
            ("quantity", Utils.GetLocaleNumber(target)),
            ("ranking", RankingOf(star, target) is { Length: > 0 } ranking ? LanguageManager.Instance.GetText(ranking) : ""));
        return PlayedTask.ConditionsOf(games_.Mode, games_.Players, games_.Bet) is { Length: > 0 } games ? $"{what} · {games}" : what;
    }

    /// <summary>The variant of the experiment, which decides how much the stars need and what they pay.</summary>
    public string Variant { get; private set; } = variant;

    internal AchievementTaskConfig With(string variant)
    {
        var copy = (AchievementTaskConfig)MemberwiseClone();
        copy.Variant = variant;
        return copy;
    }

    public Dictionary<string, int[]> QuantityDict { get; } = AchievementConfig.Lists(node["quantity"], list => list.Ints());
    public Dictionary<string, string[]> RewardDict { get; } = AchievementConfig.Lists(node["reward"], list => list.Texts());

    /// <summary>The progress that each star needs.</summary>
    public int[] Quantity => QuantityDict.GetValueOrDefault(Variant) ?? [];
    public string[] Rewards => RewardDict.GetValueOrDefault(Variant) ?? [];
    public AchievementRewardConfig? Reward(int star) =>
        Rewards.Length == 0 ? null : rewards.GetValueOrDefault(Rewards[Math.Clamp(star, 0, Rewards.Length - 1)]);
}
