/*
 * Builds diagnostic text from the live room. GetDebugState joins the players' part and the turn
 * machine's part, while GetMyState describes one player; both draw on DescribePawns and
 * DescribeTurn, so a change there shows in either.
 */
namespace Duzu;

// The room in one line, for reports of errors. Whoever searches the reports relies on the labels as they are.
public abstract partial class BaseSimulationRoom
{
    public string GetDebugState() => $" {GetDebugPlayerState()} {GetDebugKelsaState()} ";

    public string GetDebugKelsaState() => $" currentKelssa {CurrentKelsa?.GetKelsaName()} gamstate {State.GameStateEnum} ";

    public string GetDebugPlayerState()
    {
        var players = "";
        foreach (var player in State.SeatedPlayers)
            players += $" |pid - {player.Index} index {player.Index} pawn -{DescribePawns(player)} "
                + $" meta {DescribeTurn(player, $"{player.DebugDiceValue}_{player.DebugRerollValue}")}| ";
        return $"playersState state {players} ";
    }

    /// <param name="pid">Whose seat it is about.</param>
    public string GetMyState(string pid)
    {
        var seated = new List<string>();
        foreach (var player in State.SeatedPlayers)
        {
            // A match ends the search at once, so the ids gathered so far are used only when
            // nobody matches. Somebody in the room without a seat ends up there too.
            if (player.Pid == pid) return $"{DescribePawns(player)} {DescribeTurn(player, $"{player.DebugDiceValue}")}";
            seated.Add(player.Pid);
        }
        return $" not in seated players  {string.Join(',', seated)}";
    }

    /// <summary>
    /// The caller formats the debug values: the room report gives roll and reroll, GetMyState the
    /// roll alone.
    /// </summary>
    private static string DescribeTurn(LocalGamePlayer player, string debugValues) =>
        $"in roll {player.NumberOfDiceRolls == 0}  queued turn count {player.QueuedTurnsCount} "
        + $"dicerollValue {player.PrevDiceRollValue} debugValues ({debugValues}) "
        + $"sixeRolledCount {player.SixRolledCount} powerupCount {player.PowerupCount} turnCount{player.TurnCount} ";

    private string DescribePawns(LocalGamePlayer player)
    {
        var positions = string.Concat(player.PawnPos.Select(pawn => $" ({pawn.Key} {pawn.Value}) "));
        var states = player.PawnPos.GroupBy(pawn => GetPawnState(pawn.Value))
            .Select(state => $" ({state.Key} {string.Join("_", state.Select(pawn => pawn.Key))}) ");
        // Highlights make sense only for the seat on turn while a pawn must be chosen; otherwise
        // the list stays empty. GeneratePawnHighlightMeta also counts highlights, so asking for a
        // report then can add to the statistics.
        var highlights = CurrentKelsa is UserInputKelsa && State.GameStateEnum == GameStateEnum.WAITING_FOR_PAWN_MOVEMENT_ACTION
            && player.Index == State.CurrentIndex
            ? GeneratePawnHighlightMeta(player)
                .Select(value => $" higghlight dice value ({value.Key} {string.Join("_", value.Value.Select(pawn => pawn.PawnId))}) ")
            : [];
        return $" pawnPos {positions} pawnStateMap {string.Concat(states)} pawnHighlight {string.Concat(highlights)}";
    }
}
