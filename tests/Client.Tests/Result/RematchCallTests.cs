/*
 * Sends the player in the lobby a rematch invitation to a room that doesn't exist and accepts it.
 * The player must be told, keep their coins, and not be left in the state of a rematch.
 */
namespace Duzu.Tests;

public sealed class RematchCallTests : OnlineLobby
{
    [Fact]
    public void Who_is_called_back_from_the_lobby_to_a_table_that_has_gone_is_told_so()
    {
        // Tell is itself the awaited condition, so the invitation is sent again until Tell reports
        // success.
        Await(() => Service<Routers>().Tell(Player.Pid, new StatusUpdatePacket
        {
            InviteStatuses = [new()
            {
                isRematch = true, roomId = "gone", senderName = "Clover", betAmount = 500, rule_type = 1, gameType = 1,
                ExpireTimeMS = UserController.Instance.ServerNow + 20_000,
            }],
        }));
        Await(() => IsShown(POPUPS.REMATCH_RECIEVER));
        stage.Advance(1);
        Assert.Contains(play.Texts, text => text.Contains("Clover"));
        Tap("acceptButton");
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("LIVESERVER_CONNECTION_ISSUE_TEXT")));
        // The bet of 500 must not be taken for a table that was not reached.
        Assert.Equal(5000, Player.Coins);
        // A game that was cut off meanwhile is offered all the same.
        Assert.False(UserController.Instance.RoomSwitcher!.IsRematchGame);
    }
}
