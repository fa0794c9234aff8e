/*
 * Tests cubes, particles, masks, wide windows, mesh effects and materials by the colours they
 * leave in a picture. Plain writes one-coloured art into a temporary folder and makes it known to
 * Resources, so a pixel's colour tells which art was painted. Resources and Art are shared by the
 * whole process, so the folders are noted before a test and put back in Dispose. The stage is 1280
 * units wide, and pictures are small, so one pixel stands for many units.
 */
using System.Numerics;
using SkiaSharp;

namespace Engine.Tests;

public sealed class EffectsTests : IDisposable
{
    private readonly Stage stage_ = new(1280);
    private readonly string folder_ = Directory.CreateTempSubdirectory("duzu-art").FullName;
    /// <summary>
    /// A copy of the list and not a reference to it, as the list itself is changed by Plain and
    /// cleared in Dispose.
    /// </summary>
    private readonly List<string> folders_ = [.. Resources.Folders];

    public void Dispose()
    {
        stage_.Dispose();
        // The old folders return and are scanned, and loaded art is dropped, before the temporary
        // folder is deleted, so nothing goes on pointing into it.
        Resources.Folders.Clear();
        Resources.Folders.AddRange(folders_);
        Resources.Rescan();
        Art.Clear();
        Directory.Delete(folder_, true);
    }

    /// <summary>
    /// Gives back the name so that a call can stand where art is named. The folder is added once,
    /// but the scan is repeated each time, since the new file would otherwise stay unknown.
    /// </summary>
    private string Plain(string name, SKColor color)
    {
        File.WriteAllText(Path.Combine(folder_, name + ".svg"),
            $"""<svg xmlns="http://www.w3.org/2000/svg" width="100" height="100"><rect width="100" height="100" fill="#{color.Red:X2}{color.Green:X2}{color.Blue:X2}"/></svg>""");
        if (!Resources.Folders.Contains(folder_)) Resources.Folders.Add(folder_);
        Resources.Rescan();
        return name;
    }

    private static SKColor At(SKBitmap picture, int x, int y) => picture.GetPixel(x, y);

    /// <summary>The orientations in which a die shows its values.</summary>
    [Fact]
    public void A_cube_shows_the_face_that_is_turned_to_the_viewer()
    {
        SKColor[] colors = [SKColors.Red, SKColors.Lime, SKColors.Blue, SKColors.Yellow, SKColors.Cyan, SKColors.Magenta];
        var cube = new SceneObject("cube").AddComponent<Cube>();
        cube.Frame.Size = new(600);
        cube.Faces = [.. colors.Select((c, i) => Plain($"face{i}", c))];
        // Turn i must bring face i to the front: none, a half turn and two quarter turns around y
        // for the first four, then quarter turns around x, combined with a half turn, for the last
        // two.
        Vector3[] turns = [new(0, 0, 0), new(0, 180, 0), new(0, 90, 0), new(0, -90, 0), new(90, -180, 0), new(-90, -180, 0)];
        for (var i = 0; i < turns.Length; i++)
        {
            cube.Rotation = turns[i];
            using var picture = SKBitmap.Decode(stage_.Picture(64));
            Assert.Equal(colors[i], At(picture, 32, 32));
        }
    }

    [Fact]
    public void A_turning_cube_leaves_nothing_behind()
    {
        var cube = new SceneObject("cube").AddComponent<Cube>();
        cube.Frame.Size = new(600);
        cube.Faces = [.. Enumerable.Repeat(Plain("face", SKColors.White), 6)];
        for (var turn = 0; turn < 512; turn++)
        {
            // Three bits for each axis give 8 * 8 * 8 = 512 orientations in steps of 15 degrees.
            // Turn 83, for example, is 3, 2 and 1, which makes 45, 30 and 15 degrees.
            cube.Rotation = new Vector3(turn & 7, turn >> 3 & 7, turn >> 6) * 15;
            stage_.Step(.01);
            stage_.Renderer.Draw(320, 320);
        }
        cube.Object.SetActive(false);
        stage_.Step(.01);
        using var pixels = stage_.Renderer.Draw(320, 320).Surface.PeekPixels();
        // Once the cube is hidden, one value must fill the surface. A single edge pixel that was
        // not painted over would be a second one.
        Assert.Single(pixels.GetPixelSpan<uint>().ToArray().Distinct());
    }

    /// <summary>
    /// With a speed of 500 and a gravity of 1000 the sparks stand 500 * .25 - 500 * .25 * .25,
    /// about 94, above the emitter after .25 seconds, and again after .75. Their peak is 125 at
    /// half a second, so none may ever be above 200; without gravity they would be at 375.
    /// </summary>
    [Fact]
    public void Particles_fly_fall_and_end()
    {
        var emitter = new SceneObject("sparks").AddComponent<ParticleEmitter>();
        emitter.Frame.Size = new(10);
        emitter.Colors = [SKColors.White];
        (emitter.Lifetime, emitter.Spread, emitter.Drag, emitter.Gravity, emitter.Speed) = (new(1, 1), 0, 0, 1000, new(500, 500));
        var ended = 0;
        emitter.Finished += () => ended++;
        emitter.Burst(50);
        stage_.Advance(.25);
        Assert.True(WhiteAbove(0) > 0);
        stage_.Advance(.5);
        Assert.Equal(0, WhiteAbove(200));
        Assert.Equal(0, ended);
        // 1.05 seconds exceed the lifetime of 1, so Finished comes once for the whole burst and
        // not for each particle.
        stage_.Advance(.3);
        Assert.Equal((1, false), (ended, emitter.IsAlive));
        stage_.Renderer.Draw(64, 64);
        stage_.Advance(.1);
        // After a last Draw an ended emitter must not keep asking for new frames.
        Assert.False(stage_.NeedsDraw);

        // Counts bright pixels in a narrow strip around the middle. Two units are one pixel, and
        // ten pixels are left out as a margin: for height 200 the rows 0 to 209 are searched.
        int WhiteAbove(int height)
        {
            using var picture = SKBitmap.Decode(stage_.Picture(640));
            var count = 0;
            for (var x = 300; x < 340; x++)
                for (var y = 0; y < 320 - height / 2 - 10; y++)
                    if (At(picture, x, y).Green > 200) count++;
            return count;
        }
    }

    /// <summary>
    /// The canvas takes pixels 50 to 150 of the 200, at 12.8 units each. The stretched backdrop
    /// goes on beyond it, but the waiting shape, from 700 to 1100 units, would cover pixel 160 and
    /// must not appear.
    /// </summary>
    [Fact]
    public void A_wide_window_shows_the_backdrop_at_its_sides_and_nothing_that_waits_there()
    {
        var backdrop = new SceneObject("backdrop").AddComponent<Shape>();
        backdrop.Color = SKColors.Blue;
        backdrop.Frame.Stretch();
        var waiting = new SceneObject("waiting").AddComponent<Shape>();
        waiting.Color = SKColors.Red;
        waiting.Frame.Size = new(400);
        waiting.Frame.AnchoredPosition = new(900, 0);
        using var renderer = new Renderer(stage_);
        using var picture = SKBitmap.FromImage(renderer.Draw(200, 100).Surface.Snapshot());
        Assert.Equal(SKColors.Blue, At(picture, 2, 50));
        Assert.Equal(SKColors.Blue, At(picture, 160, 50));
        Assert.Equal(SKColors.Blue, At(picture, 198, 50));
        // Half of what can be seen of it lies on the canvas.
        waiting.Frame.AnchoredPosition = new(640, 0);
        using var after = SKBitmap.FromImage(renderer.Draw(200, 100).Surface.Snapshot());
        // Now the shape reaches over the canvas edge at pixel 150: it is seen at 145 and cut off
        // at 155.
        Assert.Equal((SKColors.Red, SKColors.Blue), (At(after, 145, 50), At(after, 155, 50)));
    }

    /// <summary>
    /// Both widths are less than the 1857 of the canvas, so neither shape reaches pixel 2 by
    /// itself. The one of 1280, the width the stage was made with, is carried on to the edge; the
    /// one of 1700 keeps its size.
    /// </summary>
    [Theory]
    [InlineData(1280, true)]
    [InlineData(1700, false)]
    public void On_a_broad_canvas_a_strip_made_for_the_narrowest_goes_on_to_the_edges_and_a_card_does_not(int width, bool goesOn)
    {
        stage_.WidthFor = _ => 1857;
        stage_.Fit(new(200, 100));
        var strip = new SceneObject("strip").AddComponent<Shape>();
        strip.Color = SKColors.Blue;
        strip.Frame.Size = new(width, 400);
        using var renderer = new Renderer(stage_);
        using var picture = SKBitmap.FromImage(renderer.Draw(200, 100).Surface.Snapshot());
        Assert.Equal(goesOn, At(picture, 2, 50) == SKColors.Blue);
    }

    /// <summary>
    /// The width is given and the height follows from the part's own shape: 200 by 100 becomes 100
    /// by 50. The corner lies outside the ellipse and stays transparent although the parent fills
    /// the whole stage behind it.
    /// </summary>
    [Fact]
    public void A_part_is_pictured_alone()
    {
        var behind = new SceneObject("behind").AddComponent<Shape>();
        behind.Frame.Stretch();
        var ring = new SceneObject("ring", behind.Object).AddComponent<Shape>();
        (ring.Kind, ring.Color) = (ShapeKind.Ellipse, SKColors.Lime);
        ring.Frame.Size = new(200, 100);
        ring.Frame.AnchoredPosition = new(300, 300);
        using var picture = SKBitmap.FromImage(stage_.Capture(100, ring.Object));
        Assert.Equal((100, 50), (picture.Width, picture.Height));
        Assert.Equal(SKColors.Lime, At(picture, 50, 25));
        Assert.Equal(0, At(picture, 1, 1).Alpha);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_mask_cuts_to_an_outline_or_a_picture(bool byPicture)
    {
        var holder = new SceneObject("mask");
        holder.Frame.Size = new(1000);
        File.WriteAllText(Path.Combine(folder_, "disc.svg"),
            """<svg xmlns="http://www.w3.org/2000/svg" width="100" height="100"><circle cx="50" cy="50" r="50"/></svg>""");
        // Called for its side effect: it adds the folder and scans it, so "disc", written just
        // before, can be found.
        Plain("any", SKColors.Red);
        if (byPicture) holder.AddComponent<Picture>().Art = "disc";
        else holder.AddComponent<Shape>().Kind = ShapeKind.Ellipse;
        holder.AddComponent<ShapeMask>();
        var inside = new SceneObject("inside", holder).AddComponent<Shape>();
        inside.Color = SKColors.Lime;
        inside.Frame.Stretch();
        var after = new SceneObject("after").AddComponent<Shape>();
        after.Color = SKColors.Blue;
        after.Frame.Size = new(100);
        after.Frame.AnchoredPosition = new(-590, 590);
        using var picture = SKBitmap.Decode(stage_.Picture(128));
        Assert.Equal(SKColors.Lime, At(picture, 64, 64));
        // At 10 units a pixel this is (-440, 440): inside the holder's square, which reaches to
        // 500, but about 622 from the middle and so outside the circle. A mask that cut to the
        // rectangle would show green here.
        Assert.Equal(stage_.Renderer.Backdrop, At(picture, 20, 20));
        // This shape comes after the masked ones and lies outside the mask, so it is seen only if
        // the cutting has ended with the holder.
        Assert.Equal(SKColors.Blue, At(picture, 4, 4));
    }

    private sealed class Halver : GraphicEffect, IMeshEffect
    {
        public void ChangeMesh(VertexList mesh)
        {
            // A disabled effect leaves the mesh as it is, which gives the shape its own colour
            // back.
            if (!IsRunning) return;
            // The vertex is a copy, so the changed one has to be written back to its index.
            for (var i = 0; i < mesh.Count; i++) mesh[i] = mesh[i] with { Color = mesh[i].Uv0.X < .5f ? SKColors.Red : SKColors.Blue };
        }
    }

    [Fact]
    public void Effects_colour_the_vertices_and_materials_paint()
    {
        var shape = new SceneObject("shape").AddComponent<Shape>();
        shape.Frame.Size = new(1280);
        var effect = shape.Object.AddComponent<Halver>();
        var (left, right) = Ends();
        // Colours blend from one side to the other between the vertices, so pixels a little inside
        // the edges are nearly, not exactly, pure red and blue.
        Assert.True(left is { Red: > 240, Blue: < 15 } && right is { Red: < 15, Blue: > 240 }, $"{left} {right}");
        effect.Enabled = false;
        Assert.Equal((SKColors.White, SKColors.White), Ends());
        shape.Color = SKColors.Red;
        shape.Material = Materials.Load(Materials.Greyscale);
        // The same amount of red and green in what was pure red shows that the material has taken
        // the colour out.
        Assert.Equal(Ends().Left.Red, Ends().Left.Green);

        (SKColor Left, SKColor Right) Ends()
        {
            using var picture = SKBitmap.Decode(stage_.Picture(200));
            return (At(picture, 2, 100), At(picture, 197, 100));
        }
    }
}
