namespace Duzu;

/// <summary>Stands at the top of an event's popup: how long it runs, how far the player is, and what there is for all of it.</summary>
public sealed class BaseEventModule : Component
{
    [Bound] private ScheduleTimerUI timerUI = null!;
    [Bound] private SegmentedProgressBar progressionLayer = null!;
    [Bound] private FirstPositionReward rewardLayer = null!;
    [Bound] private SceneObject completedLayer = null!;
    private InitParams initParams_ = new();

    public readonly record struct ProgressViewData(int finalProgress, int totalProgress);

    public sealed record InitParams
    {
        public JSONNode rewards { get; init; } = JSONNode.None;
        /// <summary>Null for an event that doesn't end.</summary>
        public ScheduleEventData? scheduleData { get; init; }
        /// <summary>The player looks at them.</summary>
        public Action? onRewardClick { get; init; }
        /// <summary>It is over.</summary>
        public Action? closeAction { get; init; }
    }

    public void Init(InitParams initParams)
    {
        initParams_ = initParams;
        timerUI.UpdateSchedule(initParams.scheduleData, initParams.closeAction, shouldShowToken: false);
        rewardLayer.Init(initParams.rewards);
        rewardLayer.SetRewardState(false);
    }

    public void Refresh(ProgressViewData progressViewData, bool isCompleted)
    {
        progressionLayer.Init(progressViewData.totalProgress, progressViewData.finalProgress);
        completedLayer.SetActive(isCompleted);
    }

    private void OnRewardClick()
    {
        SoundManager.Instance.PlayClickSound();
        initParams_.onRewardClick?.Invoke();
        rewardLayer.SetRewardState(!rewardLayer.IsRewardVisible);
        rewardLayer.SetArrowTarget(Frame.Width);
    }
}
