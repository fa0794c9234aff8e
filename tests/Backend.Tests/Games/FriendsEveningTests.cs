/*
 * Plays evenings of friends at private tables through a GameWorld and checks bets, prizes, seats
 * and rematches from what the clients have heard and what the store holds. Open seats the friends,
 * Begin and Play drive the table by letting the test clock run, and PlayAgain asks for a rematch
 * before it begins. These helpers take the first client they are given as the host, so the order
 * of an array matters. Results are mostly compared through StakesOf, which leaves out coins from
 * good moves and new levels, so that bets alone explain a difference. GameWorld.Dispose throws
 * when failures were logged, so a test can also fail after its last assertion.
 */
using Duzu.Backend.Chests;
using Duzu.Backend.DailyChallenge;
using Duzu.Backend.Pass;

namespace Duzu.Backend.Tests;

/// <summary>Friends at a table of their own, for as long as they like.</summary>
public sealed class FriendsEveningTests : IDisposable
{
    /// <summary>
    /// Must stay in ascending order and begin with 0: the expected bet is the last entry that the
    /// poorest friend can pay, so 700 coins give 500 and 99 give 0.
    /// </summary>
    private static readonly long[] bets_ = [0, 100, 500, 1000];
    private readonly GameWorld world_ = new();

    public void Dispose() => world_.Dispose();

    /// <summary>
    /// Makes one player for each purse, the first of them the host. Guests join as TYPE_PRIVATE
    /// whatever the mode is, since the room's id leads them to the table. The bet is only what the
    /// host asks for; the table's own BetAmount can be lower.
    /// </summary>
    private ScriptedClient[] Open(GameType mode, long bet, params long[] purses)
    {
        ScriptedClient[] friends = [.. purses.Select(coins => world_.NewPlayer(coins))];
        friends[0].OpenPrivateTable(RuleType.CLASSIC, mode, bet);
        foreach (var friend in friends[1..]) friend.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, bet, friends[0].Game!.RoomId);
        return friends;
    }

    private void Begin(params ScriptedClient[] friends)
    {
        // The second argument is the number of computer players, here none. The start isn't
        // immediate: a countdown runs on the test clock, so time has to pass before the clients
        // see an active game.
        friends[0].Say(new GameStartActionPacket(false, 0));
        world_.PassUntil(() => friends.All(friend => friend.Game!.IsActive()));
    }

    private void Play(params ScriptedClient[] friends)
    {
        Begin(friends);
        world_.PassUntil(() => friends.All(friend => friend.Game!.IsGameOver));
    }

    /// <summary>
    /// The request has to come before the answers, and the first friend must be the current host.
    /// Needs a game that is over for all of them.
    /// </summary>
    private void PlayAgain(params ScriptedClient[] friends)
    {
        friends[0].Say(new RematchRequestPacket(friends[0].Game!.RoomId, 0));
        foreach (var friend in friends[1..]) friend.Say(new RematchAcceptPacket());
        Begin(friends);
    }

    /// <summary>
    /// The stored coins as they are, with those from moves and levels. That fits purses read right
    /// after the bet is taken, or what somebody can afford; results of whole games go through
    /// StakesOf.
    /// </summary>
    private long PurseOf(ScriptedClient client) => world_.Players.Find(client.Pid)!.Coins;

    [Fact]
    public void Two_newcomers_play_for_what_both_can_pay_as_often_as_they_like_and_it_counts_like_any_other_game()
    {
        // For who has the level: the day has a task that every game fills.
        static string Task(QuestDeed deed) => $$"""{ "deed": "{{deed}}", "count": 20, "stars": 2, "reward": { "coins": 30 } }""";
        // Twelve games stay below the 20 that a task needs, so no reward is paid that would
        // disturb the stakes, and the count of the first bucket simply equals the number of games
        // played.
        world_.SetContent("dailyChallenge", $$"""
            { "begins": "2024-01-01T00:00:00Z", "resetDays": 7, "unlockLevel": 1, "price": { "type": "cash", "amount": 6 }, "clips": 0,
              "buckets": [[{{Task(QuestDeed.Play)}}, {{Task(QuestDeed.Win)}}]],
              "tiers": [{ "stars": 100, "reward": { "coins": 30 } }] }
            """);
        var friends = Open(GameType.TYPE_PRIVATE, 1000, 5000, 5000);
        for (var game = 1; game <= 12; game++)
        {
            // Both are read before the bet is paid. What the friends can afford comes from the
            // full purse, while the amounts to compare leave out coins from moves and levels.
            var (bet, before) = (bets_.Last(bet => bet <= friends.Min(PurseOf)), friends.Select(friend => world_.StakesOf(friend)).ToArray());
            Play(friends);
            var winner = Array.FindIndex(friends, friend => friend.Game!.GetMyRank() == 1);
            // With two players, 1 - winner is the index of the other one. The winner is up by one
            // bet and not two, because their own bet was still in the earlier amount.
            Assert.Equal((bet, before[winner] + bet, before[1 - winner] - bet),
                (friends[0].Game!.BetAmount, world_.StakesOf(friends[winner]), world_.StakesOf(friends[1 - winner])));
            if (game == 1)
            {
                Assert.Equal("STARTER", friends[winner].Last<GameEndPacket>().WinMeta.ChestType);
                Assert.Equal(1, world_.States.Read<ChestsState>(friends[winner].Pid).won);
            }
            Assert.All(friends, friend =>
            {
                Assert.True(world_.States.Read<PassState>(friend.Pid).points > 0);
                Assert.Equal(game, world_.States.Read<ChallengeState>(friend.Pid).buckets[0].count);
            });
            // Prepares the next round: Play at the top of the loop only sends the start, so the
            // rematch must be asked for and accepted here.
            friends[0].Say(new RematchRequestPacket(friends[0].Game!.RoomId, 0));
            // Nobody is asked for more than they have.
            Assert.InRange(friends[1].Last<RematchRequestAckPacket>().BetAmount, 0, PurseOf(friends[1]));
            friends[1].Say(new RematchAcceptPacket());
        }
        Assert.Equal(10_000, world_.StakesOf(friends));
        // The profile shows them among games for two.
        Assert.All(friends, friend => Assert.Equal(world_.Players.Find(friend.Pid)!.GamesWon,
            world_.Players.Find(friend.Pid)!.Games.won.GetValueOrDefault((int)GameType.TYPE_1v1)));
    }

    /// <summary>
    /// The poorest friend decides: 600 coins can't pay 1000 and bring the bet down to 500, 1000
    /// coins just suffice, and 99 are below the smallest paid bet and give 0.
    /// </summary>
    [Theory]
    [InlineData(GameType.TYPE_PRIVATE, 600, 500)]
    [InlineData(GameType.TYPE_PRIVATE, 1000, 1000)]
    [InlineData(GameType.TYPE_PRIVATE, 99, 0)]
    [InlineData(GameType.TYPE_2v2, 600, 500)]
    public void The_bet_is_what_everybody_there_can_pay_and_the_hosts_choice_again_when_they_have_gone(GameType mode, long coins, long bet)
    {
        var friends = Open(mode, 1000, 5000, coins, 5000);
        Assert.All(friends, friend => Assert.Equal(bet, friend.Game!.BetAmount));
        // The host's line has broken before the answer.
        friends[0] = world_.Connect(friends[0].Pid);
        // Opening a table again with the same player leads back to the room they already host, and
        // doesn't make a second one.
        friends[0].OpenPrivateTable(RuleType.CLASSIC, mode, 1000);
        Assert.Equal(friends[1].Game!.RoomId, friends[0].Game!.RoomId);
        var poor = friends[1];
        poor.Leave();
        friends = [friends[0], friends[2]];
        Assert.All(friends, friend => Assert.Equal((1000, 2), (friend.Game!.BetAmount, friend.Game.GetSeatedPlayers())));
        // They come back, and play.
        poor.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 1000, friends[0].Game!.RoomId);
        // The poor friend now stands last, which is the order the purses are compared in at the
        // end.
        friends = [.. friends, poor];
        Begin(friends);
        // Two of three win together what the third has put in, who plays beside the computer and would have it all.
        long PrizeOf(ScriptedClient friend) => mode == GameType.TYPE_2v2 ? bet * 3 / friends.Count(other => other.Me.TeamId == friend.Me.TeamId) : bet * 2;
        // With a bet of 500 three friends put in 1500. In 2v2 the two who share a team are each
        // promised 750 and the third 1500; at a table without teams each is promised two bets,
        // 1000.
        Assert.All(friends, friend => Assert.Equal((bet, PrizeOf(friend)), (friend.Game!.BetAmount, friend.Last<BootCollectPacket>().RInfo!.WinAmount)));
        // The bet leaves each purse once, at the beginning: with 600 coins and a bet of 500 the
        // poor friend keeps 100.
        Assert.Equal([5000 - bet, 5000 - bet, coins - bet], friends.Select(PurseOf));
    }

    [Theory, InlineData(0), InlineData(1)]
    public void What_the_second_of_three_friends_is_told_is_what_they_win_also_beside_the_computer(int computers)
    {
        var friends = Open(GameType.TYPE_PRIVATE, 1000, 5000, 5000, 5000);
        friends[0].Say(new GameStartActionPacket(false, computers));
        world_.PassUntil(() => friends.All(friend => friend.Game!.IsActive()));
        // The expected side below is a list of one, so Distinct must leave a single value: all
        // three have to be told the same amount.
        var told = friends.Select(friend => friend.Game!.WinRewards[2]).Distinct();
        world_.PassUntil(() => friends.All(friend => friend.Game!.IsGameOver));
        // After the bet of 1000 each stands at 4000, so the difference is what they were paid;
        // somebody who ends at 5000 got 1000. Of the three sorted amounts the middle one belongs
        // to the second among the friends, wherever the computer has finished.
        Assert.Equal(told, [friends.Select(friend => world_.StakesOf(friend) - 4000).Order().ElementAt(1)]);
    }

    /// <summary>Two have played for nothing, and call a third and a fourth.</summary>
    [Fact]
    public void What_the_second_of_four_friends_wins_is_told_after_a_smaller_game_for_less()
    {
        // The guest's 99 coins make the bet 0, so nothing is promised to a second. Once the guest
        // is replaced by three with 5000 each, the bet rises to 1000 and the promise must follow.
        var friends = Open(GameType.TYPE_PRIVATE, 1000, 5000, 99);
        Play(friends);
        Assert.All(friends, friend => Assert.Equal(0, friend.Game!.WinRewards.GetValueOrDefault(2)));
        friends[0].Say(new RematchRequestPacket(friends[0].Game!.RoomId, 0));
        friends[1].Leave();
        friends = [friends[0], .. Enumerable.Range(0, 3).Select(_ => world_.NewPlayer(5000))];
        foreach (var friend in friends[1..]) friend.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 1000, friends[0].Game!.RoomId);
        Begin(friends);
        Assert.All(friends, friend => Assert.Equal((1000, 1000), (friend.Game!.BetAmount, friend.Game.WinRewards.GetValueOrDefault(2))));
    }

    [Fact]
    public void Whoever_spends_coins_before_the_start_still_pays_what_all_can()
    {
        var friends = Open(GameType.TYPE_PRIVATE, 1000, 5000, 1100);
        friends[0].Say(new GameStartActionPacket(false, 0));
        // Falls into the countdown. Of 1100 coins 900 are left, too few for 1000, so everybody
        // pays 500 and the purses end at 4500 and 400.
        world_.Spend(friends[1], coins: 200);
        world_.PassUntil(() => friends.All(friend => friend.Game!.IsActive()));
        Assert.All(friends, friend => Assert.Equal(500, friend.Game!.BetAmount));
        Assert.Equal([4500, 400], friends.Select(PurseOf));
    }

    [Fact]
    public void Nobody_pays_more_than_they_have_agreed_to()
    {
        var friends = Open(GameType.TYPE_PRIVATE, 1000, 5000, 5000, 600);
        friends[0].Say(new GameStartActionPacket(false, 0));
        // The countdown runs.
        friends[2].Leave();
        world_.PassUntil(() => friends[..2].All(friend => friend.Game!.IsActive()));
        Assert.Equal([4500, 4500], friends[..2].Select(PurseOf));
    }

    /// <summary>
    /// Each digit of the last value is the index of a friend who leaves once the game is active, in
    /// that order: "10" is the guest and then the host.
    /// </summary>
    [Theory]
    [InlineData(GameType.TYPE_PRIVATE, 3, 0, "")]
    [InlineData(GameType.TYPE_PRIVATE, 3, 0, "12")]
    [InlineData(GameType.TYPE_PRIVATE, 4, 0, "1")]
    [InlineData(GameType.TYPE_PRIVATE, 2, 2, "")]
    [InlineData(GameType.TYPE_PRIVATE, 2, 1, "10")]
    [InlineData(GameType.TYPE_2v2, 2, 0, "")]
    [InlineData(GameType.TYPE_2v2, 3, 0, "")]
    [InlineData(GameType.TYPE_2v2, 4, 0, "1")]
    [InlineData(GameType.TYPE_2v2, 4, 0, "0123")]
    public void Coins_only_move_between_friends(GameType mode, int people, int computers, string leaving)
    {
        var friends = Open(mode, 100, [.. Enumerable.Repeat(5000L, people)]);
        friends[0].Say(new GameStartActionPacket(false, computers));
        world_.PassUntil(() => friends.All(friend => friend.Game!.IsActive()));
        foreach (var friend in leaving) friends[friend - '0'].Leave();
        var staying = friends.Where((_, i) => !leaving.Contains((char)('0' + i))).ToArray();
        world_.PassUntil(() => staying.All(friend => friend.Game!.IsGameOver));
        // Those who left are counted too, as their bets have gone to others. With "0123" nobody
        // stays, the wait ends at once and the coins must already be settled.
        Assert.Equal(people * 5000, world_.StakesOf(friends));
        // The pattern matches when exactly one has stayed, as with "12" of three: they end with
        // 5000 + 2 * 100 = 5200.
        if (staying is [var last]) Assert.Equal(5000 + (people - 1) * 100, world_.StakesOf(last));
        // 4900 is the purse after the bet, so the difference is the whole payout, 0 for a loser.
        // Single also demands exactly one line for each player in the final list.
        Assert.All(staying, friend => Assert.Equal(friend.Last<GameEndPacket>().WinMeta.RewardsMeta.Single(line => line.UserId == friend.Pid).Reward,
            world_.StakesOf(friend) - 4900));
    }

    [Theory, InlineData(2), InlineData(3), InlineData(4)]
    public void Of_two_teams_one_wins_what_the_other_has_put_in_also_with_the_computer_as_a_partner(int people)
    {
        var friends = Open(GameType.TYPE_2v2, 100, [.. Enumerable.Repeat(5000L, people)]);
        for (var game = 0; game < 6; game++)
        {
            var before = friends.Select(friend => world_.StakesOf(friend)).ToArray();
            Play(friends);
            var winners = friends.Count(friend => friend.Game!.GetMyRank() == 1);
            // Four friends put in 400, which makes 200 for each of two winners. Of three, a pair
            // gets 150 each, and a friend beside the computer gets 300.
            Assert.All(friends.Where(friend => friend.Game!.GetMyRank() == 1),
                friend => Assert.Equal(people * 100 / winners, friend.Last<BootCollectPacket>().RInfo!.WinAmount));
            // Two who play together against the computer have nobody to win from.
            Assert.Equal(friends.Select((friend, i) => before[i] - 100 + (people == 2 ? 100 : friend.Game!.GetMyRank() == 1 ? people * 100 / winners : 0)),
                friends.Select(friend => world_.StakesOf(friend)));
            friends[0].Say(new RematchRequestPacket(friends[0].Game!.RoomId, 0));
            foreach (var friend in friends[1..]) friend.Say(new RematchAcceptPacket());
        }
    }

    /// <summary>
    /// The last value is how many milliseconds the line has been dead when the host starts the
    /// game; 0 means it's cut just after the start, during the countdown.
    /// </summary>
    [Theory]
    [InlineData(GameType.TYPE_PRIVATE, 2, 0, 0)]
    [InlineData(GameType.TYPE_PRIVATE, 3, 1, 28_000)]
    [InlineData(GameType.TYPE_2v2, 3, 2, 0)]
    public void Whose_line_is_cut_as_friends_begin_plays_with_them_all_the_same(GameType mode, int people, int who, long before)
    {
        var friends = Open(mode, 100, [.. Enumerable.Repeat(5000L, people)]);
        var (cut, other) = (friends[who], friends[(who + 1) % people]);
        if (before > 0) world_.Cut(cut);
        world_.Time.Pass(before);
        friends[0].Say(new GameStartActionPacket(false, 0));
        if (before == 0) world_.Cut(cut);
        // A cut client hears nothing more and would never see the game become active, so somebody
        // else's view is waited for.
        world_.PassUntil(() => other.Game!.IsActive());
        // Longer than a seat is kept before the game: the computer plays on.
        world_.Time.Pass(40_000);
        friends[who] = world_.Connect(cut.Pid);
        // The new client knows no table yet. It takes the room from the game the old client last
        // saw, and the same InstanceId then shows that it's back in the running game.
        friends[who].ComeBack(cut.Game!);
        Assert.Equal((other.Game!.InstanceId, true), (friends[who].Game!.InstanceId, friends[who].Game!.IsActive()));
        world_.PassUntil(() => friends.All(friend => friend.Game!.IsGameOver));
        Assert.Equal(people * 5000, world_.StakesOf(friends));
        Assert.All(friends, friend => Assert.Equal(1, world_.Players.Find(friend.Pid)!.GamesPlayed));
    }

    [Fact]
    public void A_table_to_which_nobody_has_a_line_any_more_begins_without_taking_anything()
    {
        var friends = Open(GameType.TYPE_PRIVATE, 100, 5000, 5000);
        friends[0].Say(new GameStartActionPacket(false, 0));
        foreach (var friend in friends) world_.Cut(friend);
        // No client can hear of the end any more, so the server's count of tables is the only sign
        // to wait for.
        world_.PassUntil(() => world_.Server.TableCount == 0);
        Assert.Equal([5000, 5000], friends.Select(PurseOf));
    }

    /// <param name="before">Milliseconds between the news that a friend is in the lobby and the end of the countdown.</param>
    /// <param name="answer">Milliseconds after which their line answers; -1 when it's silent.</param>
    /// <param name="purse">What the friend has when the game has begun.</param>
    [Theory]
    [InlineData(1000, 0, 4900)]
    [InlineData(1000, -1, 5000)]
    [InlineData(50, 400, 4900)]
    [InlineData(50, -1, 5000)]
    public void Who_is_in_the_lobby_when_the_game_begins_doesnt_pay_for_it(long before, long answer, long purse)
    {
        var friends = Open(GameType.TYPE_PRIVATE, 100, 5000, 5000, 5000);
        friends[0].Say(new GameStartActionPacket(false, 0));
        // Stops the clock so that exactly the given time is left of the countdown. With 50 left
        // and an answer after 400, the answer comes 350 after the countdown would have ended and
        // must still count.
        world_.Time.Pass(world_.Server.Settings.Countdown - before);
        world_.Server.OnInLobby(friends[2].Pid);
        if (answer >= 0) world_.Time.After(answer, () => friends[2].Say(new HeartbeatClientAckPacket()));
        world_.PassUntil(() => friends[0].Game!.IsActive());
        // Silence costs the friend the seat but no coins: they keep 5000 and two are seated.
        // Whoever answers stays and pays 100 like the others.
        Assert.Equal([4900, 4900, purse], friends.Select(PurseOf));
        Assert.Equal(answer < 0 ? 2 : 3, friends[0].Game!.GetSeatedPlayers());
    }

    [Fact]
    public void A_game_begins_also_when_a_friend_is_said_to_be_in_the_lobby_again_and_again()
    {
        var friends = Open(GameType.TYPE_PRIVATE, 100, 5000, 5000, 5000);
        friends[0].Say(new GameStartActionPacket(false, 0));
        var end = world_.Time.MillisecondsNow + world_.Server.Settings.Countdown;
        // Answers the last question and at once raises a new one, every 90 milliseconds without
        // end, so there is always one open when the countdown runs out.
        void Ask()
        {
            friends[2].Say(new HeartbeatClientAckPacket());
            world_.Server.OnInLobby(friends[2].Pid);
            world_.Time.After(90, Ask);
        }
        Ask();
        world_.PassUntil(() => friends[0].Game!.IsActive());
        // At least 1 shows that the start did wait for an answer, and at most 2500 that the
        // waiting has a limit.
        Assert.InRange(world_.Time.MillisecondsNow - end, 1, 2500);
    }

    [Theory]
    [InlineData(GameType.TYPE_PRIVATE, 3, true)]
    [InlineData(GameType.TYPE_PRIVATE, 3, false)]
    [InlineData(GameType.TYPE_2v2, 4, false)]
    public void Friends_whose_host_has_gone_during_the_game_play_again_without_them(GameType mode, int people, bool isHome)
    {
        var friends = Open(mode, 100, [.. Enumerable.Repeat(5000L, people)]);
        Begin(friends);
        // For a host who is already home, plays until they come first while others are still busy.
        // A game that ends otherwise is followed by a rematch; without isHome the loop is skipped
        // and the host leaves right after the start.
        while (isHome && friends[0].Game!.GetMyRank() != 1)
        {
            world_.PassUntil(() => friends[0].Game!.GetMyRank() == 1 || friends.All(friend => friend.Game!.IsGameOver));
            if (friends[0].Game!.IsGameOver) PlayAgain(friends);
        }
        Assert.False(friends[1].Game!.IsGameOver);
        friends[0].Leave();
        var staying = friends[1..];
        // The next friend in line becomes the host and the old one is gone from everybody's view.
        // It reads the array at each call, so the second check covers the client that has come
        // back.
        void Check() => Assert.All(staying, friend =>
            Assert.Equal((friends[1].Pid, false), (friend.Game!.HostPid, friend.Game.IsInGame(friends[0].Pid))));
        Check();
        // Whoever comes back sees the same.
        world_.Cut(staying[^1]);
        var again = world_.Connect(staying[^1].Pid);
        again.ComeBack(staying[^1].Game!);
        staying[^1] = again;
        Check();
        world_.PassUntil(() => staying.All(friend => friend.Game!.IsGameOver));
        Assert.True(staying[0].Last<GameEndPacket>().IsRematchAvailable);
        PlayAgain(staying);
    }

    [Fact]
    public void Whoever_is_put_out_as_the_host_begins_without_them_can_be_invited_again()
    {
        var friends = Open(GameType.TYPE_PRIVATE, 100, 5000, 5000, 5000);
        Play(friends);
        friends[0].Say(new RematchRequestPacket(friends[0].Game!.RoomId, 0));
        friends[1].Say(new RematchAcceptPacket());
        // The third has neither accepted nor declined and keeps the seat until the host begins
        // without them.
        Assert.True(friends[0].Game!.IsInGame(friends[2].Pid));
        Begin(friends[..2]);
        Assert.All(friends[..2], friend => Assert.False(friend.Game!.IsInGame(friends[2].Pid)));
    }

    [Theory, InlineData(GameType.TYPE_PRIVATE), InlineData(GameType.TYPE_2v2)]
    public void Nobody_is_offered_another_game_whose_friends_have_left_them_to_the_computer(GameType mode)
    {
        var friends = Open(mode, 100, 5000, 5000);
        friends[0].Say(new GameStartActionPacket(false, 2));
        world_.PassUntil(() => friends.All(friend => friend.Game!.IsActive()));
        friends[1].Leave();
        world_.PassUntil(() => friends[0].Game!.IsGameOver);
        Assert.False(friends[0].Last<GameEndPacket>().IsRematchAvailable);
    }

    [Fact]
    public void A_host_whose_line_was_dead_at_the_end_asks_as_long_as_the_table_stands_and_who_was_cut_off_then_has_time_to_answer()
    {
        var friends = Open(GameType.TYPE_PRIVATE, 100, 5000, 5000, 5000);
        Play(friends);
        foreach (var i in new[] { 0, 1 }) world_.Cut(friends[i]);
        world_.Time.Pass(50_000);
        var host = world_.Connect(friends[0].Pid);
        host.ComeBack(friends[0].Game!);
        // The table stands for 60,000 after the end: 50,000 have passed with the host away, so
        // 10,000 are left to ask for a rematch.
        Assert.Equal((true, 10_000), (host.Last<ReconnectAckPacket>().IsRematchAvailable, host.Last<ReconnectAckPacket>().RematchTimer));
        host.Say(new RematchRequestPacket(host.Game!.RoomId, 0));
        friends[2].Say(new RematchAcceptPacket());
        // Longer than the 10,000 the host had left, so the request itself must have given the
        // table more time.
        world_.Time.Pass(17_000);
        var guest = world_.Connect(friends[1].Pid);
        guest.ComeBack(friends[1].Game!);
        Assert.Equal(20, guest.Last<RematchRequestAckPacket>().Timer);
        world_.Time.Pass(10_000);
        Assert.Empty(guest.Heard.OfType<RematchDeclineAckPacket>());
        // Also in the last moment.
        host.Say(new GameStartActionPacket(false, 0));
        // Comes after the host's start, while the countdown runs, and still counts: three are
        // seated when the game begins.
        guest.Say(new RematchAcceptPacket());
        world_.PassUntil(() => host.Game!.IsActive());
        Assert.All([host, guest, friends[2]], friend => Assert.Equal((true, 3), (friend.Game!.IsActive(), friend.Game.GetSeatedPlayers())));
        world_.PassUntil(() => host.Game!.IsGameOver);
    }

    [Theory, InlineData(0), InlineData(1)]
    public void Coins_only_move_between_friends_also_when_the_server_ends(int computers)
    {
        var friends = Open(GameType.TYPE_PRIVATE, 100, 5000, 5000, 5000);
        friends[0].Say(new GameStartActionPacket(false, computers));
        // Stops as soon as somebody is sure of a prize, the moment at which returning every bet in
        // full could create coins.
        world_.PassUntil(() => friends.Any(friend => friend.Game!.GameEndRewardsMeta.Exists(line => line.Reward > 0)));
        world_.Restart();
        // The clients belong to the server that has ended, but only their pids are used here, to
        // read the store that has outlived it.
        Assert.Equal(15_000, world_.StakesOf(friends));
    }
}
