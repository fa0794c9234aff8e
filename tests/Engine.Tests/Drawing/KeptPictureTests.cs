/*
 * Renders through a real Renderer to check when costly graphics and vector art are drawn anew and
 * when a kept picture serves again. Dear counts its own Draw calls, Add puts one on the stage, and
 * Paint runs three frames and returns how many draws they took. The other two tests look at the
 * pixels or at the identity of the images from Art. Counter, Art and Resources are static and
 * outlive a test, so Paint, Dispose and the finally blocks put them back.
 */
using SkiaSharp;

namespace Engine.Tests;

/// <summary>What is dear to draw is drawn once, for all who look alike, and stays as long as somebody shows it.</summary>
public sealed class KeptPictureTests : IDisposable
{
    private readonly Stage stage_ = new(1280);
    private readonly Renderer renderer_;

    public KeptPictureTests() => renderer_ = new(stage_);

    public void Dispose()
    {
        // The renderer was built on the stage and goes before it. Art is static, so pictures given
        // to it would otherwise reach the next test.
        renderer_.Dispose();
        stage_.Dispose();
        Art.Clear();
    }

    private sealed class Dear : Graphic
    {
        /// <summary>
        /// Static, since the draws of all instances are added up: six graphics that share one
        /// picture must give 1.
        /// </summary>
        public static int Drawn { get; set; }
        protected override bool IsCostly => true;
        protected override void Draw(SKCanvas canvas, SKRect rect, float opacity)
        {
            Drawn++;
            canvas.Clear(Color);
        }
    }

    private Dear Add(SKColor color, float size = 100)
    {
        var graphic = new SceneObject("dear").AddComponent<Dear>();
        graphic.Color = color;
        graphic.Frame.Size = new(size);
        return graphic;
    }

    private int Paint()
    {
        Dear.Drawn = 0;
        for (var i = 0; i < 3; i++)
        {
            stage_.Step(.01);
            // A new backdrop in each frame makes the frames differ, so a count of 1 shows that the
            // picture itself was reused.
            renderer_.Backdrop = new((byte)i, 0, 0);
            renderer_.Draw(400, 400);
        }
        return Dear.Drawn;
    }

    [Fact]
    public void Equal_looks_share_one_picture_also_after_they_were_hidden()
    {
        var first = Add(SKColors.Red);
        for (var i = 0; i < 5; i++) Add(SKColors.Red);
        Assert.Equal(1, Paint());
        first.Object.SetActive(false);
        // Five equal graphics still show the picture, so neither hiding one nor bringing it back
        // costs a draw. Below, another colour and another size are two new looks.
        Assert.Equal(0, Paint());
        first.Object.SetActive(true);
        Assert.Equal(0, Paint());
        Add(SKColors.Blue);
        Add(SKColors.Red, 50);
        Assert.Equal(2, Paint());
        using var pixels = renderer_.Draw(400, 400).Surface.PeekPixels();
        // 400 pixels show 1280 units, so the blue box of 100 covers about 184 to 216 and the red
        // one of 50 about 192 to 208. Pixel 188 therefore meets only blue.
        Assert.Equal((SKColors.Red, SKColors.Blue), (pixels.GetPixelColor(200, 200), pixels.GetPixelColor(188, 188)));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Large_art_in_grey_is_sharp_once_it_has_been_drawn(bool byMaterial)
    {
        var stripes = string.Concat(Enumerable.Range(0, 100).Select(i => $"<rect x='{i * 8}' width='4' height='800'/>"));
        Art.Give("stripes", $"<svg xmlns='http://www.w3.org/2000/svg' width='800' height='800'><rect width='800' height='800' fill='red'/>{stripes}</svg>");
        Art.CanBlur = true;
        try
        {
            var picture = new SceneObject("stripes").AddComponent<Picture>();
            picture.Art = "stripes";
            picture.Frame.Size = new(1200);
            if (byMaterial) picture.Material = Materials.Load(Materials.Greyscale);
            else picture.Greyscale = true;
            int Contrast()
            {
                stage_.Step(.01);
                using var pixels = renderer_.Draw(1280, 1280).Surface.PeekPixels();
                // A pair of stripes is 8 units of 800, hence 12 pixels at a size of 1200. Forty
                // pixels span more than three pairs, so both shades are met if the art is sharp.
                var row = Enumerable.Range(600, 40).Select(x => (int)pixels.GetPixelColor(x, 640).Red).ToArray();
                return row.Max() - row.Min();
            }
            Assert.True(Contrast() < 40);
            // Contrast steps the stage and draws, so each test of the condition is also a new
            // frame.
            LoopbackServer.Await(stage_, () => Contrast() > 70);
        }
        finally { Art.CanBlur = false; }
    }

    [Fact]
    public void Art_on_the_screen_stays_whatever_else_is_drawn()
    {
        var folder = Directory.CreateTempSubdirectory().FullName;
        File.WriteAllText(Path.Combine(folder, "square.svg"),
            "<svg xmlns='http://www.w3.org/2000/svg' width='100' height='100'><rect width='100' height='100' fill='red'/></svg>");
        Resources.Folders.Add(folder);
        Resources.Rescan();
        try
        {
            var picture = new SceneObject("square").AddComponent<Picture>();
            picture.Art = "square";
            picture.Frame.Size = new(640);
            Paint();
            // 640 units are 200 pixels in a picture of 400 for 1280, so this asks for the very
            // size that is on the screen. The one of 1000 is shown nowhere.
            var shown = Art.Image("square", 200, 200);
            var first = Art.Image("square", 1000, 1000);
            for (var i = 0; i < 30; i++)
            {
                Art.Image("square", 1001 + i, 1000);
                Paint();
            }
            Assert.NotNull(shown);
            Assert.Same(shown, Art.Image("square", 200, 200));
            // A new image here proves that the thirty sizes did push something out, without which
            // the line above would show nothing.
            Assert.NotSame(first, Art.Image("square", 1000, 1000));
        }
        finally
        {
            Resources.Folders.Remove(folder);
            Resources.Rescan();
            Directory.Delete(folder, true);
        }
    }
}
