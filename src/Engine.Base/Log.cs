namespace Engine;

/// <summary>Where the engine reports what went wrong; the game sends it on to its own log.</summary>
public static class Log
{
    public static event Action<string>? Message;
    public static event Action<Exception>? Failure;

    public static void Write(string message) => Message?.Invoke(message);

    public static void Exception(Exception exception)
    {
        if (Failure != null) Failure(exception);
        else Print($"{exception}");
    }

    /// <summary>To the terminal. It may be a file on a full disk: what has nowhere to go is lost.</summary>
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

    /// <summary>The same for listeners of any other form: Tell(Moved, listener => listener(from, to)).</summary>
    public static void Tell<T>(T? listeners, Action<T> call) where T : Delegate
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard(() => call(listener));
    }

    /// <summary>
    /// For work that nobody waits for: its failure is logged. Use it in place of "async void", which a test run waits for.
    /// </summary>
    public static void Watch(Task work) =>
        work.ContinueWith(static t => Exception(t.Exception!.InnerException!), CancellationToken.None, TaskContinuationOptions.OnlyOnFaulted, TaskScheduler.Default);
}
