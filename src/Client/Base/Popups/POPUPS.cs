namespace Duzu;

/// <summary>Every popup by the hash of its name. A feature names its own in its folder, by the path of the view.</summary>
public static partial class POPUPS
{
    // Made by the first Add, whichever file it stands in.
    private static Dictionary<int, string>? paths_;

    private static int Add(string path, string? name = null)
    {
        var hash = Hash(name ?? path[(path.LastIndexOf('/') + 1)..]);
        // One would silently open the other.
        if (!(paths_ ??= []).TryAdd(hash, path) && paths_[hash] != path) throw new ArgumentException($"{path} has the same name as {paths_[hash]}");
        return hash;
    }

    /// <summary>The resource path of a popup's view, or null.</summary>
    public static string? PathOf(int hash) => paths_!.GetValueOrDefault(hash);

    /// <summary>The one hash for names, the same on every machine and in every run.</summary>
    public static int Hash(string name)
    {
        var hash = 2166136261u;
        foreach (var c in name) hash = (hash ^ c) * 16777619;
        return (int)hash;
    }
}
