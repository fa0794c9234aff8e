using System.Collections.Concurrent;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Streaks;

/// <summary>The rules of streaks, of Content/streaks.json: the tokens that good moves bring, and the milestones that these fill.</summary>
public sealed class StreakRules : IJsonOnDeserialized
{
    /// <param name="TargetSp">The tokens that complete the milestone.</param>
    public sealed record Milestone(int TargetSp, Reward Reward);

    /// <param name="ZeroSpTurns">The number of turns without a token after which the streak loses some.</param>
    /// <param name="ZeroSpPenalty">The number of tokens that the streak loses.</param>
    public sealed record Decline(int ZeroSpTurns, int ZeroSpPenalty);

    public required List<Milestone> Milestones;
    /// <summary>The tokens that each move brings; and those that a captured pawn costs.</summary>
    public required Dictionary<GamePlayAction, int> Moves;
    public required Decline Decay;

    /// <summary>The rules as clients are told them.</summary>
    [JsonIgnore] public JSONNode Node { get; private set; } = JSONNode.None;
    /// <summary>The version of the rules, which changes with anything in them.</summary>
    [JsonIgnore] public string Version { get; private set; } = "";

    private readonly ConcurrentDictionary<int, StreakRules> richer_ = [];

    /// <summary>The rules with the given percentage of their coins.</summary>
    public StreakRules Worth(int percent) => richer_.GetOrAdd(percent, _ =>
    {
        var rules = new StreakRules
        {
            Milestones = Milestones.ConvertAll(milestone => milestone with { Reward = milestone.Reward.Worth(percent) }), Moves = Moves, Decay = Decay,
        };
        rules.OnDeserialized();
        return rules;
    });

    public int TokensOf(GamePlayAction move) => move == GamePlayAction.PAWN_CAPTURED ? -Moves.GetValueOrDefault(move) : Moves.GetValueOrDefault(move);

    public void OnDeserialized()
    {
        if (Milestones.Count == 0 || Milestones.Exists(milestone => milestone.TargetSp < 1) || Moves.Values.Any(tokens => tokens < 0) || Decay.ZeroSpTurns < 2
            || Decay.ZeroSpPenalty < 1)
            throw new JsonException("A streak needs milestones with tokens, moves without a sign, and two turns or more before it declines");
        (Node, var decay) = (JSONNode.Object(), JSONNode.Object());
        Node["milestones"] = JSONNode.Array(Milestones.Select(milestone =>
        {
            var node = JSONNode.Object();
            (node["targetSp"], node["reward"]) = (milestone.TargetSp, milestone.Reward.ToNode());
            return node;
        }));
        Node["moves"] = Records.ToNode(Moves);
        (decay["zeroSpTurns"], decay["zeroSpPenalty"]) = (Decay.ZeroSpTurns, Decay.ZeroSpPenalty);
        Node["decay"] = decay;
        Version = DocumentVersion.Of(Node);
    }
}
