namespace Engine;

/// <summary>Writes that leave either the old file or the new one, never half of one.</summary>
public static class SafeFile
{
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
            File.Move(draft, path, true);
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
        File.Move(path, aside, true);
        return aside;
    }
}
