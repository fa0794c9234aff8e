namespace Duzu;

public sealed partial class UserController
{
    /// <summary>Tells the server that a result was shared: challenges can ask for it.</summary>
    /// <param name="context">The name of the result.</param>
    public static async Task SendWinResultShare(string context)
    {
        if (Utils.CheckAndShowOfflinePopup()) return;
        var answer = await Server.Call<OnlyTaskProgress>("/user/tryResultShare",
            new ShareResult { duid = DuzuCache.Duid, context = context, game = Match.Here });
        if (!answer.Success) Claim.Explain(answer, (_, _) => Claim.Explain(0, "SHARE_NOT_COUNTED"));
    }
}
