/*
 * Sends the player of a turn a packet for each medal that the turn has moved on, and stores
 * nothing itself. JoinTable hands each table the medals as they are then, and Follow measures
 * every turn against them through Count.
 */
namespace Duzu.Backend.Achievements;

// During a game players hear at once what they have added. It is written down with the result.
public sealed partial class AchievementsFeature
{
    public override TableFeature? JoinTable(TableKind kind) => new TableMedals(medals_.Always);

    private sealed class TableMedals(Medals medals) : TableFeature
    {
        public override void Follow(BaseSimulationRoom room, PlayedTurn turn)
        {
            // Medals with IsKept are skipped here. TaskProgress is what this turn added, not the
            // total.
            foreach (var (id, medal) in medals.Tasks)
                if (!medal.IsKept && Count(room, turn, medal.Counts) is var added and > 0)
                    Tell(turn.Player.Pid, new AchievementNotificationPacket { RoomId = room.RoomId, Pid = turn.Player.Pid, TaskId = id, TaskProgress = added });
        }

        private static int Count(BaseSimulationRoom room, PlayedTurn turn, Counted what) => what switch
        {
            Counted.Homes => turn.Moves.PawnProgressDetails.Count(step => room.IsHomeProgression(step.To)),
            Counted.Captures => turn.Moves.CapturedPieces.Count,
            Counted.Sixes => turn.Roll == 6 ? 1 : 0,
            _ => 0,
        };
    }
}
