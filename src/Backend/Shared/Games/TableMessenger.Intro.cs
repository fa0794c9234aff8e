namespace Duzu.Backend.Games;

// What newcomers find on the board.
public sealed partial class TableMessenger
{
    /// <summary>
    /// Marks the cells that explain something to newcomers. In their first game that is the one where their pawns come out, for power-ups; in the second one
    /// the first star on their way.
    /// </summary>
    private void AddIntro(LocalGamePlayer player, BootCollectPacket packet)
    {
        var games = table.Kind is { IsTutorial: false, Rule: RuleType.CLASSIC } ? table.GamesBefore(player) : -1;
        packet.PowerupTileCell = games == 0 ? Room.StartIndexes[player.Index] : -1;
        packet.SafeTileIntroCell = games == 1 ? Room.SafeIndexes[player.Index] : -1;
    }
}
