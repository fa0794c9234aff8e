using System.Numerics;

namespace Gallery;

/// <summary>Finds texts that are printed on each other, and buttons that a press doesn't reach.</summary>
internal static class Clashes
{
    /// <summary>How far the places of two texts may overlap: there is air around letters, and more of it above and below.</summary>
    private const float Near = 10, NearLines = .35f;

    public static IEnumerable<string> In(SceneObject view)
    {
        var labels = view.GetComponentsInChildren<Label>(false).Where(label => label.Text.Trim().Length > 0 && IsSeen(label.Object)).ToArray();
        var places = Array.ConvertAll(labels, label => Visible(label.Object, label.Ink));
        for (var i = 0; i < labels.Length; i++)
            for (var j = i + 1; j < labels.Length; j++)
            {
                var (one, other) = (places[i], places[j]);
                var shared = Both(one, other);
                if (shared.Width <= Near || shared.Height <= Math.Max(Near, NearLines * Math.Min(one.Height, other.Height))) continue;
                if (!Hides(labels[i].Object, labels[j].Object, shared) && !Hides(labels[j].Object, labels[i].Object, shared))
                    yield return $"'{Short(labels[i])}' and '{Short(labels[j])}' are printed on each other";
            }
        foreach (var button in view.GetComponentsInChildren<Button>(false))
        {
            var whole = button.Frame.WorldBounds;
            if (!button.IsInteractable || !IsSeen(button.Object) || button.Object.GetComponent<Graphic>() is not (Shape or Picture)) continue;
            // A press beside a popup closes it.
            if (whole.Width > .9f * view.Frame.WorldBounds.Width) continue;
            var part = Visible(button.Object, whole);
            // The rest of a list, and other pages, are scrolled into sight, and what stands in no panel may still come.
            if (button.Object.GetComponentInParent<ScrollView>() != null || button.Object.GetComponentInParent<BannerScrollSnapBase>() != null) continue;
            if (part.Height < whole.Height / 2 || part.Width < whole.Width / 2)
            {
                if (button.Object.GetComponentInParent<FoldingColumn>() != null) yield return $"{button.Object.Name} is outside the window";
            }
            else
            {
                var target = Stage.Current.Pointers.TargetAt(part.Center);
                if (target == null || !target.IsWithin(button.Object) && !button.Object.IsWithin(target))
                    yield return $"{button.Object.Name} lies under {target?.Name ?? "something else"}";
            }
        }
    }

    private static string Short(Label label) => label.Text.Length > 30 ? label.Text[..30] + "…" : label.Text;

    public static bool IsSeen(SceneObject item)
    {
        if (item.GetComponent<Graphic>() is { Color.Alpha: < 40 }) return false;
        for (var around = item; around != null; around = around.Parent)
            if (around.GetComponent<CanvasGroup>() is { Opacity: < .6f } || around.Frame.Scale.X == 0) return false;
        return true;
    }

    /// <summary>The part of a thing that the window and the masks around it leave to be seen.</summary>
    public static Box Visible(SceneObject item, Box place)
    {
        for (var around = item.Parent; around != null; around = around.Parent)
            if (around.GetComponent<RectMask>() != null) place = Both(place, around.Frame.WorldBounds);
        return Both(place, Window);
    }

    public static Box Window
    {
        get
        {
            var window = Stage.Current.ScreenSize + new Vector2(2 * Stage.Current.SideWidth, 0);
            return new(-window.X / 2, -window.Y / 2, window.X, window.Y);
        }
    }

    public static Box Both(Box one, Box other)
    {
        var (x, y) = (Math.Max(one.X, other.X), Math.Max(one.Y, other.Y));
        return new(x, y, Math.Max(0, Math.Min(one.Right, other.Right) - x), Math.Max(0, Math.Min(one.Top, other.Top) - y));
    }

    /// <summary>Whether a text stands on something of its own that covers the other one, such as a badge or a bubble.</summary>
    private static bool Hides(SceneObject above, SceneObject below, Box place)
    {
        for (var around = above.Parent; around != null && !below.IsWithin(around); around = around.Parent)
        {
            var covered = Both(around.Frame.WorldBounds, place);
            if (around.GetComponent<Graphic>() is not (null or Label) && covered.Width * covered.Height > .8f * place.Width * place.Height) return true;
        }
        return false;
    }
}
