/*
 * Shows one milestone of a streak as a row of tokens with its reward, and lets the moves that
 * change it slide over the card. InGameStreakPlace copies the card, Setup creates the tokens, and
 * UpdateState then fills them up to the current progress. Moves and decay go through one queue,
 * from which PlayNextAction takes the next when the last has gone. The card can slide in from the
 * right, and out to the left, where it is destroyed.
 */
using System.Numerics;

namespace Duzu;

/// <summary>The place of the streak's card. What reaches beyond it isn't seen.</summary>
public sealed class InGameStreakPlace : Component
{
    [Bound] public InGameStreakCardUI inGameStreakCardPrefab = null!;

    public InGameStreakCardUI CreateCard() => Views.Copy(inGameStreakCardPrefab, Object);
}

/// <summary>
/// Shows the milestone that the player is filling, with its tokens and its reward. The move that has just changed it slides over the card for a moment.
/// </summary>
public sealed class InGameStreakCardUI : Component
{
    private const float cardSlideDuration = .3f, actionPerformedMoveDuration = .1f, actionPerformedResetDelay = 1.5f;

    [Bound] private SceneObject milestoneParent = null!;
    [Bound] private InGameStreakMilestoneTokenUI milestoneTokenPrefab = null!;
    [Bound] private Picture rewardImage = null!;
    [Bound] private Label rewardValueText = null!;
    [Bound] private Button infoButton = null!;
    [Bound] private Frame actionPerformedContainer = null!;
    [Bound] private Picture actionPerformedImage = null!;
    [Bound] private Label actionPerformedText = null!, actionPerformedTokenCountText = null!;

    private readonly List<InGameStreakMilestoneTokenUI> milestoneTokens = [];
    private readonly Queue<Action> _actionQueue = [];
    private Vector2 actionPerformedDefaultPosition;
    private bool _isShowingAction;

    public InGameStreakStateData CurrentStateData { get; private set; } = new();
    public Picture RewardVisual => rewardImage;

    private string Progress => $"{CurrentStateData.currentMilestoneIndex}_{CurrentStateData.currentProgress}_{milestoneTokens.Count}";

    protected override void OnCreated()
    {
        // Kept before any slide moves the container, as each slide starts from this place.
        actionPerformedDefaultPosition = actionPerformedContainer.AnchoredPosition;
        infoButton.Clicked += OpenInfoPopup;
    }

    /// <summary>
    /// The tokens must exist before the state is shown, and Progress counts them for the
    /// statistics. It adds tokens without removing any, so it is meant for one call per card.
    /// </summary>
    public void Setup(InGameStreakMilestoneConfig milestone, InGameStreakStateData state)
    {
        CreateMilestoneTokens(milestone.targetSp);
        UpdateReward(milestone.reward);
        UpdateState(state);
        TW.StatsController.CountV2("popup", 1, "hot_rolls", "show", "streak_meter", Progress);
    }

    private void CreateMilestoneTokens(int count)
    {
        for (var i = 0; i < count; i++) milestoneTokens.Add(Views.Copy(milestoneTokenPrefab, milestoneParent));
    }

    /// <summary>
    /// A powerup above 0 goes before all else in the node: with 2, the reward is a free power-up
    /// with a daily limit of 2. Otherwise the reward reads the node itself.
    /// </summary>
    private void UpdateReward(JSONNode told)
    {
        var reward = new TokkaraPassReward();
        if (told["powerup"].Int is > 0 and var powerUps) (reward.type, reward.freePowerupDailyLimit) = (TokkaraPassReward.RewardType.FREE_POWERUP, powerUps);
        else reward.Deserialize(told);
        var look = RewardRendererHelper.GetRenderValues(reward);
        (rewardImage.Art, rewardValueText.Text) = (look.Art, look.Text);
    }

    public void UpdateState(InGameStreakStateData state)
    {
        CurrentStateData = state;
        // With a progress of 3, the tokens 0 to 2 are filled. This also ends any blinking, so a
        // decay warning lasts until the next update.
        for (var i = 0; i < milestoneTokens.Count; i++) milestoneTokens[i].SetCompleted(i < state.currentProgress);
    }

    /// <summary>
    /// Shows the milestone as complete through a changed copy; the state object that was passed in
    /// stays as it was.
    /// </summary>
    public void Fill() => UpdateState(CurrentStateData with { currentProgress = milestoneTokens.Count });

    /// <summary>Lets the last tokens blink: they may go.</summary>
    public void ShowDecayWarning(int tokens)
    {
        // With a progress of 4 and 2 tokens at risk, tokens 2 and 3 blink. The lower bound matters
        // when more are at risk than there are.
        for (var i = Math.Max(0, CurrentStateData.currentProgress - tokens); i < CurrentStateData.currentProgress; i++) milestoneTokens[i].StartDecayBlink();
    }

    /// <param name="move">What the player has done, or suffered.</param>
    /// <param name="tokenCount">How many tokens that has brought; below 0 for tokens that it has cost.</param>
    /// <param name="whenSeen">Called in any case.</param>
    public void EnqueuePerformedAction(GamePlayAction move, int tokenCount, Action whenSeen)
    {
        // A move without a definition isn't shown, and its whenSeen runs at once, ahead of those
        // still queued.
        if (Array.Find(InGameStreakMoveDefinition.All, definition => definition.move == move) is not { } shown)
        {
            whenSeen();
            return;
        }
        Enqueue(() =>
        {
            TW.StatsController.CountV2("popup", 1, "hot_rolls", "show", "action_popup", $"{move}", $"{tokenCount}");
            actionPerformedImage.Art = shown.image;
            actionPerformedText.UpdateTokenAndRefresh(shown.textLocalizationKey);
            ShowCount(tokenCount);
        }, whenSeen);
    }

    public void ShowDecayAction(InGameStreakDecayConfig decay, Action whenSeen) => Enqueue(() =>
    {
        actionPerformedImage.Art = "Art/hourglass";
        actionPerformedText.UpdateTokenAndRefresh("IGS_DECAY_ACTION_TOKEN", ("NUM", $"{decay.zeroSpTurns}"));
        // The rules give the penalty without a sign, so it is negated to appear as a loss.
        ShowCount(-decay.zeroSpPenalty);
    }, whenSeen);

    private void ShowCount(int tokens) => actionPerformedTokenCountText.Text = tokens > 0 ? $"+{tokens}" : $"−{-tokens}";

    /// <summary>
    /// The content is filled in only when its turn comes, since all actions share one container and
    /// would overwrite the one on display.
    /// </summary>
    private void Enqueue(Action fill, Action whenSeen)
    {
        _actionQueue.Enqueue(() =>
        {
            fill();
            var (hidden, shown) = (actionPerformedDefaultPosition, actionPerformedDefaultPosition with { Y = 0 });
            // Uses OnKill rather than completion, so that a slide stopped early also calls
            // whenSeen, on which the caller may be waiting.
            UiAnimations.SlideInThenOut_BasedOnAnchoreedPos(actionPerformedContainer, hidden, shown, actionPerformedMoveDuration, actionPerformedResetDelay)
                .OnKill(() =>
                {
                    // Cleared first, so that whenSeen may queue another action and have it start.
                    _isShowingAction = false;
                    whenSeen();
                    // Checked after whenSeen, as the card may be gone by then.
                    if (this.Exists()) PlayNextAction();
                });
        });
        PlayNextAction();
    }

    /// <summary>
    /// Does nothing while an action shows or the queue is empty, so it can be called after each
    /// addition and each end.
    /// </summary>
    private void PlayNextAction()
    {
        if (_isShowingAction || !_actionQueue.TryDequeue(out var show)) return;
        _isShowingAction = true;
        show();
    }

    /// <summary>
    /// Own width plus the parent's, which is far enough to lie wholly outside it. It needs a
    /// parent.
    /// </summary>
    private Vector2 Beside => new(Frame.Width + Frame.Parent!.Width, 0);

    public void AnimateOutToLeft() =>
        Frame.MoveAnchored(-Beside, cardSlideDuration).Ease(Ease.InCubic).OnComplete(() => Object.Destroy()).CompleteWhenStopped();

    public void AnimateInFromRight()
    {
        Frame.AnchoredPosition = Beside;
        Frame.MoveAnchored(default, cardSlideDuration).Ease(Ease.OutCubic).CompleteWhenStopped();
    }

    private void OpenInfoPopup()
    {
        TW.StatsController.CountV2("button", 1, "hot_rolls", "info_button", "click", Progress);
        SoundManager.Instance.PlayClickSound();
        ActionShowPopup.Create(POPUPS.INGAME_STREAK_INFO_POPUP).RunAction();
    }
}

/// <summary>The place of one token.</summary>
public sealed class InGameStreakMilestoneTokenUI : Component
{
    [Bound] private Picture iconObject = null!;

    public void SetCompleted(bool isCompleted)
    {
        StopDecayBlink();
        // Tested before the icon is switched on, so just a newly filled token jumps, not each one
        // at every update.
        if (isCompleted && !iconObject.Object.ActiveSelf) Frame.PunchScale(new(.5f), .4f);
        iconObject.Object.SetActive(isCompleted);
    }

    public void StartDecayBlink() => iconObject.Fade(.25f, .45f).Ease(Ease.InOutSine).Yoyo();

    /// <summary>
    /// A fade that is killed leaves the icon half transparent, so full opacity is restored.
    /// </summary>
    private void StopDecayBlink()
    {
        Tweens.Kill(iconObject);
        iconObject.Color = iconObject.Color.WithAlpha(255);
    }
}
