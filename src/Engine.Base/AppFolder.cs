namespace Engine;

/// <summary>Where this player's files are kept.</summary>
public static class AppFolder
{
    private static string? path_;

    /// <summary>The folder of this player's files. DUZU_DATA names another one, for a second player on the same machine or a test.</summary>
    public static string Path
    {
        get => path_ ??= Ensure(Named("DUZU_DATA") ?? OfUser("Duzu"));
        set => path_ = Ensure(value);
    }

    /// <summary>The folder of that name among the user's application data. It may be missing, and impossible to make.</summary>
    public static string OfUser(string name) => System.IO.Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), name);

    /// <summary>The folder that an environment variable names; null when it isn't set.</summary>
    public static string? Named(string setting) => Environment.GetEnvironmentVariable(setting) is { Length: > 0 } set
        ? System.IO.Path.TrimEndingDirectorySeparator(System.IO.Path.GetFullPath(set)) : null;

    /// <summary>Whether DUZU_DATA names the folder: the player isn't this machine's usual one.</summary>
    public static bool IsNamed => Named("DUZU_DATA") != null;

    /// <summary>The player's own folder when it can't be written to, else null. What the player does now is then forgotten when the game ends.</summary>
    public static string? ReadOnly { get; private set; }

    /// <summary>
    /// Keeps the folder to this process: two would write over each other's files, and sit in the same seat. Null when another process has the
    /// folder and doesn't end within two seconds. The system frees the folder however the process ends.
    /// </summary>
    public static IDisposable? Claim()
    {
        for (var tries = 20; ; tries--)
        {
            try { return new FileStream(Inside("open.lock"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None); }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException && !IsWritable()) { return Borrow(); }
            catch (UnauthorizedAccessException) { return Stream.Null; }
            catch (IOException) when (tries > 0) { Thread.Sleep(100); }
            catch (IOException) { return null; }
        }
    }

    /// <summary>Uses a copy in place of a folder that can't be written to: the player can still play, until the game ends.</summary>
    private static IDisposable Borrow()
    {
        ReadOnly = Path;
        try { path_ = Directory.CreateTempSubdirectory("duzu-").FullName; }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException) { return Stream.Null; }
        if (Directory.Exists(ReadOnly))
            foreach (var file in Directory.GetFiles(ReadOnly, "*", new EnumerationOptions { RecurseSubdirectories = true }))
                Log.Guard(() =>
                {
                    var copy = Inside(System.IO.Path.GetRelativePath(ReadOnly, file));
                    Directory.CreateDirectory(System.IO.Path.GetDirectoryName(copy)!);
                    File.Copy(file, copy);
                });
        return new Borrowed(path_);
    }

    private sealed class Borrowed(string folder) : IDisposable
    {
        public void Dispose() => Log.Guard(() => Directory.Delete(folder, true));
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

    /// <summary>Makes the folder. Where that fails, the game goes on, but nothing is kept.</summary>
    private static string Ensure(string path)
    {
        try { Directory.CreateDirectory(path); }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException) { Log.Print(exception.Message); }
        return path;
    }
}
