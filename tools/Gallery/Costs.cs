using System.Diagnostics;
using System.Numerics;

namespace Gallery;

/// <summary>
/// Measures how long the slowest of a view's first frames takes, in the middle one of three openings, and how busy a core is while nobody touches the
/// view. The first needs a machine that does nothing else.
/// </summary>
public static class Costs
{
    private const double Frame = 1 / 60.0, Settles = 60, Watched = 2;

    public static IEnumerable<string> Of(Vector2 window, string views)
    {
        // As in a window that has been open for a while: all code has run, but these pictures were never seen.
        Art.CanBlur = true;
        foreach (var (stage, _, _) in EachView.Show(window, views))
        {
            using var renderer = new Renderer(stage.Stage);
            for (var i = 0; i < 30; i++) Draw(stage.Stage, renderer, window, Frame);
        }
        var before = new Dictionary<string, double[]>();
        for (var opening = 0; opening < 2; opening++)
        {
            Forget();
            foreach (var (stage, name, _) in EachView.Show(window, views))
            {
                using var renderer = new Renderer(stage.Stage);
                before[name] = [.. before.GetValueOrDefault(name, []), Open(stage.Stage, renderer, window)];
            }
        }
        Forget();
        foreach (var (stage, name, _) in EachView.Show(window, views))
        {
            using var renderer = new Renderer(stage.Stage);
            var first = before[name].Append(Open(stage.Stage, renderer, window)).Order().ElementAt(1);
            stage.Advance(Settles);
            for (var i = 0; i < 3; i++) Draw(stage.Stage, renderer, window, Frame);
            var (work, drawn) = (Environment.CpuUsage.TotalTime, 0);
            for (var time = 0.0; time < Watched; drawn++)
            {
                var pause = stage.Stage.IsQuiet ? Stage.QuietFrame : Frame;
                Draw(stage.Stage, renderer, window, pause);
                time += pause;
            }
            work = Environment.CpuUsage.TotalTime - work;
            yield return $"{first,7:0.0} ms first, {work.TotalSeconds / Watched * 100,6:0.0} % of a core at rest, {drawn / Watched,3:0} frames a second: {name}";
        }
    }

    private static void Forget()
    {
        // Pictures that were put off are drawn meanwhile.
        Thread.Sleep(500);
        Art.Clear();
    }

    /// <summary>Draws the first frames of a view that has just opened, and returns the milliseconds that the slowest of them takes.</summary>
    private static double Open(Stage stage, Renderer renderer, Vector2 window)
    {
        var slowest = 0.0;
        for (var i = 0; i < 3; i++)
        {
            var clock = Stopwatch.StartNew();
            Draw(stage, renderer, window, Frame);
            slowest = Math.Max(slowest, clock.Elapsed.TotalMilliseconds);
        }
        return slowest;
    }

    private static void Draw(Stage stage, Renderer renderer, Vector2 window, double seconds)
    {
        stage.Step(seconds);
        if (stage.NeedsDraw) renderer.Draw((int)window.X, (int)window.Y);
    }
}
