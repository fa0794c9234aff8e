namespace Duzu.Backend.Tournaments;

/// <summary>Tells a tournament who has come to a match, and who has won it.</summary>
internal sealed class TournamentTable(Tournaments tournaments, TableMatch match) : TableFeature
{
    /// <summary>Whether both have come, and the countdown runs.</summary>
    private bool hasBegun_;

    public override void Complete(string pid, InGamePacket packet)
    {
        if (packet is RoomJoinAckPacket) tournaments.Come(pid, match.Id);
        else if (packet is CountdownStartPacket) hasBegun_ = true;
    }

    /// <summary>Told when a player leaves. Once the countdown runs they have lost; before it there is still time to come back.</summary>
    public override void Leave(string pid)
    {
        if (hasBegun_) tournaments.Finish(pid, match.Id, hasWon: false);
        else tournaments.Go(pid, match.Id);
    }

    public override void Settle(GameResult result) => tournaments.Finish(result.Pid, match.Id, result.Won);
    public override void Close() => tournaments.Close(match.Id);
}
