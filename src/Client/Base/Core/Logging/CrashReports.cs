using System.Collections.Concurrent;

namespace Duzu;

/// <summary>
/// The crash reporter and app analytics of a desktop: reports stay on the machine, in "reports.log",
/// each with the lines that led up to it.
/// </summary>
internal sealed class CrashReports
{
    private const int Breadcrumbs = 64;
    private readonly ConcurrentQueue<string> lines_ = new();
    private readonly ConcurrentDictionary<string, string> keys_ = new();
    private readonly LogFile file_ = new("reports.log");

    public bool CollectsCrashes { get; set; }
    public string UserId { get; set; } = "";

    public void Log(string line)
    {
        lines_.Enqueue(line);
        while (lines_.Count > Breadcrumbs) lines_.TryDequeue(out _);
    }

    public void SetKey(string key, string value) => keys_[key] = value;

    public void Record(Exception exception) => file_.Write(string.Join('\n',
    [
        $"CRASH user {UserId}, {string.Join(", ", keys_.OrderBy(k => k.Key, StringComparer.Ordinal).Select(k => $"{k.Key} {k.Value}"))}",
        exception.ToString(),
        .. lines_.Select(l => "  " + l),
    ]));

    public void Event(string name, params TWLogger.Parameter[] parameters) =>
        file_.Write($"EVENT {name} {string.Join(", ", parameters.Select(p => FormattableString.Invariant($"{p.Name} {p.Value}")))}");

    public void Close() => file_.Close();
}
