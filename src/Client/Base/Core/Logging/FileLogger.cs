/*
 * LogBase is what TWLogger's info, warn, error and fatal call, once Init has set a logger.
 * FileLogger passes all four to one Write, which filters by level and adds a line to the client's
 * log file.
 */
namespace Duzu;

public abstract class LogBase
{
    public abstract void _Info(string module, object? message);
    public abstract void _Warn(string module, object? message);
    public abstract void _Error(string module, object? message);
    public abstract void _Fatal(string module, object? message);
}

/// <summary>Writes the SDK's lines to the log, from the configured level up.</summary>
public sealed class FileLogger : LogBase
{
    public override void _Info(string module, object? message) => Write(TWLogger.Level.Info, module, message);
    public override void _Warn(string module, object? message) => Write(TWLogger.Level.Warn, module, message);
    public override void _Error(string module, object? message) => Write(TWLogger.Level.Error, module, message);
    public override void _Fatal(string module, object? message) => Write(TWLogger.Level.Fatal, module, message);

    private static void Write(TWLogger.Level level, string module, object? message)
    {
        // Levels compare by their order in the enum: with LogLevel at Warn, Info is dropped while
        // Warn, Error and Fatal are written. A null message leaves no line at any level.
        if (message != null && TWLogger.LogLevel <= level)
            TWLogger.File.Write($"[{level.ToString().ToUpperInvariant()}]: [TWSDK/{module}]: {message}");
    }
}
