namespace Engine;

/// <summary>Where this player's files are kept.</summary>
public static class AppFolder
{
    private static string? path_;

    /// <summary>DUZU_DATA names another place: a second player on the same machine, or a test.</summary>
    public static string Path
    {
        get => path_ ??= Ensure(Environment.GetEnvironmentVariable("DUZU_DATA") is { Length: > 0 } set ? set
            : System.IO.Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create),
                "Duzu"));
        set => path_ = Ensure(value);
    }

    /// <summary>Whether the player isn't this machine's usual one.</summary>
    public static bool IsNamed => !string.IsNullOrEmpty(Environment.GetEnvironmentVariable("DUZU_DATA"));

    /// <summary>
    /// Keeps the folder to this process: two would write over each other's files, and sit in the same seat. Null when another
    /// one has it and isn't about to end. The system frees it however the process ends.
    /// </summary>
    public static IDisposable? Claim()
    {
        for (var tries = 20; ; tries--)
        {
            try { return new FileStream(Inside("open.lock"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None); }
            // Where nothing can be written, nothing can be written over either.
            catch (UnauthorizedAccessException) { return Stream.Null; }
            catch (IOException) when (!IsWritable()) { return Stream.Null; }
            catch (IOException) when (tries > 0) { Thread.Sleep(100); }
            catch (IOException) { return null; }
        }
    }

    private static bool IsWritable()
    {
        try
        {
            using var file = new FileStream(Inside($"{Guid.NewGuid():N}.tmp"), new FileStreamOptions
            {
                Mode = FileMode.CreateNew, Access = FileAccess.Write, Options = FileOptions.DeleteOnClose,
            });
            return true;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException) { return false; }
    }

    /// <summary>A path inside the folder; throws when the name leads out of it.</summary>
    public static string Inside(params string[] names) => Inside(Path, names);

    public static string Inside(string folder, string[] names)
    {
        var root = System.IO.Path.GetFullPath(folder);
        var full = System.IO.Path.GetFullPath(System.IO.Path.Combine([root, .. names]));
        if (full != root && !full.StartsWith(root + System.IO.Path.DirectorySeparatorChar, StringComparison.Ordinal))
            throw new UnauthorizedAccessException("A file name leads out of the data folder");
        return full;
    }

    /// <summary>Where the folder can't be made, the game goes on and remembers nothing.</summary>
    private static string Ensure(string path)
    {
        try { Directory.CreateDirectory(path); }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException) { Log.Print(exception.Message); }
        return path;
    }
}
