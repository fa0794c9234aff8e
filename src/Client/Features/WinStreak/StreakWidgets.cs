using System.Collections;

namespace Duzu;

/// <summary>The flame with the streak's points in its heart.</summary>
public sealed class StreakFire : Component
{
    private const string Burning = "Burn";
    private const float GoesOutAfter = .4f, UntilCounted = 1, AfterCount = .5f;

    [Bound] private Picture fireImage_ = null!;
    [Bound] private Label streakCounter_ = null!;

    /// <param name="currentStreak">The points of the streak.</param>
    /// <param name="isStatic">Whether it stands still.</param>
    /// <param name="lostFire">Whether it's out; one that still burns goes out soon.</param>
    public void Init(int currentStreak, bool isStatic = false, bool lostFire = false)
    {
        StopAllRoutines();
        streakCounter_.Text = $"{currentStreak}";
        fireImage_.Greyscale = isStatic && lostFire;
        EnableFire(!isStatic);
        if (lostFire && !isStatic) StartRoutine(FireLost(GoesOutAfter));
    }

    public IEnumerator LitFire(float delay)
    {
        yield return Wait.Seconds(delay);
        fireImage_.Greyscale = false;
        EnableFire(true);
    }

    public IEnumerator FireLost(float delay)
    {
        yield return Wait.Seconds(delay);
        EnableFire(false);
        fireImage_.Greyscale = true;
    }

    private void EnableFire(bool enable)
    {
        if (enable) GetComponent<Animator>()!.Play(Burning);
        GetComponent<Animator>()!.Speed = enable ? 1 : 0;
    }

    public IEnumerator AnimateStreakCounter(int targetValue)
    {
        yield return Wait.Seconds(UntilCounted);
        streakCounter_.Text = $"{targetValue}";
        streakCounter_.Frame.Scale = new(1.7f);
        streakCounter_.Frame.Scale(1, .4f).Ease(Ease.OutBack);
        yield return Wait.Seconds(AfterCount);
    }
}

/// <summary>One shield for each defeat that the streak can take.</summary>
public sealed class StreakShield : Component
{
    private const float sheildDestroyIn = 3.5f, FadeTime = .6f;

    [Bound] private Picture shieldTemplate_ = null!;
    [Bound] private SceneObject spawnArea_ = null!, shieldDesc = null!, noShieldText = null!;

    private readonly List<Picture> shields_ = [];

    public void Init(int lifeCount)
    {
        // A broken one may still be there.
        foreach (var shield in spawnArea_.Children.Where(child => child != shieldTemplate_.Object).ToArray()) shield.Destroy();
        shields_.Clear();
        for (var i = 0; i < lifeCount; i++) shields_.Add(Views.Copy(shieldTemplate_, spawnArea_));
        spawnArea_.SetActive(lifeCount > 0);
        shieldDesc.SetActive(lifeCount > 0);
        noShieldText.SetActive(lifeCount == 0);
    }

    /// <summary>Breaks the last shield, which is gone after a while.</summary>
    public void LifeLost()
    {
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_STREAK_SHIELD_BREAK, SOUNDPOOL.COMMON);
        if (shields_.Count == 0) return;
        var shield = shields_[^1];
        shields_.RemoveAt(shields_.Count - 1);
        shield.Art = "Art/torch-shield-broken";
        shield.Frame.Scale = new(1.5f);
        shield.Frame.Scale(1, .4f).Ease(Ease.OutBack);
        shield.Fade(0, FadeTime).Delay(sheildDestroyIn - FadeTime).OnComplete(shield.Object.Destroy);
    }
}

/// <summary>The event's last reward: a press on its picture opens a bubble with all that it contains.</summary>
public sealed class StreakFinalReward : Component
{
    [Bound] private FirstPositionReward rewardsPreviewContainer = null!;
    [Bound] private SceneObject claimedState = null!;
    [Bound] private Frame Icon = null!;

    private bool isClaimed_;

    public void Init(StreakMilestone last, bool isClaimed)
    {
        rewardsPreviewContainer.Init(new() { Rewards = last.Reward, FinalRewardText = "EM_GRAND_REWARD_TOKEN" });
        rewardsPreviewContainer.SetArrowTarget(Icon);
        rewardsPreviewContainer.SetRewardState(false);
        SetClaimState(isClaimed);
    }

    private void SetClaimState(bool claimed) => claimedState.SetActive(isClaimed_ = claimed);

    /// <summary>Opens the bubble by itself, and closes it again.</summary>
    public void MsShowAndHide()
    {
        if (!isClaimed_) rewardsPreviewContainer.SetRewardState(true);
    }

    private void OnMSIconClick()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, rewardsPreviewContainer.IsRewardVisible ? "close" : "open", "streak_event", "final_milestone_reward");
        rewardsPreviewContainer.SetRewardState(!rewardsPreviewContainer.IsRewardVisible);
    }
}
