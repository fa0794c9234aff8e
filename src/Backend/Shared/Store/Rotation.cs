using System.Collections.Concurrent;
using System.Globalization;
using Microsoft.Data.Sqlite;

namespace Duzu.Backend.Store;

/// <summary>When something comes again and again, and what: each time the next one of the list, and after the last the first.</summary>
/// <param name="Begins">The first time. Another beginning ends what runs, as soon as it has come, and the list begins anew.</param>
/// <param name="EveryDays">The days from one time to the next; 0 for once.</param>
/// <param name="AnnouncedHours">The hours before each time in which players can be in it already.</param>
public readonly record struct Schedule(DateTimeOffset Begins, double Hours, double EveryDays, string[] Order, double AnnouncedHours = 0)
{
    public Schedule(Recurring when, string[] order, double announcedHours = 0) : this(when.Begins, when.Hours, when.EveryDays, order, announcedHours) { }
}

/// <summary>One time that something is on.</summary>
/// <param name="Number">The time's number, counted from 1; no other one of its kind has it.</param>
/// <param name="Version">The version of its file, which holds for everybody until the end.</param>
public readonly record struct Turn<T>(int Number, DateTimeOffset From, DateTimeOffset Until, T Value, string Version = "");

/// <summary>
/// Knows what is on, and what was. A turn is written down as soon as players can be in it, and stays as it was then, whatever becomes of the content.
/// </summary>
/// <param name="kind">The name under which the turns are stored.</param>
public class Turns(Database database, string kind)
{
    /// <summary>A turn as it's written down.</summary>
    /// <param name="Place">The place in the list, as it was then.</param>
    /// <param name="Begins">The beginning of the schedule, as it was then.</param>
    /// <param name="Seen">When players came first, which may be before it begins.</param>
    private sealed record Kept(Turn<string> Turn, int Place, DateTimeOffset Begins, DateTimeOffset Seen)
    {
        public int Number => Turn.Number;
        /// <summary>Whether the turn is still to be written down, also because the change that did so was taken back.</summary>
        public bool IsNew { get; set; }
    }

    protected Database Database => database;

    private readonly Lock lock_ = database.NewLock();
    private volatile Kept[] kept_ = [.. database.Query(
        "SELECT number, since, until, name, version, place, begins, seen FROM turns WHERE kind = $kind ORDER BY number",
        row => new Kept(new(row.GetInt32(0), Time(row, 1), Time(row, 2), row.GetString(3), row.GetString(4)), row.GetInt32(5), Time(row, 6), Time(row, 7)),
        ("$kind", kind))];

    private static DateTimeOffset Time(SqliteDataReader row, int column) => DateTimeOffset.Parse(row.GetString(column), CultureInfo.InvariantCulture);

    /// <summary>Whether a name in the list means something; others are passed over.</summary>
    public virtual bool Has(string name) => true;
    /// <summary>The turn with the content that players have: that of its version or, when this can't be read, what its file says now.</summary>
    protected virtual Turn<string> Bind(Turn<string> turn, Func<string> other) => turn;
    protected virtual void Write(string version) { }

    private string[] NamesIn(Schedule plan) => Array.FindAll(plan.Order, Has) is { Length: > 0 } names ? names : plan.Order;

    /// <summary>The turn that runs or has run last; before all of them the first.</summary>
    public Turn<string> Last(Schedule plan, DateTimeOffset time) => Bind(plan, LayOut(plan, time).Last);

    /// <summary>The turn that comes behind <see cref="Last"/>; null when nothing does.</summary>
    public Turn<string>? Next(Schedule plan, DateTimeOffset time) => LayOut(plan, time).Next is { } next ? Bind(plan, next) : null;

    /// <summary>The turn that runs or comes next; null when none comes any more.</summary>
    public Turn<string>? At(Schedule plan, DateTimeOffset time) => Last(plan, time) is var last && time < last.Until ? last : Next(plan, time);

    public Turn<string> Find(Schedule plan, int number, DateTimeOffset time)
    {
        var (last, next) = LayOut(plan, time);
        // Nobody was there at that time, or it's still to come.
        var near = kept_.Prepend(next ?? last).Prepend(last).Where(one => one.Number <= number).MaxBy(one => one.Number) ?? First(plan);
        return Bind(plan, near.Number < number ? Step(plan, near, number - near.Number) : near) with { Number = number };
    }

    /// <summary>The numbers of the earlier turns that a turn has replaced: another beginning has cut them short, or has come before them.</summary>
    public IEnumerable<int> CutFor(int number)
    {
        var heir = Array.Find(kept_, one => one.Number == number);
        var (seen, next) = (heir?.Seen ?? DateTimeOffset.MaxValue, heir?.Seen ?? DateTimeOffset.MaxValue);
        foreach (var one in kept_.Where(one => one.Number < number && one.Seen <= seen).Reverse())
        {
            var (hasCome, until) = (one.Turn.From <= next, one.Turn.Until);
            // By its beginning, or when that was written.
            var isCut = until > heir?.Begins && (heir.Begins > one.Turn.From || until > heir.Turn.From && until > heir.Seen);
            // Players had it to its end.
            if (hasCome && !isCut && one.Seen < until) yield break;
            yield return one.Number;
            (heir, next) = (hasCome ? one : heir, one.Seen);
        }
    }

    /// <summary>Finds the turn that runs or has run last, and the one that comes after it. Every question about turns is answered from here.</summary>
    private (Kept Last, Kept? Next) LayOut(Schedule plan, DateTimeOffset time)
    {
        Kept? last = null, next = null;
        // In the order in which players came to them. Turns that are still to be seen were written by a clock that was ahead.
        foreach (var one in kept_.Where(one => one.Seen <= time).OrderBy(one => one.Seen)) (last, next) = (next?.Turn.From <= one.Seen ? next : last, one);
        if (next?.Turn.From <= time) (last, next) = (next, null);
        // What is announced comes, unless another beginning is earlier.
        var isLost = next != null && next.Begins != plan.Begins && plan.Begins <= next.Turn.From;
        if (isLost) next = null;
        if (last == null) (last, next) = (next ?? First(plan), null);
        else if (last.Begins != plan.Begins && plan.Begins <= time) last = First(plan);
        if (next == null && last.Begins == plan.Begins && plan.EveryDays > 0 && Step(plan, last, 1).Turn.From is var from && from <= time)
            last = Step(plan, last, 1 + (int)((time - from) / TimeSpan.FromDays(plan.EveryDays)));
        bool IsOpen(Kept one) => one.Turn.From.AddHours(-plan.AnnouncedHours) <= time;
        if (IsOpen(last)) last = Keep(plan, last, time);
        next ??= last.Begins != plan.Begins ? First(plan) : plan.EveryDays > 0 ? Step(plan, last, 1) : null;
        // Players who were in the turn that is lost are in this one.
        if (next != null && last.Turn.From <= time && (IsOpen(next) || isLost && last.Seen < time)) next = Keep(plan, next, time);
        return (last, next);
    }

    /// <summary>The highest number of the turns that other beginnings have brought.</summary>
    private int NumberBefore(Schedule plan) => kept_.Where(one => one.Begins != plan.Begins).Select(one => one.Number).DefaultIfEmpty().Max();

    private Kept First(Schedule plan) =>
        new(new(1 + NumberBefore(plan), plan.Begins, plan.Begins.AddHours(plan.Hours), NamesIn(plan)[0]), 0, plan.Begins, DateTimeOffset.MaxValue);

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
        return new(new(Math.Max(last.Number, NumberBefore(plan)) + steps, from, from.AddHours(plan.Hours), names[place]), place, plan.Begins,
            DateTimeOffset.MaxValue);
    }

    /// <summary>
    /// The turn as players have it. When its file has gone, and nobody can read what it said, the name that has its place in the list now stands in.
    /// </summary>
    private Turn<string> Bind(Schedule plan, Kept one) => Bind(one.Turn, () =>
    {
        var names = NamesIn(plan);
        return names[one.Place % names.Length];
    });

    /// <summary>Writes down a turn, as players are in it.</summary>
    private Kept Keep(Schedule plan, Kept one, DateTimeOffset time)
    {
        // A wrong clock may have written it down already.
        if (one.Seen > time)
            one = (Array.Find(kept_, known => (known.Number, known.Begins, known.Turn.From) == (one.Number, one.Begins, one.Turn.From)) ?? one)
                with { Seen = time, IsNew = true };
        if (Bind(plan, one) is var turn && turn != one.Turn) one = one with { Turn = turn, IsNew = true };
        if (!one.IsNew) return one;
        if (!kept_.Contains(one)) lock (lock_) kept_ = [.. kept_.Where(other => other.Number != one.Number).Append(one).OrderBy(other => other.Number)];
        if (database.CanWrite) database.ChangeAlso(() =>
        {
            Write(one.Turn.Version);
            database.Execute("INSERT OR REPLACE INTO turns (kind, number, name, version, place, begins, since, until, seen) "
                + "VALUES ($kind, $number, $name, $version, $place, $begins, $since, $until, $seen)",
                ("$kind", kind), ("$number", one.Number), ("$name", one.Turn.Value), ("$version", one.Turn.Version), ("$place", one.Place),
                ("$begins", $"{one.Begins:O}"), ("$since", $"{one.Turn.From:O}"), ("$until", $"{one.Turn.Until:O}"), ("$seen", $"{one.Seen:O}"));
            database.AfterChange(() => one.IsNew = false);
        });
        return one;
    }
}

/// <summary>The <see cref="Turns"/> of something that files describe: a file for each name in the list, or one for all.</summary>
/// <param name="file">The file for all; empty where each has its own.</param>
public sealed class Rotation<T>(ContentFiles content, Database database, string kind, string file = "") : Turns(database, kind) where T : class
{
    private readonly ConcurrentDictionary<string, Content<T>> files_ = [];
    private readonly ConcurrentDictionary<string, ContentReader.Entry<T>?> forms_ = [];

    private Content<T> Open(string name) => files_.GetOrAdd(file.Length > 0 ? file : name, content.Open<T>);

    /// <summary>
    /// Whether there is a file, also one that has been damaged since it was read. All are looked at, so that the log names faults before their time has come.
    /// </summary>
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

    /// <summary>A turn with its file, as that was when it was written down.</summary>
    public Turn<T> Open(Turn<string> turn) => new(turn.Number, turn.From, turn.Until, Recall(turn.Version)!, turn.Version);

    /// <summary>Writes down what a file says now, for something that begins for each player at a time of their own.</summary>
    /// <returns>The version that the player keeps.</returns>
    public string Keep(string name)
    {
        var version = VersionOf(name);
        Database.Change(() => Write(version));
        return version;
    }

    /// <summary>What a file said in a version; null when this version of the back end can't read it any more.</summary>
    public T? Recall(string version) => forms_.GetOrAdd(version, _ =>
    {
        var text = Database.Query("SELECT text FROM toldContents WHERE version = $version", row => row.GetString(0), ("$version", version));
        try { return text is [var known] ? ContentReader.Read<T>(known)[0] : null; }
        catch (InvalidDataException) { return null; }
    })?.Value;
}
