/*
 * Draws the milestone that DailyChallengeController holds, and keeps only the prize views itself.
 * The popup redraws it at once when data changes, with a running bar when stars have landed, and
 * renews the reset time by its own timer. A press on the chest goes to the controller, whose news
 * of the change leads back to a redraw.
 */
namespace Duzu;

/// <summary>The progress towards the next chest, and what is in it.</summary>
public sealed class DailyMilestone : Component
{
    private const int MAX_MILESTONE_REWARD_CARDS = 3;
    /// <summary>How many steps have colours of their own; later ones keep the last.</summary>
    private const int Tiers = 5;

    [Bound] private Label tierRewardsText = null!, progressResetTimerTxt_ = null!, milestoneProgressCountTxt = null!;
    [Bound] private SceneObject ResetClock = null!, rewardParent = null!, milestoneProgressLayer = null!;
    [Bound] private Picture milestoneStar = null!;
    [Bound] private ProgressBar milestoneProgressSlider = null!;
    [Bound] private Button milestoneCollectBtn = null!;
    [Bound] private DailyPrize Prize = null!;

    private readonly List<DailyPrize> prizes_ = [];

    private static DailyChallengeController Challenge => DailyChallengeController.Instance;
    public Frame Star => milestoneStar.Frame;

    /// <summary>
    /// The clock depends on the window that was told, not on the time left, so it stays at zero
    /// until new data comes.
    /// </summary>
    public void RefreshProgressResetTimer()
    {
        ResetClock.SetActive(Challenge.HasProgressResetWindow);
        progressResetTimerTxt_.Text = Challenge.HasProgressResetWindow ? LobbyCard.TimeText(Challenge.GetProgressResetLeft()) : "";
    }

    /// <summary>
    /// A speed of 0 sets the bar at once; otherwise it runs there from where it stands. Points
    /// beyond the need are cut: 12 of 10 shows 10/10.
    /// </summary>
    public void UpdateMilestoneProgressUI(float speed)
    {
        var milestone = Challenge.Data.milestone;
        var (level, reward) = milestone.Shown;
        // Levels count from 0 but tiers are shown from 1.
        SetTierRewardsText(level + 1);
        SetTierBackgroundColors(level);
        milestoneProgressSlider.Max = milestone.Needed;
        var points = Math.Min(milestone.Points, milestone.Needed);
        milestoneProgressCountTxt.Text = $"{points}/{milestone.Needed}";
        if (speed == 0) milestoneProgressSlider.Value = points;
        else
            Tween.Number(milestoneProgressSlider.Value, points, speed, value => milestoneProgressSlider.Value = value)
                .Target(milestoneProgressSlider.Object).CompleteWhenStopped();
        milestoneProgressLayer.SetActive(!milestone.collect);
        milestoneCollectBtn.Object.SetActive(milestone.collect);

        // An unknown reward id resolves to an empty list, so no prizes are shown.
        Views.ShowEach(Challenge.ResolveRewardDefinition(reward).Take(MAX_MILESTONE_REWARD_CARDS), prizes_, (thing, prize) => prize.Show(thing),
            () => Views.Copy(Prize, rewardParent));
    }

    private void SetTierRewardsText(int tier) =>
        tierRewardsText.UpdateTokenAndRefresh("TIER_REWARDS_TOKEN", ("NUM", $"{tier}"));

    /// <summary>
    /// Sets each look, so that the former tier's goes off. Level 0 turns none on, and level 7 keeps
    /// tier4.
    /// </summary>
    private void SetTierBackgroundColors(int level)
    {
        for (var tier = 1; tier < Tiers; tier++) GetComponent<Looks>()!.Set($"tier{tier}", tier == Math.Min(level, Tiers - 1));
    }

    /// <summary>
    /// The press is counted even when the controller then finds nothing to collect.
    /// </summary>
    private async Task CollectMilestoneReward(Button button)
    {
        TW.StatsController.CountV2("button", 1, "milestone_reward_collect", "", "daily_challenges", Challenge.GetPopupTrackingSource());
        await Challenge.CollectMilestoneReward(button, rewardParent.Frame);
    }

    private void ShowRulesPopup()
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowPopup.Create(POPUPS.DAILY_CHALLENGE_RULES_POPUP).RunAction();
    }
}
