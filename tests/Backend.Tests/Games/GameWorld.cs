using Duzu.Backend.Pass;
using Duzu.Backend.Quests;
using Duzu.Tests;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging;

namespace Duzu.Backend.Tests;

/// <summary>The game server on the test's own thread and clock, with a real store.</summary>
public sealed class GameWorld : IDisposable
{
    private readonly string folder_ = Directory.CreateTempSubdirectory("duzu").FullName;
    private readonly Dictionary<ScriptedClient, GameLine> lines_ = [];
    private readonly List<Task> handled_ = [];
    private readonly List<TestThread> threads_ = [];
    private readonly int seed_;
    private IHost host_ = null!;
    private Receipts receipts_ = null!;

    public RoomTime Time { get; } = new();
    public GameServer Server { get; private set; } = null!;
    public PlayerStore Players => Service<PlayerStore>();
    public PlayerStates States => Service<PlayerStates>();
    public Grants Grants => Service<Grants>();
    public Seasons Seasons => Service<Seasons>();
    public WeeklyQuests Quests => Service<WeeklyQuests>();
    public List<string> Failures { get; } = [];
    /// <summary>Milliseconds until a player rolls or moves.</summary>
    private const long Reaction = 700;

    public GameWorld(int seed = 1)
    {
        seed_ = seed;
        // What games bring doesn't depend on the day.
        SetContent("winStreak",
            """{ "when": { "begins": "2100-01-01", "hours": 1, "everyDays": 1 }, "games": 0, "shields": 0, "gameConfigs": {}, "order": ["torchValley"] }""");
        SetContent("collectionEvent",
            """{ "when": { "begins": "2100-01-01", "hours": 1, "everyDays": 1 }, "announcedHours": 0, "lastGamesHours": 0, "unlockLevel": 0, "freeReward": 0, "waves": 0, "mostCollected": 0,"""
                + """ "places": { "fromTier": 0, "players": 0, "joinHours": 0, "keenest": 0, "computerNames": [], "prizes": [] }, "order": ["moonflowers"] }""");
        Open();
    }

    private void Open()
    {
        var builder = Host.CreateEmptyApplicationBuilder(null);
        BackendHost.AddServices(builder.Services, new(folder_));
        var seed = seed_;
        builder.Services.AddSingleton<ILogger<GameServer>>(new FailureLog<GameServer>(Failures))
            .AddSingleton<ILogger<Feature>>(new FailureLog<Feature>(Failures))
            .AddSingleton<Func<ITableThread>>(() =>
            {
                threads_.Add(new(Time));
                return threads_[^1];
            }).AddSingleton<Func<Random>>(() => new Random(seed++));
        host_ = builder.Build();
        Migrations.Run(Service<Database>());
        receipts_ = Service<Receipts>();
        Server = Service<GameServer>();
    }

    /// <summary>Puts a content file of its own in the place of the one that ships, as whoever runs a back end can.</summary>
    public void SetContent(string name, string json)
    {
        Directory.CreateDirectory(Path.Combine(folder_, "content"));
        File.WriteAllText(Path.Combine(folder_, "content", name + ".json"), json);
    }

    public void Change(Action work) => Service<Database>().Change(work);
    internal T Service<T>() where T : notnull => host_.Services.GetRequiredService<T>();

    /// <summary>Ends the back end as if its process had died, and starts it again.</summary>
    public void Restart()
    {
        host_.Dispose();
        lines_.Clear();
        // Its tables die with it.
        foreach (var thread in threads_) thread.Stop();
        threads_.Clear();
        Open();
        Service<Bets>().Return();
    }

    public ScriptedClient NewPlayer(long coins = 5000)
    {
        var (player, _) = Players.Create("IN", 0);
        Service<Database>().Change(() =>
        {
            if (coins > player.Coins) Service<Purses>().Add(player.Pid, "test", coins - player.Coins);
            else Service<Purses>().Spend(player.Pid, "test", player.Coins - coins);
        });
        return Connect(player.Pid);
    }

    public void Spend(ScriptedClient client, long cash = 0, long coins = 0) => Change(() => Service<Purses>().Spend(client.Pid, "test", coins, cash));
    public void Earn(ScriptedClient client, long xp) => Change(() => Service<Purses>().Add(client.Pid, "test", xp: xp));

    public ScriptedClient Connect(string pid)
    {
        ScriptedClient client = null!;
        client = new(pid, receipts_.Issue(pid), text =>
        {
            Check(text, toServer: true);
            Say(client, text);
        }, turn => Time.After(Reaction, turn));
        lines_[client] = new(Server, text =>
        {
            Check(text);
            client.Hear(text);
        });
        return client;
    }

    /// <summary>Notes as failures all parts of a message that other clients and servers wouldn't know.</summary>
    private void Check(string frame, bool toServer = false) =>
        Failures.AddRange(KnownFrames.Unknown(frame, toServer).Select(unknown => $"The line doesn't know {unknown}: {frame}"));

    public void Cut(ScriptedClient client)
    {
        lines_.Remove(client, out var line);
        line!.Close();
    }

    public void Say(ScriptedClient client, string text)
    {
        if (lines_.TryGetValue(client, out var line)) handled_.Add(line.Receive(text));
    }

    /// <summary>Lets several players talk at the same moment: what they say reaches the tables only afterwards, one after another.</summary>
    public void AtOnce(Action talk)
    {
        foreach (var thread in threads_) thread.Stop();
        talk();
        foreach (var thread in threads_.ToArray()) thread.GoOn();
        Task.WaitAll([.. handled_]);
    }

    /// <summary>The coins of some players, without those that good moves have brought.</summary>
    public long CoinsOf(params ScriptedClient[] clients) => clients.Sum(client => Players.Find(client.Pid)!.Coins - BroughtByMoves(client).Coins);
    /// <summary>The coins of some players, without those that good moves and new levels have brought.</summary>
    public long StakesOf(params ScriptedClient[] clients) =>
        CoinsOf(clients) - clients.Sum(client => Service<Database>()
            .Query("SELECT coalesce(sum(coins), 0) FROM ledger WHERE pid = $pid AND reason LIKE 'level %'", row => row.GetInt64(0), ("$pid", client.Pid))[0]);
    public long XpOf(ScriptedClient client) => Players.Find(client.Pid)!.Xp - BroughtByMoves(client).Xp;

    private (long Coins, long Xp) BroughtByMoves(ScriptedClient client) =>
        Service<Database>().Query("SELECT coalesce(sum(coins), 0), coalesce(sum(xp), 0) FROM ledger WHERE pid = $pid AND reason = 'streak'",
            row => (row.GetInt64(0), row.GetInt64(1)), ("$pid", client.Pid))[0];

    /// <summary>Lets time pass from one event to the next.</summary>
    public void PassUntil(Func<bool> condition, int mostSteps = 20_000, [CallerArgumentExpression(nameof(condition))] string what = "")
    {
        for (var i = 0; !condition(); i++)
            if (i == mostSteps || !Time.RunNext()) throw new InvalidOperationException("It never happens: " + what);
    }

    /// <summary>A whole game of two, for strangers or at a private table.</summary>
    public void PlayTogether(ScriptedClient one, ScriptedClient two, GameType table, long bet)
    {
        one.Join(RuleType.CLASSIC, table, bet);
        two.Join(RuleType.CLASSIC, table, bet, table == GameType.TYPE_PRIVATE ? one.Game!.RoomId : "");
        if (table == GameType.TYPE_PRIVATE) one.Say(new GameStartActionPacket(false, 0));
        PassUntil(() => one.Game!.IsGameOver && two.Game!.IsGameOver);
    }

    public void Dispose()
    {
        host_.Dispose();
        Folders.Remove(folder_);
        foreach (var task in handled_) task.GetAwaiter().GetResult();
        if (Failures.Count > 0) throw new InvalidOperationException(string.Join("\n", Failures.Distinct()));
    }

    private sealed class FailureLog<T>(List<string> failures) : ILogger<T>
    {
        public IDisposable? BeginScope<TState>(TState state) where TState : notnull => null;
        public bool IsEnabled(LogLevel level) => true;
        public void Log<TState>(LogLevel level, EventId id, TState state, Exception? exception, Func<TState, Exception?, string> format) =>
            failures.Add(format(state, exception) + exception);
    }
}
