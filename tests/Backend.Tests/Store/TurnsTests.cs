namespace Duzu.Backend.Tests;

public sealed class TurnsTests : CalendarTests
{
    /// <summary>Always a new object, as after a restart: only what is stored counts.</summary>
    private Turns Turns => new(database_, "season");

    private static Schedule Plan(string order, double hours = 48, double everyDays = 7, double begins = 0) =>
        new(first_.AddDays(begins), hours, everyDays, [.. order.Select(name => $"{name}")]);

    private static string Describe(Turn<string>? turn) =>
        turn is { } one ? $"{one.Number}{one.Value} {(one.From - first_).TotalDays}-{(one.Until - first_).TotalDays}" : "";

    /// <param name="after">What the list "abc" was changed to while b runs, from the seventh day to the ninth.</param>
    [Theory]
    [InlineData("abc", 48, 7, "3c 14-16")]
    [InlineData("abcd", 48, 7, "3c 14-16")]
    [InlineData("xabc", 48, 7, "3c 14-16")]
    [InlineData("abxc", 48, 7, "3x 14-16")]
    [InlineData("b", 48, 7, "3b 14-16")]
    [InlineData("ac", 48, 7, "3c 14-16")]
    [InlineData("abc", 12, 7, "3c 14-14.5")]
    [InlineData("abc", 72, 3, "3c 9-12")]
    [InlineData("abc", 240, 10, "3c 9-19")]
    [InlineData("abc", 24, 10, "3c 17-18")]
    public void What_runs_stays_what_it_is_and_what_stands_behind_it_comes_next(string after, double hours, double everyDays, string next)
    {
        var (now, plan) = (first_.AddDays(8), Plan(after, hours, everyDays));
        Assert.Equal("2b 7-9", Describe(Turns.At(Plan("abc"), now)));
        Assert.Equal(("2b 7-9", next, next), (Describe(Turns.At(plan, now)), Describe(Turns.Next(plan, now)), Describe(Turns.Find(plan, 3, now))));
        Assert.Equal(next, Describe(Turns.At(plan, first_.AddDays(9))));
        // Nobody was there for weeks.
        Assert.Equal(Describe(Turns.Find(plan, 12, now)), Describe(Turns.At(plan, Turns.Find(plan, 12, now).From)));
    }

    [Fact]
    public void Another_beginning_ends_what_runs_when_it_comes_for_good()
    {
        string At(Schedule plan, double day) => Describe(Turns.At(plan, first_.AddDays(day)));
        var (right, later) = (Plan("abc"), Plan("xy", begins: 8.5));
        Assert.Equal(["2b 7-9", "2b 7-9", "3x 8.5-10.5", "4y 15.5-17.5"], [At(right, 8), At(later, 8.2), At(later, 8.7), At(later, 11)]);
        // It's put back, and begins anew.
        Assert.Equal(["6c 14-16", "7a 21-23"], [At(right, 15), At(right, 17)]);
        Assert.Equal("3x 8.5-10.5", Describe(Turns.Find(right, 3, first_.AddDays(17))));
    }

    /// <summary>A pass that was paid for goes on in the event that takes the place of another.</summary>
    [Fact]
    public void What_takes_the_place_of_another_one_knows_it()
    {
        string CutFor(int number) => string.Join(' ', Turns.CutFor(number));
        var (right, slip) = (Plan("abc"), Plan("xyz", begins: 7.2));
        foreach (var (plan, day) in new[] { (right, 7.1), (right, 700), (slip, 7.3), (right, 7.4), (right, 14) }) _ = Turns.At(plan, first_.AddDays(day));
        // The clock was ahead for a moment: that has taken no place.
        Assert.Equal("104b 7-9", Describe(Turns.At(right, first_.AddDays(7.5))));
        Assert.Equal(["102 2", "2", ""], [CutFor(104), CutFor(102), CutFor(105)]);
    }

    /// <summary>Players can take part in an event from a day before it begins.</summary>
    [Fact]
    public void What_is_announced_stays_the_same_one_until_another_beginning_comes_first()
    {
        _ = Turns.At(Plan("abc"), first_.AddDays(8));
        var moved = Plan("xy", begins: 12) with { AnnouncedHours = 24 };
        Assert.All([9.5, 11.2, 11.4, 11.6], day => Assert.Equal("3x 12-14", Describe(Turns.At(moved, first_.AddDays(day)))));
        Assert.Equal("3x 12-14", Describe(Turns.At(moved with { Order = ["z"] }, first_.AddDays(13))));
        Assert.Equal("4y 19-21", Describe(Turns.At(moved, first_.AddDays(15))));
        _ = Turns.At(moved, first_.AddDays(18.5));
        Assert.Equal("5n 18.6-20.6", Describe(Turns.At(Plan("n", begins: 18.6), first_.AddDays(18.7))));
    }

    [Fact]
    public void What_a_clock_has_written_that_was_ahead_is_written_over()
    {
        var (plan, sooner) = (Plan("abc"), Plan("abc", everyDays: 3));
        string At(Schedule plan, double day) => Describe(Turns.At(plan, first_.AddDays(day)));
        Assert.Equal(["2b 7-9", "6c 35-37", "2b 7-9", "3c 10-12", "6c 19-21"], [At(plan, 8), At(plan, 36), At(plan, 8), At(sooner, 9), At(sooner, 20)]);
    }

    /// <summary>Another beginning was written while the first one was announced.</summary>
    [Fact]
    public void What_runs_goes_on_after_a_start_with_a_clock_that_was_behind()
    {
        var (plan, moved) = (Plan("a", 120, begins: 4) with { AnnouncedHours = 72 }, Plan("a", 120, begins: 5) with { AnnouncedHours = 72 });
        string At(Schedule plan, double day) => Describe(Turns.At(plan, first_.AddDays(day)));
        Assert.Equal(["1a 4-9", "1a 4-9", "2a 5-10", "1a 4-9"], [At(plan, 3.5), At(moved, 4), At(moved, 2.8), At(moved, 4)]);
    }

    [Fact]
    public void What_comes_once_is_over_then()
    {
        var once = Plan("a", everyDays: 0);
        Assert.Equal(["1a 0-2", "1a 0-2", ""], new[] { -5, 0, 3 }.Select(day => Describe(Turns.At(once, first_.AddDays(day)))));
    }
}
