/*
 * Turns the pages of a three-page banner by wheel and by arrow keys, then checks who gets the keys
 * when other things share the window. The page number carries over from step to step, so the order
 * of the key presses matters.
 */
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
        // A row in the middle of the window stays where it is.
        var row = stage.ShowXml("<scrollView component=\"TouchArea\" horizontal=\"true\" vertical=\"false\" w=\"90\" h=\"90\"><shape id=\"Content\" at=\"left\" w=\"900\" h=\"*\"/></scrollView>");
        // The pager moves by more than half its height of 400 and so leaves the middle to the row,
        // yet the arrow still turns its page.
        pager.Frame.Position = new(0, 300);
        stage.Press(Key.Right);
        stage.Advance(1);
        Assert.Equal((2, 0), (pager.CurrentPage, row.GetComponentInChildren<ScrollView>()!.Offset.X));
        // Returns to page 1, so that a Left which got past the cover shown next would be seen as
        // page 0.
        stage.Press(Key.Left);
        stage.Advance(1);
        // Something else has opened above them.
        stage.ShowXml("<shape w='*' h='*'/>");
        stage.Press(Key.Left);
        stage.Advance(1);
        Assert.Equal(1, pager.CurrentPage);
    }
}
