namespace Duzu;

/// <param name="Why">What the power-up would bring.</param>
/// <param name="Pawns">The player's pawns that could bring it.</param>
/// <param name="Rival">The pawn that the first of these would capture.</param>
public sealed record PowerUpAdvice(Powers Power, PowerUpNudge Why, IReadOnlyList<int> Pawns, PawnIdentifier? Rival = null);

public abstract partial class BaseSimulationRoom
{
    private static readonly Powers[] advisable_ = [Powers.HIGH, Powers.Low, Powers.EVEN, Powers.ODD];
    private static readonly PowerUpNudge[] gains_ = [PowerUpNudge.POWER_UP_KILL, PowerUpNudge.POWER_UP_HOME, PowerUpNudge.POWER_UP_NEST];

    /// <summary>
    /// The power-up that would help the player most. A capture counts more than a pawn home, and that more than the first pawn out; after a six,
    /// another six counts. Null when no roll stands out.
    /// </summary>
    public PowerUpAdvice? Advise(LocalGamePlayer player)
    {
        var brings = new (PowerUpNudge Gain, int Pawn)[7];
        for (var value = 1; value <= (player.IsSparedSixes ? 5 : 6); value++) brings[value] = GetGain(player, value);
        foreach (var gain in gains_)
        {
            var faces = advisable_.Select(power => (Power: power, Faces: power.Faces().Where(face => brings[face].Gain == gain).ToArray()))
                .MaxBy(choice => choice.Faces.Length);
            if (faces.Faces.Length > 0)
                return new(faces.Power, gain, [.. faces.Faces.Select(face => brings[face].Pawn).Distinct()],
                    gain == PowerUpNudge.POWER_UP_KILL ? FindRival(player, brings[faces.Faces[0]].Pawn, faces.Faces[0]) : null);
        }
        return player.IsSixRolled() && !player.IsSparedSixes && player.NumberOfActivePawns > 0
            ? new(Powers.HIGH, PowerUpNudge.POWER_UP_CONSECUTIVE_SIX, [])
            : null;
    }

    /// <summary>The best that a roll could bring now, and for which pawn.</summary>
    public (PowerUpNudge Gain, int Pawn) GetGain(LocalGamePlayer player, int value)
    {
        Span<int> landing = stackalloc int[PawnPositions.Pawns];
        var moving = -1;
        for (var pawn = 0; pawn < landing.Length; pawn++)
        {
            landing[pawn] = GetPawnPosAfterMoveNew(player.Index, player.PawnPos[pawn], value);
            if (landing[pawn] != Impossible) moving = pawn;
        }
        return FindCapture(player, landing) is var capturing and >= 0 ? (PowerUpNudge.POWER_UP_KILL, capturing)
            : FindHome(landing) is var arriving and >= 0 ? (PowerUpNudge.POWER_UP_HOME, arriving)
            : moving >= 0 && player.NumberOfActivePawns == 0 ? (PowerUpNudge.POWER_UP_NEST, moving)
            : default;
    }

    private PawnIdentifier? FindRival(LocalGamePlayer player, int pawn, int steps)
    {
        var cell = GetPawnPosAfterMoveNew(player.Index, player.PawnPos[pawn], steps);
        foreach (var other in State.SeatedPlayers)
            for (var theirs = 0; theirs < PawnPositions.Pawns; theirs++)
                if (other != null && other.PawnPos[theirs] == cell && CanBeCapturedAt(player, other, cell)) return new(other.Index, theirs);
        return null;
    }
}
