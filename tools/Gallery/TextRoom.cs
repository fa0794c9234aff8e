using Engine;

namespace Gallery;

/// <summary>Finds texts of which something is missing or stands outside its place, and those that are too small to read.</summary>
public static class TextRoom
{
    /// <summary>11 pixels in a window of 1440 x 900, and in one of 640 x 1138.</summary>
    private const float SmallestBroad = 28, SmallestUpright = 22;
    /// <summary>So far letters may reach without anybody seeing it.</summary>
    private const float Near = 3;

    public static IEnumerable<string> Faults(SceneObject view, bool isWhole)
    {
        var graphics = view.GetComponentsInChildren<Graphic>(false).Where(IsDrawn).ToArray();
        var places = Array.ConvertAll(graphics, graphic => graphic is Label label ? label.Ink : graphic.Frame.WorldBounds);
        var smallest = isWhole && Stage.IsBroad(Clashes.Window.Size) ? SmallestBroad : SmallestUpright;
        for (var i = 0; i < graphics.Length; i++)
            if (graphics[i] is Label label && Clashes.Visible(label.Object, places[i]) is { Width: > 0, Height: > 0 })
                foreach (var fault in Faults(label, smallest, isWhole).Concat(Meets(label, places[i], graphics, places)).Take(1))
                    yield return $"'{label.Text.Replace('\n', ' ')}' ({label.Object.Parent?.Name}/{label.Object.Name}) {fault}";
    }

    private static bool IsDrawn(Graphic graphic) =>
        (graphic is Label label ? label.Text.Trim().Length > 0 : graphic is Shape or Picture && graphic.Color.Alpha > 40) && Clashes.IsSeen(graphic.Object);

    private static IEnumerable<string> Faults(Label label, float smallest, bool isWhole)
    {
        var size = label.Standing.Size * MathF.Sqrt(MathF.Abs(label.Frame.World.GetDeterminant()));
        if (size < smallest - .5f) yield return $"is only {size:0} high";
        if (label.SplitsWords) yield return "goes on in the next line within a word";
        var ground = false;
        for (var around = label.Object.Parent; around != null; around = around.Parent)
        {
            if (!ground && around.GetComponent<Graphic>() is { } graphic && IsDrawn(graphic))
            {
                ground = true;
                // Names stand below what they belong to.
                if (around.Frame.Contains(label.Frame.WorldBounds.Center) && label.ReachesOut(around.Frame, Near)) yield return $"sticks out of {around.Name}";
            }
            // The rest is scrolled into sight.
            if (around.GetComponent<ScrollView>() != null || around.GetComponent<BannerScrollSnapBase>() != null) yield break;
            if (around.GetComponent<Mask>() != null && label.ReachesOut(around.Frame, Near))
            {
                yield return $"is cut off by {around.Name}";
                yield break;
            }
        }
        // A part has no place of its own in the window, and wheels turn out of it.
        if (isWhole && MathF.Abs(label.Frame.World.M12) < .01f && label.ReachesOut(Clashes.Window, 0)) yield return "is cut off by the window";
    }

    /// <summary>What isn't in its own frame hides something, or is hidden.</summary>
    private static IEnumerable<string> Meets(Label label, Box ink, Graphic[] graphics, Box[] places)
    {
        if (!label.ReachesOut(label.Frame, Near)) yield break;
        if (!label.Standing.Fits) yield return "has too little room";
        var frame = label.Frame.WorldBounds;
        for (var i = 0; i < graphics.Length; i++)
        {
            if (label.Object.IsWithin(graphics[i].Object) || graphics[i].Object.IsWithin(label.Object) || places[i].Contains(ink.Center)) continue;
            var shared = Clashes.Both(places[i], ink);
            if (shared.Width <= Near || shared.Height <= ink.Height / 4) continue;
            var inside = Clashes.Both(shared, frame);
            if (inside.Width < shared.Width - Near || inside.Height < shared.Height - Near) yield return $"runs into {graphics[i].Object.Name}";
        }
    }
}
