namespace Duzu;

/// <summary>One milestone of the team's way: what it brings, and how much of it is done.</summary>
public sealed class ProgressionWithMilestone : Component
{
    private const float SLIDER_FILL_DURATION = 3, InfoTime = 4;

    [Bound] private ProgressBar scrollBar = null!;
    [Bound] private Label progressionText = null!;
    [Bound] private SceneObject tickImage = null!;
    [Bound] private Picture Reward = null!;
    private int target_, before_, progress_;
    private bool isCurrent_;

    /// <param name="before">The milestone before it, or 0.</param>
    public void Init(int target, int before, JSONNode reward)
    {
        (target_, before_) = (target, before);
        var rewards = RewardsResolver.MergeWithFallbackHandling(TokkaraPassReward.DeserializeBulk(reward)).ToArray();
        // The rarest thing of all stands for them.
        if (rewards.Length > 0) Reward.Art = RewardRendererHelper.GetRenderValues(rewards[^1]).Art;
    }

    /// <param name="progress">Of the team.</param>
    /// <param name="isCurrent">It's the next one.</param>
    public void Show(int progress, bool isCurrent)
    {
        scrollBar.Value = PartOf(progress);
        SetText(progress, isCurrent);
    }

    private float PartOf(int progress) => target_ == before_ ? 1 : Math.Clamp((progress - before_) / (float)(target_ - before_), 0, 1);

    private Dictionary<string, string> Left => new() { ["NUM"] = Utils.GetLocaleNumber(target_ - progress_) };

    /// <summary>So many are left to the one that the team is on the way to.</summary>
    public void onClickInfoOfReward()
    {
        if (isCurrent_ && progress_ < target_) Tooltip.Show(Object, "COLLECTION_EVENT_COLLECTIBLE_TEXT_INFO", Left, InfoTime);
    }

    private void SetText(int progress, bool isCurrent)
    {
        (progress_, isCurrent_) = (progress, isCurrent);
        var isDone = progress >= target_;
        tickImage.SetActive(isDone);
        GetComponent<Looks>()!.Set("done", isDone);
        GetComponent<Looks>()!.Set("current", isCurrent && !isDone);
        if (isCurrent && !isDone) progressionText.UpdateTokenAndRefresh("COLLECTION_EVENT_COLLECTIBLE_TEXT_INFO", Left);
        else progressionText.UpdateTextAndRefresh(Utils.GetLocaleNumber(target_));
    }

    /// <summary>The bar fills.</summary>
    public async Task Fill(int progress)
    {
        var (from, to) = (scrollBar.Value, PartOf(progress));
        if (to > from) await Tween.To(() => scrollBar.Value, value => scrollBar.Value = value, to, SLIDER_FILL_DURATION * (to - from)).Ease(Ease.InOutQuad).Target(this);
        if (!this.Exists()) return;
        SetText(progress, true);
        if (progress >= target_) Utils.PunchScale(tickImage, .3f);
    }
}
