/*
 * Turns a press into a click on one pawn. OnPointerDown passes the position to processClick, which
 * looks for a pawn with Nearest, counts the press and calls the pawn's OnPawnClicked. ShapeAt runs
 * the same search to choose the pointer's shape, without clicking.
 */
using System.Numerics;

namespace Duzu;

/// <summary>The board under the finger: a press chooses the nearest pawn that may move.</summary>
public sealed class PawnContainer : Component, IPointerDown, IPointerHover
{
    private bool _handlingClick;

    public void OnPointerDown(Touch touch) => processClick(touch.Position);

    public PointerShape ShapeAt(Vector2 world) =>
        ActionController.Instance.componentHolder_ is { } holder && GameController.Instance.Game is { } game && Nearest(holder, game, world) != null
            ? PointerShape.Hand
            : PointerShape.Arrow;

    public void processClick(Vector2 world)
    {
        if (_handlingClick || ActionController.Instance.componentHolder_ is not { } holder || GameController.Instance.Game is not { } game) return;
        // The popup lets presses through to the board.
        if (PopupController.Instance.IsActive(POPUPS.TABLE_INFO_POPUP)) return;
        // A call that comes back here while a click is being handled is dropped; the finally
        // clears the flag even when the handling throws.
        _handlingClick = true;
        try
        {
            if (Nearest(holder, game, world) is not { } pawn) return;
            TW.StatsController.CountV2("pawn", 1, "pressed", game.RoomId, game.InstanceId);
            pawn.OnPawnClicked();
        }
        finally { _handlingClick = false; }
    }

    private static Pawn? Nearest(ComponentHolder holder, Game game, Vector2 world)
    {
        // Online, no pawn is found outside the own turn; offline the turn isn't checked, and
        // isActive decides.
        if (game.CurrentIndex != game.MyIndex && !GameController.Instance.IsOffline()) return null;
        Pawn? nearest = null;
        var least = float.MaxValue;
        foreach (var player in game.SeatedPlayers)
            foreach (var (pawnId, cellIndex) in player.PawnPos)
            {
                if (holder.PawnManager.GetPawnById(player.Index, pawnId) is not { isActive: true } pawn) continue;
                if (holder.boardComponent.GetBoardCell(cellIndex, player.Index, pawnId) is not { } cell) continue;
                var distance = cell.GetDistance(world);
                // A distance equal to the threshold still counts. Of two pawns equally near, as on
                // one cell, the first found stays.
                if (distance > cell.GetTouchThreshold() || distance >= least) continue;
                (nearest, least) = (pawn, distance);
            }
        return nearest;
    }
}
