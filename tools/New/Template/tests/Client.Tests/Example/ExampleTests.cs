/*
 * Collects the prize through the lobby and checks that 100 coins arrive, then reopens the popup,
 * where the button must be dead.
 */
namespace Duzu.Tests;

public sealed class ExampleTests : OnlineLobby
{
    [Fact]
    public void What_is_collected_comes_once()
    {
        var before = Player.Coins;
        LobbyEntries.Find("example").Press();
        stage.Advance(1);
        Tap("CollectButton");
        Await(() => !IsShown(POPUPS.EXAMPLE_POPUP));
        FetchReceipt();
        Assert.Equal(before + 100, Player.Coins);
        LobbyEntries.Find("example").Press();
        stage.Advance(1);
        Assert.False(play.Find<Button>("CollectButton").IsInteractable);
    }
}
