/*
 * Places the parts of the quest popup for an upright or a broad window. Creation and every change
 * of the window's size lead to Arrange, where PopupLayer is given both layouts. Since either can
 * follow the other, each must set whatever the other changes. PutPrize, PutLadder and PutScene
 * hold what the two have in common.
 */
namespace Duzu;

// Upright all stands below each other; in a broad window the tasks stand beside what they bring.
public sealed partial class QuestPopup
{
    private const float Margin = 48, Gap = 24, ButtonHeight = 176, BroadButton = 140;

    [Bound] private Frame Plate = null!, TimerLayer = null!, metaOfferPurchaseCard = null!;

    protected override void OnCreated() => Arrange();
    protected override void OnRectChanged() => Arrange();

    private void Arrange() => PopupLayer.Arrange(Frame, Margin, ArrangeUpright, ArrangeBroad);

    private void ArrangeUpright(float left, float width, float height)
    {
        PutScene(Stage.CanvasWidth, 0);
        Plate.Put(left + width / 2 - 360, 236, 720, 144);
        LogoSprite!.Frame.Put(left, 250, 128, 134);
        TimerLayer.Put(left + width / 2 - 200, 388, 400, 76);
        metaOfferPurchaseCard.Put(left + width - 190, 290, 190, 172);
        // Undoes the .82 that ArrangeBroad sets on the same card.
        metaOfferPurchaseCard.Scale = new(1);
        var foot = height - 62 - ButtonHeight;
        CollectButton.Frame.Put(left, foot, width, ButtonHeight);
        // The ladder gets .4 of the space above the button, less two gaps. At height 1536 foot is
        // 1298 and the ladder 300; the tasks then run from 800 to 1274, one Gap above the button.
        var ladder = .4f * (foot - 500 - 2 * Gap);
        PutPrize(left + width / 2, 32, 210, 400);
        PutLadder(left, 500, width, ladder);
        // The card points at the ladder across the gap.
        MilestoneNode.Frame.Put(left, 500 + ladder, width, foot - 500 - ladder - Gap);
    }

    private void ArrangeBroad(float width, float height)
    {
        PutScene(width, -.3f * width);
        // The quest's own sign stands before its name.
        var sign = LogoSprite!.Art.Length > 0 ? 120 : 0;
        LogoSprite.Frame.Put(172, 34, 128, 134);
        // The right edge stays at 740 with or without a sign; only the left one moves, from 180 to
        // 300.
        Plate.Put(180 + sign, 36, 560 - sign, 132);
        TimerLayer.Put(764, 64, 320, 76);
        // Its clock hangs below it.
        metaOfferPurchaseCard.Put(width - 344, 12, 180, 172);
        metaOfferPurchaseCard.Scale = new(.82f);
        var (top, foot, side) = (190, height - 36, .42f * width);
        // Centred between the timer's right edge, 764 + 320 = 1084, and the offer card's left
        // edge.
        PutPrize((1084 + width - 344) / 2, 8, 160, 240);
        PutLadder(Margin, top, width - 2 * Margin - Gap - side, foot - top);
        // Starts where the ladder ends and so covers the gap: at width 1600 side is 672, the
        // ladder ends at 856 and the tasks reach from there to 1552.
        MilestoneNode.Frame.Put(width - Margin - side - Gap, top, side + Gap, foot - top - Gap - BroadButton);
        CollectButton.Frame.Put(width - Margin - side, foot - BroadButton, side, BroadButton);
    }

    /// <summary>Without a pass there is something to read beside it.</summary>
    private void PutPrize(float middle, float top, float size, float text)
    {
        // The text widens the box around the same middle, so upright it is 210 + 400 = 610 wide.
        var width = isEventPassEligible_ ? size : size + text;
        PrizeNode.Frame.Put(middle - width / 2, top, width, size);
    }

    private void PutLadder(float left, float top, float width, float height)
    {
        // Both get the same rectangle, so that the buttons stay on their milestones.
        rewardLadderHorizontal.Frame.Put(left, top, width, height);
        MilestoneButtonLayer.Frame.Put(left, top, width, height);
    }

    private void PutScene(float width, float top)
    {
        var scene = TopSprite!.Frame;
        // The height follows from the present proportions, so the scene needs a width other than
        // zero beforehand.
        scene.Size = new(width, width * scene.Height / scene.Width);
        // top counts downwards and the anchored position upwards, hence the sign; the broad
        // layout's negative top lifts the scene.
        scene.AnchoredPosition = new(0, -top);
    }
}
