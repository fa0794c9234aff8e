/*
 * Turns a running quest and the rules into the configuration that clients read, stamped with a
 * version made from its content. Write is the way in: it returns a document it has kept, or has
 * ConfigOf build one from the quest's plan. The numbers from RunningQuest.IdOf tie milestones,
 * tasks, rewards and texts together, so each place must put in the same milestone and task.
 * QuestRewardForm shapes rewards, both here and in what WeeklyQuests tells of a player.
 */
using Duzu.Backend.Tasks;

namespace Duzu.Backend.Quests;

/// <summary>A quest as one player has it, or as all do.</summary>
/// <param name="Number">The number of the quest's week; 0 for a newcomer's first quest.</param>
/// <param name="Announced">When players learn of the quest.</param>
/// <param name="HoursBetween">The hours between two milestones.</param>
public sealed record RunningQuest(int Number, QuestPlan Plan, DateTimeOffset Announced, DateTimeOffset From, DateTimeOffset Until, double HoursBetween)
{
    /// <summary>
    /// A player's state marks the same quest with QuestState.Starter, which is -1, not 0;
    /// WeeklyQuests.Of translates between the two.
    /// </summary>
    public bool IsStarter => Number == 0;
    public string Id => IsStarter ? "starter" : $"{Number}";

    /// <summary>
    /// The id of a task. Task 0 stands for the milestone's reward, and <see cref="Pass"/> for what the pass adds to it. No other quest has the same ids.
    /// </summary>
    public int IdOf(int milestone, int task) => 100 * Number + 10 * milestone + task;
    /// <summary>
    /// QuestPlan allows at most 8 tasks in a milestone, so 9 is free for the pass, and at most 9
    /// milestones, so ids stay within the quest's own hundred. In quest 51, task 2 of milestone 3
    /// is 5100 + 30 + 2 = 5132, and the pass adds reward 5139 there.
    /// </summary>
    public const int Pass = 9;
}

/// <summary>Writes down quests for clients: what they ask, bring and look like. That needs no new version of the game.</summary>
[Service]
public sealed class QuestDocuments(TaskTexts tasks, ServerTexts texts)
{
    /// <summary>The type under which clients fetch the quests' bundles.</summary>
    public const string Bundles = "events";

    private const string Sooner = "clip";
    private const int Kept = 200, Rupees = 80;

    /// <summary>
    /// Records are compared by value, but the arrays in them only by reference. A plan that is
    /// built anew for each call would therefore not be found again; WeeklyQuests keeps its raised
    /// plans in richer_, so theirs are.
    /// </summary>
    private readonly Dictionary<(RunningQuest, QuestRules), QuestConfig> written_ = [];

    public QuestConfig Write(RunningQuest quest, QuestRules rules)
    {
        // Building happens inside the lock, too, so two callers with the same quest don't both
        // write it.
        lock (written_)
        {
            if (written_.TryGetValue((quest, rules), out var known)) return known;
            // A newcomer's quest starts at a moment of its own, so such quests add many keys. At
            // 200 entries all are dropped, and those still needed are written again when asked
            // for.
            if (written_.Count == Kept) written_.Clear();
            var config = Records.ToNode(ConfigOf(quest, rules)).Fix();
            return written_[(quest, rules)] = new() { tolviVersion = DocumentVersion.Of(config), config = config };
        }
    }

    private EventsConfiguration ConfigOf(RunningQuest quest, QuestRules rules)
    {
        var (plan, config) = (quest.Plan, new EventsConfiguration());
        // Milestones count from 1 for clients and in ids, but from 0 in a player's steps.
        var milestones = plan.Milestones.Index().Select(step => (Id: step.Index + 1, Step: step.Item)).ToArray();
        // StartTime is counted from the quest's start: with 24 hours between milestones, the third
        // has 24 * 2 hours, or 172800000 ms. The first has neither price nor pack, and
        // WeeklyQuests.OpenMilestone refuses while no milestone is open.
        config.events[quest.Id] = new()
        {
            Name = plan.Name, Description = plan.Story, UseStaticAsset = plan.Theme.Length == 0, ShowInResultPopup = true,
            PromotionStartDate = quest.Announced.ToUnixTimeMilliseconds(), StartDate = quest.From.ToUnixTimeMilliseconds(),
            EndDate = quest.Until.ToUnixTimeMilliseconds(), RedeemDate = quest.Until.ToUnixTimeMilliseconds(),
            Assets = new()
            {
                ZipName = plan.Theme, Version = 2, Crc = plan.Theme.Length > 0 ? ShippedBundles.ChecksumOf(Bundles, plan.Theme) : 0,
            },
            Milestones = milestones.ToDictionary(step => step.Id, step => new DuzuMilestoneConfig
            {
                StartTime = (long)TimeSpan.FromHours(quest.HoursBetween * (step.Id - 1)).TotalMilliseconds,
                UnlockValue = step.Id == 1 ? 0 : rules.Skips.Milestone, earlyUnlockPackId = step.Id == 1 ? "" : Sooner,
                RewardId = quest.IdOf(step.Id, 0),
                PremiumRewardId = plan.HasPass ? new() { [QuestPart.PassTier] = new() { rewards = quest.IdOf(step.Id, RunningQuest.Pass) } } : [],
                TaskIds = [.. step.Step.Tasks.Select((_, i) => $"{quest.IdOf(step.Id, i + 1)}")],
            }),
        };
        foreach (var (id, step) in milestones)
        {
            config.rewards[$"{quest.IdOf(id, 0)}"] = QuestRewardForm.Write(step.Reward);
            // This is written even for a quest without a pass; PremiumRewardId is empty then, so
            // no milestone refers to it.
            config.rewards[$"{quest.IdOf(id, RunningQuest.Pass)}"] = QuestRewardForm.Write(step.PassReward);
            foreach (var (i, task) in step.Tasks.Index())
            {
                // One key names the task, its reward and, by way of Text, its description.
                var key = $"{quest.IdOf(id, i + 1)}";
                config.rewards[key] = QuestRewardForm.Write(task.Reward);
                config.tasks[key] = TaskOf(task, key);
            }
        }
        config.earlyUnlockPacks[Sooner] = new() { [(int)PurchaseType.ADS] = SoonerOf(rules.Clip) };
        // This adds to the pack made just above, so it must come after it. Without rules for cash,
        // only the clip is offered.
        if (rules.Paid is { } paid) config.earlyUnlockPacks[Sooner][(int)PurchaseType.CASH] = SoonerOf(paid);
        if (plan.HasPass) config.premium.priceInfo[QuestPart.PassTier] = Price(quest, rules);
        // A name or story without a text in some language is shown as its token. Task texts are
        // made from deed, count and table, so a new task needs no entry of its own here.
        config.localization = ServerTexts.InAllLanguages([
            .. new[] { plan.Name, plan.Story }.Select(token => (token, (Func<Languages, string>)(language => texts.Find(token, language) ?? token))),
            .. from step in milestones
               from task in step.Step.Tasks.Index()
               select (Text($"{quest.IdOf(step.Id, task.Index + 1)}"), (Func<Languages, string>)(language => tasks.TextIn(language, task.Item.Deed,
                   task.Item.Count, task.Item.Where)))]);
        return config;
    }

    /// <summary>
    /// The first amount is rounded to a whole number: a price of 4.99 gives 399.2, so 399, next to
    /// 4.99.
    /// </summary>
    private static QuestPassPrice Price(RunningQuest quest, QuestRules rules) => new()
    {
        pkgId = QuestPacks.PassOf(quest.Id), amount = [Math.Round(Rupees * rules.PassPrice), rules.PassPrice],
    };

    /// <summary>
    /// Minutes become seconds here, 30 giving 1800, whereas a player's state counts in
    /// milliseconds.
    /// </summary>
    private static EarlyUnlockPack SoonerOf(SoonerRules rules) => new()
    {
        ReduceDuration = 60 * rules.Minutes, CoolDownDuration = 60 * rules.PauseMinutes, Cost = rules.Cash,
    };

    /// <summary>
    /// Both the task's description and the localization take their key from here; if they differed,
    /// the description would find no text.
    /// </summary>
    private static string Text(string task) => $"QUEST_TASK_{task}";

    /// <summary>
    /// A task without a rule is told as ANY. Deeds that the switch doesn't list get PLAY, or
    /// PLAY_2V2 at tables of that type.
    /// </summary>
    private static DuzuTaskConfig TaskOf(QuestTask task, string key) => new()
    {
        Name = $"{task.Deed}", Type = $"{task.Deed}".ToLowerInvariant(), TaskIconKey = $"{task.Deed}".ToLowerInvariant(), Description = Text(key),
        Quantity = task.Count, RewardId = key,
        PlayerNum = task.Type, Mode = task.Rule == RuleType.NONE ? RuleType.ANY : task.Rule, MinBetAmount = task.Bet, ShowInGameHud = task.IsInGames,
        CTAToken = task.IsInGames ? "FOOTER_PLAY" : "GO",
        CTAType = task.Deed switch
        {
            QuestDeed.Chest => "CHEST",
            QuestDeed.Gift => "STORE",
            QuestDeed.Clip => "ADS",
            QuestDeed.Jackpot => "PLAY_JACKPOT",
            QuestDeed.Spin => "SPIN",
            QuestDeed.Friend => "FRIENDS",
            _ => task.Type == GameType.TYPE_2v2 ? "PLAY_2V2" : "PLAY",
        },
    };
}

/// <summary>
/// Writes rewards as quests do: {"coins": 5, "gems": 2, "dice": "7", "chest": "GOLD"}. Rewards for which quests have no form of their own are written
/// as everywhere else.
/// </summary>
public static class QuestRewardForm
{
    public static JSONNode Write(Rewards.Reward reward)
    {
        var told = JSONNode.Object();
        // A chest gets the short form only when it is the one kind and its count is 1; two GOLD
        // chests stay under "chests". Assets without "rent" are spread by kind, their ids joined
        // by ';', which WeeklyQuests.Merge relies on when it joins texts.
        foreach (var (key, value) in reward.ToNode().Entries)
            if (key == "cash") told["gems"] = value;
            else if (key == "chests" && value["reward"].Entries.ToArray() is [{ Value: var chest } only] && chest["count"].Int == 1) told["chest"] = only.Key;
            else if (key == "assets" && !value.Has("rent"))
                foreach (var (kind, items) in value["reward"].Entries) told[kind] = string.Join(';', items["id"].Texts());
            else told[key] = value;
        return told;
    }
}
