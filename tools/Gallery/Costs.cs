using System.Diagnostics;
using System.Numerics;
using Engine;

namespace Gallery;

/// <summary>What views cost on the processor: to open for the first time, and each second while nobody touches them.</summary>
public static class Costs
{
    private const double Frame = 1 / 60.0, Settles = 40, Watched = 2;

    public static IEnumerable<string> Of(Vector2 window, string views)
    {
        // As in a window that has been open for a while: all code has run, but these pictures were never seen.
        Art.CanBlur = true;
        foreach (var (stage, _, _) in EachView.Show(window, views))
        {
            using var renderer = new Renderer(stage.Stage);
            for (var i = 0; i < 30; i++) Draw(stage.Stage, renderer, window, Frame);
        }
        Art.Clear();
        foreach (var (stage, name, _) in EachView.Show(window, views))
        {
            using var renderer = new Renderer(stage.Stage);
            var first = 0.0;
            // What opens shows within its first frames.
            for (var i = 0; i < 3; i++) first = Math.Max(first, Draw(stage.Stage, renderer, window, Frame));
            stage.Advance(Settles);
            for (var i = 0; i < 3; i++) Draw(stage.Stage, renderer, window, Frame);
            var (work, drawn) = (0.0, 0);
            for (var time = 0.0; time < Watched; drawn++)
            {
                var pause = stage.Stage.IsQuiet ? Stage.QuietFrame : Frame;
                work += Draw(stage.Stage, renderer, window, pause);
                time += pause;
            }
            yield return $"{first,7:0.0} ms first, {work / Watched / 10,6:0.0} % of a core at rest, {drawn / Watched,3:0} frames a second: {name}";
        }
    }

    /// <summary>Milliseconds that this thread has worked: the same however busy the machine is.</summary>
    private static double Draw(Stage stage, Renderer renderer, Vector2 window, double seconds)
    {
        var before = Work();
        stage.Step(seconds);
        if (stage.NeedsDraw) renderer.Draw((int)window.X, (int)window.Y);
        return Work() - before;
    }

    private static double Work() => long.Parse(File.ReadAllText("/proc/thread-self/schedstat").Split(' ')[0]) / 1e6;
}
