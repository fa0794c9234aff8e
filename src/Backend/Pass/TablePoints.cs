using Duzu.Backend.Games;
using Engine;

namespace Duzu.Backend.Pass;

/// <summary>Tells players during a game what their captures and pawns that come home are worth in the season. It is counted when the game ends.</summary>
/// <param name="leftToday">How much the day has room for.</param>
public sealed class TablePoints(PassPoints worth, Func<string, int> leftToday) : KeyedTableFeature
{
    private readonly Dictionary<string, int> left_ = [];

    public override string Key => PassPointsNews.Key;

    public override JSONNode Describe(string pid, JSONNode said) => JSONNode.Array();

    public override JSONNode DescribeStart(string pid)
    {
        left_[pid] = leftToday(pid);
        return 0;
    }

    public override IEnumerable<(string Pid, JSONNode Told)> DescribeTurn(BaseSimulationRoom room, PlayedTurn turn)
    {
        var pid = turn.Player.Pid;
        var points = worth.Capture * turn.Moves.CapturedPieces.Count + worth.Home * turn.Moves.PawnProgressDetails.Count(step => room.IsHomeProgression(step.To));
        points = Math.Min(points, left_.GetValueOrDefault(pid));
        if (points <= 0) yield break;
        left_[pid] -= points;
        yield return (pid, points);
    }
}
