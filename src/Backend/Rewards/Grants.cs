using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Rewards;

/// <summary>Gives players whatever a feature has promised them.</summary>
public sealed class Grants(IServiceProvider services, Database database)
{
    // Not before something is given: kinds may need services that give rewards.
    private readonly Lazy<Dictionary<string, RewardKind>> kinds_ = new(() => RewardKind.All.ToDictionary(kind => kind.Key, kind => (RewardKind)ActivatorUtilities.CreateInstance(services, kind.Value)));

    /// <summary>
    /// Within the feature's own change, so that it's given exactly when the feature remembers it. The answer is what the player has
    /// got, for the client to show.
    /// </summary>
    /// <param name="reason">As in <see cref="Players.Purses.Add"/>.</param>
    public JSONNode Give(string pid, string reason, params IEnumerable<Reward> rewards) => database.Change(() =>
    {
        var grant = new Grant(this, pid, reason);
        foreach (var reward in rewards) Give(grant, reward);
        return grant.Told;
    });

    internal void Give(Grant grant, Reward reward)
    {
        foreach (var (key, value) in reward.Parts) kinds_.Value[key].Give(grant, value);
    }
}
