namespace Duzu.Backend.Rewards;

public sealed class PresentsState : PlayerState
{
    /// <summary>The names of the presents that the player had.</summary>
    public List<string> had = [];
}

/// <summary>Gives a present of the season to whoever comes back on another day, and tells players of rewards for which they haven't asked.</summary>
public sealed class PresentsFeature(PlayerStates states, Grants grants, ContentFiles content) : Feature
{
    private sealed record Present(string Name, string Title, Reward Reward);

    private readonly Content<Present> present_ = content.Open<Present>("presents");

    public override void Map(Routes routes) => routes.Change("/user/acknowledgeAssetPurchase", call =>
    {
        grants.See(call.Pid, call["transactionId"]);
        return JSONNode.Object();
    });

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var player = call.Player;
        if (player.LastLogin == 0 || player.LastLogin * 1000 / ServerTime.Day == ServerTime.Today || present_.Now is not { } present) return;
        var state = states.Read<PresentsState>(call.Pid);
        if (state.had.Contains(present.Name)) return;
        state.had.Add(present.Name);
        states.Save(state);
        grants.Send(call.Pid, "present " + present.Name, present.Title, present.Reward);
    }

    /// <summary>Adds the rewards that the player was sent and hasn't seen yet, when all features have given what a login brings.</summary>
    public override void OnLoginAnswer(ApiCall call, JSONNode answer) => answer["user"]["purchaseNotifyData"] = grants.Unseen(call.Pid);
    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt["purchaseNotifyData"] = grants.Unseen(call.Pid);
}
