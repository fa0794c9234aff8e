/*
 * Lays out a card for each picture of the event and plays the celebration once all are whole.
 * AllPuzzleContainer.Init fills a pool of PuzzleCard objects, remembers which one is in play and
 * arranges them; BringToFocus relies on that index, so it comes after Init. Each card sets its
 * look from its puzzle's state and passes a press on to the callback it was given.
 * AllPuzzleCompletionView stands apart: it needs BindCollectButtonAction for its button to collect
 * anything, and StartRewardsFlow to start.
 */
using System.Numerics;

namespace Duzu;

/// <summary>All pictures of the event, from the first to the last. When there are many, they are smaller, and can be scrolled.</summary>
public sealed class AllPuzzleContainer : Component
{
    private const int MostWithoutScrolling = 6;
    private const float LargestCard = 1.3f, PuzzleCardScale = .51f, PuzzleCardScaleForSix = .7f, AutoScrollDuration = .6f;

    [Bound] private ScrollView _scrollRect = null!;
    [Bound] private PuzzleCard PuzzleCard = null!;
    private readonly List<PuzzleCard> _PuzzleCardPool = [];
    /// <summary>
    /// Index into the pool of the card to scroll to, which is the puzzle's place in the list given
    /// to Init.
    /// </summary>
    private int inProgress_;

    private Frame PuzzleCardListLayer => _scrollRect.Content!;

    public void Init(IReadOnlyList<PuzzleModel> puzzles, Action<PuzzleModel, int> onClick)
    {
        Views.ShowEach(puzzles.Index(), _PuzzleCardPool, (place, card) =>
        {
            // The index counts from 0 and the player from 1, so the first card gets number 1.
            var (displayNumber, puzzle) = (place.Index + 1, place.Item);
            card.InitialisePuzzleCard(puzzle, displayNumber, () => onClick(puzzle, displayNumber));
        }, () => Views.Copy(PuzzleCard, PuzzleCardListLayer.Object));
        // FindIndex gives -1 when no picture is in play; Max turns that into the first card.
        inProgress_ = Math.Max(0, puzzles.ToList().FindIndex(puzzle => puzzle.State == PuzzleState.InProgress));
        OnRectChanged();
    }

    /// <summary>Brings the picture in play into view, or the first one.</summary>
    public void BringToFocus()
    {
        if (_PuzzleCardPool.Count > 0) _scrollRect.ScrollToTargetObject(_PuzzleCardPool[inProgress_].Object, AutoScrollDuration, focusAt: 0, Ease.OutQuad);
    }

    /// <summary>
    /// Up to six cards share the visible area, at a scale of at most LargestCard. With more, the
    /// cards get a smaller limit and the content grows downwards, so that the rest can be scrolled
    /// to. It runs from Init as well as on a change of size, since the number of cards matters as
    /// much as the room.
    /// </summary>
    protected override void OnRectChanged()
    {
        var shown = _PuzzleCardPool.FindAll(card => card.Object.ActiveSelf);
        var (room, card, largest) = (Frame.Size, PuzzleCard.Frame.Size, LargestCard);
        if (shown.Count > MostWithoutScrolling && room.X > 0)
        {
            // The limit comes from the scale that six cards would have in this room, times .51 /
            // .7. If six cards fit at 1.3, the limit for more of them is about .95.
            largest = CardRows.Arrange(MostWithoutScrolling, room, card, LargestCard)[0].Scale * PuzzleCardScale / PuzzleCardScaleForSix;
            var cell = (card + new Vector2(CardRows.Gap)) * largest;
            // The last card in a row needs no gap after it, so one gap is added to the width
            // before dividing. Max keeps a narrow room from giving zero columns, by which the next
            // line divides.
            var columns = Math.Max(1, (int)((room.X + CardRows.Gap) / cell.X));
            // The integer division rounds up to whole rows: 8 cards in 3 columns give (8 + 2) / 3
            // = 3 rows. The height doesn't go below that of the visible area.
            room.Y = Math.Max(room.Y, (shown.Count + columns - 1) / columns * cell.Y);
        }
        PuzzleCardListLayer.Size = room;
        var homes = CardRows.Arrange(shown.Count, room, card, largest);
        for (var i = 0; i < shown.Count; i++) (shown[i].Frame.AnchoredPosition, shown[i].Frame.Scale) = (homes[i].Place, new Vector2(homes[i].Scale));
    }
}

/// <summary>The card of one picture: whole, in play, or still to come.</summary>
public sealed class PuzzleCard : Component
{
    private const float BreathingScale = .96f, BreathingTime = .8f;

    [Bound] private Frame content = null!;
    [Bound] private Picture cardImage = null!;
    [Bound] private SceneObject inProgressIcon = null!, lockedIcon = null!, emptyBgPattern = null!, CompletedTick = null!;
    [Bound] private ReddotNotif redDot = null!;
    [Bound] private Label cardName = null!;
    private Action _cardClickAction = static () => { };
    private bool _shouldPlayBreathingAnimation;

    /// <summary>
    /// Cards come from a pool and can be filled again with another puzzle, so each part is switched
    /// both on and off here, and nothing stays from the earlier one.
    /// </summary>
    public void InitialisePuzzleCard(PuzzleModel puzzle, int displayNumber, Action onCardClickAction)
    {
        _cardClickAction = onCardClickAction;
        var isCompleted = puzzle.State == PuzzleState.Completed;
        cardImage.Object.SetActive(isCompleted);
        if (isCompleted) cardImage.Image = PuzzleController.Instance.Assets.GetSprite(puzzle.AssetId);
        emptyBgPattern.SetActive(!isCompleted);
        inProgressIcon.SetActive(puzzle.State == PuzzleState.InProgress);
        lockedIcon.SetActive(puzzle.State == PuzzleState.Locked);
        cardName.UpdateTokenAndRefresh("PUZZLE_NUM_TOKEN", ("num", $"{displayNumber}"));
        // The tick waits until the reward has been collected; a whole picture with a waiting
        // reward goes without it.
        CompletedTick.SetActive(isCompleted && !PuzzleController.Instance.IsRewardAvailable(puzzle.PageId));
        if (isCompleted && PuzzleController.Instance.PuzzleCacheHelper.ShouldShowCompletedPuzzleRedDot(puzzle.PageId)) redDot.ShowDot();
        else redDot.UpdateNum(0);
        content.Object.GetComponent<Looks>()!.Set("inProgressOuterBorder", puzzle.State == PuzzleState.InProgress);
        _shouldPlayBreathingAnimation = puzzle.State == PuzzleState.InProgress;
        ToggleBreathingAnimation(_shouldPlayBreathingAnimation);
    }

    protected override void OnEnabled() => ToggleBreathingAnimation(_shouldPlayBreathingAnimation);
    protected override void OnDisabled() => ToggleBreathingAnimation(false);

    /// <summary>
    /// The running tween is ended and the scale put back first, since a card stopped in mid-breath
    /// would otherwise keep its smaller size. The flag outlives disabling, which lets OnEnabled
    /// start the breathing again.
    /// </summary>
    private void ToggleBreathingAnimation(bool isOn)
    {
        Tweens.Kill(content);
        content.Scale = Vector2.One;
        if (isOn && IsRunning) content.Scale(BreathingScale, BreathingTime).Ease(Ease.InOutSine).Yoyo();
    }

    private void OnPressed() => _cardClickAction();
}

/// <summary>Celebrates that all pictures are whole: the reward for all of them comes down, and can be collected.</summary>
public sealed class AllPuzzleCompletionView : Component
{
    /// <summary>
    /// In seconds, the intro runs from 1 to 2 and the congratulations from 2 to 2.6, just when the
    /// confetti comes. The button fades in from 2.85 to 3.25. A change to one of the first
    /// durations therefore calls for a look at SoundDelay and ConfettiDelay, which count from the
    /// start.
    /// </summary>
    private const float IntroStartDelay = 1, IntroTransitionDuration = 1, RewardsMoveOffsetY = 811, CongratsFadeDuration = .6f, ButtonRevealGap = .25f,
        ButtonFadeDuration = .4f, CongratsStartOffsetY = 200,
        SoundDelay = 1.6f, ConfettiDelay = 2.6f;

    [Bound] private CanvasGroup overlayCanvasGroup = null!, congratsCanvasGroup = null!, rewardsCanvasGroup = null!;
    [Bound] private Button collectButton = null!;
    [Bound] private Label EventName = null!;
    [Bound] public RewardCards Rewards = null!;
    private Vector2 _congratsOriginalPosition, rewardsPlace_;

    private Func<Button, Task> collect_ = static _ => Task.CompletedTask;

    /// <summary>
    /// Keeps the places from the layout, because StartRewardsFlow moves both groups away from them
    /// and needs them as targets on each run.
    /// </summary>
    protected override void OnCreated() =>
        (_congratsOriginalPosition, rewardsPlace_) = (congratsCanvasGroup.Frame.AnchoredPosition, rewardsCanvasGroup.Frame.AnchoredPosition);
    protected override void OnDisabled() => Tweens.Kill(this);

    public void BindCollectButtonAction(Func<Button, Task> collect) => collect_ = collect;

    public void StartRewardsFlow(JSONNode rewards)
    {
        // Ends a run that is still going, whose tweens would work against the starting values set
        // below.
        Tweens.Kill(this);
        Object.SetActive(true);
        EventName.UpdateTokenAndRefresh(PuzzleController.Instance.Assets.EventNameToken);
        if (Rewards.Show(TokkaraPassReward.DeserializeBulk(rewards))) Rewards.Deal();
        var button = collectButton.GetComponent<CanvasGroup>()!;
        (overlayCanvasGroup.Opacity, congratsCanvasGroup.Opacity, rewardsCanvasGroup.Opacity, button.Opacity, collectButton.Interactable) = (0, 0, 0, 0, false);
        // Both groups start away from their places and meet there: the rewards from 811 above, the
        // congratulations from 200 below.
        rewardsCanvasGroup.Frame.AnchoredPosition = rewardsPlace_ + new Vector2(0, RewardsMoveOffsetY);
        congratsCanvasGroup.Frame.AnchoredPosition = _congratsOriginalPosition - new Vector2(0, CongratsStartOffsetY);
        // The button can't be pressed until the last step of the chain, after it has fully faded
        // in. Target ties the sequence to this view, so that disabling it ends the rest, sound and
        // confetti included.
        new Sequence().Wait(IntroStartDelay)
            .Append(overlayCanvasGroup.Fade(1, IntroTransitionDuration).Ease(Ease.OutSine))
            .Join(rewardsCanvasGroup.Fade(1, IntroTransitionDuration).Ease(Ease.OutSine))
            .Join(rewardsCanvasGroup.Frame.MoveAnchored(rewardsPlace_, IntroTransitionDuration).Ease(Ease.OutSine))
            .Append(congratsCanvasGroup.Fade(1, CongratsFadeDuration).Ease(Ease.OutSine))
            .Join(congratsCanvasGroup.Frame.MoveAnchored(_congratsOriginalPosition, CongratsFadeDuration).Ease(Ease.OutSine))
            .Wait(ButtonRevealGap).Append(button.Fade(1, ButtonFadeDuration).Ease(Ease.OutSine)).Append(() => collectButton.Interactable = true)
            .Insert(SoundDelay, static () => PuzzleController.Instance.Assets.PlaySound(PuzzleAssets.PuzzleEventCompletedSound))
            .Insert(ConfettiDelay, PuzzleViewManager.ShowAllPuzzleCompletedUIConfetti).Target(this);
    }

    private Task OnCollect()
    {
        SoundManager.Instance.PlayClickSound();
        return collect_(collectButton);
    }
}
