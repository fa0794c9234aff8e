using System.Collections;
using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>Small helpers of views.</summary>
public static class ViewExtension
{
    public static WebRequestAwaiter GetAwaiter(this WebRequest asyncOp) => new(asyncOp.Send());

    /// <summary>The colour that a text such as "#FFD700" names, or "#FFD70080" with an opacity; null when the text names none.</summary>
    public static SKColor? ConvertStringToColor(string? colorString)
    {
        if (colorString is ['#', .. { Length: 8 } digits]) colorString = digits[6..] + digits[..6];
        return SKColor.TryParse(colorString ?? "", out var colour) ? colour : null;
    }

    /// <summary>
    /// Whether a text contains another as people type it: without the signs on letters, and without invisible marks where a long word may break.
    /// </summary>
    public static bool CaseInsensitiveContains(this string text, string value, StringComparison stringComparison = StringComparison.CurrentCultureIgnoreCase) =>
        AsTyped(text).Contains(AsTyped(value), stringComparison);

    // The last ones are Arabic: alif with its signs, and what ends a word.
    private const string Signed = "áàâãäçéèêëíìîïñóòôõöúùûü\u0623\u0625\u0622\u0671\u0629\u0649",
        Plain = "aaaaaceeeeiiiinooooouuuu\u0627\u0627\u0627\u0627\u0647\u064a";

    private static string AsTyped(string text) => string.Concat(text
        .Where(letter => char.GetUnicodeCategory(letter) is not (UnicodeCategory.NonSpacingMark or UnicodeCategory.Format))
        .Select(letter => Signed.IndexOf(char.ToLowerInvariant(letter)) is >= 0 and var at ? Plain[at] : letter));

    /// <summary>Calls back when this frame's layout is in place.</summary>
    public static Routine WaitForFrameToEnd(this Component behaviour, Action? callback) => behaviour.StartRoutine(WaitForFrameEnd(callback));

    public static IEnumerator WaitForFrameEnd(Action? callback)
    {
        yield return Wait.EndOfFrame;
        callback?.Invoke();
    }

    /// <summary>Places a frame by its distance from the upper left corner of its parent, to which it must be anchored.</summary>
    public static void Put(this Frame part, float left, float top, float width, float height)
    {
        part.Size = new(width, height);
        part.AnchoredPosition = new Vector2(left, -top) + new Vector2(part.Pivot.X * width, -(1 - part.Pivot.Y) * height);
    }

    /// <summary>Arranges an object now instead of at the end of the frame.</summary>
    public static void LayoutRebuild(this SceneObject target) => Stage.Current.Layout.Rebuild(target);
}
