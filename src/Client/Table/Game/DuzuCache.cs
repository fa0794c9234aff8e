/*
 * Reads and writes of the chosen pawn colour go straight to one text cache entry.
 */
namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Pawn colour chosen before a game.</summary>
    public static string SelectedPawnColor { get => selectedPawnColor_.Value; set => selectedPawnColor_.Value = value; }
    private static readonly CacheValue<string> selectedPawnColor_ = Text("tw:t:selected_pawn_color");
}
