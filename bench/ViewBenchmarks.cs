/*
 * Measures creating, stepping, drawing and destroying three copies of one view on a stage that all
 * runs share. Setup calls Open once, which checks the size and leaves the art loaded for later
 * runs; OpenFirst clears the art before each run.
 */
using BenchmarkDotNet.Attributes;

/// <summary>Opening a view of more than 200 objects, from its file's objects to its first picture on the processor.</summary>
[MemoryDiagnoser]
public class ViewBenchmarks
{
    private const int Width = 576, Height = 1288;
    private Stage stage_ = null!;
    private Renderer renderer_ = null!;

    [GlobalSetup]
    public void Setup()
    {
        stage_ = new Stage(1280f * Height / Width);
        renderer_ = new Renderer(stage_);
        if (Open() < 200) throw new InvalidOperationException("The view is smaller than it should be");
    }

    [GlobalCleanup]
    public void CleanUp()
    {
        renderer_.Dispose();
        stage_.Dispose();
    }

    [Benchmark(Description = "opened again")]
    public int Open()
    {
        // ToArray creates the views just once; a lazy query would create new ones each time it is
        // gone through below.
        var views = Enumerable.Range(0, 3).Select(_ => Views.Create("Popups/Examples/Choice")).ToArray();
        stage_.Step(0);
        renderer_.Draw(Width, Height);
        var count = views.Sum(v => v.Descendants().Count());
        // Without this, views would pile up on the shared stage and later runs would measure more
        // than three.
        foreach (var view in views) view.DestroyNow();
        return count;
    }

    [Benchmark(Description = "opened for the first time: its art is read and drawn too")]
    public int OpenFirst()
    {
        Art.Clear();
        return Open();
    }
}
