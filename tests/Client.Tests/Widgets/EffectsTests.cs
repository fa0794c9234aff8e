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

    [Fact]
    public void Corners_are_cut_and_outlines_are_hollow()
    {
        using var round = Draw("""color="#FF0000" CornerRounder.radii="0 60 0 0" """);
        Assert.Equal((255, 0, 255, 255), (round.GetPixel(1, 1).Red, round.GetPixel(98, 1).Alpha, round.GetPixel(1, 48).Red, round.GetPixel(98, 48).Red));
        using var outline = Draw("""color="#FF0000" component="RectOutline" outlineWidth="10" cornerRadius="24" """);
        Assert.Equal((0, 255, 0, 255), (outline.GetPixel(1, 1).Alpha, outline.GetPixel(50, 5).Red, outline.GetPixel(50, 25).Alpha, outline.GetPixel(95, 25).Red));
    }

    [Theory]
    [InlineData("UIGradientLut", 0, 50, 49, 50, 0)]
    [InlineData("UIGradientLut", 90, 0, 25, 99, 25)]
    [InlineData("UIGradientLut", 45, 0, 49, 99, 0)]
    [InlineData("UIGradientLut", 270, 99, 25, 0, 25)]
    [InlineData("UIGradientEffect", 0, 50, 49, 50, 0)]
    [InlineData("UIGradientEffect", 45, 0, 49, 99, 0)]
    [InlineData("UIGradientEffect", 270, 99, 25, 0, 25)]
    public void A_gradient_runs_from_the_first_to_the_last_colour(string effect, int angle, int x0, int y0, int x1, int y1)
    {
        using var picture = Draw($"""component="{effect}" colors="#FF0000 #0000FF" {effect}.angle="{angle}" """);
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

    [Theory]
    [InlineData(40, 100, 60, 30)]
    [InlineData(12.7, 100, 100, 12)]
    [InlineData(40, 0, 0, 0)]
    [InlineData(-3, 100, 60, 0)]
    public void A_radius_fits_its_rectangle(float radius, float width, float height, int fits) =>
        Assert.Equal(fits, CornerRounderExtensions.NormalizeAngleToSize(radius, width, height));

    [Fact]
    public void Corners_are_cut_off_where_their_circles_end()
    {
        var cut = CornerRounderExtensions.RecalculateProps(new(100), new(10));
        Assert.Equal([0, 0, 90 / MathF.Sqrt(2), 90 / MathF.Sqrt(2)], new[] { cut.X, cut.Y, cut.Z, cut.W }, (a, b) => Math.Abs(a - b) < .001f);
    }

    [Theory]
    [InlineData("UIGradientLut")]
    [InlineData("UIGradientEffect")]
    public void A_gradient_has_each_colour_where_it_belongs(string effect)
    {
        using var picture = Draw($"""component="{effect}" colors="#FF0000 #00FF00 #0000FF" stops="0 .2 1" {effect}.angle="90" """);
        Assert.True(picture.GetPixel(20, 10) is { Green: > 240, Red: < 20 } && picture.GetPixel(20, 40) is { Green: > 240 }, $"{picture.GetPixel(20, 10)}");
        Assert.True(picture.GetPixel(60, 25) is { Green: > 115 and < 140, Blue: > 115 and < 140 }, $"{picture.GetPixel(60, 25)}");
    }

    [Fact]
    public void What_vertices_carry()
    {
        Assert.Equal(64 | 128 << 8 | 1 << 16, UIGradientLut.PackConfig(90, .5f, ColorBlendMode.Multiply));
        var item = new SceneObject("item");
        item.AddComponent<Shape>();
        item.Frame.Size = new(100, 80);
        var (outline, rounder, gradient) = (item.AddComponent<RectOutline>(), item.AddComponent<CornerRounder>(), item.AddComponent<UIGradientLut>());
        outline.IndependentCornerRadii = new(30, 10, -5, 50);
        outline.UseIndependentCornerRadii = true;
        Assert.Equal(new(30, 10, 40, 0), outline.GetCornerRadii(item.Frame.Box));
        rounder.SetRadii(new(12.7f, 60, 0, -1));
        Assert.Equal((new System.Numerics.Vector4(12, 40, 0, 0), true), (rounder.GetNormalizedRadii(), rounder.Independent));
        gradient.Angle = -30;
        gradient.Intensity = 7;
        Assert.Equal((330f, 1f), (gradient.Angle, gradient.Intensity));
    }
}
