namespace Duzu.Backend.Games;

/// <summary>
/// A player's place at a table, from the moment it is promised. A player has only one: a new reservation replaces the old one, and giving up the old one never
/// touches the new.
/// </summary>
public sealed class Reservation(GameTable table, string pid)
{
    public GameTable Table => table;
    public string Pid => pid;
    /// <summary>Whether the game is decided for the player, though others may play on: there is nothing to come back for.</summary>
    internal volatile bool IsDecided;

    /// <summary>
    /// Gives up the place, as the player has taken another one. The table does so on its own thread, also when the player hasn't arrived there yet.
    /// </summary>
    internal void GiveUp() => table.Post(() => table.GiveUp(this));
}
