namespace Duzu.Backend.Games;

// What newcomers find on the board.
public sealed partial class TableMessenger
{
    /// <summary>
    /// Explains the board. In their first game the power-ups wait where a player's first pawn comes out. In the second the first star on their way explains
    /// itself.
    /// </summary>
    private void AddIntro(LocalGamePlayer player, BootCollectPacket packet)
    {
        var games = table.Kind is { IsTutorial: false, Rule: RuleType.CLASSIC } ? table.GamesBefore(player) : -1;
        packet.PowerupTileCell = games == 0 ? Room.StartIndexes[player.Index] : -1;
        packet.SafeTileIntroCell = games == 1 ? Room.SafeIndexes[player.Index] : -1;
    }
}
