using System.Numerics;

namespace Gallery;

/// <summary>Finds buttons that don't take a tap wherever they are painted.</summary>
internal static class Faces
{
    /// <summary>How many places on a button are tried in each direction.</summary>
    private const int Across = 5;
    private const float Whole = .9f;

    /// <param name="view">What is looked at.</param>
    /// <param name="isWhole">Whether the view stands by itself: a part has no place of its own in the window.</param>
    public static IEnumerable<string> In(SceneObject view, bool isWhole)
    {
        // Words make no difference.
        if (Duzu.DuzuCache.Language != Duzu.Languages.ENGLISH) yield break;
        var pointers = Stage.Current.Pointers;
        foreach (var control in view.GetComponentsInChildren<Control>(false))
        {
            var face = control.GetComponent<Graphic>();
            // What only shows something on another button lets presses through, and what lies behind all is covered by it.
            if (control is not IPointerClick || !control.IsInteractable || face is { CatchesPointer: false } || !Clashes.IsSeen(control.Object)
                || FillsWindow(control.Frame)) continue;
            foreach (var place in Places(Clashes.Visible(control.Object, control.Frame.WorldBounds)).Where(place => Misses(control, face, place)).Take(1))
                yield return $"{control.Object.Name} is painted where a press goes to {pointers.TargetAt(place)?.Name ?? "nobody"}";
        }
        if (isWhole && view.GetComponent<Duzu.PopupComponent>() is { HideOnOverlayTap: true, OverLay.Object: var shade }
            && shade.GetComponent<Shape>() is { Color.Alpha: 255 }
            && view.GetComponentsInChildren<Picture>(false).Any(picture => FillsWindow(picture.Frame) && Clashes.IsSeen(picture.Object))
            && Places(Clashes.Window).Any(place => pointers.TargetAt(place) == shade))
            yield return "fills the window, and closes when somebody misses a button";
    }

    private static bool FillsWindow(Frame frame) =>
        Clashes.Both(frame.WorldBounds, Clashes.Window) is var seen && seen.Width > Whole * Clashes.Window.Width && seen.Height > Whole * Clashes.Window.Height;

    private static IEnumerable<Vector2> Places(Box box) =>
        from i in Enumerable.Range(0, box is { Width: > 0, Height: > 0 } ? Across * Across : 0)
        select new Vector2(box.X + box.Width * (i % Across + .5f) / Across, box.Y + box.Height * (i / Across + .5f) / Across);

    private static bool Misses(Control control, Graphic? face, Vector2 place)
    {
        var there = Stage.Current.Pointers.At(place).ToArray();
        if (there.Length > 0 && there[0].Object.IsWithin(control.Object)) return false;
        if (face == null) return true;
        // Round buttons have no corners.
        if (!there.Contains(face)) return false;
        if (there[0] is TouchArea or TouchCatcher) return true;
        // Another button is seen there, or something else lies over this one. A sign beside it in the view, and smaller, belongs to its face.
        var (top, group) = (there[0].Object, control.Object.Parent!);
        if (Stage.Current.Pointers.TargetAt(place) is { } other && !group.IsWithin(other) || !top.IsWithin(group)) return false;
        while (top.Parent != group) top = top.Parent!;
        return top.Frame.WorldBounds is var sign && control.Frame.WorldBounds is var whole && sign.Width < whole.Width && sign.Height < whole.Height;
    }
}
