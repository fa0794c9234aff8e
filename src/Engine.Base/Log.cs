using System.Collections.Concurrent;

namespace Engine;

/// <summary>Where the engine reports what went wrong; the game sends it on to its own log.</summary>
public static class Log
{
    public static event Action<string>? Message;
    public static event Action<Exception>? Failure;

    public static void Write(string message) => Message?.Invoke(message);

    public static void Exception(Exception exception)
    {
        if (!Note(exception) || Failure == null) return;
        try { Failure(exception); }
        catch (Exception other) { Print($"{other}"); }
    }

    private const int MostNoted = 1000;
    private static readonly ConcurrentDictionary<string, int> noted_ = new();

    /// <summary>How many failures there were since the stage was made; one that repeats counts once.</summary>
    public static int Failures => noted_.Count;
    /// <summary>The first line of the latest failure.</summary>
    internal static string LatestFailure { get; private set; } = "";

    /// <summary>Tells developers of a failure, and says whether it's a new one: one that repeats is only counted.</summary>
    public static bool Note(Exception exception)
    {
        var text = exception is FileNotFoundException ? exception.Message : exception.ToString();
        if (noted_.Count >= MostNoted) noted_.Clear();
        var times = noted_.AddOrUpdate(text, 1, static (_, times) => times + 1);
        var line = text.Split('\n')[0].TrimEnd();
        if (times == 1)
        {
            LatestFailure = line;
            if (IsDevelopment || Failure == null) Print(text);
        }
        else if (times is 10 or 100 or 1000 or 10_000)
        {
            if (IsDevelopment) Print($"{times} times: {line}");
            Write($"{times} times: {line}");
        }
        return times == 1;
    }

    internal static void ForgetFailures() => noted_.Clear();

    /// <summary>Whether this is a debug build, for developers.</summary>
    internal static bool IsDevelopment =>
#if DEBUG
        true;
#else
        false;
#endif

    /// <summary>Writes a line to the terminal. When that is a file on a full disk, the line is lost.</summary>
    public static void Print(string line)
    {
        try { Console.Error.WriteLine(line); }
        catch (IOException) { }
    }

    /// <summary>Runs a callback that isn't ours; what it throws is logged and ends only that callback.</summary>
    public static void Guard(Action call)
    {
        try { call(); }
        catch (Exception exception) { Exception(exception); }
    }

    /// <summary>Tells every listener, also those after one that fails.</summary>
    public static void Tell(Action? listeners)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard(listener);
    }

    public static void Tell<T>(Action<T>? listeners, T value)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try { listener(value); }
            catch (Exception exception) { Exception(exception); }
        }
    }

    /// <summary>Tells listeners of any form: Tell(Moved, listener => listener(from, to)).</summary>
    public static void Tell<T>(T? listeners, Action<T> call) where T : Delegate
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard(() => call(listener));
    }

    /// <summary>Logs the failure of work that nobody waits for. Use it in place of "async void", which a test run waits for.</summary>
    public static void Watch(Task work) =>
        work.ContinueWith(static t => Exception(t.Exception!.InnerException!), CancellationToken.None,
            TaskContinuationOptions.OnlyOnFaulted, TaskScheduler.Default);
}
