using System.Text.RegularExpressions;

namespace Gallery;

/// <summary>Finds texts that aren't there, have gaps, miss something or stand outside their place, and those that are too small to read.</summary>
public static partial class TextRoom
{
    /// <summary>The smallest letters that can be read: 11 pixels high in a window of 1440 x 900, and in one of 640 x 1138.</summary>
    private const float SmallestBroad = 28, SmallestUpright = 22;
    /// <summary>How far letters may reach beyond their room without anybody seeing it.</summary>
    private const float Near = 3;

    /// <param name="view">What is looked at.</param>
    /// <param name="isWhole">Whether the view stands by itself: a part has no place of its own in the window, and may be larger where it stands.</param>
    public static IEnumerable<string> Faults(SceneObject view, bool isWhole)
    {
        var smallest = isWhole && Stage.IsBroad(Clashes.Window.Size) ? SmallestBroad : SmallestUpright;
        foreach (var label in view.GetComponentsInChildren<Label>(false))
            if (label.Text.Trim().Length > 0 && Clashes.IsSeen(label.Object) && Clashes.Visible(label.Object, label.Ink) is { Width: > 0, Height: > 0 })
                foreach (var fault in Faults(label, smallest, isWhole).Take(1))
                    yield return $"'{label.Text.Replace('\n', ' ')}' ({label.Object.Parent?.Name}/{label.Object.Name}) {fault}";
    }

    private static IEnumerable<string> Faults(Label label, float smallest, bool isWhole)
    {
        // "RARITY_EPIC"; tags may be called so.
        if (NameOfText.Matches(label.Text).Any(found => found.Groups["name"].Success)) yield return "is the name of a text";
        if (label.Text.Contains("  ")) yield return "has two blanks side by side";
        var size = label.Standing.Size * MathF.Sqrt(MathF.Abs(label.Frame.World.GetDeterminant()));
        // What a preview shows is part of its picture.
        if (size < smallest - .5f && label.Object.GetComponentInParent<IItemPreview>() == null) yield return $"is only {size:0} high";
        if (label.SplitsWords) yield return "goes on in the next line within a word";
        if (!label.Standing.Fits && label.ReachesOut(label.Frame, Near)) yield return "has too little room";
        var (isOnGround, isScrolled) = (false, false);
        for (var around = label.Object.Parent; around != null && !isScrolled; around = around.Parent)
        {
            if (!isOnGround && around.GetComponent<Graphic>() is Shape or Picture && Clashes.IsSeen(around))
            {
                isOnGround = true;
                // Names stand below what they belong to.
                if (around.Frame.Contains(label.Frame.WorldBounds.Center) && label.ReachesOut(around.Frame, Near)) yield return $"sticks out of {around.Name}";
            }
            // The rest is scrolled into sight.
            isScrolled = around.GetComponent<ScrollView>() != null || around.GetComponent<BannerScrollSnapBase>() != null;
            if (!isScrolled && around.GetComponent<Mask>() != null && label.ReachesOut(around.Frame, Near)) yield return $"is cut off by {around.Name}";
        }
        // Wheels turn out of the window.
        if (isWhole && !isScrolled && MathF.Abs(label.Frame.World.M12) < .01f && label.ReachesOut(Clashes.Window, 0)) yield return "is cut off by the window";
    }

    [GeneratedRegex(@"<[^>]*>|(?<name>\b[A-Z][A-Z0-9]*(_[A-Z0-9]+)+\b)")] private static partial Regex NameOfText { get; }
}
