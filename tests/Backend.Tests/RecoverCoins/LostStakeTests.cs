/*
 * Checks what is remembered of a game so that a player can get coins back, this time with games
 * played at real tables. The offer is read from the packet that ends the game, and the saved
 * LostStake is read from the player's state. Its clip field holds what a clip would pay, and it
 * has to be emptied by a later game that doesn't count and by a reward that returns the stake.
 */
using Duzu.Backend.RecoverCoins;

namespace Duzu.Backend.Tests;

public sealed class LostStakeTests
{
    [Theory]
    [InlineData(GameType.TYPE_1v1, 500, true)]
    [InlineData(GameType.TYPE_1v1, 100, false)]
    [InlineData(GameType.TYPE_PRIVATE, 500, false)]
    public void Only_who_has_lost_much_to_strangers_hears_what_can_be_had_back(GameType table, long bet, bool isOffered)
    {
        using var world = new GameWorld();
        var (one, two) = (world.NewPlayer(), world.NewPlayer());
        world.PlayTogether(one, two, table, bet);
        foreach (var client in new[] { one, two })
        {
            var offer = client.Heard.OfType<GameEndPacket>().Single().recoverCoinMeta;
            // The loser of a 500 game is offered 500. The winner, a bet of 100 and a private table
            // get no offer, which is null here and not 0.
            Assert.Equal(isOffered && client.Game!.GetMyRank() != 1 ? bet : null, offer?.maxAmount);
        }
    }

    /// <summary>The stake that was lost in the game before isn't offered after this one.</summary>
    [Fact]
    public void After_a_game_with_friends_no_clip_brings_anything()
    {
        using var world = new GameWorld();
        ScriptedClient[] friends = [world.NewPlayer(), world.NewPlayer()];
        // Sorted, since either player may win: the loser has the stake of 100 and the winner the
        // prize of 190.
        long[] Clips() => [.. friends.Select(friend => world.States.Read<LostStake>(friend.Pid).clip).Order()];
        foreach (var friend in friends) friend.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        world.PassUntil(() => friends.All(friend => friend.Game!.IsGameOver));
        Assert.Equal([100, 190], Clips());
        // New connections for the same players keep their saved state, so the clips of the first
        // game are still there when the second begins.
        friends = [.. friends.Select(friend => world.Connect(friend.Pid))];
        friends[0].OpenPrivateTable(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100);
        friends[1].Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100, friends[0].Game!.RoomId);
        friends[0].Say(new GameStartActionPacket(false, 0));
        // Waits for the private game to begin first, so that the wait for its end is about this
        // game.
        world.PassUntil(() => friends.All(friend => friend.Game!.IsActive()));
        world.PassUntil(() => friends.All(friend => friend.Game!.IsGameOver));
        Assert.Equal([0, 0], Clips());
    }

    [Fact]
    public void Who_has_had_their_stake_back_loses_nothing_more_when_others_leave()
    {
        using var world = new GameWorld();
        var players = Enumerable.Range(0, 4).Select(_ => world.NewPlayer()).ToArray();
        foreach (var player in players) player.Join(RuleType.CLASSIC, GameType.TYPE_4p, 500);
        world.PassUntil(() => players.All(player => player.Game!.IsActive()));
        LostStake Lost() => world.States.Read<LostStake>(players[0].Pid);
        players[0].Leave();
        // Leaving counts as a loss at once, while the others play on.
        Assert.Equal((500, 500), (Lost().coins, Lost().clip));
        // Returns the stake of the last game and clears what was remembered of it.
        world.Change(() => world.Grants.Give(players[0].Pid, "clip", Reward.Parse("""{ "lastGame": true }""")));
        // The range stops before index 3, so two of the three leave and one player remains.
        foreach (var player in players[1..3]) player.Leave();
        // Had the stake been recorded again when the others left, it would show as 500 and could
        // be had back a second time.
        Assert.Equal((0, 0), (Lost().coins, Lost().clip));
    }
}
