/*
 * Checks that a purse which changes beside a running game reaches the table, and that the table
 * isn't asked more often than needed. Sit joins a game for two and clears the record of sent
 * messages; Change then alters the stored purse and fetches the receipt from which the client
 * learns of it. Questions counts the messages sent since Sit, and AssertSeatHasPurse compares the
 * store with the player in the game. Time moves only through Pass and the other waiting calls, so
 * each test decides what happens before the table answers.
 */
namespace Duzu.Tests;

/// <summary>What a player wins and spends beside a running game.</summary>
public sealed class PurseAtTableTests : SlowTable
{
    private Player Account => Service<PlayerStore>().Find(Player.Pid)!;
    private static GamePlayer Me => Game.GetMyPlayer()!;
    /// <summary>How often the table was asked to look at the purse, also after a payment.</summary>
    private int Questions => wire.Said.Count(text => text.Contains("\"PT\":51", StringComparison.Ordinal) || text.Contains("\"PT\":18", StringComparison.Ordinal));

    private void Sit(int delay = 100)
    {
        wire.Delay = delay;
        // The opponent has to join as well, since a table for two doesn't start with one.
        NewPlayer().Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        Join(RuleType.CLASSIC, GameType.TYPE_1v1);
        Pass(() => Table is { boardComponent.IsInitialized: true });
        Pass(2);
        // Joining sends messages of its own. They are forgotten here, so that Questions starts at
        // zero.
        wire.Said.Clear();
    }

    /// <summary>Changes the purse as a shop or a reward does, whose answer tells it.</summary>
    private void Change(long coins = 0, long cash = 0)
    {
        backend.Database.Change(() =>
        {
            // The sign decides which call does something: -2000 coins add 0 and spend 2000, while
            // 700 add 700 and spend 0.
            Service<Purses>().Add(Player.Pid, "test", Math.Max(0, coins), Math.Max(0, cash));
            Service<Purses>().Spend(Player.Pid, "test", Math.Max(0, -coins), Math.Max(0, -cash));
        });
        FetchReceipt();
    }

    private void AssertSeatHasPurse() => Assert.Equal((Account.Coins, Account.Cash), (Me.Coins, Me.Cash));

    [Theory]
    [InlineData(-2000, 0)]
    [InlineData(0, -8)]
    [InlineData(700, 0)]
    [InlineData(0, 20)]
    public void The_table_is_told_once_what_is_bought_or_won(long coins, long cash)
    {
        Sit();
        Change(coins, cash);
        Pass(1);
        AssertSeatHasPurse();
        Assert.Equal(Utils.GetShortNumber(Account.Coins, maxDecimalPoints: 0), Table!.InGameHudComponent.CoinLabel.Text);
        Assert.Equal($"{Account.Cash}", Table.InGameHudComponent.CashLabel.Text);
        Assert.Equal(1, Questions);
        // Nothing has changed since.
        FetchReceipt();
        Pass(1);
        Assert.Equal(1, Questions);
    }

    [Fact]
    public void A_payment_is_told_once()
    {
        Sit();
        var cash = Account.Cash;
        PaymentController.Instance.Purchase("cash_pack_1", "test");
        Pass(1);
        play.Tap("PayButton");
        // Both the store and the client's purse must have the payment before the messages are
        // counted.
        LoopbackServer.Await(stage, () => Account.Cash > cash && UserController.Instance.Purse.Owned.Cash == Account.Cash);
        // Long enough for a second, needless question to show up.
        Pass(5);
        AssertSeatHasPurse();
        Assert.Equal(1, Questions);
    }

    [Fact]
    public void Coins_that_land_one_after_the_other_are_told_once()
    {
        Sit();
        using (var arrival = UserController.Instance.Purse.Expect())
        {
            Change(coins: 600);
            arrival.Complete();
            // Six landings of 100 make up the 600 that were added. The purse on the screen grows
            // in steps, but the table may be asked only once.
            for (var coin = 0; coin < 6; coin++)
            {
                arrival.Land(new(100, 0, 0), 0);
                Pass(.1);
            }
        }
        Pass(1);
        AssertSeatHasPurse();
        Assert.Equal(1, Questions);
    }

    [Fact]
    public void What_comes_back_before_the_table_has_answered_is_told_too()
    {
        Sit(delay: 800);
        Change(coins: -2000);
        Pass(.1);
        // The question has gone out, but with a delay of 800 its answer can't be back yet.
        Assert.Equal(1, Questions);
        // The table reads the purse in between.
        Pass(.8);
        // The purse is now what it was at the start, while the table has read the lower one.
        // Comparing only with the start would find no change and leave the seat 2000 short, so a
        // second question is needed.
        Change(coins: 2000);
        Pass(3);
        AssertSeatHasPurse();
        Assert.Equal(2, Questions);
    }

    [Fact]
    public void Who_has_spent_all_cash_rolls_plainly_and_has_nothing_chosen()
    {
        // In the first game a pawn has to fetch them.
        backend.Database.Change(() => backend.Database.Execute("UPDATE players SET played = 2 WHERE pid = $pid", ("$pid", Player.Pid)));
        Sit();
        // Plays on until a power-up may be chosen and its button can be seen, as the taps below
        // need both.
        PlayOn(() => Match.IsMyTurn() && Table!.PowerupLayer.MayChoose && Table.PowerupLayer.GetMainButton()!.Object.IsActive);
        play.Tap(Table!.PowerupLayer.GetMainButton()!.Object);
        Pass(.5);
        SceneObject Choice() => Table!.PowerupLayer.Object.GetComponentsInChildren<PowerToggle>().First().Object;
        play.Tap(Choice());
        // Makes sure that something was chosen, or its removal below would show nothing.
        Assert.NotEqual("0", Table.PowerupLayer.GetPowerup());
        // Spends exactly what is stored, so that not even the price of one roll remains.
        Change(cash: -Account.Cash);
        Pass(1);
        Assert.Equal((0, "0"), (Me.Cash, Table.PowerupLayer.GetPowerup()));
    }
}
