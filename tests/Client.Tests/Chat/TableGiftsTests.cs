/*
 * Checks gifts at a table: the switch that turns them off, the popup that closes when its player
 * has won, and the order in which gifts fly. The tests open the popup through a seat's SeatGift or
 * feed gift packets to the GameController, then look at the popup or at what moves on the table's
 * canvas.
 */
namespace Duzu.Tests;

public sealed class TableGiftsTests : BoardWorld
{
    /// <summary>
    /// Counts the canvas's direct children that have an Animator, which is how a gift on its way is
    /// recognised here.
    /// </summary>
    private int Flying => Table.WorldCanvas.Children.Count(thing => thing.GetComponent<Animator>() != null);

    [Fact]
    public void Who_has_switched_gifts_off_is_told_so_and_gives_none()
    {
        Start(RuleType.CLASSIC, 2);
        // With two players the other one sits opposite: ^ 2 turns 0 into 2 and 2 into 0.
        var gift = Table.PlayerController.GetPlayerComponent(Game.MyIndex ^ 2)!.Object.GetComponentInChildren<SeatGift>(true)!;
        var shelf = Table.GameSocialController.Object.GetComponentInChildren<GiftPopup>(true)!;
        DuzuCache.GiftEnabled = false;
        gift.ShowGiftPopup();
        stage.Advance(.5);
        Assert.Contains(LanguageManager.Instance.GetText("GIFTS_DISABLE_TOKEN"), screen.Texts);
        Assert.False(shelf.IsOpen);
        DuzuCache.GiftEnabled = true;
        // The switch is read at the press, so the popup opens without a new game or any time
        // passing.
        gift.ShowGiftPopup();
        Assert.True(shelf.IsOpen);
    }

    [Fact]
    public void The_gifts_for_a_player_close_when_they_come_home()
    {
        Start(RuleType.CLASSIC, 4);
        var (first, second) = (Game.GetPlayerByIndex((Game.MyIndex + 1) % 4)!, Game.GetPlayerByIndex((Game.MyIndex + 2) % 4)!);
        Table.PlayerController.GetPlayerComponent(first.Index)!.Object.GetComponentInChildren<SeatGift>(true)!.ShowGiftPopup();
        var shelf = Table.GameSocialController.Object.GetComponentInChildren<GiftPopup>(true)!;
        // The order matters: the popup was opened for the first player, so the second one's win
        // must leave it open before the first one's closes it.
        foreach (var (player, isOpen) in new[] { (second, true), (first, false) })
        {
            player.UpdatePlayerWon();
            // The win is set on the player directly. The message carries nothing of it and only
            // gives the table an occasion to notice.
            GameController.Instance.ProcessMessage(new HeartBeatPacket());
            Assert.Equal(isOpen, shelf.IsOpen);
        }
    }

    [Fact]
    public void Gifts_for_one_player_come_one_after_the_other()
    {
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_GIFTS, 2);
        Start(RuleType.CLASSIC, 4);
        var (receiver, givers) = (Game.PlayersList[0], Game.PlayersList.Skip(1).ToArray());
        void Give(GamePlayer from, string to) => GameController.Instance.ProcessMessage(new RoomPlayerGiftPacket
        {
            RoomId = Game.RoomId, FromUserId = from.Pid, ToUserId = to, GiftId = "1",
        });

        // Three gifts are sent at the same moment. One flies after .2 seconds, two after .7, and
        // by 5.7 all have landed.
        foreach (var giver in givers) Give(giver, receiver.Pid);
        stage.Advance(.2);
        Assert.Equal(1, Flying);
        stage.Advance(.5);
        Assert.Equal(2, Flying);
        stage.Advance(5);
        Assert.Equal(0, Flying);
        Assert.Equal("1", receiver.LastRecievedGift);

        // One for everybody sets out to all of them at once.
        Give(givers[0], "");
        // An empty receiver stands for everybody else: three gifts are in the air after .2
        // seconds, where there was one before.
        stage.Advance(.2);
        Assert.Equal(3, Flying);
    }
}
