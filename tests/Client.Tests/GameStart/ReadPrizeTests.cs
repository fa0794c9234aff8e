namespace Duzu.Tests;

/// <summary>The keeper changes the bets while somebody reads what they win.</summary>
public sealed class ReadPrizeTests : OnlineLobby
{
    private void Offer(string rows) => SetContent("bets", $$"""{ "bets": { "1": { "1": [{{rows}}] } } }""");

    private void Open()
    {
        ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_1v1, RuleType.CLASSIC).RunAction();
        stage.Advance(1);
    }

    /// <summary>A newcomer's button starts a game at once.</summary>
    [Theory]
    [InlineData("OnlineButton")]
    [InlineData("StartButton")]
    public void Who_has_read_another_prize_pays_nothing_and_reads_the_new_one(string button)
    {
        Assert.Equal("190", play.Text("OnlinePrize"));
        if (button == "StartButton") Open();
        Offer("[100, 1.1]");
        Tap(button);
        Await(() => stage.Scenes.FindComponents<PopUp>(false).Any(message => message.PopupComponent.IsActive
            && message.BodyTxt.Text == "The prize of this game has changed. Please look again."));
        Assert.Equal((5000, 0), (Service<PlayerStore>().Find(Player.Pid)!.Coins, Service<GameServer>().TableCount));
        Await(() => play.Text("OnlinePrize") == "110");

        PopupController.Instance.HideAllActivePopups();
        stage.Advance(1);
        Tap("OnlineButton");
        Await(() => Service<GameServer>().FindTableOf(Player.Pid) != null);
    }

    [Fact]
    public void Other_bets_are_read_as_soon_as_the_device_knows_them()
    {
        Offer("[100, 1.9], [500, 1.9]");
        FetchReceipt();
        Open();
        Tap("plusButtonRefV5");
        Assert.Equal("500", play.Text("BetTxtValV5"));
        // Who hears of no others goes on with the same ones: they aren't laid out anew.
        var bets = Player.BetConfigs;
        FetchReceipt();
        Assert.Same(bets, Player.BetConfigs);
        // The same one stands elsewhere now.
        Offer("[500, 1.5], [1000, 1.5]");
        FetchReceipt();
        Assert.Equal(("500", "750"), (play.Text("BetTxtValV5"), play.Text("betTextV3_REROLL_V5")));
        Offer("[1000, 1.5]");
        FetchReceipt();
        Assert.Equal(("1,000", "1,000"), (play.Text("BetTxtValV5"), play.Text("OnlineBet")));
    }
}
