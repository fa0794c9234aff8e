using System.Numerics;

namespace Engine.Tests;

public sealed class PageTurnerTests
{
    [Fact]
    public void Wheel_and_arrow_keys_turn_pages()
    {
        using var stage = new TestStage();
        var pager = stage.ShowXml("<object w=\"*\" h=\"*\"><bannerScrollSnap component=\"PageTurner TouchArea\" w=\"800\" h=\"400\">"
            + "<shape w=\"800\" h=\"400\"/><shape w=\"800\" h=\"400\"/><shape w=\"800\" h=\"400\"/></bannerScrollSnap></object>")
            .GetComponentInChildren<BannerScrollSnap>()!;
        stage.Advance(.5);
        stage.Stage.Inputs.Wheel(Vector2.Zero, new(0, -1));
        stage.Advance(1);
        Assert.Equal(1, pager.CurrentPage);
        stage.Press(Key.Right);
        stage.Advance(1);
        Assert.Equal(2, pager.CurrentPage);
        stage.Press(Key.Left);
        stage.Advance(1);
        Assert.Equal(1, pager.CurrentPage);
        // Something else has opened above them.
        stage.ShowXml("<shape w='*' h='*'/>");
        stage.Press(Key.Left);
        stage.Advance(1);
        Assert.Equal(1, pager.CurrentPage);
    }
}
