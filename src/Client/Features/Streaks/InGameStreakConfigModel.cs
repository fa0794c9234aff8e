namespace Duzu;

/// <param name="targetSp">The tokens that complete the milestone.</param>
/// <param name="reward">The reward for completing the milestone.</param>
public sealed record InGameStreakMilestoneConfig(int targetSp, JSONNode reward);

/// <param name="move">What the player does, or suffers.</param>
/// <param name="tokenCount">How many tokens the move brings, or costs.</param>
public sealed record InGameStreakMoveTokenInfo(GamePlayAction move, int tokenCount);

/// <param name="zeroSpTurns">The number of turns without a token after which the streak loses some.</param>
/// <param name="zeroSpPenalty">The number of tokens that the streak loses.</param>
public sealed record InGameStreakDecayConfig(int zeroSpTurns, int zeroSpPenalty);

/// <summary>What fills the streak at this table, and what that brings.</summary>
public sealed class InGameStreakConfigModel
{
    public readonly List<InGameStreakMilestoneConfig> milestones = [];
    public readonly List<InGameStreakMoveTokenInfo> moves = [];
    public readonly InGameStreakDecayConfig? decay;

    public InGameStreakConfigModel(JSONNode node)
    {
        milestones.AddRange(node["milestones"].Select(milestone => new InGameStreakMilestoneConfig(milestone["targetSp"].Int, milestone["reward"])));
        foreach (var (name, tokens) in node["moves"].Entries)
            if (Enum.TryParse<GamePlayAction>(name, out var move)) moves.Add(new(move, tokens.Int));
        decay = node["decay"].As(decay => new InGameStreakDecayConfig(decay["zeroSpTurns"].Int, decay["zeroSpPenalty"].Int));
    }

    /// <summary>How many tokens a move brings; below 0 for what costs some, which the rules tell without a sign.</summary>
    public int GetMoveTokenCount(GamePlayAction move) =>
        moves.Find(info => info.move == move)?.tokenCount is not { } tokens ? 0 : move == GamePlayAction.PAWN_CAPTURED ? -Math.Abs(tokens) : tokens;
}
