namespace Duzu;

/// <summary>Shows a milestone's tasks, and what all of them bring or, before it opens, when that will be.</summary>
public class MilestoneCard : Component
{
    private const float UntilAskedAgain = 10;

    [Bound]
    private Label MilestoneName = null!, Note = null!, TimeToUnlockMilestone = null!, LevelLockedText = null!, UnlockName = null!,
        PromotionLayerText = null!, XpLevelLockedText = null!;
    [Bound]
    private SceneObject TaskLayer = null!, CollectLayer = null!, DisabledLayer = null!, UnlockLayer = null!, UnlockLock = null!,
        UnlockLockDisabled = null!, RefreshUnlockLayer = null!;
    [Bound] private MilestoneTask Task = null!;
    [Bound] private EarlyEventUnlockPanel EarlyUnlockLayer = null!;
    [Bound] private Button UnlockNowBtn = null!;
    [Bound] private Label UnlockCash = null!;
    [Bound] private SceneObject MilestoneRedDot = null!, CompletedLayer = null!;
    [Bound] private Frame PointyColored = null!, PointyBeside = null!;
    [Bound] private Picture JumpingDice = null!;
    // The cards of quests with a pass have others.
    [Bound(Optional = true)] private Button? MilestoneCollectBtn = null;
    [Bound(Optional = true)] private Label? CollectBtnTxt = null;
    [Bound(Optional = true)] private EventPassMileStoneCollectButton? SingleReward1 = null, SingleReward2 = null;

    private readonly List<MilestoneTask> milestoneTaskMap_ = [];
    private string popupSource_ = "";
    /// <summary>Whether the server has been asked to open the milestone.</summary>
    private bool RefreshUnlockTriggered;
    /// <summary>The milestone's state as the player has last seen it here.</summary>
    private MilestoneState selectedMilestoneState_;
    /// <summary>Whether the player has asked to open the milestone at once.</summary>
    private bool hasClickedUnlockNow_;

    protected static QuestController Quest => QuestController.Instance;
    protected EventMilestone? Milestone { get; private set; }

    protected override void OnEnabled() => RefreshUnlockTriggered = false;

    /// <param name="source">The place from where the quest was opened.</param>
    public void SetPopupSource(string source) => popupSource_ = source;

    public void updateValues(EventMilestone milestone)
    {
        Milestone = milestone;
        var quest = Quest.GetEventData();
        (selectedMilestoneState_, hasClickedUnlockNow_) = (quest.GetMilestoneState(milestone), false);
        MilestoneName.UpdateTokenAndRefresh("MILESTONE_TASKS_TOKEN", ("NUM", $"{milestone.Id}"));
        MilestoneName.Object.SetActive(quest.HasUnlocked);
        changeTaskState(milestone);
        CollectLayer.SetActive(quest.HasUnlocked && milestone.IsAvailable);
        initPromoAndPointers(quest);
        DisabledLayer.SetActive(quest.HasUnlocked && !milestone.IsAvailable);
        UnlockLock.SetActive(quest.CanUnlock(milestone));
        UnlockLockDisabled.SetActive(!quest.CanUnlock(milestone));
        var isEarly = IsEarlyUnlockPossible(milestone);
        EarlyUnlockLayer.Object.SetActive(isEarly && EarlyUnlockLayer.TrySetUp(milestone));
        UnlockNowBtn.Object.SetActive(isEarly && milestone.GetSkipValue() > 0);
        // The table wouldn't learn of the cash that it takes.
        UnlockNowBtn.Interactable = CanInteractWithMilestoneRewards() && !InGameRewardCollectionController.CanCollectInGame;
        UnlockCash.Text = $"{milestone.GetSkipValue()}";
        updateCollectState();
        updateTimers();
    }

    /// <summary>Tells what the quest is about, before the player begins it.</summary>
    private void initPromoAndPointers(DuzuEvent quest)
    {
        UnlockLayer.SetActive(!quest.HasUnlocked);
        UnlockName.UpdateTokenAndRefresh(quest.NameToken);
        PromotionLayerText.UpdateTokenAndRefresh(quest.DescriptionToken);
        var isLevelLocked = quest.GetEventState() == QuestEventState.NOT_ELIGIBLE;
        XpLevelLockedText.Object.SetActive(isLevelLocked);
        if (isLevelLocked) XpLevelLockedText.UpdateTokenAndRefresh("MODE_UNLOCK", ("NUM", $"{quest.LevelToUnlock}"));
        if (!quest.HasUnlocked) QuestRewardSpriteResolver.UpdateFinalRewardLoadingState(JumpingDice, JumpingDice.Object.Parent!);
    }

    /// <summary>The picture of the greatest reward: from here it jumps to the quest's name when the player begins the quest.</summary>
    public Picture GetJumpingDice() => JumpingDice;

    /// <param name="day">The milestone's mark; null when it can't be seen.</param>
    /// <param name="isBeside">Whether the mark stands beside these tasks, not above them.</param>
    public void PointAt(Frame? day, bool isBeside)
    {
        PointyColored.Object.SetActive(day != null && !isBeside);
        PointyBeside.Object.SetActive(day != null && isBeside);
        if (day != null && !isBeside) PointyColored.Position = PointyColored.Position with { X = day.Position.X };
    }

    /// <summary>Whether only the milestone's time is missing.</summary>
    private static bool IsEarlyUnlockPossible(EventMilestone milestone) => Quest.GetEventData().CanUnlock(milestone) && milestone.GetTimeLeftForStart() > 0;
    /// <summary>Whether the milestone's time has come, and the server hasn't been asked yet.</summary>
    private bool ShouldRefreshMilestoneUnlock(EventMilestone milestone) =>
        !RefreshUnlockTriggered && Quest.GetEventData().CanUnlock(milestone) && milestone.GetTimeLeftForStart() <= 0;

    private void changeTaskState(EventMilestone milestone)
    {
        TaskLayer.SetActive(milestone.IsAvailable);
        Views.ShowEach(milestone.TasksData, milestoneTaskMap_, (task, row) =>
        {
            row.SetPopupSource(popupSource_);
            row.Initialize(milestone, task);
        }, () => Views.Copy(Task, TaskLayer));
    }

    /// <summary>Whether the player has opened the milestone, and still sees it closed.</summary>
    public bool IsTransitioning() =>
        hasClickedUnlockNow_ && selectedMilestoneState_ == MilestoneState.LOCKED
            && Quest.GetEventData().GetMilestoneData(Milestone!.Id) is { IsAvailable: true };

    /// <summary>Fills the bars of the tasks that an offer has finished, and afterwards calls <paramref name="onComplete"/>.</summary>
    public void AnimateMetaOfferTaskCompletion(Action onComplete)
    {
        var isAnimated = milestoneTaskMap_.Where(row => row.Object.IsActive).Aggregate(false, (any, row) => row.AnimateMetaOfferCompletion() || any);
        if (isAnimated) Schedule(onComplete, MilestoneTask.FillTime);
        else onComplete();
    }

    protected void updateCollectState()
    {
        if (Milestone is not { } milestone) return;
        MilestoneRedDot.SetActive(milestone.CanShowRedDot);
        CompletedLayer.SetActive(milestone.HasCollectedRewards);
        setMilestoneCollectBtn(milestone);
    }

    protected virtual void setMilestoneCollectBtn(EventMilestone milestone)
    {
        SetCollectRewards(QuestPart.FreeTier, SingleReward1!, SingleReward2!);
        SetCaption(CollectBtnTxt!, milestone.HasCollectedRewards, milestone.CanShowRedDot, !milestone.HasCollectedTaskRewards);
        SetReady(MilestoneCollectBtn!, milestone.CanShowRedDot, CanInteractWithMilestoneRewards());
    }

    /// <summary>How large a reward's picture is: a thing that is alone has more room than money, which has its amount beside it.</summary>
    private static float scalingBasedOnRewardType(TokkaraPassReward reward) => reward.IsMoney ? 1 : 1.2f;

    /// <summary>Shows what a track brings, at most two things: for more there is no room.</summary>
    protected void SetCollectRewards(string tier, params EventPassMileStoneCollectButton[] places)
    {
        var all = QuestController.GetOrderedMultipleViewRewards(Milestone!.GetRewards(tier));
        Views.ShowEach(all, places, (reward, place) =>
            place.init(reward, GetCollectRewardAmount(reward), all.Count == 1 ? scalingBasedOnRewardType(reward) : 1));
    }

    private static string GetCollectRewardAmount(TokkaraPassReward reward) => reward.IsMoney ? RewardRendererHelper.GetRenderValues(reward).Text : "";

    /// <summary>Shows the caption once there is something to collect; until then the rewards speak for themselves.</summary>
    /// <param name="isAll">Whether collecting here also brings other rewards of the milestone, such as those of its tasks.</param>
    protected static void SetCaption(Label caption, bool isCollected, bool isReady, bool isAll)
    {
        caption.Object.SetActive(isCollected || isReady);
        caption.UpdateTokenAndRefresh(isCollected ? "ME_COLLECTED_TOKEN" : isAll ? "COLLECT_ALL_TOKEN" : "COLLECT_TEXT_TOKEN");
    }

    protected static void SetReady(Button button, bool isReady, bool canInteract)
    {
        button.GetComponent<Looks>()!.Set("ready", isReady);
        button.Interactable = isReady && canInteract;
    }

    /// <summary>Whether rewards can be collected here: during a game only where the table counts what is collected.</summary>
    protected bool CanInteractWithMilestoneRewards() => MilestoneTask.CanCollectHere(popupSource_) && !InGameRewardCollectionController.Instance.IsBusy;

    private static Dictionary<string, string> TimeLeft(string key, long milliseconds) => new() { [key] = LobbyCard.TimeText(Math.Max(0, milliseconds) / 1000) };

    public void updateTimers()
    {
        if (Milestone is not { } milestone) return;
        var quest = Quest.GetEventData();
        var isNoted = milestone.IsAvailable && quest.GetTimeToUnlockNextMilestone() > 0;
        Note.Object.SetActive(isNoted);
        if (isNoted) Note.UpdateTokenAndRefresh("QUEST_NEXT_IN", TimeLeft("TIME", quest.GetTimeToUnlockNextMilestone()));
        if (milestone.IsAvailable || !quest.HasUnlocked) return;
        var left = milestone.GetTimeLeftForStart();
        TimeToUnlockMilestone.Object.SetActive(left > 0);
        LevelLockedText.Object.SetActive(left <= 0);
        if (left > 0) TimeToUnlockMilestone.UpdateTokenAndRefresh("UNLOCK_TIMER_TOKEN", TimeLeft("NUM", left));
        else LevelLockedText.UpdateTokenAndRefresh("QUEST_OPENS_AFTER", ("NUM", $"{milestone.Id - 1}"));
        if (EarlyUnlockLayer.Object.ActiveSelf) EarlyUnlockLayer.CheckForCoolDurAndUpdateTime();
        if (ShouldRefreshMilestoneUnlock(milestone)) Log.Watch(OnUnlockTimeHitZero(milestone));
    }

    private async Task OnUnlockTimeHitZero(EventMilestone milestone)
    {
        RefreshUnlockTriggered = true;
        RefreshUnlockLayer.SetActive(true);
        await Quest.OnEarlyUnlockMilestone(Quest.GetEventId(), milestone.Id, PurchaseType.NONE);
        if (!RefreshUnlockLayer.Exists()) return;
        RefreshUnlockLayer.SetActive(false);
        Schedule(() => RefreshUnlockTriggered = false, UntilAskedAgain);
    }

    private void OnUnlockNowClicked()
    {
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_UNLOCK, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("button", 1, "early_unlock", Quest.GetEventId(), $"{Milestone!.Id}");
        hasClickedUnlockNow_ = true;
        ActionShowSkipPopup.Create(Milestone).RunAction();
    }

    protected void onCollectPressed()
    {
        if (Utils.CheckAndShowOfflinePopup() || !CanCollectMilestone()) return;
        TW.StatsController.CountV2("button", 1, "events_milestone_reward", Quest.GetEventId(), $"{Milestone!.Id}");
        SoundManager.Instance.PlayClickSound();
        ShowRewards(QuestPart.FreeTier);
    }

    /// <summary>Lets the player collect the milestone's rewards. Whoever has just won something may be invited to the community afterwards.</summary>
    protected void ShowRewards(string tier)
    {
        ActionShowEventRewardPopup.Create(Milestone!, tier).RunAction();
        DuzuCache.ShowCommunityPopup = true;
    }

    protected bool CanCollectMilestone()
    {
        // What is on its way would be offered once more.
        if (InGameRewardCollectionController.Instance.IsBusy) return false;
        if (Milestone is { HasCompletedAllTasks: true }) return true;
        TW.StatsController.CountV2("debug", 1, "quest_debug", "collect_blocked", Quest.GetEventId(), $"{Milestone?.Id}");
        updateCollectState();
        return false;
    }
}

/// <summary>The <see cref="MilestoneCard"/> of a quest with a pass: each track has a button of its own.</summary>
public sealed class MilestoneCardEventPass : MilestoneCard
{
    [Bound] private Button MilestoneFreeCollectBtn = null!, MilestonePremiumCollectBtn = null!;
    [Bound] private EventPassMileStoneCollectButton freeReward1 = null!, freeReward2 = null!, premiumReward1 = null!, premiumReward2 = null!;
    [Bound] private Label FreeButtonText = null!, PremiumButtonText = null!;
    [Bound] private SceneObject crown = null!, MilestonePremiumRedDot = null!, PremiumLockImage = null!, CompletedPremiumLayer = null!;

    private void RefreshPassState()
    {
        crown.SetActive(Quest.HasOwnedEventPass);
        PremiumLockImage.SetActive(!Quest.HasOwnedEventPass);
        GetComponent<Looks>()!.Set("premium", Quest.HasOwnedEventPass);
    }

    protected override void setMilestoneCollectBtn(EventMilestone milestone)
    {
        RefreshPassState();
        var (isOwner, canInteract) = (Quest.HasOwnedEventPass, CanInteractWithMilestoneRewards());
        SetCollectRewards(QuestPart.FreeTier, freeReward1, freeReward2);
        SetCaption(FreeButtonText, milestone.HasCollectedRewards, milestone.CanShowRedDot, !isOwner && !milestone.HasCollectedTaskRewards);
        SetReady(MilestoneFreeCollectBtn, milestone.CanShowRedDot, canInteract);
        SetCollectRewards(QuestPart.PassTier, premiumReward1, premiumReward2);
        SetCaption(PremiumButtonText, milestone.HasCollectedPremiumReward, !isOwner || milestone.CanShowRedDotPremium,
            milestone is not { HasCollectedTaskRewards: true, HasCollectedRewards: true });
        if (!isOwner) PremiumButtonText.UpdateTokenAndRefresh("CHEST_UNLOCK_TEXT_TOKEN");
        SetReady(MilestonePremiumCollectBtn, milestone.CanShowRedDotPremium, canInteract);
        MilestonePremiumRedDot.SetActive(milestone.CanShowRedDotPremium);
        CompletedPremiumLayer.SetActive(isOwner && milestone.HasCollectedPremiumReward);
        if (!isOwner) MilestonePremiumCollectBtn.Interactable = canInteract && !InGameRewardCollectionController.CanCollectInGame;
    }

    /// <summary>Collects what the pass brings, for its owners; others see what that would be.</summary>
    private void onPremiumCollectPressed()
    {
        if (Utils.CheckAndShowOfflinePopup()) return;
        SoundManager.Instance.PlayClickSound();
        var isOwner = Quest.HasOwnedEventPass;
        if (isOwner && !CanCollectMilestone()) return;
        TW.StatsController.CountV2("button", 1, "event_pass_milestone_collect", "locked", $"{Milestone!.Id}");
        if (isOwner) ShowRewards(Quest.GetCurrentOwnedTier());
        else Quest.ShowPromoPopup($"event_pass_milestone_collect_{Milestone.Id}");
    }
}

/// <summary>One of the things that a button on the card brings.</summary>
public sealed class EventPassMileStoneCollectButton : Component
{
    [Bound] private EventRewardIcon icon = null!;
    [Bound] private Label amt_ = null!;

    /// <param name="info">The reward.</param>
    /// <param name="amt">The amount beside it; empty for none.</param>
    /// <param name="scale">How large its picture is.</param>
    public void init(TokkaraPassReward info, string amt, float scale)
    {
        icon.init(info);
        icon.SetScaleForRewardImg(scale);
        amt_.Text = amt;
        amt_.Object.SetActive(amt.Length > 0);
    }
}
