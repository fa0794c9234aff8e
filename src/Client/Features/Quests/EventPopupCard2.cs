/*
 * Shows a milestone's two rewards side by side and highlights the card while it's chosen. UpdateUI
 * in the base class drives it: rewards first, then buttonState_, then CheckAndAnimate, which
 * relies on that state being fresh.
 */
namespace Duzu;

/// <summary>A milestone of the ladder: what it brings for everybody, and for the owners of the pass.</summary>
public sealed class EventPopupCard2 : EventPopupCardBase
{
    private const float Small = .96f, Grown = 1.15f;

    [Bound] private EventRewardCard2 FreeCard = null!, PaidCard = null!;
    [Bound] private SceneObject GreenLayerSelected = null!, BlueLayerSelected = null!, DisabledLayerSelected = null!;

    /// <summary>
    /// A tap on either reward chooses the whole milestone, through the base class.
    /// </summary>
    protected override void OnCreated() => FreeCard.defaultAction_ = PaidCard.defaultAction_ = onButtonClicked;

    protected override void showRewardImage()
    {
        FreeCard.init(milestone_, QuestPart.FreeTier, isFinalLayer: false);
        PaidCard.init(milestone_, QuestPart.PassTier, isFinalLayer_);
    }

    protected override void CheckAndAnimate()
    {
        ShowOne(milestone_.HasCompletedAllTasks, buttonState_ == MilestoneState.CURRENT, GreenLayerSelected, BlueLayerSelected, DisabledLayerSelected);
        ScalableLayer.Scale(isActive_ ? Grown : 1, ScaleTime).CompleteWhenStopped();
        foreach (var ring in new[] { GreenLayerSelected, BlueLayerSelected, DisabledLayerSelected })
        {
            // ShowOne has just switched on one ring by state; it stays on only if the card is
            // chosen. Hidden rings shrink to .96, so that the next one shown grows to 1.
            ring.SetActive(ring.ActiveSelf && isActive_);
            if (ring.ActiveSelf) ring.Frame.Scale(1, ScaleTime).CompleteWhenStopped();
            else ring.Frame.Scale = new(Small);
        }
    }

    public void SetLocked() => PaidCard.SetLockState();
    public void PlayerEventPassUnlockAnimation(float delay) => PaidCard.PlayUnLockAnimationOnce(delay);
}
