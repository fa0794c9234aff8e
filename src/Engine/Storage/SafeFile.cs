namespace Engine;

/// <summary>Writes that leave either the old file or the new one, never half of one.</summary>
public static class SafeFile
{
    /// <summary>For how many seconds at most the game waits for the player's own files, when another program keeps them to itself.</summary>
    public static double LongestWait { get; set; } = 10;

    /// <summary>The text of a file; null when there is none.</summary>
    public static string? ReadAllText(string path) => Insist(() => File.Exists(path) ? File.ReadAllText(path) : null, 1.5);

    /// <summary>Reads what the game can't begin without, and waits for it.</summary>
    /// <exception cref="FileHeldException">It can't be read, but it isn't lost: nobody may begin anew because of it.</exception>
    public static T WaitFor<T>(string path, Func<T> read)
    {
        try { return Insist(read, LongestWait); }
        catch (Exception held) when (held is IOException or UnauthorizedAccessException) { throw new FileHeldException(path, held); }
    }

    /// <summary>Tries again for some seconds: another program, such as a virus scanner or a backup, may have a file to itself.</summary>
    private static T Insist<T>(Func<T> work, double seconds)
    {
        for (var end = Environment.TickCount64 + seconds * 1000; ; Thread.Sleep(50))
            try { return work(); }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException && Environment.TickCount64 < end) { }
    }

    private static void Replace(string path, string by) => Insist(() =>
    {
        File.Move(by, path, true);
        return true;
    }, 1.5);

    public static void WriteAllText(string path, string text) => Write(path, stream =>
    {
        using var writer = new StreamWriter(stream, leaveOpen: true);
        writer.Write(text);
    });

    public static void WriteAllBytes(string path, byte[] bytes) => Write(path, stream => stream.Write(bytes));

    public static void Write(string path, Action<Stream> write)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        var draft = $"{path}.{Guid.NewGuid():N}.tmp";
        try
        {
            using (var stream = new FileStream(draft, FileMode.CreateNew))
            {
                write(stream);
                stream.Flush(true);
            }
            Replace(path, draft);
        }
        finally { File.Delete(draft); }
    }

    /// <summary>Removes a file if it's there. One that can't be removed is reported, and stays.</summary>
    public static void Delete(string path) => Log.Guard(() =>
    {
        if (File.Exists(path)) File.Delete(path);
    });

    /// <summary>Moves a file that can't be read out of the way, and says where it went.</summary>
    public static string SetAside(string path)
    {
        var aside = $"{path}.damaged";
        Replace(aside, path);
        return aside;
    }
}

/// <summary>Another program keeps a file to itself, or it belongs to somebody else.</summary>
public sealed class FileHeldException(string path, Exception cause) : IOException($"{path} can't be read: {cause.Message}", cause)
{
    public string Path => path;
}
