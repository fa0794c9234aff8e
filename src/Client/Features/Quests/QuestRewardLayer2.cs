using System.Numerics;

namespace Duzu;

/// <summary>
/// The ladder of a quest with a pass: what each milestone brings on both tracks. The last one is always in sight, the others scroll when
/// there are many.
/// </summary>
public sealed class QuestRewardLayer2 : Component
{
    private const int shortQuestMilestoneCount = 5;
    private const float Gap = 8, LongCard = 132, BesideCards = 410, unlockScroll = .4f, scrollTillEndDuration = .4f,
        scrollBackTimeDelay = 1, BetweenLocks = .22f;
    private const float ShineDelay = .5f, ShineTime = 5, PurchaseSlideTime = 1.2f, startPosition = -320;

    [Bound] private ScrollView scrollRect = null!;
    [Bound] private SceneObject cointainer = null!, PassOwned = null!, PurchaseOption = null!, postUnlockShine = null!, fixedBarrier = null!;
    [Bound] private Frame iapSurfacing = null!;
    [Bound] private EventPopupCard2 card = null!, finalCard = null!;
    [Bound] private Button Purchase = null!;
    private readonly List<EventPopupCard2> milestoneButtonMap_ = [];
    private int mileId_;

    private static QuestController Quest => QuestController.Instance;
    private IEnumerable<EventPopupCard2> Shown => milestoneButtonMap_.Where(one => one.Object.ActiveSelf).Append(finalCard);

    public Action<int>? mileStoneChange { get; set; }

    /// <summary>The mark of the milestone that is chosen; null while it can't be seen.</summary>
    public Frame? DayPointer => mileId_ < 1 ? null : milestoneButtonMap_.ElementAtOrDefault(mileId_ - 1) is not { Object.ActiveSelf: true } one
        ? finalCard.DayPointer
        : scrollRect.Frame.WorldBounds is var seen && one.DayPointer.Position.X is var x && x > seen.X && x < seen.Right ? one.DayPointer : null;

    protected override void OnRectChanged() => FitCardSpacing();
    protected override void OnDisabled() => DisableSliderAnimation();

    /// <param name="mileId">The milestone that is chosen; 0 for none.</param>
    /// <param name="rewardLayerScroll">Whether the milestone has just been chosen, so that the ladder scrolls to it.</param>
    public void UpdateUI(int mileId, bool rewardLayerScroll)
    {
        mileId_ = mileId;
        var milestones = Quest.GetEventData().Milestones;
        Views.ShowEach(milestones.SkipLast(1), milestoneButtonMap_, (milestone, one) => Show(one, milestone, mileId), () => Views.Copy(card, cointainer));
        Show(finalCard, milestones[^1], mileId);
        fixedBarrier.SetActive(milestones.Count > shortQuestMilestoneCount);
        FitCardSpacing();
        RefreshPassState();
        if (rewardLayerScroll) ScrollTo(mileId, unlockScroll);
    }

    private void Show(EventPopupCard2 one, EventMilestone milestone, int mileId)
    {
        one.mileStoneChangeAction = mileStoneChange;
        one.initChildren(milestone, isFinalLayer: one == finalCard);
        one.UpdateUI(mileId);
    }

    public void ScrollTo(int mileId, float seconds = 0)
    {
        if (milestoneButtonMap_.ElementAtOrDefault(mileId - 1) is not { Object.ActiveSelf: true } one) return;
        // Cards that were just made have no places yet.
        Object.LayoutRebuild();
        scrollRect.EnsureVisibility(one.Object, seconds);
    }

    /// <summary>Shares the room among a few milestones.</summary>
    private void FitCardSpacing()
    {
        var count = milestoneButtonMap_.Count(one => one.Object.ActiveSelf);
        if (count == 0) return;
        var width = count < shortQuestMilestoneCount ? (Frame.Width - BesideCards - (count - 1) * Gap) / count : LongCard;
        foreach (var one in milestoneButtonMap_) one.Object.Frame.Width = width;
    }

    private void RefreshPassState()
    {
        var hasOwnPremiumTier = Quest.HasOwnedEventPass;
        PurchaseOption.SetActive(Quest.CanBuyEventPass);
        PassOwned.SetActive(hasOwnPremiumTier);
        GetComponent<Looks>()!.Set("premium", hasOwnPremiumTier);
        Quest.GetPriceForEventPass(out var price, out _, out _);
        Purchase.Label!.UpdateTextAndRefresh(price);
    }

    public void ScrollTransitionTillEnd() => SmoothScrollToEndAndBack(scrollTillEndDuration, scrollBackTimeDelay);

    /// <summary>Lets all that there is to win go by, as the player has begun the quest.</summary>
    public void StartEventUnlockAnimation()
    {
        SmoothScrollToEndAndBack(unlockScroll, unlockScroll);
        if (Quest.HasOwnedEventPass) return;
        iapSurfacing.AnchoredPosition = new(startPosition, 0);
        Schedule(AnimatePurchaseOption, 2.2f * unlockScroll);
    }

    private void AnimatePurchaseOption() => iapSurfacing.MoveAnchored(default, PurchaseSlideTime).Ease(Ease.OutCubic).CompleteWhenStopped();

    /// <summary>Opens the locks of a pass that was bought, from the greatest reward to the first.</summary>
    public void PlayEventPassUnlockUI()
    {
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_PASS_UNLOCK, SOUNDPOOL.COMMON);
        SmoothScrollToEndAndBack(.5f, scrollBackTimeDelay);
        foreach (var (i, one) in Shown.Reverse().Index())
        {
            one.SetLocked();
            one.PlayerEventPassUnlockAnimation(i == 0 ? 0 : 1 + i * BetweenLocks);
        }
        Schedule(EnablePostUnlockShine, ShineDelay);
        Schedule(DisableSliderAnimation, ShineTime);
    }

    private void EnablePostUnlockShine() => postUnlockShine.SetActive(true);
    private void DisableSliderAnimation() => postUnlockShine.SetActive(false);

    private void SmoothScrollToEndAndBack(float duration, float delay)
    {
        scrollRect.ScrollTo(scrollRect.Range);
        Schedule(() =>
        {
            // The last one is always in sight.
            if (milestoneButtonMap_.ElementAtOrDefault(mileId_ - 1) is { Object.ActiveSelf: true } chosen)
                scrollRect.ScrollToTargetObject(chosen.Object, duration);
            else scrollRect.ScrollTo(Vector2.Zero, duration);
        }, delay);
    }

    private void OnPurchaseSurfacingClick()
    {
        SoundManager.Instance.PlayClickSound();
        var source = Quest.CurrentEventIdUnlocked() ? "event_direct_button" : "event_upgrade_and_unlock_button";
        TW.StatsController.CountV2("button", 1, source);
        Quest.ShowPromoPopup(source);
    }
}
