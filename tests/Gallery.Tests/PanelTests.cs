using System.Numerics;
using System.Text.RegularExpressions;
using Engine;

namespace Gallery;

/// <summary>Every popup with what real players have, in the windows that most desktops have, and upright.</summary>
public sealed partial class PanelTests
{
    [Theory]
    [InlineData(1920, 1010)]
    [InlineData(1366, 768)]
    [InlineData(720, 1280)]
    public void Panels_keep_to_the_window_texts_to_their_places_and_all_buttons_can_be_pressed(int width, int height)
    {
        EachView.Prepare();
        Assert.Empty(PanelRoom.Faults(new Vector2(width, height), "Popups", PanelRoom.Languages));
        Assert.Empty(PanelRoom.Faults(new Vector2(width, height), "Gallery/More", PanelRoom.Languages));
    }

    /// <summary>"RARITY_EPIC"; tags may be called so.</summary>
    [GeneratedRegex(@"<[^>]*>|(?<name>\b[A-Z][A-Z0-9]*(_[A-Z0-9]+)+\b)")] private static partial Regex NameOfText { get; }

    [Fact]
    public void Texts_are_there_and_not_only_their_names()
    {
        EachView.Prepare();
        var names = new List<string>();
        foreach (var (stage, view, shown) in EachView.Show(new Vector2(720, 1280), ""))
        {
            stage.Advance(2);
            if (!shown.Exists()) continue;
            names.AddRange(shown.GetComponentsInChildren<Label>(false)
                .Where(label => NameOfText.Matches(label.Text).Any(found => found.Groups["name"].Success)).Select(label => $"{view}: {label.Text}"));
        }
        Assert.Empty(names);
    }
}
