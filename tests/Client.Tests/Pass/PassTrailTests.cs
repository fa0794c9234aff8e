/*
 * Runs the trail of season points while autoplay is on at the player's own seat, and checks that
 * 0.8 seconds later the ticket isn't above the top of the autoplay frame.
 */
namespace Duzu.Tests;

public sealed class PassTrailTests : BoardWorld
{
    [Fact]
    public void Season_points_leave_the_way_back_from_autoplay_readable()
    {
        Start(RuleType.CLASSIC, 2);
        var seat = Table.PlayerController.GetPlayerComponent(Game.MyIndex)!;
        seat.GetAutoBot().AutoBotOnn();
        ActionShowPassTrail.Create(2).RunAction();
        stage.Advance(.8);
        Assert.InRange(screen.Find("Ticket")!.Frame.WorldBounds.Y, seat.GetAutoBot().Frame.WorldBounds.Top, float.MaxValue);
    }
}
