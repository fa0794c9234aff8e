/*
 * Watches the log's count of failures on each frame, and shows the count and the latest message in
 * a strip when it differs from the last one seen. Create hangs the component on a topmost canvas
 * under the permanent scene object; OnCreated builds the strip hidden, and OnFrame fills and shows
 * it.
 */
using SkiaSharp;

namespace Engine;

/// <summary>Tells developers at the window's upper edge what has failed. A tap takes it away, until something else fails.</summary>
internal sealed class FailureStrip : Component, IPointerClick
{
    private const float Height = 64;
    private SceneObject strip_ = null!;
    private Label label_ = null!;
    private int seen_;

    public static void Create(Stage stage)
    {
        var item = SceneObject.Detached("Failures");
        item.MoveTo(stage.Scenes.Permanent);
        var canvas = item.AddComponent<Canvas>();
        (canvas.Layer, canvas.Order) = (CanvasLayer.TopMost, int.MaxValue);
        item.Frame.Stretch();
        item.AddComponent<FailureStrip>();
    }

    protected internal override void OnCreated()
    {
        // The strip is a child of its own, so hiding it leaves this component's object active.
        strip_ = new SceneObject("Strip", Object);
        var frame = strip_.Frame;
        (frame.AnchorMin, frame.AnchorMax, frame.Pivot, frame.SizeDelta) = (new(0, 1), new(1, 1), new(.5f, 1), new(0, Height));
        strip_.AddComponent<Shape>().Color = new SKColor(0xB0, 0x1E, 0x2E);
        label_ = new SceneObject("Text", strip_).AddComponent<Label>();
        label_.Frame.Stretch();
        (label_.Color, label_.FontSize, label_.Wraps, label_.Shortens, label_.IsRich, label_.Margins) = (SKColors.White, 32, false, true, false, new(24, 0,
            24, 0));
        strip_.SetActive(false);
    }

    protected internal override void OnFrame()
    {
        if (Log.Failures == seen_) return;
        seen_ = Log.Failures;
        label_.Text = $"{seen_}: {Log.LatestFailure}";
        strip_.SetActive(seen_ > 0);
    }

    /// <summary>
    /// Leaves seen_ as it is: the same count doesn't bring the strip back.
    /// </summary>
    public void OnPointerClick(Touch touch) => strip_.SetActive(false);
}
