/*
 * Plays two returns to a game against a backend that the test controls. One offers the client a
 * room that this test never opened and pays coins behind its back; the other restarts the backend
 * while a table is being played.
 */
namespace Duzu.Tests;

/// <summary>What becomes of a game that went on, or ended, while the player was away.</summary>
public sealed class LostGameTests : OnlineLobby
{
    [Fact]
    public void A_way_back_that_finds_no_game_shows_what_it_has_brought()
    {
        var coins = Player.Coins;
        UserController.Instance.CheckOldRoomJoinInfo(new()
        {
            RoomId = "over", LiveServerAddress = Player.GlobalAddress, BetAmount = 100, RType = RuleType.CLASSIC, gameType = (int)GameType.TYPE_1v1,
        });
        Await(() => play.Texts.Contains("Your game is still on"));
        // The coins go straight into the database once the offer is on screen, so the client can
        // only learn of them by going on.
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "test", coins: 180));
        stage.Advance(1);
        Tap("ContinueButton");
        Await(() => Player.Coins == coins + 180);
    }

    [Fact]
    public void Whoever_has_lost_a_game_by_the_line_is_told_so_and_not_led_to_emojis()
    {
        JoinTable();
        Await(() => GameController.Instance.IsActive());
        // A locked one was pressed at the table.
        InventoryController.Instance.CanAutoPopupEmoji = true;
        RestartBackend();
        Await(() => play.Texts.Contains("The connection was lost, and the game has ended in the meantime. If it was cut short, you have your bet back."));
        // Time must pass here, or the check would succeed merely because the emoji popup had not
        // come yet.
        stage.Advance(3);
        Assert.False(IsShown(POPUPS.INVENTORY_POPUP_V2));
    }
}
