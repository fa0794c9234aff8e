namespace Duzu.Backend.Tests.Store;

public sealed class TurnsTests : IDisposable
{
    private static readonly DateTimeOffset first_ = Calendar.Now;

    private readonly string folder_ = Directory.CreateTempSubdirectory("duzu").FullName;
    private readonly Database database_;

    public TurnsTests()
    {
        database_ = new(Path.Combine(folder_, "backend.db"));
        Migrations.Run(database_);
    }

    public void Dispose()
    {
        database_.Dispose();
        Directory.Delete(folder_, true);
    }

    /// <summary>After a restart, as every other time.</summary>
    private Turns Turns => new(database_, "season");

    private static Schedule Plan(string order, double hours = 48, double everyDays = 7, double begins = 0) =>
        new(first_.AddDays(begins), hours, everyDays, [.. order.Select(name => $"{name}")]);

    private static string Describe(Turn<string>? turn) =>
        turn is { } one ? $"{one.Number}{one.Value} {(one.From - first_).TotalDays}-{(one.Until - first_).TotalDays}" : "";

    /// <param name="after">What has become of "abc", of which b runs, from the seventh day to the ninth.</param>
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
        Assert.Equal(("2b 7-9", "1a 0-2", next), (Describe(Turns.At(plan, now)), Describe(Turns.Find(plan, 1)), Describe(Turns.Find(plan, 3))));
        Assert.Equal(next, Describe(Turns.At(plan, first_.AddDays(9))));
        // Nobody was there for weeks.
        Assert.Equal(Describe(Turns.Find(plan, 12)), Describe(Turns.At(plan, Turns.Find(plan, 12).From)));
    }

    [Fact]
    public void Another_beginning_ends_what_runs_when_it_comes_and_no_number_comes_twice()
    {
        _ = Turns.At(Plan("abc"), first_.AddDays(8));
        var later = Plan("xy", begins: 8.5);
        Assert.Equal("2b 7-9", Describe(Turns.At(later, first_.AddDays(8.2))));
        Assert.Equal("3x 8.5-10.5", Describe(Turns.At(later, first_.AddDays(8.7))));
        Assert.Equal("4y 15.5-17.5", Describe(Turns.At(later, first_.AddDays(11))));
        // And back again.
        Assert.Equal("4c 14-16", Describe(Turns.At(Plan("abc"), first_.AddDays(15))));
    }

    /// <summary>Two are written down before anybody sees that the day is another one.</summary>
    [Fact]
    public void What_was_on_goes_on_when_a_wrong_beginning_is_put_right_and_so_does_what_comes_next()
    {
        var (right, wrong, later) = (Plan("abcd"), Plan("xyz", everyDays: 3, begins: .5), Plan("n", begins: 8.5));
        string At(Schedule plan, double day) => Describe(Turns.At(plan, first_.AddDays(day)));
        Assert.Equal(["2b 7-9", "5z 6.5-8.5", "2b 7-9", "5z 6.5-8.5", "2b 7-9"], new[] { At(right, 7.1), At(wrong, 7.2), At(right, 7.3), At(wrong, 7.4), At(right, 7.5) });
        // What a keeper plans then ends the right one.
        Assert.Equal(["2b 7-9", "6n 8.5-10.5", "2b 7-9"], new[] { At(later, 8), At(later, 8.7), At(right, 8.8) });
        Assert.Equal(["3c 14-16", "4d 21-23", "7a 28-30"], new[] { At(right, 9.5), At(right, 21), At(right, 29) });
        Assert.Equal(["5z 6.5-8.5", "4d 21-23", "7a 28-30", "8b 35-37"], new[] { 5, 4, 7, 8 }.Select(number => Describe(Turns.Find(right, number))));
    }

    /// <summary>Players are together in it for a day already.</summary>
    [Fact]
    public void What_is_announced_by_another_beginning_stays_the_same_one()
    {
        _ = Turns.At(Plan("abc"), first_.AddDays(8));
        var moved = Plan("xy", begins: 12) with { AnnouncedHours = 24 };
        Assert.All([9.5, 11.2, 11.4, 11.6, 12, 13], day => Assert.Equal("3x 12-14", Describe(Turns.At(moved, first_.AddDays(day)))));
        Assert.Equal("4y 19-21", Describe(Turns.At(moved, first_.AddDays(15))));
    }

    [Fact]
    public void What_comes_next_is_never_what_a_slip_has_left()
    {
        var (right, slip) = (Plan("abc"), Plan("xyz", begins: 7.2));
        Assert.Equal(["2b 7-9", "3x 7.2-9.2", "2b 7-9"], new[] { right, slip, right }.Select((plan, i) => Describe(Turns.At(plan, first_.AddDays(7.1 + .2 * i)))));
        Assert.Equal(("3x 7.2-9.2", "4c 14-16", "5a 21-23"), (Describe(Turns.Find(right, 3)), Describe(Turns.After(right, 2)), Describe(Turns.After(right, 4))));
    }

    [Fact]
    public void What_comes_once_is_over_then()
    {
        var once = Plan("a", everyDays: 0);
        Assert.Equal(["1a 0-2", "1a 0-2", ""], new[] { -5, 0, 3 }.Select(day => Describe(Turns.At(once, first_.AddDays(day)))));
    }
}
