namespace Duzu;

/// <summary>Shows the quest: its milestones with all that they bring, and the tasks of one of them.</summary>
public sealed class QuestPopup : PopupWithQuestAsset, IPopupEnable, IPopupDisable
{
    private const float SwipeTime = .3f;
    /// <summary>The number of done milestones after which the pass is offered, once.</summary>
    private const int MilestonesBeforeOffer = 3;

    [Bound] private Label EventName = null!, EventTimer = null!;
    /// <summary>The quest's own sign, before its name in a broad window.</summary>
    [Bound] private SceneObject SignRoom = null!;
    [Bound] private SceneObject MilestoneNode = null!, MilestoneButtonLayer = null!, MilestoneButtons = null!;
    [Bound] private MilestoneButton DaysBtn = null!;
    [Bound] private QuestRewardLayer2 rewardLadderHorizontal = null!;
    [Bound] private EventPrizeNode PrizeNode = null!;
    [Bound] private Button CollectButton = null!, BackBtn = null!, CloseBtn = null!;
    /// <summary>A lock beside the clock, until the player begins the quest.</summary>
    [Bound] private Picture TalaAsset = null!;
    /// <summary>What a press on the button brings next.</summary>
    [Bound] private Picture CollectIcon = null!;
    [Bound] private Label CollectAmount = null!;

    private readonly List<MilestoneButton> milestoneButtonMap_ = [];
    /// <summary>The cards with a milestone's tasks. The second one comes in when another milestone is chosen, and takes the place of the first.</summary>
    private MilestoneCard? cardPrimary_, cardSecondary_;
    private bool milestoneAnimating_, isEventPassEligible_, pendingTalaAnim_;
    private Tween? openingTala_;
    private int milestoneId_ = 1;
    /// <summary>The quest's state as it was last shown.</summary>
    private QuestEventState previousEventState_;
    /// <summary>Whether all rewards of the chosen milestone were collected when the quest was last shown.</summary>
    private bool wasDone_;

    private static QuestController Quest => QuestController.Instance;
    /// <summary>Whether milestones can be chosen: not before the player has begun the quest.</summary>
    private static bool isMilestoneClickable => Quest.CurrentEventIdUnlocked();
    private EventMilestone Chosen => Quest.GetEventData().GetMilestoneData(milestoneId_) ?? Quest.GetEventData().Milestones[0];

    /// <summary>The place from where the popup was opened.</summary>
    public string PopupOpenSource { get; set; } = "lobby";
    /// <summary>Whether the popup is just sliding in or out.</summary>
    public bool IsAnimating { get; private set; }
    public void MarkAnimating() => IsAnimating = true;

    protected override void OnCreated() => GetComponent<ClosesAtTable>()!.Leave = () => ActionHideQuestPopup.Create().RunAction();

    public void OnPopupEnable()
    {
        // The popup may also have come up by itself.
        if (!IsAnimating) PopupOpenSource = "lobby";
        Follow(Quest.Changed, OnServerResponse);
        var quest = Quest.GetEventData();
        milestoneId_ = Quest.GetLowestUncollectedMilestone().Id;
        if (!Quest.IsFutureEventValid()) TW.StatsController.CountV2("popup", 1, "events_active", quest.Id, $"{milestoneId_}", PopupOpenSource);
        TW.StatsController.CountV2("popup", 1, "events", quest.Id, QuestController.getQuestEventStateText(Quest.GetEventState()), PopupOpenSource);
        // A quest that the player has only seen announced shows itself once more when it has begun.
        if (Quest.IsEventLive()) DuzuCache.EventAutoPoped = quest.Id;
        // At a table it's laid over the game, and is away again soon.
        var isGameScene = SceneController.Instance.isGameScene();
        BackBtn.Object.SetActive(!isGameScene);
        CloseBtn.Object.SetActive(isGameScene);
        TopSprite!.Object.SetActive(!isGameScene);
        TalaAsset.Object.SetActive(!isMilestoneClickable);
        UpdateQuestUI(milestoneId_, tryAnimating: false);
        rewardLadderHorizontal.ScrollTo(milestoneId_);
        Schedule(UpdateTimerState, 0, 1);
        if (!IsAnimating) Schedule(() => OnAnimationComplete(showPassPromo: true), ActionShowQuestPopup.SlideTime);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        Tweens.Kill(MilestoneNode, complete: true);
        pendingTalaAnim_ = false;
    }

    /// <param name="showPassPromo">Whether the popup has slid in, and may offer the pass.</param>
    public void OnAnimationComplete(bool showPassPromo)
    {
        IsAnimating = false;
        if (!showPassPromo || !IsRunning) return;
        if (Quest.Is(QuestEventState.SHOW_FIRST_UNLOCK)) ShowWhatWaits();
        else if (Quest.ShouldShowEventPassPurchase()) OfferPass(Quest.GetEventData());
    }

    /// <summary>Lets all rewards go by once, before the player begins the quest.</summary>
    private void ShowWhatWaits()
    {
        if (isEventPassEligible_ && !Quest.UnlockScreenScrollDone) rewardLadderHorizontal.ScrollTransitionTillEnd();
        Quest.UnlockScreenScrollDone = true;
        if (!isEventPassEligible_ && QuestController.UnlockVariant == 2) AutoEventunlock();
    }

    private void AutoEventunlock()
    {
        TW.StatsController.CountV2("button", 1, "events_Auto_Unlock");
        Schedule(() => { if (Quest.Is(QuestEventState.SHOW_FIRST_UNLOCK)) OnEventUnlockPressed(); }, 1);
    }

    private static void OfferPass(DuzuEvent quest)
    {
        if (quest.GetFinalMilestoneData()!.HasCompletedAllTasks)
        {
            Quest.ShowPromoPopup("auto_pop_event_complete");
            return;
        }
        if (quest.GetMilestoneData(MilestonesBeforeOffer) is not { HasCompletedAllTasks: true }) return;
        var key = $"eventPassPromo_{UserController.GetCurrentUser()!.Pid}_{quest.Id}_{MilestonesBeforeOffer + 1}";
        if (DuzuCache.HasKey(key)) return;
        DuzuCacheReaderWriter.Instance.SaveStringToCache(key, "noValue");
        Quest.ShowPromoPopup($"auto_pop_event_ms_complete_{MilestonesBeforeOffer + 1}");
    }

    private void UpdateTimerState()
    {
        var state = Quest.GetEventState();
        if (state is QuestEventState.UNDEFINED or QuestEventState.EVENT_END)
        {
            Hide();
            return;
        }
        EventTimer.UpdateTokenAndRefresh(state == QuestEventState.PROMOTION_STAGE ? "GAME_STARTS_IN_V2" : "SEASON_TIME_LEFT",
            ("TIME", LobbyCard.TimeText(Quest.SecondsLeft)));
        cardPrimary_!.updateTimers();
    }

    /// <summary>
    /// Shows what the server's answer has changed. Once the quest is begun, or all of a milestone is collected, it goes on to the next milestone by itself.
    /// </summary>
    private void OnServerResponse()
    {
        if (!IsRunning || Quest.GetEventData().Milestones.Count == 0) return;
        var goesOn = previousEventState_ == QuestEventState.SHOW_FIRST_UNLOCK && Quest.CurrentEventIdUnlocked() || !wasDone_ && Chosen.HasCollectedAllRewards;
        UpdateQuestUI(goesOn ? Quest.GetLowestUncollectedMilestone().Id : milestoneId_, tryAnimating: true);
        // It may be another quest by now.
        UpdateTimerState();
    }

    /// <summary>Lets the tasks point at their milestone, also while that scrolls by.</summary>
    protected override void OnFrame() =>
        cardPrimary_?.PointAt(previousEventState_ != QuestEventState.EVENT_STARTED || milestoneAnimating_ ? null
            : isEventPassEligible_ ? rewardLadderHorizontal.DayPointer
            : milestoneButtonMap_.ElementAtOrDefault(milestoneId_ - 1)?.DayPointer, PopupLayer.IsBroad(Frame.Size));

    /// <summary>Shows that an offer has finished the tasks of a milestone, and afterwards calls <paramref name="onComplete"/>.</summary>
    public void AnimateMetaOfferDayCompletion(Action onComplete) => cardPrimary_!.AnimateMetaOfferTaskCompletion(onComplete);

    /// <summary>Shows the quest anew, but not while another milestone comes in.</summary>
    private void UpdateQuestUI(int mileId, bool tryAnimating)
    {
        if (milestoneAnimating_) return;
        checkAndInitializeAssets();
        populateTaskCards();
        SignRoom.SetActive(LogoSprite!.Art.Length > 0);
        var quest = Quest.GetEventData();
        var previous = milestoneId_;
        milestoneId_ = mileId;
        EventName.UpdateTokenAndRefresh(quest.NameToken);
        // Until the player begins the quest, the prize is on the card.
        var isShown = isMilestoneClickable || pendingTalaAnim_;
        if (isShown) PrizeNode.ShowDice();
        else PrizeNode.HideDice();
        PrizeNode.UpdatePrizeText(isShown && !isEventPassEligible_);
        rewardLadderHorizontal.Object.SetActive(isEventPassEligible_);
        MilestoneButtonLayer.SetActive(!isEventPassEligible_);
        if (isEventPassEligible_)
        {
            rewardLadderHorizontal.mileStoneChange = OnMilestoneDayClicked;
            rewardLadderHorizontal.UpdateUI(isMilestoneClickable ? Chosen.Id : 0, rewardLayerScroll: previous != mileId);
            PlayUnlockAnimations();
        }
        else populateDaysButtons(quest.Milestones);
        (previousEventState_, wasDone_) = (Quest.GetEventState(), Chosen.HasCollectedAllRewards);
        updateUIState(previous, tryAnimating);
        ShowCollect();
        // The quest also begins when the pass is bought, without a press on the button.
        if (TalaAsset.Object.ActiveSelf && isMilestoneClickable && !milestoneAnimating_ && openingTala_ is not { IsDone: false }) OpenTala();
    }

    /// <summary>Shows that the player has begun the quest.</summary>
    private void OpenTala()
    {
        pendingTalaAnim_ = false;
        var (place, colour) = (TalaAsset.Frame, TalaAsset.Color);
        openingTala_ = new Sequence().Append(place.Scale(2, .7f).Ease(Ease.OutExpo)).Append(place.Scale(0, 1).Ease(Ease.InBack)).Join(TalaAsset.Fade(0, .7f))
            .Target(TalaAsset.Object).OnKill(() =>
            {
                if (!TalaAsset.Exists()) return;
                (place.Scale, TalaAsset.Color) = (new(1), colour);
                TalaAsset.Object.SetActive(false);
            });
    }

    /// <param name="previousMilestoneId">The milestone that was chosen until now.</param>
    /// <param name="animate">Whether another one slides in.</param>
    private void updateUIState(int previousMilestoneId, bool animate)
    {
        var quest = Quest.GetEventData();
        if (isMilestoneClickable)
            TW.StatsController.CountV2("debug", 1, "quest_debug", "updateMilestonesTasks", quest.Id, $"{milestoneId_}", Chosen.GetProgressString());
        else
        {
            TW.StatsController.CountV2("debug", 1, "quest_debug", "updateMilestonesTasks", "PROMOTION_STAGE");
            TW.StatsController.CountV2("popup", 1, "events_active", quest.Id, $"{milestoneId_}");
        }
        if (animate && previousMilestoneId != milestoneId_ || cardPrimary_!.IsTransitioning())
        {
            Swipe(previousMilestoneId <= milestoneId_ ? 1 : -1);
            return;
        }
        cardPrimary_!.updateValues(Chosen);
        TW.StatsController.CountV2("popup", 1, "events_milestone_switch", quest.Id, $"{milestoneId_}", quest.GetMilestoneStateText(Chosen));
    }

    private void PlayUnlockAnimations()
    {
        if (!Quest.GetEventData().HasUnlocked) return;
        if (Quest.PendingPassUnlockAnim) rewardLadderHorizontal.PlayEventPassUnlockUI();
        else if (Quest.PendingUnlockAnim) rewardLadderHorizontal.StartEventUnlockAnimation();
        Quest.OnEventUnlockedComplete();
    }

    private void populateDaysButtons(IReadOnlyList<EventMilestone> milestones) =>
        Views.ShowEach(milestones, milestoneButtonMap_, (milestone, button) =>
        {
            button.mileStoneChangeAction = ChangeMileButtonState;
            button.initChildren(milestone, isFinalLayer: milestone == milestones[^1]);
            button.UpdateUI(isMilestoneClickable ? Chosen.Id : 0);
        }, () => Views.Copy(DaysBtn, MilestoneButtons));

    /// <summary>Makes the cards for tasks: a quest with a pass has other ones than one without.</summary>
    private void populateTaskCards()
    {
        if (cardPrimary_ == null || isEventPassEligible_ != Quest.IsEligibleForEventPass)
        {
            isEventPassEligible_ = Quest.IsEligibleForEventPass;
            cardPrimary_?.Object.Destroy();
            cardSecondary_?.Object.Destroy();
            MilestoneCard Create() =>
                Views.Create(isEventPassEligible_ ? "Widgets/QuestMilestoneCardV2" : "Widgets/QuestMilestoneCard", MilestoneNode)
                    .GetComponent<MilestoneCard>()!;
            (cardPrimary_, cardSecondary_) = (Create(), Create());
            cardSecondary_.Object.SetActive(false);
        }
        cardPrimary_.SetPopupSource(PopupOpenSource);
        cardSecondary_!.SetPopupSource(PopupOpenSource);
    }

    private void Swipe(int side)
    {
        milestoneAnimating_ = true;
        var width = MilestoneNode.Frame.Width;
        cardSecondary_!.Object.SetActive(true);
        cardSecondary_.updateValues(Chosen);
        cardSecondary_.Frame.AnchoredPosition = new(side * width, 0);
        new Sequence().Append(cardPrimary_!.Frame.MoveAnchored(new(-side * width, 0), SwipeTime).Ease(Ease.OutCubic))
            .Join(cardSecondary_.Frame.MoveAnchored(default, SwipeTime).Ease(Ease.OutCubic))
            .Target(MilestoneNode).CompleteWhenStopped().OnComplete(resetMilestoneLayer);
    }

    private void resetMilestoneLayer()
    {
        (cardPrimary_, cardSecondary_, milestoneAnimating_) = (cardSecondary_, cardPrimary_, false);
        cardSecondary_!.Object.SetActive(false);
        // Something may have changed meanwhile.
        if (IsRunning && Quest.GetEventData().Milestones.Count > 0) UpdateQuestUI(milestoneId_, tryAnimating: false);
    }

    private void ShowCollect()
    {
        var state = Quest.GetEventState();
        CollectButton.Interactable = Quest.IsEventLive();
        var ready = state == QuestEventState.EVENT_STARTED && !Chosen.IsPrizeReady ? Chosen.TasksData.FirstOrDefault(task => task.CanShowRedDot) : null;
        var look = ready?.GetRewards() is [var reward, ..] ? RewardRendererHelper.GetRenderValues(reward) : default;
        CollectIcon.Object.SetActive(look.Art is { Length: > 0 });
        CollectAmount.Object.SetActive(look.Text is { Length: > 0 });
        (CollectIcon.Art, CollectAmount.Text) = (look.Art ?? "", look.Text ?? "");
        if (state == QuestEventState.NOT_ELIGIBLE)
            CollectButton.Label!.UpdateTokenAndRefresh("MODE_UNLOCK", ("NUM", $"{Quest.GetEventData().LevelToUnlock}"));
        else CollectButton.Label!.UpdateTokenAndRefresh(state switch
        {
            QuestEventState.PROMOTION_STAGE => "QUEST_SOON",
            QuestEventState.SHOW_FIRST_UNLOCK => "EVENTHUB_LETS_GO",
            _ when Chosen.IsPrizeReady && Chosen.ReadyCount > 1 => "COLLECT_ALL_TOKEN",
            _ => Chosen.HasUncollectedRewards ? "COLLECT_TEXT_TOKEN" : NextTask is { } next && !ActionQuestCta.IsForGame(next.Config) ? "GO" : "PLAY_NOW_TOKEN",
        });
    }

    private void OnMilestoneDayClicked(int mileId)
    {
        TW.StatsController.CountV2("button", 1, "milestone_day_click", "event", $"{mileId}");
        ChangeMileButtonState(mileId);
    }

    private void ChangeMileButtonState(int mileId)
    {
        if (!isMilestoneClickable) return;
        var quest = Quest.GetEventData();
        TW.StatsController.CountV2("button", 1, "events_milestone_switch", quest.Id, $"{mileId}", quest.GetMilestoneStateText(quest.GetMilestoneData(mileId)!));
        UpdateQuestUI(mileId, tryAnimating: true);
    }

    /// <summary>The task to which the button leads when there is nothing to collect: to a game, as long as one is asked for.</summary>
    private static EventTask? NextTask => Quest.GetEventData().GetCurrentMilestone()?.TasksData.Where(task => !task.HasCompleted)
        .OrderBy(task => !ActionQuestCta.IsForGame(task.Config)).FirstOrDefault();

    /// <summary>Collects all that a finished milestone brings; before that, each task's reward.</summary>
    private async Task OnCollect()
    {
        if (Quest.Is(QuestEventState.SHOW_FIRST_UNLOCK)) OnEventUnlockPressed();
        else if (Chosen.IsPrizeReady)
        {
            SoundManager.Instance.PlayClickSound();
            TW.StatsController.CountV2("button", 1, "events_milestone_reward", Quest.GetEventId(), $"{Chosen.Id}");
            DuzuCache.ShowCommunityPopup = true;
            await QuestRewardGrantGratification.CollectMilestone(CollectButton, Quest.GetEventId(), Chosen.Id, Quest.GetCurrentOwnedTier(),
                Chosen == Quest.GetEventData().GetFinalMilestoneData(), closes: false);
        }
        else if (Chosen.TasksData.FirstOrDefault(task => task.CanShowRedDot) is { } ready)
            await QuestRewardGrantGratification.CollectTask(CollectButton, null, Chosen, ready);
        else
        {
            var (milestone, next) = (Quest.GetEventData().GetCurrentMilestone(), NextTask);
            TW.StatsController.CountV2("button", 1, "events_cta", Quest.GetEventId(), $"{milestone?.Id}", next?.Config.CTAType ?? "PLAY", next?.Id ?? "");
            ActionQuestCta.Create(next?.Config).RunAction();
        }
    }

    /// <summary>Begins the quest: the greatest reward jumps up to its name.</summary>
    private void OnEventUnlockPressed()
    {
        if (pendingTalaAnim_ || Utils.CheckAndShowOfflinePopup()) return;
        pendingTalaAnim_ = true;
        TW.StatsController.CountV2("button", 1, "events_unlock_first", Quest.GetEventId());
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_UNLOCK, SOUNDPOOL.COMMON);
        Utils.ShowSpinner(CollectButton.Object);
        var prize = cardPrimary_!.GetJumpingDice();
        PrizeNode.JumpFrom(prize.Frame).OnComplete(() => Log.Watch(OnEventUnlockAnimationComplete()));
        prize.Object.SetActive(false);
    }

    private async Task OnEventUnlockAnimationComplete()
    {
        var hasSetOut = await Quest.UpdateUnlockForEvent();
        Utils.HideSpinner(CollectButton.Object);
        if (hasSetOut) return;
        pendingTalaAnim_ = false;
        if (IsRunning) UpdateQuestUI(milestoneId_, tryAnimating: false);
    }

    private void OnInfoPressed()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "events_rules");
        ActionShowQuestInfoPopup.Create().RunAction();
    }

    private void onBackClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "events", "back", QuestController.getQuestEventStateText(Quest.GetEventState()));
        ActionHideQuestPopup.Create().RunAction();
    }
}
