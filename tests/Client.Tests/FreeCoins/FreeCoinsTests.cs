using Duzu.Backend.Players;

namespace Duzu.Tests.FreeCoins;

public sealed class FreeCoinsTests : OnlineLobby
{
    [Fact]
    public void Who_cannot_pay_the_cheapest_table_has_coins_for_it_once_a_day()
    {
        backend.Database.Change(() => Service<Purses>().Spend(Player.Pid, "test", coins: 4950));
        FetchReceipt();
        Assert.True(new FreeCoinsAutoShow().CanShow());
        Tap("reward_hub");
        stage.Advance(1);
        Tap("free_coins");
        stage.Advance(1);
        Tap("CollectBtn");
        Await(() => Player.Coins == 250);
        backend.Database.Change(() => Service<Purses>().Spend(Player.Pid, "test", coins: 200));
        FetchReceipt();
        Assert.False(BustRecoveryController.Instance.IsThere);
    }
}

public sealed class FreeCoinsDocumentTests() : DocumentedLobby("FreeCoins")
{
    [Fact]
    public void Newcomers_are_offered_what_fits_them()
    {
        Await(() => BustRecoveryController.Instance.IsThere);
        ActionShowPopup.Create(POPUPS.FREE_COIN_GRANT_POPUP).RunAction();
        stage.Advance(1);
        Tap("CollectBtn");
        Await(() => !PopupController.Instance.IsActive(POPUPS.FREE_COIN_GRANT_POPUP));
        Assert.Equal("", string.Join("; ", Differences));
    }
}
