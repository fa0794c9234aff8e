namespace Duzu.Backend.Games;

/// <summary>
/// A player's place at a table, from the moment it is promised. A player has one: another one takes its place, and giving
/// up an old one never touches the new.
/// </summary>
public sealed class Reservation(GameTable table, string pid)
{
    public GameTable Table => table;
    public string Pid => pid;
    /// <summary>Whether the game is decided for the player, though others may play on: there is nothing to come back for.</summary>
    internal volatile bool IsDecided;

    /// <summary>Gives up the place, as the player is elsewhere now. The table hears of it in its own time, also when they are still on the way to it.</summary>
    internal void GiveUp() => table.Post(() => table.GiveUp(this));
}
