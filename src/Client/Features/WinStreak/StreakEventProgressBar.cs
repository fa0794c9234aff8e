using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>The way from the last milestone to the next. A gain that passes a milestone slides on to the next stretch.</summary>
public sealed class StreakEventProgressBar : Component
{
    private const float SlideTime = .5f, Filling = 1;

    [Bound] private TileProgressBar CurrentBar = null!, NextBar = null!;
    [Bound] private Label NextMileStoneIn = null!;

    private StreakEventViewData streak_ = new();
    private Vector2 home_;

    protected override void OnCreated() => home_ = CurrentBar.Frame.AnchoredPosition;

    /// <param name="points">Of that moment: they differ from the streak's while a game's result is shown.</param>
    public void Init(StreakEventViewData streak, int points)
    {
        streak_ = streak;
        NextBar.Object.SetActive(false);
        CurrentBar.Frame.AnchoredPosition = home_;
        SetupBar(CurrentBar, points);
        ShowRest(points);
    }

    private (int From, int To) StretchOf(int points)
    {
        var targets = streak_.milestones.Select(milestone => milestone.Target).ToArray();
        var to = targets.FirstOrDefault(target => target > points, targets[^1]);
        return (targets.LastOrDefault(target => target < to), to);
    }

    private void SetupBar(TileProgressBar bar, int points)
    {
        var (from, to) = StretchOf(points);
        var index = Array.FindIndex(streak_.milestones, milestone => milestone.Target == to);
        bar.SetProgress(to - from, points - from, new Dictionary<int, (StreakMilestone, RewardStatus)> { [to - from] = (streak_.milestones[index], streak_.StatusOf(index)) });
    }

    private void ShowRest(int points)
    {
        var (_, to) = StretchOf(points);
        NextMileStoneIn.UpdateTokenAndRefresh(points < to ? "STREAK_TO_NEXT" : "STREAK_DONE", new Dictionary<string, string> { ["NUM"] = $"{to - points}" });
    }

    public IEnumerator Gain(int from, int to)
    {
        while (from < to)
        {
            var milestone = StretchOf(from).To;
            var end = Math.Min(to, milestone);
            yield return CurrentBar.AnimateProgress(TileType.Gray, TileType.Green, Filling, end - from);
            from = end;
            if (from < milestone || milestone == streak_.milestones[^1].Target) continue;
            SoundManager.Instance.PlaySound(SOUNDS.EVENT_MILESTONE_REWARD_GRANT, SOUNDPOOL.COMMON);
            yield return Wait.Seconds(SlideTime);
            yield return SlideOn(from);
        }
        ShowRest(to);
    }

    private Tween SlideOn(int points)
    {
        var width = Frame.Width;
        (CurrentBar, NextBar) = (NextBar, CurrentBar);
        SetupBar(CurrentBar, points);
        CurrentBar.Object.SetActive(true);
        CurrentBar.Frame.AnchoredPosition = home_ with { X = width };
        var left = NextBar;
        left.Frame.MoveAnchored(home_ with { X = -width }, SlideTime).Ease(Ease.InOutQuad).OnComplete(() => left.Object.SetActive(false));
        return CurrentBar.Frame.MoveAnchored(home_, SlideTime).Ease(Ease.InOutCubic);
    }

    public IEnumerator Lose() => CurrentBar.AnimateProgress(TileType.Green, TileType.Red, .7f);
    /// <summary>A shield or a price has saved what seemed lost.</summary>
    public IEnumerator Recover() => CurrentBar.AnimateProgress(TileType.Red, TileType.Green, .7f);

    /// <summary>Back to the last milestone.</summary>
    public IEnumerator FallBack(int points)
    {
        yield return CurrentBar.AnimateProgress(TileType.Red, TileType.Gray, .5f);
        ShowRest(points);
    }
}
