/*
 * Checks the clip offered on a result: it doubles a prize or gives back a lost stake, pays once
 * watched and then disappears. The result is put together by hand from booked wins or losses,
 * without playing a game. A second test asks GameClip directly what it would pay when the server
 * names no sum.
 */
using Duzu.Backend;

namespace Duzu.Tests;

public sealed class GameClipTests : OnlineLobby
{
    [Theory]
    [InlineData(190, "Double it")]
    [InlineData(0, "Get")]
    public void After_a_game_a_clip_pays_what_it_promises_and_then_is_gone(long prize, string offer)
    {
        if (prize > 0) WinGames(1, prize);
        else
        {
            LoseGames(1, prize: 0);
            // The loss itself brings no prize, so the features are told of a lost stake of 100,
            // which the clip can then give back.
            Service<Features>().Tell(feature => feature.OnStakeLost(Player.Pid, "game", "game-0", 100, new()));
        }
        var result = new WinMeta
        {
            RewardsMeta = [new() { UserId = Player.Pid, Rank = prize > 0 ? 1 : 2, Reward = prize },
            new() { UserId = "you", Rank = prize > 0 ? 2 : 1 }]
        };
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.GAME_RESULT_POPUP_V2)!;
        popup.GetComponent<ResultPopup>()!.SetResults(result, Player.Pid, false, true, false, false, false, false, 0, false, true);
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(1440, 900));
        PopupController.Instance.ShowPopup(popup);
        stage.Advance(.5);
        // Measured before the clip appears, to show afterwards that its arrival hasn't moved the
        // button.
        var next = play.Find("NextBtn")!.Frame.WorldBounds;
        Await(() => play.Find("Clip") != null);
        stage.Advance(3);
        // A finger that is on its way to "Play again" finds it.
        Assert.Equal(next, play.Find("NextBtn")!.Frame.WorldBounds);
        var tooltip = prize > 0 ? "DoubleupTooltip" : "RecoverTooltip";
        Assert.StartsWith(offer, play.Find<Button>(tooltip).Label!.Text, StringComparison.Ordinal);
        var before = Player.Coins;
        Tap(tooltip);
        stage.Advance(6);
        play.Tap(PopupController.Instance.GetPopup(POPUPS.HOUSE_AD_POPUP, true)!.FindDeep("CollectButton")!);
        Await(() => play.Find("Clip") == null);
        // The receipt has to be fetched before the client's coins are compared.
        FetchReceipt();
        stage.Advance(3);
        // A prize of 190 brings another 190; without a prize the stake of 100 comes back.
        Assert.Equal(before + (prize > 0 ? prize : 100), Player.Coins);
        Assert.Equal(Utils.GetLocaleNumber(Player.Coins), play.Text("CoinsValue"));
        Assert.Null(play.Find("Clip"));
    }

    /// <summary>Servers that don't say what a clip brings leave it to the game.</summary>
    [Theory, InlineData(3, 950, 950), InlineData(3, 3001, 0), InlineData(1, 950, 0)]
    public void Where_the_server_is_silent_a_clip_doubles_small_prizes(int variant, long prize, long coins)
    {
        // Variant 3 pays 950 on top of a prize of 950 but nothing for 3001, and variant 1 pays
        // nothing even for the small prize.
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_RECOVER_COINS_ADS, variant);
        Assert.Equal(coins, GameClip.FindCoins(prize));
    }
}
