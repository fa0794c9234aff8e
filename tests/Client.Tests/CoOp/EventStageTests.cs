/*
 * Asks a figure for its exit at ten or so moments after its creative animation began, and requires
 * the exit's callback to have run after a further advance of 1.
 */
namespace Duzu.Tests;

public sealed class EventStageTests : ClientWorld
{
    [Fact]
    public void What_a_team_has_built_makes_room_for_the_next_whenever_that_comes()
    {
        var template = new EventStageTemplate { CreativeAnimations = [new() { Name = "Cheer" }], ExitAnimation = new() { Name = "Leave" } };
        // Between two movements there is a pause.
        for (var moment = 1.1; moment < 1.5; moment += .04)
        {
            // A new view on each pass, so that no animation left from the previous moment can help
            // or hinder this one.
            var (figure, hasLeft) = (Views.Create<EventStageView>("Widgets/EventStageView"), false);
            figure.Init(template, null);
            figure.PlayCreatives(false);
            stage.Advance(moment);
            figure.PlayExit(() => hasLeft = true);
            stage.Advance(1);
            Assert.True(hasLeft, $"after {moment}");
        }
    }
}
