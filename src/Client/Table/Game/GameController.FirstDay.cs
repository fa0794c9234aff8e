/*
 * Turns the player's own moves in a turn message into progress events, tagged with the room's id
 * or "" without a game.
 */
namespace Duzu;

// How far a new player gets in the first game.
public sealed partial class GameController
{
    private void LogFirstDay(string counter, string family, DZeroStatEvent? step) =>
        DuzuDZeroStatsController.LogEvent(counter, family, Game?.RoomId ?? "", step);

    /// <summary>
    /// Keeps no memory of earlier moves, so each own turn that moves a pawn logs again.
    /// </summary>
    private void LogFirstMoves(TurnAckPacket packet)
    {
        if (packet.Index != MyIndex || packet.PawnProgressArray.Count == 0) return;
        LogFirstDay("game_pawn_move", "first_pawn_move", DZeroStatEvent.FirstTokenMove);
        // Needs a current rule, which decides what counts as home; two pawns arriving in one turn
        // log once.
        if (packet.PawnProgressArray.Exists(move => currentRule!.HasReachedHome(move.FinalPos)))
            LogFirstDay("game_pawn_move", "first_pawn_home", DZeroStatEvent.FirstTokenHome);
        if (packet.CaptureInfoArray.Count > 0) LogFirstDay("game_pawn_move", "first_pawn_kill", DZeroStatEvent.FirstTokenKill);
    }
}
