/*
 * Tests the time helpers on a clock that starts at a fixed noon in UTC and moves only when the
 * stage advances. Most cases sit right at a limit, to show on which side it falls.
 */
namespace Duzu.Tests;

public sealed class TimeTests() : ClientWorld(new(2026, 5, 1, 12, 0, 0, DateTimeKind.Utc))
{
    [Fact]
    public void Times_are_compared_with_one_clock()
    {
        var now = Utils.MillisecondsNow();
        Assert.Equal(new DateTime(2026, 5, 1, 12, 0, 0, DateTimeKind.Utc), DateTimeOffset.FromUnixTimeMilliseconds(now).UtcDateTime);
        stage.Advance(1.999);
        // 1.999 s after a full second the clock has gained 1 and not 2: seconds are cut off, not
        // rounded.
        Assert.Equal(now / 1000 + 1, Utils.SecondsNow());
        Assert.True(Utils.HasTimeElasped(now));
        Assert.False(Utils.HasTimeElasped(now + 3000));
        // A day has passed at exactly 86,400 s, but not one second earlier, and a time in the
        // future never counts as passed.
        Assert.True(Utils.IsOneDayElapsed(Utils.SecondsNow() - 86400));
        Assert.False(Utils.IsOneDayElapsed(Utils.SecondsNow() - 86399));
        Assert.False(Utils.IsOneDayElapsed(Utils.SecondsNow() + 90000));
    }

    [Fact]
    public void Conversions_round_their_own_way()
    {
        var beforeEpoch = Utils.EpochUTC.AddMilliseconds(-500);
        // Half a second before the epoch is rounded down to -1 in whole seconds, not cut to 0,
        // while milliseconds keep the exact -500.
        Assert.Equal(-1, Utils.ConvertToUnixTimestamp(beforeEpoch));
        Assert.Equal(-500, Utils.GetEpochTime(beforeEpoch));
        // Rounds upwards: 1001 becomes 1005, while 1000 stays as it is.
        Assert.Equal((1005, 1000), (Utils.RoundMs(1001), Utils.RoundMs(1000)));
    }

    /// <summary>
    /// Only whole days count, so 30 days and 23 hours still belong to the first group. A creation
    /// time two days ahead falls into it as well.
    /// </summary>
    [Theory]
    [InlineData(30, 23, "D0-D30")]
    [InlineData(-2, 0, "D0-D30")]
    [InlineData(31, 0, "D31-D365")]
    [InlineData(366, 0, "D365+")]
    public void Accounts_are_grouped_by_age(int days, int hours, string bucket)
    {
        var created = (Utils.SecondsNow() - days * 86400L - hours * 3600).ToString();
        Assert.Equal(bucket, Utils.GetTimeBucket(created));
        Assert.Equal("payer_" + bucket, Utils.GetUserSegmentLabel(created, true));
    }

    [Fact]
    public void A_strange_creation_time_gives_no_label()
    {
        Assert.Equal("", Utils.GetUserSegmentLabel("", true));
        // An empty creation time passes without a report, while one that is not a number is
        // reported once.
        Assert.Empty(counted);
        Assert.Equal("", Utils.GetUserSegmentLabel("abc", true));
        Assert.Single(counted, c => c.Contains("invalid_created_at"));
    }

    [Fact]
    public void A_check_gives_up_after_its_timeout()
    {
        int asked = 0, done = 0;
        var owner = new SceneObject("Owner").AddComponent<SceneMonitor>();
        // The condition holds at the first check, so the callback runs inside StartRoutine, before
        // any time has passed.
        owner.StartRoutine(Utils.CheckEachSecond(() => true, () => done++));
        Assert.Equal(1, done);
        // This condition is never true and merely counts the checks. At one a second they stop
        // after 31 or 32, although 60 s go by, and done stays at 1 because giving up does not run
        // the callback.
        owner.StartRoutine(Utils.CheckEachSecond(() => ++asked < 0, () => done++));
        stage.Advance(60);
        Assert.InRange(asked, 31, 32);
        Assert.Equal(1, done);
    }
}
