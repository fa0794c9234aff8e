/*
 * Checks where hints appear, how long they last and when they are shown at all. The tests lay out
 * a full-size canvas with named shapes, show a hint through Tooltip or ToolTipFtueHandler, and
 * look for the resulting "Tooltip" among the canvas's children. Time is advanced before bounds are
 * read, so that the hint has been laid out.
 */
namespace Duzu.Tests;

public sealed class TooltipTests : LobbyWorld
{
    [Theory]
    [InlineData("left", 0)]
    [InlineData("right", 0)]
    [InlineData("top-right", 0)]
    [InlineData("bottom-left", 200)]
    public void A_hint_points_at_its_place_and_stays_on_the_screen(string place, int y)
    {
        var root = play.ShowXml($"<object component=\"Canvas\" w=\"*\" h=\"*\"><shape name=\"Place\" at=\"{place}\" y=\"{y}\" w=\"100\" h=\"100\"/></object>");
        var target = root.Find("Place")!;
        Tooltip.Show(target, "OKAY_TOKEN");
        stage.Advance(1);
        var (tip, arrow) = (root.Find("Tooltip")!.Frame.WorldBounds, root.Find("Tooltip")!.Find("arrow")!.Frame.WorldBounds);
        var (screen, box) = (root.Frame.WorldBounds, target.Frame.WorldBounds);
        Assert.True(tip.X >= screen.X && tip.Right <= screen.Right && tip.Y >= screen.Y && tip.Top <= screen.Top, "outside");
        // Above or below is enough here: the hint may overlap the place horizontally, and the
        // arrow must then point into the width of the place.
        Assert.True(tip.Y >= box.Top || tip.Top <= box.Y, "over it");
        Assert.InRange(arrow.Center.X, box.X, box.Right);
        // With the second that has passed already this makes four, by which time the hint has
        // hidden itself. The object stays in the tree, inactive.
        stage.Advance(3);
        Assert.False(root.Find("Tooltip")!.ActiveSelf);
    }

    [Theory]
    [InlineData("left")]
    [InlineData("right")]
    public void A_hint_beside_a_picture_covers_neither_it_nor_what_is_below(string place)
    {
        var root = play.ShowXml($"<object component=\"Canvas\" w=\"*\" h=\"*\"><shape name=\"Place\" at=\"{place}\" w=\"100\" h=\"100\"/></object>");
        Tooltip.ShowBeside(root.Find("Place")!, "OKAY_TOKEN");
        stage.Advance(1);
        var (tip, box, screen) = (root.Find("Tooltip")!.Frame.WorldBounds, root.Find("Place")!.Frame.WorldBounds, root.Frame.WorldBounds);
        Assert.True(tip.X >= screen.X && tip.Right <= screen.Right, "outside");
        // Unlike Show, ShowBeside has to clear the place sideways, with both centres at the same
        // height to within one unit.
        Assert.True(tip.X >= box.Right || tip.Right <= box.X, "over it");
        Assert.Equal(box.Center.Y, tip.Center.Y, 1f);
    }

    [Fact]
    public void Hints_at_different_things_stand_beside_each_other_and_are_used_again()
    {
        var root = play.ShowXml("<object component=\"Canvas\" w=\"*\" h=\"*\"><shape name=\"High\" at=\"top\" y=\"-300\" w=\"100\" h=\"100\"/>"
            + "<shape name=\"Low\" at=\"bottom\" w=\"100\" h=\"100\"/><shape name=\"Near\" at=\"bottom\" x=\"120\" w=\"100\" h=\"100\"/></object>");
        int Shown() => root.Children.Count(child => child is { Name: "Tooltip", ActiveSelf: true });
        void Tell(string place) { Tooltip.Show(root.Find(place)!, "OKAY_TOKEN"); stage.Advance(.5); }
        Tell("High");
        Tell("Low");
        Assert.Equal(2, Shown());
        // Near is 120 units from Low, so its hint takes the place of Low's, while the one at High
        // remains: still two.
        Tell("Near");
        Assert.Equal(2, Shown());
        stage.Advance(4);
        Assert.Equal(0, Shown());
        Tell("Low");
        // Three objects were made for High, Low and Near. The fourth call shows one of them again,
        // so the count stays at three.
        Assert.Equal((1, 3), (Shown(), root.Children.Count(child => child.Name == "Tooltip")));
    }

    [Fact]
    public void Who_has_done_it_isnt_told_again()
    {
        var root = play.ShowXml("<object component=\"Canvas\" w=\"*\" h=\"*\"/>");
        ToolTipFtueHandler.MarkTooltipComplete("done");
        ToolTipFtueHandler.ShowTooltipOnce("done", root, "OKAY_TOKEN");
        Assert.Null(root.Find("Tooltip"));
        // What is done is remembered per Pid, so the same key counts as new for another player.
        DuzuCache.Pid = "another";
        ToolTipFtueHandler.ShowTooltipOnce("done", root, "OKAY_TOKEN");
        Assert.NotNull(root.Find("Tooltip"));
    }
}
