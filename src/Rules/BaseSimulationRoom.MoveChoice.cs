namespace Duzu;

public abstract partial class BaseSimulationRoom
{
    /// <summary>The move that the computer would make now; null when there is none.</summary>
    public virtual PawnMoveActionPacket? ChooseMove(LocalGamePlayer player) =>
        ChooseMove(player, player.PrevDiceRollValue) is (var seat, >= 0 and var pawn) ? new(seat, pawn, 0) : null;

    /// <summary>The pawn to move, and whose it is; -1 when none can move.</summary>
    private (int Seat, int Pawn) ChooseMove(LocalGamePlayer player, int value)
    {
        foreach (var owner in State.SeatedPlayers)
            if (PlaysFor(player, owner) && GetPawnIdToMove(owner, value) is var pawn and >= 0) return (owner.Index, pawn);
        return (player.Index, -1);
    }

    public int GetPawnIdToMove(int seat, int moveCount) => State.SeatedPlayers[seat] is { } player ? GetPawnIdToMove(player, moveCount) : -1;

    /// <summary>The pawn to move with a value: one that captures, else one that saves itself, comes out, goes home, leaves danger, or moves at all.</summary>
    private int GetPawnIdToMove(LocalGamePlayer player, int moveCount)
    {
        Span<int> landing = stackalloc int[PawnPositions.Pawns];
        var any = false;
        for (var pawn = 0; pawn < landing.Length; pawn++)
        {
            landing[pawn] = GetPawnPosAfterMoveNew(player.Index, player.PawnPos[pawn], moveCount);
            any |= landing[pawn] != Impossible;
        }
        return any ? ChoosePawn(player, landing) : -1;
    }

    /// <param name="player">Whose pawns.</param>
    /// <param name="landing">Where each would land; one of them at least can move.</param>
    protected int ChoosePawn(LocalGamePlayer player, ReadOnlySpan<int> landing)
    {
        if (FindCapture(player, landing) is var capturing and >= 0) return capturing;
        // Without a home lane a pawn is in danger up to its last step, which earns a roll besides.
        if (houseLengthForPawn_ == 0 && FindHome(landing) is var arriving and >= 0) return arriving;
        if (FindThreatened(player, landing) is var threatened and >= 0) return threatened;

        int unsafePawn = -1, anyPawn = -1;
        for (var pawn = landing.Length - 1; pawn >= 0; pawn--)
        {
            if (landing[pawn] == Impossible) continue;
            var position = player.PawnPos[pawn];
            if (position < 0) continue;
            anyPawn = pawn;
            if (!IsLocationASafeZone(position)) unsafePawn = pawn;
        }
        for (var pawn = 0; pawn < landing.Length; pawn++)
            if (player.IsPawnInactive(pawn) && landing[pawn] != Impossible) return pawn;
        return FindHome(landing) is var home and >= 0 ? home : unsafePawn >= 0 ? unsafePawn : anyPawn;
    }

    private int FindHome(ReadOnlySpan<int> landing)
    {
        for (var pawn = 0; pawn < landing.Length; pawn++)
            if (landing[pawn] != Impossible && IsHomeProgression(landing[pawn])) return pawn;
        return -1;
    }

    private int FindCapture(LocalGamePlayer player, ReadOnlySpan<int> landing)
    {
        foreach (var other in State.SeatedPlayers)
        {
            if (other == player) continue;
            for (var pawn = 0; pawn < landing.Length; pawn++)
                if (landing[pawn] >= 0 && player.IsPawnActive(pawn) && !IsLocationASafeZoneCapture(landing[pawn])
                    && CanBeCapturedAt(player, other, landing[pawn]))
                    return pawn;
        }
        return -1;
    }

    /// <summary>The pawn on the highest cell that a rival can reach with one roll.</summary>
    private int FindThreatened(LocalGamePlayer player, ReadOnlySpan<int> landing)
    {
        var found = -1;
        for (var pawn = 0; pawn < landing.Length; pawn++)
        {
            var position = player.PawnPos[pawn];
            if (landing[pawn] == Impossible || position < 0 || IsLocationASafeZone(position) || found >= 0 && position <= player.PawnPos[found]) continue;
            if (IsThreatened(player, position)) found = pawn;
        }
        return found;
    }

    /// <summary>Whether a rival can reach the pawn with one roll.</summary>
    public bool IsInDanger(LocalGamePlayer player, int pawn) =>
        player.PawnPos[pawn] is var position and >= 0 && !IsLocationASafeZone(position) && IsThreatened(player, position);

    private bool IsThreatened(LocalGamePlayer player, int position)
    {
        foreach (var other in State.SeatedPlayers)
        {
            if (other == player || AreTeammates(player, other)) continue;
            for (var pawn = 0; pawn < PawnPositions.Pawns; pawn++)
                if (other.IsPawnActive(pawn) && GetStepsOfOneRoll(player.Index, other.PawnPos[pawn], position) > 0) return true;
        }
        return false;
    }
}
