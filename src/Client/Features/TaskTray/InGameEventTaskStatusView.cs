using System.Collections;

namespace Duzu;

/// <summary>A task in the tray: what it asks, how far it has come, and what it brings.</summary>
public sealed class InGameEventTaskStatusView : Component
{
    private const float GrowTime = .16f, FillTime = .5f, StayTime = .5f, ShrinkTime = .18f, Grown = 1.22f;
    private const float CelebrationTime = 1.6f;

    [Bound] private Picture TaskIcon = null!;
    [Bound] private Label TaskName = null!, ProgressText = null!;
    [Bound] private ProgressBar Bar = null!;
    [Bound] private Frame Tickmark = null!;
    [Bound] private SceneObject RewardsRoot = null!;
    [Bound] private InGameEventTaskStatusRewardItemView Reward = null!;

    private readonly List<InGameEventTaskStatusRewardItemView> rewards_ = [];
    private HudPage page_;

    public void Render(HudPage page, int progress)
    {
        page_ = page;
        Tweens.Kill(this);
        TaskIcon.Frame.Scale = new(1);
        TaskIcon.Art = page.Task.Icon;
        TaskNameFormatter.UpdateTextAndRefresh(TaskName, page.Task.Text);
        ShowRewards(page);
        ShowProgress(progress);
        SetCompletionVisual(progress >= page.Task.TargetProgress);
    }

    private void ShowProgress(float progress) => (Bar.Max, Bar.Value, ProgressText.Text) = (page_.Task.TargetProgress, progress, $"{MathF.Round(progress)}/{page_.Task.TargetProgress}");

    private void SetCompletionVisual(bool isComplete)
    {
        RewardsRoot.SetActive(!isComplete);
        Tickmark.Object.SetActive(isComplete);
    }

    private void ShowRewards(HudPage page)
    {
        var rewards = page.Task.Rewards;
        while (rewards_.Count < rewards.Count) rewards_.Add(Views.Copy(Reward, RewardsRoot));
        for (var i = 0; i < rewards_.Count; i++)
        {
            rewards_[i].Object.SetActive(i < rewards.Count);
            if (i < rewards.Count) rewards_[i].Render(rewards[i].Art, rewards[i].Amount);
        }
    }

    public IEnumerator PlayProgressAnimation(HudPage page, int from)
    {
        Render(page, Math.Min(from, page.Task.CurrentProgress));
        if (from >= page.Task.CurrentProgress) yield break;
        yield return TaskIcon.Frame.Scale(Grown, GrowTime).Ease(Ease.OutCubic).Target(this).CompleteWhenStopped();
        yield return Tween.Number((float)from, page.Task.CurrentProgress, FillTime, ShowProgress).Ease(Ease.OutCubic).Target(this).CompleteWhenStopped();
        yield return Wait.Seconds(StayTime);
        yield return TaskIcon.Frame.Scale(1, ShrinkTime).Ease(Ease.InOutSine).Target(this).CompleteWhenStopped();
    }

    /// <summary>It's done: the tick takes the place of what it brings.</summary>
    public IEnumerator PlayTickAnimation()
    {
        SetCompletionVisual(true);
        Tickmark.Scale = default;
        yield return Tickmark.Scale(1.18f, GrowTime).Ease(Ease.OutBack).Target(this).CompleteWhenStopped();
        yield return Tickmark.Scale(1, .1f).Ease(Ease.OutQuad).Target(this).CompleteWhenStopped();
        yield return Wait.Seconds(CelebrationTime);
    }

    private void OnPressed() => Object.GetComponentInParent<InGameEventTaskTrayView>()!.OnTap(page_);
}

/// <summary>One of the things that a task brings.</summary>
public sealed class InGameEventTaskStatusRewardItemView : Component
{
    [Bound] private Picture Icon = null!;
    [Bound] private Label Amount = null!;

    public void Render(string art, string amount) => (Icon.Art, Amount.Text) = (art, amount);
}
