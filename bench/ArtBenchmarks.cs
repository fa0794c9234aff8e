using BenchmarkDotNet.Attributes;

/// <summary>A screen with many large pictures, painted anew: it must not matter how many pixels they take together.</summary>
public class ArtBenchmarks
{
    private const int Width = 2560, Height = 1440;
    private Stage stage_ = null!;
    private Renderer renderer_ = null!;
    private int frame_;

    [Params(20, 40)]
    public int MillionPixels { get; set; }

    [GlobalSetup]
    public void Open()
    {
        stage_ = new Stage { WidthFor = _ => Width };
        stage_.Fit(new(Width, Height));
        renderer_ = new Renderer(stage_);
        // Each a little larger than the one before, so that none can share its pixels.
        for (var pixels = 0f; pixels < MillionPixels * 1e6f;)
        {
            var picture = new SceneObject("Picture").AddComponent<Picture>();
            picture.Art = "Art/coins-large";
            picture.Frame.Size = new(900 + frame_++);
            var scale = Height / stage_.ScreenSize.Y;
            pixels += picture.Frame.Size.X * scale * picture.Frame.Size.Y * scale;
        }
        Paint();
    }

    [GlobalCleanup]
    public void Close()
    {
        renderer_.Dispose();
        stage_.Dispose();
    }

    [Benchmark]
    public void Paint()
    {
        renderer_.Backdrop = new((byte)frame_++, 0, 0);
        stage_.Step(1 / 60.0);
        renderer_.Draw(Width, Height);
    }
}
