namespace TW;

/// <summary>Keeps the present step of a purchase in a file. A step that is still there at the next start was cut short.</summary>
public sealed class TWIAPCache(string cachePath)
{
    private const char Delimiter = '|';

    /// <summary>The fields of the stored step, behind an empty one; null when no purchase was under way.</summary>
    public string[]? CheckCache()
    {
        string[]? fields = null;
        Log.Guard(() => fields = SafeFile.ReadAllText(cachePath)?.Split(Delimiter));
        return fields;
    }

    public void SaveCache(params string[] args) => Log.Guard(() => SafeFile.WriteAllText(cachePath, string.Concat(args.Select(field => Delimiter + field))));
    public void ClearCache() => Log.Guard(() => File.Delete(cachePath));
}
