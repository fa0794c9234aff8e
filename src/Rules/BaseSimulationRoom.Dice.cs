namespace Duzu;

public abstract partial class BaseSimulationRoom
{
    /// <summary>
    /// How many turns a person must have played before the dice help them to a capture. They must also have played some turns without one: from
    /// <see cref="MINIMUM_CAPTURE_CHEAT_Y"/> to <see cref="MAXIMUM_CAPTURE_CHEAT_Y"/>, or fewer for newcomers and people who often lose.
    /// </summary>
    private const int INITIAL_CAPTURE_CHEAT_X = 9;
    private const int MINIMUM_CAPTURE_CHEAT_Y = 8;
    private const int MAXIMUM_CAPTURE_CHEAT_Y = 14;

    private bool isCaptureCheatRoom_;
    private int initialCaptureCheatY_;

    /// <summary>Whether players may order the next value: only where nothing is at stake.</summary>
    public bool TakesOrderedDice { get; set; }
    public RerollConfig RerollConf { get; set; } = new();

    public bool CanReroll() =>
        RerollConf.Variant >= 2 && State.GetCurrentActiveUser() is { PowerupCount: > 0, RerollEnabled: true, OfferedDice.Count: 0 };

    /// <summary>Against the computer, a person who often loses waits less long for a good chance to capture.</summary>
    private void InitCaptureCheatVariables()
    {
        isCaptureCheatRoom_ = GameType == GameType.TYPE_1v1 && host_.ComputerGames != null;
        if (!isCaptureCheatRoom_) return;
        var record = host_.ComputerGames!;
        var (played, streak) = (record.BotGamesPlayed, record.BotGamesWinStreak);
        if (played == 0) record.BotGamesWinStreak = 0;
        initialCaptureCheatY_ = played <= 3 ? 5
            : (played + streak) / (2.0 * played) <= 0.6 ? Math.Clamp(streak + 5, 4, 7)
            : Math.Clamp(streak + MINIMUM_CAPTURE_CHEAT_Y, MINIMUM_CAPTURE_CHEAT_Y, MAXIMUM_CAPTURE_CHEAT_Y);
    }

    /// <summary>Rolls the die. Players who have waited long for a six get one sooner, and nobody gets a third six in a turn.</summary>
    public virtual int GetDiceRollValue(int seat)
    {
        if (State.SeatedPlayers[seat] is not { } player) return rnd_.Next(6) + 1;
        Span<int> weights = stackalloc int[7];
        WeighDice(player, weights);

        var total = 0;
        foreach (var weight in weights) total += weight;
        if (total <= 0) return rnd_.Next(6) + 1;
        // One below 1 to one above the total: face 1 keeps a chance even when its weight is 0.
        var drawn = rnd_.Next(total) + 2;
        var sum = weights[1];
        for (var face = 2; face <= 6; face++)
        {
            var below = sum;
            sum += weights[face];
            if (below < drawn && drawn <= sum) return face;
        }
        return 1;
    }

    /// <summary>A roll that can show only some of the faces. Among them the odds are those of any roll.</summary>
    public int GetDiceRollValue(LocalGamePlayer player, int[] faces)
    {
        Span<int> weights = stackalloc int[7];
        WeighDice(player, weights);
        var total = 0;
        foreach (var face in faces) total += Math.Max(0, weights[face]);
        if (total == 0) return faces[rnd_.Next(faces.Length)];
        var drawn = rnd_.Next(total);
        foreach (var face in faces)
        {
            drawn -= Math.Max(0, weights[face]);
            if (drawn < 0) return face;
        }
        throw new InvalidOperationException("Weights that don't add up");
    }

    /// <summary>Draws two different values. The player's next roll is one of them.</summary>
    public void OfferDice(LocalGamePlayer player)
    {
        var first = GetDiceRollValue(player, Powers.MULTIROLL1.Faces());
        var second = GetDiceRollValue(player, [.. Powers.MULTIROLL2.Faces().Where(face => face != first)]);
        player.OfferedDice = new() { [Powers.MULTIROLL1] = first, [Powers.MULTIROLL2] = second };
    }

    private void WeighDice(LocalGamePlayer player, Span<int> weights)
    {
        var fresh = player.NumberOfDiceRolls == 0;
        var allInBase = player.AreAllPawnsInactive();
        if (!player.HasSeenASix || allInBase && player.IsSixRolled() && fresh)
            ModifyProbabilityArray(player.TurnCount - player.TurnsSinceLastActive, weights);
        // With many chances help is needless.
        else if (fresh && IsDueACapture(player) && GetPossibleMoveCountArrayToCapture(player) is { Count: >= 1 and <= 6 } distances)
            (weights[1], weights[2], weights[3], weights[4], weights[5], weights[6], weights[distances[0]]) = (2, 2, 2, 2, 2, 2, 5);
        else if (!allInBase && !player.HasAnyPawnsAboveThisProgress(nonHouseLengthForPawn_))
            (weights[1], weights[2], weights[3], weights[4], weights[5], weights[6]) = (1, 1, 2, 3, 3, 2);
        else
            (weights[1], weights[2], weights[3], weights[4], weights[5], weights[6]) = (1, 1, 1, 1, 1, player.IsSixRolled() ? 1 : 2);
        if (player.IsSparedSixes) weights[6] = 0;
    }

    /// <param name="idleTurns">Turns since a roll could last be used.</param>
    private static void ModifyProbabilityArray(int idleTurns, Span<int> weights)
    {
        var six = idleTurns < 0 ? 20 : idleTurns == 0 ? 25 : 20 * idleTurns + 20;
        weights[1..6].Fill((100 - six) / 5);
        weights[6] = six;
    }

    private bool IsDueACapture(LocalGamePlayer player) =>
        isCaptureCheatRoom_ && !player.IsABot && player.TurnCount >= INITIAL_CAPTURE_CHEAT_X && player.TurnsSinceCapture >= initialCaptureCheatY_;

    /// <summary>The values with which the player could capture a pawn that isn't safe, each once for every way to do so.</summary>
    private List<int> GetPossibleMoveCountArrayToCapture(LocalGamePlayer player)
    {
        var distances = new List<int>();
        foreach (var other in State.SeatedPlayers)
        {
            if (other == player) continue;
            for (var own = 0; own < PawnPositions.Pawns; own++)
                for (var target = 0; target < PawnPositions.Pawns; target++)
                {
                    var (from, to) = (player.PawnPos[own], other.PawnPos[target]);
                    if (from < 0 || to < 0 || IsLocationASafeZone(to)) continue;
                    var distance = GetStepsOfOneRoll(player.Index, from, to);
                    if (distance > 0) distances.Add(distance);
                }
        }
        return distances;
    }
}
