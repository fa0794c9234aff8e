using BenchmarkDotNet.Attributes;
using Engine;
using Engine.Testing;

/// <summary>Opening a view of more than 200 objects: at most 10 ms, from its file's objects to their places on the screen.</summary>
[MemoryDiagnoser]
public class ViewBenchmarks
{
    private const string Words = "A text that is long enough to take more than a single line of the column in which it stands with all the others";
    private TestStage stage_ = null!;
    private Label[] texts_ = [];
    private int changes_;

    [GlobalSetup]
    public void Setup()
    {
        stage_ = new TestStage();
        if (Open() < 200) throw new InvalidOperationException("The view is smaller than it should be");
        var page = Views.Read("<column w='1000'>" + string.Concat(Enumerable.Range(0, 50).Select(i => $"<row w='*'><text w='*' text='{Words} {i}'/></row>")) + "</column>");
        page.MoveTo(stage_.Stage.Scenes.Active);
        texts_ = page.GetComponentsInChildren<Label>(true).ToArray();
        stage_.Stage.Step(0);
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

    /// <summary>One of fifty texts that wrap says something else.</summary>
    [Benchmark]
    public void ChangeText()
    {
        texts_[25].Text = $"{Words} {++changes_ % 100}";
        stage_.Stage.Step(0);
    }
}
