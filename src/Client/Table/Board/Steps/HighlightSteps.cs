/*
 * Shows a player what can be moved and where it would land. ActionPawnHighlight makes pawns
 * tappable, marks their way and rearranges shared cells; ActionDisableAllPawns takes back the
 * tapping and the marks. Separately, ActionTileHighlight lights the cells that given rolls would
 * reach and notes them in GameController.HighlightingCells, from which ActionStopTileHighlight
 * later puts them out.
 */
using System.Numerics;

namespace Duzu;

/// <summary>Makes the pawns that may move tappable, and brings each to the front of the cell it shares.</summary>
public sealed class ActionPawnHighlight : BoardAction
{
    /// <summary>
    /// The seat that has the choice. The pawns in the list carry their own UserIndex, which is
    /// looked up separately.
    /// </summary>
    private int Index_;
    private List<PawnIdentifier> pawnIdxList_ = [];

    public static ActionPawnHighlight Create(int index, List<PawnIdentifier> pawnIdx) => new() { Index_ = index, pawnIdxList_ = pawnIdx };

    public override bool IsQueueable() => true;
    public override bool IsExecutable() => HasBoard;
    protected override bool EndsWithReset => true;

    public override void Start()
    {
        // The seat may be empty by the time the step runs; it then ends without showing anything.
        if (Game is not { } game || game.GetPlayerByIndex(Index_) == null)
        {
            OnComplete();
            return;
        }
        // At a shared device everybody is shown the own choice; elsewhere only the player who has it.
        var isShown = GameController.Instance.IsPlayedHere(game.CurrentIndex);
        var cells = new HashSet<int>();
        foreach (var identifier in pawnIdxList_)
        {
            if (game.GetPlayerByIndex(identifier.UserIndex) is not { } player) continue;
            if (Pawns!.GetPawnById(identifier) is not { } pawn)
            {
                TWLogger.Log($"ActionPawnHighlight pawn null first index: {Index_} pawnId: {identifier.PawnId}");
                continue;
            }
            var cellIndex = player.GetCellIndex(identifier.PawnId);
            // Of several listed pawns on one cell only the first is offered: if pawns 0 and 2
            // share cell 14, pawn 2 is skipped. Negative indexes do not count as a shared cell.
            if (cellIndex >= 0 && cells.Contains(cellIndex)) continue;
            if (isShown)
            {
                Pawns.ActivatePawns(identifier.UserIndex, identifier.PawnId);
                ShowWay(game, player, identifier.PawnId);
            }
            cells.Add(cellIndex);
            // Done outside the isShown check, so the stack is rearranged for onlookers too.
            if (pawn.cell_ is { } cell) BringToFront(pawn, cell);
        }
        if (GameController.Instance.IsPlayedHere(Index_))
        {
            Play(SOUNDS.PAWN_HIGILIGHT);
            PersistentComponent!.InGameHudComponent.ShowHint("CHOOSE_PAWN_TOKEN");
        }
        if (Index_ == MyIndex) Run(ActionUpdatePowerupFtueForPawnHighlight.Create(pawnIdxList_));
        OnComplete();
    }

    private void ShowWay(Game game, GamePlayer player, int pawnId)
    {
        // The steps come from the dice of the seat that chooses, not from the pawn's owner. With
        // no dice dealt there is no way to mark.
        if (game.GetPlayerByIndex(Index_) is not { DiceDealt: > 0 and var steps }) return;
        var colour = PlayerColours.NameOf(GameController.Instance.GetColorOfPlayer(player.Index, true));
        Board!.LandingMarks.Add(Board.CurrentBoard!.GetWay(player, pawnId, steps), colour);
    }

    private static void BringToFront(Pawn pawn, DuzuCell cell)
    {
        var count = cell.pawns_.Count;
        // A lone pawn, or a crowd of more than seven, keeps its places and only changes depth: the
        // chosen pawn gets the cell's own Z, the others one more, which puts them behind.
        if (count is < 2 or > 7)
        {
            foreach (var other in cell.pawns_) other.Frame.Z = cell.GlobalZ + (other == pawn ? 0 : 1);
            return;
        }
        var (size, factor, n) = (cell.Frame.Size, PawnStacks.SizeFactor, 0);
        foreach (var other in cell.pawns_)
        {
            // n goes up only for the other pawns, so they are numbered without a gap wherever the
            // chosen one is in the list. With A, P, B and P chosen, A gets 0 and B gets 1.
            var (x, y, scale, depth) = other == pawn ? (.125f * size.X, -PawnStacks.Shift, count > 3 ? .7f : .8f, 0) : Behind(count, n++, size);
            other.Place(cell.Frame.ToWorld(new(x, y)), factor * scale);
            other.Frame.Z = cell.GlobalZ + depth;
        }
    }

    /// <summary>The place, scale and depth of pawn <paramref name="n"/> behind the front one, on a cell with <paramref name="count"/> pawns.</summary>
    private static (float X, float Y, float Scale, int Depth) Behind(int count, int n, Vector2 size)
    {
        // Offsets are fractions of the cell: with four pawns on a cell of 80 by 80, n = 0 stands
        // at (-28, 20). The order of the cases matters, since those with an open count are meant
        // for four or more and must come after 2 and 3. A smaller depth lies nearer the front, so
        // the lower pawns cover the upper ones.
        var (x, y, scale, depth) = (count, n) switch
        {
            (2, _) => (-.3f, .2f, .4f, 10),
            (3, 0) => (0, .4f, .4f, 10),
            (3, _) => (-.3f, .15f, .4f, 10),
            (_, 0) => (-.35f, .25f, .3f, 10),
            (_, 1) => (0, .25f, .3f, 10),
            (_, 2) => (-.35f, -.25f, .3f, 8),
            (_, 3) => (-.35f, 0, .3f, 9),
            (6 or 7, 4) => (.25f, .25f, .3f, 10),
            (6 or 7, _) => (-.1f, 0, .3f, 9),
            _ => (0f, 0f, .3f, 0),
        };
        return (x * size.X, y * size.Y, scale, depth);
    }
}

/// <summary>
/// Disables the pawns of one seat, but clears the landing marks of the whole board.
/// </summary>
public sealed class ActionDisableAllPawns : BoardAction
{
    private int userIndex_;

    public static ActionDisableAllPawns Create(int userIndex) => new() { userIndex_ = userIndex };

    public override void Start()
    {
        Pawns?.DisablePawns(userIndex_);
        Board?.LandingMarks.Clear();
    }
}

/// <summary>Lights the cells that the player's pawns would reach with the given rolls.</summary>
public sealed class ActionTileHighlight : BoardAction
{
    private List<int> diceRollVals_ = [];

    public static ActionTileHighlight Create(List<int> diceVals) => new() { diceRollVals_ = diceVals };

    public override bool IsExecutable() => HasBoard;

    public override void Start()
    {
        // A lesson is about certain pawns.
        var lesson = PersistentComponent!.PowerupFtue.IsActive() ? Game?.PowerupHighlight?.ContextualFtue?.PlayerPawnId : null;
        var cells = LocalSimulationQueryResolver.GetPowerupHelpQuery(MyIndex, lesson);
        // A roll without an entry adds nothing, and targets without a cell are dropped before
        // anything is lit.
        foreach (var target in diceRollVals_.SelectMany(value => cells.GetValueOrDefault(value) ?? [])
            .Where(target => target.CellId != BaseSimulationRoom.NoCell))
        {
            // Noted so that ActionStopTileHighlight finds the same cell again by its id and owner.
            GameController.Instance.HighlightingCells.Add(target);
            Board!.GetBoardCell(target.CellId, target.UserIndex, 0)?.StartHighlightAnimation(ConstantsDuzu.PREVIEW_RED);
        }
    }
}

public sealed class ActionStopTileHighlight : BoardAction
{
    public static ActionStopTileHighlight Create() => new();

    public override bool IsExecutable() => HasBoard;

    public override void Start()
    {
        foreach (var cell in GameController.Instance.HighlightingCells) Board!.GetBoardCell(cell.CellId, cell.UserIndex, 0)?.StopHighlightAnimation();
        // Cleared only after the loop, which needs the list to find the cells it must put out.
        GameController.Instance.HighlightingCells.Clear();
    }
}
