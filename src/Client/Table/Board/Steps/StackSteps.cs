using System.Numerics;

namespace Duzu;

/// <summary>How pawns share a cell, by their number.</summary>
public static class PawnStacks
{
    private const int Most = 12;
    /// <summary>How far pawns on one cell stand apart, in canvas units; the same on every board.</summary>
    public const float Shift = .1684f * Board.Unit;
    private const float LargeShift = .03368f * Board.Unit;

    private static bool IsLargeBoard => GameController.Instance.IsRush() || GameController.Instance.IsBolt();
    /// <summary>How much larger pawns are on boards with fewer and larger cells.</summary>
    public static float SizeFactor => IsLargeBoard ? 1.31f : 1;

    public static void Arrange(DuzuCell cell, float pawnScale = 1)
    {
        var size = cell.Frame.Size;
        // The places of a yard are as large on every board.
        var (factor, down) = IsLargeBoard && cell.index_ != BoardPosition.InBase ? (SizeFactor, LargeShift) : (1, 0);
        var count = cell.pawns_.Count;
        for (var i = 0; i < Math.Min(count, Most); i++)
        {
            var (place, scale, depth) = Slot(count, i, size);
            cell.pawns_[i].Place(cell.Frame.ToWorld(place - new Vector2(0, down)), factor * scale * pawnScale);
            cell.pawns_[i].Frame.Z = cell.GlobalZ + depth;
        }
    }

    /// <param name="count">How many pawns are on the cell.</param>
    /// <param name="slot">The number of the pawn among them.</param>
    /// <param name="size">The size of the cell.</param>
    /// <returns>The place from the cell's middle, the scale, and how far behind the front it stands.</returns>
    public static (Vector2 Place, float Scale, int Depth) Slot(int count, int slot, Vector2 size)
    {
        var (w, h) = (size.X, size.Y);
        // A broad, low cell has room beside each other only.
        if (count > 1 && w > 1.5f * h) return (new((slot - (count - 1) / 2f) * Math.Min(w / count, .36f * w), 0), count switch
        {
            2 or 3 => .7f,
            4 => .6f,
            _ => .45f,
        }, 0);
        return count switch
        {
            >= 2 and <= 5 => Square(),
            6 => (new[]
            {
                new Vector2(-.3f * w, .25f * h), new(.3f * w, -.25f * h), new(-.3f * w, -.25f * h), new(.3f * w, .25f * h),
                new(0, -.25f * h), new(0, .25f * h),
            }[slot],
                .45f, slot switch { 0 or 3 => 2, 4 or 5 => 1, _ => 0 }),
            7 => (new[]
            {
                new Vector2(-w / 6.2f, .25f * h), new(w / 6.2f, .25f * h), new(-w / 6 - Shift, 0), default, new(w / 6 + Shift, 0),
                new(-w / 6.2f, -.25f * h), new(w / 6.2f, -.25f * h),
            }[slot],
                .4f, slot < 2 ? 2 : slot < 5 ? 1 : 0),
            _ => (default, 1, 0),
        };

        (Vector2, float, int) Square()
        {
            var scale = count switch { 2 => .7f, 3 => .55f, _ => .5f };
            return slot switch
            {
                0 => (new(-w / 5.6f, .5f * h - Shift), scale, 2),
                1 => (new(w / 5.6f, -Shift), scale, 0),
                2 => (new(-w / 5.6f, -Shift), scale, 0),
                3 => (new(w / 5.6f, .5f * h - Shift), scale, 2),
                _ => (new(0, .25f * h - Shift), scale, 1),
            };
        }
    }
}

public sealed class ActionStackPawn : BoardAction
{
    private int CellIndex, UserIndex_ = -1, PawnIndex_ = -1;
    private bool isQueueable_ = true;

    public static ActionStackPawn Create(int cellIndex, bool isQueueable) => Create(cellIndex, -1, -1, isQueueable);
    public static ActionStackPawn Create(int cellIndex, int userIndex, int pawnIndex, bool isQueueable) =>
        new() { CellIndex = cellIndex, UserIndex_ = userIndex, PawnIndex_ = pawnIndex, isQueueable_ = isQueueable };

    public override bool IsQueueable() => isQueueable_;
    public override bool IsExecutable() => HasBoard;
    protected override bool EndsWithReset => true;

    public override void Start()
    {
        if (Game != null && (CellIndex != -1 || UserIndex_ != -1 || PawnIndex_ != -1))
        {
            if (Board!.GetBoardCell(CellIndex, UserIndex_, PawnIndex_) is { } cell) PawnStacks.Arrange(cell);
            else TWLogger.Log($"ActionStackPawn Cell null cell:  {CellIndex}  user: {UserIndex_}  pawn: {PawnIndex_}");
        }
        OnComplete();
    }
}

/// <summary>Arranges the pawns on every occupied cell of a seat, or of all.</summary>
public sealed class ActionStackAllPawn : BoardAction
{
    private int userIndex_ = -1;
    private bool isQueueable_ = true;

    public static ActionStackAllPawn Create() => new();
    public static ActionStackAllPawn Create(bool isQueueable) => new() { isQueueable_ = isQueueable };
    public static ActionStackAllPawn Create(int userIndex) => new() { userIndex_ = userIndex };

    public override bool IsQueueable() => isQueueable_;
    protected override bool EndsWithReset => true;

    public override void Start()
    {
        if (Game is { } game)
        {
            SelfQueue = true;
            var players = userIndex_ == -1
                ? game.SeatedPlayers.Where(player => player.IsActive())
                : game.SeatedPlayers.Where(player => player.Index == userIndex_);
            var cells = players.SelectMany(player => player.PawnPos.Select(pawn => (Cell: pawn.Value, Seat: pawn.Value == BoardPosition.Home
                ? player.Index
                : userIndex_)))
                .Where(place => place.Cell != BoardPosition.InBase).Distinct().ToArray();
            foreach (var (cell, seat) in cells) Run(ActionStackPawn.Create(cell, seat, -1, isQueueable_));
        }
        OnComplete();
    }
}
