using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Store;

/// <summary>
/// What can change without a build: prices, offers, events. A feature ships it as "Content/NAME.json"; a file "content/NAME.json"
/// in the back end's folder takes its place within a second.
/// </summary>
[Service]
public sealed class ContentFiles(BackendOptions options, ILogger<ContentFiles> log) : IDisposable
{
    private const string Extension = ".json";
    private static readonly TimeSpan looks_ = TimeSpan.FromSeconds(1);

    private readonly string folder_ = Path.Combine(options.Folder, "content");
    private readonly ConcurrentDictionary<string, bool> known_ = new();
    /// <summary>All who open a file see the same at one moment.</summary>
    private readonly ConcurrentDictionary<(Type, string), object> open_ = new();
    private Timer? timer_;

    public bool Has(string name) =>
        typeof(ContentFiles).Assembly.GetManifestResourceInfo(name + Extension) != null || File.Exists(Path.Combine(folder_, name + Extension));

    /// <summary>Throws when what ships isn't right, and when there is neither that nor a file.</summary>
    public Content<T> Open<T>(string name) where T : class => (Content<T>)open_.GetOrAdd((typeof(T), name), _ => Read<T>(name));

    private Content<T> Read<T>(string name) where T : class
    {
        known_[name + Extension] = true;
        var file = Path.Combine(folder_, name + Extension);
        var text = Shipped(name) ?? (File.Exists(file) ? File.ReadAllText(file) : throw new InvalidDataException($"There is no {name}{Extension}"));
        try { return new(text, file, options.ContentAge, fault => log.LogError(fault, "The content {Name} isn't used", name)); }
        catch (Exception fault) { throw new InvalidDataException($"{name}{Extension}: {fault.Message}", fault); }
    }

    /// <summary>All that ship with that ending.</summary>
    public Content<T>[] OpenAll<T>(string ending) where T : class =>
        [.. typeof(ContentFiles).Assembly.GetManifestResourceNames().Where(name => name.EndsWith(ending + Extension, StringComparison.Ordinal)).Order()
            .Select(name => Open<T>(name[..^Extension.Length]))];

    /// <summary>From now on the log names files that nobody reads: a misspelt one changes nothing.</summary>
    public void NameStrangers() => timer_ = new(_ => Engine.Log.Guard(() =>
    {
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

    private static string? Shipped(string name)
    {
        using var stream = typeof(ContentFiles).Assembly.GetManifestResourceStream(name + Extension);
        return stream == null ? null : new StreamReader(stream).ReadToEnd();
    }
}

/// <summary>
/// One record, or a list of them of which the first holds whose time it is: "from" and "until" stand beside the record's own
/// values. A record that can be wrong in itself says so in <see cref="IJsonOnDeserialized"/>.
/// </summary>
public sealed class Content<T> where T : class
{
    /// <param name="Text">Of the value alone.</param>
    internal sealed record Entry(DateTimeOffset From, DateTimeOffset Until, T Value, string Text)
    {
        public string Version => field ??= Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(Text)))[..24];
    }

    // A misspelt or missing value is a fault, not a default.
    private static readonly JsonSerializerOptions strict_ = new(JsonSerializerDefaults.Web)
    {
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow, RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true,
        IncludeFields = true, NumberHandling = JsonNumberHandling.Strict, Converters = { new NodeConverter() },
    };

    private readonly Entry[] shipped_;
    private readonly string file_;
    private readonly int age_;
    private readonly Action<Exception> tell_;
    private readonly Lock lock_ = new();
    private Entry[]? replaced_;
    private DateTime readAt_;
    private long lookAgainAt_;

    internal Content(string shipped, string file, int age, Action<Exception> tell) => (shipped_, file_, age_, tell_) = (Read(shipped), file, age, tell);

    /// <summary>Null when it isn't the time for any.</summary>
    public T? Now => Find(Replaced() ?? shipped_)?.Value;

    /// <summary>For what there must always be: what ships holds when it isn't the time for anything else.</summary>
    public T Always => Written.Value;

    /// <summary>The same with its text.</summary>
    internal Entry Written =>
        Find(Replaced() ?? shipped_) ?? Find(shipped_) ?? throw new InvalidOperationException($"What ships as {Path.GetFileName(file_)} must hold at any time");

    internal static T Parse(string text) => Read(text)[0].Value;

    private static Entry? Find(Entry[] entries)
    {
        var now = ServerTime.Now;
        return Array.Find(entries, entry => entry.From <= now && now < entry.Until);
    }

    /// <summary>A damaged file leaves what was there before.</summary>
    private Entry[]? Replaced()
    {
        lock (lock_)
        {
            if (Environment.TickCount64 < lookAgainAt_) return replaced_;
            lookAgainAt_ = Environment.TickCount64 + age_;
            // The year 1601 when there is none.
            var changedAt = File.GetLastWriteTimeUtc(file_);
            if (changedAt == readAt_) return replaced_;
            readAt_ = changedAt;
            try { replaced_ = File.Exists(file_) ? Read(File.ReadAllText(file_)) : null; }
            // Whoever writes it may still keep it to themselves: it's read with the next look.
            catch (IOException) { readAt_ = default; }
            catch (Exception exception) { tell_(exception); }
            return replaced_;
        }
    }

    private static Entry[] Read(string text)
    {
        var root = JsonNode.Parse(text, documentOptions: new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true });
        return [.. (root is JsonArray list ? list.Select(entry => entry) : [root]).Select(entry =>
        {
            if (entry is not JsonObject values) throw new JsonException("Content is an object or a list of objects");
            var (from, until) = (Time(values, "from", DateTimeOffset.MinValue), Time(values, "until", DateTimeOffset.MaxValue));
            if (from >= until) throw new JsonException($"It ends at {until:O} before it begins");
            return new Entry(from, until, values.Deserialize<T>(strict_)!, values.ToJsonString());
        })];
    }

    private static DateTimeOffset Time(JsonObject values, string key, DateTimeOffset otherwise) =>
        values.Remove(key, out var time)
            ? DateTimeOffset.Parse((string?)time ?? "", System.Globalization.CultureInfo.InvariantCulture, System.Globalization.DateTimeStyles.AssumeUniversal)
            : otherwise;

    /// <summary>For what goes to clients as it is.</summary>
    private sealed class NodeConverter : JsonConverter<JSONNode>
    {
        public override JSONNode Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            JSONNode.Parse(JsonElement.ParseValue(ref reader).GetRawText()).Fix();
        public override void Write(Utf8JsonWriter writer, JSONNode value, JsonSerializerOptions options) => writer.WriteRawValue(value.ToString());
    }
}
