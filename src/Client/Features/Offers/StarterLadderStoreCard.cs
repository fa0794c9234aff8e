using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>A newcomer's ladder in the store: its next step, those that follow, and the way to all of them.</summary>
public sealed class StarterLadderStoreCard : Component
{
    internal const string Id = "starter_ladder";
    private const float TurnTime = .3f, StepWidth = 250, PriceWidth = 220, IntroThere = 1.5f, IntroBack = 1;

    [Bound] private OfferClock _timerUI = null!;
    [Bound] private StarterLadderCard _activeCard = null!, StarterLadderCell = null!;
    [Bound] private SceneObject _starterCarouselView = null!, _purchaseInitText = null!, _lastCardMessageHolder = null!;
    /// <summary>Takes the taps while the steps pass by.</summary>
    [Bound] private SceneObject _eventBlocker = null!;
    [Bound] private ScrollView _carousalScroller = null!;
    [Bound] private Button prevButtonGo = null!, nextButtonGo = null!;
    [Bound] private Label _pageCounterText = null!;
    [Bound] private StarterLadderCardClaimAnimation _rewardCardAnimation = null!;
    private readonly List<StarterLadderCard> cells_ = [];
    private int pointer_ = int.MaxValue, page_ = -1;
    /// <summary>The place to which the last press of an arrow scrolls the steps, and when they get there.</summary>
    private (float Offset, double Time) turn_;

    /// <summary>Whether the card lets all steps pass by once, as it does for a player who has opened the store for the ladder.</summary>
    internal static bool ShouldPlayIntroAnimation { get; set; }

    private static LadderSaleAbstract Ladder => LadderSaleFeatureController.Instance.Starter;

    /// <summary>Whether a step was taken, and the one after it still has to take its place.</summary>
    private bool IsStepBehind => Ladder.CanShowLadder && Ladder.LadderProgressPointer == pointer_ + 1 && cells_.Count > 0;

    protected override void OnFrame()
    {
        // What it has brought is seen first.
        if (IsStepBehind && !DuzuRewardController.Instance.IsShowing) OnRewardCollected();
        (prevButtonGo.Interactable, nextButtonGo.Interactable) = (_carousalScroller.Offset.X > 1, _carousalScroller.Offset.X < _carousalScroller.Range.X - 1);
        // The last ones are seen together.
        var page = nextButtonGo.Interactable ? cells_.Count(cell => cell.Frame.OffsetMax.X < _carousalScroller.Offset.X) : cells_.Count - 1;
        if (page == page_) return;
        page_ = page;
        _pageCounterText.Text = $"{page + 1}/{cells_.Count}";
    }

    private void OnOpen()
    {
        SoundManager.Instance.PlayClickSound();
        LadderSalesPopup.Show(Ladder);
    }

    protected override void OnEnabled()
    {
        Follow(LadderSaleFeatureController.Instance.Changed, OnLadderChanged);
        _rewardCardAnimation.Reset();
        _activeCard.GetComponent<CanvasGroup>()!.Opacity = 1;
        if (ShouldPlayIntroAnimation || !IsStepBehind) RefreshView();
        _eventBlocker.SetActive(false);
        ShouldPlayIntroAnimation &= cells_.Count > 1;
        if (ShouldPlayIntroAnimation) StartRoutine(PlayIntroAnimation());
    }

    private IEnumerator PlayIntroAnimation()
    {
        _eventBlocker.SetActive(true);
        // By then they have their places.
        yield return Wait.EndOfFrame;
        _carousalScroller.ScrollTo(_carousalScroller.Range, IntroThere, Ease.OutCubic);
        yield return Wait.Seconds(IntroThere);
        _carousalScroller.ScrollTo(Vector2.Zero, IntroBack, Ease.OutCubic);
        yield return Wait.Seconds(IntroBack);
        // The store may have filled its page anew in between, and hidden this for a moment: then they pass by from the start.
        ShouldPlayIntroAnimation = false;
        _eventBlocker.SetActive(false);
    }

    private void OnLadderChanged()
    {
        if (!IsStepBehind && !_rewardCardAnimation.IsPlaying) RefreshView();
    }

    /// <summary>Moves the next step into the place of the one that was taken.</summary>
    private void OnRewardCollected()
    {
        pointer_ = Ladder.LadderProgressPointer;
        _eventBlocker.SetActive(true);
        // The player may have leafed on.
        _carousalScroller.ScrollTo(Vector2.Zero);
        _rewardCardAnimation.UpdateRewardAnimCard(pointer_, Ladder);
        _rewardCardAnimation.AnimateFlyToLeft(cells_[0], _activeCard, () =>
        {
            _eventBlocker.SetActive(false);
            RefreshView();
        });
    }

    private void RefreshView()
    {
        // When nothing is left of it, the store has one section less.
        var ladder = Ladder;
        if (!ladder.CanShowLadder) return;
        _timerUI.Count(() => ladder.PurchaseInited ? ladder.SecondsLeft : 0);
        _purchaseInitText.SetActive(!ladder.PurchaseInited);
        _activeCard.Initialize(ladder.LadderProgressPointer, ladder, isLocked: false);
        foreach (var cell in cells_) cell.Object.Destroy();
        cells_.Clear();
        for (var tier = ladder.LadderProgressPointer + 1; tier < ladder.getTotalTierCount(); tier++)
        {
            var cell = Views.Copy(StarterLadderCell, _carousalScroller.Content!.Object);
            cell.Frame.Width = PriceWidth + StepWidth * LadderSaleAbstract.RewardsOf(ladder.Tiers[tier]).Count();
            cell.Initialize(tier, ladder, isLocked: true);
            cells_.Add(cell);
        }
        page_ = -1;
        _starterCarouselView.SetActive(cells_.Count > 0);
        _lastCardMessageHolder.SetActive(cells_.Count == 0);
        _carousalScroller.ScrollTo(Vector2.Zero);
        pointer_ = ladder.LadderProgressPointer;
    }

    private void OnPrevious() => OnNextPrevClicked(isNext: false);
    private void OnNext() => OnNextPrevClicked(isNext: true);

    /// <summary>Scrolls to where the next step begins, or the one before.</summary>
    private void OnNextPrevClicked(bool isNext)
    {
        SoundManager.Instance.PlayClickSound();
        var from = Engine.Clock.Time < turn_.Time ? turn_.Offset : _carousalScroller.Offset.X;
        var steps = cells_.Select(cell => cell.Frame.OffsetMin.X);
        turn_ = (isNext ? steps.FirstOrDefault(step => step > from + 1, from) : steps.LastOrDefault(step => step < from - 1), Engine.Clock.Time + TurnTime);
        _carousalScroller.ScrollTo(new(turn_.Offset, 0), TurnTime, Ease.OutCubic);
    }
}

/// <summary>Shows how the next step springs open among the others, and flies to where the last one stood.</summary>
public sealed class StarterLadderCardClaimAnimation : Component
{
    private const float moveDuration = .3f, startScale = .8f, targetScale = 1, Pause = .5f, PunchTime = .2f;

    /// <summary>The place that moves and grows; the card in it has its own motions.</summary>
    [Bound] private Frame rewardAnimCardRectTransform = null!;
    [Bound] private StarterLadderCard _rewardAnimCard = null!;

    internal bool IsPlaying => rewardAnimCardRectTransform.Object.ActiveSelf;

    public void UpdateRewardAnimCard(int tier, LadderSaleAbstract ladderSaleController)
    {
        Reset();
        // It only knows its parts once it's there.
        rewardAnimCardRectTransform.Object.SetActive(true);
        _rewardAnimCard.Initialize(tier, ladderSaleController, isLocked: true);
    }

    public void Reset()
    {
        Tweens.Kill(rewardAnimCardRectTransform);
        rewardAnimCardRectTransform.Object.SetActive(false);
        rewardAnimCardRectTransform.Scale = new(startScale);
    }

    /// <param name="from">The step that flies; it leaves a gap there.</param>
    /// <param name="to">The step that was taken; it's gone at once.</param>
    /// <param name="completeAction">Shows both anew.</param>
    public void AnimateFlyToLeft(StarterLadderCard from, StarterLadderCard to, Action completeAction)
    {
        var card = rewardAnimCardRectTransform;
        foreach (var gone in new[] { from, to }) gone.GetComponent<CanvasGroup>()!.Opacity = 0;
        (card.Size, card.Position) = (from.Frame.Size, from.Frame.Position);
        card.PunchScale(card.Scale * .1f, PunchTime);
        _rewardAnimCard.PlayUnLockAnimationOnce();
        new Sequence().Wait(Pause).Append(card.Move(to.Frame.Position, moveDuration).Ease(Ease.OutCubic))
            .Join(card.Resize(to.Frame.Size, moveDuration).Ease(Ease.OutCubic)).Join(card.Scale(targetScale, moveDuration).Ease(Ease.OutCubic)).Append(() =>
            {
                Reset();
                to.GetComponent<CanvasGroup>()!.Opacity = 1;
                completeAction();
            }).Target(card);
    }
}
