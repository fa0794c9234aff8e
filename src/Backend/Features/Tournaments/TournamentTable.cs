namespace Duzu.Backend.Tournaments;

/// <summary>Tells a tournament who has come to a match, and who has won it.</summary>
internal sealed class TournamentTable(Tournaments tournaments, TableMatch match) : TableFeature
{
    public override void Complete(string pid, InGamePacket packet)
    {
        if (packet is RoomJoinAckPacket) tournaments.Come(match.Id, pid);
    }

    public override void Settle(GameResult result) => tournaments.Finish(match.Id, result.Pid, result.Won);
    public override void Close() => tournaments.Leave(match.Id);
}
