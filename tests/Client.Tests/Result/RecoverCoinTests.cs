/*
 * Leaves online games with different stakes and checks the offer to buy the lost stake back.
 * PlayAndLeave brings the player to the point where the offer may appear, and Owned gives coins
 * and cash, which start at 5000 and 50. The tests follow the offer through payment, a changed
 * price and a stake too small for it. The last one sends claims straight to the server, which must
 * refuse them.
 */
using SkiaSharp;

namespace Duzu.Tests;

public sealed class RecoverCoinTests : OnlineLobby
{
    private static (long Coins, long Cash) Owned => (Player.Coins, Player.Cash);

    /// <summary>
    /// Joins a table for the given bet and leaves it as soon as the board is there, so the bet is
    /// lost.
    /// </summary>
    private void PlayAndLeave(long bet)
    {
        (backend.Games.Settings.Countdown, backend.Games.Settings.WaitForPeople) = (50, 50);
        // The controller must count the player as eligible before the game that is to be left
        // begins.
        Await(() => RecoverCoinController.Instance.isEligible);
        GameController.Instance.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, bet, new SKColor(0, 0, 255));
        // The game gives up a line that takes seconds, and the test's clock is faster than a busy machine.
        LoopbackServer.Await(stage, () => GameController.Instance.Game != null);
        // Where the game is going it says at once; nobody can leave before the board is there.
        Await(() => GameController.Instance.IsActive() && SceneController.Instance.IsInGame() && !SceneController.Instance.IsSwitching);
        GameController.Instance.ManualUserLeaveGame();
    }

    [Fact]
    public void Who_leaves_a_game_can_have_the_stake_back_once_for_its_price()
    {
        PlayAndLeave(1000);
        // Nor does the player wait for the server's word for ever.
        LoopbackServer.Await(stage, () => play.Find("CoinValueText") != null);
        stage.Advance(3);
        // The stake of 1000 is gone from the 5000 coins, and nothing has been paid in cash.
        Assert.Equal((4000, 50), Owned);
        // At 125 coins for one piece of cash, 1000 coins cost 8.
        Assert.Equal(("1,000", "8"), (play.Text("CoinValueText"), play.Text("CashValueText")));
        // There is no game behind it to go back to.
        play.Tap(new System.Numerics.Vector2(0, stage.ScreenSize.Y / 2 - 20));
        stage.Advance(1);
        Assert.True(IsShown(POPUPS.GAME_LEAVE_RESULT_POPUP));
        Tap("btn");
        stage.Advance(1);
        Tap("PrimaryButton");
        // Paying 8 of 50 leaves 42, and the 1000 coins are back.
        Await(() => Owned == (5000, 42));
        Await(() => play.Find("RecoverCoinOuter") == null);
        Assert.False(RecoverCoinController.Instance.HasRecoverInfo);
        Tap("LobbyButton");
        Await(() => InLobby);
    }

    [Fact]
    public void Who_sees_an_old_price_pays_nothing_and_has_the_new_one_from_the_lobby_on()
    {
        PlayAndLeave(1000);
        LoopbackServer.Await(stage, () => play.Find("CoinValueText") != null);
        stage.Advance(3);
        // The price rises on the server while the offer with the old one is open: 1000 coins now
        // cost 1000 / 100 = 10 instead of 8.
        SetContent("recoverCoins", QuietDays.Shipped("recoverCoins").Replace("\"c\": 125", "\"c\": 100"));
        Tap("btn");
        Tap("PrimaryButton");
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText(SeenAttribute.Changed)));
        stage.Advance(1);
        Tap("ContinueButton");
        // The confirmed price of 8 no longer holds, so neither coins nor cash have moved.
        Assert.Equal((4000, 50), Owned);
        Tap("LobbyButton");
        // The new price arrives with the way back to the lobby.
        Await(() => RecoverCoinController.Instance.Config!.GetCashAmountForCoin(1000) == 10);
    }

    [Fact]
    public void Of_the_least_that_can_be_had_back_there_is_no_part_to_choose()
    {
        PlayAndLeave(250);
        LoopbackServer.Await(stage, () => play.Find("CoinValueText") != null);
        stage.Advance(3);
        // 250 / 125 = 2, and there is no slider to choose a smaller part.
        Assert.Equal(("250", "2", null), (play.Text("CoinValueText"), play.Text("CashValueText"), play.Find("CoinSlider")));
        Tap("btn");
        stage.Advance(1);
        Tap("PrimaryButton");
        // 4750 + 250 coins and 50 - 2 in cash.
        Await(() => Owned == (5000, 48));
    }

    [Fact]
    public void A_small_stake_is_no_reason_to_wait()
    {
        PlayAndLeave(100);
        // No offer is made for 100 coins, so leaving leads straight to the lobby.
        Await(() => InLobby && GameController.Instance.Game == null && !IsShown(POPUPS.GAME_LEAVE_RESULT_POPUP));
        // The server needn't send the prices again, though their version stands only beside them.
        var form = new Dictionary<string, string>();
        LoginSteps.ExtendedParams.Run(form);
        Assert.True(form["recoverCoinConfigVersion"].Length > 0);
    }

    /// <summary>
    /// The server has noted 1000 coins lost at "table". The claims name, in turn, another table, a
    /// price of 7 instead of 8, more coins than were lost, a part that would cost nothing, and
    /// negative amounts, which would otherwise turn coins into cash.
    /// </summary>
    [Theory]
    [InlineData("another", 1000, 8)]
    [InlineData("table", 1000, 7)]
    [InlineData("table", 1050, 8)]
    [InlineData("table", 100, 0)]
    [InlineData("table", -1000, -8)]
    public void What_was_not_lost_there_or_costs_something_else_is_not_given(string game, long coins, long cash)
    {
        var stakes = Service<PlayerStates>();
        // Writes the lost stake directly, without playing a game.
        backend.Database.Change(() =>
        {
            var stake = stakes.Read<Backend.RecoverCoins.LostStake>(Player.Pid);
            (stake.tableId, stake.coins) = ("table", 1000);
            stakes.Save(stake);
        });
        var answer = Server.Call<RecoverCoinClaimResponse>("/user/recoverCoin", new RecoverCoin { gameId = game, coinAmount = coins, cashAmount = cash });
        Await(() => answer.IsCompleted);
        Assert.False(answer.Result.Success);
        // A refusal must also leave the balances as they were.
        Assert.Equal((5000, 50), Owned);
    }
}
