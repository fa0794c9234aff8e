using System.Collections.Concurrent;
using Duzu.Backend.Games;
using Engine;

namespace Duzu.Backend.CollectionEvent;

/// <summary>
/// The tokens at one table. Whose pawn ends its move on one has it at once, whatever becomes of the game; computer players take them, too.
/// For whoever is away the computer takes none: they stay for those who play.
/// </summary>
/// <param name="events">The same everywhere.</param>
/// <param name="kind">Of the table.</param>
/// <param name="tables">Where each player plays.</param>
public sealed class TableCollection(CollectionEvents events, TableKind kind, ConcurrentDictionary<string, TableCollection> tables) : KeyedTableFeature
{
    /// <summary>People who see tokens; newcomers play without them.</summary>
    private readonly HashSet<string> here_ = [];
    private readonly Dictionary<string, int> taken_ = [];
    private readonly Dictionary<string, CollectionGameResult> results_ = [];
    private TokenBoard? board_;

    public override string Key => CollectionAtTable.Key;

    public override void Begin(BaseSimulationRoom room)
    {
        taken_.Clear();
        results_.Clear();
        board_ = events.IsOpen && here_.Count > 0 ? new(room, events.Rules.Waves, Random.Shared) : null;
    }

    public override JSONNode Describe(string pid, JSONNode said)
    {
        if (!events.TakesPart(pid)) return JSONNode.Object();
        here_.Add(pid);
        tables[pid] = this;
        return Tell();
    }

    public override JSONNode DescribeStart(string pid) => here_.Contains(pid) ? Tell() : JSONNode.Object();

    private JSONNode Tell(CollectedToken? collected = null, CollectionGameResult? result = null) => Records.ToNode(new CollectionAtTable
    {
        items = board_?.Cells ?? [], leftToCollect = board_?.Left ?? 0, allUserProgress = new(taken_), collected = collected, result = result,
    });

    public override IEnumerable<(string Pid, JSONNode Told)> DescribeTurn(BaseSimulationRoom room, PlayedTurn turn)
    {
        if (board_ == null) yield break;
        var player = turn.Player;
        if (player.IsABot || here_.Contains(player.Pid) && !player.AutoPlay)
            foreach (var step in turn.Moves.PawnProgressDetails)
            {
                if (!board_.Take(step.To)) continue;
                if (!player.IsABot) events.Add(player.Pid, 1);
                taken_[player.Pid] = taken_.GetValueOrDefault(player.Pid) + 1;
                var told = Tell(new() { pid = player.Pid, cell = room.GetChangePosition(step.To) });
                foreach (var pid in here_) yield return (pid, told);
            }
        if (!turn.IsOver || !board_.Lay()) yield break;
        foreach (var pid in here_) yield return (pid, Tell());
    }

    /// <summary>The player's game is over: tokens count as much as the bet says, and whoever has the most gets some on top. Within the change that pays the prize.</summary>
    public void Finish(string pid)
    {
        if (board_ == null || taken_.GetValueOrDefault(pid) is not (> 0 and var taken) || results_.ContainsKey(pid)) return;
        var factor = events.FactorOf(pid, kind.Bet);
        var multiplied = (int)Math.Round(taken * factor, MidpointRounding.AwayFromZero);
        var most = taken_.All(other => other.Key == pid || other.Value < taken) ? events.Rules.MostCollected : 0;
        results_[pid] = new() { actualProgress = taken, multiplied = multiplied, multiplier = factor, mostCollectedBonus = most, points = events.Add(pid, multiplied - taken + most) };
    }

    public override JSONNode? DescribeEnd(string pid) => results_.TryGetValue(pid, out var result) ? Tell(result: result) : null;

    public override void Leave(string pid)
    {
        here_.Remove(pid);
        tables.TryRemove(new(pid, this));
    }

    public override void Close()
    {
        foreach (var pid in here_.ToArray()) Leave(pid);
    }
}
