using System.Collections;

namespace Duzu;

/// <summary>What the player was given without having asked.</summary>
public sealed class PurchaseMeta
{
    public string TransactionId = "";
    /// <summary>A <see cref="DuzuRewards"/>.</summary>
    public JSONNode Rewards = JSONNode.None;
}

/// <summary>Shows what has come while the player was away or played, once they are in the lobby and nothing else is open.</summary>
public sealed class UserPurchaseGrantController : AbstractController<UserPurchaseGrantController>
{
    /// <summary>The server tells of each until it has heard that it was seen.</summary>
    private readonly HashSet<string> known_ = [];

    public void CheckForPurchaseItems(IEnumerable<PurchaseMeta> grants)
    {
        var news = grants.Where(grant => known_.Add(grant.TransactionId)).ToArray();
        if (news.Length == 0) return;
        var rewards = DuzuRewardsMerger.Merge([.. news.Select(grant => DuzuRewards.FromJson(grant.Rewards))]);
        StartRoutine(Show(news, rewards, UserController.Instance.Purse.HoldBack(new(rewards.coins, rewards.cash, rewards.xp))));
    }

    private static IEnumerator Show(PurchaseMeta[] grants, DuzuRewards rewards, Purse.Arrival arrival)
    {
        yield return Wait.Until(LobbyAction.IsLobbyFree);
        DuzuRewardController.Instance.TriggerRewardFlow(rewards, arrival);
        foreach (var grant in grants) Log.Watch(Server.Call<EmptyResponse>("/user/acknowledgeAssetPurchase", new { transactionId = grant.TransactionId }));
    }
}

public static partial class LoginSteps
{
    public static readonly bool Grants = Settled.Add(answer => UserPurchaseGrantController.Instance.CheckForPurchaseItems([.. answer.user.Node["purchaseNotifyData"].Select(Records.Read<PurchaseMeta>)]));
    public static readonly bool GrantsSince = Receipt.Add(receipt => UserPurchaseGrantController.Instance.CheckForPurchaseItems([.. receipt.Node["purchaseNotifyData"].Select(Records.Read<PurchaseMeta>)]));
}
