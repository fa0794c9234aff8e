using Duzu.Backend.Friends;
using Duzu.Backend.Players;

namespace Duzu.Tests;

public sealed class LuckyChestTests : OnlineLobby
{
    [Fact]
    public void Keys_open_the_chest_and_a_friend_gets_one_from_the_list()
    {
        var (friend, _) = Service<PlayerStore>().Create("", 0);
        backend.Database.Change(() => Service<Friendships>().Befriend(friend.Pid, Player.Pid));
        ActionShowPopup.Create(POPUPS.LUCKY_CHEST_POPUP).RunAction();
        stage.Advance(1);
        Tap("SendButton");
        Await(() => play.Texts.Contains("Send"));
        play.Tap("SendAllButton");
        Await(() => play.Texts.Contains("Sent"));
        Assert.Equal([friend.Pid], ViralController.Instance.Chest.sentTo);
        PopupController.Instance.TryClosingActivePopup();
        stage.Advance(1);

        var coins = Player.Coins;
        play.Tap("OpenButton");
        Await(() => IsShown(POPUPS.CHEST_REWARD_POPUP));
        PopupController.Instance.TryClosingActivePopup();
        PopupController.Instance.TryClosingActivePopup();
        Await(() => !IsShown(POPUPS.CHEST_REWARD_POPUP));
        stage.Advance(2);
        Assert.InRange(Player.Coins - coins, 600, 1500 + 100_000);
        Assert.Empty(ViralController.Instance.Chest.keys);
        Assert.False(ViralController.Instance.CanOpen);
    }
}
