using System.Collections.Concurrent;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Store;

/// <summary>
/// Reads what can change without a build: prices, offers, events. A feature ships it as "Content/NAME.json"; a file "content/NAME.json" in the back end's
/// folder takes its place within a second.
/// </summary>
[Service]
public sealed class ContentFiles(BackendOptions options, ILogger<ContentFiles> log) : IDisposable
{
    private const string Extension = ".json";
    private static readonly TimeSpan looks_ = TimeSpan.FromSeconds(1);

    private readonly string folder_ = Path.Combine(options.Folder, "content");
    /// <summary>
    /// The folder with the files that were right last, for a start that finds a damaged one. It isn't within <see cref="folder_"/>, of which clients fetch
    /// parts.
    /// </summary>
    private readonly string lastFolder_ = Path.Combine(options.Folder, "lastContent");
    private readonly ConcurrentDictionary<string, bool> known_ = new();
    /// <summary>The files that are open: all who open one see the same at one moment.</summary>
    private readonly ConcurrentDictionary<(Type, string), IContent> open_ = new();
    private readonly Lock lock_ = new();
    private Timer? timer_;

    /// <summary>Milliseconds after which a file is looked at again.</summary>
    internal int Age => options.ContentAge;

    /// <summary>Opens a file. Throws when what ships isn't right.</summary>
    public Content<T> Open<T>(string name) where T : class => (Content<T>)open_.GetOrAdd((typeof(T), name), _ => Read<T>(name));

    private Content<T> Read<T>(string name) where T : class
    {
        known_[name + Extension] = true;
        try { return new(this, name, Shipped(name)); }
        catch (InvalidDataException fault) { throw new InvalidDataException($"{name}{Extension}: {fault.Message}", fault); }
    }

    /// <summary>Opens all files that ship and whose names end in the same way.</summary>
    public Content<T>[] OpenAll<T>(string ending) where T : class =>
        [.. typeof(ContentFiles).Assembly.GetManifestResourceNames().Where(name => name.EndsWith(ending + Extension, StringComparison.Ordinal)).Order()
            .Select(name => Open<T>(name[..^Extension.Length]))];

    /// <summary>
    /// From now on the log names faults at once, also while nobody plays, and files that nobody reads: one with a misspelt name has no effect.
    /// </summary>
    public void NameFaults() => timer_ = new(_ => Engine.Log.Guard(() =>
    {
        foreach (var content in open_.Values) content.Look();
        if (!Directory.Exists(folder_)) return;
        var files = Directory.GetFiles(folder_);
        foreach (var file in files)
        {
            var name = Path.GetFileName(file);
            if (!known_.TryAdd(name, true) || typeof(ContentFiles).Assembly.GetManifestResourceInfo(name) != null) continue;
            // Some are read when their time comes, by the name that another one gives.
            var quoted = $"\"{Path.GetFileNameWithoutExtension(name)}\"";
            if (!files.Any(other => other != file && File.ReadAllText(other).Contains(quoted)))
                log.LogWarning("{File} isn't used: there is no content of that name", file);
        }
    }), null, looks_, looks_);

    public void Dispose() => timer_?.Dispose();

    internal FileInfo Find(string name) => new(Path.Combine(folder_, name + Extension));
    /// <summary>A file in the content folder that clients fetch.</summary>
    internal FileInfo Asset(string path) => new(Path.Combine(folder_, path));

    internal void TellFault(string name, Exception fault) => log.LogError("content/{Name}.json isn't used, because of {Fault}", name, fault.Message);
    internal void TellDamaged(FileInfo file, Exception fault) => log.LogError("{File} isn't used, because of {Fault}", file, fault.Message);
    internal void TellLeftOut(string name, string row) =>
        log.LogError("\"{Row}\" means nothing in content/{Name}.json, and is left out; the rest is used", row, name);
    internal void TellMissing(string name) => log.LogWarning("There is no content/{Name}.json: what is called so is left out", name);

    /// <summary>Keeps a file that was right.</summary>
    /// <param name="text">Its text; null when there is no file any more.</param>
    internal void Remember(string name, string? text)
    {
        var file = Path.Combine(lastFolder_, name + Extension);
        lock (lock_)
            try
            {
                if (text == Recall(name)) return;
                if (text == null)
                {
                    File.Delete(file);
                    return;
                }
                // The file may hold what only its keeper may know.
                if (OperatingSystem.IsWindows()) Directory.CreateDirectory(lastFolder_);
                else Directory.CreateDirectory(lastFolder_, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
                File.WriteAllText(file + ".new", text);
                File.Move(file + ".new", file, true);
            }
            // It's for the next start, and what is read holds without it.
            catch (Exception fault) when (fault is IOException or UnauthorizedAccessException) { log.LogWarning(fault, "{File} can't be written", file); }
    }

    /// <summary>The text that was right last; null when none was.</summary>
    internal string? Recall(string name) => Path.Combine(lastFolder_, name + Extension) is var file && File.Exists(file) ? File.ReadAllText(file) : null;

    internal static bool Ships(string name) => typeof(ContentFiles).Assembly.GetManifestResourceInfo(name + Extension) != null;

    private static string? Shipped(string name)
    {
        using var stream = typeof(ContentFiles).Assembly.GetManifestResourceStream(name + Extension);
        return stream == null ? null : new StreamReader(stream).ReadToEnd();
    }
}

internal interface IContent
{
    /// <summary>Reads the file when it has changed.</summary>
    void Look();
}

/// <summary>
/// The content of a file: one record, or a list of them of which the first holds whose time it is: "from" and "until" stand beside the record's own values. A
/// record that can be wrong in itself says so in <see cref="IJsonOnDeserialized"/>.
/// </summary>
public sealed class Content<T> : IContent where T : class
{
    /// <summary>Milliseconds for which a file may be missing while it's being replaced.</summary>
    private const int MissedFor = 1000;

    private readonly ContentFiles files_;
    private readonly string name_;
    private readonly ContentReader.Entry<T>[] shipped_;
    private readonly Lock lock_ = new();
    private ContentReader.Entry<T>[]? replaced_;
    private (DateTime ChangedAt, long Length) read_;
    private long lookAgainAt_, missedAt_ = long.MaxValue;

    internal Content(ContentFiles files, string name, string? shipped)
    {
        (files_, name_, shipped_) = (files, name, shipped == null ? [] : ContentReader.Read<T>(shipped));
        if (LeftOut(shipped_) is [var row, ..]) throw new InvalidDataException($"\"{row}\" means nothing here");
    }

    private static string[] LeftOut(ContentReader.Entry<T>[] entries) =>
        [.. entries.SelectMany(entry => (entry.Value as INamedRows)?.LeftOut ?? []).Distinct()];

    /// <summary>The record that holds now; null when it isn't the time for any.</summary>
    public T? Now => Find(Replaced() ?? shipped_)?.Value;

    /// <summary>The record that holds now, for what there must always be: what ships holds when it isn't the time for anything else.</summary>
    public T Always => Written.Value;

    /// <summary>The record that ships, whatever lies in the folder; null when it isn't the time for any.</summary>
    public T? Shipped => Find(shipped_)?.Value;

    /// <summary>The record of <see cref="Always"/> as it's written, for clients.</summary>
    public JSONNode Told => Written.Told;

    /// <summary>The record of <see cref="Always"/> with its text.</summary>
    internal ContentReader.Entry<T> Written =>
        Find(Replaced() ?? shipped_) ?? Find(shipped_) ?? throw new InvalidOperationException($"There must be a {name_}.json that holds at any time");

    private static ContentReader.Entry<T>? Find(ContentReader.Entry<T>[] entries)
    {
        var now = ServerTime.Now;
        return Array.Find(entries, entry => entry.From <= now && now < entry.Until);
    }

    /// <summary>The records of the file in the folder. A damaged one leaves what was there before, also after a restart.</summary>
    private ContentReader.Entry<T>[]? Replaced()
    {
        lock (lock_)
        {
            if (Environment.TickCount64 < lookAgainAt_) return replaced_;
            lookAgainAt_ = Environment.TickCount64 + files_.Age;
            // Who writes it may need several steps within one tick of the file system.
            var file = files_.Find(name_);
            // Editors take a file away and write it anew: it has gone when it isn't there a second later either.
            missedAt_ = file.Exists ? long.MaxValue : Math.Min(missedAt_, Environment.TickCount64);
            if (replaced_ != null && !file.Exists && Environment.TickCount64 < missedAt_ + MissedFor) return replaced_;
            var found = file.Exists ? (file.LastWriteTimeUtc, file.Length) : (default, -1);
            if (found == read_) return replaced_;
            read_ = found;
            try
            {
                var text = file.Exists ? File.ReadAllText(file.FullName) : null;
                if (text != null) replaced_ = ContentReader.Read<T>(text);
                // Without anything that ships it stays what it was until the next start.
                else if (shipped_.Length > 0) replaced_ = null;
                else files_.TellMissing(name_);
                foreach (var row in text == null ? [] : LeftOut(replaced_!)) files_.TellLeftOut(name_, row);
                files_.Remember(name_, text);
            }
            catch (Exception fault)
            {
                // Whoever writes it may still keep it to themselves: it's read with the next look.
                if (fault is IOException) read_ = default;
                else files_.TellFault(name_, fault);
                replaced_ ??= Earlier();
            }
            return replaced_;
        }
    }

    void IContent.Look() => Replaced();

    private ContentReader.Entry<T>[]? Earlier()
    {
        try { return files_.Recall(name_) is { } text ? ContentReader.Read<T>(text) : null; }
        // A newer back end may want it otherwise.
        catch (InvalidDataException) { return null; }
    }
}
