using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu;

namespace TWDiskCache;

/// <summary>Fetches the items that a cache doesn't have.</summary>
public interface IFetchApi<T>
{
    Task<IReadOnlyDictionary<string, T>?> GetItemAsync(IReadOnlyList<string> ids, CancellationToken ct);
}

public sealed class DiskCacheConfig<T>
{
    /// <summary>Returns the id of an item; must be set.</summary>
    public Func<T, string>? KeySelector { get; set; }
    /// <summary>The folder of the files; empty for the player's data folder.</summary>
    public string DirectoryPath { get; set; } = "";
    public string FileName { get; set; } = "disk_cache.json";
    public int MaxItems { get; set; } = 1000;
    /// <summary>Seconds after which an entry is out of date; 0 for never.</summary>
    public long DefaultTtlSeconds { get; set; }
    public TimeSpan? AutoSaveInterval { get; set; }
    /// <summary>Whether an automatic save may run now; false passes it over.</summary>
    public Func<bool>? CanSaveGate { get; set; }
    public IFetchApi<T>? Api { get; set; }
}

/// <summary>
/// Items by their id, in memory and in one file. Old ones expire, and the least recently changed make room. Any thread may call;
/// the disk is never waited for under the lock.
/// </summary>
public sealed class DiskCache<T>
{
    public sealed class Entry<TItem>
    {
        public TItem Item = default!;
        /// <summary>Epoch seconds.</summary>
        public long LastUpdateUnix;
        /// <summary>When the item is out of date, in epoch seconds; 0 for never.</summary>
        public long TtlUnix;
    }

    private static readonly JsonSerializerOptions serializer_ = new()
    {
        IncludeFields = true,
        MaxDepth = 64,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        NumberHandling = JsonNumberHandling.AllowReadingFromString,
        Encoder = System.Text.Encodings.Web.JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    };

    private readonly Lock _sync = new();
    private readonly Func<T, string> _keySelector;
    private readonly IFetchApi<T>? _api;
    private readonly int _maxItems;
    private readonly long _defaultTtlSeconds;
    private Dictionary<string, Entry<T>> _entries = [];
    private long _version, _lastSavedVersion;
    private int _saving;
    private System.Threading.Timer? _timer;

    /// <summary>Makes the cache without reading its file: <see cref="Load"/> does that.</summary>
    public DiskCache(DiskCacheConfig<T> cfg)
    {
        ArgumentNullException.ThrowIfNull(cfg);
        _keySelector = cfg.KeySelector ?? throw new ArgumentNullException(nameof(cfg.KeySelector));
        _api = cfg.Api;
        _maxItems = Math.Max(1, cfg.MaxItems);
        _defaultTtlSeconds = Math.Max(0, cfg.DefaultTtlSeconds);
        FilePath = Path.Combine(string.IsNullOrEmpty(cfg.DirectoryPath) ? AppFolder.Path : cfg.DirectoryPath, cfg.FileName);
        if (cfg.AutoSaveInterval is { } interval) StartAutoSave(interval, cfg.CanSaveGate);
    }

    public string FilePath { get; }
    public bool IsDirty => Volatile.Read(ref _version) != Volatile.Read(ref _lastSavedVersion);
    public int Count
    {
        get { lock (_sync) return _entries.Count; }
    }

    /// <summary>Reads the file. One that can't be read counts as empty, and stays until the next save.</summary>
    public void Load()
    {
        if (!File.Exists(FilePath)) return;
        try
        {
            Dictionary<string, Entry<T>> read;
            using (var file = new FileStream(FilePath, FileMode.Open, FileAccess.Read, FileShare.Read, 1 << 16, FileOptions.SequentialScan))
                read = JsonSerializer.Deserialize<Dictionary<string, Entry<T>>>(file, serializer_) ?? [];
            foreach (var (id, entry) in read)
                if (entry is null || entry.Item is null) read.Remove(id);
            lock (_sync)
            {
                _entries = read;
                _version++;
                RemoveExpired();
                Trim();
            }
        }
        catch (Exception exception) when (exception is IOException or JsonException or UnauthorizedAccessException or NotSupportedException)
        {
            lock (_sync)
            {
                _entries = [];
                _version++;
            }
            return;
        }
        Save();
    }

    /// <summary>Writes the file. What changes meanwhile goes out with the next save, as does all when this one fails.</summary>
    public void Save()
    {
        if (Interlocked.Exchange(ref _saving, 1) == 1) return;
        try
        {
            Dictionary<string, Entry<T>> snapshot;
            long version;
            lock (_sync)
            {
                // An entry never changes: another takes its place.
                snapshot = new(_entries);
                version = _version;
            }
            SafeFile.Write(FilePath, file => JsonSerializer.Serialize(file, snapshot, serializer_));
            Volatile.Write(ref _lastSavedVersion, version);
        }
        catch (Exception exception) when (exception is IOException or JsonException or UnauthorizedAccessException or NotSupportedException
            or InvalidOperationException)
        {
            TWLogger.LogException(exception);
        }
        finally { Volatile.Write(ref _saving, 0); }
    }

    /// <param name="item">The item; it replaces the one with the same id.</param>
    /// <param name="ttlSeconds">Seconds until the item is out of date; 0 and less for never.</param>
    public void Upsert(T? item, long? ttlSeconds = null)
    {
        if (item is null || _keySelector(item) is not { Length: > 0 } id) return;
        var now = Utils.SecondsNow();
        var ttl = ttlSeconds ?? _defaultTtlSeconds;
        lock (_sync)
        {
            _entries[id] = new() { Item = item, LastUpdateUnix = now, TtlUnix = ttl >= 1 ? now + ttl : 0 };
            Trim();
            _version++;
        }
    }

    public int RemoveMany(IReadOnlyCollection<string>? ids)
    {
        if (ids is not { Count: > 0 }) return 0;
        lock (_sync)
        {
            var removed = ids.Count(_entries.Remove);
            if (removed > 0) _version++;
            return removed;
        }
    }

    public Dictionary<string, T> GetManyFromCache(IReadOnlyCollection<string>? ids, bool includeExpired) => Find(ids, includeExpired).Found;

    /// <summary>Returns items by their ids, and fetches those that are missing or out of date.</summary>
    public async Task<Dictionary<string, T>> GetManyAsync(IReadOnlyCollection<string>? ids, bool offlineOnly = false, CancellationToken ct = default)
    {
        var (found, missing) = Find(ids, false);
        if (missing.Count == 0 || offlineOnly || _api == null) return found;
        var fetched = await _api.GetItemAsync(missing, ct).ConfigureAwait(false);
        foreach (var (id, item) in fetched ?? new Dictionary<string, T>())
        {
            Upsert(item);
            found[id] = item;
        }
        return found;
    }

    private (Dictionary<string, T> Found, List<string> Missing) Find(IReadOnlyCollection<string>? ids, bool includeExpired)
    {
        var (found, missing) = (new Dictionary<string, T>(), new List<string>());
        if (ids is not { Count: > 0 }) return (found, missing);
        var now = Utils.SecondsNow();
        lock (_sync)
            foreach (var id in ids)
            {
                if (_entries.TryGetValue(id, out var entry) && (includeExpired || !IsExpired(entry, now))) found[id] = entry.Item;
                else missing.Add(id);
            }
        return (found, missing);
    }

    public static bool IsExpired(Entry<T>? entry, long nowUnix) => entry is { TtlUnix: > 0 } && nowUnix >= entry.TtlUnix;

    private int RemoveExpired()
    {
        var now = Utils.SecondsNow();
        var expired = _entries.Where(e => IsExpired(e.Value, now)).Select(e => e.Key).ToArray();
        foreach (var id in expired) _entries.Remove(id);
        if (expired.Length > 0) _version++;
        return expired.Length;
    }

    private void Trim()
    {
        if (_entries.Count <= _maxItems) return;
        foreach (var id in _entries.OrderBy(e => e.Value.LastUpdateUnix).Take(_entries.Count - _maxItems).Select(e => e.Key).ToArray()) _entries.Remove(id);
        _version++;
    }

    public void StartAutoSave(TimeSpan interval, Func<bool>? canSaveGate)
    {
        StopAutoSave();
        _timer = new(_ =>
        {
            try
            {
                if (IsDirty && canSaveGate?.Invoke() != false) Save();
            }
            catch (Exception exception) { TWLogger.LogException(exception); }
        }, null, interval, interval);
    }

    public void StopAutoSave()
    {
        _timer?.Dispose();
        _timer = null;
    }
}
