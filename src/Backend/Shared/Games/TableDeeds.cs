namespace Duzu.Backend.Games;

/// <summary>The game in which something was done; the default value is outside games.</summary>
public readonly record struct PlayedAt(RuleType Rule, GameType Type, long Bet)
{
    /// <summary>How many play, and whether in teams: friends do it at tables of their own.</summary>
    public GameType Size { get; init; } = Type;

    public static PlayedAt Of(TableKind kind) => new(kind.Rule, kind.Type, kind.Bet);
    public static PlayedAt Of(GameResult game) => new(game.Rule, game.Type, game.Bet) { Size = game.Size };

    /// <summary>Whether it counts for a task that wants such games; none and 0 want nothing.</summary>
    public bool Suits(RuleType rule, GameType type, long bet) =>
        (rule == RuleType.NONE || rule == Rule) && (type == GameType.NONE || type == Type || type == Size) && Bet >= bet;
}

/// <summary>Counts for tasks what a player has done. Gives what the player is told of those that have come further.</summary>
public delegate IReadOnlyList<InGamePacket> CountDeeds(string pid, PlayedAt game, params IReadOnlyList<(QuestDeed Deed, int Times)> deeds);

/// <summary>Counts sixes, captures and pawns as they happen, and tells players how far that has brought them.</summary>
public sealed class TableDeeds(CountDeeds count) : TableFeature
{
    private PlayedAt game_;

    /// <summary>Looks who plays. Whoever leaves before the end changes nothing of it.</summary>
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
