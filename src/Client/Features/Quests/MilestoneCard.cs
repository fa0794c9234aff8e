namespace Duzu;

/// <summary>The tasks of a milestone, and what all of them bring or, before it opens, when that will be.</summary>
public sealed class MilestoneCard : Component
{
    private const float SlideTime = .3f, DropTime = 1;

    [Bound] private Label MilestoneName = null!, Note = null!, LockText = null!, LockNote = null!, ReducedTime = null!;
    [Bound] private Picture LockIcon = null!;
    [Bound] private SceneObject TaskLayer = null!, LockLayer = null!, ForAll = null!;
    [Bound] private Frame Content = null!;
    [Bound] private MilestoneTask Task = null!;
    [Bound] private QuestPrize PrizeCell = null!;
    [Bound] private Button UnlockNowBtn = null!, AdsButton = null!, CashButton = null!;
    [Bound] private Label UnlockCash = null!, CashOptionAmount = null!;

    private readonly List<MilestoneTask> tasks_ = [];
    private readonly List<QuestPrize> prizes_ = [];
    private EventMilestone? milestone_;

    private static QuestController Quest => QuestController.Instance;

    public void UpdateValues(EventMilestone milestone)
    {
        // The same one is another object after each answer.
        if (milestone_ != null && milestone_.Id != milestone.Id) SlideIn(milestone_.Id < milestone.Id ? 1 : -1);
        milestone_ = milestone;
        var hasBegun = Quest.Event.HasUnlocked;
        MilestoneName.UpdateTokenAndRefresh("QUEST_MILESTONE", new Dictionary<string, string> { ["NUM"] = $"{milestone.Id}" });
        MilestoneName.Object.SetActive(hasBegun);
        LockIcon.Art = hasBegun ? "Art/lock" : "Art/mascot-wave";
        TaskLayer.SetActive(milestone.IsAvailable);
        LockLayer.SetActive(!milestone.IsAvailable);
        if (milestone.IsAvailable) Fill(tasks_, Task, TaskLayer, milestone.Tasks, (row, task) => row.Initialize(milestone, task));
        var rewards = RewardsResolver.MergeWithFallbackHandling([.. milestone.Reward.Items]).Select(reward => (Reward: reward, OfPass: false)).Concat(Quest.IsEligibleForEventPass ? milestone.PassReward.Items.Select(reward => (Reward: reward, OfPass: true)) : []).ToArray();
        ForAll.SetActive(hasBegun && milestone.IsAvailable);
        Fill(prizes_, PrizeCell, ForAll, rewards, (cell, prize) => cell.Init(prize.Reward, prize.OfPass, prize.OfPass ? milestone.PassReward.HasCollected : milestone.Reward.HasCollected));
        ShowUnlock(milestone);
        ShowTime();
    }

    private static void Fill<TRow, T>(List<TRow> rows, TRow template, SceneObject parent, IReadOnlyList<T> items, Action<TRow, T> show) where TRow : Component
    {
        while (rows.Count < items.Count) rows.Add(Views.Copy(template, parent));
        for (var i = 0; i < rows.Count; i++)
        {
            rows[i].Object.SetActive(i < items.Count);
            if (i < items.Count) show(rows[i], items[i]);
        }
    }

    private void SlideIn(int side)
    {
        Content.AnchoredPosition = new(side * Frame.Width, 0);
        Content.MoveAnchored(default, SlideTime).Ease(Ease.OutCubic).CompleteWhenStopped();
    }

    private static Dictionary<string, string> Time(long milliseconds) => new() { ["TIME"] = LobbyCard.TimeText(Math.Max(0, milliseconds) / 1000) };

    public void ShowTime()
    {
        if (milestone_ is not { } milestone) return;
        var isNoted = milestone.IsAvailable && Quest.Event.Next is { } next && Quest.GetTimeLeftForStart(next) > 0;
        Note.Object.SetActive(isNoted);
        if (isNoted) Note.UpdateTokenAndRefresh("QUEST_NEXT_IN", Time(Quest.GetTimeLeftForStart(Quest.Event.Next!)));
        if (milestone.IsAvailable) return;
        if (!Quest.Event.HasUnlocked)
        {
            LockText.UpdateTokenAndRefresh(Quest.Event.Config.name);
            LockNote.UpdateTokenAndRefresh(Quest.Event.Config.description);
            return;
        }
        var left = Quest.GetTimeLeftForStart(milestone);
        if (left > 0) LockText.UpdateTokenAndRefresh("QUEST_OPENS_IN", Time(left));
        else LockText.UpdateTokenAndRefresh("QUEST_OPENS_AFTER", new Dictionary<string, string> { ["NUM"] = $"{milestone.Id - 1}" });
        LockNote.UpdateTokenAndRefresh("QUEST_OPENS_INFO");
        ShowEarlyUnlock(milestone, PurchaseType.ADS, AdsButton);
        ShowEarlyUnlock(milestone, PurchaseType.CASH, CashButton);
    }

    private void ShowUnlock(EventMilestone milestone)
    {
        var mayUnlock = Quest.Event.CanUnlock(milestone) && Quest.GetTimeLeftForStart(milestone) > 0;
        UnlockNowBtn.Object.SetActive(mayUnlock && milestone.Config.unlockValue > 0);
        UnlockCash.Text = $"{milestone.Config.unlockValue}";
        AdsButton.Object.SetActive(mayUnlock && Quest.CanShowEarlyUnlock(PurchaseType.ADS) && Quest.GetEarlyUnlockPack(milestone, PurchaseType.ADS) != null);
        var paid = Quest.GetEarlyUnlockPack(milestone, PurchaseType.CASH);
        CashButton.Object.SetActive(mayUnlock && Quest.CanShowEarlyUnlock(PurchaseType.CASH) && paid != null);
        CashOptionAmount.Text = $"{paid?.cost}";
    }

    /// <summary>By how much it brings the milestone closer or, after one, how long the next takes.</summary>
    private static void ShowEarlyUnlock(EventMilestone milestone, PurchaseType type, Button button)
    {
        if (Quest.GetEarlyUnlockPack(milestone, type) is not { } pack) return;
        var pause = Quest.GetEarlyCoolDownTimeLeft(type);
        button.Interactable = pause == 0;
        button.Label!.UpdateTextAndRefresh(pause == 0 ? "−" + Utils.FormatOneTime(pack.reduceDur) : Utils.FormatOneTime(pause / 1000));
    }

    private void OnUnlockNowClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "early_unlock", Quest.Event.Id, $"{milestone_!.Id}");
        ActionShowSkipPopup.Create(milestone_).RunAction();
    }

    private void OnClickAdsButton()
    {
        SoundManager.Instance.PlayClickSound();
        var (quest, milestone) = (Quest.Event.Id, milestone_!);
        TW.StatsController.CountV2("button", 1, "early_unlock_reduction_ads", quest, $"{milestone.Id}");
        var before = Quest.GetTimeLeftForStart(milestone);
        Quest.TryShowingEarlyUnlockAd(quest, milestone, () => AnimateUnlockTimeFrom(before, Quest.GetTimeLeftForStart(milestone)));
    }

    private void OnClickCashButton()
    {
        SoundManager.Instance.PlayClickSound();
        var (quest, milestone) = (Quest.Event.Id, milestone_!);
        if (Quest.GetEarlyUnlockPack(milestone, PurchaseType.CASH) is not { } pack) return;
        TW.StatsController.CountV2("button", 1, "early_unlock_reduction_cash", quest, $"{milestone.Id}");
        if (UserController.Instance.IsInsufficientCurrency("cash", pack.cost))
        {
            ActionShowInsufficientFundsPopup.Create("cash", pack.cost, false, "event_skip").RunAction();
            return;
        }
        void Count(string counter, string what) => TW.StatsController.CountV2(counter, 1, "confirm_early_unlock_reduction_cash", quest, $"{milestone.Id}", what);
        Count("popup", "");
        ActionShowGenericPopup.Create("CONFIRM_TOKEN", "REDUCE_TIME_DESC", () =>
        {
            Count("button", "buy");
            Log.Watch(Pay(quest, milestone));
        }, () => Count("button", "close"), "QUEST_PAY", "PASS_NOT_NOW", twoButtons: true, bodyArgs: new() { ["NUM"] = $"<sprite name=\"cash\"> {pack.cost}", ["TIME"] = Utils.FormatOneTime(pack.reduceDur) }).RunAction();
    }

    private async Task Pay(string quest, EventMilestone milestone)
    {
        var before = Quest.GetTimeLeftForStart(milestone);
        if (await Quest.OnEarlyUnlockMilestone(quest, milestone.Id, PurchaseType.CASH)) AnimateUnlockTimeFrom(before, Quest.GetTimeLeftForStart(milestone));
    }

    /// <summary>What was won drops onto the clock.</summary>
    private void AnimateUnlockTimeFrom(long before, long now)
    {
        if (before <= now || now <= 0 || !IsRunning) return;
        ReducedTime.Text = "−" + Utils.FormatOneTime((before - now) / 1000);
        ReducedTime.Object.SetActive(true);
        ReducedTime.Frame.Scale = new(.6f);
        new Sequence().Append(ReducedTime.Frame.Scale(1.4f, SlideTime).Ease(Ease.OutBack)).Append(ReducedTime.Frame.Scale(0, DropTime).Ease(Ease.InBack)).Target(ReducedTime.Object).OnKill(() => { if (ReducedTime.Exists()) ReducedTime.Object.SetActive(false); });
    }
}

/// <summary>One task: how far it has come, and what it brings. Pressed, it's collected, or leads to where it can be done.</summary>
public sealed class MilestoneTask : Component
{
    [Bound] private Picture TaskIcon = null!, RewardImg = null!;
    [Bound] private Label Description = null!, Added = null!, ProgressString = null!, RewardAmount = null!;
    [Bound] private ProgressBar Bar = null!;
    [Bound] private Looks Prize = null!;
    [Bound] private SceneObject CompleteLayer = null!, SkipButton = null!;
    private EventMilestone milestone_ = null!;
    private EventTask task_ = null!;
    private bool isAfterGame_;

    public void Initialize(EventMilestone milestone, EventTask task)
    {
        (milestone_, task_) = (milestone, task);
        TaskIcon.Art = TaskIconCatalog.GetSprite(task.Config.taskIconKey);
        TaskNameFormatter.UpdateTextAndRefresh(Description, task.Text);
        Added.Text = "";
        (Bar.Max, Bar.Value) = (task.Target, Math.Min(task.Progress, task.Target));
        ProgressString.Text = $"{Bar.Value} / {task.Target}";
        if (task.Reward.Items.Count > 0 && RewardRendererHelper.GetRenderValues(task.Reward.Items[0]) is var reward) (RewardImg.Art, RewardAmount.Text) = (reward.Art, reward.Text);
        Prize.Set("ready", task.CanShowRedDot);
        Prize.Object.SetActive(!task.Reward.HasCollected);
        CompleteLayer.SetActive(task.Reward.HasCollected);
        GetComponent<Looks>()!.Set("ready", task.CanShowRedDot);
        SkipButton.SetActive(task.SkipValue > 0 && milestone.SkipsLeft > 0);
        GetComponent<Button>()!.Interactable = !task.Reward.HasCollected;
    }

    /// <summary>It tells what the game has added, and leads to the quest.</summary>
    public void ShowAfterGame(QuestGain gain)
    {
        isAfterGame_ = true;
        Initialize(gain.Milestone, gain.Task);
        Added.Text = $"+{gain.Added}";
        SkipButton.SetActive(false);
    }

    private void OnSkipPressed()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "skip_task_click", QuestController.Instance.Event.Id, $"{milestone_.Id}", "", task_.Id);
        ActionShowSkipPopup.Create(milestone_, task_).RunAction();
    }

    internal async Task Collect(Button button) => await QuestRewardGrantGratification.CollectTask(button, RewardImg.Frame, milestone_, task_);

    private async Task OnPressed(Button button)
    {
        if (task_.HasCompleted) await Collect(button);
        else
        {
            SoundManager.Instance.PlayClickSound();
            if (isAfterGame_) ActionShowQuestPopup.Create("result_screen").RunAction();
            else
            {
                TW.StatsController.CountV2("button", 1, "events_cta", QuestController.Instance.Event.Id, $"{milestone_.Id}", task_.Config.CTAType, task_.Id);
                ActionQuestCta.Create(task_.Config).RunAction();
            }
        }
    }
}
