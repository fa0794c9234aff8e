/*
 * Compares a renderer that repaints only what changed with what the picture ought to be. The
 * random test applies Change again and again, lets the stage's renderer follow, and holds its
 * pixels against those of a fresh Renderer that has no past. The other tests fix single cases:
 * gaps in a cover, seams between repainted parts, memory used per frame, and the NeedsDraw flag.
 * Add, Change and Toggle share items_ and random_, and Pixels turns a drawn surface into an array
 * by rows.
 */
using System.Numerics;
using SkiaSharp;

namespace Engine.Tests;

/// <summary>Only what differs is painted again: after any change the window must look as if all had been.</summary>
public sealed class RedrawTests : IDisposable
{
    private const int Width = 300, Height = 200;
    private readonly Stage stage_ = new(1280);
    private readonly List<SceneObject> items_ = [];
    /// <summary>
    /// Replaced for each seed, so that a seed named in a failure gives the same changes again.
    /// </summary>
    private Random random_ = new(0);

    public void Dispose() => stage_.Dispose();

    private static SKColor[] Pixels(Renderer renderer)
    {
        using var pixels = renderer.Draw(Width, Height).Surface.PeekPixels();
        // Index i stands for column i % Width in row i / Width. The colours are copied into an
        // array, so they outlast the next draw on the same surface.
        return [.. Enumerable.Range(0, Width * Height).Select(i => pixels.GetPixelColor(i % Width, i / Width))];
    }

    /// <summary>Edges may stand half a pixel further: what was painted while it changed isn't held to whole ones.</summary>
    private static bool IsNear(SKColor color, SKColor[] picture, int x, int y)
    {
        // The range starts inside out, so the first neighbour sets both ends. The loops then cover
        // up to five by five pixels, cut off at the borders of the picture.
        var (least, most) = (new Vector3(255), Vector3.Zero);
        for (var row = Math.Max(0, y - 2); row <= Math.Min(Height - 1, y + 2); row++)
            for (var column = Math.Max(0, x - 2); column <= Math.Min(Width - 1, x + 2); column++)
            {
                var near = picture[row * Width + column];
                (least, most) = (Vector3.Min(least, new(near.Red, near.Green, near.Blue)), Vector3.Max(most, new(near.Red, near.Green, near.Blue)));
            }
        var own = new Vector3(color.Red, color.Green, color.Blue);
        // The distance to the box of neighbouring colours is measured, not to any one of them.
        // With neighbours from black to (100, 0, 0), a pixel of (120, 0, 0) is 20 away and passes.
        return Vector3.Distance(Vector3.Clamp(own, least, most), own) < 30;
    }

    /// <summary>Nothing is painted where it's surely hidden; it must be wherever a part of it can be seen.</summary>
    [Theory]
    [InlineData("corner", 900, 500)]
    [InlineData("glass", 0, 0)]
    [InlineData("half faded", 0, 0)]
    [InlineData("", 0, 0)]
    public void What_lies_behind_is_seen_wherever_there_is_a_gap(string gap, int x, int y)
    {
        Shape Box(float width, float height, SKColor color)
        {
            var shape = new SceneObject("box").AddComponent<Shape>();
            (shape.Frame.Size, shape.Color) = (new(width, height), color);
            return shape;
        }
        using var renderer = new Renderer(stage_);
        Box(3000, 3000, SKColors.Red);
        var cover = Box(1900, 1100, SKColors.White);
        // The corner's circle has its centre at (550, 150). The point (900, 500) is about 495 from
        // it, more than 400, so it lies outside the cover and the red must show.
        if (gap == "corner") cover.Radius = 400;
        if (gap == "glass") cover.Color = SKColors.White.WithAlpha(100);
        if (gap == "half faded") cover.AddComponent<CanvasGroup>().Opacity = .5f;
        var dot = Box(30, 30, SKColors.Blue);
        dot.Frame.AnchoredPosition = new(x, y);
        stage_.Step(0);
        // The dot has to be in a first picture. Hiding it then makes the place under it be painted
        // again, and there the red box may be left out only if the cover hides it fully.
        Pixels(renderer);
        dot.Enabled = false;
        stage_.Step(0);
        // Units run upwards from the centre and pixels downwards from the top, at 200 pixels for
        // 1280 units. So (900, 500) becomes column 290 in row 21.
        var pixel = Pixels(renderer)[(int)(Height / 2f - y * Height / 1280f) * Width + (int)(Width / 2f + x * Height / 1280f)];
        // White has as much red as green, so a surplus of red means that the back box shines
        // through. Only the case with an empty gap expects none.
        Assert.Equal(gap.Length > 0, pixel.Red > pixel.Green + 50);
    }

    /// <summary>
    /// Needs at least one item: Add asks for the count first, and Change calls it only from six
    /// items on.
    /// </summary>
    private SceneObject Any() => items_[random_.Next(items_.Count)];
    private Vector2 Place() => new(random_.Next(-600, 600), random_.Next(-600, 600));
    private SKColor Colour() => new((byte)random_.Next(256), (byte)random_.Next(256), (byte)random_.Next(256));

    private string Add()
    {
        // About half of the new items hang below an older one, so later changes to a parent also
        // reach children.
        var item = new SceneObject("item", items_.Count > 0 && random_.Next(2) == 0 ? Any() : null);
        item.Frame.Size = new(random_.Next(50, 900), random_.Next(50, 900));
        item.Frame.AnchoredPosition = Place();
        items_.Add(item);
        switch (random_.Next(5))
        {
            // The targets are evaluated from left to right, so the label exists by the time
            // GetComponent looks for it.
            case 0: (item.AddComponent<Label>().Text, item.GetComponent<Label>()!.FontSize) = ("Text", 200); return "label";
            case 1:
                // Without speed or gravity and with a very long life the particles stay where they
                // are. Otherwise two renderers could differ by time alone.
                var confetti = item.AddComponent<ParticleEmitter>();
                (confetti.Speed, confetti.Gravity, confetti.Lifetime, confetti.Size) = (default, 0, new(1e6f), new(100));
                confetti.Burst(8);
                return "confetti";
            default:
                var shape = item.AddComponent<Shape>();
                shape.Color = Colour();
                // A gradient is kept as pixels.
                if (random_.Next(2) == 0) shape.Fill = [Colour(), Colour()];
                break;
        }
        return "add";
    }

    /// <summary>
    /// The first call on an item adds the component, later ones switch it off and on, so both ways
    /// of changing are met.
    /// </summary>
    private string Toggle<T>() where T : Component, new()
    {
        var item = Any();
        if (item.GetComponent<T>() is { } there) there.Enabled = !there.Enabled;
        else item.AddComponent<T>();
        return typeof(T).Name;
    }

    private string Change()
    {
        // Keeps enough items for overlaps and nesting, also after a destroyed one took its
        // descendants along.
        if (items_.Count < 6) return Add();
        var item = Any();
        switch (random_.Next(15))
        {
            case 0: return Add();
            case 1: item.Frame.AnchoredPosition = Place(); return "move";
            case 2: item.SetActive(!item.ActiveSelf); return "switch";
            case 3: item.SiblingIndex = random_.Next(4); return "order";
            // An item without the wanted component is left as it is, and the name is still
            // returned: the list in a failure may hold steps that did nothing.
            case 4: if (item.GetComponent<Graphic>() is { } graphic) graphic.Color = Colour(); return "colour";
            case 5:
                if (item.GetComponent<Graphic>() is { } painted)
                    painted.Material = random_.Next(2) == 0 ? null : Materials.Load(random_.Next(2) == 0 ? Materials.Greyscale : Materials.Silhouette); return "material";
            case 6: return Toggle<RectMask>();
            case 7: return Toggle<WideArea>();
            case 8: return Toggle<Canvas>();
            case 9: if (item.GetComponent<Canvas>() is { } canvas) (canvas.Order, canvas.OverridesOrder) = (random_.Next(-2, 3), random_.Next(2) == 0); return "canvas";
            case 10: return Toggle<CanvasGroup>();
            case 11: if (item.GetComponent<CanvasGroup>() is { } group) group.Opacity = random_.Next(3) / 2f; return "opacity";
            case 12: item.Frame.Rotation = random_.Next(4) * 45; return "turn";
            case 13: item.Frame.Size = new(random_.Next(0, 1400), random_.Next(0, 1400)); return "size";
            default:
                // The list is cleared of them while the tree can still be walked. Left in, Any
                // could pick an object that is gone.
                foreach (var gone in item.Descendants().ToArray()) items_.Remove(gone);
                item.DestroyNow();
                return "destroy";
        }
    }

    [Fact]
    public void After_any_change_nothing_old_is_left()
    {
        stage_.Fit(new(Width, Height));
        for (var seed = 0; seed < 15; seed++)
        {
            random_ = new(seed);
            var done = new List<string>();
            for (var i = 0; i < 40; i++)
            {
                done.Add(Change());
                // What moved stands on whole pixels in the next picture.
                for (var n = 0; n < 3; n++)
                {
                    stage_.Step(.001);
                    // The third picture is drawn by Pixels below, so each change gets three steps
                    // and three draws.
                    if (n < 2) stage_.Renderer.Draw(Width, Height);
                }
                var now = Pixels(stage_.Renderer);
                // Has kept nothing from earlier frames, so whatever it shows was painted from the
                // present state of the stage.
                using var fresh = new Renderer(stage_);
                fresh.Draw(Width, Height);
                var whole = Pixels(fresh);
                // A pixel is wrong only if it differs from the fresh one and also fits none of the
                // colours around that place. Fewer than 20 of the 60000 are let pass.
                var wrong = Enumerable.Range(0, now.Length).Count(at => now[at] != whole[at] && !IsNear(now[at], whole, at % Width, at / Width));
                Assert.True(wrong < 20, $"{wrong} pixels are old with seed {seed} after {string.Join(", ", done.TakeLast(4))}");
            }
            // All seeds use one stage, so it is emptied before the next one begins.
            foreach (var item in items_) item.DestroyNow();
            items_.Clear();
        }
    }

    [Fact]
    public void Parts_that_are_painted_one_after_another_meet()
    {
        stage_.Fit(new(Width, Height));
        var button = new SceneObject("button").AddComponent<Shape>();
        (button.Frame.Size, button.Fill) = (new(800, 400), [SKColors.Red, SKColors.Blue]);
        var dot = new SceneObject("dot").AddComponent<Shape>();
        (dot.Frame.Size, dot.Color) = (new(100, 800), SKColors.White);
        void Draw(int pictures)
        {
            for (; pictures > 0; pictures--)
            {
                stage_.Step(.001);
                stage_.Renderer.Draw(Width, Height);
            }
        }
        // Units for one pixel. The button is first moved by half of that, so its edges fall
        // between whole pixels while it changes.
        var pixel = stage_.ScreenSize.Y / Height;
        button.Frame.AnchoredPosition = new(0, pixel / 2);
        Draw(3);
        button.Frame.Size = new(180 * pixel, 60 * pixel);
        Draw(2);
        // Only now is the strip under the dot uncovered, after the rest of the button was painted
        // at its new size.
        dot.Object.SetActive(false);
        Draw(1);
        var now = Pixels(stage_.Renderer);
        SKColor[] Column(int x) => [.. Enumerable.Range(0, Height).Select(y => now[y * Width + x])];
        // Column 100 lies beside the dot's strip and column 150 within it, and both are inside the
        // button, which is 180 pixels wide. If they differ, the strip was painted with other edges
        // than its surroundings.
        Assert.Equal(Column(Width / 3), Column(Width / 2));
    }

    [Fact]
    public void A_frame_in_which_things_move_leaves_no_garbage()
    {
        using var stage = new Stage();
        using var renderer = new Renderer(stage);
        var card = new SceneObject("card").AddComponent<Shape>();
        (card.Radius, card.Frame.Size) = (20, new(300, 200));
        var label = new SceneObject("label", card.Object).AddComponent<Label>();
        (label.Text, label.Frame.Size) = ("Player", new(200, 60));
        var row = new SceneObject("row").AddComponent<Row>();
        var bar = new SceneObject("bar", row.Object).AddComponent<Shape>();
        void Run(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                // The remainder makes the values change in every frame and jump back after fifty,
                // so the run stays within the same bounds however long it is.
                card.Frame.AnchoredPosition = new(i % 50, 0);
                bar.Frame.Size = new(100 + i % 50, 20);
                stage.Step(1 / 60.0);
                renderer.Draw(320, 569);
            }
        }
        long Garbage()
        {
            // Counts this thread only, so what other threads allocate meanwhile doesn't matter.
            var before = GC.GetAllocatedBytesForCurrentThread();
            Run(100);
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }
        // Whatever is made once, at first use, is made here and stays out of the measurement.
        Run(100);
        // The runtime makes something of its own now and then. What frames leave is there each time.
        Assert.Equal(0, Enumerable.Range(0, 5).Min(_ => Garbage()));
    }

    [Fact]
    public void Whatever_changes_the_picture_asks_for_a_new_one()
    {
        var place = new SceneObject("place");
        place.Frame.AnchoredPosition = new(300, 0);
        var item = new SceneObject("item");
        item.AddComponent<Shape>();
        var group = new SceneObject("group").AddComponent<CanvasGroup>();
        var mask = new SceneObject("mask").AddComponent<RectMask>();
        // The order counts, as each change builds on those before: switching the group or the mask
        // off alters the picture only because the item was put inside it earlier.
        foreach (var change in new Action[]
        {
            () => item.SetParent(place, false), () => item.MoveTo(stage_.Scenes.Permanent), () => item.SetParent(group.Object, false),
            () => group.Enabled = false, () => group.IgnoresParent = true, () => item.SetParent(mask.Object, false),
            () => mask.Enabled = false, () => item.MoveToBack(),
        })
        {
            // What stops moving is drawn once more.
            for (var i = 0; i < 3; i++)
            {
                stage_.Step(.01);
                stage_.Renderer.Draw(Width, Height);
            }
            // Without rest beforehand the check after the change would hold for any change, even
            // one that went unnoticed.
            Assert.False(stage_.NeedsDraw);
            change();
            Assert.True(stage_.NeedsDraw);
        }
    }
}
