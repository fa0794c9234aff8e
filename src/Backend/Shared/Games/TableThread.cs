using System.Threading.Channels;

namespace Duzu.Backend.Games;

/// <summary>Does a table's work one piece after another, so that nothing at a table needs a lock.</summary>
public interface ITableThread : IRoomHost
{
    void Post(Action work);
    /// <summary>Stops for good: once this is over, nothing more happens at the table.</summary>
    void Stop();
}

/// <summary>
/// Does a table's work on the threads that all share. It needn't be stopped when its table closes: once nobody refers to the table any more, both are
/// collected.
/// </summary>
public sealed class TableThread : ITableThread
{
    private readonly Channel<Action> work_ = Channel.CreateUnbounded<Action>(new() { SingleReader = true });

    private readonly Task working_;
    private volatile bool isOver_;

    public TableThread() => working_ = Task.Run(Work);

    /// <summary>The table's time, which never goes back, as the time of day may.</summary>
    public long MillisecondsNow => Environment.TickCount64 * Clock.Pace;

    public void Post(Action work) => work_.Writer.TryWrite(work);

    public void Stop()
    {
        isOver_ = true;
        work_.Writer.TryComplete();
        // Whoever starts the game again needs the address: no table holds up the end.
        working_.Wait(TimeSpan.FromSeconds(1));
    }

    private async Task Work()
    {
        await foreach (var work in work_.Reader.ReadAllAsync())
            if (!isOver_) Log.Guard(work);
    }

    public IDisposable After(long milliseconds, Action action) => new Delay(this, milliseconds, action);

    private sealed class Delay : IDisposable
    {
        private readonly System.Threading.Timer timer_;
        private bool cancelled_;

        public Delay(TableThread thread, long milliseconds, Action action)
        {
            void Run()
            {
                // It may have been cancelled while it waited its turn.
                if (!cancelled_) action();
            }
            timer_ = new(_ => thread.Post(Run), null, Math.Max(0, milliseconds) / Clock.Pace, Timeout.Infinite);
        }

        public void Dispose()
        {
            cancelled_ = true;
            timer_.Dispose();
        }
    }
}
