namespace Duzu.Backend.Tournaments;

/// <summary>Tells a tournament who has come to a match, and who has won it.</summary>
internal sealed class TournamentTable(Tournaments tournaments, TableMatch match) : TableFeature
{
    /// <summary>Both have come, and the countdown runs.</summary>
    private bool hasBegun_;

    public override void Complete(string pid, InGamePacket packet)
    {
        if (packet is RoomJoinAckPacket) tournaments.Come(match.Id, pid);
        else if (packet is CountdownStartPacket) hasBegun_ = true;
    }

    /// <summary>Who goes now has lost; before, there is still time to come back.</summary>
    public override void Leave(string pid)
    {
        if (hasBegun_) tournaments.Finish(match.Id, pid, hasWon: false);
        else tournaments.Go(match.Id, pid);
    }

    public override void Settle(GameResult result) => tournaments.Finish(match.Id, result.Pid, result.Won);
    public override void Close() => tournaments.Leave(match.Id);
}
