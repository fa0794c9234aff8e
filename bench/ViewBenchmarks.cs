using BenchmarkDotNet.Attributes;
using Engine;
using Engine.Testing;

/// <summary>Opening a view of more than 200 objects: at most 10 ms, from its file's objects to their places on the screen.</summary>
[MemoryDiagnoser]
public class ViewBenchmarks
{
    private TestStage stage_ = null!;

    [GlobalSetup]
    public void Setup()
    {
        stage_ = new TestStage();
        if (Open() < 200) throw new InvalidOperationException("The view is smaller than it should be");
    }

    [GlobalCleanup]
    public void CleanUp() => stage_.Dispose();

    [Benchmark]
    public int Open()
    {
        var views = Enumerable.Range(0, 3).Select(_ => Views.Create("Popups/Examples/Choice")).ToArray();
        stage_.Stage.Step(0);
        var count = views.Sum(v => v.Descendants().Count());
        foreach (var view in views) view.DestroyNow();
        return count;
    }
}
