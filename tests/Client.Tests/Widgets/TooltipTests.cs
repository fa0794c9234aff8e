using Engine;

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
        Assert.True(tip.Y >= box.Top || tip.Top <= box.Y, "over it");
        Assert.Equal(box.Center.X, arrow.Center.X, 1f);
        stage.Advance(3);
        Assert.False(root.Find("Tooltip")!.ActiveSelf);
    }

    [Fact]
    public void Who_has_done_it_isnt_told_again()
    {
        var root = play.ShowXml("<object component=\"Canvas\" w=\"*\" h=\"*\"/>");
        ToolTipFtueHandler.MarkTooltipComplete("done");
        ToolTipFtueHandler.ShowTooltipOnce("done", root, "OKAY_TOKEN");
        Assert.Null(root.Find("Tooltip"));
        DuzuCache.Pid = "another";
        ToolTipFtueHandler.ShowTooltipOnce("done", root, "OKAY_TOKEN");
        Assert.NotNull(root.Find("Tooltip"));
    }
}
