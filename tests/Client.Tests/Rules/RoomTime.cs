/*
 * Gives a room a clock and timers that stand still until told to move, so that minutes of play run
 * at once and in a fixed order. After queues an action under its due time; RunNext and Pass fetch
 * timers through Take, move MillisecondsNow to the due time and run the action on the caller's
 * thread.
 */
namespace Duzu.Tests;

/// <summary>Time that passes only when a test or a benchmark says so.</summary>
public sealed class RoomTime : IRoomHost
{
    /// <summary>
    /// Order breaks ties: two timers due at the same millisecond run in the order they were added,
    /// which the queue alone doesn't promise.
    /// </summary>
    private readonly PriorityQueue<Timer, (long Due, int Order)> timers_ = new();
    private int order_;

    public long MillisecondsNow { get; set; } = 1_000_000;
    public IComputerGameRecord? ComputerGames { get; set; }

    public Rows? Statistics { get; set; }
    IRoomStatistics? IRoomHost.Statistics => Statistics;

    /// <summary>Keeps what a room has counted as rows of text.</summary>
    public sealed class Rows : IRoomStatistics
    {
        public List<string> Counted { get; } = [];
        public void CountV2(string counter, int count, string kingdom, string phylum, string classs, string family, string genus) =>
            Counted.Add($"{counter} {count} {kingdom} {phylum} {classs} {family}".TrimEnd());
    }

    public sealed class Record : IComputerGameRecord
    {
        public int BotGamesPlayed { get; set; }
        public int BotGamesWinStreak { get; set; }
    }

    public IDisposable After(long milliseconds, Action action)
    {
        var timer = new Timer(action);
        // Calls reach a table from other threads.
        lock (timers_) timers_.Enqueue(timer, (MillisecondsNow + milliseconds, order_++));
        return timer;
    }

    /// <summary>Goes to the next timer and runs it.</summary>
    /// <returns>False when nothing is waiting.</returns>
    public bool RunNext()
    {
        while (Take(long.MaxValue) is var (timer, due))
        {
            if (timer.Cancelled) continue;
            // A timer is overdue when MillisecondsNow was set ahead by hand; Max keeps the clock
            // from running back to it.
            MillisecondsNow = Math.Max(MillisecondsNow, due);
            timer.Action();
            return true;
        }
        return false;
    }

    /// <summary>
    /// Timers added by an action run too if they fall due by the end: with 100 to pass, one that
    /// fires at 60 and asks for 30 more runs again at 90.
    /// </summary>
    public void Pass(long milliseconds)
    {
        var end = MillisecondsNow + milliseconds;
        while (Take(end) is var (timer, due))
        {
            if (timer.Cancelled) continue;
            MillisecondsNow = Math.Max(MillisecondsNow, due);
            timer.Action();
        }
        MillisecondsNow = end;
    }

    private (Timer Timer, long Due)? Take(long end)
    {
        lock (timers_) return timers_.TryPeek(out _, out var at) && at.Due <= end ? (timers_.Dequeue(), at.Due) : null;
    }

    private sealed class Timer(Action action) : IDisposable
    {
        public Action Action => action;
        public bool Cancelled { get; private set; }
        public void Dispose() => Cancelled = true;
    }
}
