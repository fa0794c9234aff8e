/*
 * Places the parts of the leaderboard popup, with one arrangement for upright windows and one for
 * broad ones. Arrange runs on creation and again when the rectangle changes, and hands both
 * methods to PopupLayer.Arrange. They share PutButtons, PutPodium and PutScene, and work out each
 * position from the window's size. The tabs, the event text and the share button change some of
 * the places and widths.
 */
namespace Duzu;

// Upright the list stands below the podium; in a broad window beside it.
public sealed partial class LeaguesLeaderBoardPopup
{
    private const float Margin = 48, ButtonHeight = 176, PodiumWidth = 1024, PodiumHeight = 700, Gap = 24, ShareWidth = 280;

    [Bound] private Picture Scene = null!;
    [Bound] private Frame Plate = null!, Clock = null!, Podium = null!, Sheet = null!, PlayButton = null!;

    /// <summary>There are other boards beside the league: their names stand on top, and the badges in the title's place.</summary>
    [Bound(Optional = true)] private Frame? Tabs = null;

    protected override void OnCreated()
    {
        _ftueGenericSequence.SequenceCompleted += OnFtueSeqCompleted;
        Arrange();
    }

    protected override void OnRectChanged() => Arrange();

    /// <summary>
    /// The plate gives way only when there are tabs and the league is the chosen board. Before the
    /// first board shown_ is null, so the plate stands.
    /// </summary>
    private bool HasPlate => Tabs == null || shown_ is not LeaguesPopup;

    private void Arrange()
    {
        Plate.Object.SetActive(HasPlate);
        PopupLayer.Arrange(Frame, Margin, ArrangeUpright, ArrangeBroad);
    }

    private void ArrangeUpright(float left, float width, float height)
    {
        PutScene(Stage.CanvasWidth, 0);
        Tabs?.Put(left + 132, 44, width - 264, 128);
        Strip.Frame.Put(left + 132, HasPlate ? 44 : 212, width - 264, 128);
        Plate.Put(left + width / 2 - 360, 204, 720, 144);
        Flag.Frame.Put(left + width / 2 - 384, 204, 192, 132);
        var clock = EventType.Object.ActiveSelf ? 760 : 520;
        Clock.Put(left + (width - clock) / 2, 366, clock, 76);
        RankingPointsTooltip.Frame.Put(left, 366, 124, 76);
        Booster.Frame.Put(left + width - 190, 350, 190, 108);
        PutPodium(left + width / 2, 1148, 1);
        var foot = height - 62 - ButtonHeight;
        PutButtons(left, foot, width);
        // The list fills what is left above the buttons: at a height of 1920 the foot is 1682 and
        // the list 520 high. It begins 22 above the podium's foot.
        Sheet.Put(left, 1126, width, foot - 36 - 1126);
    }

    private void ArrangeBroad(float width, float height)
    {
        PutScene(width, -.3f * width);
        var (side, top) = (1000f, 36f);
        var (left, foot, middle) = (width - Margin - side, height - 36 - ButtonHeight, (width - Margin - side) / 2);
        // The buttons are at most about 799 wide, and narrower where the space beside the list is
        // short: a width of 1920 gives left 872 and play 776.
        var play = Math.Min(left - 2 * Margin, PodiumWidth * .78f);
        Tabs?.Put(left, top, side - 144, 128);
        if (HasPlate) Strip.Frame.Put(left, top, side - 144, 128);
        else Strip.Frame.Put(160, top, 640, 128);
        Sheet.Put(left, 196, side, height - 36 - 196);
        PutButtons(middle - play / 2, foot, play);
        Plate.Put(176, top, 590, 118);
        Flag.Frame.Put(160, top - 8, 172, 118);
        RankingPointsTooltip.Frame.Put(32, 178, 124, 76);
        Clock.Put(176, 178, EventType.Object.ActiveSelf ? 590 : 380, 76);
        Booster.Frame.Put(576, 164, 190, 108);
        PutPodium(middle, foot - Gap, .72f);
    }

    private void PutButtons(float left, float top, float width)
    {
        // A hidden share button leaves its room to the play button; a visible one takes 304 of the
        // width, gap included.
        var share = ShareButton.Object.ActiveSelf ? ShareWidth + Gap : 0;
        ShareButton.Frame.Put(left, top, ShareWidth, ButtonHeight);
        PlayButton.Put(left + share, top, width - share, ButtonHeight);
    }

    private void PutPodium(float middle, float foot, float scale)
    {
        Podium.Scale = new(scale);
        // The offsets use the scaled size, while the frame keeps its full one: at .72 the podium
        // counts as about 737 by 504.
        Podium.Put(middle - scale * PodiumWidth / 2, foot - scale * PodiumHeight, PodiumWidth, PodiumHeight);
    }

    private void PutScene(float width, float top)
    {
        // The height follows from the frame's present proportions, so repeated arranging doesn't
        // distort the picture.
        Scene.Frame.Size = new(width, width * Scene.Frame.Height / Scene.Frame.Width);
        Scene.Frame.AnchoredPosition = new(0, -top);
    }
}
