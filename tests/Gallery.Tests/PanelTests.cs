using System.Numerics;

namespace Gallery;

/// <summary>Every popup with what real players have, in the windows that most desktops have, and upright.</summary>
public sealed class PanelTests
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
}
