using System.Collections.Concurrent;
using System.Globalization;
using Microsoft.Data.Sqlite;

namespace Duzu.Backend.Store;

/// <summary>When something comes again and again, and what: each time the next one of the list, and after the last the first.</summary>
/// <param name="Begins">The first time. Another one ends what runs, as soon as it has come, and the list begins anew.</param>
/// <param name="EveryDays">0 for once.</param>
/// <param name="AnnouncedHours">So long before, players can be in it already.</param>
public readonly record struct Schedule(DateTimeOffset Begins, double Hours, double EveryDays, string[] Order, double AnnouncedHours = 0)
{
    public Schedule(Recurring when, string[] order, double announcedHours = 0) : this(when.Begins, when.Hours, when.EveryDays, order, announcedHours) { }
}

/// <param name="Number">Counted from 1; no other one of its kind has it.</param>
/// <param name="Version">Of its file, as it is for everybody until the end.</param>
public readonly record struct Turn<T>(int Number, DateTimeOffset From, DateTimeOffset Until, T Value, string Version = "");

/// <summary>What is on, and what was. It's written down as soon as players can be in it, and stays as it was then, whatever becomes of the content.</summary>
/// <param name="kind">The name that its rows have.</param>
public class Turns(Database database, string kind)
{
    /// <param name="Place">In the list, as it was then.</param>
    /// <param name="Begins">The schedule's.</param>
    /// <param name="Cut">The number of the one that it has cut short; 0 for none.</param>
    private sealed record Kept(Turn<string> Turn, int Place, DateTimeOffset Begins, int Cut = 0)
    {
        public int Number => Turn.Number;
        /// <summary>False also after a change that was taken back.</summary>
        public bool IsWritten { get; set; }
    }

    protected Database Database => database;

    private readonly Lock lock_ = database.NewLock();
    private volatile Kept[] kept_ = [.. database.Query(
        "SELECT number, since, until, name, version, place, begins, cut FROM turns WHERE kind = $kind ORDER BY number",
        row => new Kept(new(row.GetInt32(0), Time(row, 1), Time(row, 2), row.GetString(3), row.GetString(4)), row.GetInt32(5), Time(row, 6), row.GetInt32(7))
        {
            IsWritten = true,
        }, ("$kind", kind))];

    private static DateTimeOffset Time(SqliteDataReader row, int column) => DateTimeOffset.Parse(row.GetString(column), CultureInfo.InvariantCulture);

    /// <summary>False for a name that means nothing.</summary>
    public virtual bool Has(string name) => true;
    /// <summary>With the version that its file has now, unless it has one that can be read.</summary>
    protected virtual Turn<string> Bind(Turn<string> turn, Func<string> other) => turn;
    protected virtual void Write(string version) { }

    private string[] NamesIn(Schedule plan) => Array.FindAll(plan.Order, Has) is { Length: > 0 } names ? names : plan.Order;

    /// <summary>The one that runs or has run last; before all of them the first.</summary>
    public Turn<string> Last(Schedule plan, DateTimeOffset time) => FindLast(plan, time).Turn;

    /// <summary>What comes behind that one; null when nothing does.</summary>
    public Turn<string>? Next(Schedule plan, DateTimeOffset time) => FindLast(plan, time) is var last && last.Begins != plan.Begins
        ? Keep(plan, First(plan), time).Turn
        : plan.EveryDays > 0 ? Keep(plan, Step(plan, last, 1), time).Turn : null;

    /// <summary>The one that runs or comes next; null when none comes any more.</summary>
    public Turn<string>? At(Schedule plan, DateTimeOffset time) => Last(plan, time) is var last && time < last.Until ? last : Next(plan, time);

    public Turn<string> Find(Schedule plan, int number)
    {
        var found = Array.FindLast(kept_, one => one.Number <= number) ?? First(plan);
        // Nobody was there at that time, or it's still to come.
        if (found.Number < number) found = Step(plan, found, number - found.Number);
        return Bind(plan, found);
    }

    /// <summary>Whose place it has taken: another beginning has cut them short.</summary>
    public IEnumerable<int> CutFor(int number)
    {
        while (Array.Find(kept_, one => one.Number == number) is { Cut: > 0 and var cut }) yield return number = cut;
    }

    private Kept FindLast(Schedule plan, DateTimeOffset time)
    {
        var last = Array.FindLast(kept_, one => one.Turn.From <= time);
        if (last?.Begins != plan.Begins && (last == null || plan.Begins <= time)) last = First(plan);
        if (last.Begins == plan.Begins && plan.EveryDays > 0 && Step(plan, last, 1).Turn.From is var next && next <= time)
            last = Step(plan, last, 1 + (int)((time - next) / TimeSpan.FromDays(plan.EveryDays)));
        return Keep(plan, last, time);
    }

    /// <summary>Behind all that another beginning has brought.</summary>
    private Kept First(Schedule plan)
    {
        var number = 1 + kept_.Where(one => one.Begins != plan.Begins).Select(one => one.Number).DefaultIfEmpty().Max();
        return new(new(number, plan.Begins, plan.Begins.AddHours(plan.Hours), NamesIn(plan)[0]), 0, plan.Begins);
    }

    private Kept Step(Schedule plan, Kept last, int steps)
    {
        var (every, names) = (TimeSpan.FromDays(plan.EveryDays), NamesIn(plan));
        // Without a pause the next one waits for the end; with one it keeps its day.
        var next = plan.Hours < every.TotalHours && last.Turn.From + every is var day && day > last.Turn.Until ? day : last.Turn.Until;
        var from = next + every * (steps - 1);
        // The list may have changed: what comes is what stands behind the last one now.
        var before = names.ElementAtOrDefault(last.Place) == last.Turn.Value ? last.Place
            : Array.IndexOf(names, last.Turn.Value) is >= 0 and var moved ? moved
            : last.Place - 1;
        var place = (before + steps) % names.Length;
        return new(new(last.Number + steps, from, from.AddHours(plan.Hours), names[place]), place, plan.Begins);
    }

    /// <summary>Where its file has gone, and nobody can read what it said, it's what has its place in the list now.</summary>
    private Turn<string> Bind(Schedule plan, Kept one) => Bind(one.Turn, () =>
    {
        var names = NamesIn(plan);
        return names[one.Place % names.Length];
    });

    private Kept Keep(Schedule plan, Kept one, DateTimeOffset time)
    {
        // What else is written down a clock has left that was ahead, or another beginning that never came.
        bool IsOpen(Kept other) => other.Turn.From.AddHours(-plan.AnnouncedHours) <= time;
        one = Array.Find(kept_, known => known.Number == one.Number && known.Begins == one.Begins && IsOpen(known)) ?? one;
        if (Bind(plan, one) is var turn && turn != one.Turn) one = one with { Turn = turn, IsWritten = false };
        if (one.IsWritten || !IsOpen(one)) return one;
        if (!kept_.Contains(one))
        {
            if (Array.FindLast(kept_, IsOpen) is { } before && before.Begins != one.Begins && before.Turn.Until > one.Turn.From)
                one = one with { Cut = before.Number };
            lock (lock_) kept_ = [.. kept_.Where(other => other.Number != one.Number).Append(one).OrderBy(other => other.Number)];
        }
        if (database.CanWrite) database.ChangeAlso(() =>
        {
            Write(one.Turn.Version);
            database.Execute("INSERT OR REPLACE INTO turns (kind, number, name, version, place, begins, since, until, cut) "
                + "VALUES ($kind, $number, $name, $version, $place, $begins, $since, $until, $cut)",
                ("$kind", kind), ("$number", one.Number), ("$name", one.Turn.Value), ("$version", one.Turn.Version), ("$place", one.Place),
                ("$begins", $"{one.Begins:O}"), ("$since", $"{one.Turn.From:O}"), ("$until", $"{one.Turn.Until:O}"), ("$cut", one.Cut));
            database.AfterChange(() => one.IsWritten = true);
        });
        return one;
    }
}

/// <summary>The same for what has a file: each time one of its own, or one for all.</summary>
/// <param name="file">The one for all.</param>
public sealed class Rotation<T>(ContentFiles content, Database database, string kind, string file = "") : Turns(database, kind) where T : class
{
    private readonly ConcurrentDictionary<string, Content<T>> files_ = [];
    private readonly ConcurrentDictionary<string, ContentReader.Entry<T>?> forms_ = [];

    private Content<T> Open(string name) => files_.GetOrAdd(file.Length > 0 ? file : name, content.Open<T>);

    /// <summary>Also one whose file has been damaged since it was read. All are looked at, so that the log names faults before their time has come.</summary>
    public override bool Has(string name) => file.Length > 0 || name.Length > 0 && (Open(name).Now != null || ContentFiles.Ships(name));

    protected override Turn<string> Bind(Turn<string> turn, Func<string> other)
    {
        if (Recall(turn.Version) != null) return turn;
        var name = Has(turn.Value) ? turn.Value : other();
        return turn with { Value = name, Version = VersionOf(name) };
    }

    private string VersionOf(string name)
    {
        var now = Open(name).Written;
        forms_[now.Version] = now;
        return now.Version;
    }

    protected override void Write(string version) =>
        Database.Execute("INSERT OR IGNORE INTO toldContents (version, text) VALUES ($version, $text)",
            ("$version", version), ("$text", forms_[version]!.Text));

    /// <summary>As it was when it was written down.</summary>
    public Turn<T> Open(Turn<string> turn) => new(turn.Number, turn.From, turn.Until, Recall(turn.Version)!, turn.Version);

    /// <summary>For what begins for each player by themselves: writes down what the file says now.</summary>
    /// <returns>The version that the player keeps.</returns>
    public string Keep(string name)
    {
        var version = VersionOf(name);
        Database.Change(() => Write(version));
        return version;
    }

    /// <summary>What the file said then; null for what this version of the back end can't read any more.</summary>
    public T? Recall(string version) => forms_.GetOrAdd(version, _ =>
    {
        var text = Database.Query("SELECT text FROM toldContents WHERE version = $version", row => row.GetString(0), ("$version", version));
        try { return text is [var known] ? ContentReader.Read<T>(known)[0] : null; }
        catch (InvalidDataException) { return null; }
    })?.Value;
}
