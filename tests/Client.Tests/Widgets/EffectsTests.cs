using Engine;
using Engine.Testing;
using SkiaSharp;

namespace Duzu.Tests;

public sealed class EffectsTests : IDisposable
{
    private readonly TestStage stage_ = new();

    public void Dispose() => stage_.Dispose();

    /// <summary>The picture of a shape of 100 by 50.</summary>
    private SKBitmap Draw(string attributes)
    {
        var shape = Engine.Views.Read($"""<object w="100" h="50"><shape w="100" h="50" {attributes}/></object>""");
        shape.MoveTo(stage_.Stage.Scenes.Active);
        stage_.Advance(.02);
        return SKBitmap.FromImage(stage_.Stage.Capture(100, shape));
    }

    [Theory]
    [InlineData(0, 50, 49, 50, 0)]
    [InlineData(90, 0, 25, 99, 25)]
    [InlineData(45, 0, 49, 99, 0)]
    [InlineData(270, 99, 25, 0, 25)]
    public void A_gradient_runs_from_the_first_to_the_last_colour(int angle, int x0, int y0, int x1, int y1)
    {
        using var picture = Draw($"""component="UIGradientLut" colors="#FF0000 #0000FF" UIGradientLut.angle="{angle}" """);
        var (start, middle, end) = (picture.GetPixel(x0, y0), picture.GetPixel(50, 25), picture.GetPixel(x1, y1));
        Assert.True(start is { Red: > 245, Blue: < 10 } && end is { Red: < 10, Blue: > 245 }, $"{start} {end}");
        Assert.InRange(middle.Red, 120, 135);
    }

    [Theory]
    [InlineData(ColorBlendMode.Overlay, .5f, "#FF804000", "#80402000")]
    [InlineData(ColorBlendMode.Multiply, 1, "#FF804000", "#00000000")]
    [InlineData(ColorBlendMode.Difference, 1, "#FF804000", "#FF804000")]
    [InlineData(ColorBlendMode.Multiply, 0, "#FF804000", "#FF804000")]
    public void Colours_blend(ColorBlendMode mode, float intensity, string under, string result) =>
        Assert.Equal(SKColor.Parse(result), (SKColor)ColorBlender.Blend(mode, SKColor.Parse(under), default, intensity));

    [Fact]
    public void A_gradient_has_each_colour_where_it_belongs()
    {
        using var picture = Draw($"""component="UIGradientLut" colors="#FF0000 #00FF00 #0000FF" stops="0 .2 1" UIGradientLut.angle="90" """);
        Assert.True(picture.GetPixel(20, 10) is { Green: > 240, Red: < 20 } && picture.GetPixel(20, 40) is { Green: > 240 }, $"{picture.GetPixel(20, 10)}");
        Assert.True(picture.GetPixel(60, 25) is { Green: > 115 and < 140, Blue: > 115 and < 140 }, $"{picture.GetPixel(60, 25)}");
    }

    [Fact]
    public void What_vertices_carry()
    {
        Assert.Equal(64 | 128 << 8 | 1 << 16, UIGradientLut.PackConfig(90, .5f, ColorBlendMode.Multiply));
        var gradient = new SceneObject("item").AddComponent<UIGradientLut>();
        (gradient.Angle, gradient.Intensity) = (-30, 7);
        Assert.Equal((330f, 1f), (gradient.Angle, gradient.Intensity));
    }
}
