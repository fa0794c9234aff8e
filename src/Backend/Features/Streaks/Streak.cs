namespace Duzu.Backend.Streaks;

/// <summary>One player's way through the milestones of one game. Tokens beyond a milestone count for the next one.</summary>
/// <param name="rules">The rules of the whole game, whatever comes into force meanwhile.</param>
/// <param name="pay">Pays a milestone, and returns what the player is told of it.</param>
public sealed class Streak(StreakRules rules, Func<StreakRules.Milestone, JSONNode?> pay)
{
    private int turnsWithout_;
    private bool hasEarned_;

    public InGameStreakStateData State { get; private set; } = new();
    private bool IsComplete => State.currentMilestoneIndex == rules.Milestones.Count;

    /// <summary>Counts a move; null when it changes nothing.</summary>
    public InGameStreakStateData? Play(GamePlayAction move)
    {
        if (IsComplete || rules.TokensOf(move) is not (not 0 and var tokens)) return null;
        hasEarned_ |= tokens > 0;
        var (milestone, progress) = (rules.Milestones[State.currentMilestoneIndex], Math.Max(0, State.currentProgress + tokens));
        if (progress == State.currentProgress) return null;
        if (progress < milestone.TargetSp) return Keep(State with { currentProgress = progress }, move, StreakState.VALID_MOVE);
        var next = State.currentMilestoneIndex + 1;
        var left = next == rules.Milestones.Count ? 0 : Math.Min(progress - milestone.TargetSp, rules.Milestones[next].TargetSp - 1);
        return Keep(new(next, left), move, StreakState.VALID_MOVE) with { rewards = pay(milestone) };
    }

    /// <summary>Ends the player's turn. After several turns without a token the streak loses some tokens; one turn before that the player is warned.</summary>
    public InGameStreakStateData? EndTurn()
    {
        turnsWithout_ = hasEarned_ || State.currentProgress == 0 ? 0 : turnsWithout_ + 1;
        hasEarned_ = false;
        if (IsComplete || turnsWithout_ < rules.Decay.ZeroSpTurns - 1) return null;
        if (turnsWithout_ < rules.Decay.ZeroSpTurns) return Keep(State, GamePlayAction.NONE, StreakState.DECAY_WARNING);
        turnsWithout_ = 0;
        return Keep(State with { currentProgress = Math.Max(0, State.currentProgress - rules.Decay.ZeroSpPenalty) }, GamePlayAction.NONE,
            StreakState.DECAY_APPLIED);
    }

    /// <summary>Keeps how the streak stands, without the reason, for whoever comes back.</summary>
    private InGameStreakStateData Keep(InGameStreakStateData now, GamePlayAction move, StreakState state)
    {
        State = now with { move = GamePlayAction.NONE, streakState = StreakState.NONE };
        return now with { move = move, streakState = state };
    }
}
