namespace Duzu.Tests;

public sealed class ResultPurseTests : OnlineLobby
{
    [Fact]
    public void Who_finishes_first_of_four_sees_at_once_what_the_game_has_brought()
    {
        Service<Bets>().Take("table", [Player.Pid], 100);
        Service<Bets>().Settle("table", [new(Player.Pid, RuleType.CLASSIC, GameType.TYPE_4p, 240, 90, true, 0)], stillPlaying: 3, levelUpCoins: 250);
        var result = new WinMeta { UserId = Player.Pid, Rank = 1, RewardsMeta = [new() { UserId = Player.Pid, Rank = 1, Reward = 240 }] };
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.GAME_RESULT_POPUP_V2)!;
        popup.GetComponent<ResultPopup>()!.SetResults(result, Player.Pid, false, isGameOver: false, false, false, false, false, 0, false, false);
        PopupController.Instance.ShowPopup(popup);
        Await(() => Player.Level > 1);
        Await(() => (play.Text("CoinsValue"), play.Text("LevelText")) == (Utils.GetLocaleNumber(Player.Coins), $"{Player.Level}"));
        // A clip doubles what is final.
        Assert.Null(play.Find("Clip"));
    }

    [Fact]
    public void Who_cant_wait_is_offered_the_lost_coins_all_the_same()
    {
        Await(() => RecoverCoinController.Instance.isEligible);
        RecoverCoinController.Instance.OnGameEnd("table", new() { maxAmount = 1000 });
        var result = new WinMeta { UserId = "you", Rank = 1, RewardsMeta = [new() { UserId = "you", Rank = 1, Reward = 1900 }, new() { UserId = Player.Pid, Rank = 2 }] };
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.GAME_RESULT_POPUP_V2)!;
        popup.GetComponent<ResultPopup>()!.SetResults(result, Player.Pid, false, isGameOver: false, false, false, false, false, 0, false, false);
        PopupController.Instance.ShowPopup(popup);
        stage.Advance(.1);
        play.Tap(play.Find("HeaderText")!.Frame.Position);
        stage.Advance(1);
        Assert.NotNull(play.Find("RecoverCoinOuter"));
    }
}
