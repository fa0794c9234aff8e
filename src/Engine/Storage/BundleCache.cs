namespace Engine;

/// <summary>Bundles kept on disk by name and version. Names are the same in any case.</summary>
public sealed class BundleCache(string folder)
{
    public bool Has(string name, uint version) => File.Exists(PathOf(name, version));

    /// <summary>The stored bundle; null when it isn't there or can't be read now. A damaged one is removed, so that it can be fetched anew.</summary>
    public Bundle? Open(string name, uint version)
    {
        var path = PathOf(name, version);
        if (!File.Exists(path)) return null;
        try { return new Bundle(name, File.ReadAllBytes(path)); }
        catch (Exception exception) when (exception is InvalidDataException or IOException or UnauthorizedAccessException)
        {
            Log.Exception(exception);
            if (exception is InvalidDataException) SafeFile.Delete(path);
            return null;
        }
    }

    /// <exception cref="InvalidDataException">The bytes are no bundle; nothing was stored.</exception>
    public Bundle Store(string name, uint version, byte[] zip)
    {
        var bundle = new Bundle(name, zip);
        SafeFile.WriteAllBytes(PathOf(name, version), zip);
        return bundle;
    }

    /// <summary>Drops the other versions of a bundle.</summary>
    public void KeepOnly(string name, uint version)
    {
        var kept = PathOf(name, version);
        foreach (var file in Versions(name))
            if (file != kept) File.Delete(file);
    }

    public void Delete(string name)
    {
        foreach (var file in Versions(name)) File.Delete(file);
    }

    private string[] Versions(string name)
    {
        var place = AppFolder.Inside(folder, [name.ToLowerInvariant()]);
        return Directory.Exists(place) ? Directory.GetFiles(place, "*.zip") : [];
    }

    private string PathOf(string name, uint version) => AppFolder.Inside(folder, [name.ToLowerInvariant(), $"{version}.zip"]);
}
