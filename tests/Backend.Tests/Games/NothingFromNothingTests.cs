using Duzu.Backend.Boosters;
using Duzu.Backend.Chests;
using Duzu.Backend.PiggyBank;

namespace Duzu.Backend.Tests;

/// <summary>What people could do to get coins without playing for them.</summary>
public sealed class NothingFromNothingTests : IDisposable
{
    private readonly GameWorld world_ = new();

    public void Dispose() => world_.Dispose();

    [Fact]
    public void Friends_who_take_turns_at_leaving_only_move_their_coins()
    {
        var friends = new[] { world_.NewPlayer(), world_.NewPlayer() };
        world_.Change(() =>
        {
            foreach (var friend in friends)
            {
                var boosters = world_.States.Read<BoostersState>(friend.Pid);
                boosters.until[(int)BoosterType.RecoverCoinBooster] = Calendar.Now.ToUnixTimeSeconds() + 3600;
                world_.States.Save(boosters);
            }
        });
        for (var game = 0; game < 4; game++)
        {
            var (host, guest) = (world_.Connect(friends[game % 2].Pid), world_.Connect(friends[1 - game % 2].Pid));
            host.OpenPrivateTable(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 1000);
            guest.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 1000, host.Game!.RoomId);
            host.Say(new GameStartActionPacket(false, 0));
            world_.PassUntil(() => guest.Game!.IsActive());
            guest.Leave();
            Assert.Equal(1, host.Game.GetMyRank());
        }
        Assert.InRange(world_.StakesOf(friends), 0, 10_000);
        Assert.All(friends, friend => Assert.Equal((4, 2), (world_.Players.Find(friend.Pid)!.GamesPlayed, world_.Players.Find(friend.Pid)!.GamesWon)));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_win_is_a_win_also_when_the_other_has_left(bool hasLeft)
    {
        var clients = new[] { world_.NewPlayer(), world_.NewPlayer() };
        foreach (var client in clients) client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 1000);
        world_.PassUntil(() => clients.All(client => client.Game!.IsActive()));
        if (hasLeft) clients[1].Leave();
        else world_.PassUntil(() => clients.All(client => client.Game!.IsGameOver));
        var winner = clients.Single(client => client.Game!.GetMyRank() == 1);
        Assert.Equal((5900, 9900), (world_.StakesOf(winner), world_.StakesOf(clients)));
        Assert.Equal((1, true), (world_.States.Read<ChestsState>(winner.Pid).won, world_.States.Read<PiggyState>(winner.Pid).coins > 0));
        Assert.Equal((true, 1L), (world_.XpOf(winner) > 0, world_.Players.Find(winner.Pid)!.GamesWon));
    }

    /// <summary>A clip brings a stake back, and so does the end of the back end: whichever comes first.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_lost_stake_comes_back_once(bool clipFirst)
    {
        var clients = Enumerable.Range(0, 4).Select(_ => world_.NewPlayer()).ToArray();
        foreach (var client in clients) client.Join(RuleType.CLASSIC, GameType.TYPE_4p, 100);
        world_.PassUntil(() => clients.All(client => client.Game!.IsActive()));
        clients[0].Leave();
        void Watch() => world_.Change(() => world_.Grants.Give(clients[0].Pid, "clip", Reward.Parse("""{ "lastGame": true }""")));
        if (clipFirst) Watch();
        world_.Restart();
        if (!clipFirst) Assert.ThrowsAny<Exception>(Watch);
        Assert.Equal(5000, world_.CoinsOf(clients[0]));
    }

    [Fact]
    public void Broken_games_bring_amends_once_a_day()
    {
        var clients = new[] { world_.NewPlayer(), world_.NewPlayer() };
        for (var game = 0; game < 3; game++)
        {
            clients = [.. clients.Select(client => world_.Connect(client.Pid))];
            foreach (var client in clients) client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
            world_.PassUntil(() => clients[0].Game!.IsActive());
            world_.Restart();
        }
        Assert.Equal(5000, world_.CoinsOf(clients[0]));
        Assert.Single(world_.Service<Database>().Query("SELECT name FROM letters WHERE pid = $pid", row => row.GetString(0), ("$pid", clients[0].Pid)));
    }
}
