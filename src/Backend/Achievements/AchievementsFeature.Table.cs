/*
 * Tells the player of a turn how much that turn has added to each task. JoinTable hands the tasks
 * to a TableDeeds, whose DescribeTurn counts the turn for each task and yields one node of task
 * ids and amounts. Nothing is stored here, so the amounts are increments and no totals.
 */
using Duzu.Backend.Games;
using Engine;

namespace Duzu.Backend.Achievements;

// During a game players hear at once what they have added. It is written down with the result.
public sealed partial class AchievementsFeature
{
    public override TableFeature? JoinTable(TableKind kind) => new TableDeeds(medals_.Always);

    private sealed class TableDeeds(Medals medals) : KeyedTableFeature
    {
        public override string Key => "achievements";
        public override JSONNode Describe(string pid, JSONNode said) => JSONNode.Object();
        public override JSONNode DescribeStart(string pid) => JSONNode.Object();

        public override IEnumerable<(string Pid, JSONNode Told)> DescribeTurn(BaseSimulationRoom room, PlayedTurn turn)
        {
            var told = JSONNode.Object();
            foreach (var (id, medal) in medals.Tasks)
                if (!medal.IsKept && Count(room, turn, medal.Counts) is var added and > 0) told[id] = added;
            if (told.Count > 0) yield return (turn.Player.Pid, told);
        }

        /// <summary>
        /// Kinds that a single turn can't show, such as Streak or Days, give 0, and DescribeTurn
        /// leaves out whatever isn't above 0.
        /// </summary>
        private static int Count(BaseSimulationRoom room, PlayedTurn turn, Counted what) => what switch
        {
            Counted.Homes => turn.Moves.PawnProgressDetails.Count(step => room.IsHomeProgression(step.To)),
            Counted.Captures => turn.Moves.CapturedPieces.Count,
            Counted.Sixes => turn.Roll == 6 ? 1 : 0,
            _ => 0,
        };
    }
}
