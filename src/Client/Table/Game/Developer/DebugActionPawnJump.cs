/*
 * Plays one hop as a queueable board action, so that several run in a row make a path; each
 * completes only after its pawn has landed.
 */
namespace Duzu;

/// <summary>For developers: a pawn that is in no game hops from one cell to another.</summary>
public sealed class DebugActionPawnJump : BoardAction
{
    private Pawn pawn_ = null!;
    private DuzuCell final_ = null!, current_ = null!;

    public static DebugActionPawnJump Create(Pawn testPawn, DuzuCell finalCell, DuzuCell currentCell) => new()
    {
        pawn_ = testPawn, final_ = finalCell, current_ = currentCell,
    };

    public override bool IsQueueable() => true;
    /// <summary>
    /// The pawn is a copy that can be destroyed while hops still wait for their turn.
    /// </summary>
    public override bool IsExecutable() => HasBoard && pawn_.Exists();
    protected override bool EndsWithReset => true;

    public override void Start()
    {
        pawn_.TakeOff(false);
        pawn_.Hop(current_.Frame.Position, final_.Frame.Position, 1).OnComplete(() =>
        {
            pawn_.Land();
            OnComplete();
        });
    }
}
