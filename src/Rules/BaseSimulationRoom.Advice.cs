namespace Duzu;

/// <summary>What a power-up would bring now.</summary>
public enum PowerUpNudge
{
    NONE = 0,
    POWER_UP_KILL = 1,
    POWER_UP_HOME = 2,
    POWER_UP_NEST = 3,
    POWER_UP_CONSECUTIVE_SIX = 4,
}

public abstract partial class BaseSimulationRoom
{
    private static readonly Powers[] advisable_ = [Powers.HIGH, Powers.Low, Powers.EVEN, Powers.ODD];
    private static readonly PowerUpNudge[] gains_ = [PowerUpNudge.POWER_UP_KILL, PowerUpNudge.POWER_UP_HOME, PowerUpNudge.POWER_UP_NEST];

    /// <summary>The power-up that brings most: a capture rather than a pawn home, and that rather than the first one out. None when no throw stands out.</summary>
    public (Powers Power, PowerUpNudge Why) Advise(LocalGamePlayer player)
    {
        Span<PowerUpNudge> brings = stackalloc PowerUpNudge[7];
        Span<int> landing = stackalloc int[PawnPositions.Pawns];
        for (var value = 1; value <= 6; value++)
        {
            var moves = false;
            for (var pawn = 0; pawn < landing.Length; pawn++)
            {
                landing[pawn] = GetPawnPosAfterMoveNew(player.Index, player.PawnPos[pawn], value);
                moves |= landing[pawn] != Impossible;
            }
            brings[value] = FindCapture(player, landing) >= 0 ? PowerUpNudge.POWER_UP_KILL
                : FindHome(landing) >= 0 ? PowerUpNudge.POWER_UP_HOME
                : moves && player.NumberOfActivePawns == 0 ? PowerUpNudge.POWER_UP_NEST
                : PowerUpNudge.NONE;
        }
        foreach (var gain in gains_)
        {
            var (best, most) = (Powers.NONE, 0);
            foreach (var power in advisable_)
            {
                var count = 0;
                foreach (var face in power.Faces())
                    if (brings[face] == gain) count++;
                if (count > most) (best, most) = (power, count);
            }
            if (most > 0) return (best, gain);
        }
        return default;
    }
}
