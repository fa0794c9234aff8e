using Engine;

namespace Duzu.Tests;

public sealed class PopupLimiterTests : LobbyWorld
{
    [Theory]
    [InlineData(2, 2, false)]
    [InlineData(3, 2, true)]
    [InlineData(5, 2, true)]
    [InlineData(6, 2, false)]
    [InlineData(5, 1, false)]
    public void Some_popups_wait_until_somebody_has_played_for_a_while(int games, int variant, bool isBlocked)
    {
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_POPUP_LIMITER_BASED_ON_GAMES_PLAYED, variant);
        user.GamesPLayed = games;
        DNPopupLimiterController.Instance.InitialiseData(JSONNode.Parse("""{ "data": { "popups": [{ "min": 3, "max": 5, "popups": ["Toast", "BundlePopup"] }, { "min": 3, "max": 4, "popups": "Exit" }] } }"""));
        Assert.Equal((isBlocked, isBlocked && games == 3), (DNPopupLimiterController.Instance.IsBlocked(POPUPS.BUNDLE_POPUP), DNPopupLimiterController.Instance.IsBlocked(POPUPS.EXIT_CONFIRMATION)));
    }
}
