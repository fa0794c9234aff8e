using Duzu.Backend.Games;

namespace Duzu.Backend.Tournaments;

/// <summary>Tells a tournament who has come to a match, and who has won it.</summary>
internal sealed class TournamentTable(Tournaments tournaments, TableMatch match) : TableFeature
{
    private BaseSimulationRoom? room_;

    public override void Begin(BaseSimulationRoom room) => room_ = room;

    public override void Complete(string pid, InGamePacket packet)
    {
        if (packet is RoomJoinAckPacket) tournaments.Come(match.Id, pid);
    }

    public override void Settle(string pid) => tournaments.Finish(match.Id, pid, room_?.GetPlayerRank(pid) == 1);
    public override void Close() => tournaments.Leave(match.Id);
}
