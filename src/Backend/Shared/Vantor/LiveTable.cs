/*
 * Compares how a player stood in live events before a game with how they stand after it. Start
 * keeps what the features remember, Settle trades that for the differences by feature address, and
 * Complete puts these into a packet, once.
 */
namespace Duzu.Backend.Vantor;

/// <summary>Tells players at the end of a game what it has changed in their live events.</summary>
internal sealed class LiveTable(ILiveFeature[] features) : TableFeature
{
    /// <summary>What players had in live events before the game, by player.</summary>
    private readonly Dictionary<string, (ILiveFeature Feature, object State)[]> before_ = [];
    private readonly Dictionary<string, JSONNode> changes_ = [];

    public override void Start(string pid)
    {
        var before = new List<(ILiveFeature, object)>();
        foreach (var feature in features) Log.Guard(() =>
        {
            // Null means that the game doesn't count for the feature, so Settle won't ask it.
            if (feature.Remember(pid, Kind) is { } state) before.Add((feature, state));
        });
        before_[pid] = [.. before];
    }

    public override void Settle(GameResult result) => Settle(result.Pid);

    private void Settle(string pid)
    {
        // Taking the entry out makes a second call for the same player, such as a result after
        // Leave, do nothing.
        if (!before_.Remove(pid, out var before)) return;
        var told = JSONNode.Object();
        foreach (var (feature, state) in before)
            if (feature.Compare(pid, state) is { Exists: true } change) told[feature.Uri] = change;
        if (told.Count > 0) changes_[pid] = told;
    }

    public override void Complete(string pid, InGamePacket packet)
    {
        // The packet's kind is checked first, so that other packets leave the change waiting.
        if (packet is not (GameEndPacket or TurnAckPacket { HasPlayerWinInfo: true } or CloseConnectionAckPacket) || !changes_.Remove(pid, out var change))
            return;
        if (packet is GameEndPacket end) end.VantorActionResult = change;
        else if (packet is CloseConnectionAckPacket left) (left.gameExitData ??= new()).vantorActionResult = change;
        // The others play on.
        else Tell(pid, new WinMetaExtraDataPacket { Extra = new() { VantorActionResult = change } });
    }

    public override void Leave(string pid)
    {
        if (!before_.TryGetValue(pid, out var before)) return;
        // Features hear of it before Settle, so that what they change here is still compared.
        foreach (var (feature, _) in before) feature.Leave(pid);
        Settle(pid);
    }
}
