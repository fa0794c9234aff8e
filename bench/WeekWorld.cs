using Duzu.Backend;
using Duzu.Backend.Tests;
using Duzu.Tests;
using Microsoft.Extensions.DependencyInjection;

/// <summary>A real back end with some of the simulated players. Its tables are played as fast as they can be.</summary>
public sealed class WeekWorld : IDisposable
{
    private readonly string folder_ = Directory.CreateTempSubdirectory("duzu").FullName;
    private readonly RoomTime time_ = new();
    private readonly BackendHost backend_;
    private readonly Random random_;

    public List<WeekPlayer> Players { get; }

    public WeekWorld(int seed, IEnumerable<Habit> habits)
    {
        random_ = new(seed);
        backend_ = BackendHost.Start(new(folder_, Ports.Take()), services => services
            .AddSingleton<Func<ITableThread>>(() => new TestThread(time_)).AddSingleton<Func<Random>>(() => new Random(random_.Next()))).Result;
        Players = [.. habits.Select(habit => new WeekPlayer(backend_, habit))];
    }

    /// <summary>Everybody who comes at that hour collects what waits, plays, and spends a little.</summary>
    public void Visit(int hour)
    {
        var here = Players.Where(player => player.Habit.Hours.Contains(hour)).ToArray();
        foreach (var player in here) player.Come();
        for (var game = 0; ; game++)
        {
            var playing = here.Where(player => game < player.Habit.Games && player.CanPlay).ToArray();
            if (playing.Length == 0) break;
            random_.Shuffle(playing);
            // Two at a time; who is left over plays against the computer.
            foreach (var table in playing.OrderByDescending(player => player.Bet).Chunk(2)) Play(table);
        }
        foreach (var player in here) player.Leave();
    }

    private void Play(WeekPlayer[] people)
    {
        var (rule, type, bet) = people[0].ChooseGame();
        bet = Math.Min(bet, people.Min(player => player.Bet));
        var clients = people.Select(player => player.Sit(backend_.Games, time_)).ToArray();
        foreach (var client in clients) client.Join(rule, type, bet);
        while (!clients.All(client => client.Heard.OfType<Duzu.GameEndPacket>().Any()))
            if (!time_.RunNext()) throw new InvalidOperationException("A game doesn't end");
        foreach (var player in people) player.StandUp();
    }

    /// <summary>What moved the purses of the players with a habit. Reasons that differ only in the game or order that they name count as one.</summary>
    public IEnumerable<(string Reason, long Coins, long Cash)> Ledger(Habit habit)
    {
        var pids = Players.Where(player => player.Habit == habit).Select(player => player.Pid).ToHashSet();
        return backend_.Database.Query("SELECT pid, reason, coins, cash FROM ledger",
            row => (Pid: row.GetString(0), Reason: row.GetString(1), Coins: row.GetInt64(2), Cash: row.GetInt64(3)))
            .Where(row => row.Reason != WeekPlayer.Before && pids.Contains(row.Pid))
            .Select(row => (row.Reason.Split(' ') is ["game" or "bet" or "level" or "achievement" or "letter" or "returned" or "order", ..] words
                ? words[0]
                : row.Reason, row.Coins, row.Cash));
    }

    public void Dispose()
    {
        backend_.DisposeAsync().AsTask().Wait();
        Directory.Delete(folder_, true);
    }
}
