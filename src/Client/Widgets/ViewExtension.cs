using System.Collections;
using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>Small helpers of views.</summary>
public static class ViewExtension
{
    /// <summary>"#RRGGBB", or "#RRGGBBAA" as web pages write it. White when it can't be read.</summary>
    public static SKColor ConvertStringToColor(string? colorString)
    {
        var digits = (colorString ?? "").TrimStart('#');
        if (digits.Length == 8) digits = digits[6..] + digits[..6];
        return digits.Length is 6 or 8 && SKColor.TryParse("#" + digits, out var color) ? color : SKColors.White;
    }

    public static bool CaseInsensitiveContains(this string text, string value, StringComparison stringComparison = StringComparison.CurrentCultureIgnoreCase) =>
        text.Contains(value, stringComparison);

    /// <summary>Scrolls a vertical list so that the item is in the middle.</summary>
    public static void EnsureVisibility(this ScrollView scrollView, SceneObject target) => scrollView.ScrollTo(target);

    /// <summary>As large as fits the element around it, in its own proportions.</summary>
    /// <param name="padding">Part of the room that stays free.</param>
    public static Vector2 SizeToParent(this Picture image, float padding = 0)
    {
        var (frame, picture) = (image.Frame, image.NativeSize);
        if (picture.X <= 0 || picture.Y <= 0) return frame.Size = Vector2.Zero;
        if (frame.Parent is not { } parent) return frame.Size;
        var room = parent.Size * (1 - padding);
        if (MathF.Round(MathF.Abs(frame.Rotation)) % 180 == 90) room = new(room.Y, room.X);
        return frame.Size = picture * Math.Min(room.X / picture.X, room.Y / picture.Y);
    }

    public static WebRequestAwaiter GetAwaiter(this WebRequest asyncOp) => new(asyncOp.Send());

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

    public static void CopyFrom(this Frame target, Frame source)
    {
        (target.AnchorMin, target.AnchorMax, target.Pivot) = (source.AnchorMin, source.AnchorMax, source.Pivot);
        (target.AnchoredPosition, target.SizeDelta, target.Rotation, target.Scale) = (source.AnchoredPosition, source.SizeDelta, source.Rotation, source.Scale);
    }

    /// <summary>Arranges it now instead of at the end of the frame.</summary>
    public static void LayoutRebuild(this SceneObject target) => Stage.Current.Layout.Rebuild(target);
}
