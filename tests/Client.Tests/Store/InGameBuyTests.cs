namespace Duzu.Tests;

public sealed class InGameBuyTests : OnlineLobby
{
    /// <summary>Joins a table, with the experiment that shows players their offers there.</summary>
    private void JoinTableWithOffers()
    {
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_GAME_SCENE_POLISH_EXPERIMENT, 2);
        JoinTable();
    }

    [Fact]
    public void Newcomers_see_their_offer_at_the_table_instead_and_can_have_it_there()
    {
        Player.GamesPLayed = 3;
        JoinTableWithOffers();
        PlayUntil(() => play.Find("eppTooltipRect") != null);
        stage.Advance(.5);
        Assert.Contains("$2", play.Texts);
        // What is said of the table stands above it for a moment.
        stage.Advance(3);
        play.KeepPicture("first-offer");
        Assert.Equal(0, play.Find("eppTooltipRect")!.Frame.AnchoredPosition.X);
        Tap("buyButton");
        Assert.True(IsShown(POPUPS.BUNDLE_DOVOREDOZ_POPUP_V2));
        Tap("BuyButton");
        Tap("PayButton");
        Await(() => InventoryController.Instance.IsInventoryIdOwned("dice", "11"));
    }

    [Fact]
    public void What_newcomers_are_offered_at_the_table_ends_with_the_first_of_them_that_is_bought()
    {
        // The offer for the first days is over, and that for a first purchase hasn't begun.
        SetContent("bundles", QuietDays.Shipped("bundles").Replace("\"newForDays\": 7", "\"newForDays\": 1").Replace("\"afterDays\": 7", "\"afterDays\": 70"));
        RestartBackend(TimeSpan.FromDays(2));
        BeginAnew();
        Await(() => EarlyPayerIapController.Instance.isEligibleForNewEppPacks);
        Player.GamesPLayed = 4;
        JoinTableWithOffers();
        PlayUntil(() => play.Find("eppTooltipRect") != null);
        stage.Advance(1);
        Tap("buyButton");
        Assert.True(IsShown(POPUPS.NEWPLAYER_IAP_POPUP));
        PaymentController.Instance.Purchase("early_small", "test");
        stage.Advance(1);
        Tap("PayButton");
        Await(() => !EarlyPayerIapController.Instance.isEligibleForNewEppPacks);
        stage.Advance(1);
        Assert.Null(play.Find("eppTooltipRect"));
    }

    [Fact]
    public void Coins_that_are_bought_during_a_game_are_there_for_gifts()
    {
        JoinTable();
        PlayUntil(() => GameController.Instance.IsMyTurn());
        stage.Advance(2);
        var (me, pack) = (GameController.Instance.Game!.GetMyPlayer()!, StoreController.Instance.Coins[0]);
        var before = me.Coins;
        PaymentController.Instance.Purchase(pack.id, "test");
        stage.Advance(.5);
        Tap("PayButton");
        Await(() => me.Coins >= before + pack.amount);
        // All that is for sale counts with them at once, and the player sees that they have come.
        Assert.False(UserController.Instance.IsInsufficientCurrency(ItemTypes.Coins, before + pack.amount));
        CollectPurchase();
        Await(() => Player.Coins >= before + pack.amount);
    }

    [Fact]
    public void Cash_is_for_sale_at_the_table_and_counts_there_at_once()
    {
        backend.Database.Change(() => Service<Purses>().Spend(Player.Pid, "test", cash: 50));
        Assert.Equal(1, StoreController.Instance.PresentsIn(StoreSectionType.Cash));
        JoinTableWithOffers();
        PlayUntil(() => play.Find("buyButton") != null);
        // The shop has no presents there.
        Assert.Equal(0, StoreController.Instance.PresentsIn(StoreSectionType.Cash));
        stage.Advance(.5);
        play.KeepPicture("offer");
        // The next one costs as much and holds less.
        var amount = StoreController.Instance.Cash[0].amount;
        Tap("buyButton");
        Tap("PayButton");
        Await(() => GameController.Instance.Game!.GetMyPlayer()!.Cash > 0);
        // The next pack is there for who needs more.
        Assert.NotNull(play.Find("buyButton"));
        Assert.Equal(amount, GameController.Instance.Game!.GetMyPlayer()!.Cash);
    }
}
