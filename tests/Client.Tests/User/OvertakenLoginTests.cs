/*
 * Holds a login answer back while a newer answer brings 70 more coins, then lets the old one
 * arrive. The purse must stay at 5070 throughout, not just at the end.
 */
namespace Duzu.Tests;

public sealed class OvertakenLoginTests : OnlineLobby
{
    [Fact]
    public void A_login_that_others_have_overtaken_puts_no_old_coins_into_the_purse()
    {
        Await(AllIsAnswered);
        var (login, before, seen) = (Delay("/get_v2"), Player, new HashSet<long>());
        UserController.Instance.TellAnew();
        LoopbackServer.Await(stage, () => login.IsGiven);
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "test", coins: 70));
        UserController.Instance.StartExtendedUserDataGet();
        LoopbackServer.Await(stage, () => Player.Coins == 5070);
        login.Arrive();
        // A new player object shows that the late login was taken in.
        LoopbackServer.Await(stage, () => Player != before);
        Assert.Equal(5070, Player.Coins);
        var isOver = AllIsAnswered;
        Await(() =>
        {
            // Collecting the coins at each check catches even a brief fall to the old amount.
            seen.Add(Player.Coins);
            return isOver();
        });
        Assert.Equal([5070], seen);
    }
}
