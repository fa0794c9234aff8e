using System.Numerics;

namespace Duzu;

/// <summary>
/// The place where news cards come and go. Each screen keeps one free, where a card covers nothing to read or to press. Only one card shows there at a
/// time.
/// </summary>
public static class NewsPlace
{
    /// <param name="Room">The place, in the world.</param>
    /// <param name="Rises">Whether a card there grows from its lower edge: below it is something that mustn't be covered.</param>
    public readonly record struct Spot(Box Room, bool Rises = false);

    private const float Width = 384, Height = 188, Gap = 24, FromTop = 6, UprightWidth = 1132, UprightHeight = 144, UprightGap = 16;
    /// <summary>The tag of a popup's title.</summary>
    private const string Title = "title";

    /// <summary>Finds the place that the present scene keeps free; null while there is none.</summary>
    public static Func<Spot?>? OfScene { private get; set; }

    /// <summary>The card that shows now: others wait until it has gone.</summary>
    public static SceneObject? Speaker { get; set; }
    /// <summary>Whether a card shows now. A closed popup that is kept for its next use doesn't count.</summary>
    public static bool IsTaken => Speaker.Exists() && Speaker.IsActive && Speaker.GetComponent<PopupComponent>() is not { IsActive: false };
    /// <summary>Whether the window is broad: cards are narrow and high there.</summary>
    public static bool IsBroad => PopupLayer.IsBroad(Window.Size);

    private static Box Window => new(-Stage.Current.ScreenSize.X / 2 - Stage.Current.SideWidth, -Stage.Current.ScreenSize.Y / 2,
        Stage.Current.ScreenSize.X + 2 * Stage.Current.SideWidth, Stage.Current.ScreenSize.Y);

    /// <summary>The place that is free now; null while a card has to wait until the popup has closed.</summary>
    public static Spot? Find() => PopupController.Instance.Foremost is { } popup ? Over(popup) : OfScene?.Invoke();

    /// <summary>A place at the top edge of the window, in the middle of a gap.</summary>
    /// <param name="middle">The middle of the gap, in the world.</param>
    /// <param name="fromTop">How far below the top edge of the window, in units of popups.</param>
    public static Spot AtTop(float middle, float fromTop)
    {
        var window = Window;
        var unit = PopupLayer.UnitOf(window.Size);
        var size = (IsBroad ? new Vector2(Width, Height) : new(UprightWidth, UprightHeight)) * unit;
        return new(new(middle - size.X / 2, window.Top - fromTop * unit - size.Y, size.X, size.Y));
    }

    /// <summary>The place at a popup: beside the title of a broad window, above that of an upright one, where nothing can be pressed.</summary>
    public static Spot? Over(SceneObject popup)
    {
        // While it opens it still grows.
        if (popup.GetComponent<PopupComponent>()?.Content?.Frame is not { } content || content.Scale == Vector2.One) return Beside(popup);
        var scale = content.Scale;
        content.Scale = Vector2.One;
        var spot = Beside(popup);
        content.Scale = scale;
        return spot;
    }

    /// <summary>The plate with the title of a popup; null when the popup has none.</summary>
    public static SceneObject? TitleOf(SceneObject popup) => popup.Descendants(false).FirstOrDefault(item => item.Tag == Title);

    private static Spot? Beside(SceneObject popup)
    {
        if (popup.GetComponent<PopupBase>() is { IsFull: true } || TitleOf(popup) is not { } plate) return null;
        var (window, title) = (Window, plate.Frame.WorldBounds);
        var unit = PopupLayer.UnitOf(window.Size);
        var (wide, gap) = (Width * unit, (IsBroad ? Gap : UprightGap) * unit);
        // What scrolls may be anywhere in its view. A press beside a popup closes it: that button is as large as the window.
        Box[] others = [title, .. popup.GetComponentsInChildren<Component>(false)
            .Where(part => part is ScrollView || part is IPointerClick and not TouchCatcher && part.Object.GetComponentInParent<ScrollView>() == null)
            .Select(part => part.Frame.WorldBounds).Where(box => box.Width < window.Width || box.Height < window.Height)];
        bool IsFree(Spot spot)
        {
            var room = spot.Room with { X = spot.Room.X - gap + 1, Width = spot.Room.Width + 2 * gap - 2 };
            return room.X >= window.X && room.Right <= window.Right && !others.Any(room.Overlaps);
        }
        var places = !IsBroad ? [AtTop(0, UprightGap)]
            : others.Where(other => other.Right >= title.Right).OrderBy(other => other.Right).Select(other => other.Right + gap)
                .Prepend(title.X - gap - wide).Select(left => AtTop(left + wide / 2, FromTop));
        return places.Cast<Spot?>().FirstOrDefault(spot => IsFree(spot!.Value));
    }
}
