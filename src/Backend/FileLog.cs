namespace Duzu.Backend;

/// <summary>Warnings and errors, a line each, in a file that starts anew when it grows too long.</summary>
public sealed class FileLog(string path) : ILoggerProvider
{
    private const long MostBytes = 4 << 20;
    private readonly Lock lock_ = new();

    public ILogger CreateLogger(string category) => new Writer(this, category);
    public void Dispose() { }

    private void Write(string line)
    {
        lock (lock_)
        {
            try
            {
                if (new FileInfo(path) is { Exists: true, Length: > MostBytes }) File.Move(path, path + ".old", true);
                File.AppendAllText(path, line);
            }
            // What is told here must not fail once more because of a full disk.
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException) { }
        }
    }

    private sealed class Writer(FileLog log, string category) : ILogger
    {
        public IDisposable? BeginScope<TState>(TState state) where TState : notnull => null;
        public bool IsEnabled(LogLevel level) => level >= LogLevel.Warning;
        public void Log<TState>(LogLevel level, EventId id, TState state, Exception? exception, Func<TState, Exception?, string> format)
        {
            if (IsEnabled(level)) log.Write($"{ServerTime.Now.UtcDateTime:O} {level} {category}: {format(state, exception)} {exception}\n");
        }
    }
}
