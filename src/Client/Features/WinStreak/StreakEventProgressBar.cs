using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>The way from the last milestone to the next. A gain that passes a milestone slides on to the next stretch.</summary>
public sealed class StreakEventProgressBar : Component
{
    private const float SlideTime = .5f;

    [Bound] private TileProgressBar currentBar = null!, nextBar = null!;
    [Bound] private Label nextMileStoneIn = null!;

    private StreakEventViewData streak_ = new();
    private Vector2 home_;

    protected override void OnCreated() => home_ = currentBar.Frame.AnchoredPosition;

    /// <param name="streak">The event.</param>
    /// <param name="currentPoints">Of that moment: they differ from the streak's while a game's result is shown.</param>
    public void Init(StreakEventViewData streak, int currentPoints)
    {
        streak_ = streak;
        nextBar.Object.SetActive(false);
        currentBar.Frame.AnchoredPosition = home_;
        SetupBar(currentBar, currentPoints);
        ShowRest(currentPoints);
    }

    /// <summary>The stretch on which these points lie; the last one when all are won.</summary>
    private (int From, int To) GetStretch(int points) => streak_.GetNextMilestone(points) is var to ? (streak_.GetPreviousMilestoneTarget(to), to) : default;

    private void SetupBar(TileProgressBar bar, int points)
    {
        var (from, to) = GetStretch(points);
        var index = Array.FindIndex(streak_.milestones, milestone => milestone.Target == to);
        bar.SetProgress(to - from, points - from, new Dictionary<int, TileReward> { [to - from] = new(to, streak_.milestones[index].Reward, streak_.GetMilestoneRewardStatus(index)) });
    }

    private void ShowRest(int points)
    {
        var to = GetStretch(points).To;
        nextMileStoneIn.UpdateTokenAndRefresh(points < to ? "STREAK_TO_NEXT" : "STREAK_DONE", new Dictionary<string, string> { ["NUM"] = $"{to - points}" });
    }

    /// <summary>Points are won: stretch by stretch, in about that time.</summary>
    public IEnumerator AnimateMilestoneChain(int from, int to, float totalDuration)
    {
        var perPoint = totalDuration / Math.Max(1, to - from);
        while (from < to)
        {
            var milestone = GetStretch(from).To;
            var end = Math.Min(to, milestone);
            yield return currentBar.AnimateProgress(TileTransitionState.GrayToProgress, perPoint * (end - from), end - from);
            from = end;
            if (from < milestone || milestone == streak_.milestones[^1].Target) continue;
            SoundManager.Instance.PlaySound(SOUNDS.EVENT_MILESTONE_REWARD_GRANT, SOUNDPOOL.COMMON);
            yield return Wait.Seconds(SlideTime);
            yield return TransitionBars(from);
        }
        ShowRest(to);
    }

    private Tween TransitionBars(int points)
    {
        var width = Frame.Width;
        (currentBar, nextBar) = (nextBar, currentBar);
        SetupBar(currentBar, points);
        currentBar.Object.SetActive(true);
        currentBar.Frame.AnchoredPosition = home_ with { X = width };
        var left = nextBar;
        left.Frame.MoveAnchored(home_ with { X = -width }, SlideTime).Ease(Ease.InOutQuad).OnComplete(() => left.Object.SetActive(false));
        return currentBar.Frame.MoveAnchored(home_, SlideTime).Ease(Ease.InOutCubic);
    }

    /// <summary>What was won since the last milestone is lost, or saved again.</summary>
    public IEnumerator HandleTransitionstate(TileTransitionState state, float duration) => currentBar.AnimateProgress(state, duration);

    /// <summary>Back to the last milestone.</summary>
    public IEnumerator LoseProgress(int points)
    {
        yield return currentBar.AnimateProgress(TileTransitionState.LossToGray, .5f);
        ShowRest(points);
    }
}
