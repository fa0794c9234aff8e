/*
 * Tests what is painted, where the pointer hits and how little is painted again, by reading single
 * pixels. World coordinates have their origin in the middle of a stage 1280 units wide with y
 * pointing up, while pixels count from the upper left, so most numbers here come from changing one
 * into the other. Box makes the coloured squares; PixelAt paints a whole new picture, while Pixel
 * and Shown read the surface a renderer keeps between frames. That difference matters, because
 * left-over paint shows on a kept surface alone.
 */
using System.Numerics;
using SkiaSharp;

namespace Engine.Tests;

public sealed class DrawingTests : IDisposable
{
    private readonly Stage stage_ = new(1280);
    public void Dispose() => stage_.Dispose();

    private static Shape Box(string name, Vector2 at, float size, SKColor color, SceneObject? parent = null)
    {
        var shape = new SceneObject(name, parent).AddComponent<Shape>();
        shape.Frame.Size = new(size);
        shape.Frame.AnchoredPosition = at;
        shape.Color = color;
        return shape;
    }

    /// <summary>
    /// At 640 pixels one pixel is two units, and y is turned over: (50, 50) becomes pixel (345,
    /// 295). The point has to lie left of 640 and above -640 to fall into the picture.
    /// </summary>
    private SKColor PixelAt(Vector2 world)
    {
        using var image = SKBitmap.Decode(stage_.Picture(640));
        return image.GetPixel((int)((world.X + 640) / 2), (int)((640 - world.Y) / 2));
    }

    /// <summary>
    /// Red covers -200 to 200 and blue -100 to 300, so (50, 50) lies in both and the later one is
    /// in front until a canvas with a higher order lifts red. GraphicsAt lists from front to back.
    /// </summary>
    [Fact]
    public void Canvases_masks_and_groups_decide_what_is_seen_and_pressed()
    {
        var red = Box("red", new(0, 0), 400, SKColors.Red);
        var blue = Box("blue", new(100, 100), 400, SKColors.Blue);
        Assert.Equal(SKColors.Blue, PixelAt(new(50, 50)));
        Assert.Equal(["blue", "red"], stage_.Renderer.GraphicsAt(new(50, 50)).Select(g => g.Object.Name));

        red.AddComponent<Canvas>().Order = 1;
        Assert.Equal(SKColors.Red, PixelAt(new(50, 50)));

        var inner = Box("inner", new(250, 0), 300, SKColors.Lime, red.Object);
        // The mask cuts inner, which reaches from 100 to 400, at red's edge at 200. So x = 150 is
        // seen and pressed, but 250 is neither.
        red.AddComponent<RectMask>();
        Assert.Equal(SKColors.Lime, PixelAt(new(150, 0)));
        Assert.NotEqual(SKColors.Lime, PixelAt(new(250, -150)));
        Assert.DoesNotContain(inner, stage_.Renderer.GraphicsAt(new(250, -150)));

        // The group holds for red and its child inner alike, so the pointer falls through both to
        // blue.
        red.AddComponent<CanvasGroup>().BlocksPointer = false;
        Assert.Equal(["blue"], stage_.Renderer.GraphicsAt(new(150, 0)).Select(g => g.Object.Name));
    }

    /// <summary>
    /// Find has to agree with what a player sees: among equals the later one, then the one a canvas
    /// raises, and no longer that one when its opacity is 0.
    /// </summary>
    [Fact]
    public void Of_several_with_one_name_a_player_means_the_frontmost()
    {
        var player = new TestStage(stage_);
        var (raised, later) = (Box("button", new(0, 0), 400, SKColors.Red), Box("button", new(0, 0), 400, SKColors.Blue));
        Assert.Same(later.Object, player.Find("button"));
        raised.AddComponent<Canvas>().Order = 1;
        Assert.Same(raised.Object, player.Find("button"));
        // As a closed popup, which waits to be used again.
        raised.AddComponent<CanvasGroup>().Opacity = 0;
        Assert.Same(later.Object, player.Find("button"));
    }

    /// <summary>
    /// Size is half of what the camera sees: 5 means 10 units over 1280, or 128 for each. Blue
    /// stands 2 units to the right of the camera and so appears at 256.
    /// </summary>
    [Fact]
    public void A_camera_decides_what_its_canvas_shows()
    {
        var world = new SceneObject("world").AddComponent<Canvas>();
        Box("red", new(3, 2), 1, SKColors.Red, world.Object);
        var blue = Box("blue", new(5, 2), 1, SKColors.Blue, world.Object);
        var camera = new SceneObject("eye", world.Object).AddComponent<CanvasCamera>();
        (camera.Size, camera.Frame.AnchoredPosition) = (5, new(3, 2));
        // A frame without length lets the camera take effect without moving time.
        stage_.Step(0);
        Assert.Equal((SKColors.Red, SKColors.Blue), (PixelAt(new(0, 0)), PixelAt(new(256, 0))));
        Assert.Equal([blue], stage_.Pointers.At(new(256, 0)));
        Assert.Equal(new Vector2(3, 2), world.Frame.ToLocal(default));
        // Pixel (160, 480) of 640 gives 160 * 2 - 640 = -320 across and 640 - 480 * 2 = -320 up.
        Assert.Equal(new Vector2(-320), stage_.Renderer.ToWorld(new(160, 480), new(640, 640)));

        (camera.Size, camera.Frame.Rotation) = (2.5f, 90);
        stage_.Step(0);
        // Half the size doubles the scale to 256 for each unit, so red now reaches 128 from the
        // middle and covers (0, 100). The camera's quarter turn to the left turns the picture to
        // the right, which brings blue from the right to 512 below.
        Assert.Equal((SKColors.Red, SKColors.Blue), (PixelAt(new(0, 100)), PixelAt(new(0, -512))));
    }

    /// <summary>
    /// The first Draw paints everything, a second without changes nothing. After that the changed
    /// areas must cover both where something was and where it is now.
    /// </summary>
    [Fact]
    public void Only_what_changed_is_painted_again()
    {
        var still = Box("still", new(-300, 300), 100, SKColors.Red);
        var moving = Box("moving", new(300, -300), 100, SKColors.Blue);
        using var renderer = new Renderer(stage_);
        Assert.Equal([SKRectI.Create(640, 640)], renderer.Draw(640, 640).Changed);
        Assert.Empty(renderer.Draw(640, 640).Changed);
        moving.Frame.AnchoredPosition += new Vector2(20, 0);
        var (surface, changed) = renderer.Draw(640, 640);
        // The box is 50 pixels wide, from 445 to 495, and moves by 10, so old and new place
        // together take 60. The few more allow for a border. Pixel 450 has been left behind and
        // 494 is still covered.
        Assert.InRange(Assert.Single(changed).Width, 60, 66);
        Assert.Equal(SKColors.Red, Pixel(surface, 170, 170));
        Assert.NotEqual(SKColors.Blue, Pixel(surface, 450, 470));
        Assert.Equal(SKColors.Blue, Pixel(surface, 494, 470));
        // What comes and goes between others leaves them alone.
        var (first, last) = (Box("first", new(-300, -300), 100, SKColors.Green), Box("last", new(300, 300), 100, SKColors.Green));
        renderer.Draw(640, 640);
        first.Object.SetActive(false);
        last.Object.SetActive(false);
        renderer.Draw(640, 640);
        Assert.Empty(renderer.Draw(640, 640).Changed);
        still.Object.SetActive(false);
        last.Object.SetActive(true);
        // Two changes far apart stay two areas and aren't joined into one that would span nearly
        // the whole picture.
        Assert.Equal(2, renderer.Draw(640, 640).Changed.Count);
        still.Object.SetActive(true);
        renderer.Draw(640, 640);
        still.Object.DestroyNow();
        Assert.NotEqual(SKColors.Red, Pixel(renderer.Draw(640, 640).Surface, 170, 170));
    }

    /// <summary>
    /// Compares the surface that is painted piece by piece with a picture painted anew. Emitters
    /// lie between boxes in the order of drawing, and everything that could upset kept layers
    /// happens along the way: bursts, new colours, hiding and destroying.
    /// </summary>
    [Fact]
    public void Confetti_lies_between_what_changes_behind_and_before_it()
    {
        var all = new SceneObject("all");
        all.Frame.Size = new(1280);
        Box("field", default, 1280, SKColors.Beige, all);
        var behind = Box("behind", new(-100, 0), 300, SKColors.Red, all);
        var showers = Enumerable.Range(0, 2).Select(i => new SceneObject($"shower {i}", all).AddComponent<ParticleEmitter>()).ToArray();
        var between = Box("between", new(0, 200), 200, SKColors.Green, all);
        var late = new SceneObject("late", all).AddComponent<ParticleEmitter>();
        var before = Box("before", new(100, 0), 300, SKColors.Blue, all);
        using var renderer = new Renderer(stage_);
        for (var frame = 0; frame < 240; frame++)
        {
            if (frame == 10) late.Burst();
            // Whole division picks the emitter: 20 / 60 is 0 and 60 / 60 is 1.
            if (frame is 20 or 60) showers[frame / 60].Burst();
            if (frame == 40) between.Color = SKColors.Yellow;
            if (frame == 70) before.Object.SetActive(false);
            if (frame == 100) showers[0].Object.DestroyNow();
            if (frame % 7 == 0) behind.Color = new((byte)frame, 0, 90);
            stage_.Step(1 / 60.0);
            var (surface, _) = renderer.Draw(640, 640);
            if (frame % 5 != 0) continue;
            using var shown = surface.Snapshot();
            using var anew = renderer.Capture(all, 640);
            using var a = SKBitmap.FromImage(shown);
            using var b = SKBitmap.FromImage(anew);
            // Smoothed edges may round differently where the areas that are painted end.
            Assert.True(Distance(a, b) < 40, $"frame {frame}: {Distance(a, b)}");
        }
    }

    /// <summary>
    /// The greatest difference in any one colour byte, not a sum, so a single wrong pixel isn't
    /// lost among many good ones. Both bitmaps must have the same size and format, as their bytes
    /// are compared by index.
    /// </summary>
    private static int Distance(SKBitmap a, SKBitmap b)
    {
        var most = 0;
        var (first, second) = (a.Bytes, b.Bytes);
        for (var i = 0; i < first.Length; i++) most = Math.Max(most, Math.Abs(first[i] - second[i]));
        return most;
    }

    private static SKColor Pixel(SKSurface surface, int x, int y)
    {
        using var bitmap = SKBitmap.FromImage(surface.Snapshot());
        return bitmap.GetPixel(x, y);
    }

    /// <summary>
    /// The label's left edge is at -150 and its top at 50, so height 40 is in the first line. There
    /// 85 units in lies "two", which is the link, and 10 units in lies "One", which is none.
    /// </summary>
    [Fact]
    public void Text_wraps_shrinks_and_finds_its_links()
    {
        var label = new SceneObject("label").AddComponent<Label>();
        label.Frame.Size = new(300, 100);
        label.Text = "One <link=\"a\">two</link> three four";
        label.Align = TextAlign.Left;
        label.Anchor = TextAnchor.Top;
        Assert.Equal(90, label.PreferredHeight(300));
        Assert.Equal("a", label.LinkAt(new(-150 + 85, 40)));
        Assert.Null(label.LinkAt(new(-150 + 10, 40)));
        label.FontSize = 200;
        label.SmallestSize = 10;
        // Letters of size 200 wouldn't fit into a height of 100. Pixel row 200 is at 240 in the
        // world, far above the label, and stays empty only if the text has been shrunk.
        using var image = SKBitmap.Decode(stage_.Picture(640));
        Assert.Equal(stage_.Renderer.Backdrop, image.GetPixel(320, 200));
    }

    [Theory]
    [InlineData("Rahul ने")]
    [InlineData("مرحبا Rahul!")]
    [InlineData("আমি জিতেছি")]
    [InlineData("王小明 陳鐵龍")]
    [InlineData("김민준 さくら タロウ")]
    public void Every_script_has_glyphs(string text)
    {
        // Runes rather than chars, so that a character made of two chars is looked up as one.
        // Spaces and control characters need no glyph.
        foreach (var rune in text.EnumerateRunes().Where(r => r.Value > 32))
        {
            using var font = new SKFont(Fonts.For(rune, 700));
            Assert.True(font.ContainsGlyph(rune.Value), rune.ToString());
        }
        var label = new SceneObject("label").AddComponent<Label>();
        label.Text = text;
        Assert.InRange(label.PreferredSize.X, 100, 400);
    }

    /// <summary>
    /// 200 units on 40 pixels make 5 for each. The box of 100 fills pixels 10 to 30, so pixel 2 is
    /// transparent at first; at 190 it begins at pixel 1 and covers it.
    /// </summary>
    [Fact]
    public void A_camera_pictures_what_stands_outside_the_screen()
    {
        var far = Box("far", new(5000, 0), 100, SKColors.Red);
        var camera = new SceneObject("camera").AddComponent<Camera>();
        (camera.Resolution, camera.Frame.Size, camera.Frame.Position) = (40, new(200), new(5000, 0));
        var pictures = 0;
        camera.Pictured += _ => pictures++;
        (SKColor, SKColor) Seen()
        {
            using var pixels = SKBitmap.FromImage(camera.Picture!);
            return (pixels.GetPixel(20, 20), pixels.GetPixel(2, 20));
        }

        stage_.Step(.02);
        Assert.Equal((SKColors.Red, default), Seen());
        stage_.Step(.02);
        // A frame in which nothing changed must not make a new picture.
        Assert.Equal(1, pictures);
        far.Color = SKColors.Lime;
        far.Frame.Size = new(190);
        camera.Frame.Rotation = 90;
        stage_.Step(.02);
        Assert.Equal((SKColors.Lime, SKColors.Lime), Seen());
        camera.Release();
        // Release takes the picture away and announces that as well, which makes the third call
        // after those of the two changed frames.
        Assert.Equal((null, 3), (camera.Picture, pictures));
    }

    /// <summary>What the window shows: only what differs is painted again.</summary>
    private SKColor Shown(Renderer renderer, int x, int y)
    {
        // The same renderer must be handed in each time: a new one paints everything at its first
        // Draw and would hide what an older frame left behind.
        stage_.Step(.02);
        using var pixels = renderer.Draw(100, 100).Surface.PeekPixels();
        return pixels.GetPixelColor(x, y);
    }

    [Fact]
    public void A_material_that_is_taken_off_leaves_no_trace()
    {
        var box = Box("box", default, 1280, SKColors.Red);
        Assert.Equal(SKColors.Red, Shown(stage_.Renderer, 50, 50));
        box.Material = Materials.Load(Materials.Greyscale);
        Assert.NotEqual(SKColors.Red, Shown(stage_.Renderer, 50, 50));
        box.Material = null;
        Assert.Equal(SKColors.Red, Shown(stage_.Renderer, 50, 50));
    }

    /// <summary>
    /// Without speed and gravity the pieces stay within the emitter's 190 units, inside the 200 the
    /// camera sees. Some pixels must be nearly opaque and others fully transparent, so no backdrop
    /// may get into the picture.
    /// </summary>
    [Fact]
    public void Confetti_in_a_camera_leaves_the_ground_transparent()
    {
        var camera = new SceneObject("camera").AddComponent<Camera>();
        (camera.Resolution, camera.Frame.Size, camera.Frame.Position) = (40, new(200), new(5000, 0));
        var confetti = new SceneObject("confetti").AddComponent<ParticleEmitter>();
        (confetti.Frame.Size, confetti.Frame.Position, confetti.Speed, confetti.Gravity) = (new(190), new(5000, 0), default, 0);
        confetti.Burst(8);
        stage_.Advance(.1);
        using var pixels = SKBitmap.FromImage(camera.Picture!);
        Assert.Contains(pixels.Pixels, p => p.Alpha > 200);
        Assert.Contains(pixels.Pixels, p => p.Alpha == 0);
    }

    /// <summary>
    /// The view is read from text because an object built in code can't be copied. Destroying the
    /// copy releases its picture; were that shared, the handle of the first camera's image would be
    /// zero afterwards.
    /// </summary>
    [Fact]
    public void A_copied_camera_has_a_picture_of_its_own()
    {
        Box("far", new(5000, 0), 100, SKColors.Red);
        var view = Views.Read("<camera resolution='40' w='200' h='200' x='5000'/>");
        view.MoveTo(stage_.Scenes.Active);
        var camera = view.GetComponent<Camera>()!;
        stage_.Step(.02);
        camera.Object.Copy().DestroyNow();
        Assert.NotEqual(IntPtr.Zero, camera.Picture!.Handle);
    }

    [Fact]
    public void Pictures_without_a_size_are_one_pixel()
    {
        using var image = stage_.Capture(0);
        Assert.Equal((1, 1), (image.Width, image.Height));
    }
}
