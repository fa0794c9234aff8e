namespace Duzu.Backend.Pass;

/// <summary>Tells players during a game what their captures and pawns that come home are worth in the season. It is counted when the game ends.</summary>
/// <param name="leftToday">Tells how many points the day has room for.</param>
/// <param name="factorOf">Tells the factor that the bet gives the points.</param>
public sealed class TablePoints(PassPoints worth, Func<string, int> leftToday, Func<PlayedAt, double> factorOf) : TableFeature
{
    private readonly Dictionary<string, int> left_ = [];

    public override void Start(string pid) => left_[pid] = leftToday(pid);

    public override void Follow(BaseSimulationRoom room, PlayedTurn turn)
    {
        var pid = turn.Player.Pid;
        var earned = new Dictionary<string, int>();
        void Earn(string task, int points)
        {
            points = Math.Min(points, left_.GetValueOrDefault(pid));
            if (points <= 0) return;
            left_[pid] -= points;
            earned[task] = (int)(points * factorOf(PlayedAt.Of(Kind)));
        }
        Earn("six", turn.Roll == 6 ? worth.Six : 0);
        Earn("kill", worth.Capture * turn.Moves.CapturedPieces.Count);
        Earn("home", worth.Home * turn.Moves.PawnProgressDetails.Count(step => room.IsHomeProgression(step.To)));
        if (earned.Count > 0) Tell(pid, new TaskProgressNotificationPacket { RoomId = room.RoomId, pid = pid, Progress = new() { tokkaraPass = earned } });
    }
}
