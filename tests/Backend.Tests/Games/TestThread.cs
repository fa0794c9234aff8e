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
        work_.Enqueue(work);
        if (!works_) GoOn();
    }

    public void Stop() => works_ = true;

    public void GoOn()
    {
        works_ = true;
        while (work_.TryDequeue(out var next)) next();
        works_ = false;
    }
}
