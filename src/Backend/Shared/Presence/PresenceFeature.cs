namespace Duzu.Backend.Presence;

/// <summary>
/// Keeps the connections of running games; when the last has gone, and its game is over, the back end ends. Friends are told of each other every second.
/// </summary>
public sealed class PresenceFeature(IHostApplicationLifetime life, BackendOptions options, GameServer games, Routers routers) : Feature
{
    private static readonly TimeSpan patience_ = TimeSpan.FromSeconds(10) / Clock.Pace;
    private int clients_, changes_;

    public override void Map(Routes routes)
    {
        routes.Endpoints.MapGet("/alive", () => "yes");
        routes.Endpoints.MapGet("/stay", Hold);
        life.ApplicationStarted.Register(() => Log.Watch(TellFriends()));
        if (options.EndWithLastClient) life.ApplicationStarted.Register(() => Log.Watch(EndUnlessSomeoneIsThere()));
    }

    public override void OnLogin(ApiCall call, JSONNode user) => user["newDefaultRouter"] = call.Host;

    public override bool HearsOfAllGames => true;

    /// <summary>
    /// Tells a player of the prize: whoever has left the table, or was cut off, is paid all the same. With the experience may come a level, and its coins.
    /// </summary>
    public override void OnGameFinished(GameResult result)
    {
        if (result.Prize > 0 || result.Xp > 0) routers.Tell(result.Pid, new GrantNews());
    }

    /// <summary>Whoever has left over a line that was dead has paid for the game all the same, and sees it in the lobby.</summary>
    public override void OnGameStarts(string pid, Perks perks) => routers.Tell(pid, new GrantNews());

    private async Task TellFriends()
    {
        using var timer = new PeriodicTimer(TimeSpan.FromSeconds(1) / Clock.Pace);
        while (!life.ApplicationStopping.IsCancellationRequested)
        {
            Log.Guard(routers.TellChanges);
            await timer.WaitForNextTickAsync();
        }
    }

    private async Task Hold(HttpContext context)
    {
        Interlocked.Increment(ref clients_);
        Interlocked.Increment(ref changes_);
        try
        {
            await context.Response.StartAsync();
            await context.Response.Body.FlushAsync();
            using var end = CancellationTokenSource.CreateLinkedTokenSource(context.RequestAborted, life.ApplicationStopping);
            await Task.Delay(Timeout.Infinite, end.Token);
        }
        catch (OperationCanceledException) { }
        finally
        {
            if (Interlocked.Decrement(ref clients_) == 0 && options.EndWithLastClient) Log.Watch(EndUnlessSomeoneComes(Interlocked.Increment(ref changes_)));
        }
    }

    /// <summary>Ends the back end when nobody comes: whoever started this process may have gone before it could answer.</summary>
    private async Task EndUnlessSomeoneIsThere()
    {
        // In real seconds: a machine that starts a program is busy.
        await Task.Delay(TimeSpan.FromSeconds(20));
        await EndUnlessSomeoneComes(0);
    }

    private async Task EndUnlessSomeoneComes(int changes)
    {
        // Games are played to their end without them: closing the window must not save a bet, and who comes back plays on.
        do await Task.Delay(patience_);
        while (games.IsPlaying && Volatile.Read(ref changes_) == changes);
        if (Volatile.Read(ref changes_) == changes) life.StopApplication();
    }
}
