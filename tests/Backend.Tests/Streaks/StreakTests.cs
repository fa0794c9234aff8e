/*
 * Tries the streak inside a game in three ways: over whole games between two scripted clients,
 * across a reconnect, and on a bare Streak without a table. The first two read what a client has
 * heard from the "igs" node of its feature messages, which Told turns into states, and hold it
 * against the milestones promised at the join and against the stored balances. The last gives
 * Streak small rules of its own, so that progress, decay and rewards can be counted by hand from
 * call to call.
 */
using Duzu.Backend.Streaks;

namespace Duzu.Backend.Tests;

public sealed class StreakTests
{
    private const int Bet = 100;

    /// <summary>
    /// Joins the states of the client's feature messages into one list, in the order heard. At the
    /// join "igs" is an object with the configuration and not an array, so it adds nothing here.
    /// </summary>
    private static InGameStreakStateData[] Told(ScriptedClient client) =>
        [.. client.Features.SelectMany(features => features["igs"].IsArray ? features["igs"] : JSONNode.None).Select(InGameStreakStateData.Deserialize)];

    [Theory, InlineData(RuleType.CLASSIC), InlineData(RuleType.RUSH), InlineData(RuleType.DASH_DEATH)]
    public void Each_milestone_of_a_game_is_paid_once_and_a_rematch_begins_anew(RuleType rule)
    {
        using var world = new GameWorld(7);
        var clients = new[] { world.NewPlayer(1000), world.NewPlayer(1000) };
        // Level 8 for the first player and none for the second, before either joins: the promises
        // then differ, and the first is promised twice the coins.
        world.Change(() => world.Service<Purses>().Add(clients[0].Pid, "game", xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(8)));
        foreach (var client in clients) client.Join(rule, GameType.TYPE_1v1, Bet);
        // Kept now, because the loop clears the feature messages that carry the promise.
        var promised = clients.Select(client => client.Features[0]["igs"]["cfg"]["milestones"]).ToArray();
        Assert.Equal(2 * promised[1][0]["reward"]["coins"].Int, promised[0][0]["reward"]["coins"].Int);
        for (var game = 1; game <= 2; game++)
        {
            // Read before the bet is taken, which is why the sum at the end subtracts Bet.
            var before = clients.Select(client => world.Players.Find(client.Pid)!).ToArray();
            foreach (var client in clients) client.Features.Clear();
            // Heard isn't cleared between the games, so the number of ends equals the number of
            // the game.
            world.PassUntil(() => clients.All(client => client.Heard.OfType<GameEndPacket>().Count() == game));
            for (var i = 0; i < clients.Length; i++)
            {
                var told = Told(clients[i]);
                Assert.Equal((0, 0), (told[0].currentMilestoneIndex, told[0].currentProgress));
                var paid = told.Where(state => state.rewards != null).ToArray();
                // Each pays as the milestone before it has been left.
                Assert.Equal(Enumerable.Range(1, paid.Length), paid.Select(state => state.currentMilestoneIndex));
                // The index counts the milestones left behind. One paid twice, or left without
                // pay, would make the two numbers differ.
                Assert.Equal(told[^1].currentMilestoneIndex, paid.Length);
                // Whatever level has been reached meanwhile.
                Assert.Equal(promised[i].Take(paid.Length).Select(milestone => milestone["reward"]["coins"].Long), paid.Select(state => state.rewards!["coins"].Long));
                var prize = clients[i].Last<GameEndPacket>().WinMeta.RewardsMeta.Find(result => result.UserId == clients[i].Pid)!.Reward;
                var now = world.Players.Find(clients[i].Pid)!;
                // The game's experience leads to levels, and so does that of the streak.
                var levels = PlayerLevelsConfig.Shipped.GetLevelForXp(now.Xp) - PlayerLevelsConfig.Shipped.GetLevelForXp(before[i].Xp);
                // With 1000 coins before, no prize, one level gained and 30 from the streak, 1000
                // - 100 + 0 + 250 + 30 = 1180 must be left.
                Assert.Equal(before[i].Coins - Bet + prize + 250 * levels + paid.Sum(state => state.rewards!["coins"].Long), now.Coins);
            }
            if (game == 1) clients[0].Say(new RematchRequestPacket(clients[0].Game!.RoomId, 0));
            if (game == 1) clients[1].Say(new RematchAcceptPacket());
        }
        // Without a milestone reached, the comparisons above would hold for empty lists too. Told
        // covers the second game here, as the messages were cleared at its start.
        Assert.Contains(clients, client => Told(client)[^1].currentMilestoneIndex > 0);
    }

    [Fact]
    public void Who_comes_back_is_told_how_the_streak_stands_and_only_unknown_rules()
    {
        using var world = new GameWorld();
        var client = world.NewPlayer();
        client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, Bet);
        var joined = client.Features[0]["igs"];
        Assert.True(joined["cfg"]["milestones"].Count > 1);
        // Progress above 1 can't be mistaken for a streak that began anew at 0.
        world.PassUntil(() => Told(client).LastOrDefault()?.currentProgress > 1);
        var now = Told(client)[^1];
        world.Cut(client);
        var back = world.Connect(client.Pid);
        var said = JSONNode.Object();
        // The client names the version of the configuration that it holds. As it is the current
        // one, the answer repeats "cv" and leaves "cfg" out.
        said["igs"] = JSONNode.Array([joined["cv"]]);
        back.Say(new ReconnectPacket(client.Pid, client.Game!.InstanceId, client.Game.RoomId, client.Game.SessionKey, "-1", said.ToString()));
        var told = back.Features[0]["igs"];
        Assert.Equal((now.currentMilestoneIndex, now.currentProgress, joined["cv"].Text, false),
            (told["cmi"].Int, told["cp"].Int, told["cv"].Text, told.Has("cfg")));
    }

    [Fact]
    public void Turns_without_a_token_are_announced_and_then_cost_one()
    {
        var rules = new StreakRules
        {
            Milestones = [new(3, Reward.Of(coins: 5)), new(2, Reward.Of(coins: 7))],
            Moves = new() { [GamePlayAction.ROLL_SIX] = 1, [GamePlayAction.PAWN_KILL] = 4, [GamePlayAction.PAWN_CAPTURED] = 2 },
            Decay = new(3, 1),
        };
        // The second argument makes the reward that is told out of a milestone; here it is the
        // milestone's own.
        var streak = new Streak(rules, milestone => milestone.Reward.ToNode());
        (int, int, StreakState)? State(InGameStreakStateData? now) => now == null ? null : (now.currentMilestoneIndex, now.currentProgress, now.streakState);

        // Nothing to lose, nothing to tell.
        for (var i = 0; i < 5; i++) Assert.Null(streak.EndTurn());
        Assert.Null(streak.Play(GamePlayAction.PAWN_CAPTURED));
        Assert.Equal((0, 1, StreakState.VALID_MOVE), State(streak.Play(GamePlayAction.ROLL_SIX)));
        Assert.Equal((0, 2, StreakState.VALID_MOVE), State(streak.Play(GamePlayAction.ROLL_SIX)));
        // The third turn's end warns and leaves 2, the fourth takes one, and the fifth is silent
        // although one token is left.
        Assert.Equal([null, null, (0, 2, StreakState.DECAY_WARNING), (0, 1, StreakState.DECAY_APPLIED), null],
            Enumerable.Range(0, 5).Select(_ => State(streak.EndTurn())));
        // 1 - 2 stops at 0.
        Assert.Equal((0, 0, StreakState.VALID_MOVE), State(streak.Play(GamePlayAction.PAWN_CAPTURED)));
        // What is too much for one counts for the next, which still wants a move of its own.
        var full = streak.Play(GamePlayAction.PAWN_KILL)!;
        // 0 + 4 fills the milestone of 3, which pays 5, and the remaining 1 is progress on the
        // next.
        Assert.Equal((1, 1, 5), (full.currentMilestoneIndex, full.currentProgress, full.rewards!["coins"].Int));
        // 1 + 1 = 2 fills the second milestone. After that there is none left, so a further six
        // tells nothing.
        Assert.Equal(7, streak.Play(GamePlayAction.ROLL_SIX)!.rewards!["coins"].Int);
        Assert.Null(streak.Play(GamePlayAction.ROLL_SIX));
    }
}
