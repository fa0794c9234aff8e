using System.Text.Json;
using Duzu;

namespace TW;

/// <summary>Named sections of texts in one file, written after every change. Any thread may call.</summary>
public sealed class DiskCacheHandler
{
    private static readonly JsonSerializerOptions format_ = new()
    {
        WriteIndented = true, Encoder = System.Text.Encodings.Web.JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    };
    private static readonly Lock lock_ = new();
    private static DiskCacheHandler? instance;

    private readonly string filePath;
    private readonly Dictionary<string, Dictionary<string, string>> configObj;

    private DiskCacheHandler(string path)
    {
        filePath = path;
        try
        {
            var text = SafeFile.ReadAllText(path) ?? "";
            configObj = text == "" ? [] : JsonSerializer.Deserialize<Dictionary<string, Dictionary<string, string>>>(text) ?? [];
            if (configObj.Values.Any(entries => entries?.ContainsValue(null!) != false)) throw new JsonException("a text is missing");
        }
        catch (Exception exception) when (exception is JsonException or IOException or UnauthorizedAccessException)
        {
            TWLogger.error(nameof(DiskCacheHandler), exception);
            Log.Guard(() => SafeFile.SetAside(path));
            configObj = [];
        }
    }

    public static DiskCacheHandler getInstance()
    {
        lock (lock_) return instance ??= new(AppFolder.Inside("TWSDKCache.txt"));
    }

    /// <summary>The value of an entry; fails when there is none.</summary>
    public string Value(string section, string entry)
    {
        lock (lock_)
        {
            if (!configObj.TryGetValue(section, out var entries)) throw new TWException($"Key:{section} not found");
            return entries.GetValueOrDefault(entry) ?? throw new TWException($"Key:{entry} not found");
        }
    }

    /// <summary>The value of an entry. A missing one becomes the given value; the next change of anything writes it.</summary>
    public string Value(string section, string entry, string value)
    {
        lock (lock_)
        {
            var entries = Section(section);
            if (!entries.TryGetValue(entry, out var found)) entries[entry] = found = value;
            return found;
        }
    }

    public void UpdateData(string key, string entryKey, string value) => Change(() => Section(key)[entryKey] = value);

    /// <summary>Forgets a section and those below it: "quest/1" has "quest/1/config" but not "quest/10".</summary>
    public void deleteSectionAndChildren(string prefix) => Change(() =>
    {
        foreach (var section in GetAllSectionsWithPrefix(prefix))
            if (section.Length == prefix.Length || prefix.EndsWith('/') || section[prefix.Length] == '/') configObj.Remove(section);
    });

    public void deleteSectionEntry(string key, string entryKey) => Change(() => configObj.GetValueOrDefault(key)?.Remove(entryKey));

    public List<string> GetAllSectionsWithPrefix(string prefix)
    {
        lock (lock_) return [.. configObj.Keys.Where(k => k.StartsWith(prefix, StringComparison.Ordinal))];
    }

    private Dictionary<string, string> Section(string name) => configObj.TryGetValue(name, out var entries) ? entries : configObj[name] = [];

    private void Change(Action change)
    {
        lock (lock_)
        {
            change();
            try { SafeFile.WriteAllText(filePath, JsonSerializer.Serialize(configObj, format_)); }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException) { TWLogger.LogException(exception); }
        }
    }

    /// <summary>Forgets everything, as if the process had just started; for tests.</summary>
    internal static void Forget() => instance = null;
}
