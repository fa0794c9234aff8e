using Duzu.Backend.Players;

namespace Duzu.Tests;

public sealed class PiggyBankTests : OnlineLobby
{
    private void Win(long bet, long prize)
    {
        Service<Bets>().Take("room", [Player.Pid], bet);
        Service<Bets>().Settle("room", [new(Player.Pid, RuleType.CLASSIC, GameType.TYPE_1v1, prize, 0, true, 0)]);
        FetchReceipt();
    }

    private static (long Coins, long Cash, long InPig) Owned => (Player.Coins, Player.Cash, Player.PiggyWallet);

    [Fact]
    public void A_pig_that_won_games_have_fed_is_broken_once_for_its_price()
    {
        Assert.Equal((5000, 50, 100), Owned);
        Win(500, 900);
        Assert.Equal((5400, 50, 325), Owned);
        // High bets are worth three times as much to it, and no pig holds more than it has room for.
        Win(1000, 800);
        Assert.Equal((5200, 50, 925), Owned);
        Win(1000, 1800);
        Assert.Equal((6000, 50, 1000), Owned);

        // Full, it shows itself, after an offer, though not to newcomers.
        Player.GamesPLayed = 3;
        DuzuCache.PowerPlayToldOn = Utils.SecondsNow() / 86_400;
        SceneController.Instance.loadLobbyScene(true);
        Await(() => IsShown(POPUPS.BUNDLE_POPUP));
        PopupController.Instance.HidePopup(POPUPS.BUNDLE_POPUP);
        Await(() => IsShown(POPUPS.PIGGY_BANK_POPUP));
        stage.Advance(1);
        var button = play.Find("PriceButton")!.Frame.Position;
        play.Tap(button);
        play.Tap(button);
        Await(() => !IsShown(POPUPS.PIGGY_BANK_POPUP));
        stage.Advance(1);
        FetchReceipt();
        Assert.Equal((7000, 40, 100), Owned);
    }

    [Fact]
    public void A_pig_that_is_switched_off_eats_nothing()
    {
        void Switch(bool on)
        {
            var answer = PiggyController.Instance.SetPiggyEnabled(on, "settings");
            Await(() => answer.IsCompleted);
        }
        Switch(false);
        Win(500, 900);
        Assert.Equal((false, (5400, 50, 100)), (DuzuCache.PiggyEnabled, Owned));
        Switch(true);
        Win(500, 900);
        Assert.Equal((true, (5800, 50, 325)), (DuzuCache.PiggyEnabled, Owned));
    }

    [Fact]
    public void Whoever_sees_an_older_pig_or_cannot_pay_keeps_everything()
    {
        // Another device has broken it since.
        Player.SetPiggyWallet(900);
        Tap("piggy_bank");
        AssertRefused("PIGGY_IS_ANOTHER");
        backend.Database.Change(() => Service<Purses>().Spend(Player.Pid, "test", cash: 41));
        // A lean one isn't bought by one tap.
        Tap("PriceButton");
        Assert.Contains("It costs 10 cash now, too", string.Join('|', play.Texts));
        AssertRefused("INSUF_CASH_TOKEN", "PrimaryButton");
        Assert.Equal((5000, 9, 100), Owned);
    }

    private void AssertRefused(string token, string button = "PriceButton")
    {
        play.Tap(button);
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText(token)));
        stage.Advance(1);
        Tap("ContinueButton");
        Await(() => play.Text("PiggyBalance") == "100");
    }
}
