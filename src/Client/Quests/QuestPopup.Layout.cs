/*
 * Places the parts of the quest popup by hand, when it is created and whenever its rectangle
 * changes. Arrange picks the broad or the upright layout and only then calls ArrangePrizes, which
 * reads the size that Prizes has just been given. The prizes are counted by whether they are
 * active, so a change in that shows only after another Arrange or ArrangePrizes.
 */
namespace Duzu;

// Upright all stands below each other; in a broad window the tasks stand beside what they bring.
public sealed partial class QuestPopup
{
    private const float Margin = 48, Gap = 24, ButtonHeight = 176;

    [Bound] private Frame Plate = null!, Clock = null!, Ladder = null!, Prizes = null!, Offer = null!;

    private const float LeastPrize = 200, LargestPrize = 250;

    protected override void OnCreated() => Arrange();
    protected override void OnRectChanged() => Arrange();

    private void Arrange()
    {
        if (PopupLayer.IsBroad(Frame.Size)) ArrangeBroad(Frame.Width, Frame.Height);
        else ArrangeUpright((Frame.Width - Stage.CanvasWidth) / 2 + Margin, Stage.CanvasWidth - 2 * Margin, Frame.Height);
        ArrangePrizes();
    }

    private void ArrangeUpright(float left, float width, float height)
    {
        PutScene(Stage.CanvasWidth, 0);
        Plate.Put(left + width / 2 - 360, 236, 720, 144);
        Clock.Put(left + width / 2 - 200, 388, 400, 76);
        Offer.Put(left + width - 150, 330, 150, 132);
        Ladder.Put(left, 500, width, 300);
        var foot = height - 62 - ButtonHeight;
        CollectButton.Frame.Put(left, foot, width, ButtonHeight);
        Prizes.Put(left, foot - 36 - 330, width, 330);
        // It runs from 24 below the ladder, which ends at 800, to 24 above the prizes: a height of
        // 1920 gives a foot of 1682 and a sheet of 468.
        Sheet.Frame.Put(left, 800 + Gap, width, foot - 36 - 330 - Gap - 800 - Gap);
    }

    private void ArrangeBroad(float width, float height)
    {
        PutScene(width, -.3f * width);
        Plate.Put(width / 2 - 360, 48, 720, 144);
        Clock.Put(width / 2 + 384, 82, 300, 76);
        Offer.Put(width / 2 - 560, 48, 150, 132);
        Ladder.Put(Margin, 204, width - 2 * Margin, 226);
        // The ladder ends at 204 + 226 = 430.
        var (top, foot, side) = (430 + Gap, height - 36, .36f * width);
        Sheet.Frame.Put(Margin, top, width - 2 * Margin - Gap - side, foot - top);
        Prizes.Put(width - Margin - side, top, side, foot - top - Gap - ButtonHeight);
        CollectButton.Frame.Put(width - Margin - side, foot - ButtonHeight, side, ButtonHeight);
    }

    /// <summary>In as few rows as have room for what is written on them.</summary>
    private void ArrangePrizes()
    {
        const float beside = 64, above = 132;
        var gap = PrizeRow.Spacing;
        var (width, height) = (Prizes.Width - beside, Prizes.Height - above);
        var count = Math.Max(1, prizes_.Count(prize => prize.Object.ActiveSelf));
        // With a width of 1000 and a gap of 20, 1020 / 220 has room for 4. Five prizes then take 2
        // rows, rounded up, and 3 columns, and each cell is cut from 320 to 250.
        var most = (int)((width + gap.X) / (LeastPrize + gap.X));
        var rows = (count + most - 1) / most;
        PrizeRow.Columns = (count + rows - 1) / rows;
        PrizeRow.Cell = new(Math.Min(LargestPrize, (width + gap.X) / PrizeRow.Columns - gap.X), (height + gap.Y) / rows - gap.Y);
    }

    private void PutScene(float width, float top)
    {
        // The old size is read before the new one is set, so the proportions hold however often
        // this runs.
        Scene.Frame.Size = new(width, width * Scene.Frame.Height / Scene.Frame.Width);
        Scene.Frame.AnchoredPosition = new(0, -top);
    }
}
