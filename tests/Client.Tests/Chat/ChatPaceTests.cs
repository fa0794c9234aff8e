/*
 * Checks that a player who talks until refused is still refused after 5 seconds and heard again
 * after 11, though the clock jumps back in between.
 */
namespace Duzu.Tests;

public sealed class ChatPaceTests : SlowTable
{
    [Fact]
    public void Whoever_has_said_much_can_go_on_soon_also_when_the_clock_was_set_back()
    {
        Join(RuleType.CLASSIC, GameType.TYPE_1v1);
        bool Say() => Match.sendSpecialMessage("1", isEmoji: false);
        void WaitFor(double seconds)
        {
            var end = Clock.RealTime + seconds;
            Pass(() => Clock.RealTime >= end);
        }
        // The test's clock runs ahead of the device's.
        WaitFor(60);
        while (Say()) { }
        // RealTime now falls behind the moments at which the messages were sent, so waiting for
        // those moments to pass would take far too long.
        Clock.FollowsDevice = true;
        WaitFor(5);
        Assert.False(Say());
        WaitFor(6);
        Assert.True(Say());
    }
}
