using System.Collections;

namespace Duzu;

/// <summary>The day's tasks, and the chest to which their points lead. At a table only the tasks are there.</summary>
public sealed class DailyChallengePopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float taskSlideSpeed_ = .35f, cashCoinFlySpeed_ = .43f, RiseFrom = 500, AfterCoins = 1;
    private static readonly Ease taskEase_ = Ease.OutQuad;

    [Bound] private CanvasGroup allTaskCanvasGroup_ = null!;
    [Bound] private DailyTaskCard Task = null!;
    [Bound(Optional = true)] private Label? challengeRefreshTimerTxt_ = null;
    [Bound(Optional = true)] private DailyMilestone? milestone_ = null;

    private readonly List<DailyTaskCard> taskObjects_ = [];
    /// <summary>How many rewards are on their way; until they arrive, all stands still.</summary>
    private int flying_;
    private bool wasOpen_;

    private static DailyChallengeController Challenge => DailyChallengeController.Instance;
    private static bool IsGameScenePopup => SceneController.Instance.isGameScene();
    /// <summary>Whether a game has ended, and its result is still there.</summary>
    internal static bool IsPostGamePopup => IsGameScenePopup && !GameController.Instance.IsActive();
    /// <summary>Whether only the progress is shown: at a table nobody is led away.</summary>
    internal static bool IsProgressOnlyInGamePopup => IsGameScenePopup && !IsPostGamePopup;
    private bool IsMiniPopup => milestone_ == null;

    public void OnPopupEnable()
    {
        Follow(Challenge.Changed, OnChanged);
        flying_ = 0;
        TW.StatsController.CountV2("popup", 1, "daily_challenges", Challenge.GetPopupTrackingSource(), "open");
        TWLogger.LogAnalyticsEvent("daily_challenges_" + Challenge.GetPopupTrackingSource());
        Initialize();
        if (wasOpen_) DoTaskAnimation();
        else ShowFirstTimeTaskAnimations();
        wasOpen_ = true;
        Schedule(SetRefreshTimer, 0, 1);
        DuzuCache.dailyChallengeRedDot = false;
        if (IsMiniPopup || DuzuCache.dailyChallengeInfoShown) return;
        DuzuCache.dailyChallengeInfoShown = true;
        ActionShowPopup.Create(POPUPS.DAILY_CHALLENGE_RULES_POPUP).RunAction();
    }

    public void OnPopupDisable()
    {
        TW.StatsController.CountV2("popup", 1, "daily_challenges", Challenge.GetPopupTrackingSource(), "close");
        CancelAll();
        StopAllRoutines();
    }

    private void SetRefreshTimer()
    {
        foreach (var card in taskObjects_) card.UpdateTaskAdState(Challenge.IsAdAvailable);
        milestone_?.RefreshProgressResetTimer();
        challengeRefreshTimerTxt_?.UpdateTokenAndRefresh("DAILY_NEW_IN", ("TIME", LobbyCard.TimeText(Challenge.GetRefreshEndTime())));
    }

    private void OnChanged()
    {
        if (flying_ == 0 && IsRunning) Initialize();
    }

    private void Initialize()
    {
        Views.ShowEach(Enumerable.Range(0, Challenge.Data.tasks.Length), taskObjects_, OnNewTask, () => Views.Copy(Task, allTaskCanvasGroup_.Object));
        milestone_?.UpdateMilestoneProgressUI(0);
        SetRefreshTimer();
    }

    /// <summary>Brings another task in from the side.</summary>
    private void OnNewTask(int bucket, DailyTaskCard card)
    {
        if (card.TaskId > 0 && card.TaskId != Challenge.Data.tasks[bucket].taskID && IsRunning) card.OnNewTask(bucket, taskSlideSpeed_);
        else card.UpdateTaskObjectUI(bucket);
    }

    /// <summary>Brings the tasks in one after the other.</summary>
    private void ShowFirstTimeTaskAnimations()
    {
        const float seconds = taskSlideSpeed_ / 1.5f;
        foreach (var (i, card) in taskObjects_.Index()) card.SlideIn(seconds, .2f + i * seconds);
    }

    /// <summary>Lets the tasks rise together, each time that the popup opens but the first.</summary>
    private void DoTaskAnimation()
    {
        allTaskCanvasGroup_.Opacity = 0;
        allTaskCanvasGroup_.Fade(1, taskSlideSpeed_).CompleteWhenStopped();
        foreach (var card in taskObjects_) card.Rise(RiseFrom, taskSlideSpeed_, taskEase_);
    }

    /// <summary>Lets a task's stars fly after its coins, and then turns the task's card over, which isn't done during a game.</summary>
    internal void OnTaskRewardSuccess(DailyTaskCard card, Frame star)
    {
        flying_++;
        StartRoutine(FlyStars(card, star));
    }

    private IEnumerator FlyStars(DailyTaskCard card, Frame star)
    {
        var showing = PopupComponent.Showing;
        yield return Wait.Seconds(AfterCoins);
        // What is shown above it, such as a chest, is seen first.
        yield return Wait.Until(() => PopupController.Instance.IsOnTop(Object));
        ActionFlyDailyChallengeReward.Create(star, milestone_?.Star, () =>
        {
            if (!showing.IsOpen) return;
            flying_--;
            milestone_?.UpdateMilestoneProgressUI(cashCoinFlySpeed_ * 1.4f);
            if (IsProgressOnlyInGamePopup) card.UpdateTaskObjectUI();
            else card.Flip();
        }).RunAction();
    }
}

/// <summary>One of the rewards to which the points of the tasks lead.</summary>
public sealed class DailyPrize : Component
{
    [Bound] private Picture Icon = null!;
    [Bound] private Label Amount = null!;
    private TokkaraPassReward reward_ = null!;

    public void Show(TokkaraPassReward reward)
    {
        reward_ = reward;
        RewardRendererHelper.Apply(RewardRendererHelper.GetRenderValues(reward), Icon, Amount);
    }

    private void OnPressed()
    {
        if (!RewardPreviewHandler.TryShowPreview(reward_)) SoundManager.Instance.PlayClickSound();
    }
}
