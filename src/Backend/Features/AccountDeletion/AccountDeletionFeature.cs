namespace Duzu.Backend.AccountDeletion;

/// <summary>
/// Deletes the accounts of players who want to go. For some weeks they can change their mind; after them there is no account any more, whether they come again
/// or not.
/// </summary>
public sealed class AccountDeletionFeature(PlayerStore players, Features features, Database database, IHostApplicationLifetime life) : Feature
{
    private const long Patience = 25 * ServerTime.Day;
    private static readonly TimeSpan beat_ = TimeSpan.FromHours(1);

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    public override void Map(Routes routes)
    {
        routes.Choose("/user/deleteAccount", call => Plan(call, Now + Patience));
        routes.Choose("/user/revokeDeleteAccount", call => Plan(call, 0));
        life.ApplicationStarted.Register(() => Log.Watch(Watch()));
    }

    private async Task Watch()
    {
        using var timer = new PeriodicTimer(beat_ / Clock.Pace);
        while (!life.ApplicationStopping.IsCancellationRequested)
        {
            Log.Guard(() => players.FindLeaving().ForEach(pid => Log.Guard(() => Delete(pid))));
            await timer.WaitForNextTickAsync();
        }
    }

    private void Delete(string pid) => database.Change(() =>
    {
        features.Tell(feature => feature.OnAccountDeleted(pid));
        players.Delete(pid);
    });

    private JSONNode Plan(ApiCall call, long at)
    {
        players.PlanDeletion(call.Pid, at);
        return JSONNode.Object();
    }

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var at = call.Player.DeletionAt;
        user["deleteAccountStarted"] = at > 0;
        user["daysToDeleteAccount"] = ((at > 0 ? at - Now : Patience) + ServerTime.Day - 1) / ServerTime.Day;
    }
}
