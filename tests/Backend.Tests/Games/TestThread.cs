using Duzu.Tests;

namespace Duzu.Backend.Tests;

/// <summary>A table's thread on the caller's own, by a time that the caller passes.</summary>
public sealed class TestThread(RoomTime time) : ITableThread
{
    private readonly Queue<Action> work_ = new();
    private bool works_;

    public long MillisecondsNow => time.MillisecondsNow;
    public IDisposable After(long milliseconds, Action action) => time.After(milliseconds, () => Post(action));

    public void Post(Action work)
    {
        // What the router hears comes from other threads.
        lock (work_)
        {
            work_.Enqueue(work);
            if (works_) return;
            works_ = true;
        }
        GoOn();
    }

    public void Stop() => works_ = true;

    public void GoOn()
    {
        works_ = true;
        while (Next() is { } next) next();
    }

    private Action? Next()
    {
        lock (work_)
        {
            if (work_.TryDequeue(out var next)) return next;
            works_ = false;
            return null;
        }
    }
}
