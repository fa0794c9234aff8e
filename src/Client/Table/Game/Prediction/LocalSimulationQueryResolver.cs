namespace Duzu;

/// <summary>Tells ahead what a roll could bring, without asking the server.</summary>
public static class LocalSimulationQueryResolver
{
    private static readonly int[] k_powerupHelpMoveValues = [1, 2, 3, 4, 5, 6];

    /// <summary>The cells where a seat's pawns would land with each value; nothing when no online game is played.</summary>
    /// <param name="index">The seat.</param>
    /// <param name="pawnIds">The pawns that are asked for; null for all.</param>
    public static Dictionary<int, List<CellIdentifier>> GetPowerupHelpQuery(int index, IReadOnlyCollection<int>? pawnIds = null) =>
        GameController.Instance.Game is { IsOfflineGame: false } game && game.IsActive() && game.GetPlayerByIndex(index) is { } player
            ? new LocalSimulationHandler(game, player, _ => { }).Ask(k_powerupHelpMoveValues, pawnIds)
            : [];
}
