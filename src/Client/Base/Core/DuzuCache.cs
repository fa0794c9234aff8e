namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Whether a game-data dump was uploaded.</summary>
    public static bool GameDataDump { get => gameDataDump_.Value; set => gameDataDump_.Value = value; }
    private static readonly CacheValue<bool> gameDataDump_ = Flag(PerPlayer("tw:t:game_data_dump_v4_"));

    /// <summary>Where the player last had the window; null before the first time.</summary>
    public static WindowPlace? WindowPlace { get => windowPlace_.Value; set => windowPlace_.Value = value; }
    private static readonly CacheValue<WindowPlace?> windowPlace_ = Record<WindowPlace>("duzu:window");
}
