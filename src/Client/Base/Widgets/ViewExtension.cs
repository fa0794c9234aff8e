using System.Collections;
using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>Small helpers of views.</summary>
public static class ViewExtension
{
    public static WebRequestAwaiter GetAwaiter(this WebRequest asyncOp) => new(asyncOp.Send());

    /// <summary>"#FFD700", or with its opacity at the end; null for what isn't a colour.</summary>
    public static SKColor? ConvertStringToColor(string? colorString)
    {
        if (colorString is ['#', .. { Length: 8 } digits]) colorString = digits[6..] + digits[..6];
        return SKColor.TryParse(colorString ?? "", out var colour) ? colour : null;
    }

    /// <summary>Where long words may break isn't typed by anybody.</summary>
    public static bool CaseInsensitiveContains(this string text, string value, StringComparison stringComparison = StringComparison.CurrentCultureIgnoreCase) =>
        text.Replace("\u00ad", "").Contains(value, stringComparison);

    /// <summary>When this frame's layout is in place.</summary>
    public static Routine WaitForFrameToEnd(this Component behaviour, Action? callback) => behaviour.StartRoutine(WaitForFrameEnd(callback));

    public static IEnumerator WaitForFrameEnd(Action? callback)
    {
        yield return Wait.EndOfFrame;
        callback?.Invoke();
    }

    /// <summary>From the upper left corner of what is around it, to which its anchors hold it.</summary>
    public static void Put(this Frame part, float left, float top, float width, float height)
    {
        part.Size = new(width, height);
        part.AnchoredPosition = new Vector2(left, -top) + new Vector2(part.Pivot.X * width, -(1 - part.Pivot.Y) * height);
    }

    /// <summary>Arranges it now instead of at the end of the frame.</summary>
    public static void LayoutRebuild(this SceneObject target) => Stage.Current.Layout.Rebuild(target);
}
