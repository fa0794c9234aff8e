using System.Diagnostics;
using System.Globalization;
using Duzu.Backend;

/// <summary>
/// Seven days in the life of many accounts, on the real back end with its clock moved. Tells what players have at the end of
/// each day, and where it came from, and fails when somebody couldn't play.
/// </summary>
public static class Week
{
    private const int Days = 7;

    private static readonly Habit[] habits_ =
    [
        new("now and then", [12, 20], 2),
        new("every day", [8, 13, 20], 5),
        new("never stops", [8, 11, 14, 17, 20, 23], 10),
        new("for years", [13, 20], 5, Level: 25, Coins: 500_000),
    ];

    /// <param name="picture">The file for charts of the week; null for none.</param>
    public static int Run(int people, string? picture)
    {
        // Among ten players there is each kind.
        people = Math.Max(people, 10);
        var watch = Stopwatch.StartNew();
        // Always the same week: what the calendar brings belongs to it.
        var monday = new DateTimeOffset(2027, 1, 4, 0, 0, 0, TimeSpan.Zero);
        GoTo(monday);
        Log.Failure += failure => Console.Error.WriteLine(failure);
        var everybody = Enumerable.Range(0, people).Select(i => habits_[(i % 10) switch { < 3 => 0, < 6 => 1, < 8 => 2, _ => 3 }]).ToArray();
        var worlds = everybody.Chunk((people + Environment.ProcessorCount - 1) / Environment.ProcessorCount)
            .Select((habits, seed) => new WeekWorld(seed, habits)).ToArray();
        var days = new List<WeekDay[]>();
        for (var day = 0; day < Days; day++)
        {
            foreach (var hour in habits_.SelectMany(habit => habit.Hours).Distinct().Order())
            {
                GoTo(monday.AddDays(day).AddHours(hour));
                Parallel.ForEach(worlds, new() { MaxDegreeOfParallelism = worlds.Length }, world => world.Visit(hour));
            }
            days.Add([.. habits_.Select(habit => WeekDay.Of(worlds.SelectMany(world => world.Players).Where(player => player.Habit == habit)))]);
            Console.WriteLine($"day {day + 1}, {watch.Elapsed.TotalSeconds:0} s");
            for (var i = 0; i < habits_.Length; i++) Console.WriteLine($"  {habits_[i].Name,-13} {days[^1][i]}");
        }
        foreach (var habit in habits_) Console.WriteLine($"{habit.Name}: coins and cash by reason, for each player and day\n{Reasons(worlds, habit)}");
        var stuck = worlds.SelectMany(world => world.Players).Count(player => player.Stuck > 0);
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"{stuck} of {people} players once had too few coins for a game"));
        // Beside what others have saved for years newcomers' first week couldn't be seen.
        var newcomers = habits_.Where(habit => habit.Coins == 0).ToArray();
        if (picture != null) WeekPicture.Save(picture, [.. newcomers.Select(habit => habit.Name)], [.. days.Select(day => day[..newcomers.Length])]);
        foreach (var world in worlds) world.Dispose();
        return stuck == 0 ? 0 : 1;
    }

    private static void GoTo(DateTimeOffset time) => ServerTime.Ahead += time - ServerTime.Now;

    private static string Reasons(WeekWorld[] worlds, Habit habit)
    {
        var people = worlds.Sum(world => world.Players.Count(player => player.Habit == habit));
        return string.Concat(worlds.SelectMany(world => world.Ledger(habit)).GroupBy(row => row.Reason)
            .Select(rows => (rows.Key, Coins: rows.Sum(row => row.Coins) / (double)people / Days, Cash: rows.Sum(row => row.Cash) / (double)people / Days))
            .OrderByDescending(row => Math.Abs(row.Coins))
            .Select(row => string.Create(CultureInfo.InvariantCulture, $"  {row.Key,-22} {row.Coins,9:0} {row.Cash,7:0.0}\n")));
    }
}

/// <summary>
/// What players of one kind have at the end of a day. Of each thing there are three amounts: a tenth of the players have less than the first, the
/// middle player has the second, and a tenth have more than the third.
/// </summary>
public sealed record WeekDay(double[] Coins, double[] Cash, double[] Levels, double[] Things, double[] Chests)
{
    public static WeekDay Of(IEnumerable<WeekPlayer> players)
    {
        var all = players.ToArray();
        double[] Spread(Func<WeekPlayer, double> what)
        {
            var sorted = all.Select(what).Order().ToArray();
            return [sorted[sorted.Length / 10], sorted[sorted.Length / 2], sorted[sorted.Length * 9 / 10]];
        }
        return new(Spread(p => p.Coins), Spread(p => p.Cash), Spread(p => p.Level), Spread(p => p.Things), Spread(p => p.Chests));
    }

    public override string ToString() => string.Join("   ", new[]
    {
        ("coins", Coins), ("cash", Cash), ("level", Levels), ("things", Things), ("chests", Chests),
    }.Select(row => $"{row.Item1} {row.Item2[1]:0} ({row.Item2[0]:0} to {row.Item2[2]:0})"));
}
