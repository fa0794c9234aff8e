/*
 * Draws the mini event's popup from the state that MiniEventController holds, and passes the
 * player's presses on to it. OnPopupEnable subscribes to the controller's changes, draws
 * everything once without animation and starts a tick of one second. OnChanged redraws everything
 * through Refresh, while OnTick follows what time alone can change: the time left, the end of a
 * boost, and whether clips are there. The milestone and task cards read the controller themselves
 * and get only their step number or task from here.
 */
namespace Duzu;

/// <summary>The mini event: what brings keys, and the way on which they lead from reward to reward.</summary>
public sealed class MiniEventTaskPopup : PopupBase, IPopupEnable, IPopupDisable
{
    /// <summary>
    /// How long the bar takes to fill after a change; the longer time is for keys that came from a
    /// completed offer. The first drawing uses 0 instead and doesn't animate.
    /// </summary>
    private const float FillTime = .3f, metaOfferProgressDuration = .75f;

    [Bound]
    private Label Header = null!, FailedText = null!, TimerText = null!, CurrentMilestone = null!, AdBoostTimer = null!, BoostText = null!,
        CashBoostPrice = null!, BonusAdPoints = null!, BonusAdText = null!, CollectibleText = null!;
    [Bound] private Picture EventBg = null!, ProgressBarEventKeyIcon = null!, BonusAdMiniEventIcon = null!, IAPEventIcon = null!;
    [Bound] private ProgressBar ProgressBar = null!;
    [Bound]
    private SceneObject MilestoneProxy = null!, MiniEventTaskViewProxy = null!, Boosts = null!, boostOn = null!, AdBoostButton = null!,
        CashBoost = null!, BonusAdButton = null!, RetryLayer = null!, OfferCard = null!;
    [Bound] private OfferButton BuyButton = null!;
    [Bound] private MiniEventMilestoneCard MilestoneCardTemplate = null!;
    [Bound] private MiniEventTaskCard MiniEventTaskCardTemplate = null!;
    [Bound] private Button CollectButton = null!, RetryBtn = null!;

    /// <summary>
    /// Chosen when the popup opens and kept, so that "hide" is counted under the same name as
    /// "show" even if the reward is collected in between.
    /// </summary>
    private string statsView_ = "";
    /// <summary>
    /// What OnAdBoosted drew last. OnTick compares both with the present state to see whether the
    /// boosts must be drawn again.
    /// </summary>
    private bool hasOffer_, hasTimeToBoost_;
    /// <summary>
    /// In the order of MiniEvent.Steps: CollectMilestoneReward finds the card of a reward by its
    /// step number.
    /// </summary>
    private readonly List<MiniEventMilestoneCard> milestoneInfoCards_ = [];
    private readonly List<MiniEventTaskCard> taskCards_ = [];

    private static MiniEventController MiniEvent => MiniEventController.Instance;
    private static MiniEventsData Data => MiniEvent.Data;
    /// <summary>Whether the event goes on for at least as long as a boost lasts. Otherwise none is offered.</summary>
    private static bool HasTimeToBoost => MiniEvent.SecondsLeft >= Data.boostData.boosterTimerInSec;

    public void OnPopupEnable()
    {
        Follow(MiniEvent.Changed, OnChanged);
        statsView_ = MiniEvent.IsChestReward && MiniEvent.claimableState ? "grand_reward" : "events_main";
        MiniEventController.Count("popup", "show", statsView_);
        // 0 puts the bar at its place at once instead of letting it run there.
        Refresh(0);
        // The first tick comes without delay, so the timers don't show old text for a second.
        Schedule(OnTick, 0, 1);
    }

    /// <summary>
    /// Ends the tick that OnPopupEnable started, after the closing was counted under the name it
    /// was opened with.
    /// </summary>
    public void OnPopupDisable()
    {
        MiniEventController.Count("popup", "hide", statsView_);
        CancelAll();
    }

    private void OnTick()
    {
        if (!MiniEvent.IsMiniEventRunning)
        {
            Hide();
            return;
        }
        TimerText.Text = LobbyCard.TimeText(MiniEvent.SecondsLeft);
        // Redraws the boosts only when one of three things differs from what is shown. If a boost
        // lasts 600 seconds, the step from 600 to 599 seconds left makes HasTimeToBoost false, and
        // the buttons for it disappear on that tick.
        if (boostOn.ActiveSelf != MiniEvent.IsBoosted || hasTimeToBoost_ != HasTimeToBoost
            || hasOffer_ != MetaOffersController.Instance.ShouldShowFeatureOffer("miniEvents")) OnAdBoosted();
        // Asked on every tick, as the comparison above says nothing about clips. It comes after
        // OnAdBoosted, so a button that has just appeared gets its state in the same tick.
        UpdateAdState();
        AdBoostTimer.Text = $"{Data.boostData.adBoostMultiplier}× · {LobbyCard.TimeText(MiniEvent.BoostSecondsLeft)}";
    }

    private void OnChanged()
    {
        // Once the event is over nothing is redrawn; the next tick closes the popup.
        if (IsRunning && MiniEvent.IsMiniEventRunning) Refresh(MiniEvent.IsMetaOfferCompletion ? metaOfferProgressDuration : FillTime);
    }

    private void Refresh(float speed)
    {
        Header.UpdateTokenAndRefresh(MiniEvent.Theme.Title);
        (EventBg.Art, ProgressBarEventKeyIcon.Art, BonusAdMiniEventIcon.Art, IAPEventIcon.Art) =
            (MiniEvent.Theme.Scene, MiniEvent.Theme.Key, MiniEvent.Theme.Key, MiniEvent.Theme.Key);
        // With 30 keys and the next reward at 50 this reads "30 / 50". While a reward waits to be
        // collected, or when none is left, only the number of keys stands there.
        CurrentMilestone.Text = MiniEvent.GetMilestoneReward() is { } next && !MiniEvent.claimableState
            ? $"{Data.MilestoneProgression} / {next.Point}"
            : $"{Data.MilestoneProgression}";
        // The cards get the step's number rather than the step, because they compare it with the
        // number of collected rewards.
        Views.ShowEach(Enumerable.Range(0, MiniEvent.Steps.Count), milestoneInfoCards_, (step, card) => card.Show(step),
            () => Views.Copy(MilestoneCardTemplate, MilestoneProxy));
        if (speed == 0) ProgressBar.Value = WayTo(Data.MilestoneProgression);
        else ProgressBar.Run(WayTo(Data.MilestoneProgression), speed).CompleteWhenStopped();
        ShowTasks();
        // Goes through taskCards_ as well, so it follows ShowTasks, which fills that list.
        OnAdBoosted();
        // One button has two uses. CollectMilestoneReward branches on the same flag, so text and
        // action have to be changed together.
        CollectButton.Label!.UpdateTokenAndRefresh(MiniEvent.claimableState ? "PASS_COLLECT_ONE" : "PLAY_NOW_TOKEN");
        RetryLayer.SetActive(MiniEvent.HasFailed);
        if (MiniEvent.HasFailed)
        {
            FailedText.UpdateTokenAndRefresh(MiniEvent.Failure);
            // The server is asked again by itself; whoever doesn't want to wait for that can press the button.
            Utils.HideSpinner(RetryBtn.Object);
        }
        // After a failure the retry layer stands in for the tasks and the main button; OnAdBoosted
        // hides the boosts on the same condition.
        MiniEventTaskViewProxy.SetActive(!MiniEvent.HasFailed);
        CollectButton.Object.SetActive(!MiniEvent.HasFailed);
    }

    /// <summary>
    /// Asks for the event again unless the player is offline, in which case the offline popup is
    /// all that happens. Nothing is redrawn here: that is left to OnChanged.
    /// </summary>
    private async Task RetryMiniEvents()
    {
        SoundManager.Instance.PlayClickSound();
        if (!Utils.CheckAndShowOfflinePopup()) await Utils.SpinUntil(RetryBtn.Object, MiniEvent.GetMiniEvents());
    }

    /// <summary>
    /// How much of the progress bar a number of keys fills, from 0 to 1. Rewards stand at equal distances, however many keys there are between them.
    /// </summary>
    private static float WayTo(int keys)
    {
        // Counts the steps already reached and remembers the keys of the last one. TakeWhile stops
        // at the first step that is too far, so the steps must be sorted by rising Point.
        var (place, before) = (0, 0);
        foreach (var step in MiniEvent.Steps.TakeWhile(step => step.Point <= keys)) (place, before) = (place + 1, step.Point);
        // The share of the way from the last reached step to the next. The next Point is greater
        // than keys, and keys is at least before, so the divisor is positive; the cast keeps the
        // division from being cut to whole numbers. With all steps reached, .5 fills the last
        // half.
        var part = place == MiniEvent.Steps.Count ? .5f : (float)(keys - before) / (MiniEvent.Steps[place].Point - before);
        // A reward stands in the middle of its equal section, so the first has only half a section
        // before it. With steps at 10, 30 and 60, 5 keys give .25 / 3, 10 give .5 / 3, 20 give 1 /
        // 3 and 60 give 3 / 3.
        return (place == 0 ? part / 2 : place - .5f + part) / MiniEvent.Steps.Count;
    }

    private void ShowTasks() =>
        Views.ShowEach(Data.taskData, taskCards_, (task, card) => card.Init(task), () => Views.Copy(MiniEventTaskCardTemplate, MiniEventTaskViewProxy));

    /// <summary>Offers the next boost: first for clips, then for cash. Whoever has enough keys for the last reward is offered none.</summary>
    private void OnAdBoosted()
    {
        var (mayEarn, boost) = (Data.MilestoneProgression < MiniEvent.GetFinalChestReward().Point, Data.boostData);
        // With a threshold of 2, the first two boosts cost a clip each. From then on cash is
        // asked, until cashBoosterThreshold is reached too and no boost is offered any more.
        var clips = boost.adBoosterUseCount < boost.adsBoosterThreshold;
        boostOn.SetActive(MiniEvent.IsBoosted);
        hasTimeToBoost_ = HasTimeToBoost;
        AdBoostButton.SetActive(mayEarn && !MiniEvent.IsBoosted && hasTimeToBoost_ && clips);
        CashBoost.SetActive(mayEarn && !MiniEvent.IsBoosted && hasTimeToBoost_ && !clips && boost.cashBoosterUseCount < boost.cashBoosterThreshold);
        // Bonus clips bring keys of their own, so neither a running boost nor the time left
        // matters here.
        BonusAdButton.SetActive(mayEarn && MiniEvent.BonusClipsLeft > 0);
        // An offer of the event takes the place of its own pack, and a reward that waits comes first.
        hasOffer_ = MetaOffersController.Instance.ShouldShowFeatureOffer("miniEvents");
        OfferCard.SetActive(!MiniEvent.claimableState);
        BuyButton.Object.SetActive(mayEarn && MiniEvent.Pack != null && !hasOffer_ && !MiniEvent.claimableState);
        // Filled even while the button is hidden. Pressed is assigned, not added to, so that
        // repeated redrawing doesn't count one press several times.
        if (MiniEvent.Pack is { } pack)
        {
            BuyButton.Set(pack.pkgId, pack.prices, "miniEventTaskPopup");
            BuyButton.Pressed = () => MiniEventController.Count("button", "", pack.pkgId);
            CollectibleText.Text = $"+{pack.progressCount}";
        }
        // Reads back which buttons were switched on above, so it must stay behind them. The frame
        // around them goes when none is left.
        Boosts.SetActive(!MiniEvent.HasFailed
            && (boostOn.ActiveSelf || AdBoostButton.ActiveSelf || CashBoost.ActiveSelf || BonusAdButton.ActiveSelf || BuyButton.Object.ActiveSelf));
        BoostText.Text = BoostOffer;
        CashBoost.GetComponent<Button>()!.Label!.UpdateTextAndRefresh(BoostOffer);
        CashBoostPrice.Text = $"{boost.cashCost}";
        BonusAdPoints.Text = $"{Data.bonusTaskData?.bonusPoints}x";
        BonusAdText.UpdateTokenAndRefresh("ADS_LEFT_TOKEN", ("NUM", $"{MiniEvent.BonusClipsLeft}"));
        // The cards show their keys with the boost included and have to follow when it begins or
        // ends.
        foreach (var task in taskCards_) task.OnAdBoostStateChange(MiniEvent.IsBoosted);
    }

    /// <summary>Shows whether there is a clip: one may be there only now and then.</summary>
    private void UpdateAdState()
    {
        // A missing clip makes the button unusable but doesn't hide it; whether it's visible is
        // decided in OnAdBoosted.
        AdBoostButton.GetComponent<Button>()!.Interactable = AdsController.Instance.IsVideoAvailable(AdsController.RewardedPlacements.MINI_EVENT);
        BonusAdButton.GetComponent<Button>()!.Interactable = AdsController.Instance.IsVideoAvailable(AdsController.RewardedPlacements.MINI_EVENT_BONUS_ADS);
    }

    private static string BoostOffer => $"{Data.boostData.adBoostMultiplier}× · {Utils.FormatOneTime(Data.boostData.boosterTimerInSec)}";

    private void OnBoostClicked()
    {
        SoundManager.Instance.PlayClickSound();
        MiniEventController.Count("button", "double_up", "ads");
        MiniEvent.TriggerAd();
    }

    private void OnBonusAdsClicked()
    {
        SoundManager.Instance.PlayClickSound();
        MiniEventController.Count("button", "bonus_ad_watch");
        MiniEvent.TriggerBonusAd();
    }

    private async Task OnCashBoostClicked(Button button)
    {
        SoundManager.Instance.PlayClickSound();
        MiniEventController.Count("button", "double_up", "cash");
        await MiniEvent.GetBoosterOnCash(button);
    }

    /// <summary>
    /// Collects the waiting reward, or, when none waits, closes the popup and leads to the choice
    /// of an online game.
    /// </summary>
    private async Task CollectMilestoneReward(Button button)
    {
        if (!MiniEvent.claimableState)
        {
            SoundManager.Instance.PlayClickSound();
            Hide();
            ActionShowOnlineGamePopup.CreateOnline(GameType.NONE, RuleType.NONE).RunAction();
            return;
        }
        // Collected is also the index of the next reward: with 2 collected, the third card, at
        // index 2, is where the reward comes from. The card is looked up before the call, while
        // the count is still the old one.
        await MiniEvent.CollectMilestoneReward(button, milestoneInfoCards_[MiniEvent.Collected].Frame);
        // Only the chest ends the event for the player; after other rewards the popup stays open.
        if (Data.isChestCollected) Hide();
    }

    private void OnInfoButtonClicked()
    {
        SoundManager.Instance.PlayClickSound();
        MiniEventController.Count("button", "info");
        ActionShowPopup.Create(POPUPS.MINI_EVENT_RULES_INFO).RunAction();
    }
}

/// <summary>One of the rewards on the way to the mini event's chest.</summary>
public sealed class MiniEventMilestoneCard : Component
{
    [Bound] private Picture Icon = null!;
    [Bound] private Label TaskValue = null!, RewardIndex = null!;
    [Bound] private SceneObject CollectedLayer = null!;
    private MiniEventStep step_ = null!;

    public void Show(int milestone)
    {
        var (events, looks) = (MiniEventController.Instance, GetComponent<Looks>()!);
        step_ = events.Steps[milestone];
        // Of several things the card shows the first that isn't money.
        var look = RewardRendererHelper.GetRenderValues(step_.Items.MaxBy(reward => reward.IsMoney ? 0 : 1)!);
        (Icon.Art, TaskValue.Text, RewardIndex.Text) = (look.Art, look.Text, $"{step_.Point}");
        // With 2 collected, the cards 0 and 1 are marked as collected, and card 2 is "ready" if
        // its keys are complete. Later cards have neither look.
        CollectedLayer.SetActive(milestone < events.Collected);
        looks.Set("collected", milestone < events.Collected);
        looks.Set("ready", milestone == events.Collected && events.claimableState);
    }

    private void OnPressed()
    {
        // Steps are records: this compares the Point and whether both hold the same Items list
        // object.
        MiniEventController.Count("button", step_ == MiniEventController.Instance.GetFinalChestReward() ? "chest" : "milestone");
        // The click is heard only when no preview opens.
        if (!RewardPreviewHandler.TryShowPreviewSequence([.. step_.Items], 0)) SoundManager.Instance.PlayClickSound();
    }
}

/// <summary>A task that brings keys each time that it's done.</summary>
public sealed class MiniEventTaskCard : Component
{
    [Bound] private Picture TaskIcon = null!, eventKeyIcon = null!;
    [Bound] private Label taskName = null!, point = null!;
    private MiniEventTaskData taskData_ = null!;

    public void Init(MiniEventTaskData task)
    {
        // Has to be set before OnAdBoostStateChange is called below, which reads the points from
        // it.
        taskData_ = task;
        // "win_game"
        TaskIcon.Art = TaskIconCatalog.GetSprite(task.id.Split('_')[0]);
        TaskNameFormatter.UpdateTextAndRefresh(taskName, TaskNameFormatter.Choose(task.taskName));
        eventKeyIcon.Art = MiniEventController.Instance.Theme.Key;
        OnAdBoostStateChange(MiniEventController.Instance.IsBoosted);
    }

    /// <summary>
    /// Reckons from the task's own points each time, so repeated calls don't multiply twice: 3
    /// points and a multiplier of 2 give "6x", and "3x" again after the boost.
    /// </summary>
    public void OnAdBoostStateChange(bool isBoosted)
    {
        point.Text = $"{taskData_.point * (isBoosted ? MiniEventController.Instance.Data.boostData.adBoostMultiplier : 1)}x";
        GetComponent<Looks>()!.Set("boosted", isBoosted);
    }

    private void OnPressed()
    {
        SoundManager.Instance.PlayClickSound();
        PopupController.Instance.HidePopup(POPUPS.MINI_EVENT_TASK_POPUP);
        ActionShowOnlineGamePopup.CreateOnline(GameType.NONE, RuleType.NONE).RunAction();
    }
}
