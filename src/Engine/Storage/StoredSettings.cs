using System.Globalization;
using System.Text.Json;

namespace Engine;

/// <summary>
/// Named values that survive a restart: text, whole numbers and numbers, each read back as what it was stored as.
/// A value of another type reads as the default.
/// </summary>
public sealed class StoredSettings
{
    private static StoredSettings? current_;
    private readonly Lock lock_ = new(), file_ = new();
    private readonly Dictionary<string, object> values_ = [];
    private readonly string path_;
    private bool changed_;

    /// <exception cref="FileHeldException">The file is there, but can't be read.</exception>
    public StoredSettings(string path)
    {
        path_ = path;
        SafeFile.WaitFor(path, ReadEither);
    }

    private bool ReadEither()
    {
        // A damaged file was set aside, and the game ended before it could write a new one: the copy is all there is.
        try { return TryRead(path_) || TryRead(Copy); }
        catch (Exception held) when (held is IOException or UnauthorizedAccessException)
        {
            if (TryRead(Copy)) return true;
            throw;
        }
    }

    /// <summary>Reads a file. False when there are no settings in it, or they are damaged.</summary>
    private bool TryRead(string path)
    {
        if (!File.Exists(path)) return false;
        try
        {
            Read(path);
            changed_ |= path != path_;
            return true;
        }
        catch (JsonException fault)
        {
            Log.Exception(new InvalidDataException($"Settings could not be read: {path}", fault));
            Log.Guard(() => SafeFile.SetAside(path));
            changed_ = true;
            return false;
        }
    }

    /// <summary>The path of a second copy, in case something else damages the file.</summary>
    private string Copy => path_ + ".copy";

    private void Read(string path)
    {
        var all = JSONNode.Parse(File.ReadAllText(path));
        if (!all.IsObject) throw new JsonException("no object");
        foreach (var (key, value) in all.Entries)
        {
            var text = value.Text;
            values_[key] = value.Kind == JSONKind.Text ? text
                : int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var whole) ? (object)whole : value.Float;
        }
    }

    public static StoredSettings Current
    {
        get => current_ ??= new StoredSettings(AppFolder.Inside("settings.json"));
        set => current_ = value;
    }

    public string GetText(string key, string otherwise = "") => Get(key, otherwise);
    public int GetInt(string key, int otherwise = 0) => Get(key, otherwise);
    public float GetFloat(string key, float otherwise = 0) => Get(key, otherwise);
    public void SetText(string key, string value) => Set(key, value);
    public void SetInt(string key, int value) => Set(key, value);
    public void SetFloat(string key, float value) => Set(key, value);

    public bool Has(string key)
    {
        lock (lock_) return values_.ContainsKey(key);
    }

    public void Delete(string key)
    {
        lock (lock_) changed_ |= values_.Remove(key);
    }

    private T Get<T>(string key, T otherwise)
    {
        lock (lock_) return values_.TryGetValue(key, out var value) && value is T found ? found : otherwise;
    }

    private void Set(string key, object value)
    {
        lock (lock_)
        {
            if (values_.TryGetValue(key, out var old) && old.Equals(value)) return;
            values_[key] = value;
            changed_ = true;
        }
    }

    /// <summary>
    /// Writes what changed. The game does so every few seconds, on another thread, and when it ends. False when the disk
    /// takes nothing: the values stay in memory and are written the next time.
    /// </summary>
    public bool Flush()
    {
        lock (file_)
        {
            string text;
            // Nobody who reads or sets a value waits for the disk.
            lock (lock_)
            {
                if (!changed_) return true;
                var node = JSONNode.Object();
                foreach (var (key, value) in values_)
                    node[key] = value switch
                    {
                        string words => words,
                        int whole => whole,
                        float number => Decimal(number),
                        _ => throw new InvalidOperationException(key),
                    };
                text = node.ToString();
                changed_ = false;
            }
            try
            {
                SafeFile.WriteAllText(path_, text);
                SafeFile.WriteAllText(Copy, text);
                return true;
            }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
            {
                lock (lock_) changed_ = true;
                Log.Exception(exception);
                return false;
            }
        }
    }

    // A float that happens to be whole keeps its point, or it would come back as an int.
    private static JSONNode Decimal(float number)
    {
        var text = number.ToString("R", CultureInfo.InvariantCulture);
        return JSONNode.Parse(text.AsSpan().ContainsAny('.', 'E') ? text : text + ".0");
    }
}
