using System.Collections.Concurrent;
using System.Globalization;
using Microsoft.Data.Sqlite;

namespace Duzu.Backend.Store;

/// <summary>When something comes again and again, and what: each time the next one of the list, and after the last the first.</summary>
/// <param name="Begins">The first time. With another one the list begins anew on that day; with one that it has had it goes on.</param>
/// <param name="EveryDays">0 for once.</param>
/// <param name="AnnouncedHours">So long before, players can be in it already.</param>
public readonly record struct Schedule(DateTimeOffset Begins, double Hours, double EveryDays, string[] Order, double AnnouncedHours = 0)
{
    public Schedule(Recurring when, string[] order, double announcedHours = 0) : this(when.Begins, when.Hours, when.EveryDays, order, announcedHours) { }
}

/// <param name="Number">Counted from 1; no other one of its kind has it.</param>
public readonly record struct Turn<T>(int Number, DateTimeOffset From, DateTimeOffset Until, T Value);

/// <summary>
/// What is on, and what was. It's written down as soon as players can be in it: whatever becomes of the content, it stays what it is,
/// and ends when it was to end.
/// </summary>
/// <param name="kind">The name that its rows have.</param>
public class Turns(Database database, string kind)
{
    /// <summary>So many earlier ones players may still be in when the first is written down.</summary>
    private const int Earlier = 60;

    /// <param name="Place">In the list, as it was then.</param>
    /// <param name="Begins">The schedule's.</param>
    /// <param name="Held">The highest is that of the schedule which has held last.</param>
    private sealed record Kept(Turn<string> Turn, int Place, DateTimeOffset Begins, int Held = 0)
    {
        public int Number => Turn.Number;
    }

    protected Database Database => database;

    private readonly Lock lock_ = database.NewLock();
    private volatile Kept[] kept_ = Sort(database.Query("SELECT number, since, until, name, place, begins, held FROM turns WHERE kind = $kind",
        row => new Kept(new(row.GetInt32(0), Time(row, 1), Time(row, 2), row.GetString(3)), row.GetInt32(4), Time(row, 5), row.GetInt32(6)), ("$kind", kind)));

    private static Kept[] Sort(IEnumerable<Kept> all) => [.. all.OrderBy(one => one.Held).ThenBy(one => one.Number)];
    private static DateTimeOffset Time(SqliteDataReader row, int column) => DateTimeOffset.Parse(row.GetString(column), CultureInfo.InvariantCulture);

    /// <summary>False for a name that means nothing any more.</summary>
    public virtual bool Has(string name) => true;

    private Schedule Fit(Schedule plan) =>
        Array.TrueForAll(plan.Order, Has) || Array.FindAll(plan.Order, Has) is not { Length: > 0 } left ? plan : plan with { Order = left };

    /// <summary>The last that was written down and fits. One that has gone is what has its place in the list now.</summary>
    private Kept? Recall(Schedule plan, Predicate<Kept> fits)
    {
        // Content can be wrong for a moment: what was on by the same schedule goes on, whatever was there in between.
        var last = Array.FindLast(kept_, one => one.Begins == plan.Begins && fits(one)) ?? Array.FindLast(kept_, fits);
        if (last == null || Has(last.Turn.Value)) return last;
        var place = last.Place % plan.Order.Length;
        return last with { Turn = last.Turn with { Value = plan.Order[place] }, Place = place };
    }

    /// <summary>The one that runs or has run last; before all of them the first.</summary>
    public Turn<string> Last(Schedule plan, DateTimeOffset time) => FindLast(Fit(plan), time).Turn;

    /// <summary>The one that runs or comes next; null when none comes any more.</summary>
    public Turn<string>? At(Schedule plan, DateTimeOffset time)
    {
        plan = Fit(plan);
        var last = FindLast(plan, time);
        if (time < last.Turn.Until) return last.Turn;
        if (last.Begins != plan.Begins) return Keep(plan, Start(plan, last), time).Turn;
        return plan.EveryDays == 0 ? null : Keep(plan, Next(plan, last), time).Turn;
    }

    private Kept FindLast(Schedule plan, DateTimeOffset time)
    {
        var last = Recall(plan, one => one.Turn.From <= time);
        if (last?.Begins == plan.Begins && Array.FindLast(kept_, one => one.Turn.From <= time)!.Begins != plan.Begins) Hold(last);
        var found = Start(plan, last);
        if (plan.EveryDays > 0 && Next(plan, found).Turn.From is var next && next <= time)
            found = Follow(plan, found, 1 + (int)((time - next) / TimeSpan.FromDays(plan.EveryDays)));
        // Another schedule that is still to begin takes nothing away before.
        return last != null && found.Turn.From > time ? last : Keep(plan, found, time);
    }

    public Turn<string> Find(Schedule plan, int number) => Get(Fit(plan), number).Turn;

    /// <summary>What comes behind that one: the number after it may be another schedule's.</summary>
    public Turn<string> After(Schedule plan, int number)
    {
        plan = Fit(plan);
        var last = Get(plan, number);
        return (last.Begins == plan.Begins ? Next(plan, last) : Start(plan, last)).Turn;
    }

    private Kept Get(Schedule plan, int number)
    {
        if (Recall(plan, one => one.Number == number) is { } kept) return kept;
        var start = Start(plan, Recall(plan, one => one.Number < number));
        return Follow(plan, start, number - start.Number - Taken(plan, start).Count(taken => taken < number));
    }

    /// <summary>Numbers behind it that another schedule has.</summary>
    private IEnumerable<int> Taken(Schedule plan, Kept last) =>
        kept_.Where(one => one.Number > last.Number && one.Begins != plan.Begins).Select(one => one.Number).Order();

    /// <summary>From where the schedule counts on. A clock that was ahead may have left others behind the last one.</summary>
    private Kept Start(Schedule plan, Kept? last) => last?.Begins == plan.Begins
        ? last
        // Announced, its first one is written down already.
        : Array.Find(kept_, one => one.Begins == plan.Begins && one.Turn.From == plan.Begins) is { Number: var first }
            ? Recall(plan, one => one.Number == first)!
        : new(new(last == null ? 1 : kept_.Max(one => one.Number) + 1, plan.Begins, plan.Begins.AddHours(plan.Hours), plan.Order[0]), 0, plan.Begins);

    private Kept Next(Schedule plan, Kept last)
    {
        var next = Follow(plan, last, 1);
        return Recall(plan, one => one.Number == next.Number) ?? next;
    }

    private Kept Follow(Schedule plan, Kept last, int steps)
    {
        if (steps <= 0) return last;
        var every = TimeSpan.FromDays(plan.EveryDays);
        // Without a pause the next one waits for the end; with one it keeps its day.
        var next = plan.Hours < every.TotalHours && last.Turn.From + every is var day && day > last.Turn.Until ? day : last.Turn.Until;
        var from = next + every * (steps - 1);
        // The list may have changed: what comes is what stands behind the last one now.
        var before = plan.Order.ElementAtOrDefault(last.Place) == last.Turn.Value ? last.Place
            : Array.IndexOf(plan.Order, last.Turn.Value) is >= 0 and var moved ? moved
            : last.Place - 1;
        var place = (before + steps) % plan.Order.Length;
        var number = last.Number + steps;
        foreach (var taken in Taken(plan, last))
            if (taken <= number) number++;
        return new(new(number, from, from.AddHours(plan.Hours), plan.Order[place]), place, plan.Begins);
    }

    /// <summary>The schedule of that one is back, and of those behind it.</summary>
    private void Hold(Kept last)
    {
        if (!database.CanWrite) return;
        var held = kept_[^1].Held + 1;
        bool IsBack(Kept one) => one.Number >= last.Number && one.Begins == last.Begins;
        database.ChangeAlso(() =>
        {
            foreach (var one in kept_.Where(IsBack))
                database.Execute("UPDATE turns SET held = $held WHERE kind = $kind AND number = $number",
                    ("$held", held), ("$kind", kind), ("$number", one.Number));
            database.AfterChange(() =>
            {
                lock (lock_) kept_ = Sort(kept_.Select(one => IsBack(one) ? one with { Held = held } : one));
            });
        });
    }

    private Kept Keep(Schedule plan, Kept one, DateTimeOffset time)
    {
        if (one.Turn.From.AddHours(-plan.AnnouncedHours) > time || !database.CanWrite || Array.Exists(kept_, known => known.Number == one.Number)) return one;
        Kept[] all = kept_.Length > 0 ? [one]
            : [.. Enumerable.Range(Math.Max(1, one.Number - Earlier), Math.Min(Earlier, one.Number - 1))
                .Select(number => Follow(plan, Start(plan, null), number - 1)), one];
        var held = kept_.Length > 0 ? kept_[^1].Held : 0;
        database.ChangeAlso(() =>
        {
            foreach (var row in all)
                database.Execute("INSERT OR IGNORE INTO turns (kind, number, name, place, begins, since, until, held) "
                    + "VALUES ($kind, $number, $name, $place, $begins, $since, $until, $held)",
                    ("$kind", kind), ("$number", row.Number), ("$name", row.Turn.Value), ("$place", row.Place), ("$begins", $"{row.Begins:O}"),
                    ("$since", $"{row.Turn.From:O}"), ("$until", $"{row.Turn.Until:O}"), ("$held", held));
            database.AfterChange(() =>
            {
                lock (lock_) kept_ = Sort(kept_.UnionBy(all.Select(row => row with { Held = held }), row => row.Number));
            });
        });
        return one;
    }
}

/// <summary>The same for content of which each has a file.</summary>
public sealed class Rotation<T>(ContentFiles content, Database database, string kind) : Turns(database, kind) where T : class
{
    private readonly ConcurrentDictionary<string, Content<T>> all_ = [];

    /// <summary>Also one whose file has gone or been damaged since it was read.</summary>
    public override bool Has(string name) => name.Length > 0 && (ContentFiles.Ships(name) || Find(name).Now != null);

    private readonly ConcurrentDictionary<string, ToldContent<T>> told_ = [];

    /// <summary>As each player was told of it.</summary>
    public ToldContent<T> Told(string name) => told_.GetOrAdd(name, one => new(content, Database, one));

    private Content<T> Find(string name) => all_.GetOrAdd(name, content.Open<T>);
    public T Open(string name) => Find(name).Always;
    public Turn<T> Open(Turn<string> turn) => new(turn.Number, turn.From, turn.Until, Open(turn.Value));
}
