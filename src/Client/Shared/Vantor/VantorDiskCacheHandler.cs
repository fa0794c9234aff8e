using Duzu;

namespace Vantor;

/// <summary>
/// What the library knows of its features when there is no connection: a folder for each event of each player, with a file for each text.
/// The disk is never waited for.
/// </summary>
public sealed class VantorDiskCacheHandler
{
    private const string Extension = ".json";

    private static VantorDiskCacheHandler? instance_;
    private readonly string baseDirectory = AppFolder.Inside("TWSDKCache");
    /// <summary>What has been written in this run, or is just being; null for what was deleted.</summary>
    private readonly Dictionary<string, string?> inMemory = [];
    /// <summary>The last change that was begun: each one waits for the one before it.</summary>
    private Task last_ = Task.CompletedTask;

    public static VantorDiskCacheHandler getInstance() =>
        instance_ is { } handler && handler.baseDirectory == AppFolder.Inside("TWSDKCache") ? handler : instance_ = new();

    /// <summary>Whether an id can name a folder: ids come from servers.</summary>
    private static bool IsSafe(string section) =>
        section.Split('/').All(part => part.Length > 0 && part.All(letter => char.IsAsciiLetterOrDigit(letter) || letter is '-' or '_'));

    private string GetEntryPath(string section, string entry) => Path.Combine([baseDirectory, .. section.Split('/'), entry + Extension]);

    private void Queue(Action change) => last_ = last_.ContinueWith(_ => Log.Guard(change), TaskScheduler.Default);

    public void UpdateData(string section, string entryKey, string value)
    {
        if (!IsSafe(section)) return;
        var path = GetEntryPath(section, entryKey);
        if (inMemory.GetValueOrDefault(path) == value) return;
        inMemory[path] = value;
        Queue(() => SafeFile.WriteAllText(path, value));
    }

    /// <summary>The text of an entry; null when there is none.</summary>
    public string? Value(string section, string entry)
    {
        var path = GetEntryPath(section, entry);
        if (inMemory.TryGetValue(path, out var text)) return text;
        try { return File.Exists(path) ? File.ReadAllText(path) : null; }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            TWLogger.LogException(exception);
            return null;
        }
    }

    public void deleteSection(string section)
    {
        if (!IsSafe(section)) return;
        var folder = Path.Combine([baseDirectory, .. section.Split('/')]);
        foreach (var path in inMemory.Keys.Where(path => path.StartsWith(folder + Path.DirectorySeparatorChar, StringComparison.Ordinal)).ToArray())
            inMemory[path] = null;
        if (Directory.Exists(folder) || !last_.IsCompleted) Queue(() => { if (Directory.Exists(folder)) Directory.Delete(folder, true); });
    }

    /// <summary>The sections within another one: "70415523/streak" has "70415523/streak/torchValley".</summary>
    /// <param name="section">The section that contains them.</param>
    public IEnumerable<string> GetAllSectionsWithPrefix(string section)
    {
        var folder = Path.Combine([baseDirectory, .. section.Split('/')]);
        return IsSafe(section) && Directory.Exists(folder)
            ? [.. Directory.EnumerateDirectories(folder).Select(path => $"{section}/{Path.GetFileName(path)}").Order(StringComparer.Ordinal)]
            : [];
    }
}
