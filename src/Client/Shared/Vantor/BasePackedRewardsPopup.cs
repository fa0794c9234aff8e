namespace Duzu;

/// <summary>
/// A pack whose contents come out one at a tap: the first opens it, the next ones bring what is in it, and after the last comes the end.
/// Whoever derives from it says what comes, and what the end is.
/// </summary>
public abstract class BasePackedRewardsPopup : PopupBase, IPopupDisable
{
    [Bound] protected Button CollectButton = null!;
    [Bound] protected Frame ChestContainer = null!;

    private Tween? delayedTapTween_;
    private Action? _onAllRewardsCollected;
    protected bool pauseTapToContinue { get; private set; }

    protected string chestType_ { get; private set; } = "";
    protected bool isChestOpened { get; set; }
    /// <summary>How many things have come out of the pack.</summary>
    protected int rewardCount_ { get; set; }
    protected abstract int RewardsTotal { get; }

    /// <summary>Seconds from the first tap until the first thing comes.</summary>
    protected virtual float getFirstAnimationDelay => .8f;

    /// <param name="chestType">What kind of pack it is.</param>
    /// <param name="onAllPopupShown">Called once, when the player has it all.</param>
    protected void Initialize(string chestType, Action onAllPopupShown)
    {
        (chestType_, _onAllRewardsCollected, rewardCount_, isChestOpened) = (chestType, onAllPopupShown, 0, false);
        ResumeTap(0);
    }

    public virtual void OnPopupDisable()
    {
        delayedTapTween_?.Kill();
        Tweens.Kill(this);
        EndPack();
    }

    protected void OnClickCollect()
    {
        if (pauseTapToContinue) return;
        if (!isChestOpened)
        {
            isChestOpened = true;
            PlayChestOpenAnimation();
            PauseTap(getFirstAnimationDelay);
            Tween.Call(getFirstAnimationDelay, CollectReward).Target(this);
        }
        else if (rewardCount_ < RewardsTotal)
        {
            HideCards();
            if (rewardCount_ > 0) PlayChestRecoilAnimation();
            CollectReward();
        }
        else OnComplete();
    }

    /// <summary>Lets taps do nothing for a while.</summary>
    /// <param name="resumeAfter">Seconds; 0 for until <see cref="ResumeTap"/>.</param>
    public void PauseTap(float resumeAfter = 0)
    {
        delayedTapTween_?.Kill();
        pauseTapToContinue = true;
        if (resumeAfter > 0) ResumeTap(resumeAfter);
    }

    public void ResumeTap(float delay)
    {
        delayedTapTween_?.Kill();
        if (delay > 0) delayedTapTween_ = Tween.Call(delay, () => pauseTapToContinue = false).Target(this);
        else pauseTapToContinue = false;
    }

    protected void PlayAnimation(string name) => ChestContainer.Object.GetComponent<Animator>()!.Play(name);
    protected virtual void PlayChestOpenAnimation() => PlayAnimation("Chest_Open");
    private void PlayChestRecoilAnimation() => PlayAnimation("Chest_Recoil");

    /// <summary>Hides what came before, to make room.</summary>
    protected abstract void HideCards();
    /// <summary>Lets the next thing come out.</summary>
    protected abstract void CollectReward();
    /// <summary>Ends the pack, when all of it is out.</summary>
    protected abstract void OnComplete();

    /// <summary>Tells whoever waits for the pack that it has ended, however that was.</summary>
    private void EndPack()
    {
        var ended = _onAllRewardsCollected;
        _onAllRewardsCollected = null;
        ended?.Invoke();
    }
}
