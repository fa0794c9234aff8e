/*
 * Shows the running mini event: its rewards along a bar, its tasks, and the ways to a boost or to
 * more keys. While open, the popup listens to Changed and draws itself anew from the controller's
 * data, and a timer renews the times each second and closes it when the event stops. Buttons send
 * their requests through the controller or the reward collection, and the answers come back by way
 * of Take and Changed. Cards are copied from a template and used again, so Show or Init must fill
 * them before they can be pressed.
 */
namespace Duzu;

/// <summary>The mini event: what brings keys, and the way on which they lead from reward to reward.</summary>
public sealed class MiniEventTaskPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float FillTime = .6f;

    [Bound] private Label Header = null!, TimerText = null!, CurrentMilestone = null!, AdBoostTimer = null!, BoostText = null!, CashBoostPrice = null!, BonusAdPoints = null!;
    [Bound] private Picture EventBg = null!, EventKeyIcon = null!, BonusAdIcon = null!;
    [Bound] private ProgressBar ProgressBar = null!;
    [Bound] private SceneObject Milestones = null!, Tasks = null!, Boosts = null!, BoostOn = null!, AdsBoost = null!, CashBoost = null!, BonusAd = null!;
    [Bound] private MiniEventMilestoneCard Milestone = null!;
    [Bound] private MiniEventTaskCard TaskCard = null!;
    [Bound] private Button CollectButton = null!;

    /// <summary>
    /// Cards are added but not removed; spare ones are hidden. Card i belongs to reward i, which
    /// collecting relies on to find the right frame.
    /// </summary>
    private readonly List<MiniEventMilestoneCard> milestones_ = [];
    private readonly List<MiniEventTaskCard> tasks_ = [];

    private static MiniEventController MiniEvent => MiniEventController.Instance;
    private static MiniEventsData Data => MiniEvent.Data;

    public void OnPopupEnable()
    {
        MiniEvent.Changed += OnChanged;
        MiniEventController.Count("popup", "show", "events_main");
        // Speed 0 puts the bar in place at once; later changes let it run there over FillTime.
        Refresh(0);
        Schedule(ShowTime, 0, 1);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        // The controller may already be gone, hence the check. Without this step a closed popup
        // would still be called at each change.
        if (MiniEventController.NullableInstance is { } events) events.Changed -= OnChanged;
    }

    private void ShowTime()
    {
        // The clock ends an event without raising Changed, so the end has to be looked for here.
        if (!MiniEvent.IsMiniEventRunning)
        {
            Hide();
            return;
        }
        TimerText.Text = LobbyCard.TimeText(MiniEvent.SecondsLeft);
        // A boost runs out by the clock too. Comparing with what is on screen redraws the boosts
        // only when one starts or stops.
        if (BoostOn.ActiveSelf != MiniEvent.IsBoosted) ShowBoosts();
        AdBoostTimer.Text = $"{Data.boostData.adBoostMultiplier}× · {Utils.FormatTwoTime(MiniEvent.BoostSecondsLeft)}";
    }

    private void OnChanged()
    {
        // When the event no longer runs nothing is drawn, and ShowTime closes the popup.
        if (IsRunning && MiniEvent.IsMiniEventRunning) Refresh(FillTime);
    }

    private void Refresh(float speed)
    {
        Header.UpdateTokenAndRefresh(MiniEvent.Theme.Title);
        (EventBg.Art, EventKeyIcon.Art, BonusAdIcon.Art) = (MiniEvent.Theme.Scene, MiniEvent.Theme.Key, MiniEvent.Theme.Key);
        CurrentMilestone.Text = $"{Data.MilestoneProgression}";
        while (milestones_.Count < Data.Rewards.Length) milestones_.Add(Views.Copy(Milestone, Milestones));
        // Goes over the cards rather than the rewards, so that cards left from a longer event are
        // hidden.
        for (var i = 0; i < milestones_.Count; i++)
        {
            milestones_[i].Object.SetActive(i < Data.Rewards.Length);
            if (i < Data.Rewards.Length) milestones_[i].Show(i);
        }
        if (speed == 0) ProgressBar.Value = WayTo(Data.MilestoneProgression);
        else ProgressBar.Run(WayTo(Data.MilestoneProgression), speed).CompleteWhenStopped();
        ShowTasks();
        ShowBoosts();
        // One button has two uses; CollectMilestoneReward tests HasReward again to choose between
        // them.
        CollectButton.Label!.UpdateTokenAndRefresh(Data.HasReward ? "PASS_COLLECT_ONE" : "PLAY_NOW_TOKEN");
    }

    /// <summary>Rewards stand at equal distances, however many keys there are between them.</summary>
    private static float WayTo(int keys)
    {
        // Reward i stands at (i + .5) / count. With rewards at 10, 30 and 60 keys, 20 keys have
        // passed one and are halfway to the next: (1 - .5 + .5) / 3, a third of the bar. 5 keys
        // are halfway to the first, which is only half a step away: .25 / 3.
        var (place, before) = (0, 0);
        // Stops at the first reward not reached, so points must be in rising order.
        foreach (var reward in Data.Rewards.TakeWhile(reward => reward.point <= keys)) (place, before) = (place + 1, reward.point);
        // The next point is above keys and the last one passed is not, so the divisor is above 0.
        // After the final reward, half a step fills the bar to exactly 1.
        var part = place == Data.Rewards.Length ? .5f : (float)(keys - before) / (Data.Rewards[place].point - before);
        return (place == 0 ? part / 2 : place - .5f + part) / Data.Rewards.Length;
    }

    private void ShowTasks()
    {
        while (tasks_.Count < Data.taskData.Length) tasks_.Add(Views.Copy(TaskCard, Tasks));
        for (var i = 0; i < tasks_.Count; i++)
        {
            tasks_[i].Object.SetActive(i < Data.taskData.Length);
            if (i < Data.taskData.Length) tasks_[i].Init(Data.taskData[i]);
        }
    }

    /// <summary>First clips, then cash; with all keys there are there is no use for more.</summary>
    private void ShowBoosts()
    {
        var mayEarn = Data.MilestoneProgression < Data.Rewards[^1].point;
        var clips = Data.boostData.adsLeft > 0;
        BoostOn.SetActive(MiniEvent.IsBoosted);
        AdsBoost.SetActive(mayEarn && !MiniEvent.IsBoosted && clips);
        // Cash is offered only when no clips are left, and a cost of 0 means no offer.
        CashBoost.SetActive(mayEarn && !MiniEvent.IsBoosted && !clips && Data.boostData.cashCost > 0);
        BonusAd.SetActive(mayEarn && Data.bonusAdsLeft > 0);
        // Reads what the four calls above have just set, so it must follow them.
        Boosts.SetActive(BoostOn.ActiveSelf || AdsBoost.ActiveSelf || CashBoost.ActiveSelf || BonusAd.ActiveSelf);
        BoostText.Text = BoostOffer;
        CashBoost.GetComponent<Button>()!.Label!.UpdateTextAndRefresh(BoostOffer);
        CashBoostPrice.Text = $"{Data.boostData.cashCost}";
        BonusAdPoints.Text = $"+{Data.bonusPoints}";
        // Init has done this in a full refresh, but ShowTime calls this method alone, and the
        // points on the cards must change with the boost.
        foreach (var task in tasks_) task.OnAdBoostStateChange(MiniEvent.IsBoosted);
    }

    /// <summary>
    /// The formatter takes seconds: 10 minutes are passed as 600.
    /// </summary>
    private static string BoostOffer => $"{Data.boostData.adBoostMultiplier}× · {Utils.FormatOneTime(60 * Data.boostData.minutes)}";

    private void OnBoostClicked(Button button) => Watch(button, "mini_event_boost", forKeys: false);
    private void OnBonusAdsClicked(Button button) => Watch(button, "mini_events_bonus_ads", forKeys: true);

    private static void Watch(Button button, string placement, bool forKeys)
    {
        SoundManager.Instance.PlayClickSound();
        // Made before the clip starts, so it names the event that was on screen at the press even
        // if Data changes meanwhile. It is sent only from the video's callback.
        var request = new MiniEventBonus { eventId = Data.eventId, forKeys = forKeys };
        AdsController.Instance.ShowRewardedVideo(placement, () => Log.Watch(MiniEvent.Ask(button, "/user/watchedForMiniEvents", request)));
    }

    private async Task OnCashBoostClicked(Button button)
    {
        SoundManager.Instance.PlayClickSound();
        MiniEventController.Count("button", "double_up", "cash");
        // Read once, so that the check, the popup and the request all speak of the same sum.
        var cost = Data.boostData.cashCost;
        if (UserController.Instance.IsInsufficientCurrency("cash", cost)) ActionShowInsufficientFundsPopup.Create("cash", cost, true, "Mini_Event_Cash_Boost").RunAction();
        else await MiniEvent.Ask(button, "/user/buyMiniEventsBooster", new MiniEventBonus { eventId = Data.eventId, cash = cost });
    }

    private async Task CollectMilestoneReward(Button button)
    {
        // With nothing to collect, the button means play: the popup closes, and the choice of
        // games opens unless a game is already on.
        if (!Data.HasReward)
        {
            SoundManager.Instance.PlayClickSound();
            Hide();
            if (!GameController.Instance.IsActive()) ActionShowOnlineGamePopup.CreateOnline(GameType.NONE, RuleType.NONE).RunAction();
            return;
        }
        MiniEventController.Count("button", Data.CurrentMilestone == Data.Rewards.Length - 1 ? "grand_reward_collect" : "milestone_reward_collect");
        var request = new MiniEventRequest { eventId = Data.eventId, milestone = Data.CurrentMilestone };
        // CurrentMilestone is the index of the reward to collect. The frame is looked up before
        // the answer is taken, since new data may move the index on.
        var answer = await InGameRewardCollectionController.Instance.Collect<MiniEventAnswer>("miniEvent", button, "/user/collectMiniEventsMilestoneReward", request, milestones_[Data.CurrentMilestone].Frame, closes: false);
        // Without an answer there is no data to take, so the event is asked for afresh.
        if (answer == null) await MiniEvent.Refresh();
        else MiniEvent.Take(answer.miniEventsData);
        // Looks at the data just taken: with the chest collected there is nothing left to win
        // here.
        if (Data.isChestCollected) Hide();
    }

    private void OnInfoButtonClicked()
    {
        SoundManager.Instance.PlayClickSound();
        MiniEventController.Count("button", "info");
        ActionShowPopup.Create(POPUPS.MINI_EVENT_RULES_INFO).RunAction();
    }
}

/// <summary>One of the rewards on the way.</summary>
public sealed class MiniEventMilestoneCard : Component
{
    [Bound] private Picture Icon = null!;
    [Bound] private Label TaskValue = null!, RewardIndex = null!;
    [Bound] private SceneObject CollectedLayer = null!;
    /// <summary>
    /// Kept by Show so that a press can preview all the rewards, not just the one pictured.
    /// </summary>
    private JSONNode reward_ = JSONNode.None;

    public void Show(int milestone)
    {
        var (data, looks) = (MiniEventController.Instance.Data, GetComponent<Looks>()!);
        reward_ = data.Rewards[milestone].reward;
        // Money is known: of several things it's the last to be shown.
        var look = RewardRendererHelper.GetRenderValues(TokkaraPassReward.DeserializeBulk(reward_).MaxBy(reward => reward.type is TokkaraPassReward.RewardType.coins or TokkaraPassReward.RewardType.cash ? 0 : 1)!);
        (Icon.Art, TaskValue.Text, RewardIndex.Text) = (look.Art, look.Text, $"{data.Rewards[milestone].point}");
        // With CurrentMilestone at 2, cards 0 and 1 are collected, and card 2 is ready if
        // HasReward is true.
        CollectedLayer.SetActive(milestone < data.CurrentMilestone);
        looks.Set("collected", milestone < data.CurrentMilestone);
        looks.Set("ready", milestone == data.CurrentMilestone && data.HasReward);
    }

    private void OnPressed()
    {
        var rewards = TokkaraPassReward.DeserializeBulk(reward_);
        // The preview starts from the first reward, whereas the picture prefers one that isn't
        // money. The click is played only when no preview opens.
        if (!RewardPreviewHandler.TryShowPreview(rewards[0], rewards)) SoundManager.Instance.PlayClickSound();
    }
}

/// <summary>What brings keys, each time that it's done.</summary>
public sealed class MiniEventTaskCard : Component
{
    [Bound] private Picture TaskIcon = null!, KeyIcon = null!;
    [Bound] private Label TaskName = null!, Condition = null!, ProgressCount = null!, Point = null!;
    [Bound] private SceneObject Progress = null!;
    [Bound] private ProgressBar Bar = null!;
    /// <summary>
    /// Set by Init, which must run before a boost change or a press.
    /// </summary>
    private MiniEventTaskData task_ = null!;

    public void Init(MiniEventTaskData task)
    {
        task_ = task;
        TaskIcon.Art = PlayedTask.ArtOf(task);
        TaskName.UpdateTokenAndRefresh(PlayedTask.TokenOf(task), PlayedTask.ArgsOf(task));
        var condition = PlayedTask.ConditionsOf(task);
        Condition.UpdateTextAndRefresh(condition);
        Condition.Object.SetActive(condition.Length > 0);
        // A task done in a single step needs no count.
        Progress.SetActive(task.quantity > 1);
        (Bar.Max, Bar.Value, ProgressCount.Text) = (task.quantity, task.progress, $"{task.progress} / {task.quantity}");
        KeyIcon.Art = MiniEventController.Instance.Theme.Key;
        // Writes the points as well, so it has to come after task_ is set.
        OnAdBoostStateChange(MiniEventController.Instance.IsBoosted);
    }

    public void OnAdBoostStateChange(bool isBoosted)
    {
        // A task worth 5 keys shows +10 under a boost of 2.
        Point.Text = $"+{task_.point * (isBoosted ? MiniEventController.Instance.Data.boostData.adBoostMultiplier : 1)}";
        GetComponent<Looks>()!.Set("boosted", isBoosted);
    }

    private void OnPressed()
    {
        SoundManager.Instance.PlayClickSound();
        PopupController.Instance.HidePopup(POPUPS.MINI_EVENT_TASK_POPUP);
        // The game opens with the task's own mode, players and lowest bet. During a game, a press
        // only closes the popup.
        if (!GameController.Instance.IsActive()) ActionShowOnlineGamePopup.Create(task_.mode, task_.playerNum, task_.minBet).RunAction();
    }
}
