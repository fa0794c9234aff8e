using SkiaSharp;

namespace Duzu;

/// <summary>The picture of a reward.</summary>
public sealed class EventRewardIcon : Component
{
    private const float BetweenBeats = 3, BeatTime = .6f, Beat = 1.1f;

    [Bound] private Picture renderImage = null!, rentIcon = null!;
    private bool isGrand_;

    protected override void OnEnabled() => Schedule(ShowGrandPrize, BetweenBeats, BetweenBeats);
    protected override void OnDisabled() => CancelAll();

    /// <param name="reward">The reward.</param>
    /// <param name="isGrand">Whether it's the greatest there is: now and then it moves.</param>
    public void init(TokkaraPassReward reward, bool isGrand = false)
    {
        isGrand_ = isGrand;
        var look = RewardRendererHelper.GetRenderValues(reward);
        renderImage.Art = BundleItemCard.Heap(reward) ?? look.Art;
        rentIcon.Art = look.Mark;
        rentIcon.Object.SetActive(look.Mark.Length > 0);
    }

    public void SetScaleForRewardImg(float scale) => renderImage.Frame.Scale = new(scale);

    private void ShowGrandPrize()
    {
        if (isGrand_)
            new Sequence().Append(renderImage.Frame.Scale(Beat, BeatTime).Ease(Ease.InOutSine))
                .Append(renderImage.Frame.Scale(1, BeatTime).Ease(Ease.InOutSine)).CompleteWhenStopped();
    }
}

/// <summary>Shows what a milestone brings on one track: up to two rewards of it, and whether the player has them.</summary>
public sealed class EventRewardCard2 : Component
{
    private const float BounceTime = .22f, OpenTime = .35f, ShakeTime = .4f;

    [Bound] private EventRewardIcon icon1 = null!, icon2 = null!;
    [Bound] private Label amount1 = null!, amount2 = null!;
    [Bound] private SceneObject TickIcon = null!, RedDot = null!, LockIcon = null!;
    /// <summary>The light round the greatest reward of all, golden for whoever will get it.</summary>
    [Bound] private Picture sparkles = null!;
    private static readonly SKColor gold_ = new(255, 214, 0);
    private EventMilestone milestone_ = null!;
    private string tier_ = QuestPart.FreeTier;
    private List<TokkaraPassReward> rewards_ = [];

    /// <summary>Called to choose the milestone.</summary>
    public Action? defaultAction_ { get; set; }

    public void init(EventMilestone milestone, string tier, bool isFinalLayer)
    {
        (milestone_, tier_, rewards_) = (milestone, tier, QuestController.GetOrderedMultipleViewRewards(milestone.GetRewards(tier)));
        var isGrand = isFinalLayer && tier == QuestPart.PassTier;
        foreach (var (i, (icon, amount)) in new[] { (icon1, amount1), (icon2, amount2) }.Index())
        {
            var reward = rewards_.ElementAtOrDefault(i);
            icon.Object.SetActive(reward != null);
            if (reward != null) icon.init(reward, isGrand);
            amount.Text = reward == null ? "" : RewardRendererHelper.GetRenderValues(reward).Text;
            amount.Object.SetActive(amount.Text.Length > 0);
        }
        sparkles.Object.SetActive(isFinalLayer);
        sparkles.Color = isGrand && QuestController.Instance.HasOwnedEventPass ? gold_ : SKColors.White;
        UpdateDynamicUI();
    }

    private void UpdateDynamicUI()
    {
        var isFree = tier_ == QuestPart.FreeTier;
        var (isCollected, isReady) = isFree
            ? (milestone_.HasCollectedRewards, milestone_.CanShowRedDot)
            : (milestone_.HasCollectedPremiumReward, milestone_.CanShowRedDotPremium);
        TickIcon.SetActive(isCollected);
        RedDot.SetActive(isReady);
        LockIcon.Frame.Scale = new(1);
        LockIcon.SetActive(!isFree && !QuestController.Instance.HasOwnedEventPass);
        var looks = GetComponent<Looks>()!;
        looks.Set("ready", isReady);
        looks.Set("collected", isCollected);
    }

    /// <summary>Shows the lock of a pass that was bought, which is still there until it opens.</summary>
    public void SetLockState() => LockIcon.SetActive(true);

    /// <param name="delay">Seconds to wait, while the locks of the cards before this one open.</param>
    public void PlayUnLockAnimationOnce(float delay)
    {
        Schedule(TriggerScale, delay);
        new Sequence().Append(LockIcon.Frame.Scale(1.2f, BounceTime).Ease(Ease.OutQuad)).Append(LockIcon.Frame.Scale(0, OpenTime).Ease(Ease.InBack))
            .Delay(delay).Target(LockIcon).OnKill(() => { if (LockIcon.Exists()) LockIcon.SetActive(false); });
    }

    private void TriggerScale() => new Sequence().Append(Frame.Scale(1.2f, .03f)).Append(Frame.Scale(1, BounceTime)).Target(Object).CompleteWhenStopped();

    private void PlayLockAnimationOnce() => LockIcon.Frame.ShakeRotation(18, ShakeTime).CompleteWhenStopped();

    /// <summary>Shows the reward more closely, and the tasks that lead to it.</summary>
    private void OnClick()
    {
        if (LockIcon.ActiveSelf) PlayLockAnimationOnce();
        RewardPreviewHandler.TryShowPreviewSequence(rewards_, rewards_.FindIndex(RewardPreviewHandler.HasPreview), new()
        {
            kingdom = $"event_{milestone_.Id}_reward_preview", class_ = QuestController.getTierNameForStats(tier_),
        });
        defaultAction_?.Invoke();
    }
}
