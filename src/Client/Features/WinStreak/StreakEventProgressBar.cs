using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>The way from the last milestone to the next. A gain that passes a milestone slides on to the next stretch.</summary>
public sealed class StreakEventProgressBar : Component
{
    /// <summary>The part of the whole time that each stretch takes to fill.</summary>
    private const float PartOfTime = .5f;
    private const float LeavesAfter = .3f, LeaveTime = .8f, ComesAfter = .5f, ComeTime = .35f, FadeTime = .3f;

    [Bound] private TileProgressBar currentBar = null!, nextBar = null!;
    [Bound] private Label nextMileStoneIn = null!;

    private StreakEventViewData streak_ = new();
    private Vector2 home_;
    private int _fromPoints;

    private CanvasGroup canvasGroup => GetComponent<CanvasGroup>()!;

    protected override void OnCreated() => home_ = currentBar.Frame.AnchoredPosition;

    /// <param name="streak">The event.</param>
    /// <param name="currentPoints">The points at that moment: they differ from the streak's while a game's result is shown.</param>
    public void Init(StreakEventViewData streak, int currentPoints)
    {
        Tweens.Kill(this);
        (streak_, _fromPoints, canvasGroup.Opacity) = (streak, currentPoints, 1);
        nextBar.Object.SetActive(false);
        currentBar.Frame.AnchoredPosition = home_;
        GroupOf(currentBar).Opacity = 1;
        SetupBar(currentBar, currentPoints);
        ShowRest(currentPoints);
    }

    private static CanvasGroup GroupOf(TileProgressBar bar) => bar.GetComponent<CanvasGroup>()!;

    public void HideProgressBar() => canvasGroup.Opacity = 0;
    public void SpawnProgressBar(float duration) => canvasGroup.Fade(1, duration);

    /// <summary>The stretch on which these points lie; the last one when all are won.</summary>
    private (int From, int To) GetStretch(int points) => streak_.GetNextMilestone(points) is var to ? (streak_.GetPreviousMilestoneTarget(to), to) : default;

    private void SetupBar(TileProgressBar bar, int points)
    {
        var (from, to) = GetStretch(points);
        var index = Array.FindIndex(streak_.milestones, milestone => milestone.Target == to);
        bar.SetProgress(to - from, points - from,
            new Dictionary<int, TileReward> { [to - from] = new(to, streak_.milestones[index].Reward, streak_.GetMilestoneRewardStatus(index)) });
    }

    private void ShowRest(int points)
    {
        var to = GetStretch(points).To;
        nextMileStoneIn.UpdateTokenAndRefresh(points < to ? "STREAK_TO_NEXT" : "STREAK_DONE", ("NUM", $"{to - points}"));
    }

    /// <summary>The milestones between two numbers of points. After the last one there is no other stretch.</summary>
    private int[] GetCrossedMilestones(int from, int to) =>
        [.. streak_.milestones.SkipLast(1).Select(milestone => milestone.Target).Where(target => target > from && target <= to)];

    /// <summary>Shows points that are won.</summary>
    public IEnumerator HandleTransition(int delta, float duration)
    {
        var to = _fromPoints + delta;
        if (GetCrossedMilestones(_fromPoints, to) is { Length: > 0 } crossed) yield return AnimateMilestoneChain(_fromPoints, to, crossed, duration);
        else yield return currentBar.AnimateTilesTransition(TileTransitionState.GrayToProgress, duration, delta);
        ShowRest(to);
        _fromPoints = to;
    }

    /// <summary>Fills stretch after stretch: each that is full makes room for the next one.</summary>
    private IEnumerator AnimateMilestoneChain(int from, int to, int[] milestones, float totalDuration)
    {
        foreach (var milestone in milestones)
        {
            yield return currentBar.AnimateTilesTransition(TileTransitionState.GrayToProgress, totalDuration * PartOfTime, milestone - from);
            SoundManager.Instance.PlaySound(SOUNDS.EVENT_MILESTONE_REWARD_GRANT, SOUNDPOOL.COMMON);
            yield return TransitionBars(milestone);
            from = milestone;
        }
        ShowRest(to);
        if (to > from) yield return currentBar.AnimateTilesTransition(TileTransitionState.GrayToProgress, totalDuration * PartOfTime, to - from);
    }

    private Tween TransitionBars(int points)
    {
        (currentBar, nextBar) = (nextBar, currentBar);
        var (coming, leaving, width) = (currentBar, nextBar, Frame.Width);
        SetupBar(coming, points);
        coming.Object.SetActive(true);
        coming.Frame.AnchoredPosition = home_ with { X = width };
        return new Sequence().Insert(LeavesAfter, leaving.Frame.MoveAnchored(home_ with { X = -width }, LeaveTime).Ease(Ease.InOutQuad))
            .Insert(ComesAfter, GroupOf(leaving).Fade(0, FadeTime).Ease(Ease.OutQuad))
            .Insert(ComesAfter, coming.Frame.MoveAnchored(home_, ComeTime).Ease(Ease.InOutCubic)).Insert(LeavesAfter + LeaveTime, () =>
            {
                leaving.Object.SetActive(false);
                GroupOf(leaving).Opacity = 1;
            }).Target(this);
    }

    /// <summary>Shows that what was won since the last milestone is lost, or saved again.</summary>
    public IEnumerator HandleTransitionstate(TileTransitionState state, float duration) => currentBar.AnimateTilesTransition(state, duration);

    /// <summary>Takes the bar back to the last milestone.</summary>
    public IEnumerator LoseProgress(int points)
    {
        yield return currentBar.AnimateRedTilesFromEndToStart(.5f);
        ShowRest(points);
    }
}
