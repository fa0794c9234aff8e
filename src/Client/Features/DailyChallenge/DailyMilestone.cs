namespace Duzu;

/// <summary>The way to the next chest.</summary>
public sealed class DailyMilestone : Component
{
    private const int MAX_MILESTONE_REWARD_CARDS = 3;
    /// <summary>So many have colours of their own; later ones keep the last.</summary>
    private const int Tiers = 5;

    [Bound] private Label TierText = null!, ResetTimer = null!, MilestoneCount = null!;
    [Bound] private SceneObject ResetClock = null!, Prizes = null!, Way = null!;
    [Bound] private Picture MilestoneStar = null!;
    [Bound] private ProgressBar MilestoneBar = null!;
    [Bound] private Button MilestoneCollect = null!;
    [Bound] private DailyPrize Prize = null!;

    private readonly List<DailyPrize> prizes_ = [];

    private static DailyChallengeController Challenge => DailyChallengeController.Instance;
    public Frame Star => MilestoneStar.Frame;

    public void ShowTime()
    {
        ResetClock.SetActive(Challenge.HasProgressResetWindow);
        ResetTimer.Text = Challenge.HasProgressResetWindow ? LobbyCard.TimeText(Challenge.SecondsUntilReset) : "";
    }

    public void UpdateMilestoneProgressUI(float speed)
    {
        var milestone = Challenge.Data.milestone;
        var (level, reward) = milestone.Shown;
        TierText.UpdateTokenAndRefresh("TIER_REWARDS_TOKEN", new Dictionary<string, string> { ["NUM"] = $"{level + 1}" });
        for (var tier = 1; tier < Tiers; tier++) GetComponent<Looks>()!.Set($"tier{tier}", tier == Math.Min(level, Tiers - 1));
        MilestoneBar.Max = milestone.Needed;
        var points = Math.Min(milestone.Points, milestone.Needed);
        MilestoneCount.Text = $"{points} / {milestone.Needed}";
        if (speed == 0) MilestoneBar.Value = points;
        else Tween.Number(MilestoneBar.Value, points, speed, value => MilestoneBar.Value = value).Target(MilestoneBar.Object).CompleteWhenStopped();
        Way.SetActive(!milestone.collect);
        MilestoneCollect.Object.SetActive(milestone.collect);

        var rewards = Challenge.ResolveRewardDefinition(reward).Take(MAX_MILESTONE_REWARD_CARDS).ToArray();
        while (prizes_.Count < rewards.Length) prizes_.Add(Views.Copy(Prize, Prizes));
        for (var i = 0; i < prizes_.Count; i++)
        {
            prizes_[i].Object.SetActive(i < rewards.Length);
            if (i < rewards.Length) prizes_[i].Show(rewards[i]);
        }
    }

    private async Task OnCollectMilestone(Button button)
    {
        TW.StatsController.CountV2("button", 1, "milestone_reward_collect", "", "daily_challenges", Challenge.GetPopupTrackingSource());
        await Challenge.CollectMilestoneReward(button, Prizes.Frame);
    }

    private void OnInfoPressed()
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowPopup.Create(POPUPS.DAILY_CHALLENGE_RULES_POPUP).RunAction();
    }
}
