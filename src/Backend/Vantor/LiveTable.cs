/*
 * Compares each player's live features before and after a game. Start stores what every feature
 * remembers of the player, and Settle or Leave takes that entry out again, whichever comes first.
 * Settle reports the differences, while Leave only passes the departure on to the features.
 */
using Duzu.Backend.Games;
using Engine;

namespace Duzu.Backend.Vantor;

/// <summary>Tells players at the end of a game what it has changed in their live events.</summary>
internal sealed class LiveTable(ILiveFeature[] features, TableKind kind) : TableFeature
{
    /// <summary>How everybody stood before the game.</summary>
    private readonly Dictionary<string, (ILiveFeature Feature, object State)[]> before_ = [];

    public override string Key => PacketConstants.FID.VANTOR_ACTION;

    public override JSONNode Describe(string pid, JSONNode said) => JSONNode.Object();

    public override JSONNode Start(string pid)
    {
        // Features that remember nothing for this player and table are dropped here, so Settle and
        // Leave ask only those that take part.
        before_[pid] = [.. features.Select(feature => (feature, feature.Remember(pid, kind)!)).Where(known => known.Item2 != null)];
        return JSONNode.Object();
    }

    public override IEnumerable<(string Pid, JSONNode Told)> Follow(BaseSimulationRoom room, PlayedTurn turn) => [];

    public override JSONNode? Settle(string pid)
    {
        // Taking the entry out means that a Leave after Settle finds nothing and tells no feature.
        if (!before_.Remove(pid, out var before)) return null;
        var told = JSONNode.Object();
        foreach (var (feature, state) in before)
            if (feature.Compare(pid, state) is { Exists: true } change) told[feature.Uri] = change;
        return told.Count > 0 ? told : null;
    }

    public override void Leave(string pid)
    {
        if (!before_.Remove(pid, out var before)) return;
        foreach (var (feature, _) in before) feature.Leave(pid);
    }
}
