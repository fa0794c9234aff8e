/*
 * Turns typed values into the few kinds that StoredSettings holds: text, integers and floats.
 * Booleans become integers under a suffixed key, while longs, dates, lists and records become
 * text. Reading such text gives the fallback or null when it is missing or malformed, so callers
 * needn't check first. Apart from the settings, it reads and writes whole text files in the app's
 * folder, and it keeps a small memory of texts for the two methods whose names end in Cached.
 */
using System.Globalization;
using System.Text.Json;
using Vantor.ExposedInterface;

namespace Duzu;

/// <summary>Typed access to the settings that survive a restart.</summary>
public sealed class DuzuCacheReaderWriter : ICacheHelper
{
    public const string DATE_TIME_WITH_MIN = "ddd dd MMM h:mm tt yyyy";
    /// <summary>The end of a Boolean's key: it's stored as an integer under a key of its own.</summary>
    public const string BoolModifier = "_boolean";

    /// <summary>
    /// Filled only by the Cached pair. SaveStringToCache doesn't touch it, so a key read through
    /// GetStringFromCacheCached must also be written through SaveStringToCacheCached, or the old
    /// text keeps coming back.
    /// </summary>
    private readonly Dictionary<string, string> texts_ = [];

    public static DuzuCacheReaderWriter Instance { get; } = new();

    /// <summary>
    /// Looked up on each use, so a change of the current settings takes effect at once.
    /// </summary>
    private static StoredSettings Store => StoredSettings.Current;

    public void SaveStringToCache(string keyname, string? value) => Store.SetText(keyname, value ?? "");
    public string GetStringFromCache(string keyname, string defaultValue = "") => Store.GetText(keyname, defaultValue);
    public void SaveIntToCache(string keyname, int value) => Store.SetInt(keyname, value);
    public int GetIntFromCache(string keyname, int defaultValue = 0) => Store.GetInt(keyname, defaultValue);
    public void SaveFloatToCache(string keyname, float value) => Store.SetFloat(keyname, value);
    public float GetFloatFromCache(string keyname, float defaultValue = 0) => Store.GetFloat(keyname, defaultValue);
    public void SaveBoolToCache(string keyname, bool value) => Store.SetInt(keyname + BoolModifier, value ? 1 : 0);
    /// <summary>
    /// Only 1 counts as true; any other stored integer reads as false, whatever the default.
    /// </summary>
    public bool GetBoolFromCache(string keyname, bool defaultValue = false) => Store.GetInt(keyname + BoolModifier, defaultValue ? 1 : 0) == 1;
    /// <summary>Whether a Boolean is stored, whatever its value.</summary>
    public bool HasBoolInCache(string keyname) => Store.Has(keyname + BoolModifier);
    /// <summary>
    /// Looks for the exact key, so a Boolean saved as "sound" isn't found under that name, only as
    /// "sound_boolean".
    /// </summary>
    public bool HasKeyInCache(string keyname) => Store.Has(keyname);

    /// <summary>
    /// Kept as text in the invariant culture, so a change of the device's language doesn't make it
    /// unreadable.
    /// </summary>
    public void SaveLong(string key, long value) => SaveStringToCache(key, value.ToString(CultureInfo.InvariantCulture));
    public long GetLong(string key, long fallback = 0) =>
        long.TryParse(GetStringFromCache(key), NumberStyles.Integer, CultureInfo.InvariantCulture, out var value) ? value : fallback;

    // In the player's folder, and nowhere else.
    private static string PathOf(string filename) => AppFolder.Inside(Path.GetFileName(filename));

    /// <summary>
    /// PathOf drops any folder from the name, so "a/x.txt" and "b/x.txt" are the same file.
    /// </summary>
    public void SaveStringToFile(string filename, string content) => Log.Guard(() => SafeFile.WriteAllText(PathOf(filename), content));

    public string ReadStringFromFile(string filename)
    {
        // A missing, an empty and an unreadable file all give "", and only the last is logged.
        try { return SafeFile.ReadAllText(PathOf(filename)) ?? ""; }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            TWLogger.LogException(exception);
            return "";
        }
    }

    /// <summary>
    /// The format has no seconds: 3:07:42 PM comes back as 3:07:00 PM.
    /// </summary>
    public void SaveDateTime(string keyname, DateTime value) => SaveDate(keyname, value, DATE_TIME_WITH_MIN);
    public DateTime GetDateTimeFromCache(string keyname, DateTime fallback) => GetDate(keyname, fallback, DATE_TIME_WITH_MIN);

    internal void SaveDate(string key, DateTime value, string format) => SaveStringToCache(key, value.ToString(format, CultureInfo.InvariantCulture));
    /// <summary>
    /// The text must match the format exactly, so a key has to be read with the format it was saved
    /// in. The formats used here carry no time zone, and the result's kind is unspecified.
    /// </summary>
    internal DateTime GetDate(string key, DateTime fallback, string format) =>
        DateTime.TryParseExact(GetStringFromCache(key), format, CultureInfo.InvariantCulture, DateTimeStyles.None, out var value) ? value : fallback;

    public void SaveStringListToCache(string keyname, List<string>? stringList) => SaveList(keyname, stringList);
    public List<string>? GetStringListFromCache(string keyname) => GetList<string>(keyname);
    public void SaveIntListToCache(string keyname, List<int>? intList) => SaveList(keyname, intList);
    public List<int>? GetIntListFromCache(string keyname) => GetList<int>(keyname);

    /// <summary>
    /// Lists are stored inside this wrapper, so SaveList and GetList must both go through it.
    /// </summary>
    private sealed class ListRecord<T>
    {
        public List<T> actual = [];
    }

    // An empty list leaves the stored one: callers rely on it.
    private void SaveList<T>(string key, List<T>? list)
    {
        // Null is skipped like an empty list, so a stored list can't be cleared this way.
        if (list is { Count: > 0 }) SaveStringToCache(key, Records.Write(new ListRecord<T> { actual = list }));
    }

    private List<T>? GetList<T>(string key) => GetRecord<ListRecord<T>>(key)?.actual;

    /// <summary>
    /// Null is stored as an empty text, which GetRecord turns back into null.
    /// </summary>
    internal void SaveRecord(string key, object? record) => SaveStringToCache(key, record == null ? "" : Records.Write(record));

    /// <summary>A stored record; null when there is none, or none that can be read.</summary>
    internal T? GetRecord<T>(string key) where T : class, new()
    {
        var text = GetStringFromCache(key);
        if (text == "") return null;
        // Only malformed JSON is caught. The stored text stays as it is, so each further read logs
        // again until a new record is saved.
        try { return Records.Read<T>(text); }
        catch (JsonException exception)
        {
            TWLogger.LogException(new InvalidDataException($"The stored value '{key}' can't be read", exception));
            return null;
        }
    }

    /// <summary>A stored text. The answer is remembered until the game ends, also when it is the default.</summary>
    public string GetStringFromCacheCached(string keyname, string defaultValue = "") =>
        texts_.TryGetValue(keyname, out var text) ? text : texts_[keyname] = GetStringFromCache(keyname, defaultValue);

    public void SaveStringToCacheCached(string keyname, string value)
    {
        // Both places are updated, so a cached read gives the new text at once and a restart finds
        // it in the settings.
        texts_[keyname] = value;
        SaveStringToCache(keyname, value);
    }

    /// <summary>Forgets what was read, as if the process had just started; for tests.</summary>
    internal void Forget() => texts_.Clear();
}
