namespace Duzu.Backend.Streaks;

/// <summary>The streaks of all who play at a table.</summary>
/// <param name="rulesFor">The rules of a player. They hold for the whole table, whatever comes into force or level is reached meanwhile.</param>
/// <param name="pay">Pays a player's milestone, and returns what the player is told of it.</param>
public sealed class TableStreaks(Func<string, StreakRules> rulesFor, Func<string, StreakRules.Milestone, JSONNode?> pay) : KeyedTableFeature
{
    private readonly Dictionary<string, Streak> streaks_ = [];
    private readonly Dictionary<string, StreakRules> rules_ = [];

    private StreakRules RulesOf(string pid) => rules_.TryGetValue(pid, out var known) ? known : rules_[pid] = rulesFor(pid);

    public override string Key => InGameStreakStateData.FeatureKey;

    public override JSONNode Describe(string pid, JSONNode said)
    {
        var (node, rules) = ((streaks_.GetValueOrDefault(pid)?.State ?? new()).Serialize(), RulesOf(pid));
        node["cv"] = rules.Version;
        // Clients keep the rules that they have seen.
        if (!said.Texts().Contains(rules.Version)) node["cfg"] = rules.Node;
        return node;
    }

    public override JSONNode DescribeStart(string pid) => (streaks_[pid] = new(RulesOf(pid), milestone => pay(pid, milestone))).State.Serialize();

    public override IEnumerable<(string Pid, JSONNode Told)> DescribeTurn(BaseSimulationRoom room, PlayedTurn turn)
    {
        // The computer earns nothing for whoever is away.
        if (!turn.Player.AutoPlay && streaks_.TryGetValue(turn.Player.Pid, out var own))
        {
            foreach (var move in MovesOf(room, turn))
                if (own.Play(move) is { } now) yield return (turn.Player.Pid, now.Serialize());
            if (turn.IsOver && own.EndTurn() is { } declined) yield return (turn.Player.Pid, declined.Serialize());
        }
        foreach (var captured in turn.Moves.CapturedPieces)
            if (room.State.SeatedPlayers[captured.UserIndex] is { } victim
                && streaks_.GetValueOrDefault(victim.Pid)?.Play(GamePlayAction.PAWN_CAPTURED) is { } now)
                yield return (victim.Pid, now.Serialize());
    }

    private static IEnumerable<GamePlayAction> MovesOf(BaseSimulationRoom room, PlayedTurn turn)
    {
        if (turn.Roll == 6) yield return GamePlayAction.ROLL_SIX;
        foreach (var step in turn.Moves.PawnProgressDetails)
        {
            if (step.From < 0) yield return GamePlayAction.PAWN_OUT_FROM_BASE;
            else if (room.IsHomeProgression(step.To)) yield return GamePlayAction.REACH_HOME;
            else if (!room.IsLocationASafeZone(step.To)) continue;
            else if (IsOnTrack(room, step.To)) yield return GamePlayAction.LAND_SAFE;
            else if (IsOnTrack(room, step.From)) yield return GamePlayAction.ENTER_HOME_LANE;
        }
        if (turn.Moves.CapturedPieces.Count > 0) yield return GamePlayAction.PAWN_KILL;
    }

    /// <summary>Whether a cell lies on the track. Safe cells that are neither marked nor a start lie in a home lane.</summary>
    private static bool IsOnTrack(BaseSimulationRoom room, int cell) =>
        !room.IsLocationASafeZone(cell) || room.SafeIndexes.Contains(cell) || room.StartIndexes.Contains(cell);
}
