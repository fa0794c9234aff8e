using Duzu.Backend.Boosters;
using Duzu.Backend.Chests;
using Duzu.Backend.PiggyBank;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Tests.Games;

/// <summary>What people could do to get coins without playing for them.</summary>
public sealed class NothingFromNothingTests : IDisposable
{
    private readonly GameWorld world_ = new();

    public void Dispose() => world_.Dispose();

    [Fact]
    public void Friends_who_take_turns_at_leaving_earn_nothing()
    {
        var friends = new[] { world_.NewPlayer(), world_.NewPlayer() };
        world_.Change(() =>
        {
            foreach (var friend in friends)
            {
                var boosters = world_.States.Read<BoostersState>(friend.Pid);
                boosters.until[BoosterStock.Stakes] = Calendar.Now.ToUnixTimeSeconds() + 3600;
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
        Assert.InRange(world_.CoinsOf(friends), 0, 10_000);
        Assert.All(friends, friend => Assert.Equal((0, 0L), (world_.States.Read<ChestsState>(friend.Pid).won, world_.States.Read<PiggyState>(friend.Pid).coins)));
        // They are in the profile all the same.
        Assert.Equal(4, world_.Players.Find(friends[0].Pid)!.GamesPlayed);
    }

    /// <summary>Two accounts can find each other at a public table by its id, or by coming at the same moment.</summary>
    [Theory]
    [InlineData(false, false, 1)]
    [InlineData(false, true, 0)]
    [InlineData(true, false, 0)]
    [InlineData(true, true, 0)]
    public void Only_games_that_were_played_among_strangers_bring_anything(bool isArranged, bool isGivenUp, int chests)
    {
        var clients = new[] { world_.NewPlayer(), world_.NewPlayer() };
        clients[0].Join(RuleType.CLASSIC, GameType.TYPE_1v1, 1000);
        clients[1].Join(RuleType.CLASSIC, GameType.TYPE_1v1, 1000, isArranged ? clients[0].Game!.RoomId : "");
        world_.PassUntil(() => clients.All(client => client.Game!.IsActive()));
        if (isGivenUp) clients[1].Leave();
        else world_.PassUntil(() => clients.All(client => client.Game!.IsGameOver));
        Assert.Equal(9900, world_.StakesOf(clients));
        var winner = clients.Single(client => client.Game!.GetMyRank() == 1);
        Assert.Equal((chests, chests > 0), (world_.States.Read<ChestsState>(winner.Pid).won, world_.States.Read<PiggyState>(winner.Pid).coins > 0));
        if (isGivenUp) Assert.Equal((0L, 0L), (world_.XpOf(winner), world_.Players.Find(winner.Pid)!.GamesWon));
    }

    /// <summary>Accounts cost nothing, and begin with coins.</summary>
    [Theory]
    [InlineData(GameType.TYPE_PRIVATE, 5000, true, 5000)]
    [InlineData(GameType.TYPE_PRIVATE, 5000, false, 5000)]
    [InlineData(GameType.TYPE_1v1, 100, true, 4900)]
    public void What_new_accounts_begin_with_cant_be_won_by_their_friends(GameType table, long bet, bool isGivenUp, long left)
    {
        var (main, second) = (world_.NewPlayer(), world_.NewPlayer(isKnown: false));
        main.Join(RuleType.CLASSIC, table, bet);
        second.Join(RuleType.CLASSIC, table, bet, table == GameType.TYPE_PRIVATE ? main.Game!.RoomId : "");
        if (table == GameType.TYPE_PRIVATE) main.Say(new GameStartActionPacket(false, 0));
        world_.PassUntil(() => main.Game!.IsActive());
        if (isGivenUp) second.Leave();
        else world_.PassUntil(() => main.Game!.IsGameOver && second.Game!.IsGameOver);
        Assert.Equal((5000, left), (world_.StakesOf(main), world_.StakesOf(second)));
        Assert.Equal([table == GameType.TYPE_PRIVATE ? "STAKES_BACK_NEWCOMER" : "STAKES_BACK_LEFT"], ReasonsToldTo(main));
        if (isGivenUp) return;
        // The result says so, too, and there was nothing to learn.
        Assert.All(main.Game!.GameEndRewardsMeta, line => Assert.Equal(bet, line.Reward));
        Assert.Equal((0, 0), (world_.XpOf(main), world_.XpOf(second)));
    }

    /// <summary>Nobody wonders why there was so little to win.</summary>
    private static IEnumerable<string> ReasonsToldTo(ScriptedClient client) => client.Heard.OfType<InGameFeatureAckPacket>()
        .Where(news => news.FeatureKey == StakesNote.FeatureKey).Select(news => Records.Read<StakesNote>(news.FeatureData!).text);

    private void Play(IReadOnlyList<ScriptedClient> clients, GameType type = GameType.TYPE_1v1, long bet = 1000, ScriptedClient? called = null)
    {
        foreach (var client in clients) client.Join(RuleType.CLASSIC, type, bet, client == called ? clients[0].Game!.RoomId : "");
        world_.PassUntil(() => clients.All(client => client.Game!.IsActive()));
        world_.PassUntil(() => clients.All(client => client.Game!.IsGameOver));
    }

    /// <summary>They ask for a table at the same moment, and chance brings them together.</summary>
    [Fact]
    public void Who_plays_faster_than_people_can_has_not_played()
    {
        var clients = new[] { world_.NewPlayer(), world_.NewPlayer() };
        world_.Reaction = 50;
        Play(clients);
        Assert.InRange(world_.StakesOf(clients), 0, 9000);
        foreach (var client in clients)
        {
            var account = world_.Players.Find(client.Pid)!;
            Assert.InRange(account.Coins, 0, 5000);
            Assert.Equal((0L, 0L, 0L), (account.Xp, account.GamesPlayed, account.Captures));
            Assert.Equal((0, 0L), (world_.States.Read<ChestsState>(client.Pid).won, world_.States.Read<PiggyState>(client.Pid).coins));
        }
    }

    [Fact]
    public void The_fourth_game_of_a_day_against_the_same_stranger_is_for_fun()
    {
        var clients = new[] { world_.NewPlayer(isKnown: false), world_.NewPlayer(isKnown: false) };
        for (var game = 1; game <= 5; game++)
        {
            var (coins, xp) = (world_.StakesOf(clients), clients.Sum(world_.XpOf));
            Play(clients, bet: 100);
            Assert.Equal(game <= 3 ? 10 : 0, coins - world_.StakesOf(clients));
            Assert.Equal(game <= 3 ? [] : ["STAKES_BACK_MET"], ReasonsToldTo(clients[0]));
            Assert.Equal(game <= 3, clients.Sum(world_.XpOf) > xp);
            clients = [.. clients.Select(client => world_.Connect(client.Pid))];
        }
        // They know only each other.
        Assert.All(clients, client => Assert.False(world_.Players.Find(client.Pid)!.Games.IsKnown));
        // The next one does, by a third.
        for (var game = 0; game < 2; game++) Play([world_.Connect(clients[0].Pid), world_.NewPlayer()], bet: 100);
        Assert.True(world_.Players.Find(clients[0].Pid)!.Games.IsKnown);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(3)]
    public void Who_comes_to_strangers_by_the_tables_id_takes_nothing_from_them(int people)
    {
        var (strangers, third) = (Enumerable.Range(0, people).Select(_ => world_.NewPlayer()).ToArray(), world_.NewPlayer());
        Play([.. strangers, third], GameType.TYPE_4p, called: third);
        var results = third.Game!.GameEndRewardsMeta.ToDictionary(line => line.UserId);
        Assert.All(strangers, stranger => Assert.Equal(results[stranger.Pid].Rank switch { 1 => 2400, 2 => 1400, _ => 0 }, results[stranger.Pid].Reward));
        Assert.All(strangers, stranger => Assert.True(world_.XpOf(stranger) > 0));
        Assert.InRange(results[third.Pid].Reward, 0, 1000);
        Assert.False(world_.Players.Find(third.Pid)!.Games.opponents > 0);
    }

    [Fact]
    public void Friends_play_all_evening_for_what_they_choose()
    {
        var friends = new[] { world_.NewPlayer(), world_.NewPlayer() };
        for (var game = 0; game < 5; game++)
        {
            var isRematch = game is 1 or 3;
            if (!isRematch) friends = [.. friends.Select(friend => world_.Connect(friend.Pid))];
            var (host, guest) = (friends[0], friends[1]);
            var xp = friends.Select(world_.XpOf).ToArray();
            if (isRematch)
            {
                host.Say(new RematchRequestPacket(host.Game!.RoomId, 0));
                guest.Say(new RematchAcceptPacket());
            }
            else
            {
                host.OpenPrivateTable(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 1000);
                guest.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 1000, host.Game!.RoomId);
            }
            host.Say(new GameStartActionPacket(false, 0));
            world_.PassUntil(() => friends.All(friend => friend.Game!.IsActive()));
            world_.PassUntil(() => friends.All(friend => friend.Game!.IsGameOver));
            Assert.Equal([0, 2000], host.Game!.GameEndRewardsMeta.Select(line => line.Reward).Order());
            Assert.All(friends.Zip(xp), one => Assert.True(world_.XpOf(one.First) > one.Second));
        }
        Assert.Equal(10_000, world_.StakesOf(friends));
    }

    [Fact]
    public void Stakes_that_second_accounts_could_have_begun_with_are_played_for_against_the_computer()
    {
        var clients = new[] { world_.NewPlayer(isKnown: false), world_.NewPlayer() };
        Play(clients, bet: 250);
        Assert.All(clients, client => Assert.Contains(client.Game!.SeatedPlayers, player => player.Name.StartsWith("Bot ")));
        Assert.Equal([[StakesNote.Computer], []], clients.Select(ReasonsToldTo));
        // Nor can anybody call such an account to their table.
        var (main, second) = (world_.NewPlayer(), world_.NewPlayer(isKnown: false));
        main.Join(RuleType.CLASSIC, GameType.TYPE_4p, 5000);
        second.Join(RuleType.CLASSIC, GameType.TYPE_4p, 5000, main.Game!.RoomId);
        Assert.Null(second.Game);
    }

    [Fact]
    public void Who_has_bought_coins_can_play_for_them_with_anybody()
    {
        var (payer, other) = (world_.NewPlayer(isKnown: false), world_.NewPlayer());
        world_.Change(() => world_.Players.SetGames(payer.Pid, new() { hasPaid = true }));
        Play([payer, other], bet: 5000);
        Assert.Equal([0, 9500], new[] { payer, other }.Select(client => world_.StakesOf(client)).Order());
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
