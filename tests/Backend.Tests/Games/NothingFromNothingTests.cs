using Duzu.Backend.Boosters;
using Duzu.Backend.Chests;
using Duzu.Backend.PiggyBank;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;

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

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void A_game_that_was_given_up_pays_its_stakes_and_nothing_else(bool isGivenUp, int chests)
    {
        var clients = new[] { world_.NewPlayer(), world_.NewPlayer() };
        foreach (var client in clients) client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 1000);
        world_.PassUntil(() => clients.All(client => client.Game!.IsActive()));
        if (isGivenUp) clients[1].Leave();
        else world_.PassUntil(() => clients.All(client => client.Game!.IsGameOver));
        var winner = clients.Single(client => client.Game!.GetMyRank() == 1);
        Assert.Equal((5900, 9900), (world_.StakesOf(winner), world_.StakesOf(clients)));
        Assert.Equal((chests, chests > 0), (world_.States.Read<ChestsState>(winner.Pid).won, world_.States.Read<PiggyState>(winner.Pid).coins > 0));
        if (isGivenUp) Assert.Equal((0L, 0L), (world_.XpOf(winner), world_.Players.Find(winner.Pid)!.GamesWon));
    }

    private void Play(IReadOnlyList<ScriptedClient> clients, GameType type = GameType.TYPE_1v1, long bet = 1000)
    {
        foreach (var client in clients) client.Join(RuleType.CLASSIC, type, bet);
        world_.PassUntil(() => clients.All(client => client.Game!.IsActive()));
        world_.PassUntil(() => clients.All(client => client.Game!.IsGameOver));
    }

    private void Meet(ScriptedClient host, ScriptedClient guest, long bet)
    {
        host.OpenPrivateTable(RuleType.CLASSIC, GameType.TYPE_PRIVATE, bet);
        guest.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, bet, host.Game!.RoomId);
        host.Say(new GameStartActionPacket(false, 0));
        world_.PassUntil(() => guest.Game!.IsActive());
    }

    [Fact]
    public void On_their_first_evening_two_friends_play_for_what_they_choose()
    {
        var friends = new[] { world_.NewPlayer(isNew: true), world_.NewPlayer(isNew: true) };
        Meet(friends[0], friends[1], 100);
        Assert.Equal(200, friends[1].Last<BootCollectPacket>().RInfo!.WinAmount);
        world_.PassUntil(() => friends.All(friend => friend.Game!.IsGameOver));
        Assert.Equal([0, 200], friends[0].Game!.GameEndRewardsMeta.Select(line => line.Reward).Order());
        Assert.Equal([4900, 5100], friends.Select(friend => world_.StakesOf(friend)).Order());
        Assert.All(friends, friend => Assert.True(world_.XpOf(friend) > 0));
    }

    /// <summary>Accounts cost nothing, and begin with coins.</summary>
    [Fact]
    public void However_many_accounts_lose_to_one_it_wins_no_more_than_a_day_allows()
    {
        var main = world_.NewPlayer(isNew: true);
        foreach (var (bet, coins) in new[] { (1000, 6000), (1000, 7000), (500, 7500), (0, 7500), (0, 7500) })
        {
            main = world_.Connect(main.Pid);
            var second = world_.NewPlayer(isNew: true);
            Meet(main, second, 1000);
            // All are told, also who has just come.
            Assert.Equal(bet < 1000 ? bet : -1, main.Last<RoomJoinUpdatePacket>().BetAmount);
            Assert.Equal((bet, bet * 2), (second.Game!.BetAmount, second.Last<BootCollectPacket>().RInfo!.WinAmount));
            second.Leave();
            Assert.Equal((coins, 5000 - bet), (world_.StakesOf(main), world_.StakesOf(second)));
        }
        world_.Change(() => world_.Service<Database>().Execute("UPDATE players SET created = created - $day WHERE pid = $pid", ("$day", ServerTime.Day), ("$pid", main.Pid)));
        var friend = world_.NewPlayer();
        Meet(main = world_.Connect(main.Pid), friend, 1000);
        Assert.Equal(1000, friend.Game!.BetAmount);
    }

    [Fact]
    public void Partners_play_the_computer_for_what_they_choose_until_others_come()
    {
        var people = Enumerable.Range(0, 3).Select(_ => world_.NewPlayer(isNew: true)).ToArray();
        people[0].OpenPrivateTable(RuleType.CLASSIC, GameType.TYPE_2v2, 5000);
        foreach (var (friend, bet) in people.Skip(1).Zip([5000, 1000]))
        {
            friend.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 5000, people[0].Game!.RoomId);
            Assert.Equal(bet, friend.Game!.BetAmount);
        }
        Assert.All(people, player => Assert.Equal(1000, player.Game!.BetAmount));
        // Whoever takes the place of those two sits opposite the host.
        foreach (var friend in people.Skip(1)) friend.Leave();
        var last = world_.NewPlayer(isNew: true);
        world_.HaveWon(last.Pid, 2400);
        last.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 1000, people[0].Game!.RoomId);
        Assert.Equal(100, last.Game!.BetAmount);
    }

    /// <summary>What is lost can be won back.</summary>
    [Fact]
    public void Friends_play_again_for_what_each_of_them_can_still_win()
    {
        var friends = new[] { world_.NewPlayer(isNew: true), world_.NewPlayer(isNew: true) };
        Meet(friends[0], friends[1], 1000);
        foreach (var (won, bet) in new[] { (1500L, 1000), (2000L, 500), (2500L, 0), (-5000L, 0) })
        {
            world_.PassUntil(() => friends.All(friend => friend.Game!.IsGameOver));
            world_.HaveWon(friends[1].Pid, won);
            world_.HaveWon(friends[0].Pid, -won);
            var before = world_.StakesOf(friends[0]);
            friends[0].Say(new RematchRequestPacket(friends[0].Game!.RoomId, 0));
            Assert.Equal(bet, friends[1].Last<RematchRequestAckPacket>().BetAmount);
            friends[1].Say(new RematchAcceptPacket());
            friends[0].Say(new GameStartActionPacket(false, 0));
            world_.PassUntil(() => friends.All(friend => friend.Game!.IsActive()));
            Assert.All(friends, friend => Assert.Equal(bet, friend.Game!.BetAmount));
            Assert.Equal(before - bet, world_.StakesOf(friends[0]));
        }
    }

    [Fact]
    public void Whoever_is_past_the_limit_meets_the_computer_and_is_paid_as_always()
    {
        var clients = new[] { world_.NewPlayer(isNew: true), world_.NewPlayer(isNew: true) };
        clients[0].Join(RuleType.CLASSIC, GameType.TYPE_1v1, 5000);
        // Nobody can come to them.
        var other = world_.NewPlayer();
        other.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 5000, clients[0].Game!.RoomId);
        Assert.Null(other.Game);
        Play(clients, bet: 5000);
        Assert.All(clients, client => Assert.Contains(client.Game!.SeatedPlayers, player => player.Name.StartsWith("Bot ")));
        Assert.All(clients, client => Assert.Equal(client.Game!.GetMyRank() == 1 ? 9500 : 0, world_.StakesOf(client)));
        Assert.All(clients, client => Assert.Equal(0, world_.Players.Find(client.Pid)!.Games.fromOthers));
    }

    [Theory]
    [InlineData(0, true)]
    [InlineData(1000, false)]
    public void Two_strangers_play_again_as_long_as_both_can_win_as_much(long won, bool again)
    {
        var clients = new[] { world_.NewPlayer(isNew: true), world_.NewPlayer(isNew: true) };
        foreach (var client in clients) world_.HaveWon(client.Pid, won);
        Play(clients);
        Assert.All(clients, client => Assert.Equal(again, client.Last<GameEndPacket>().IsRematchAvailable));
        clients[0].Say(new RematchRequestPacket(clients[0].Game!.RoomId, 0));
        Assert.Equal(again, clients[1].Heard.OfType<RematchRequestAckPacket>().Any());
    }

    [Fact]
    public void Who_answers_before_anybody_could_see_what_has_happened_waits()
    {
        var clients = new[] { world_.NewPlayer(), world_.NewPlayer() };
        world_.Reaction = 0;
        foreach (var client in clients) client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 1000);
        world_.PassUntil(() => clients[0].Game!.IsActive());
        var began = world_.Time.MillisecondsNow;
        world_.PassUntil(() => clients.All(client => client.Game!.IsGameOver));
        Assert.InRange(world_.Time.MillisecondsNow - began, 600 * clients[0].Heard.OfType<DiceRollAckPacket>().Count(), long.MaxValue);
        Assert.Equal(9900, world_.StakesOf(clients));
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
