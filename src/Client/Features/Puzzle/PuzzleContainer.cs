/*
 * Shows the picture in play with its tokens and rewards, and moves on to the next one when it is
 * whole. Init takes the view model that the other methods read, and resets the two PuzzleView
 * objects, one visible and one in reserve. After the last piece, StartPuzzleCompletionFlow plays
 * the congratulations; LoadAndPromoteNextPuzzle then slides the reserve view in and swaps the two,
 * and BringRewardsBack returns the reward panel. PuzzleCompletionView supplies the darkness and
 * the words for both steps.
 */
using System.Numerics;
using Vantor;

namespace Duzu;

/// <summary>The picture in play with its tokens and its reward, and the way to the next one.</summary>
public sealed class PuzzleContainer : Component
{
    private const float NextPuzzleTransitionDelay = 1, NextPuzzleSlideDuration = 1, NextPuzzleSlideGap = 300, PuzzleSwapSoundDelay = .2f, ShakeDistance = 16,
        ShakeTime = .5f, puzzleRewardsAnimationDuration = .6f;

    [Bound] private Label PuzzleName = null!, TokenCount = null!, RewardText = null!;
    /// <summary>The number of tokens, the picture, and its rewards, which move within <see cref="RewardPanel"/>.</summary>
    [Bound] private Frame tokenCountCard = null!, Board = null!, Rewards = null!;
    [Bound] public Frame RewardPanel = null!;
    [Bound] private RewardCards puzzleRewards = null!;
    [Bound] private PuzzleCompletionView puzzleCompletionView = null!;
    /// <summary>The picture that is shown, and the next: they take turns.</summary>
    [Bound] private PuzzleView _currentPuzzleView = null!, _nextPuzzleView = null!;
    [Bound] private ReddotNotif redDot = null!;

    private PuzzlePopupViewModel _viewModel = new();
    /// <summary>
    /// What RenderPuzzleRewards showed last, as the flag followed by the rewards' JSON. It keeps a
    /// refresh with the same content from dealing the cards again.
    /// </summary>
    private string shownRewards_ = "";
    /// <summary>
    /// Set when the rewards leave for a change of picture, so that BringRewardsBack moves them in
    /// once and does nothing on an ordinary refresh.
    /// </summary>
    private bool areRewardsAway_;

    public Frame TokenCountCard => tokenCountCard;
    private PuzzleView[] Both => [_currentPuzzleView, _nextPuzzleView];

    protected override void OnCreated()
    {
        puzzleRewards.OnRewardClick += static () => PuzzleController.OnRewardClick("puzzle_reward_preview");
        // Both views get the handler, since each becomes the current one in turn.
        foreach (var view in Both) view.onPuzzlePieceClick += static (page, piece) =>
        {
            SoundManager.Instance.PlayClickSound();
            Log.Watch(PuzzleController.Instance.PieceRevealAction(page, piece));
        };
    }

    public void Init(PuzzlePopupViewModel viewModel)
    {
        _viewModel = viewModel;
        RefreshTokenCount();
        // Comes before the check for a puzzle, so that a slide or celebration left over is cleared
        // even when no picture is in play.
        Rest();
        if (viewModel.currentPuzzle is not { } puzzle) return;
        _currentPuzzleView.Init(puzzle);
        PuzzleName.UpdateTokenAndRefresh(PuzzleController.Instance.Assets.NameTokenOf(puzzle.pageId));
    }

    /// <summary>Shows one picture, and nothing else.</summary>
    private void Rest()
    {
        puzzleCompletionView.Object.SetActive(false);
        foreach (var view in Both)
        {
            // A slide that is still running would move the view away again after its place is
            // reset.
            Tweens.Kill(view.Frame);
            view.Frame.AnchoredPosition = default;
            view.Object.SetActive(view == _currentPuzzleView);
        }
    }

    /// <summary>Gives the picture its size: it is square, whatever room there is.</summary>
    public void Arrange(Vector2 room) => Board.Scale = new(Math.Min(room.X, room.Y) / Board.Width);

    public void SetRedDotState(bool shouldShow)
    {
        if (shouldShow) redDot.ShowDot();
        else redDot.UpdateNum(0);
    }

    /// <summary>Shows the number of tokens: none until the tutorial has handed over the first ones.</summary>
    public void RefreshTokenCount() =>
        TokenCount.Text = Utils.GetLocaleNumber(PuzzleController.Instance.BuildPuzzlePopupViewData() is var now
            ? now.GetDisplayedTokenCount(now.ftueStatus)
            : 0);

    /// <param name="isForAll">Whether to show the reward for all pictures together.</param>
    public void RenderPuzzleRewards(bool isForAll)
    {
        var rewards = isForAll ? _viewModel.finalRewards : _viewModel.currentPuzzleRewards;
        // The flag is part of the comparison because the text above the cards depends on it, even
        // if both rewards are the same.
        if (shownRewards_ == $"{isForAll}{rewards}") return;
        shownRewards_ = $"{isForAll}{rewards}";
        RewardText.UpdateTokenAndRefresh(isForAll ? "PUZZLE_FOR_ALL" : "COMPLETE_THIS_PUZZLE_TO_WIN_TOKEN");
        if (puzzleRewards.Show(TokkaraPassReward.DeserializeBulk(rewards))) puzzleRewards.Deal();
    }

    /// <summary>Moves the rewards between the popup's side and their place.</summary>
    private Tween AnimatePuzzleRewards(bool isComing)
    {
        Tweens.Kill(Rewards);
        var room = RewardPanel.Parent!.Width;
        // The panel's centre, measured from the parent's left edge. In a room 1000 wide, an anchor
        // at .8, no offset and a pivot of .5 give 800; that is in the right half, so the rewards
        // leave by 1000 to the right. On the left they go the other way.
        var middle = RewardPanel.AnchorMin.X * room + RewardPanel.AnchoredPosition.X + (.5f - RewardPanel.Pivot.X) * RewardPanel.Width;
        var away = new Vector2(middle < room / 2 ? -room : room, 0);
        // The rewards of the next picture come in from outside, wherever the old ones stopped.
        if (isComing) Rewards.AnchoredPosition = away;
        return Rewards.MoveAnchored(isComing ? default : away, puzzleRewardsAnimationDuration).Ease(Ease.OutCubic);
    }

    /// <summary>Brings the rewards of the next picture.</summary>
    public void BringRewardsBack()
    {
        if (areRewardsAway_) AnimatePuzzleRewards(isComing: true);
        areRewardsAway_ = false;
    }

    public Task RevealPieceResponse(string pieceId, bool isPuzzleCompleted) => _currentPuzzleView.RevealPieceResponse(pieceId, isPuzzleCompleted);
    public SceneObject? GetPuzzlePieces(string pieceId) => _currentPuzzleView.GetPuzzlePieces(pieceId);

    /// <summary>Shows that there are too few tokens.</summary>
    public void HighLightTokenCountContainer()
    {
        // A card that is still shaking goes back to its place first.
        Tweens.Kill(tokenCountCard, complete: true);
        TransitionHandler.ShakeComponent(tokenCountCard, tokenCountCard.LocalPosition, ShakeTime, 5, ShakeDistance, Ease.InOutSine);
    }

    /// <summary>Celebrates that the picture is whole.</summary>
    public Task StartPuzzleCompletionFlow()
    {
        puzzleCompletionView.Object.SetActive(true);
        return puzzleCompletionView.StartRewardsFlow(PuzzleController.Instance.GetCompletedPuzzle(), _viewModel.puzzles.Count);
    }

    /// <summary>Puts the next picture in the place of this one.</summary>
    public async Task LoadAndPromoteNextPuzzle()
    {
        // Asks the controller anew, because the view model from Init still has the picture that
        // was just completed. Without a next picture, nothing moves.
        if (PuzzleController.Instance.BuildPuzzlePopupViewData().currentPuzzle is not { } next) return;
        puzzleCompletionView.Object.SetActive(true);
        puzzleCompletionView.AddOverlays();
        await Tween.Call(NextPuzzleTransitionDelay, () => { }).Target(this);
        // The popup can close during any of these waits, so each is followed by this check before
        // views are touched again.
        if (!IsRunning) return;
        areRewardsAway_ = true;
        await AnimatePuzzleRewards(isComing: false);
        if (!IsRunning) return;
        _nextPuzzleView.Object.SetActive(true);
        _nextPuzzleView.Init(next);
        // Not awaited, so that the sound falls .2 seconds into the slide, which starts right away.
        _ = Tween.Call(PuzzleSwapSoundDelay, () => PuzzleController.Instance.Assets.PlaySound(PuzzleAssets.PuzzleSwapToNextSound)).Target(this);
        await TransitionHandler.SlideTwoObjectHorizontal(_currentPuzzleView.Frame, _nextPuzzleView.Frame, moveLeftToRight: false, NextPuzzleSlideDuration,
            gapBetweenObjects: NextPuzzleSlideGap);
        // If the popup closed during the slide, the two views keep their roles. Otherwise they
        // swap, and from then on piece reveals and lookups go to the picture that has just come
        // in; the old view is the reserve for the next change.
        if (!IsRunning) return;
        (_currentPuzzleView, _nextPuzzleView) = (_nextPuzzleView, _currentPuzzleView);
        await puzzleCompletionView.EndRewardsFlow();
    }
}

/// <summary>Congratulates on a whole picture: it gets dark, and two lines come.</summary>
public sealed class PuzzleCompletionView : Component
{
    private const float OverlayFadeDuration = 1, TextFadeDuration = 1, ShowPuzzleTimeAfterAnimation = 2, PuzzleCompletedStartOffsetY = 200;

    [Bound] private CanvasGroup overlayLayer = null!, congrataulationText = null!, puzzleCompletedText = null!;
    /// <summary>
    /// The line's place in the layout, kept because each celebration starts it 200 lower and moves
    /// it back here.
    /// </summary>
    private Vector2 place_;

    protected override void OnCreated() => place_ = puzzleCompletedText.Frame.AnchoredPosition;
    protected override void OnDisabled() => Tweens.Kill(this);

    /// <summary>
    /// Ends after about 4 seconds: 1 to get dark, 1 for the words and 2 to read them. The overlay
    /// stays dark afterwards, and EndRewardsFlow or a reset by the container takes it away.
    /// </summary>
    public async Task StartRewardsFlow(int completed, int total)
    {
        Tweens.Kill(this);
        // Sound and confetti wait until the overlay is fully dark, which is when the words begin
        // to appear.
        _ = Tween.Call(OverlayFadeDuration, () =>
        {
            PuzzleController.Instance.Assets.PlaySound(PuzzleAssets.PuzzleCompletedSound);
            PuzzleViewManager.ShowPuzzleCompletedUIConfetti();
        }).Target(this);
        puzzleCompletedText.GetComponent<Label>()!.UpdateTokenAndRefresh("PUZZLE_DONE", ("NUM", $"{completed}"), ("ALL", $"{total}"));
        (overlayLayer.Opacity, congrataulationText.Opacity, puzzleCompletedText.Opacity) = (0, 0, 0);
        puzzleCompletedText.Frame.AnchoredPosition = place_ - new Vector2(0, PuzzleCompletedStartOffsetY);
        await new Sequence().Append(overlayLayer.Fade(1, OverlayFadeDuration).Ease(Ease.OutSine))
            .Append(congrataulationText.Fade(1, TextFadeDuration).Ease(Ease.OutSine))
            .Join(puzzleCompletedText.Fade(1, TextFadeDuration).Ease(Ease.OutSine))
            .Join(puzzleCompletedText.Frame.MoveAnchored(place_, TextFadeDuration).Ease(Ease.OutSine))
            .Wait(ShowPuzzleTimeAfterAnimation).Target(this);
    }

    /// <summary>Darkens the popup at once, and without words.</summary>
    public void AddOverlays()
    {
        // A fade still running would overwrite the opacities set next.
        Tweens.Kill(this);
        (overlayLayer.Opacity, congrataulationText.Opacity, puzzleCompletedText.Opacity) = (1, 0, 0);
    }

    public async Task EndRewardsFlow()
    {
        await overlayLayer.Fade(0, OverlayFadeDuration).Ease(Ease.OutSine).Target(this);
        // The view may have been destroyed during the fade, and then there is no object left to
        // switch off.
        if (this.Exists()) Object.SetActive(false);
    }
}
