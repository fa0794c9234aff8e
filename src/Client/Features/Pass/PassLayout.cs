namespace Duzu;

/// <summary>Upright the tiers go down, in a broad window they go to the right; the tracks go with them.</summary>
public sealed class PassLayout : Component
{
    private const float Margin = 48, Gap = 23;
    private const float Column = 136, TracksTop = 660, HeadHeight = 176, ButtonHeight = 176;
    private const float BroadTop = 200, LineHeight = 112, HeadWidth = 302, PanelHeight = 140, TrackGap = 14, Shortcut = 132, ShortcutColumn = Shortcut + 48;

    [Bound] private Frame Plate = null!, Clock = null!, Progress = null!, Foot = null!, Upright = null!, Broad = null!, Offer = null!;

    [Bound] public Picture EventImageNode = null!;
    [Bound] public Button CollectButton = null!, NextMileStoneLayer = null!;
    /// <summary>In the order of <see cref="SEASONREWARDS"/>.</summary>
    [Bound] public PassTrack[] Track = null!;

    public bool IsBroad { get; private set; }
    /// <summary>The tiers go the other way now.</summary>
    public News Turned { get; } = new();

    protected override void OnCreated() => Arrange();
    protected override void OnRectChanged() => Arrange();

    public void Arrange()
    {
        var wasBroad = IsBroad;
        IsBroad = PopupLayer.IsBroad(Frame.Size);
        Upright.Object.SetActive(!IsBroad);
        Broad.Object.SetActive(IsBroad);
        Foot.Object.SetActive(!IsBroad);
        var tracks = Track.Where(track => track.Object.ActiveSelf).ToArray();
        PopupLayer.Arrange(Frame, Margin, (left, width, height) => ArrangeUpright(left, width, height, tracks),
            (width, height) => ArrangeBroad(width, height, tracks));
        if (IsBroad != wasBroad) Turned.Tell();
    }

    private void ArrangeUpright(float left, float width, float height, PassTrack[] tracks)
    {
        PutScene(Stage.CanvasWidth, 0);
        Plate.Put(left + width / 2 - 360, 236, 720, 144);
        Offer.Put(left + width - Offer.Width, 190, Offer.Width, Offer.Height);
        Clock.Put(left + width / 2 - 200, 388, 400, 76);
        Progress.Put(left, 492, width, 144);
        var breadth = (width - Column + Gap) / tracks.Length - Gap;
        for (var i = 0; i < tracks.Length; i++)
        {
            tracks[i].Frame.Put(left + Column + i * (breadth + Gap), TracksTop, breadth, height - TracksTop);
            tracks[i].Arrange(false, breadth, HeadHeight);
        }
        Upright.Put(left, TracksTop + HeadHeight, width, height - TracksTop - HeadHeight);
        CollectButton.Frame.Put(left, height - ButtonHeight - 62, width, ButtonHeight);
        // On the line of the tiers, where it hides no reward.
        NextMileStoneLayer.Frame.Put(left + (Column - Gap - Shortcut) / 2, height - ButtonHeight - 62 - 190, Shortcut, 144);
    }

    private void ArrangeBroad(float width, float height, PassTrack[] tracks)
    {
        // The houses stay in sight above the tiers.
        PutScene(width, -.21f * width);
        Plate.Put(width / 2 - 360, 48, 720, 144);
        // Beside the button that explains the season.
        Offer.Put(width - 2 * Offer.Width - Margin, 44, Offer.Width, Offer.Height);
        Clock.Put(Margin, BroadTop + 18, HeadWidth - 10, 76);
        var (top, foot) = (BroadTop + LineHeight, height - 48 - PanelHeight);
        var pitch = (foot - 10 - top) / tracks.Length;
        for (var i = 0; i < tracks.Length; i++)
        {
            tracks[i].Frame.Put(Margin, top + i * pitch, width - Margin, pitch - TrackGap);
            tracks[i].Arrange(true, HeadWidth, pitch - TrackGap);
        }
        // The shortcut has a column of its own, as long as it's there.
        var beside = NextMileStoneLayer.Object.ActiveSelf ? ShortcutColumn : 0;
        Broad.Put(Margin + HeadWidth, BroadTop, width - Margin - HeadWidth - beside, foot - 10 - BroadTop);
        var half = (width - 2 * Margin - 24) / 2;
        Progress.Put(Margin, foot, half + 80, PanelHeight);
        CollectButton.Frame.Put(Margin + half + 104, foot, half - 80, PanelHeight);
        NextMileStoneLayer.Frame.Put(width - Shortcut - 20, (top + foot - 10) / 2 - 72, Shortcut, 144);
    }

    private void PutScene(float width, float top)
    {
        EventImageNode.Frame.Size = new(width, width * EventImageNode.Frame.Height / EventImageNode.Frame.Width);
        EventImageNode.Frame.AnchoredPosition = new(0, -top);
    }
}
