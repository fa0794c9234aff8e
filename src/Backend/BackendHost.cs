using System.Net;
using System.Net.Sockets;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using Microsoft.Data.Sqlite;

namespace Duzu.Backend;

/// <param name="Port">The port to listen at. It can't begin with 80 or 443: clients look for these ports in the text of an address.</param>
/// <param name="ContentAge">Milliseconds after which content is looked at again: many players ask for it.</param>
/// <param name="IsForDevelopers">Whether the back end takes what only developers' tools send.</param>
/// <param name="FirstWord">Seconds that a new connection has until it says something.</param>
public sealed record BackendOptions(string Folder, int Port = BackendHost.DefaultPort, bool EndWithLastClient = false, int ContentAge = 0,
    bool IsForDevelopers = false, int FirstWord = 30);

/// <summary>The local back end: the API, the content and the game tables of one machine, in one process.</summary>
public sealed class BackendHost : IAsyncDisposable
{
    public const int DefaultPort = 5190;
    public const string DatabaseFile = "backend.db", LogFile = "backend.log";
    /// <summary>
    /// The text that players read while the back end can't answer yet. Without it they would close the game after a minute, and the preparation would
    /// begin anew.
    /// </summary>
    public const string Preparing = "The players are being prepared. With many of them this takes some minutes: please wait.";
    private const int Threads = 64;
    private static readonly TimeSpan patience_ = TimeSpan.FromSeconds(5);
    private readonly WebApplication app_;

    private readonly FileStream claim_;

    private BackendHost(WebApplication app, string address, FileStream claim) => (app_, Address, claim_) = (app, address, claim);

    public IServiceProvider Services => app_.Services;
    public Database Database => Services.GetRequiredService<Database>();
    public PlayerStore Players => Services.GetRequiredService<PlayerStore>();
    public GameServer Games => Services.GetRequiredService<GameServer>();
    /// <summary>The address that clients call, without a slash at its end.</summary>
    public string Address { get; }

    /// <summary>All that a back end consists of; features may ask for any of it in their constructor.</summary>
    public static void AddServices(IServiceCollection services, BackendOptions options)
    {
        services.AddSingleton(options).AddSingleton(_ => new Database(Path.Combine(options.Folder, DatabaseFile)));
        Features.Register(services);
    }

    /// <param name="replace">Replaces services by others: a simulation has tables whose time it lets pass itself.</param>
    public static async Task<BackendHost> Start(BackendOptions options, Action<IServiceCollection>? replace = null)
    {
        var claim = Claim(options.Folder);
        try
        {
            Lock(options.Folder);
            return await Start(options, claim, replace);
        }
        catch
        {
            await claim.DisposeAsync();
            throw;
        }
    }

    /// <summary>Says that another back end has these players.</summary>
    private sealed class TakenException(string folder) : Exception($"Another back end already serves the players in {folder}.");

    /// <summary>Claims the folder: two back ends at once would give back each other's bets. The system frees it however the process ends.</summary>
    private static FileStream Claim(string folder)
    {
        const UnixFileMode own = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(folder);
        else Directory.CreateDirectory(folder, own);
        // A folder that can't be used fails here, and isn't taken for another's.
        File.Open(Path.Combine(folder, DatabaseFile), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.ReadWrite).Dispose();
        try { return new FileStream(Path.Combine(folder, "backend.lock"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None); }
        catch (IOException) { throw new TakenException(folder); }
    }

    /// <summary>
    /// Closes the database to other users of the machine: it holds the key that signs receipts, with which anybody could play as any player. The
    /// folder may be open to them when an earlier version or the user has made it.
    /// </summary>
    private static void Lock(string folder)
    {
        if (OperatingSystem.IsWindows()) return;
        // Files that the database creates beside this one get the same rights.
        foreach (var file in Directory.GetFiles(folder, DatabaseFile + "*")) File.SetUnixFileMode(file, UnixFileMode.UserRead | UnixFileMode.UserWrite);
    }

    private static async Task<BackendHost> Start(BackendOptions options, FileStream claim, Action<IServiceCollection>? replace)
    {
        // Tables that wait for the database keep their threads: the pool must have more for others at once, and not only after a second.
        ThreadPool.SetMinThreads(Threads, Threads);
        var builder = WebApplication.CreateSlimBuilder(new WebApplicationOptions
        {
            ContentRootPath = options.Folder, Args = ["--hostBuilder:reloadConfigOnChange=false"],
        });
        builder.Logging.ClearProviders();
        builder.Logging.AddProvider(LogIn(options.Folder));
        builder.Logging.SetMinimumLevel(LogLevel.Warning);
        builder.WebHost.ConfigureKestrel(kestrel =>
        {
            kestrel.Limits.MaxRequestBodySize = 4 << 20;
            kestrel.Limits.KeepAliveTimeout = TimeSpan.FromSeconds(30);
            kestrel.Listen(IPAddress.Loopback, options.Port, listen =>
            {
                listen.Protocols = HttpProtocols.Http1;
                RouterSocket.Share(listen);
            });
        });
        // A client that never finishes its request keeps the folder from the next back end no longer than that.
        builder.Services.Configure<HostOptions>(host => host.ShutdownTimeout = TimeSpan.FromSeconds(2));
        AddServices(builder.Services, options);
        replace?.Invoke(builder.Services);
        var app = builder.Build();
        try
        {
            await using (new Timer(_ => TellPreparing(app.Logger), null, patience_, Timeout.InfiniteTimeSpan))
                Migrations.Run(app.Services.GetRequiredService<Database>());
            try { app.Services.GetRequiredService<Bets>().Return(); }
            // The bets are paid back at the next start at which the disk has room.
            catch (SqliteException exception) when (Database.IsFull(exception)) { app.Logger.LogError(exception, "The disk is full"); }
            app.Use(Visitors.Check);
            app.UseWebSockets(new WebSocketOptions { KeepAliveInterval = Timeout.InfiniteTimeSpan });
            app.Use(Answers.Guard);
            app.Services.GetRequiredService<Features>().Map(ActivatorUtilities.CreateInstance<Routes>(app.Services, app));
            await app.StartAsync();
            app.Services.GetRequiredService<ContentFiles>().NameFaults();
        }
        catch
        {
            await app.DisposeAsync();
            throw;
        }
        return new BackendHost(app, app.Urls.First(), claim);
    }

    private static void TellPreparing(ILogger log)
    {
        log.LogWarning(Preparing);
        Engine.Log.Print(Preparing);
    }

    public Task WaitForEnd() => app_.WaitForShutdownAsync();

    public async ValueTask DisposeAsync()
    {
        await app_.StopAsync();
        await app_.DisposeAsync();
        await claim_.DisposeAsync();
    }

    private static FileLog LogIn(string folder) => new(Path.Combine(folder, LogFile));

    /// <summary>Runs until the last client has gone.</summary>
    public static async Task<BackendEnd> Run(string folder, int port = DefaultPort)
    {
        try
        {
            await using var host = await Start(new BackendOptions(folder, port, EndWithLastClient: true, ContentAge: 1000 / Engine.Clock.Pace,
                IsForDevelopers: Environment.GetEnvironmentVariable("DUZU_MODE") == "dev"));
            // The terminal hears of it only from a developer's build.
            Engine.Log.Failure += failure => host.app_.Logger.LogError(failure, "A piece of the game failed");
            await host.WaitForEnd();
            return BackendEnd.Done;
        }
        catch (TakenException) { return BackendEnd.Taken; }
        catch (Exception exception)
        {
            LogIn(folder).CreateLogger(nameof(BackendHost)).LogCritical(exception, "The back end can't run");
            var log = Path.Combine(folder, LogFile);
            Engine.Log.Print($"The back end can't run: {exception.Message}{(File.Exists(log) ? $" (More in {log})" : "")}");
            return exception switch
            {
                DamagedFileException => BackendEnd.Damaged,
                NewerFileException => BackendEnd.Newer,
                _ when exception.GetBaseException() is SocketException => BackendEnd.NoPort,
                IOException or UnauthorizedAccessException => BackendEnd.NoFolder,
                _ => BackendEnd.Failed,
            };
        }
    }
}

/// <summary>How a back end ended; the game tells its player.</summary>
public enum BackendEnd
{
    Done,
    /// <summary>Another back end already serves these players.</summary>
    Taken,
    Failed,
    /// <summary>Another program has the port.</summary>
    NoPort,
    /// <summary>Nothing can be written to the back end's folder.</summary>
    NoFolder,
    /// <summary>The file with the players is damaged. It stays as it is: there may be a way to save it.</summary>
    Damaged,
    /// <summary>A newer version has changed the file with the players. It stays as it is.</summary>
    Newer,
}
