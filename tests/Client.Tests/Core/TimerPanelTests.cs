/*
 * Runs the countdown widget on a stage whose clock the tests move by hand, and reads its label,
 * its bar and how often its end callback ran. The tests call Init both before and after the
 * panel's first frame, and again on a panel in use.
 */
namespace Duzu.Tests;

public sealed class TimerPanelTests : ClientWorld
{
    [Fact]
    public void It_counts_down_to_a_moment_and_ends_once()
    {
        var ended = 0;
        var panel = Views.Create<TimerPanel>("Widgets/TimerPanel");
        var (bar, text) = (panel.Object.GetComponentInChildren<ProgressBar>()!, panel.Object.GetComponentInChildren<Label>()!);
        // Before its first frame, as callers do that have just made it.
        panel.Init(new() { TimerToken = "%TIME% left", EndTimeMs = Utils.SteadyNow() + 65_000, OnTimerEnd = () => ended++ });
        stage.Step(0);
        Assert.Equal(("1m 5s left", 65f), (text.Text, bar.Value));
        stage.Advance(61);
        // 65 seconds less 61 leaves about 4, with one second of slack either way.
        Assert.InRange(bar.Value, 3, 5);
        stage.Advance(10);
        Assert.Equal(("0s left", 0f, 1), (text.Text, bar.Value, ended));
        // The moment 5 is long past, so the callback runs within Init, without another frame.
        panel.Init(new() { TimerToken = "%TIME%", EndTimeMs = 5, SliderDecrement = false, OnTimerEnd = () => ended++ });
        Assert.Equal(2, ended);
    }

    [Fact]
    public void The_end_of_a_countdown_can_begin_the_next()
    {
        var panel = Views.Create<TimerPanel>("Widgets/TimerPanel");
        stage.Step(0);
        var ended = new List<string>();
        void Count(string name, int seconds, Action? next = null) => panel.Init(new()
        {
            TimerToken = "%TIME%", EndTimeMs = Utils.SteadyNow() + seconds * 1000,
            OnTimerEnd = () => { ended.Add(name); next?.Invoke(); },
        });
        // The callback of "over" starts "replaced" from inside Init, and "last" takes its place
        // before its 3 seconds are up.
        Count("over", -5, () => Count("replaced", 3));
        Count("last", 10);
        stage.Advance(15);
        Assert.Equal(["over", "last"], ended);

        // Before its panel's first frame.
        panel = Views.Create<TimerPanel>("Widgets/TimerPanel");
        // Count reads the variable panel, so it now works on the new one.
        Count("at once", -5);
        stage.Advance(1);
        Assert.Equal(["over", "last", "at once"], ended);
    }
}
