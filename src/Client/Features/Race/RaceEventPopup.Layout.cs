/*
 * Places the race popup's parts for an upright or a broad window; Arrange hands both layouts to
 * PopupLayer.Arrange. Each sets the heading parts from the top and the button and info from the
 * bottom, and PutRace gets the space that remains.
 */
namespace Duzu;

// Upright the balloons have the whole breadth; in a broad window what is said and pressed stands beside them.
public sealed partial class RaceEventPopup
{
    private const float Margin = 40, ButtonHeight = 176, FinishHeight = 300, PillHeight = 76, InfoHeight = 112, BroadInfoHeight = 160, Gap = 24;

    [Bound] private Frame Plate = null!, levelTagImage = null!, raceTrackParent = null!, LevelUpInfoObject = null!, PlayButton = null!;

    [Bound] private ScheduleTimerUI timerUI = null!;

    protected override void OnCreated() => Arrange();
    protected override void OnRectChanged() => Arrange();

    private void Arrange() => PopupLayer.Arrange(Frame, Margin, ArrangeUpright, ArrangeBroad);

    private void ArrangeUpright(float left, float width, float height)
    {
        var (middle, half) = (left + width / 2, 400f);
        Plate.Put(middle - 360, 44, 720, 144);
        // Tag and timer leave the gap centred: they span middle - 412 to middle - 12 and middle +
        // 12 to middle + 412.
        levelTagImage.Put(middle - half - Gap / 2, 208, half, PillHeight);
        timerUI.Frame.Put(middle + Gap / 2, 208, half, PillHeight);
        // From here foot moves upwards. At a height of 1920 the button starts at 1682, the info at
        // 1546, and the race ends at 1522.
        var foot = height - 62 - ButtonHeight;
        PlayButton.Put(left, foot, width, ButtonHeight);
        foot -= Gap + InfoHeight;
        LevelUpInfoObject.Put(left, foot, width, InfoHeight);
        PutRace(left, 300, width, foot - Gap);
    }

    private void ArrangeBroad(float width, float height)
    {
        var (left, side) = (48f, 600f);
        Plate.Put(left + 136, 36, side - 136, 118);
        levelTagImage.Put(left, 190, side, PillHeight);
        timerUI.Frame.Put(left, 190 + PillHeight + Gap, side, PillHeight);
        var foot = height - 36 - ButtonHeight;
        PlayButton.Put(left, foot, side, ButtonHeight);
        LevelUpInfoObject.Put(left, foot - Gap - BroadInfoHeight, side, BroadInfoHeight);
        // At a width of 1920 the race starts at 732 and is 990 wide, leaving 198 on the right.
        PutRace(left + side + 84, -40, width - side - 2 * left - 84 - 150, height - 36);
    }

    /// <summary>The lanes begin behind the finish, at its lower edge.</summary>
    private void PutRace(float left, float top, float width, float foot)
    {
        // Here foot is the lower edge, not a height: with top 300 and foot 1522 the lanes start at
        // 560 and are 962 high.
        finishLineTrack.Frame.Put(left, top, width, FinishHeight);
        var lanes = top + FinishHeight - 40;
        raceTrackParent.Put(left, lanes, width, foot - lanes);
    }
}
