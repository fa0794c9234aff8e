using Duzu.Backend.Inbox;

namespace Duzu.Backend.Presence;

/// <summary>Tells something at a given moment to everybody who has the game open, or opens it within minutes. Whoever comes later finds it elsewhere.</summary>
public sealed class PushFeature(IHostApplicationLifetime life, Routers routers, Letters letters, ContentFiles content) : Feature
{
    /// <param name="NeedsGift">Whether it's only for whoever has a letter that still holds something.</param>
    private sealed record Push(DateTimeOffset At, string Name, string Title, string Text, string Link, bool NeedsGift = false);
    private sealed record Calendar(Push[] Pushes);

    private static readonly TimeSpan beat_ = TimeSpan.FromSeconds(5), late_ = TimeSpan.FromMinutes(5);

    private readonly Content<Calendar> pushes_ = content.Open<Calendar>("pushes");
    private readonly HashSet<(string Name, string Pid)> told_ = [];

    public override void Map(Routes routes) => life.ApplicationStarted.Register(() => Log.Watch(Watch()));

    private async Task Watch()
    {
        using var timer = new PeriodicTimer(beat_ / Clock.Pace);
        while (!life.ApplicationStopping.IsCancellationRequested)
        {
            Log.Guard(Tell);
            await timer.WaitForNextTickAsync();
        }
    }

    /// <summary>Tells the messages that are due. After a restart the back end may tell one again, which clients ignore.</summary>
    private void Tell()
    {
        var now = ServerTime.Now;
        var due = Array.FindAll(pushes_.Always.Pushes, push => push.At <= now && now < push.At + late_);
        if (due.Length == 0) told_.Clear();
        foreach (var push in due)
            foreach (var pid in routers.Present.Where(pid => told_.Add((push.Name, pid)) && (!push.NeedsGift || letters.HasGift(pid))))
                routers.Tell(pid, new PushMessage { name = push.Name, title = push.Title, text = push.Text, data = { [PushKeys.Link] = push.Link } });
    }
}
