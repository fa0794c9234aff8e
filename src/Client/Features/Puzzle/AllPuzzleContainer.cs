using System.Numerics;

namespace Duzu;

/// <summary>All pictures of the event, from the first to the last.</summary>
public sealed class AllPuzzleContainer : Component
{
    private const float LargestCard = 1.3f;

    [Bound] private PuzzleCard PuzzleCard = null!;
    private readonly List<PuzzleCard> puzzleCardPool_ = [];

    public void Init(IReadOnlyList<PuzzleModel> puzzles, Action<PuzzleModel, int> onClick)
    {
        while (puzzleCardPool_.Count < puzzles.Count) puzzleCardPool_.Add(Views.Copy(PuzzleCard, Object));
        foreach (var (i, card) in puzzleCardPool_.Index())
        {
            card.Object.SetActive(i < puzzles.Count);
            if (i >= puzzles.Count) continue;
            var (puzzle, displayNumber) = (puzzles[i], i + 1);
            card.InitialisePuzzleCard(puzzle, displayNumber, () => onClick(puzzle, displayNumber));
        }
        OnRectChanged();
    }

    protected override void OnRectChanged()
    {
        var shown = puzzleCardPool_.FindAll(card => card.Object.ActiveSelf);
        var homes = CardRows.Arrange(shown.Count, Frame.Size, PuzzleCard.Frame.Size, LargestCard);
        for (var i = 0; i < shown.Count; i++) (shown[i].Frame.AnchoredPosition, shown[i].Frame.Scale) = (homes[i].Place, new Vector2(homes[i].Scale));
    }
}

/// <summary>One of them: whole, in play, or still to come.</summary>
public sealed class PuzzleCard : Component
{
    private const float BreathingScale = .96f, BreathingTime = .8f;

    [Bound] private Frame content = null!;
    [Bound] private Picture cardImage = null!;
    [Bound] private SceneObject inProgressIcon = null!, lockedIcon = null!, CompletedTick = null!;
    [Bound] private ReddotNotif redDot = null!;
    [Bound] private Label cardName = null!;
    private Action onCardClickAction_ = static () => { };
    private bool shouldPlayBreathingAnimation_;

    public void InitialisePuzzleCard(PuzzleModel puzzle, int displayNumber, Action onCardClickAction)
    {
        onCardClickAction_ = onCardClickAction;
        var isCompleted = puzzle.State == PuzzleState.Completed;
        cardImage.Object.SetActive(isCompleted);
        if (isCompleted) cardImage.Image = PuzzleController.Instance.Assets.GetSprite(puzzle.AssetId);
        inProgressIcon.SetActive(puzzle.State == PuzzleState.InProgress);
        lockedIcon.SetActive(puzzle.State == PuzzleState.Locked);
        cardName.UpdateTokenAndRefresh("PUZZLE_NUM_TOKEN", new Dictionary<string, string> { ["num"] = $"{displayNumber}" });
        CompletedTick.SetActive(isCompleted && !PuzzleController.Instance.IsRewardAvailable(puzzle.PageId));
        redDot.UpdateNum(isCompleted && PuzzleController.Instance.PuzzleCacheHelper.ShouldShowCompletedPuzzleRedDot(puzzle.PageId) ? 1 : 0);
        content.Object.GetComponent<Looks>()!.Set("ready", puzzle.State == PuzzleState.InProgress);
        shouldPlayBreathingAnimation_ = puzzle.State == PuzzleState.InProgress;
        ToggleBreathingAnimation(shouldPlayBreathingAnimation_);
    }

    protected override void OnEnabled() => ToggleBreathingAnimation(shouldPlayBreathingAnimation_);
    protected override void OnDisabled() => ToggleBreathingAnimation(false);

    private void ToggleBreathingAnimation(bool isOn)
    {
        Tweens.Kill(content);
        content.Scale = Vector2.One;
        if (isOn && IsRunning) content.Scale(BreathingScale, BreathingTime).Ease(Ease.InOutSine).Yoyo();
    }

    private void OnPressed() => onCardClickAction_();
}

/// <summary>All pictures are whole: what there is for all of them comes down, and can be collected.</summary>
public sealed class AllPuzzleCompletionView : Component
{
    private const float IntroStartDelay = 1, IntroTransitionDuration = 1, RewardsMoveOffsetY = 811, CongratsFadeDuration = .6f, ButtonRevealGap = .25f, ButtonFadeDuration = .4f, CongratsStartOffsetY = 200,
        SoundDelay = 1.6f, ConfettiDelay = 2.6f;

    [Bound] private CanvasGroup overlayLayer = null!, congratsTextLayer = null!, rewardsLayer = null!;
    [Bound] private Button collectButton = null!;
    [Bound] private Label EventName = null!;
    [Bound] private RewardCards Rewards = null!;
    private Vector2 congratsPlace_, rewardsPlace_;

    /// <summary>The player wants it, with that button.</summary>
    public event Func<Button, Task>? Collected;

    protected override void OnCreated() => (congratsPlace_, rewardsPlace_) = (congratsTextLayer.Frame.AnchoredPosition, rewardsLayer.Frame.AnchoredPosition);
    protected override void OnDisabled() => Tweens.Kill(this);

    public void StartRewardsFlow(JSONNode rewards)
    {
        Tweens.Kill(this);
        Object.SetActive(true);
        EventName.UpdateTokenAndRefresh(PuzzleController.Instance.Assets.EventNameToken);
        if (Rewards.Show(TokkaraPassReward.DeserializeBulk(rewards))) Rewards.Deal();
        var button = collectButton.GetComponent<CanvasGroup>()!;
        (overlayLayer.Opacity, congratsTextLayer.Opacity, rewardsLayer.Opacity, button.Opacity, collectButton.Interactable) = (0, 0, 0, 0, false);
        rewardsLayer.Frame.AnchoredPosition = rewardsPlace_ + new Vector2(0, RewardsMoveOffsetY);
        congratsTextLayer.Frame.AnchoredPosition = congratsPlace_ - new Vector2(0, CongratsStartOffsetY);
        new Sequence().Wait(IntroStartDelay)
            .Append(overlayLayer.Fade(1, IntroTransitionDuration).Ease(Ease.OutSine)).Join(rewardsLayer.Fade(1, IntroTransitionDuration).Ease(Ease.OutSine))
            .Join(rewardsLayer.Frame.MoveAnchored(rewardsPlace_, IntroTransitionDuration).Ease(Ease.OutSine))
            .Append(congratsTextLayer.Fade(1, CongratsFadeDuration).Ease(Ease.OutSine)).Join(congratsTextLayer.Frame.MoveAnchored(congratsPlace_, CongratsFadeDuration).Ease(Ease.OutSine))
            .Wait(ButtonRevealGap).Append(button.Fade(1, ButtonFadeDuration).Ease(Ease.OutSine)).Append(() => collectButton.Interactable = true)
            .Insert(SoundDelay, static () => PuzzleController.Instance.Assets.PlaySound(PuzzleAssets.PuzzleEventCompletedSound)).Insert(ConfettiDelay, PuzzleViewManager.ShowAllPuzzleCompletedUIConfetti).Target(this);
    }

    private Task OnCollect()
    {
        SoundManager.Instance.PlayClickSound();
        return Collected?.Invoke(collectButton) ?? Task.CompletedTask;
    }
}
