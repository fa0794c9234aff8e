namespace Duzu;

/// <summary>Stands at the top of an event's popup: how long it runs, how far the player is, and what there is for all of it.</summary>
public sealed class BaseEventModule : Component
{
    private const string _finalRewardTextToken = "EM_GRAND_REWARD_TOKEN";

    [Bound] private ScheduleTimerUI timerUI = null!;
    [Bound] private SegmentedProgressBar progressionLayer = null!;
    [Bound] private FirstPositionReward rewardLayer = null!;
    [Bound] private SceneObject completedLayer = null!;
    [Bound] private Frame FinalReward = null!;

    public readonly record struct ProgressViewData(int finalProgress, int totalProgress);

    public sealed record InitParams
    {
        public JSONNode rewards { get; init; } = JSONNode.None;
        /// <summary>The event's times; null for one that doesn't end.</summary>
        public ScheduleEventData? scheduleData { get; init; }
        /// <summary>Called when the player looks at one of the rewards.</summary>
        public Action? onRewardClick { get; init; }
        /// <summary>Closes the popup, when the event is over.</summary>
        public Action? closeAction { get; init; }
    }

    public void Init(InitParams initParams)
    {
        timerUI.UpdateSchedule(initParams.scheduleData, initParams.closeAction, shouldShowToken: false);
        UpdateRewards(initParams.rewards, initParams.onRewardClick);
    }

    private void UpdateRewards(JSONNode rewards, Action? onRewardClick)
    {
        rewardLayer.SetArrowTarget(FinalReward);
        ShowFinalRewards(new() { Rewards = rewards, FinalRewardText = _finalRewardTextToken, OnRewardClick = onRewardClick, ShowCentreGlowAnimation = true });
    }

    /// <summary>Opens the bubble with the last rewards by itself at first; later a tap does.</summary>
    private void ShowFinalRewards(FirstPositionReward.InitParams initParams)
    {
        rewardLayer.Init(initParams);
        rewardLayer.SetRewardState(true);
    }

    public void Refresh(ProgressViewData progressViewData, bool isCompleted)
    {
        progressionLayer.Init(progressViewData.totalProgress, progressViewData.finalProgress);
        progressionLayer.Object.SetActive(!isCompleted);
        completedLayer.SetActive(isCompleted);
        if (isCompleted) rewardLayer.ShowCompletedState();
    }

    /// <summary>Closes the bubble with the last rewards.</summary>
    public void HideRewards() => rewardLayer.SetRewardState(false);

    private void OnRewardClick() => rewardLayer.OnIconClick();
}
