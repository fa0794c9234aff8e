namespace Duzu;

/// <summary>The flame with the streak's points in its heart.</summary>
public sealed class StreakFire : Component
{
    private const string Burning = "Burn";

    [Bound] private Picture fireImage_ = null!;
    [Bound] private Label streakCounter_ = null!;

    public void Init(int currentStreak, bool lostFire = false)
    {
        streakCounter_.Text = $"{currentStreak}";
        if (lostFire) FireLost();
        else LitFire();
    }

    public void LitFire()
    {
        fireImage_.Greyscale = false;
        EnableFire(true);
        GetComponent<Animator>()!.Play(Burning);
    }

    public void FireLost()
    {
        fireImage_.Greyscale = true;
        EnableFire(false);
    }

    private void EnableFire(bool enable) => GetComponent<Animator>()!.Speed = enable ? 1 : 0;

    public void AnimateStreakCounter(int targetValue)
    {
        if (streakCounter_.Text == $"{targetValue}") return;
        streakCounter_.Text = $"{targetValue}";
        streakCounter_.Frame.Scale = new(1.7f);
        streakCounter_.Frame.Scale(1, .4f).Ease(Ease.OutBack);
    }
}

/// <summary>One shield for each defeat that the streak can take.</summary>
public sealed class StreakShield : Component
{
    [Bound] private Picture shieldTemplate_ = null!;
    [Bound] private SceneObject spawnArea_ = null!;
    [Bound] private Label shieldDesc = null!;

    private readonly List<Picture> shields_ = [];

    public void Init(int lives)
    {
        foreach (var shield in shields_) shield.Object.Destroy();
        shields_.Clear();
        for (var i = 0; i < lives; i++) shields_.Add(Views.Copy(shieldTemplate_, spawnArea_));
        spawnArea_.SetActive(lives > 0);
        shieldDesc.UpdateTokenAndRefresh(lives > 0 ? "STREAK_SHIELDS" : "STREAK_NO_SHIELDS");
    }

    /// <summary>The last one breaks.</summary>
    public void LifeLost()
    {
        if (shields_.Count == 0) return;
        var shield = shields_[^1];
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_STREAK_SHIELD_BREAK, SOUNDPOOL.COMMON);
        shield.Art = "Art/torch-shield-broken";
        shield.Frame.Scale = new(1.5f);
        shield.Frame.Scale(1, .4f).Ease(Ease.OutBack);
        shield.Fade(.35f, .6f).Delay(.8f);
    }
}

/// <summary>What waits at the end of the way: its picture opens a bubble with all of it.</summary>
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

    /// <summary>It opens by itself, and closes again.</summary>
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
