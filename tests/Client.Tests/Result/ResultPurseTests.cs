/*
 * Puts the result popup up in a running lobby and checks what the player is told there and
 * afterwards. Two tests settle a won table through FinishFirst and wait for the level to rise; the
 * third builds a lost result by hand, after reporting the loss to RecoverCoinController.
 */
namespace Duzu.Tests;

public sealed class ResultPurseTests : OnlineLobby
{
    private static void Show(WinMeta result)
    {
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.GAME_RESULT_POPUP_V2)!;
        popup.GetComponent<ResultPopup>()!.SetResults(result, Player.Pid, false, isGameOver: false, false, false, false, false, 0, false, false);
        PopupController.Instance.ShowPopup(popup);
    }

    private void FinishFirst()
    {
        // Stake and settlement name the same table, and the 240 settled here is repeated as the
        // popup's reward, so both tell of one win.
        Service<Bets>().Take("table", [Player.Pid], 100);
        Service<Bets>().Settle("table", [new(Player.Pid, RuleType.CLASSIC, GameType.TYPE_4p, 240, 90, true, 0)], stillPlaying: 3, levelUpCoins: 250);
        Show(new() { UserId = Player.Pid, Rank = 1, RewardsMeta = [new() { UserId = Player.Pid, Rank = 1, Reward = 240 }] });
    }

    [Fact]
    public void Who_finishes_first_of_four_sees_at_once_what_the_game_has_brought()
    {
        FinishFirst();
        Await(() => Player.Level > 1);
        Await(() => (play.Text("CoinsValue"), play.Text("LevelText")) == (Utils.GetLocaleNumber(Player.Coins), $"{Player.Level}"));
        // A clip doubles what is final.
        Assert.Null(play.Find("Clip"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_leaves_before_their_new_level_stands_there_is_told_in_the_lobby(bool hasSeenIt)
    {
        Await(LobbyAction.IsLobbyFree);
        FinishFirst();
        Await(() => Player.Level > 1);
        // The purse may know it earlier than the result does.
        if (hasSeenIt) Await(() => !UserController.Instance.IsReceiptFetchInProgress());
        stage.Advance(hasSeenIt ? 10 : 0);
        PopupController.Instance.HidePopup(POPUPS.GAME_RESULT_POPUP_V2);
        // With hasSeenIt true no level-up popup is expected, so the wait needs an end of its own:
        // 10 later it gives up and the assertion decides.
        var until = Clock.Time + 10;
        Await(() => IsShown(POPUPS.LEVELUP_POPUP) || Clock.Time > until);
        Assert.Equal(!hasSeenIt, IsShown(POPUPS.LEVELUP_POPUP));
    }

    [Fact]
    public void Who_cant_wait_is_offered_the_lost_coins_all_the_same()
    {
        Await(() => RecoverCoinController.Instance.isEligible);
        RecoverCoinController.Instance.OnGameEnd("table", new() { maxAmount = 1000 });
        var result = new WinMeta { UserId = "you", Rank = 1, RewardsMeta = [new() { UserId = "you", Rank = 1, Reward = 1900 }, new() { UserId = Player.Pid, Rank = 2 }] };
        Show(result);
        stage.Advance(.1);
        // The tap comes only .1 after the popup is shown, and the offer must still be there 1
        // later.
        play.Tap(play.Find("HeaderText")!.Frame.Position);
        stage.Advance(1);
        Assert.NotNull(play.Find("RecoverCoinOuter"));
    }
}
