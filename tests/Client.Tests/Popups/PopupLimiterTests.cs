using Engine;

namespace Duzu.Tests;

public sealed class PopupLimiterTests : LobbyWorld
{
    [Theory]
    [InlineData(2, false)]
    [InlineData(3, true)]
    [InlineData(5, true)]
    [InlineData(6, false)]
    public void Some_popups_wait_until_somebody_has_played_for_a_while(int games, bool isBlocked)
    {
        user.GamesPLayed = games;
        DNPopupLimiterController.Instance.InitialiseData(JSONNode.Parse("""{ "popups": [{ "min": 3, "max": 5, "popups": ["Toast", "BundlePopup"] }, { "popups": ["Exit"] }] }"""));
        Assert.Equal((isBlocked, false), (DNPopupLimiterController.Instance.IsBlocked(POPUPS.BUNDLE_POPUP), DNPopupLimiterController.Instance.IsBlocked(POPUPS.EXIT_CONFIRMATION)));
    }
}
