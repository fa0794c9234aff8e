/*
 * Builds small achievement and season records from JSON and checks the numbers derived from them.
 * Bound gives each achievement case the same task "t", with stars at 10, 50 and 100, so a case
 * differs only in its progress and in how far rewards were taken. The season test parses its own
 * document, then attaches the lucky drop's configuration by hand.
 */
namespace Duzu.Tests;

/// <summary>What features are told with the player's record.</summary>
public class FeatureRecordTests
{
    /// <summary>
    /// The thresholds are 0.5 and 1 of the next star's whole target. 8 + 2 reaches the target 10
    /// and tells 1; 20 + 5 is half of 50 and tells 0.5; 10 + 5 is only 0.3 of 50, and -1 means that
    /// nothing is told.
    /// </summary>
    [Theory]
    [InlineData(8, 2, 1)]
    [InlineData(3, 7, 1)]
    [InlineData(10, 5, -1)]
    [InlineData(20, 5, 0.5)]
    public void Progress_is_told_at_the_thresholds_of_the_next_star(int before, int added, float told)
    {
        var achievement = Bound(before);
        Assert.Equal(told, achievement.AddDelta("t", added));
        // The total is compared only after the delta has been flushed into the task.
        achievement.FlushDelta();
        Assert.Equal(before + added, achievement.TaskData["t"].GetProgress());
    }

    private static Achievement Bound(int progress, int rewarded = 0)
    {
        // "gone" is listed for "a" but has no task, so each case also covers a dangling name.
        var config = new AchievementConfig(JSONNode.Parse("""{ "a": ["t", "gone"] }"""),
            JSONNode.Parse("""{ "t": { "title": "DICE_HUNTER", "quantity": { "0": [10, 50, 100] }, "reward": { "0": ["1", "2", "3"] } } }"""),
            JSONNode.Parse("""{ "2": { "coins": 7 } }"""));
        var achievement = new Achievement(JSONNode.Parse($$"""{ "t": { "progress_quantity": {{progress}}, "reward": {{rewarded}} } }"""), "a");
        achievement.UpdateConfig(config, [0.5f, 1]);
        return achievement;
    }

    [Fact]
    public void Stars_are_taken_one_after_the_other()
    {
        // Progress 50 has earned two stars, but rewards were taken only up to 10. The star to
        // claim is the second, whose reward "2" holds 7 coins.
        var task = Bound(50, 10).TaskData["t"];
        Assert.Equal((2, 1, 50, true, 7),
            (task.GetStarsByProgress(), task.GetTotalStars(), task.GetTargetValue(1), task.IsClaimable(), task.GetRewardValues()!.Coins));
        Assert.False(Bound(100, 100).TaskData["t"].IsClaimable());
        // The record asked is compared with the argument: 0 against 4 is behind, 6 against 4 is
        // ahead, and equal progress is neither.
        Assert.Equal((AchievementValidity.NOT_UPDATED, AchievementValidity.UPDATED, AchievementValidity.NONE),
            (Bound(0).GetAchievementValidity(Bound(4)), Bound(6).GetAchievementValidity(Bound(4)), Bound(6).GetAchievementValidity(Bound(6))));
    }

    [Fact]
    public void A_season_of_the_pass_knows_its_tiers_and_rewards()
    {
        var season = Records.Read<TokkaraPassData>("""
            { "EID": "7", "state": "3", "PP": 250, "rewards": [{ "coins": 5 }, { "cash": 6 }],
              "stages": { "1": { "tasksPointsRequired": "100", "rewards": [2] }, "0": {}, "9": { "tasksPointsRequired": 200 }, "x": {} },
              "luckyDrop": { "progressPoints": 250 } }
            """);
        // Tiers cost points one by one: 250 pays the 100 of tier 1 and leaves 150 of the 200 for
        // tier 9. The key "x" is no tier.
        Assert.Equal((TokkaraPassState.Started, 250, 9, 2, (1, 150, 200)),
            (season.state, season.MilestoneProgress, season.LastTier, season.tiers[1].Of(SEASONREWARDS.FREE)[0], season.StepAt(250)));
        Assert.Equal(0, season.luckyDrop!.ClaimableRewardCount);
        // Without a configuration nothing could be claimed. Now 250 / 100 gives two whole drops,
        // and five drops of 100 make the maximum of 500.
        season.luckyDrop.config = new() { rewards = [1], pointsRequiredPerDrop = 100, dropCount = 5 };
        Assert.Equal((2, 500), (season.luckyDrop.ClaimableRewardCount, season.luckyDrop.config.MaxProgressPoints));
        // The collected final reward outweighs the state "3", which reads as Started above.
        Assert.Equal(TokkaraPassState.Ended, Records.Read<TokkaraPassData>("""{ "state": "3", "finalRewardCollected": true }""").state);
    }
}
