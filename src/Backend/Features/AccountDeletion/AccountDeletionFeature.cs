namespace Duzu.Backend.AccountDeletion;

/// <summary>For some weeks a player who wants to go can change their mind. The first login after them finds no account.</summary>
public sealed class AccountDeletionFeature(PlayerStore players) : Feature
{
    private const long Patience = 25 * ServerTime.Day;

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    public override void Map(Routes routes)
    {
        routes.Choose("/user/deleteAccount", call => Plan(call, Now + Patience));
        routes.Choose("/user/revokeDeleteAccount", call => Plan(call, 0));
    }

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
