/*
 * Places the parts of the popup by calculation, once on creation and again whenever the frame
 * changes its size. Arrange picks one of two layouts by the shape of the frame; both work from the
 * present size, so they can run any number of times.
 */
namespace Duzu;

// Upright the list stands below the podium; in a broad window beside it.
public sealed partial class LeaguesPopup
{
    private const float Margin = 48, ButtonHeight = 176, PodiumWidth = 1024, PodiumHeight = 700, Gap = 24;

    [Bound] private Picture Scene = null!;
    [Bound] private Frame Plate = null!, Clock = null!, Podium = null!, Sheet = null!, PlayButton = null!;

    protected override void OnCreated()
    {
        FriendsTab.Changed += OnTabChanged;
        Arrange();
    }

    protected override void OnRectChanged() => Arrange();

    private void Arrange()
    {
        // Upright, a column as wide as the canvas is centred in the frame, less a margin on both
        // sides.
        if (PopupLayer.IsBroad(Frame.Size)) ArrangeBroad(Frame.Width, Frame.Height);
        else ArrangeUpright((Frame.Width - Stage.CanvasWidth) / 2 + Margin, Stage.CanvasWidth - 2 * Margin, Frame.Height);
    }

    private void ArrangeUpright(float left, float width, float height)
    {
        PutScene(Stage.CanvasWidth, 0);
        Strip.Frame.Put(left + 132, 44, width - 264, 128);
        Plate.Put(left + width / 2 - 360, 204, 720, 144);
        Clock.Put(left + width / 2 - 260, 366, 520, 76);
        Booster.Frame.Put(left + width - 190, 350, 190, 108);
        PutPodium(left + width / 2, 1148, 1);
        // The button is fixed to the bottom and the sheet takes what is left. At a height of 2400
        // the button starts at 2162 and the sheet is 2162 - 36 - 1126 = 1000 high.
        var foot = height - 62 - ButtonHeight;
        PlayButton.Put(left, foot, width, ButtonHeight);
        Sheet.Put(left, 1126, width, foot - 36 - 1126);
    }

    private void ArrangeBroad(float width, float height)
    {
        PutScene(width, -.3f * width);
        var (side, top) = (1000f, 36f);
        // The middle is that of the space beside the sheet: at a width of 2400 the sheet starts at
        // 1352 and the middle is 676.
        var (left, foot, middle) = (width - Margin - side, height - 36 - ButtonHeight, (width - Margin - side) / 2);
        var play = Math.Min(left - 2 * Margin, PodiumWidth * .78f);
        Strip.Frame.Put(left, top, side - 144, 128);
        Sheet.Put(left, 196, side, height - 36 - 196);
        PlayButton.Put(middle - play / 2, foot, play, ButtonHeight);
        Plate.Put(176, top, 590, 118);
        Clock.Put(176, 178, 380, 76);
        Booster.Frame.Put(576, 164, 190, 108);
        PutPodium(middle, foot - Gap, .72f);
    }

    private void PutPodium(float middle, float foot, float scale)
    {
        Podium.Scale = new(scale);
        // The position uses the scaled size, but Put gets the unscaled one, since Scale is applied
        // besides. At .72 the podium starts 504 above its foot.
        Podium.Put(middle - scale * PodiumWidth / 2, foot - scale * PodiumHeight, PodiumWidth, PodiumHeight);
    }

    private void PutScene(float width, float top)
    {
        // The height follows the width in the picture's present proportions, so repeated calls
        // don't distort it.
        Scene.Frame.Size = new(width, width * Scene.Frame.Height / Scene.Frame.Width);
        Scene.Frame.AnchoredPosition = new(0, -top);
    }
}
