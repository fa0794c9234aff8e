using System.Diagnostics;

/// <summary>The game in the lobby, drawn on the processor at the size of a window, such as "720x1280".</summary>
internal sealed class DrawnScreen : IDisposable
{
    private readonly int width_, height_;
    private readonly Renderer renderer_;

    public Stage Stage { get; }

    /// <param name="prepare">What the lobby must know before it opens.</param>
    public DrawnScreen(string size, Action? prepare = null)
    {
        (width_, height_) = (int.Parse(size.Split('x')[0]), int.Parse(size.Split('x')[1]));
        AppFolder.Path = Path.Combine(Path.GetTempPath(), "DuzuBench");
        // As the window does while the lobby is shown.
        Warmth.Prepare(typeof(Stage).Assembly, typeof(Startup).Assembly).Wait();
        Stage = new() { WidthFor = CanvasScaleController.ReferenceWidth };
        Stage.Fit(new(width_, height_));
        renderer_ = new(Stage);
        DuzuCache.Init();
        TWLanguageManager.Instance.ProcessLanguage.WaitForProcessing();
        prepare?.Invoke();
        SceneController.Instance.loadLobbyScene();
    }

    /// <summary>The next frame, and how many milliseconds it took.</summary>
    public double Draw()
    {
        var start = Stopwatch.GetTimestamp();
        Stage.Step(1 / 60.0);
        if (Stage.NeedsDraw) renderer_.Draw(width_, height_);
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    public void Dispose()
    {
        renderer_.Dispose();
        Stage.Dispose();
    }
}
