namespace Duzu;

/// <summary>The day's tasks, and the chest to which their points lead. At a table only the tasks are there.</summary>
public sealed class DailyChallengePopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float Between = .15f, FillTime = .6f;

    [Bound] private SceneObject Tasks = null!;
    [Bound] private DailyTaskCard Task = null!;
    [Bound(Optional = true)] private Label? RefreshTimer = null;
    [Bound(Optional = true)] private DailyMilestone? Milestone = null;

    private readonly List<DailyTaskCard> cards_ = [];
    /// <summary>Rewards on their way; until they arrive, all stands still.</summary>
    private int flying_;
    private bool wasOpen_;

    private static DailyChallengeController Challenge => DailyChallengeController.Instance;

    public void OnPopupEnable()
    {
        Challenge.Changed += OnChanged;
        flying_ = 0;
        TW.StatsController.CountV2("popup", 1, "daily_challenges", Challenge.GetPopupTrackingSource(), "open");
        Refresh();
        ShowCards();
        Schedule(ShowTime, 0, 1);
        if (Milestone == null || DuzuCache.dailyChallengeInfoShown) return;
        DuzuCache.dailyChallengeInfoShown = true;
        ActionShowPopup.Create(POPUPS.DAILY_CHALLENGE_RULES_POPUP).RunAction();
    }

    public void OnPopupDisable()
    {
        TW.StatsController.CountV2("popup", 1, "daily_challenges", Challenge.GetPopupTrackingSource(), "close");
        CancelAll();
        if (DailyChallengeController.NullableInstance is { } challenge) challenge.Changed -= OnChanged;
    }

    private void ShowTime()
    {
        Milestone?.ShowTime();
        RefreshTimer?.UpdateTokenAndRefresh("DAILY_NEW_IN", new Dictionary<string, string> { ["TIME"] = LobbyCard.TimeText(Challenge.SecondsLeft) });
    }

    private void OnChanged()
    {
        if (flying_ == 0 && IsRunning) Refresh();
    }

    private void Refresh()
    {
        while (cards_.Count < Challenge.Data.tasks.Length) cards_.Add(Views.Copy(Task, Tasks));
        for (var i = 0; i < cards_.Count; i++)
        {
            cards_[i].Object.SetActive(i < Challenge.Data.tasks.Length);
            if (i < Challenge.Data.tasks.Length) ShowTask(i);
        }
        Milestone?.UpdateMilestoneProgressUI(0);
        ShowTime();
    }

    /// <summary>Another task comes in from the side.</summary>
    private void ShowTask(int bucket)
    {
        var card = cards_[bucket];
        var isNew = card.TaskId > 0 && card.TaskId != Challenge.Data.tasks[bucket].taskID;
        card.Show(bucket);
        if (isNew) card.SlideIn(0);
    }

    /// <summary>The first time one after the other, later all at once.</summary>
    private void ShowCards()
    {
        foreach (var (i, card) in cards_.Index()) card.SlideIn(wasOpen_ ? 0 : i * Between);
        wasOpen_ = true;
    }

    /// <summary>Its coins fly already; the stars follow, and then the card turns over.</summary>
    internal void OnTaskRewardSuccess(DailyTaskCard card, Frame star)
    {
        flying_++;
        void Arrive()
        {
            flying_--;
            if (!IsRunning) return;
            Milestone?.UpdateMilestoneProgressUI(FillTime);
            card.Flip();
        }
        if (Milestone != null) ActionFlyDailyChallengeReward.Create(star, Milestone.Star, Arrive).RunAction();
        else Arrive();
    }
}

/// <summary>One of the things to which the points lead.</summary>
public sealed class DailyPrize : Component
{
    [Bound] private Picture Icon = null!;
    [Bound] private Label Amount = null!;
    private TokkaraPassReward reward_ = null!;

    public void Show(TokkaraPassReward reward)
    {
        reward_ = reward;
        var look = RewardRendererHelper.GetRenderValues(reward);
        Icon.Art = look.Art;
        if (look.Text.Length > 0 || look.Token.Length == 0) Amount.UpdateTextAndRefresh(look.Text);
        else Amount.UpdateTokenAndRefresh(look.Token);
    }

    private void OnPressed()
    {
        if (!RewardPreviewHandler.TryShowPreview(reward_)) SoundManager.Instance.PlayClickSound();
    }
}
