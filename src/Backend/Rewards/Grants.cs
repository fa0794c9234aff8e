using Duzu.Backend.Api;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Rewards;

/// <summary>Gives players whatever a feature has promised them.</summary>
[Service]
public sealed class Grants(IServiceProvider services, Database database)
{
    // Not before something is given: kinds may need services that give rewards.
    private readonly Lazy<Dictionary<string, RewardKind>> kinds_ = new(() => RewardKind.All.ToDictionary(kind => kind.Key, kind => (RewardKind)ActivatorUtilities.CreateInstance(services, kind.Value)));

    /// <summary>
    /// Gives what the player who asks is promised, exactly when the call's change happens. The answer tells the client by itself, which shows it.
    /// </summary>
    /// <param name="reason">For the ledger: "daily bonus".</param>
    public void Give(ApiCall call, string reason, params IEnumerable<Reward> rewards) => Give(call.Pid, reason, call.Granted, rewards);

    /// <summary>For somebody who hasn't asked, within a change of the feature's own. Gives what the client has to be told.</summary>
    public JSONNode Give(string pid, string reason, params IEnumerable<Reward> rewards) => Give(pid, reason, JSONNode.Object(), rewards);

    private JSONNode Give(string pid, string reason, JSONNode told, IEnumerable<Reward> rewards) => database.Change(() =>
    {
        var grant = new Grant(this, pid, reason, told);
        foreach (var reward in rewards) Give(grant, reward);
        return told;
    });

    internal void Give(Grant grant, Reward reward)
    {
        foreach (var (key, value) in reward.Parts) kinds_.Value[key].Give(grant, value);
    }
}
