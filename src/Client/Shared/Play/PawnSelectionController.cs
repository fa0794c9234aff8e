/*
 * Keeps the player's pawn colour in DuzuCache by name, and translates between names and colours
 * through one table; views change it here and follow the news to stay in step.
 */
using SkiaSharp;

namespace Duzu;

/// <summary>The colour that the player likes to play with.</summary>
public sealed class PawnSelectionController : AbstractController<PawnSelectionController>
{
    public const string RED = "red", GREEN = "green", BLUE = "blue", YELLOW = "yellow";

    /// <summary>
    /// Red must stay last: both lookups fall back to the last entry.
    /// </summary>
    private static readonly (string Name, SKColor Color)[] colors_ =
        [(GREEN, new(0, 255, 0)), (BLUE, new(0, 0, 255)), (YELLOW, new(255, 235, 4)), (RED, new(255, 0, 0))];

    public News<SKColor> OnPawnColorChanged { get; } = new();

    public string SelectedPawnColorName
    {
        get
        {
            // With nothing saved yet, the first read stores red.
            if (DuzuCache.SelectedPawnColor.Length == 0) DuzuCache.SelectedPawnColor = RED;
            return DuzuCache.SelectedPawnColor;
        }
    }

    public SKColor SelectedPawnColor => ToColor(SelectedPawnColorName);

    public void SetPawnColor(SKColor pawnColor)
    {
        var name = ToName(pawnColor);
        if (DuzuCache.SelectedPawnColor == name) return;
        DuzuCache.SelectedPawnColor = name;
        // Told only after saving, so listeners that read SelectedPawnColor get the new one.
        OnPawnColorChanged.Tell(pawnColor);
    }

    public static SKColor ToColor(string colorName) => colors_.FirstOrDefault(color => color.Name == colorName, colors_[^1]).Color;
    /// <summary>
    /// Only exact matches count: (0, 254, 0) isn't green and gives "red".
    /// </summary>
    public static string ToName(SKColor pawnColor) => colors_.FirstOrDefault(color => color.Color == pawnColor, colors_[^1]).Name;
}
