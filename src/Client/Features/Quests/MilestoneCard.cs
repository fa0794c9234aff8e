namespace Duzu;

/// <summary>A milestone: its tasks, and what all of them bring or, before it opens, when that will be.</summary>
public class MilestoneCard : Component
{
    [Bound] private Label MilestoneName = null!, Note = null!, TimeToUnlockMilestone = null!, UnlockNote = null!;
    [Bound] private Picture UnlockLock = null!;
    [Bound] private SceneObject TaskLayer = null!, CollectLayer = null!, DisabledLayer = null!;
    [Bound] private MilestoneTask Task = null!;
    [Bound] private EarlyEventUnlockPanel EarlyUnlockLayer = null!;
    [Bound] private Button UnlockNowBtn = null!;
    [Bound] private Label UnlockCash = null!;
    [Bound(Optional = true)] private EventPassMileStoneCollectButton? MilestoneCollectBtn = null;

    private readonly List<MilestoneTask> milestoneTaskMap_ = [];
    private string popupSource_ = "";
    /// <summary>The server has been asked to open it.</summary>
    private bool RefreshUnlockTriggered;

    protected static QuestController Quest => QuestController.Instance;
    protected EventMilestone? Milestone { get; private set; }

    protected override void OnEnabled() => RefreshUnlockTriggered = false;

    /// <param name="source">From where the quest was opened.</param>
    public void SetPopupSource(string source) => popupSource_ = source;

    public void updateValues(EventMilestone milestone)
    {
        Milestone = milestone;
        var quest = Quest.GetEventData();
        MilestoneName.UpdateTokenAndRefresh("MILESTONE_TASKS_TOKEN", new Dictionary<string, string> { ["NUM"] = $"{milestone.Id}" });
        MilestoneName.Object.SetActive(quest.HasUnlocked);
        changeTaskState(milestone);
        CollectLayer.SetActive(quest.HasUnlocked && milestone.IsAvailable);
        DisabledLayer.SetActive(!milestone.IsAvailable);
        UnlockLock.Art = quest.HasUnlocked ? "Art/lock" : "Art/mascot-wave";
        var isEarly = IsEarlyUnlockPossible(milestone);
        EarlyUnlockLayer.Object.SetActive(isEarly && EarlyUnlockLayer.TrySetUp(milestone));
        UnlockNowBtn.Object.SetActive(isEarly && milestone.GetSkipValue() > 0);
        UnlockCash.Text = $"{milestone.GetSkipValue()}";
        updateCollectState();
        updateTimers();
    }

    /// <summary>Only its time is missing.</summary>
    private static bool IsEarlyUnlockPossible(EventMilestone milestone) => Quest.GetEventData().CanUnlock(milestone) && milestone.GetTimeLeftForStart() > 0;
    /// <summary>Its time has come, and the server hasn't been asked yet.</summary>
    private bool ShouldRefreshMilestoneUnlock(EventMilestone milestone) => !RefreshUnlockTriggered && Quest.GetEventData().CanUnlock(milestone) && milestone.GetTimeLeftForStart() <= 0;

    private void changeTaskState(EventMilestone milestone)
    {
        TaskLayer.SetActive(milestone.IsAvailable);
        while (milestoneTaskMap_.Count < milestone.TasksData.Count) milestoneTaskMap_.Add(Views.Copy(Task, TaskLayer));
        foreach (var (i, row) in milestoneTaskMap_.Index())
        {
            row.Object.SetActive(i < milestone.TasksData.Count);
            row.SetPopupSource(popupSource_);
            if (i < milestone.TasksData.Count) row.Initialize(milestone, milestone.TasksData[i]);
        }
    }

    /// <summary>Its tasks were bought as done: their bars fill first.</summary>
    public void AnimateMetaOfferTaskCompletion(Action onComplete)
    {
        var isAnimated = milestoneTaskMap_.Where(row => row.Object.IsActive).Aggregate(false, (any, row) => row.AnimateMetaOfferCompletion() || any);
        if (isAnimated) Schedule(onComplete, MilestoneTask.FillTime);
        else onComplete();
    }

    protected void updateCollectState()
    {
        if (Milestone is { } milestone) setMilestoneCollectBtn(milestone);
    }

    protected virtual void setMilestoneCollectBtn(EventMilestone milestone)
    {
        if (MilestoneCollectBtn == null) return;
        MilestoneCollectBtn.init(milestone.GetRewards(QuestPart.FreeTier), milestone.CanShowRedDot, isLocked: false);
        MilestoneCollectBtn.SetText(milestone.HasCollectedRewards ? "ME_COLLECTED_TOKEN" : milestone.CanShowRedDot && !milestone.HasCollectedTaskRewards ? "COLLECT_ALL_TOKEN" : "COLLECT_TEXT_TOKEN");
        MilestoneCollectBtn.SetInteractable(milestone.CanShowRedDot && CanInteractWithMilestoneRewards());
    }

    /// <summary>During a game only where the table counts what is collected.</summary>
    protected bool CanInteractWithMilestoneRewards() => MilestoneTask.CanCollectHere(popupSource_) && !InGameRewardCollectionController.Instance.IsBusy;

    private static Dictionary<string, string> TimeLeft(string key, long milliseconds) => new() { [key] = LobbyCard.TimeText(Math.Max(0, milliseconds) / 1000) };

    public void updateTimers()
    {
        if (Milestone is not { } milestone) return;
        var quest = Quest.GetEventData();
        var isNoted = milestone.IsAvailable && quest.GetTimeToUnlockNextMilestone() > 0;
        Note.Object.SetActive(isNoted);
        if (isNoted) Note.UpdateTokenAndRefresh("QUEST_NEXT_IN", TimeLeft("TIME", quest.GetTimeToUnlockNextMilestone()));
        if (milestone.IsAvailable) return;
        if (!quest.HasUnlocked)
        {
            TimeToUnlockMilestone.UpdateTokenAndRefresh(quest.Config.Name);
            UnlockNote.UpdateTokenAndRefresh(quest.Config.Description);
            return;
        }
        var left = milestone.GetTimeLeftForStart();
        if (left > 0) TimeToUnlockMilestone.UpdateTokenAndRefresh("UNLOCK_TIMER_TOKEN", TimeLeft("NUM", left));
        else TimeToUnlockMilestone.UpdateTokenAndRefresh("QUEST_OPENS_AFTER", new Dictionary<string, string> { ["NUM"] = $"{milestone.Id - 1}" });
        UnlockNote.UpdateTokenAndRefresh("QUEST_OPENS_INFO");
        if (EarlyUnlockLayer.Object.ActiveSelf) EarlyUnlockLayer.CheckForCoolDurAndUpdateTime();
        if (ShouldRefreshMilestoneUnlock(milestone)) Log.Watch(OnUnlockTimeHitZero(milestone));
    }

    private async Task OnUnlockTimeHitZero(EventMilestone milestone)
    {
        RefreshUnlockTriggered = true;
        Utils.ShowSpinner(DisabledLayer);
        await Quest.OnEarlyUnlockMilestone(Quest.GetEventId(), milestone.Id, PurchaseType.NONE);
        Utils.HideSpinner(DisabledLayer);
    }

    private void OnUnlockNowClicked()
    {
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_UNLOCK, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("button", 1, "early_unlock", Quest.GetEventId(), $"{Milestone!.Id}");
        ActionShowSkipPopup.Create(Milestone).RunAction();
    }

    protected void onCollectPressed()
    {
        if (Utils.CheckAndShowOfflinePopup() || !CanCollectMilestone()) return;
        TW.StatsController.CountV2("button", 1, "events_milestone_reward", Quest.GetEventId(), $"{Milestone!.Id}");
        SoundManager.Instance.PlayClickSound();
        ActionShowEventRewardPopup.Create(Milestone, QuestPart.FreeTier).RunAction();
    }

    protected bool CanCollectMilestone()
    {
        if (Milestone is { HasCompletedAllTasks: true }) return true;
        TW.StatsController.CountV2("debug", 1, "quest_debug", "collect_blocked", Quest.GetEventId(), $"{Milestone?.Id}");
        updateCollectState();
        return false;
    }
}

/// <summary>The milestone of a quest with a pass: each track has a button of its own.</summary>
public sealed class MilestoneCardEventPass : MilestoneCard
{
    [Bound] private EventPassMileStoneCollectButton MilestoneFreeCollectBtn = null!, MilestonePremiumCollectBtn = null!;
    [Bound] private SceneObject crown = null!;

    private void RefreshPassState()
    {
        crown.SetActive(Quest.HasOwnedEventPass);
        GetComponent<Looks>()!.Set("premium", Quest.HasOwnedEventPass);
    }

    protected override void setMilestoneCollectBtn(EventMilestone milestone)
    {
        RefreshPassState();
        var (isOwner, canInteract) = (Quest.HasOwnedEventPass, CanInteractWithMilestoneRewards());
        MilestoneFreeCollectBtn.init(milestone.GetRewards(QuestPart.FreeTier), milestone.CanShowRedDot, isLocked: false);
        MilestoneFreeCollectBtn.SetText(milestone.HasCollectedRewards ? "ME_COLLECTED_TOKEN" : milestone.HasCompletedAllTasks && !isOwner && !milestone.HasCollectedTaskRewards ? "COLLECT_ALL_TOKEN" : "COLLECT_TEXT_TOKEN");
        MilestoneFreeCollectBtn.SetInteractable(milestone.CanShowRedDot && canInteract);
        MilestonePremiumCollectBtn.init(milestone.GetRewards(QuestPart.PassTier), milestone.CanShowRedDotPremium, isLocked: !isOwner);
        MilestonePremiumCollectBtn.SetText(!isOwner ? "CHEST_UNLOCK_TEXT_TOKEN" : milestone.HasCollectedPremiumReward ? "ME_COLLECTED_TOKEN" : milestone is { HasCollectedTaskRewards: true, HasCollectedRewards: true } ? "COLLECT_TEXT_TOKEN" : "COLLECT_ALL_TOKEN");
        MilestonePremiumCollectBtn.SetInteractable(isOwner ? milestone.CanShowRedDotPremium && canInteract : canInteract && !InGameRewardCollectionController.CanCollectInGame);
    }

    /// <summary>Owners of the pass collect what it brings; others see what that would be.</summary>
    private void onPremiumCollectPressed()
    {
        if (Utils.CheckAndShowOfflinePopup()) return;
        SoundManager.Instance.PlayClickSound();
        var isOwner = Quest.HasOwnedEventPass;
        if (isOwner && !CanCollectMilestone()) return;
        TW.StatsController.CountV2("button", 1, "event_pass_milestone_collect", "locked", $"{Milestone!.Id}");
        if (isOwner) ActionShowEventRewardPopup.Create(Milestone, Quest.GetCurrentOwnedTier()).RunAction();
        else Quest.ShowPromoPopup($"event_pass_milestone_collect_{Milestone.Id}");
    }
}

/// <summary>Collects what all tasks of a milestone bring on one track, and shows what that is.</summary>
public sealed class EventPassMileStoneCollectButton : Component
{
    [Bound] private EventRewardIcon icon = null!;
    [Bound] private Label amt_ = null!, CollectBtnTxt = null!;
    [Bound] private SceneObject MilestoneRedDot = null!, PremiumLockImage = null!;

    public void init(IEnumerable<TokkaraPassReward> rewards, bool isReady, bool isLocked)
    {
        var all = QuestController.GetOrderedMultipleViewRewards(rewards);
        icon.Object.SetActive(all.Count > 0);
        if (all.Count > 0) icon.init(all[0]);
        amt_.Text = all.Count > 1 ? $"+{all.Count - 1}" : all is [var only] ? RewardRendererHelper.GetRenderValues(only).Text : "";
        amt_.Object.SetActive(amt_.Text.Length > 0);
        MilestoneRedDot.SetActive(isReady);
        PremiumLockImage.SetActive(isLocked);
        GetComponent<Looks>()!.Set("ready", isReady);
    }

    public void SetText(string token) => CollectBtnTxt.UpdateTokenAndRefresh(token);
    public void SetInteractable(bool isInteractable) => GetComponent<Button>()!.Interactable = isInteractable;
}
