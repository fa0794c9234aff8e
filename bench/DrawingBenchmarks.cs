/*
 * Measures what painting one crowded screen costs through the engine's Stage and Renderer, with
 * plain Skia calls as the baseline. Open builds the scene, draws it once, and lets OpenBare
 * prepare the same picture as ready images and text blobs. The benchmarks then reuse that state:
 * three of them drive the stage or the renderer, and Bare copies what was prepared. The card's
 * measures stand in Open as well as in DrawCard and Bare, so a change in one place must be
 * repeated in the others to keep the ratio fair.
 */
using System.Numerics;
using BenchmarkDotNet.Attributes;
using SkiaSharp;

/// <summary>
/// A screen as full as the lobby, on the processor, at the size of a small window: 300 graphics, 60 texts, ten of them moving.
/// Beside it the same picture by bare calls into Skia, so that the cost of the engine shows as a ratio.
/// </summary>
[MemoryDiagnoser]
public class DrawingBenchmarks
{
    private const int Width = 576, Height = 1288, Cards = 60;
    private static readonly string[] art_ = ["coin", "gem", "cash", "gift"];
    private static readonly SKColor[] cream_ = [new(0xFF, 0xFD, 0xF6), new(0xFF, 0xEB, 0xCB)];

    private Stage stage_ = null!;
    private Renderer renderer_ = null!;
    private readonly List<Frame> moving_ = [];
    private int frame_;

    [GlobalSetup]
    public void Open()
    {
        // The stage is 1280 units wide and has the proportions of the window: 1280 * 1288 / 576 is
        // about 2862 units high. One unit is therefore 0.45 pixels.
        stage_ = new Stage(1280f * Height / Width);
        renderer_ = new Renderer(stage_);
        var backdrop = new SceneObject("Backdrop").AddComponent<Picture>();
        backdrop.Art = "Art/backdrop-lobby";
        backdrop.Mode = PictureMode.Cover;
        backdrop.Frame.Stretch();
        for (var i = 0; i < Cards; i++)
        {
            var card = new SceneObject($"Card {i}").AddComponent<Shape>();
            card.Frame.Size = new(280, 150);
            card.Frame.AnchoredPosition = CardPlace(i);
            (card.Radius, card.Fill, card.Lip, card.LipColor, card.Light) = (32, cream_, 12, new(0xC0, 0x8A, 0x56), 5);
            for (var j = 0; j < 4; j++)
            {
                var picture = new SceneObject("Picture", card.Object).AddComponent<Picture>();
                picture.Art = "Art/" + art_[j];
                picture.Frame.Size = new(60, 60);
                picture.Frame.AnchoredPosition = new(-100 + 66 * j, 30);
                // Cards 0, 6, 12 and so on up to 54 give their first picture, which makes ten.
                if (i % 6 == 0 && j == 0) moving_.Add(picture.Frame);
            }
            var label = new SceneObject("Label", card.Object).AddComponent<Label>();
            label.Frame.Size = new(260, 60);
            label.Frame.AnchoredPosition = new(0, -35);
            (label.Text, label.FontSize, label.FontWeight, label.Color) = ($"Player {i}", 42, 800, new(0x3B, 0x16, 0x31));
        }
        // One step and one draw here keep first-time work in the setup, outside the measurements.
        stage_.Step(1 / 60.0);
        renderer_.Draw(Width, Height);
        OpenBare();
    }

    /// <summary>
    /// Four columns 300 units apart and fifteen rows 175 apart, from the centre with y upwards:
    /// card 5 is at (-150, 1125).
    /// </summary>
    private static Vector2 CardPlace(int i) => new(-450 + 300 * (i % 4), 1300 - 175 * (i / 4));

    [GlobalCleanup]
    public void Close()
    {
        renderer_.Dispose();
        stage_.Dispose();
    }

    [Benchmark(Description = "ten things moving")]
    public void Moving()
    {
        frame_++;
        // x runs from -100 to -51 and jumps back, so the place differs from that of the call
        // before and there is something to redraw.
        foreach (var frame in moving_) frame.AnchoredPosition = new(-100 + frame_ % 50, 30);
        stage_.Step(1 / 60.0);
        renderer_.Draw(Width, Height);
    }

    [Benchmark(Description = "nothing moving")]
    public void Still()
    {
        stage_.Step(1 / 60.0);
        if (stage_.NeedsDraw) renderer_.Draw(Width, Height);
    }

    [Benchmark(Description = "everything painted anew")]
    public void Whole()
    {
        frame_++;
        // The cast wraps after 255, but the colour still differs from that of the call before. The
        // stage isn't stepped, so drawing alone is measured.
        renderer_.Backdrop = new((byte)frame_, 0, 0);
        renderer_.Draw(Width, Height);
    }

    // The same by hand, as quick as Skia can: all that can be is drawn once and copied to whole pixels, and letters have their final size.
    private readonly SKSurface bare_ = SKSurface.Create(new SKImageInfo(Width, Height));
    private readonly SKPaint paint_ = new() { IsAntialias = true };
    private readonly SKTextBlob[] texts_ = new SKTextBlob[Cards];
    private readonly float[] textWidths_ = new float[Cards];
    private SKImage back_ = null!;
    private SKImage[] images_ = [];
    private SKImage card_ = null!;

    private void OpenBare()
    {
        const float scale = Width / 1280f;
        back_ = Art.Image("Art/backdrop-lobby", Width, Height)!;
        images_ = [.. art_.Select(a => Art.Image("Art/" + a, (int)(60 * scale), (int)(60 * scale))!)];
        card_ = DrawCard(scale);
        var font = new SKFont(Fonts.Inter(800), 42 * scale) { Subpixel = true };
        for (var i = 0; i < Cards; i++)
        {
            texts_[i] = SKTextBlob.Create($"Player {i}", font)!;
            textWidths_[i] = font.MeasureText($"Player {i}");
        }
    }

    private SKImage DrawCard(float scale)
    {
        using var face = SKShader.CreateLinearGradient(new(0, -75), new(0, 63), cream_, SKShaderTileMode.Clamp);
        using var light = SKShader.CreateLinearGradient(new(0, -75), new(0, 0),
            [SKColors.White.WithAlpha(150), SKColors.White.WithAlpha(0)], SKShaderTileMode.Clamp);
        using var surface = SKSurface.Create(new SKImageInfo((int)MathF.Ceiling(280 * scale), (int)MathF.Ceiling(150 * scale)));
        var canvas = surface.Canvas;
        canvas.Scale(scale);
        // From here the origin is the card's centre, in stage units but with y downwards.
        canvas.Translate(140, 75);
        paint_.Color = new(0xC0, 0x8A, 0x56);
        // The lip comes first: the same shape as the face, 12 units lower, so that just its lower
        // edge shows once the face covers it.
        canvas.DrawRoundRect(SKRect.Create(-140, -63, 280, 138), 32, 32, paint_);
        paint_.Color = SKColors.White;
        paint_.Shader = face;
        canvas.DrawRoundRect(SKRect.Create(-140, -75, 280, 138), 32, 32, paint_);
        paint_.Shader = light;
        paint_.Style = SKPaintStyle.Stroke;
        paint_.StrokeWidth = 5;
        // A stroke 5 wide, inset by 3.5, leaves 1 unit of the face outside it. Its gradient has
        // faded out at half the card's height.
        canvas.DrawRoundRect(SKRect.Create(-136.5f, -71.5f, 273, 131), 28, 28, paint_);
        // Bare uses the same paint_, and both gradients are disposed on return, so neither the
        // stroke nor a shader may stay set.
        paint_.Style = SKPaintStyle.Fill;
        paint_.Shader = null;
        return surface.Snapshot();
    }

    [Benchmark(Baseline = true, Description = "bare Skia, everything")]
    public void Bare()
    {
        const float scale = Width / 1280f;
        var canvas = bare_.Canvas;
        paint_.Color = SKColors.White;
        Copy(back_, 0, 0);
        for (var i = 0; i < Cards; i++)
        {
            var place = CardPlace(i);
            // Skia's y grows downwards, hence the minus. Card 0 at (-450, 1300) lands on pixel
            // (85.5, 59).
            var (x, y) = (Width / 2f + place.X * scale, Height / 2f - place.Y * scale);
            paint_.Color = SKColors.White;
            Copy(card_, x - 140 * scale, y - 75 * scale);
            // Copy wants the top left corner: the centre at -100 less half of 60 is -130, and 30
            // above the card's centre plus half of 60 is -60.
            for (var j = 0; j < 4; j++) Copy(images_[j], x + (-130 + 66 * j) * scale, y - 60 * scale);
            paint_.Color = new(0x3B, 0x16, 0x31);
            // Text is drawn from the left end of its baseline, so half the measured width is taken
            // off to centre it.
            canvas.DrawText(texts_[i], x - textWidths_[i] / 2, y + 50 * scale, paint_);
        }
    }

    private void Copy(SKImage image, float x, float y) =>
        bare_.Canvas.DrawImage(image, MathF.Round(x), MathF.Round(y), new SKSamplingOptions(SKFilterMode.Nearest), paint_);
}
