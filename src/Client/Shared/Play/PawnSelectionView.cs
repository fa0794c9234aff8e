using SkiaSharp;

namespace Duzu;

/// <summary>
/// Four buttons for the colour of the player's pawns. By itself it shows and changes the colour that the player likes;
/// a popup with a choice of its own listens to <see cref="PawnPicked"/> and says what is chosen.
/// </summary>
public sealed class PawnSelectionView : Component
{
    [Bound] private BasePawnSelection greenPawns = null!;
    [Bound] private BasePawnSelection bluePawns = null!;
    [Bound] private BasePawnSelection yellowPawns = null!;
    [Bound] private BasePawnSelection redPawns = null!;

    public event Action<SKColor>? PawnPicked;

    private (BasePawnSelection Pawn, string Color)[] Pawns =>
        [
            (greenPawns, PawnSelectionController.GREEN), (bluePawns, PawnSelectionController.BLUE),
            (yellowPawns, PawnSelectionController.YELLOW), (redPawns, PawnSelectionController.RED),
        ];

    private void RedPawnButton() => Pick(PawnSelectionController.ToColor(PawnSelectionController.RED));
    private void GreenPawnButton() => Pick(PawnSelectionController.ToColor(PawnSelectionController.GREEN));
    private void BluePawnButton() => Pick(PawnSelectionController.ToColor(PawnSelectionController.BLUE));
    private void YellowPawnButton() => Pick(PawnSelectionController.ToColor(PawnSelectionController.YELLOW));

    protected override void OnEnabled()
    {
        Follow(PawnSelectionController.Instance.OnPawnColorChanged, Apply);
        Refresh();
    }

    public void Refresh() => Apply(PawnSelectionController.Instance.SelectedPawnColor);

    public void Pick(SKColor pawnColor)
    {
        SoundManager.Instance.PlayClickSound();
        PawnSelectionController.Instance.SetPawnColor(pawnColor);
        Apply(pawnColor);
        PawnPicked?.Invoke(pawnColor);
    }

    public void Apply(SKColor pawnColor)
    {
        var name = PawnSelectionController.ToName(pawnColor);
        foreach (var (pawn, color) in Pawns)
            if (color == name) pawn.Selected();
            else pawn.UnSelected();
    }
}
