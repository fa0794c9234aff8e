namespace Duzu;

// What is counted to find out why somebody is missing at a table, or can't go on.
public sealed partial class Game
{
    private void CountSeats(string change, string seats, string pids) => TW.StatsController.CountV2("debug", 1, "gp_change", change, seats, pids, InstanceId);

    private void CountAllSeats()
    {
        CountSeats("IPD", string.Concat(PlayersList.Select(player => $"{player.Index}_")),
            string.Concat(PlayersList.Select(player => $"{Utils.EndSubstring(player.Pid, 3)}_")));
        if (RuleType == RuleType.RUSH)
            foreach (var player in PlayersList) DebugAndLogError(player);
    }

    /// <summary>Reports a pawn in a base, where Rush has none.</summary>
    private void DebugAndLogError(GamePlayer player)
    {
        if (player.PawnPos.Count == 0 && player.Index >= 0) Count("pawn_count_error", "");
        foreach (var (pawn, cell) in player.PawnPos)
        {
            if (cell != BoardPosition.InBase) continue;
            Count("cell_error", $"{pawn}");
            return;
        }

        void Count(string error, string pawn) => TW.StatsController.CountV2("debug", 1, "pawn_id_error_game", error, pawn, "", InstanceId);
    }

    /// <summary>The players for statistics: the given seat, then for each of the four seats the number of rolls for which pawns are marked.</summary>
    public string GetPlayersForStats(int seat) =>
        $"{seat}_" + string.Concat(gamePlayers_.Select(player => player == null ? "nul_" : $"{player.PawnHighlightMap.Count}_"));
}
