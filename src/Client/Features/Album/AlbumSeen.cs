namespace Duzu;

/// <summary>What the player has seen of an album on this device.</summary>
public sealed class AlbumSeen
{
    /// <summary>Which one.</summary>
    public string album = "";
    public List<string> cards = [];
    /// <summary>How far the bars stood, of the album and of its pages.</summary>
    public int points;
    public Dictionary<string, int> pages = [];
    public bool intro;
    /// <summary>Stickers in it, and in the one before until its end has been told.</summary>
    public int found, foundBefore;
}

public static partial class DuzuCache
{
    public static AlbumSeen? AlbumSeen { get => albumSeen_.Value; set => albumSeen_.Value = value; }
    private static readonly CacheValue<AlbumSeen?> albumSeen_ = Record<AlbumSeen>(PerPlayer("tw:t:album_seen"));
}
