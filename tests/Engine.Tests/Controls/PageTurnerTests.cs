using System.Numerics;
using Engine.Testing;

namespace Engine.Tests;

public sealed class PageTurnerTests
{
    [Fact]
    public void Wheel_and_arrow_keys_turn_pages()
    {
        using var stage = new TestStage();
        var pager = stage.ShowXml("<object w=\"*\" h=\"*\"><pager component=\"PageTurner TouchArea\" w=\"800\" h=\"400\"><shape w=\"800\" h=\"400\"/><shape w=\"800\" h=\"400\"/><shape w=\"800\" h=\"400\"/></pager></object>").GetComponentInChildren<Pager>()!;
        stage.Advance(.5);
        stage.Stage.Inputs.Wheel(Vector2.Zero, new(0, -1));
        stage.Advance(1);
        Assert.Equal(1, pager.Page);
        stage.Press(Key.Right);
        stage.Advance(1);
        Assert.Equal(2, pager.Page);
        stage.Press(Key.Left);
        stage.Advance(1);
        Assert.Equal(1, pager.Page);
    }
}
