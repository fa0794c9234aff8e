/*
 * Places the parts of the event's popup by numbers whenever its rectangle changes. Both layouts
 * first work out a few tops, such as those of the seats and the buttons, and put other parts
 * relative to them, so changing one moves its neighbours too. The goals share their place with the
 * parts shown before the event begins; SetApplicableLayer switches between them by HasBegun.
 */
namespace Duzu;

// Upright everything stands below each other, in a broad window what is built at the left and what brings it on at the right.
public sealed partial class CoOpEventPopup
{
    private const float Margin = 48, SeatHeight = 282, GoalsHeight = 276, ButtonHeight = 188, WheelSize = 1152;

    [Bound] private Frame Ground = null!, TimerLayer = null!, Points = null!, EndLayer = null!;

    protected override void OnRectChanged() => Arrange();

    private void Arrange() => PopupLayer.Arrange(Frame, Margin, ArrangeUpright, ArrangeBroad);

    private void ArrangeUpright(float left, float inner, float height)
    {
        var middle = left + inner / 2;
        var buttons = height - 60 - ButtonHeight;
        // What is built gives way in a low window.
        var seats = Math.Clamp(height * .295f, 470, 700);
        // At a height of 1920, seats is 566.4, so the goals begin at 878.4 and the wheel's row at
        // 1184.4.
        var goals = seats + SeatHeight + 30;
        EventTheme.SkyFrame.Put(middle - 960, 0, 1920, 1080);
        // Begins one unit above the sky's lower edge at 1080, so no gap shows; the height stays at
        // least 1 in windows lower than that.
        Ground.Put(0, 1079, Frame.Width, Math.Max(1, height - 1079));
        // Moves up with the seats, by 105.6 when they begin at 566.4, but never down from the top
        // edge.
        EventTheme.StageFrame.Put(middle - 640, Math.Min(0, seats - 672), 1280, 900);
        HudLayer.Plate.Put(middle - 380, 44, 760, 144);
        TimerLayer.Put(middle - 260, 190, 520, 76);
        HudLayer.InfoButton.Frame.Put(left + inner - 120 + 16, 44, 120, 132);
        TeamLayer.Frame.Put(left, seats, inner, SeatHeight);
        ProgressionLayer.Frame.Put(left, goals, inner, GoalsHeight);
        var wheel = goals + GoalsHeight + 30;
        m_WalletHud.Frame.Put(left, wheel, 230, 84);
        Points.Put(left + inner - 380, wheel, 380, 84);
        MiniGame.Wheel.Scale = new(.92f);
        MiniGame.Wheel.Put(middle - WheelSize / 2, wheel - 10, WheelSize, 1250);
        MiniGame.Fade.Put(0, buttons - 90, Frame.Width, height - buttons + 90);
        MiniGame.Buttons.Put(left, buttons, inner, ButtonHeight);
        // Ends level with the buttons unless that would leave less than 360.
        EndLayer.Put(left, goals + GoalsHeight + 60, inner, Math.Max(360, buttons + ButtonHeight - goals - GoalsHeight - 60));
        GrandRewardPromoIcon.Frame.Put(middle - 170, goals + 90, 340, 300);
        // Before the beginning it stands below the promo icon, which ends at goals + 390, and
        // stops at least 60 above the lower edge.
        GrandRewardTooltip.Frame.Put(left, CoOp.HasBegun ? goals + GoalsHeight + 24 : goals + 410, inner,
            CoOp.HasBegun ? 470 : Math.Min(640, height - goals - 470));
        TeamFormationText.Frame.Put(left, goals - 10, inner, 84);
    }

    private void ArrangeBroad(float width, float height)
    {
        var inner = 750f;
        var left = width - Margin - inner;
        var scene = left - Margin;
        var seats = height - 40 - SeatHeight;
        EventTheme.SkyFrame.Put(0, 0, width, height);
        Ground.Put(0, 0, width, height);
        EventTheme.StageFrame.Put(scene / 2 - 600, Math.Min(0, seats - 690), 1280, 900);
        HudLayer.Plate.Put(200, 24, 640, 144);
        TimerLayer.Put(260, 172, 520, 76);
        HudLayer.InfoButton.Frame.Put(width - Margin - 120, 32, 120, 132);
        // Counted from the right: the margin, the info button's 120, a gap of 24 and its own width
        // of 200.
        m_WalletHud.Frame.Put(width - Margin - 120 - 24 - 200, 50, 200, 84);
        TeamLayer.Frame.Put(Margin, seats, scene - Margin, SeatHeight);
        ProgressionLayer.Frame.Put(left, 180, inner, GoalsHeight);
        Points.Put(left, 50, 390, 84);
        var buttons = height - 40 - ButtonHeight + 20;
        MiniGame.Wheel.Scale = new(.7f);
        MiniGame.Wheel.Put(left + inner / 2 - WheelSize / 2, 484, WheelSize, 1250);
        MiniGame.Fade.Put(0, buttons - 60, width, height - buttons + 60);
        MiniGame.Buttons.Put(left, buttons, inner, ButtonHeight - 20);
        EndLayer.Put(left, 500, inner, height - 540);
        GrandRewardPromoIcon.Frame.Put(left + inner / 2 - 125, 270, 250, 220);
        // Once the event has begun, the limit keeps the tooltip at least 30 above the buttons.
        GrandRewardTooltip.Frame.Put(left, CoOp.HasBegun ? 480 : 510, inner, CoOp.HasBegun ? Math.Min(360, height - 40 - ButtonHeight - 490) : height - 550);
        TeamFormationText.Frame.Put(left, 190, inner, 84);
    }
}
