/*
 * Draws one task card of the tray and plays its animations. Render puts a page on the card at a
 * given progress, and can be called again for another page. The tray runs PlayProgressAnimation
 * when a task has moved on, then PlayTickAnimation if that completed it; both are routines that
 * the caller waits for. A press goes back to the tray with the page that was rendered last.
 */
using System.Collections;

namespace Duzu;

/// <summary>A task in the tray: what it asks, how far it has come, and what it brings.</summary>
public sealed class InGameEventTaskStatusView : Component
{
    /// <summary>
    /// The steps of PlayProgressAnimation add up to .16 + .5 + .5 + .18 = 1.34 seconds, during
    /// which the tray doesn't turn to the next task.
    /// </summary>
    private const float GrowTime = .16f, FillTime = .5f, StayTime = .5f, ShrinkTime = .18f, Grown = 1.22f;
    /// <summary>
    /// With the tick's growth and settling, PlayTickAnimation takes .16 + .1 + 1.6 = 1.86 seconds.
    /// </summary>
    private const float CelebrationTime = 1.6f;

    [Bound] private Picture taskIconImage = null!;
    [Bound] private Label taskNameText = null!, progressText = null!;
    [Bound] private ProgressBar sliderRef = null!;
    [Bound] private Frame tickmark = null!;
    [Bound] private SceneObject rewardsRoot = null!;
    [Bound] private InGameEventTaskStatusRewardItemView Reward = null!;

    private readonly List<InGameEventTaskStatusRewardItemView> rewardItems_ = [];
    private HudPage page_;

    public void Render(HudPage page, int progress)
    {
        page_ = page;
        // Has to come before the scale is put back, or a tween still running from the last page
        // would go on changing it.
        Tweens.Kill(this);
        taskIconImage.Frame.Scale = new(1);
        taskIconImage.Art = page.Task.Icon;
        TaskNameFormatter.UpdateTextAndRefresh(taskNameText, page.Task.Text);
        ShowRewards(page);
        ShowProgress(progress);
        // Judged by the progress passed in, not by the task's own state: a task that was just
        // completed keeps its rewards in sight while the bar grows.
        SetCompletionVisual(progress >= page.Task.TargetProgress);
    }

    /// <summary>
    /// Takes a float because the tween passes fractions. The bar gets 2.4 of 5 as it is, while the
    /// text says 2/5.
    /// </summary>
    private void ShowProgress(float progress) => (sliderRef.Max, sliderRef.Value, progressText.Text) = (page_.Task.TargetProgress, progress, $"{MathF.Round(progress)}/{page_.Task.TargetProgress}");

    private void SetCompletionVisual(bool isComplete)
    {
        rewardsRoot.SetActive(!isComplete);
        tickmark.Object.SetActive(isComplete);
    }

    private void ShowRewards(HudPage page)
    {
        var rewards = page.Task.Rewards;
        while (rewardItems_.Count < rewards.Count) rewardItems_.Add(Views.Copy(Reward, rewardsRoot));
        // Goes over all copies, not just the rewards: the list only grows, so with three copies
        // and one reward the other two are hidden.
        for (var i = 0; i < rewardItems_.Count; i++)
        {
            rewardItems_[i].Object.SetActive(i < rewards.Count);
            if (i < rewards.Count) rewardItems_[i].Render(rewards[i].Art, rewards[i].Amount);
        }
    }

    public IEnumerator PlayProgressAnimation(HudPage page, int from)
    {
        // The lower of the two values covers progress that fell: from 5 to 3 the card shows 3 at
        // once, and the next line ends the routine.
        Render(page, Math.Min(from, page.Task.CurrentProgress));
        if (from >= page.Task.CurrentProgress) yield break;
        yield return taskIconImage.Frame.Scale(Grown, GrowTime).Ease(Ease.OutCubic).Target(this).CompleteWhenStopped();
        yield return Tween.Number((float)from, page.Task.CurrentProgress, FillTime, ShowProgress).Ease(Ease.OutCubic).Target(this).CompleteWhenStopped();
        yield return Wait.Seconds(StayTime);
        yield return taskIconImage.Frame.Scale(1, ShrinkTime).Ease(Ease.InOutSine).Target(this).CompleteWhenStopped();
    }

    /// <summary>It's done: the tick takes the place of what it brings.</summary>
    public IEnumerator PlayTickAnimation()
    {
        SetCompletionVisual(true);
        // Starts from nothing, so that the tick springs up to 1.18 and then settles at 1.
        tickmark.Scale = default;
        yield return tickmark.Scale(1.18f, GrowTime).Ease(Ease.OutBack).Target(this).CompleteWhenStopped();
        yield return tickmark.Scale(1, .1f).Ease(Ease.OutQuad).Target(this).CompleteWhenStopped();
        yield return Wait.Seconds(CelebrationTime);
    }

    private void OnPressed() => Object.GetComponentInParent<InGameEventTaskTrayView>()!.OpenActiveTaskPopup(page_);
}

/// <summary>One of the things that a task brings.</summary>
public sealed class InGameEventTaskStatusRewardItemView : Component
{
    [Bound] private Picture iconImage = null!;
    [Bound] private Label amountText = null!;

    public void Render(string art, string amount) => (iconImage.Art, amountText.Text) = (art, amount);
}
