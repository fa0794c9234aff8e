namespace Duzu;

/// <summary>
/// A bubble with the rewards for a place in a ranking, or for the end of an event. It points at what was pressed, and closes by itself.
/// </summary>
public sealed class FirstPositionReward : Component
{
    private const float ShownFor = 3, Edge = 16;

    [Bound] private RewardIconCard rewardPrefab = null!;
    [Bound] private SceneObject layoutContainer = null!, completedLayer = null!, rewardsAnimationContainer = null!;
    [Bound] private Label rewardText = null!;
    [Bound] private Frame arrowImage = null!;

    private readonly List<RewardIconCard> instantiated = [];
    private InitParams _initParams = new();
    private Frame? arrowTargetRect;

    public sealed record InitParams
    {
        public JSONNode Rewards { get; init; } = JSONNode.None;
        /// <summary>A text above the rewards; empty for none.</summary>
        public string FinalRewardText { get; init; } = "";
        public bool ShowBgWhiteRays { get; init; }
        /// <summary>Whether the reward in the middle glows.</summary>
        public bool ShowCentreGlowAnimation { get; init; }
        /// <summary>Called when the player looks at one of the rewards.</summary>
        public Action? OnRewardClick { get; init; }
        /// <summary>Whether the player has all the rewards.</summary>
        public bool IsCompleted { get; init; }
    }

    public bool IsRewardVisible => Object.ActiveSelf;

    public void Init(InitParams initParams)
    {
        _initParams = initParams;
        var rewards = TokkaraPassReward.DeserializeBulk(initParams.Rewards);
        Views.ShowEach(rewards, instantiated, (reward, card) => card.SetReward(reward, initParams.ShowBgWhiteRays, initParams.OnRewardClick),
            () => Views.Copy(rewardPrefab, layoutContainer));
        UpdateUI();
    }

    public void ShowCompletedState()
    {
        _initParams = _initParams with { IsCompleted = true };
        UpdateUI();
    }

    private void UpdateUI()
    {
        completedLayer.SetActive(_initParams.IsCompleted);
        layoutContainer.SetActive(!_initParams.IsCompleted);
        UpdateRewardsTextTitle(_initParams.IsCompleted ? "COMPLETED_TOKEN" : _initParams.FinalRewardText);
    }

    private void UpdateRewardsTextTitle(string title)
    {
        rewardText.Object.SetActive(title.Length > 0);
        rewardText.UpdateTokenAndRefresh(title);
    }

    public void SetRewardState(bool show)
    {
        CancelAll();
        Object.SetActive(show);
        if (!show) return;
        StandAbove();
        RestartAnimation();
        Object.LayoutRebuild();
        AlignArrowWithTarget();
        Schedule(() => SetRewardState(false), ShownFor);
    }

    /// <summary>Draws the bubble above its popup. In a broad window the popup has more beside the bubble, which would cover it.</summary>
    private void StandAbove()
    {
        if (Object.Parent?.GetComponentInParent<Canvas>() is { } around && Object.GetComponent<Canvas>() is { } own)
            (own.Layer, own.Order) = (around.Layer, around.Order);
    }

    /// <summary>Opens or closes the bubble: the player has pressed what it points at.</summary>
    public void OnIconClick()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, IsRewardVisible ? "close" : "open", "race_event", "rank_reward");
        SetRewardState(!IsRewardVisible);
    }

    /// <summary>Lets the rewards move again, one after the other.</summary>
    private void RestartAnimation()
    {
        // The animation of a hidden card would never end.
        foreach (var (i, card) in instantiated.Index())
            if (layoutContainer.ActiveSelf && card.Object.ActiveSelf) card.EnableAnimation(i);
        // An even number has a gap in the middle.
        rewardsAnimationContainer.SetActive(_initParams is { ShowCentreGlowAnimation: true, IsCompleted: false }
            && instantiated.Count(card => card.Object.ActiveSelf) % 2 == 1);
    }

    /// <summary>Sets what the bubble points at.</summary>
    public void SetArrowTarget(Frame target) => arrowTargetRect = target;

    // What it points at may move.
    protected override void OnAfterFrame() => AlignArrowWithTarget();

    private void AlignArrowWithTarget()
    {
        if (arrowTargetRect is not { Object.IsDestroyed: false } target) return;
        var x = target.WorldBounds.Center.X;
        Frame.Position = Frame.Position with { X = ClampTooltipToParentBounds(x) };
        arrowImage.Position = arrowImage.Position with { X = x };
    }

    /// <summary>Keeps the bubble within the nearest frame around it that is wide enough.</summary>
    private float ClampTooltipToParentBounds(float x)
    {
        var (half, room) = (Frame.WorldBounds.Width / 2 + Edge, Frame.Parent!);
        while (room.WorldBounds.Width < 2 * half && room.Parent is { } wider) room = wider;
        return Math.Clamp(x, room.WorldBounds.X + half, Math.Max(room.WorldBounds.X + half, room.WorldBounds.Right - half));
    }
}
