using System.Numerics;

namespace Gallery;

/// <summary>Every popup with the gallery's sample data, in the windows that most desktops have.</summary>
public sealed class PanelTests
{
    [Theory]
    [InlineData(1920, 1010)]
    [InlineData(1366, 768)]
    public void No_panel_is_higher_than_its_room(int width, int height)
    {
        EachView.Prepare();
        Assert.Empty(PanelRoom.Faults(new Vector2(width, height), "Popups", PanelRoom.Languages));
    }
}
