namespace Duzu;

public enum QuestEventState
{
    UNDEFINED = 0,
    /// <summary>The player's level is too low.</summary>
    NOT_ELIGIBLE = 1,
    PROMOTION_STAGE = 2,
    /// <summary>The quest runs, and the player hasn't begun it yet.</summary>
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
    public string NameToken => TWLanguageManager.Instance.KnownOr(Config.Name, "EVENTHUB_WEEKLY");
    public string DescriptionToken => TWLanguageManager.Instance.KnownOr(Config.Description, "");
    public TokkaraPassPriceInfo? PassIAPPack { get; private init; }
    public int LevelToUnlock { get; private init; }
    public bool HasUnlocked { get; private init; }
    /// <summary>The milestones in their order; the number of the first is 1.</summary>
    public IReadOnlyList<EventMilestone> Milestones { get; private init; } = [];
    /// <summary>Milliseconds from the server's clock to this one.</summary>
    private long serverTimeDiff_;
    /// <summary>How many milliseconds later a quest that hasn't begun yet begins on this device, so that the server is ready for it by then.</summary>
    private long buffertime_;

    /// <summary>The quest of an id; null when the configuration doesn't know it.</summary>
    public static DuzuEvent? From(string id, QuestPart told, EventsConfiguration config, long clock)
    {
        if (!config.events.TryGetValue(id, out var event_)) return null;
        var buffer = event_.StartDate + clock < Utils.MillisecondsNow() ? 0 : told.buffertime ?? 0;
        var premium = told.premiumRewards?.GetValueOrDefault(QuestPart.PassTier)?.GetValueOrDefault(id);
        return new()
        {
            Id = id, Config = event_, serverTimeDiff_ = clock, buffertime_ = buffer, LevelToUnlock = told.questUnlockLevel ?? 0,
            HasUnlocked = told.unlockedForEventId == id,
            PassIAPPack = premium != null && config.premium.priceInfo.TryGetValue(QuestPart.PassTier, out var price) && price.amount.Length > 1
                ? new() { pkgId = price.pkgId, discountPkgId = price.discountPkgId, offerPercent = price.offerPercent, amount = price.amount } : null,
            Milestones =
            [
                .. from milestone in event_.Milestones.Where(milestone => milestone.Key > 0).OrderBy(milestone => milestone.Key)
                   select new EventMilestone(milestone.Key, milestone.Value, config,
                       event_.StartDate + clock + buffer + (milestone.Value.StartTime != 0 ? told.buffertime ?? 0 : 0),
                       told.eventData?.GetValueOrDefault(id)?.GetValueOrDefault(milestone.Key),
                       told.newQuestRewards?.GetValueOrDefault(id)?.GetValueOrDefault(milestone.Key),
                       premium?.GetValueOrDefault(milestone.Key), told.questSkipObj?.GetValueOrDefault(id)?.GetValueOrDefault(milestone.Key)),
            ],
        };
    }

    private long Left(long date) => date + serverTimeDiff_ - Utils.MillisecondsNow();
    public long GetPromotionTimeLeft() => Left(Config.PromotionStartDate + buffertime_);
    public long GetStartTimeLeft() => Left(Config.StartDate + buffertime_);
    public long GetEndTimeLeft() => Left(Math.Min(Config.EndDate, Config.RedeemDate));

    private bool isLevelLocked() => UserController.GetCurrentUser()!.Level < LevelToUnlock;
    private bool IsInPromotion() => GetPromotionTimeLeft() <= 0 && GetStartTimeLeft() > 0;
    private bool HasEventEnded() => GetEndTimeLeft() <= 0;

    public QuestEventState GetEventState() =>
        UserController.GetCurrentUser() == null ? QuestEventState.UNDEFINED
        : isLevelLocked() ? QuestEventState.NOT_ELIGIBLE
        : Id.Length == 0 || GetPromotionTimeLeft() > 0 ? QuestEventState.UNDEFINED
        : IsInPromotion() ? QuestEventState.PROMOTION_STAGE
        : HasEventEnded() ? QuestEventState.EVENT_END
        : HasUnlocked ? QuestEventState.EVENT_STARTED : QuestEventState.SHOW_FIRST_UNLOCK;

    public EventMilestone? GetMilestoneData(int id) => Milestones.FirstOrDefault(milestone => milestone.Id == id);
    /// <summary>The milestone whose tasks count now; null before the first.</summary>
    public EventMilestone? GetCurrentMilestone() => Milestones.LastOrDefault(milestone => milestone.IsAvailable);
    public EventMilestone? Next => GetCurrentMilestone() is { } current ? GetMilestoneData(current.Id + 1) : null;

    /// <summary>Milliseconds until the next milestone opens; -1 when none is left.</summary>
    public long GetTimeToUnlockNextMilestone() => Next?.GetTimeLeftForStart() ?? -1;

    /// <summary>The ids of the things of one type among the quest's rewards for everybody.</summary>
    public IReadOnlyCollection<string> getInventoryAssetUsedForQuest(string inventoryType) =>
        [.. Milestones.SelectMany(milestone => milestone.GetRewards(QuestPart.FreeTier)).Where(reward => $"{reward.type}" == inventoryType)
            .Select(reward => reward.GetId())];

    public int GetMaxMilestoneId() => Milestones.Count;
    /// <summary>The milestone with the greatest rewards; null while nothing is known.</summary>
    public EventMilestone? GetFinalMilestoneData() => Milestones.LastOrDefault();
    /// <summary>Whether skipping is offered in the louder of two looks.</summary>
    public bool CanShowRedSkipUI => Config.SkipType == "red_cross";

    public MilestoneState GetMilestoneState(EventMilestone milestone) =>
        !milestone.IsAvailable ? milestone.GetTimeLeftForStart() > 0 ? MilestoneState.LOCKED : MilestoneState.NOT_COMPLETED
        : milestone == GetCurrentMilestone() ? MilestoneState.CURRENT
        : milestone.HasCompletedAllTasks ? MilestoneState.COMPLETED : MilestoneState.NOT_COMPLETED;

    public string GetMilestoneStateText(EventMilestone milestone) => $"{GetMilestoneState(milestone)}".ToLowerInvariant();

    /// <summary>Which part of the current milestone's tasks is done, and its number.</summary>
    public EventMileStoneMetaForView? MileStoneProgress() => GetCurrentMilestone() is not { } current ? null
        : new(current.GetNumberOfCompletedTasks(), current.TasksData.Count) { Next = current.Id, rewardAvaliable = current.HasUncollectedRewards };

    /// <summary>The first milestone with something to collect; or else the next one, if it can be opened; or else the one whose tasks count now.</summary>
    public EventMilestone GetLowestUncollectedMilestone() =>
        Milestones.FirstOrDefault(milestone => milestone.HasUncollectedRewards) ?? (CanUnlock(Next) ? Next! : GetCurrentMilestone() ?? Milestones[^1]);

    /// <summary>Whether a milestone can open, in its time or earlier for cash: all before it must be done.</summary>
    public bool CanUnlock(EventMilestone? milestone) => milestone != null && milestone == Next && GetCurrentMilestone()!.HasCompletedAllTasks;

    /// <summary>Keeps the progress of tasks that were further in the quest as it was known until now.</summary>
    public void PreserveLiveProgress(DuzuEvent live)
    {
        if (live.Id != Id) return;
        foreach (var milestone in Milestones)
            foreach (var task in milestone.TasksData)
                if (live.GetMilestoneData(milestone.Id)?.GetTask(task.Id) is { } known) task.Progress = Math.Max(task.Progress, known.Progress);
    }

    public bool HasUncollectedRewards => Milestones.Any(milestone => milestone.HasUncollectedRewards);

    /// <summary>The number of the last milestone that is open.</summary>
    public int GetMaxAvailableMilestone() => GetOpened().LastOrDefault(1);
    /// <summary>The numbers of the milestones that are open. One whose time has come stays closed until all before it is done.</summary>
    private List<int> GetOpened() => [.. Milestones.Where(milestone => milestone.IsAvailable).Select(milestone => milestone.Id)];

    private (List<int> Milestones, List<string> Tasks) GetWaiting()
    {
        var waiting = Milestones.Where(milestone => milestone.HasUncollectedRewards).ToArray();
        return ([.. waiting.Where(milestone => milestone.CanShowRedDot || milestone.CanShowRedDotPremium).Select(milestone => milestone.Id)],
            [.. waiting.SelectMany(milestone => milestone.TasksData)
                .Where(task => task.CanShowRedDot).Select(task => task.Id)]);
    }

    /// <summary>Whether rewards wait of which the lobby hasn't told.</summary>
    public bool ShowTaskTray()
    {
        var (milestones, tasks) = GetWaiting();
        return milestones.Except(DuzuCache.GetQuestMilestoneList()).Any() || tasks.Except(DuzuCache.GetQuestTaskList()).Any();
    }

    public void SetTaskTrayShown()
    {
        var (milestones, tasks) = GetWaiting();
        DuzuCache.SaveQusetMilestoneList(milestones);
        DuzuCache.SaveQusetTaskList(tasks);
    }

    /// <summary>Whether other milestones are open than those that the lobby last told of, in this quest or an earlier one.</summary>
    public bool CanShowMileStoneAvailableTaskTray() => !GetOpened().SequenceEqual(DuzuCache.GetQuestMileStoneDayList());
    public void SetMileStoneTrayShown() => DuzuCache.SaveQuestMileStoneDayList(GetOpened());
}
