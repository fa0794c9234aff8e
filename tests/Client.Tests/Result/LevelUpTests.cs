using Duzu.Backend.Players;

namespace Duzu.Tests;

public sealed class LevelUpTests : OnlineLobby
{
    /// <summary>Nothing at the table told the player: the game went on without them.</summary>
    [Fact]
    public void A_level_from_a_game_that_was_left_is_celebrated_at_the_next_visit()
    {
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "game", xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(2)));
        FetchReceipt();
        Assert.Equal(2, Player.Level);
        // Before that many nothing opens by itself.
        Player.GamesPLayed = 3;
        SceneController.Instance.loadLobbyScene(true);
        // What the level has opened may be told before.
        Await(() =>
        {
            if (!IsShown(POPUPS.LEVELUP_POPUP)) PopupController.Instance.TryClosingActivePopup();
            return IsShown(POPUPS.LEVELUP_POPUP);
        });
        Assert.Equal("+250", play.Text("CoinsText"));
    }
}
