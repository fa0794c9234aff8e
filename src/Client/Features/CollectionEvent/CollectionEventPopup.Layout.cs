/*
 * Places the popup's frames to suit the shape of its window. Creation and each change of the
 * rectangle both lead to Arrange, which hands PopupLayer one method for either shape. Those work
 * out positions from the size they are given; only the scene also depends on its own earlier size.
 */
namespace Duzu;

// Upright all stands below each other; in a broad window the places stand beside the way.
public sealed partial class CollectionEventPopup
{
    private const float Margin = 48, Gap = 24, ButtonHeight = 176, WayHeight = 372;

    [Bound] private Frame Plate = null!, Clock = null!, metaOfferPurchaseCard = null!, PlayButton = null!;

    protected override void OnCreated() => Arrange();
    protected override void OnRectChanged() => Arrange();

    private void Arrange() => PopupLayer.Arrange(Frame, Margin, ArrangeUpright, ArrangeBroad);

    private void ArrangeUpright(float left, float width, float height)
    {
        PutScene(Stage.CanvasWidth);
        Plate.Put(left + width / 2 - 360, 254, 720, 144);
        Clock.Put(left + width / 2 - 230, 412, 460, 76);
        ModifierPill.Frame.Put(left + width / 2 + 246, 418, 176, 64);
        metaOfferPurchaseCard.Put(left + width - 150, 352, 150, 132);
        progressUI.Frame.Put(left, 520, width, WayHeight);
        // Hidden steps give their room to the leaderboard: its top is 520 instead of 520 + 372 +
        // 24 = 916.
        var (top, foot) = (progressUI.Object.ActiveSelf ? 520 + WayHeight + Gap : 520, height - 62 - ButtonHeight);
        CollectionLeaderboardView.Frame.Put(left, top, width, foot - 36 - top);
        finalReward.Frame.Put(left, top - 8, width, 460);
        PlayButton.Put(left, foot, width, ButtonHeight);
    }

    private void ArrangeBroad(float width, float height)
    {
        PutScene(width);
        var (top, foot, side) = (400f, height - 36, .43f * width);
        Plate.Put(width / 2 - 360, 220, 720, 144);
        Clock.Put(width / 2 + 384, 254, 420, 76);
        ModifierPill.Frame.Put(width / 2 + 384, 176, 176, 64);
        metaOfferPurchaseCard.Put(width / 2 - 560, 226, 150, 132);
        progressUI.Frame.Put(Margin, foot - ButtonHeight - Gap - WayHeight, side, WayHeight);
        PlayButton.Put(Margin, foot - ButtonHeight, side, ButtonHeight);
        // The subtractions leave one Margin at the right: for width 2400, side is 1032, left is
        // 1104 and the width 1248, ending at 2352.
        CollectionLeaderboardView.Frame.Put(Margin + side + Gap, top, width - side - Gap - 2 * Margin, foot - top);
        finalReward.Frame.Put(Margin + side + Gap, top, width - side - Gap - 2 * Margin, 400);
    }

    /// <summary>
    /// Keeps the scene's ratio, read from its present size, so that size must never become zero
    /// wide.
    /// </summary>
    private void PutScene(float width) => Scene.Frame.Size = new(width, width * Scene.Frame.Height / Scene.Frame.Width);
}
