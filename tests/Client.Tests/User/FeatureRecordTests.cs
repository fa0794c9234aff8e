using Engine;

namespace Duzu.Tests.User;

/// <summary>What features are told with the player's record.</summary>
public class FeatureRecordTests
{
    private static string Ranks(SeasonLeaderboard board) => string.Join(' ', board.GetList().Select(row => row.Rank));

    [Theory]
    [InlineData(24, "1 2 3 4 5 6 7 8 9 10 22 23 24 25 26 27 28")]
    [InlineData(4, "1 2 3 4 5 6 7 8 9 10")]
    [InlineData(11, "1 2 3 4 5 6 7 8 9 10 11 12 13 14 15")]
    [InlineData(-1, "1 2 3 4 5 6 7 8 9 10")]
    public void A_country_is_the_best_and_those_around_the_player_each_once(int position, string ranks)
    {
        string Rows(int count) => $"[{string.Join(',', Enumerable.Repeat("{}", count))}]";
        var board = new CountryLeaderboard(JSONNode.Parse($$"""{ "position": {{position}}, "topX": {{Rows(10)}}, "highX": {{Rows(3)}}, "lowX": {{(position < 0 ? "[]" : Rows(position == 4 ? 5 : 3))}} }"""), null);
        Assert.Equal(ranks, Ranks(board));
    }

    [Fact]
    public void Friends_are_ranked_anew_when_points_come()
    {
        var me = new UserModel();
        me.SetOfflineData("a", "");
        var board = new FriendLeaderboard(JSONNode.Parse("""{ "friendLeaderboard": [{ "pid": "b", "points": 40 }, { "pid": "a", "points": 40 }, { "pid": "c", "points": 90 }] }"""), me);
        Assert.Equal(["c", "b", "a"], board.GetList().Select(row => row.Pid));
        var row = board.GetMyInfo()!;
        board.update(new Dictionary<string, long> { ["a"] = 100 });
        Assert.Equal((1, "acb"), (row.Rank, string.Concat(board.GetRankChangeList().Select(one => one.Pid))));
    }

    [Theory]
    [InlineData(8, 2, 1)]
    [InlineData(3, 7, 1)]
    [InlineData(10, 5, -1)]
    [InlineData(20, 5, 0.5)]
    public void Progress_is_told_at_the_thresholds_of_the_next_star(int before, int added, float told)
    {
        var achievement = Bound(before);
        Assert.Equal(told, achievement.AddDelta("t", added));
        achievement.FlushDelta();
        Assert.Equal(before + added, achievement.TaskData["t"].GetProgress());
    }

    private static Achievement Bound(int progress, int rewarded = 0)
    {
        var config = new AchievementConfig(JSONNode.Parse("""{ "a": ["t", "gone"] }"""),
            JSONNode.Parse("""{ "t": { "title": "DICE_HUNTER", "quantity": { "0": [10, 50, 100] }, "reward": { "0": ["1", "2", "3"] } } }"""), JSONNode.Parse("""{ "2": { "coins": 7 } }"""));
        var achievement = new Achievement(JSONNode.Parse($$"""{ "t": { "progress_quantity": {{progress}}, "reward": {{rewarded}} } }"""), "a");
        achievement.UpdateConfig(config, [0.5f, 1]);
        return achievement;
    }

    [Fact]
    public void Stars_are_taken_one_after_the_other()
    {
        var task = Bound(50, 10).TaskData["t"];
        Assert.Equal((2, 1, 50, true, 7), (task.GetStarsByProgress(), task.GetTotalStars(), task.GetTargetValue(1), task.IsClaimable(), task.GetRewardValues()!.Coins));
        Assert.False(Bound(100, 100).TaskData["t"].IsClaimable());
        Assert.Equal((AchievementValidity.NOT_UPDATED, AchievementValidity.UPDATED, AchievementValidity.NONE),
            (Bound(0).GetAchievementValidity(Bound(4)), Bound(6).GetAchievementValidity(Bound(4)), Bound(6).GetAchievementValidity(Bound(6))));
    }

    [Fact]
    public void A_mini_event_is_read_as_far_as_its_phase_goes()
    {
        MiniEventsData Read(int state) => MiniEventsData.From(JSONNode.Parse($$"""
            { "theme": {}, "state": "{{state}}", "time": { "end_time": 60000 }, "autoUnlock": true, "milestone": 12, "finalRewardCollected": true,
              "rewards": [{ "type": "Rare", "point": 10 }, { "type": "gems" }], "finalReward": { "type": "CHEST", "rewardId": "old" }, "rewardDefinitions": { "x": { "reward": { "coins": 5 } } } }
            """))!;
        var (promised, over) = (Read(1), Read(2));
        Assert.Equal((true, 0, 0), (promised.isAutoUnlock, promised.Rewards.Length, promised.MilestoneProgression));
        Assert.InRange((over.endTime - Clock.UtcNow).TotalSeconds, 55, 60);
        Assert.Equal((MiniEventsData.MiniEventsState.Ended, 12, 5), (over.state, over.MilestoneProgression, over.rewardDefinitions["x"].point));
        Assert.Equal([MiniEventReward.RewardType.rare, MiniEventReward.RewardType.none], over.Rewards.Select(reward => reward.type));
    }

    [Fact]
    public void A_season_of_the_pass_knows_its_tiers_and_rewards()
    {
        var season = new TokkaraPassData();
        season.Deserialize(JSONNode.Parse("""
            { "EID": "7", "state": "3", "PP": 250, "rewards": [{ "coins": 5 }, { "cash": 6 }], "stages": { "1": { "tasksPointsRequired": "100", "rewards": [2] }, "0": {}, "9": {} },
              "luckyDrop": { "progressPoints": 250 }, "uncollectedRewards": { "rewards": { "boosters": { "reward": { "2": { "quantity": 3 } } }, "chests": { "reward": { "GOLD": { "count": 2 } } } } } }
            """));
        Assert.Equal((TokkaraPassState.Started, 250, 6, 100, 2), (season.state, season.MilestoneProgress, season.Rewards[2].point, season.tiers[1]!.tasksPointsRequired, season.tiers[1]!.rewards[0]));
        Assert.Equal([(TokkaraPassReward.RewardType.power_up_booster, 3), (TokkaraPassReward.RewardType.chest, 2)], season.uncollectedRewards.Select(reward => (reward.type, reward.quantity)));
        Assert.Equal(0, season.luckyDrop!.ClaimableRewardCount);
        season.luckyDrop.config = new([1], 100, 5);
        Assert.Equal((2, 500), (season.luckyDrop.ClaimableRewardCount, season.luckyDrop.config.MaxProgressPoints));
    }

    [Fact]
    public void Days_tasks_keep_what_a_damaged_reward_leaves()
    {
        void Ignore(Exception exception) { }
        Log.Failure += Ignore;
        var data = DailyChallengeData.DeserializeNewEntries(JSONNode.Parse("""
            { "tasks": [{ "taskID": 5, "taskProgress": [4, 5] }, { "taskID": 6, "taskRewardId": "a" }], "milestone": { "milestoneProgress": [1, 3], "milestoneRewardId": "m" },
              "rewardDefinitions": { "a": { "reward": { "coins": 5 } }, "b": { "reward": [] }, "c": { "reward": {} } } }
            """));
        Log.Failure -= Ignore;
        Assert.Equal("a", Assert.Single(data.rewardDefinitions).Key);
    }
}
