namespace Duzu.Backend.Games;

/// <summary>The game in which something was done; the default value is outside games.</summary>
public readonly record struct PlayedAt(RuleType Rule, GameType Type, long Bet)
{
    /// <summary>The number of players, and whether they play in teams. <see cref="Type"/> doesn't tell it of private tables.</summary>
    public GameType Size { get; init; } = Type;

    public static PlayedAt Of(TableKind kind) => new(kind.Rule, kind.Type, kind.Bet);
    public static PlayedAt Of(GameResult game) => new(game.Rule, game.Type, game.Bet) { Size = game.Size };

    /// <summary>Whether the game counts for a task that asks for a rule, a type and a least bet; NONE and 0 ask for nothing.</summary>
    public bool Suits(RuleType rule, GameType type, long bet) =>
        (rule == RuleType.NONE || rule == Rule) && (type == GameType.NONE || type == Type || type == Size) && Bet >= bet;
}

/// <summary>Counts for tasks what a player has done, and returns messages that tell the player how far these tasks are.</summary>
public delegate IReadOnlyList<InGamePacket> CountDeeds(string pid, PlayedAt game, params IReadOnlyList<(QuestDeed Deed, int Times)> deeds);

/// <summary>Counts sixes, captures and pawns as they happen, and tells players how far that has brought them.</summary>
public sealed class TableDeeds(CountDeeds count) : TableFeature
{
    private PlayedAt game_;

    /// <summary>Notes how many play. Players who leave before the end don't change that.</summary>
    public override void Begin(BaseSimulationRoom room) =>
        game_ = PlayedAt.Of(Kind) with { Size = Kind.Mode.ForPlayers(room.State.SeatedPlayers.Count) };

    public override void Follow(BaseSimulationRoom room, PlayedTurn turn)
    {
        // The computer earns nothing for whoever is away.
        if (turn.Player.AutoPlay || turn.Player.IsABot) return;
        var steps = turn.Moves.PawnProgressDetails;
        foreach (var packet in count(turn.Player.Pid, game_, (QuestDeed.Six, turn.Roll == 6 ? 1 : 0),
            (QuestDeed.Capture, turn.Moves.CapturedPieces.Count),
            (QuestDeed.Home, steps.Count(step => room.IsHomeProgression(step.To))), (QuestDeed.Out, steps.Count(step => step.From == BoardPosition.InBase))))
            Tell(turn.Player.Pid, packet);
    }
}
