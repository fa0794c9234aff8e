/*
 * Plays a seeded game for four until one player has won while the others go on, then checks what
 * that winner's seat still allows. The single test works the table by tapping and reads the result
 * both there and in the stored purse. The order matters: a winner must exist, and no popup may be
 * open, before the seats are tapped.
 */
namespace Duzu.Tests;

/// <summary>A game for four, in which somebody is home while the others play on.</summary>
public sealed class WinnersGiftsTests : SlowTable
{
    private static PlayerComponent SeatOf(GamePlayer player) => Table!.PlayerController.GetPlayerComponent(player.Index)!;

    [Fact]
    public void Who_is_home_gets_no_gifts_and_can_be_looked_at()
    {
        Join(RuleType.CLASSIC, GameType.TYPE_4p, seed: 1);
        GamePlayer? Winner() => Game.SeatedPlayers.FirstOrDefault(player => Game.HasPlayerWon(player.Index));
        PlayOn(() => Winner() != null);
        var winner = Winner()!;
        Assert.NotEqual(Match.MyIndex, winner.Index);
        Pass(() => !Match.IsMyTurn() && !PopupController.Instance.IsAnyPopupActive());

        GamePlayer[] others = [.. Game.SeatedPlayers.Where(player => player != winner && player != Game.GetMyPlayer())];
        bool CanGive(GamePlayer player) => SeatOf(player).Object.FindDeep("GiftTapArea") is { IsActive: true } button && button.GetComponent<Engine.Button>()!.Interactable;
        Assert.Equal((false, true, true), (CanGive(winner), CanGive(others[0]), CanGive(others[1])));

        var coins = Service<PlayerStore>().Find(Player.Pid)!.Coins;
        SeatOf(others[0]).Object.GetComponentInChildren<SeatGift>(true)!.ShowGiftPopup();
        Pass(.2);
        play.Tap("SendToAll");
        var card = Table!.GameSocialController.Object.GetComponentInChildren<GiftCard>()!;
        // The price on the card is for the whole round: the purse goes down by these 40 coins
        // once, although two seats receive the gift and the winner none.
        Assert.Equal("40", card.Object.FindDeep("Price")!.GetComponent<Label>()!.Text);
        play.KeepPicture("gifts-beside-winner");
        play.Tap(card.Object);
        Pass(() => others.All(player => player.LastRecievedGift.Length > 0));
        Assert.Equal((coins - 40, ""), (Service<PlayerStore>().Find(Player.Pid)!.Coins, winner.LastRecievedGift));

        play.Tap(SeatOf(winner).ProfilePicComponent.Object);
        Pass(() => IsShown(POPUPS.PLAYER_PROFILE_POPUP));
        Assert.Contains(winner.Name, play.Texts);
        Pass(1);
        play.KeepPicture("winners-card");
    }
}
