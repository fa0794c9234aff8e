/*
 * Opens the popups one after another, in a broad and in an upright window, and presses Tab until
 * the focus is gone, is back where it began, or the limit is reached. A focused control is a fault
 * if its centre lies off the stage or something else lies on top there. Faults gather in a sorted
 * set, so that one failure shows them together.
 */
using System.Numerics;
using Duzu;

namespace Gallery;

public sealed class KeyTests
{
    [Theory]
    [InlineData(1600, 900)]
    [InlineData(720, 1280)]
    public void In_every_popup_Tab_leads_only_to_what_is_in_sight(int width, int height)
    {
        const int most = 80;
        EachView.Prepare(OwnFolder.Path);
        DuzuCache.Language = Languages.ENGLISH;
        var (places, faults) = (0, new SortedSet<string>());
        foreach (var (play, name, popup) in EachView.Show(new Vector2(width, height), "Popups"))
        {
            EachView.Settle(play.Stage, 4);
            var (pointers, edge) = (play.Stage.Pointers, play.Stage.ScreenSize / 2 + new Vector2(play.Stage.SideWidth, 0));
            Control? first = null;
            for (var i = 0; i < most && popup.Exists(); i++)
            {
                play.Press(Key.Tab);
                // Lists scroll there.
                play.Advance(.25);
                // Before the first focus is noted, first is null and can't end the loop.
                if (pointers.Focus is not Control focus || focus == first) break;
                first ??= focus;
                places++;
                var place = Vector2.Abs(focus.Frame.WorldBounds.Center);
                if (place.X > edge.X || place.Y > edge.Y || pointers.At(focus.Frame.WorldBounds.Center).FirstOrDefault()?.Object.IsWithin(focus.Object) != true)
                    faults.Add($"{name}: {focus.Object}");
            }
        }
        // Without focused controls there would be no faults either.
        Assert.True(places > 500, $"{places}");
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }
}
