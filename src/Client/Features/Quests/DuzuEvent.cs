namespace Duzu;

public enum QuestEventState
{
    UNDEFINED = 0,
    /// <summary>The player's level is too low.</summary>
    NOT_ELIGIBLE = 1,
    PROMOTION_STAGE = 2,
    /// <summary>It runs, and the player hasn't set out yet.</summary>
    SHOW_FIRST_UNLOCK = 3,
    EVENT_STARTED = 4,
    EVENT_END = 5,
}

public enum MilestoneState { UNDEFINED = 0, LOCKED = 1, COMPLETED = 2, CURRENT = 3, NOT_COMPLETED = 4 }

/// <summary>A quest as the player has it: what servers have said of it, brought together. Dates are by the clock of this device.</summary>
public sealed class DuzuEvent
{
    public string Id { get; private init; } = "";
    public DuzuEventConfig Config { get; private init; } = new();
    public TokkaraPassPriceInfo? PassIAPPack { get; private init; }
    public int LevelToUnlock { get; private init; }
    public bool HasUnlocked { get; private init; }
    /// <summary>In their order; the number of the first is 1.</summary>
    public IReadOnlyList<EventMilestone> Milestones { get; private init; } = [];
    /// <summary>From the server's clock to this one.</summary>
    private long clock_;

    /// <summary>None when the configuration doesn't know it.</summary>
    public static DuzuEvent? From(string id, QuestPart told, EventsConfiguration config, long clock)
    {
        if (!config.events.TryGetValue(id, out var event_)) return null;
        var premium = told.premiumRewards?.GetValueOrDefault(QuestPart.PassTier)?.GetValueOrDefault(id);
        return new()
        {
            Id = id, Config = event_, clock_ = clock, LevelToUnlock = told.questUnlockLevel ?? 0, HasUnlocked = told.unlockedForEventId == id,
            PassIAPPack = premium != null && config.premium.priceInfo.TryGetValue(QuestPart.PassTier, out var price) && price.amount.Length > 0
                ? new() { pkgId = price.pkgId, discountPkgId = price.discountPkgId, offerPercent = price.offerPercent, amount = price.amount } : null,
            Milestones =
            [
                .. from milestone in event_.Milestones.Where(milestone => milestone.Key > 0).OrderBy(milestone => milestone.Key)
                   select new EventMilestone(milestone.Key, milestone.Value, config, told.eventData?.GetValueOrDefault(id)?.GetValueOrDefault(milestone.Key), told.newQuestRewards?.GetValueOrDefault(id)?.GetValueOrDefault(milestone.Key),
                       premium?.GetValueOrDefault(milestone.Key), told.questSkipObj?.GetValueOrDefault(id)?.GetValueOrDefault(milestone.Key)),
            ],
        };
    }

    private long Left(long date) => date + clock_ - Utils.MillisecondsNow();
    public long GetPromotionTimeLeft() => Left(Config.promotion_start_date);
    public long GetStartTimeLeft() => Left(Config.start_date);
    public long GetEndTimeLeft() => Left(Math.Min(Config.end_date, Config.redeem_date));

    public QuestEventState GetEventState() =>
        Id.Length == 0 || UserController.GetCurrentUser() is not { } user || GetPromotionTimeLeft() > 0 ? QuestEventState.UNDEFINED
        : user.Level < LevelToUnlock ? QuestEventState.NOT_ELIGIBLE
        : GetStartTimeLeft() > 0 ? QuestEventState.PROMOTION_STAGE
        : GetEndTimeLeft() <= 0 ? QuestEventState.EVENT_END
        : HasUnlocked ? QuestEventState.EVENT_STARTED : QuestEventState.SHOW_FIRST_UNLOCK;

    public EventMilestone? GetMilestoneData(int id) => Milestones.FirstOrDefault(milestone => milestone.Id == id);
    /// <summary>The one whose tasks count now; null before the first.</summary>
    public EventMilestone? GetCurrentMilestone() => Milestones.LastOrDefault(milestone => milestone.IsAvailable);
    public EventMilestone? Next => GetCurrentMilestone() is { } current ? GetMilestoneData(current.Id + 1) : null;

    /// <summary>Milliseconds until a milestone opens; some of them were saved.</summary>
    public long GetTimeLeftForStart(EventMilestone milestone, long saved) => Left(Config.start_date) + milestone.Config.start_time - (milestone.Id > 1 ? saved : 0);

    public MilestoneState GetMilestoneState(EventMilestone milestone) =>
        milestone.IsAvailable ? milestone.HasCompletedAllTasks ? MilestoneState.COMPLETED : milestone == GetCurrentMilestone() ? MilestoneState.CURRENT : MilestoneState.NOT_COMPLETED : MilestoneState.LOCKED;

    /// <summary>Where there is something to collect, or else the next one, when it can be had earlier, or else where there is something to do.</summary>
    /// <param name="ownedTier">The pass's rewards count, too.</param>
    public EventMilestone GetLowestUncollectedMilestone(string ownedTier) =>
        Milestones.FirstOrDefault(milestone => milestone.HasUncollectedRewards(ownedTier)) ?? (CanUnlock(Next) ? Next! : GetCurrentMilestone() ?? Milestones[^1]);

    /// <summary>All before it is done: it opens in its time, or earlier for cash.</summary>
    public bool CanUnlock(EventMilestone? milestone) => milestone != null && milestone == Next && GetCurrentMilestone()!.HasCompletedAllTasks;

    public bool HasUncollectedRewards(string ownedTier) => Milestones.Any(milestone => milestone.HasUncollectedRewards(ownedTier));
}

/// <summary>Some tasks, and what there is for all of them together: for everybody and, on top, for the owners of the pass.</summary>
public sealed class EventMilestone
{
    public int Id { get; }
    public DuzuMilestoneConfig Config { get; }
    /// <summary>Its tasks can be done.</summary>
    public bool IsAvailable { get; }
    public IReadOnlyList<EventTask> Tasks { get; }
    public QuestReward Reward { get; }
    public QuestReward PassReward { get; }
    /// <summary>Nothing when it isn't for sale.</summary>
    public int SkipsLeft { get; }

    internal EventMilestone(int id, DuzuMilestoneConfig config, EventsConfiguration all, Dictionary<string, JSONNode>? progress, Dictionary<string, JSONNode>? rewards, Dictionary<string, JSONNode>? premium, Dictionary<string, JSONNode>? skips)
    {
        (Id, Config, IsAvailable, SkipsLeft) = (id, config, progress != null, skips?.GetValueOrDefault("skipRemaining")?.Int ?? 0);
        QuestReward RewardOf(Dictionary<string, JSONNode>? told, string key, string configured) => new(told?.GetValueOrDefault(key) ?? JSONNode.None, all.rewards.GetValueOrDefault(configured) ?? JSONNode.None);
        Reward = RewardOf(rewards, QuestPart.MilestoneReward, $"{config.rewards}");
        PassReward = RewardOf(premium, QuestPart.MilestoneReward, $"{config.premium.GetValueOrDefault(QuestPart.PassTier)?.rewards}");
        // One that the configuration doesn't know has no text and no end.
        Tasks = [.. from task in config.tasks
                    where all.tasks.ContainsKey(task)
                    select new EventTask(task, all.tasks[task], progress?.GetValueOrDefault(task) ?? JSONNode.None, RewardOf(rewards, task, all.tasks[task].reward), skips?.GetValueOrDefault(task) is { } skip ? Records.Read<TaskSkipConfig>(skip) : null)];
    }

    public bool HasCompletedAllTasks => IsAvailable && Tasks.All(task => task.HasCompleted);
    public int CompletedTasks => Tasks.Count(task => task.HasCompleted);

    /// <summary>What all of its tasks bring, as far as the player can have it now: by track.</summary>
    public IEnumerable<(string Tier, QuestReward Reward)> ReadyRewards(string ownedTier)
    {
        if (!HasCompletedAllTasks) yield break;
        if (!Reward.HasCollected) yield return (QuestPart.FreeTier, Reward);
        if (ownedTier == QuestPart.PassTier && !PassReward.HasCollected && PassReward.Items.Count > 0) yield return (QuestPart.PassTier, PassReward);
    }

    public bool HasUncollectedRewards(string ownedTier) => Tasks.Any(task => task.CanShowRedDot) || ReadyRewards(ownedTier).Any();
    public bool HasCollectedAll(string ownedTier) => HasCompletedAllTasks && !HasUncollectedRewards(ownedTier);
}

public sealed class EventTask(string id, DuzuTaskConfig config, JSONNode progress, QuestReward reward, TaskSkipConfig? skip)
{
    public string Id => id;
    public DuzuTaskConfig Config => config;
    public QuestReward Reward => reward;
    public int Target { get; } = Math.Max(1, config.game_restriction > 0 ? config.game_restriction : config.quantity);
    public int Progress { get; set; } = progress.IsObject ? Records.Read<QuestTaskProgress>(progress).progress : progress.Int;
    public bool ShowInGameHud { get; } = (progress.IsObject ? Records.Read<QuestTaskProgress>(progress).showInGameHud : null) ?? config.showInGameHud;

    public bool HasCompleted => Progress >= Target;
    public bool CanShowRedDot => HasCompleted && !reward.HasCollected;

    /// <summary>What it costs to have it done; 0 when that can't be.</summary>
    public int SkipValue => HasCompleted || skip == null ? 0 : skip.PriceOf(Progress, Target);
    public string SkipCurrency => skip?.type == "coins" ? "coins" : "cash";

    /// <summary>Its text, with all that is asked.</summary>
    public string Text => LanguageManager.Instance.GetText(config.description, new Dictionary<string, string>
    {
        ["quantity"] = $"{config.quantity}", ["game_restriction"] = $"{config.game_restriction}", ["mode"] = config.mode > RuleType.NONE ? LanguageManager.Instance.GetText(config.mode == RuleType.DASH_DEATH ? "DASH" : $"{config.mode}") : "",
        ["player_num"] = config.player_num switch { GameType.TYPE_1v1 => "1V1", GameType.TYPE_4p => "4P", _ => LanguageManager.Instance.GetText("PLAY_PRIVATE") },
    }).Replace("{betAmount}", Utils.GetLocaleNumber(config.minBetAmount) + "+");
}

/// <summary>A reward as quests write it.</summary>
public sealed class QuestReward
{
    public bool HasCollected { get; }
    public IReadOnlyList<TokkaraPassReward> Items { get; }

    /// <param name="told">For this player; without rewards, the configured ones hold.</param>
    internal QuestReward(JSONNode told, JSONNode configured)
    {
        HasCollected = told["collected"].Bool;
        var own = TokkaraPassReward.FromMap(told);
        Items = own.Count > 0 ? own : TokkaraPassReward.FromMap(configured);
    }
}
