namespace Duzu;

/// <summary>What one milestone of the team's way shows.</summary>
public sealed record ProgressionRequirements
{
    /// <summary>The milestone that the team is on the way to, from 1.</summary>
    public required int currentMilestone { get; init; }
    /// <summary>The milestone that is shown, from 1.</summary>
    public required int milestoneNumber { get; init; }
    /// <summary>The points that reach the milestone that is shown.</summary>
    public required int currentTarget { get; init; }
    /// <summary>The points that reach the milestone before the one that is shown; 0 for the first.</summary>
    public required int prevTarget { get; init; }
    /// <summary>The team's points.</summary>
    public required int milestoneProgress { get; init; }
    public required JSONNode reward { get; init; }
}

/// <summary>One milestone of the team's way: what it brings, and how much of it is done.</summary>
public sealed class ProgressionWithMilestone : Component
{
    private const float SLIDER_FILL_DURATION = 3, InfoTime = 4;
    private const string tooltipTextToken = "COLLECTION_EVENT_COLLECTIBLE_TEXT_INFO";

    [Bound] private ProgressBar scrollBar = null!;
    [Bound] private Label collectionLeftText = null!;
    [Bound] private SceneObject tickImage = null!;
    [Bound] private Picture RewardLayer = null!;
    private ProgressionRequirements requirements_ = null!;

    private bool IsCurrent => requirements_.milestoneNumber == requirements_.currentMilestone && requirements_.milestoneProgress < requirements_.currentTarget;

    public void Init(ProgressionRequirements req)
    {
        var rewards = RewardsResolver.MergeWithFallbackHandling(TokkaraPassReward.DeserializeBulk(req.reward)).ToArray();
        // The last reward, which is the rarest, stands for all.
        if (rewards.Length > 0) RewardLayer.Art = RewardRendererHelper.GetRenderValues(rewards[^1]).Art;
        SetRequirements(req);
        scrollBar.Value = GetProgress();
        ShowState();
    }

    public ProgressionRequirements GetRequirements() => requirements_;
    public void SetRequirements(ProgressionRequirements req) => requirements_ = req;

    /// <summary>How much of the way from the milestone before is done, from 0 to 1.</summary>
    private float GetProgress()
    {
        var (from, to) = (requirements_.prevTarget, requirements_.currentTarget);
        if (requirements_.milestoneNumber > requirements_.currentMilestone) return 0;
        return to == from || requirements_.milestoneNumber < requirements_.currentMilestone
            ? 1
            : Math.Clamp((requirements_.milestoneProgress - from) / (float)(to - from), 0, 1);
    }

    /// <summary>Fills the bar to where the team is now.</summary>
    public async Task UpdateProgressionAndText()
    {
        var (from, to) = (scrollBar.Value, GetProgress());
        if (to > from)
            await Tween.To(() => scrollBar.Value, value => scrollBar.Value = value, to, SLIDER_FILL_DURATION * (to - from)).Ease(Ease.InOutQuad).Target(this);
        if (!this.Exists()) return;
        ShowState();
        if (to >= 1) Utils.PunchScale(tickImage, .3f);
    }

    private Dictionary<string, string> Left => new() { ["NUM"] = Utils.GetLocaleNumber(requirements_.currentTarget - requirements_.milestoneProgress) };

    private void ShowState()
    {
        var isDone = requirements_.milestoneProgress >= requirements_.currentTarget;
        tickImage.SetActive(isDone);
        GetComponent<Looks>()!.Set("done", isDone);
        GetComponent<Looks>()!.Set("current", IsCurrent);
        if (IsCurrent) collectionLeftText.UpdateTokenAndRefresh(tooltipTextToken, Left);
        else collectionLeftText.UpdateTextAndRefresh(Utils.GetLocaleNumber(requirements_.currentTarget));
    }

    /// <summary>Tells how many points are left to the milestone, if the team is on the way to it.</summary>
    public void onClickInfoOfReward()
    {
        if (IsCurrent) Tooltip.Show(Object, tooltipTextToken, Left, InfoTime);
    }
}
