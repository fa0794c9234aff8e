using System.Numerics;

namespace Duzu;

/// <summary>
/// Beside every tile, tab and title there is something to read or to press, so what comes and goes has a place of its own: each screen keeps
/// one free, and one speaks there at a time.
/// </summary>
public static class NewsPlace
{
    /// <param name="Room">In the world.</param>
    /// <param name="Rises">What stands there grows from its lower edge: below it is something that mustn't be covered.</param>
    public readonly record struct Spot(Box Room, bool Rises = false);

    private const float Width = 384, Height = 188, Gap = 24, FromTop = 6, UprightWidth = 1132, UprightHeight = 144, AboveTitle = 176;
    private const string TitlePlate = "Art/title-plate";

    /// <summary>What the present scene keeps free; null while there is none.</summary>
    public static Func<Spot?>? OfScene { private get; set; }

    /// <summary>Who speaks: others wait until it has gone.</summary>
    public static SceneObject? Speaker { private get; set; }
    /// <summary>Popups that are kept are only unseen when they have closed.</summary>
    public static bool IsTaken => Speaker.Exists() && Speaker.IsActive && Speaker.GetComponent<PopupComponent>() is not { IsActive: false };
    /// <summary>Cards are narrow and high there.</summary>
    public static bool IsBroad => PopupLayer.IsBroad(Window.Size);

    private static Box Window => new(-Stage.Current.ScreenSize.X / 2 - Stage.Current.SideWidth, -Stage.Current.ScreenSize.Y / 2,
        Stage.Current.ScreenSize.X + 2 * Stage.Current.SideWidth, Stage.Current.ScreenSize.Y);

    /// <summary>Null: it waits until the popup has closed.</summary>
    public static Spot? Find() => PopupController.Instance.Foremost is { } popup ? Over(popup) : OfScene?.Invoke();

    /// <summary>At the top edge of the window, in the middle of a gap.</summary>
    /// <param name="middle">In the world.</param>
    /// <param name="fromTop">In units of popups.</param>
    public static Spot AtTop(float middle, float fromTop)
    {
        var window = Window;
        var unit = PopupLayer.UnitOf(window.Size);
        var size = (IsBroad ? new Vector2(Width, Height) : new(UprightWidth, UprightHeight)) * unit;
        return new(new(middle - size.X / 2, window.Top - fromTop * unit - size.Y, size.X, size.Y));
    }

    private static Spot? Over(SceneObject popup)
    {
        var plates = popup.GetComponentsInChildren<Picture>(false).Where(picture => picture.Art.StartsWith(TitlePlate, StringComparison.Ordinal));
        if (popup.GetComponent<PopupBase>() is { IsFull: true } || plates.FirstOrDefault() is not { } plate) return null;
        var (window, title) = (Window, plate.Frame.WorldBounds);
        var unit = PopupLayer.UnitOf(window.Size);
        if (!IsBroad) return window.Top - title.Top >= AboveTitle * unit ? AtTop(0, (AboveTitle - UprightHeight) / 2) : null;
        var (wide, gap) = (Width * unit, Gap * unit);
        // What can be pressed beside the title, and the purse.
        var row = new Box(window.X, window.Top - (FromTop + Height) * unit, window.Width, window.Height);
        var others = popup.GetComponentsInChildren<Button>(false).Select(button => button.Frame.WorldBounds)
            .Where(box => box.Overlaps(row) && box.Width < window.Width / 2).Append(title).OrderBy(box => box.X).ToArray();
        bool IsFree(float x) => x >= window.X + gap && x + wide <= window.Right - gap
            && !others.Any(other => other.X < x + wide + gap - 1 && x < other.Right + gap - 1);
        var left = title.X - gap - wide;
        if (IsFree(left)) return AtTop(left + wide / 2, FromTop);
        foreach (var other in others)
            if (other.Right >= title.Right && IsFree(other.Right + gap)) return AtTop(other.Right + gap + wide / 2, FromTop);
        return null;
    }
}
