using Engine;

namespace Duzu.Backend.Games;

/// <summary>What a roll or a move has come to.</summary>
/// <param name="Player">Whose turn it is.</param>
/// <param name="Roll">0 when the die was thrown before.</param>
/// <param name="Moves">The pawns that have moved with it.</param>
/// <param name="IsOver">Somebody else is next.</param>
public readonly record struct PlayedTurn(LocalGamePlayer Player, int Roll, TurnMetaData Moves, bool IsOver);

/// <summary>
/// A feature's part in the games at one table (<see cref="Feature.JoinTable"/>). What it tells a player travels with the table's own messages,
/// to the client's feature of that key.
/// </summary>
public abstract class TableFeature
{
    public abstract string Key { get; }

    /// <summary>For whoever comes, or comes back.</summary>
    /// <param name="pid">The player.</param>
    /// <param name="said">What the client's feature has said when it came.</param>
    public abstract JSONNode Describe(string pid, JSONNode said);

    /// <summary>A game begins; at the same table another one may follow. Before its players are told.</summary>
    public virtual void Begin(BaseSimulationRoom room) { }
    public abstract JSONNode Start(string pid);

    public abstract IEnumerable<(string Pid, JSONNode Told)> Follow(BaseSimulationRoom room, PlayedTurn turn);

    /// <summary>The player's game is over, and what it changes has happened. Null for nothing to say.</summary>
    public virtual JSONNode? Settle(string pid) => null;

    /// <summary>The player has gone for good.</summary>
    public virtual void Leave(string pid) { }
    /// <summary>So have all, and the table is no more.</summary>
    public virtual void Close() { }
}
