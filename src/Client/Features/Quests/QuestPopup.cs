namespace Duzu;

/// <summary>The quest: its milestones with all that they bring, and the tasks of one of them.</summary>
public sealed partial class QuestPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float FirstLock = 1.2f, BetweenLocks = .22f;
    /// <summary>Whoever has done so many milestones is offered the pass, once.</summary>
    private const int MilestonesBeforeOffer = 3;

    [Bound] private Label EventName = null!, EventTimer = null!;
    [Bound] private Picture Scene = null!;
    [Bound] private SceneObject Milestones = null!, PassHead = null!, PassOwned = null!;
    [Bound] private MilestoneButton Milestone = null!;
    [Bound] private MilestoneCard Sheet = null!;
    [Bound] private Button CollectButton = null!, PassButton = null!;

    private readonly List<MilestoneButton> buttons_ = [];
    private int milestoneId_ = 1;
    /// <summary>As it was last shown; of the milestone that is chosen, whether all was collected.</summary>
    private bool hadPass_, hadBegun_, wasDone_;

    private static QuestController Quest => QuestController.Instance;
    private EventMilestone Chosen => Quest.Event.GetMilestoneData(milestoneId_) ?? Quest.Event.Milestones[0];

    /// <summary>From where it was opened.</summary>
    public string PopupOpenSource { get; set; } = "lobby";

    public void OnPopupEnable()
    {
        Quest.Changed += OnChanged;
        var quest = Quest.Event;
        (milestoneId_, hadPass_) = (Quest.GetLowestUncollectedMilestone().Id, Quest.HasOwnedEventPass);
        if (!Quest.Is(QuestEventState.PROMOTION_STAGE)) TW.StatsController.CountV2("popup", 1, "events_active", quest.Id, $"{milestoneId_}", PopupOpenSource);
        TW.StatsController.CountV2("popup", 1, "events", quest.Id, $"{Quest.GetEventState()}", PopupOpenSource);
        DuzuCache.QuestEventId = quest.Id;
        Refresh();
        Schedule(ShowTime, 0, 1);
        OfferPass();
    }

    public void OnPopupDisable()
    {
        CancelAll();
        if (QuestController.NullableInstance is { } quest) quest.Changed -= OnChanged;
    }

    private static void OfferPass()
    {
        if (!Quest.Is(QuestEventState.EVENT_STARTED) || !BuyPopupEventPassCard.IsOffered) return;
        if (Quest.Event.Milestones[^1].HasCompletedAllTasks)
        {
            Quest.ShowPromoPopup("auto_pop_event_complete");
            return;
        }
        if (Quest.Event.GetMilestoneData(MilestonesBeforeOffer) is not { HasCompletedAllTasks: true }) return;
        var key = $"eventPassPromo_{UserController.GetCurrentUser()!.Pid}_{Quest.Event.Id}_{MilestonesBeforeOffer + 1}";
        if (DuzuCache.HasKey(key)) return;
        DuzuCacheReaderWriter.Instance.SaveStringToCache(key, "noValue");
        Quest.ShowPromoPopup($"auto_pop_event_ms_complete_{MilestonesBeforeOffer + 1}");
    }

    private void ShowTime()
    {
        var state = Quest.GetEventState();
        if (state is QuestEventState.UNDEFINED or QuestEventState.EVENT_END)
        {
            Hide();
            return;
        }
        EventTimer.UpdateTokenAndRefresh(state == QuestEventState.PROMOTION_STAGE ? "GAME_STARTS_IN_V2" : "SEASON_TIME_LEFT", new Dictionary<string, string> { ["TIME"] = LobbyCard.TimeText(Quest.SecondsLeft) });
        Sheet.ShowTime();
    }

    /// <summary>From a milestone that is done, and from the promises before the first, it goes on by itself.</summary>
    private void OnChanged()
    {
        if (!IsRunning || Quest.Event.Milestones.Count == 0) return;
        if (hadBegun_ != Quest.Event.HasUnlocked || !wasDone_ && Chosen.HasCollectedAll(Quest.CurrentOwnedTier)) milestoneId_ = Quest.GetLowestUncollectedMilestone().Id;
        Refresh();
        if (!hadPass_ && Quest.HasOwnedEventPass) PlayEventPassUnlockUI();
        hadPass_ = Quest.HasOwnedEventPass;
    }

    private void Refresh()
    {
        EventName.UpdateTokenAndRefresh(Quest.Event.Config.name);
        Scene.Art = Quest.Theme.Scene;
        var milestones = Quest.Event.Milestones;
        while (buttons_.Count < milestones.Count)
        {
            var button = Views.Copy(Milestone, Milestones);
            button.Pressed = ChangeMileButtonState;
            buttons_.Add(button);
        }
        for (var i = 0; i < buttons_.Count; i++)
        {
            buttons_[i].Object.SetActive(i < milestones.Count);
            if (i < milestones.Count) buttons_[i].UpdateUI(milestones[i], Chosen);
        }
        PassHead.SetActive(Quest.IsEligibleForEventPass);
        PassButton.Object.SetActive(!Quest.HasOwnedEventPass);
        if (Quest.Event.PassIAPPack is { } pack) PassButton.Label!.UpdateTextAndRefresh(BundleController.PriceOf(pack.pkgId, pack.amount[^1]));
        PassOwned.SetActive(Quest.HasOwnedEventPass);
        (hadBegun_, wasDone_) = (Quest.Event.HasUnlocked, Chosen.HasCollectedAll(Quest.CurrentOwnedTier));
        Sheet.UpdateValues(Chosen);
        ShowCollect();
    }

    /// <summary>The locks open, from the greatest reward to the first.</summary>
    private void PlayEventPassUnlockUI()
    {
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_PASS_UNLOCK, SOUNDPOOL.COMMON);
        var open = buttons_.Take(Quest.Event.Milestones.Count).Reverse();
        foreach (var (i, button) in open.Index()) button.Pass.OpenLock(i == 0 ? 0 : FirstLock + (i - 1) * BetweenLocks);
    }

    private void OnPassPressed()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "event_direct_button");
        Quest.ShowPromoPopup("event_direct_button");
    }

    private void ShowCollect()
    {
        var state = Quest.GetEventState();
        CollectButton.Interactable = state is QuestEventState.SHOW_FIRST_UNLOCK or QuestEventState.EVENT_STARTED;
        CollectButton.Label!.UpdateTokenAndRefresh(state switch
        {
            QuestEventState.PROMOTION_STAGE => "QUEST_SOON",
            QuestEventState.SHOW_FIRST_UNLOCK => "QUEST_SET_OUT",
            _ => Chosen.HasUncollectedRewards(Quest.CurrentOwnedTier) ? "DAILY_COLLECT" : "PLAY_NOW_TOKEN",
        });
    }

    private void ChangeMileButtonState(EventMilestone milestone)
    {
        var state = Quest.Event.GetMilestoneState(milestone);
        SoundManager.Instance.PlaySound(state == MilestoneState.LOCKED ? SOUNDS.EVENT_MILESTONE_LOCKED : SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        milestoneId_ = milestone.Id;
        TW.StatsController.CountV2("button", 1, "events_milestone_switch", Quest.Event.Id, $"{milestone.Id}", $"{state}".ToLowerInvariant());
        Refresh();
    }

    /// <summary>First each task's reward, then what all of them bring.</summary>
    private async Task OnCollect()
    {
        if (Quest.Is(QuestEventState.SHOW_FIRST_UNLOCK)) await SetOut();
        else if (Chosen.Tasks.FirstOrDefault(task => task.CanShowRedDot) is { } ready) await QuestRewardGrantGratification.CollectTask(CollectButton, null, Chosen, ready);
        else if (Chosen.HasUncollectedRewards(Quest.CurrentOwnedTier)) QuestRewardGrantGratification.CollectMilestone(Chosen);
        else ActionQuestCta.Create(Quest.Event.GetCurrentMilestone()?.Tasks.FirstOrDefault(task => !task.HasCompleted)?.Config).RunAction();
    }

    private async Task SetOut()
    {
        if (Utils.CheckAndShowOfflinePopup()) return;
        TW.StatsController.CountV2("button", 1, "events_unlock_first", Quest.Event.Id);
        Utils.ShowSpinner(CollectButton.Object);
        var hasSetOut = await Quest.UpdateUnlockForEvent();
        Utils.HideSpinner(CollectButton.Object);
        if (hasSetOut) SoundManager.Instance.PlaySound(SOUNDS.EVENT_UNLOCK, SOUNDPOOL.COMMON);
    }

    private void OnInfoPressed()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "events_rules");
        ActionShowPopup.Create(POPUPS.QUEST_RULES_POPUP).RunAction();
    }

    private void onBackClicked()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
    }
}

/// <summary>One of the rewards for all tasks.</summary>
public sealed class QuestPrize : Component
{
    [Bound] private Picture Icon = null!;
    [Bound] private Label Amount = null!;
    [Bound] private SceneObject Lock = null!;
    private TokkaraPassReward reward_ = null!;

    /// <param name="ofPass">Only for the owners of the pass.</param>
    public void Init(TokkaraPassReward reward, bool ofPass, bool isCollected)
    {
        reward_ = reward;
        GetComponent<Looks>()!.Set("pass", ofPass);
        Lock.SetActive(ofPass && !QuestController.Instance.HasOwnedEventPass);
        var look = RewardRendererHelper.GetRenderValues(reward);
        Icon.Art = look.Art;
        Icon.Color = Icon.Color.WithAlpha((byte)(isCollected ? 100 : 255));
        if (look.Text.Length > 0 || look.Token.Length == 0) Amount.UpdateTextAndRefresh(look.Text);
        else Amount.UpdateTokenAndRefresh(look.Token);
    }

    private void OnPressed()
    {
        if (!RewardPreviewHandler.TryShowPreview(reward_)) SoundManager.Instance.PlayClickSound();
    }
}

/// <summary>The pass is explained to whoever can have it.</summary>
public sealed class QuestRulesPopup : PopupBase, IPopupEnable
{
    [Bound] private SceneObject Pass = null!;

    public void OnPopupEnable() => Pass.SetActive(QuestController.Instance.IsEligibleForEventPass);
}
