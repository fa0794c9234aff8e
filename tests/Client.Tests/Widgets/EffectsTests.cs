/*
 * Checks drawing effects in two ways: by the pixels of a small view captured from a test stage,
 * and by the vertices and material values an effect produces. Draw serves the first way, and Box
 * the second, with a mesh that the tests hand to ChangeMesh themselves. Captured pixels count y
 * from the top, while mesh positions count it upwards, so the same edge has opposite signs in the
 * two kinds of test.
 */
using System.Numerics;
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
        // One short step lets the stage take in the new view before it is captured.
        stage_.Advance(.02);
        // At a width of 100 one pixel is one unit of the view, so tests can use its measures as
        // pixel positions. The caller disposes the bitmap.
        return SKBitmap.FromImage(stage_.Stage.Capture(100, shape));
    }

    /// <summary>
    /// Angle 0 runs from the bottom up and 90 from left to right; 45 goes from the lower left to
    /// the upper right, and 270 from right to left.
    /// </summary>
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

    /// <summary>
    /// The colour on top is transparent black. Multiplying by it leaves nothing, and the difference
    /// to it changes nothing. At half intensity the result lies halfway: FF becomes 80, 80 becomes
    /// 40 and 40 becomes 20. Intensity 0 leaves the colour below as it was.
    /// </summary>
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
        // Green lies at 20 and blue at 100, so 60 is halfway between them and has about half of
        // each.
        Assert.True(picture.GetPixel(60, 25) is { Green: > 115 and < 140, Blue: > 115 and < 140 }, $"{picture.GetPixel(60, 25)}");
    }

    [Fact]
    public void What_vertices_carry()
    {
        // The lowest byte holds the angle as a part of the full circle, the next one the
        // intensity, and the mode follows above: 90 of 360 degrees is a quarter, or 64, and .5
        // gives 128.
        Assert.Equal(64 | 128 << 8 | 1 << 16, UIGradientLut.PackConfig(90, .5f, ColorBlendMode.Multiply));
        var gradient = new SceneObject("item").AddComponent<UIGradientLut>();
        (gradient.Angle, gradient.Intensity) = (-30, 7);
        // An angle wraps around, from -30 to 330, while an intensity is held at 1.
        Assert.Equal((330f, 1f), (gradient.Angle, gradient.Intensity));
    }

    /// <summary>
    /// The limit is half the shorter side: 40 in a box of 100 by 60 becomes 30. Fractions are
    /// dropped, so 12.7 gives 12, and a negative radius gives 0.
    /// </summary>
    [Theory]
    [InlineData(40, 100, 60, 30)]
    [InlineData(12.7, 100, 100, 12)]
    [InlineData(40, 0, 0, 0)]
    [InlineData(-3, 100, 60, 0)]
    public void A_radius_fits_its_rectangle(float radius, float width, float height, int fits) =>
        Assert.Equal(fits, CornerRounderExtensions.NormalizeAngleToSize(radius, width, height));

    /// <summary>
    /// A box around the origin, made of six vertices for two triangles. The mesh is not tied to the
    /// item, so an effect changes it only when a test passes it on.
    /// </summary>
    private static (SceneObject Item, VertexList Mesh) Box(float width, float height)
    {
        var (item, mesh) = (new SceneObject("item"), new VertexList());
        item.AddComponent<Shape>();
        item.Frame.Size = new(width, height);
        mesh.AddBox(item.Frame.Box, SKColors.White);
        return (item, mesh);
    }

    /// <summary>
    /// A spread of 4 adds 4 on each side, which makes 208 by 108 whatever the blur is. The blur
    /// shows in the tag instead: -1 with it and -.75 without.
    /// </summary>
    [Theory]
    [InlineData(8, 208, 108, -1)]
    [InlineData(0, 208, 108, -.75)]
    public void A_box_casts_a_shadow_as_large_as_it_spreads(float blur, float width, float height, float tag)
    {
        var (item, mesh) = Box(200, 100);
        var shadow = item.AddComponent<UIBoxShadow>();
        (shadow.dropSpread, shadow.dropBlur) = (4, blur);
        shadow.ChangeMesh(mesh);
        Assert.Equal(12, mesh.Count);
        // The six copies for the shadow come before the box's own six vertices, so that the shadow
        // lies beneath. Their middle is at -8, the shadow's default offset, as only spread and
        // blur were set.
        var copies = Enumerable.Range(0, 6).Select(i => mesh[i]).ToArray();
        Assert.Equal((width, height, -8f),
            (copies.Max(v => v.Position.X) - copies.Min(v => v.Position.X), copies.Max(v => v.Position.Y) - copies.Min(v => v.Position.Y),
                (copies.Max(v => v.Position.Y) + copies.Min(v => v.Position.Y)) / 2));
        // Each copy carries half the size of the shadow, here 104 by 54, while the box behind them
        // keeps its own half size of 100 by 50.
        Assert.All(copies, v => Assert.Equal((width / 2, height / 2, tag, blur), (v.Uv1.X, v.Uv1.Y, v.Uv0.Z, v.Uv2.W)));
        Assert.Equal((100f, 50f, 1f), (mesh[6].Uv1.X, mesh[6].Uv1.Y, mesh[6].Uv0.Z));
        shadow.dropShadowEnabled = false;
        var (_, plain) = Box(200, 100);
        shadow.ChangeMesh(plain);
        Assert.Equal(6, plain.Count);
    }

    [Fact]
    public void Of_two_drop_shadows_the_first_that_is_on_is_soft()
    {
        var (item, mesh) = Box(200, 100);
        var (first, second) = (item.AddComponent<UIDropShadow>(), item.AddComponent<UIDropShadow>());
        first.spread = 6;
        item.AddComponent<CornerRounder>().SetRadii(new(20));
        first.ChangeMesh(mesh);
        second.ChangeMesh(mesh);
        // Two shadows and the box make three groups of six, told apart by Normal.X.
        Assert.Equal([-1, 0, 1], new[] { mesh[0], mesh[6], mesh[12] }.Select(v => v.Normal.X));
        var material = first.ChangeMaterial(null)!;
        // As the first shadow is on, the second passes on the material it was given and makes none
        // of its own.
        Assert.Same(material, second.ChangeMaterial(material));
        // The spread of 6 is added to half the box, 100 by 50, and to the radius of 20, which
        // gives 106 by 56 and 26. The radii of the box itself are kept beside them.
        Assert.Equal((new Vector2(106, 56), new Vector4(26), new Vector4(20)),
            (material.Get<Vector2>("_ShadowHalfSize"), material.Get<Vector4>("_ShadowRadii"),
                material.Get<Vector4>("_OriginalRadii")));
        // Switched off, the first shadow hands back the null it got, and the second takes over the
        // soft one.
        first.Enabled = false;
        Assert.Null(first.ChangeMaterial(null));
        Assert.NotNull(second.ChangeMaterial(null));
    }

    [Fact]
    public void An_outline_has_corners_of_its_own_and_nothing_within()
    {
        var (item, _) = Box(100, 80);
        var outline = item.AddComponent<RectOutline>();
        outline.IndependentCornerRadii = new(30, 10, -5, 50);
        outline.UseIndependentCornerRadii = true;
        // The limit is half of 80: 50 becomes 40 and -5 becomes 0. The last two corners also
        // change places in the result.
        Assert.Equal(new(30, 10, 40, 0), outline.GetCornerRadii(item.Frame.Box));
        using var picture = Draw("""color="#FF0000" component="RectOutline" outlineWidth="10" cornerRadius="20" """);
        // The middle is empty, the pixel at 1, 1 lies outside the rounded corner, and the one at
        // 50, 5 is in the middle of the band of 10.
        Assert.Equal([0, 0, 255], new[] { picture.GetPixel(50, 25), picture.GetPixel(1, 1), picture.GetPixel(50, 5) }.Select(pixel => (int)pixel.Alpha));
    }

    [Fact]
    public void A_shadow_within_is_darkest_at_the_edge()
    {
        // The drop shadow is off, so that only the inner one darkens the white shape. It has to
        // fade inwards and leave the middle at full white.
        using var picture = Draw("""color="#FFFFFF" component="UIBoxShadow" innerShadowColor="#000000" innerBlur="10" dropShadowEnabled="false" """);
        var (edge, near, middle) = (picture.GetPixel(0, 25).Red, picture.GetPixel(4, 25).Red, picture.GetPixel(50, 25).Red);
        Assert.True(edge < near && near < middle && middle == 255 && edge < 160, $"{edge} {near} {middle}");
    }

    [Fact]
    public void A_gradient_of_a_background_is_made_once()
    {
        var pool = GradientMatPoolController.Instance;
        var rare = pool.GetMaterial(GradientPresetKey.RareAssetsBg);
        Assert.Same(rare, pool.GetMaterial(GradientPresetKey.RareAssetsBg));
        Assert.Equal((2f, 0f, 1f), (rare.Get<float>("_ColorCount"), rare.Get<float>("_ColorPos0"), rare.Get<float>("_ColorPos1")));
        Assert.Same(pool.GetMaterial(GradientPresetKey.NONE), pool.GetMaterial(GradientPresetKey.BoardPopupBg));
        // Works on a copy, as the preset material is shared and would carry these values into
        // other uses.
        var three = GradientPresetLibrary.Material.Copy();
        GradientPresetLibrary.ApplyPreset(new() { colorCount = 12, positions = [0, .2f, .4f], colors = [] }, three);
        // Twelve colours are cut to 8, a position that was not given becomes 1, and a missing
        // colour becomes white.
        Assert.Equal((8f, .4f, 1f, SKColors.White),
            (three.Get<float>("_ColorCount"), three.Get<float>("_ColorPos2"), three.Get<float>("_ColorPos3"), three.Get<SKColor>("_Color5")));
    }

    /// <summary>
    /// The places are corners of the box except in the last case: 50, 0 lies halfway up the right
    /// side, so the effect has to cut the mesh there to give the middle colour a vertex.
    /// </summary>
    [Theory]
    [InlineData(0, 0, -50, -25)]
    [InlineData(45, 0, -50, -25)]
    [InlineData(90, 0, -50, 25)]
    [InlineData(270, 1, -50, 25)]
    [InlineData(0, .5, 50, 0)]
    public void A_run_of_colours_has_each_where_its_key_lies(float angle, float time, float x, float y)
    {
        var (item, mesh) = Box(100, 50);
        var run = item.AddComponent<UIGradientEffect>();
        (run.Angle, run.Gradient) = (angle, new([SKColors.Red, SKColors.Lime, SKColors.Blue]));
        run.ChangeMesh(mesh);
        // Triangles that meet share a place but not a vertex, so several can be found here, and
        // all of them must agree.
        var there = Enumerable.Range(0, mesh.Count).Select(i => mesh[i]).Where(v => Math.Abs(v.Position.X - x) + Math.Abs(v.Position.Y - y) < .01f).ToArray();
        Assert.NotEmpty(there);
        Assert.All(there, vertex => Assert.Equal(time switch { 0 => SKColors.Red, 1 => SKColors.Blue, _ => SKColors.Lime }, vertex.Color));
    }

    /// <summary>
    /// The band has 45 stations: 11 for each of four corners and one more that closes it. Two
    /// vertices at each make 90, and a filled centre adds a third for 135. The 44 stretches between
    /// them take two triangles each, or four when filled.
    /// </summary>
    [Theory]
    [InlineData(false, 90, 88)]
    [InlineData(true, 135, 176)]
    public void A_band_goes_once_around(bool isFilled, int vertices, int triangles)
    {
        var band = new SceneObject("item").AddComponent<SpriteOutline>();
        band.FillCenter = isFilled;
        var (mesh, all) = (new VertexList(), new List<Vertex>());
        var length = band.Build(mesh, new(0, 0, 300, 200));
        mesh.ReadTriangles(all);
        // The length is measured along the middle of the band. The straight parts make 2 × 200 + 2
        // × 100 = 600. The band reaches 100 outwards from corners of radius 50, so its middle
        // turns at radius 100, and four quarters of that are 200π.
        Assert.Equal((vertices, 3 * triangles, 600 + 200 * MathF.PI), (mesh.Count, all.Count, length));
        var step = vertices / 45;
        // It begins at the lower left, and the first corner ends on the left.
        Assert.Equal((new Vector3(50, 0, 0), new Vector3(50, -100, 0)), (Round(mesh[0].Position), Round(mesh[1].Position)));
        // Uv0.X is the share of the length passed so far: 50π of the whole after the first corner,
        // and exactly 1 at the last station, which lies where the first did.
        Assert.Equal((new Vector3(0, 50, 0), 50 * MathF.PI / length), (Round(mesh[10 * step].Position), mesh[10 * step].Uv0.X), Near);
        Assert.Equal((new Vector3(50, 0, 0), 1f), (Round(mesh[44 * step].Position), mesh[44 * step].Uv0.X));
    }

    private static Vector3 Round(Vector3 v) => new(MathF.Round(v.X, 2), MathF.Round(v.Y, 2), MathF.Round(v.Z, 2));
    /// <summary>
    /// The places are rounded already and must be equal, while the share is a quotient of floats
    /// and gets a small tolerance.
    /// </summary>
    private static bool Near((Vector3 Place, float U) one, (Vector3 Place, float U) other) => one.Place == other.Place && Math.Abs(one.U - other.U) < 1e-5f;

    /// <summary>
    /// Half the shorter side, 100 in a box of 300 by 200, is the upper limit in both cases. A
    /// common radius has no lower limit, so -5 stays, but radii given for each corner stop at 0.
    /// </summary>
    [Theory]
    [InlineData(false, 20, 0, 20, 20, 20)]
    [InlineData(false, -5, 0, -5, -5, -5)]
    [InlineData(false, 500, 0, 100, 100, 100)]
    [InlineData(true, 0, -5, 0, 0, 0)]
    [InlineData(true, 0, 500, 100, 100, 100)]
    public void Corners_of_a_band_fit_its_box(bool isEach, float radius, float each, float a, float b, float c)
    {
        var band = new SceneObject("item").AddComponent<SpriteOutline>();
        (band.CornerRadius, band.UseIndependentCornerRadii, band.IndependentCornerRadii) = (radius, isEach, new(each));
        Assert.Equal(new Vector4(a, b, c, a), band.GetCornerRadii(new(0, 0, 300, 200)));
    }

    [Fact]
    public void Lights_run_along_a_band()
    {
        var view = Engine.Views.Read("""
            <object w="100" h="60"><spriteOutline art="Art/band-lights" margin="10" outlineWidth="10" cornerRadius="20" period="20"/></object>
            """);
        view.MoveTo(stage_.Stage.Scenes.Active);
        stage_.Advance(.02);
        using var picture = SKBitmap.FromImage(stage_.Stage.Capture(100, view));
        // Row 5 runs through the middle of the upper band, and 40 pixels cover the period of 20
        // twice, so both a full light and a gap must turn up.
        var edge = Enumerable.Range(30, 40).Select(x => picture.GetPixel(x, 5).Alpha).ToArray();
        Assert.True(edge.Max() == 255 && edge.Min() == 0 && picture.GetPixel(50, 30).Alpha == 0, string.Join(' ', edge));
    }
}
