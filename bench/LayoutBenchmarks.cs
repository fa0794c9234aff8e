/*
 * Lays out a column of fifty wrapping texts once for each value of InArabic, then measures what a
 * single changed text costs. Setup already steps the stage, so ChangeText doesn't pay for the
 * first layout; CleanUp disposes of the stage that both share.
 */
using BenchmarkDotNet.Attributes;

/// <summary>Changes one of fifty texts that wrap, and lays everything out again.</summary>
[MemoryDiagnoser]
public class LayoutBenchmarks
{
    private const string Words = "A text that is long enough to take more than a single line of the column in which it stands with all the others";
    private Stage stage_ = null!;
    private Label[] texts_ = [];
    private int changes_;

    /// <summary>Whether everything stands mirrored, as in Arabic.</summary>
    [Params(false, true)]
    public bool InArabic { get; set; }

    [GlobalSetup]
    public void Setup()
    {
        stage_ = new Stage();
        Texts.RightToLeft = InArabic;
        var page = Views.Read("<column w='1000'>" + string.Concat(Enumerable.Range(0, 50).Select(i => $"<row w='*'><text w='*' text='{Words} {i}'/></row>"))
            + "</column>");
        page.MoveTo(stage_.Scenes.Active);
        texts_ = page.GetComponentsInChildren<Label>(true).ToArray();
        stage_.Step(0);
    }

    [GlobalCleanup]
    public void CleanUp() => stage_.Dispose();

    [Benchmark]
    public void ChangeText()
    {
        // The counter gives 1 to 99, then 0 and 1 again, so no call sets the text that the call
        // before it left there.
        texts_[25].Text = $"{Words} {++changes_ % 100}";
        stage_.Step(0);
    }
}
