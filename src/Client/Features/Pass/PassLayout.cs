namespace Duzu;

/// <summary>
/// Arranges the tracks of the pass. They stand beside each other, and the tiers go down; in a broad window they lie below each other, and the tiers go to the
/// right.
/// </summary>
public sealed class PassLayout : Component
{
    private const float Margin = 48, Gap = 23, Column = 136, TracksTop = 660, HeadHeight = 176;
    private const float BroadTop = 312, BroadFoot = 198, BroadGap = 14, HeadWidth = 302;

    [Bound] private Looks Broad = null!;

    [Bound] public Picture EventImageNode = null!;
    [Bound] public Button CollectButton = null!, NextMileStoneLayer = null!;
    /// <summary>The tracks in the order of <see cref="SEASONREWARDS"/>.</summary>
    [Bound] public PassTrack[] Track = null!;

    public bool IsBroad { get; private set; }
    /// <summary>Told when the tiers go the other way, because the window has become broad, or is no longer.</summary>
    public News Turned { get; } = new();

    protected override void OnCreated() => Arrange();
    protected override void OnRectChanged() => Arrange();

    /// <summary>Shows the shortcut, which has a column of its own beside the tiers, or hides it.</summary>
    public void ShowShortcut(bool isShown)
    {
        NextMileStoneLayer.Object.SetActive(isShown);
        Broad.Set("shortcut", isShown);
    }

    /// <summary>Places the tracks, of which there may be two or three.</summary>
    public void Arrange()
    {
        var wasBroad = IsBroad;
        IsBroad = PopupLayer.IsBroad(Frame.Size);
        var (tracks, width, height) = (Track.Where(track => track.Object.ActiveSelf).ToArray(), Frame.Width, Frame.Height);
        var (left, breadth) = ((width - Stage.CanvasWidth) / 2 + Margin + Column, (Stage.CanvasWidth - 2 * Margin - Column + Gap) / tracks.Length);
        var pitch = (height - BroadTop - BroadFoot) / tracks.Length;
        foreach (var (i, track) in tracks.Index())
        {
            if (IsBroad) track.Frame.Put(Margin, BroadTop + i * pitch, width - Margin, pitch - BroadGap);
            else track.Frame.Put(left + i * breadth, TracksTop, breadth - Gap, height - TracksTop);
            track.Arrange(IsBroad, IsBroad ? HeadWidth : breadth - Gap, IsBroad ? pitch - BroadGap : HeadHeight);
        }
        if (IsBroad != wasBroad) Turned.Tell();
    }
}
