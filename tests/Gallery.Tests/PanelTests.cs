using System.Numerics;
using Duzu;

namespace Gallery;

/// <summary>Every popup with what real players have, in a window that fills most desktops but for their bars, where it has least height, and upright.</summary>
public sealed class PanelTests
{
    [Theory]
    [InlineData(1920, 1010)]
    [InlineData(720, 1280)]
    public void Panels_keep_to_the_window_texts_to_their_places_and_all_buttons_can_be_pressed(int width, int height)
    {
        EachView.Prepare(OwnFolder.Path);
        var faults = EachView.InAllLanguages(new Vector2(width, height), "", PanelRoom.Faults, TextRoom.Faults).ToArray();
        Assert.True(faults.Length == 0, string.Join('\n', faults));
    }

    [Theory]
    [InlineData(1920, 1010)]
    [InlineData(720, 1280)]
    public void A_card_lies_on_nothing_that_can_be_pressed(int width, int height)
    {
        const float step = 16;
        EachView.Prepare(OwnFolder.Path);
        DuzuCache.Language = Languages.ENGLISH;
        var (places, covered) = (0, new SortedSet<string>());
        foreach (var (stage, name, popup) in EachView.Show(new Vector2(width, height), "Popups"))
        {
            stage.Advance(2);
            if (!popup.Exists() || NewsPlace.Over(popup) is not { Room: var room }) continue;
            places++;
            var window = popup.Frame.WorldBounds;
            for (var x = room.X; x <= room.Right; x += step)
                for (var y = room.Y; y <= room.Top; y += step)
                    // A press beside a popup closes it.
                    if (Stage.Current.Pointers.TargetAt(new(x, y)) is { } target && target.Frame.WorldBounds.Height < window.Height)
                        covered.Add($"{name}: {target.Name}");
        }
        Assert.True(covered.Count == 0, string.Join('\n', covered));
        // Most popups have a place for it.
        Assert.InRange(places, 150, int.MaxValue);
    }
}
