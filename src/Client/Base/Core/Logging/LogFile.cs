using System.Globalization;

namespace Duzu;

/// <summary>A text file that lines are added to from any thread. When full it is kept once, as ".old", and begun afresh.</summary>
public sealed class LogFile(string name, long limit = 4 << 20)
{
    private readonly Lock lock_ = new();
    private StreamWriter? writer_;

    public string Path => AppFolder.Inside("logs", name);

    public void Write(string line)
    {
        lock (lock_)
        {
            try
            {
                writer_ ??= Open();
                writer_.WriteLine($"{Clock.UtcNow.ToString("yyyy-MM-dd HH:mm:ss.fff", CultureInfo.InvariantCulture)} {line}");
                if (writer_.BaseStream.Length > limit) StartAfresh();
            }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
            {
                // A full disk must not stop the game. What couldn't be written isn't tried again with the next line.
                Close();
                Log.Print(line);
            }
        }
    }

    /// <summary>Lets go of the file; the next line opens it again.</summary>
    public void Close()
    {
        lock (lock_)
        {
            try { writer_?.Dispose(); }
            catch (IOException) { }
            writer_ = null;
        }
    }

    private StreamWriter Open()
    {
        Directory.CreateDirectory(System.IO.Path.GetDirectoryName(Path)!);
        return new(new FileStream(Path, FileMode.Append, FileAccess.Write, FileShare.ReadWrite | FileShare.Delete)) { AutoFlush = true };
    }

    private void StartAfresh()
    {
        Close();
        File.Move(Path, Path + ".old", true);
    }
}
