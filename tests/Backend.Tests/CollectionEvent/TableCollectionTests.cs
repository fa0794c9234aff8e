/*
 * Plays whole games in a GameWorld and compares the tokens clients hear about with the points the
 * event stores. Begin writes the event's content and comes before Sit, which seats new players and
 * lets time pass until their games are active. PassUntil then moves on to the moment a test looks
 * at. What a client heard is read by Taken for single tokens and by Results for the summary of a
 * game.
 */
using Duzu.Backend.CollectionEvent;

namespace Duzu.Backend.Tests;

/// <summary>Tokens on the boards of whole games.</summary>
public sealed class TableCollectionTests : IDisposable
{
    private readonly GameWorld world_ = new();

    public void Dispose() => world_.Dispose();

    private CollectionEvents Events => world_.Service<CollectionEvents>();
    private int PointsOf(ScriptedClient client) => Events.PointsOf(client.Pid);
    /// <summary>
    /// An empty pid stands for a move in which nobody collected, so it's left out.
    /// </summary>
    private static IEnumerable<string> Taken(ScriptedClient client) =>
        client.Heard.OfType<PostChaalEndPacket>().Select(told => told.collectionEvent!.collectingPid).Where(pid => pid.Length > 0);
    /// <summary>
    /// The summary may come in a turn's acknowledgement or in the packet that ends the game, so
    /// both are searched, and those without a collection are dropped.
    /// </summary>
    private static IEnumerable<WinMeta> Results(ScriptedClient client) =>
        client.Heard.Select(packet => packet is TurnAckPacket turn ? turn.Win : (packet as GameEndPacket)?.WinMeta).Where(win => win?.Collection != null)!;

    /// <summary>
    /// The beginning is given in hours from now: -30 means it began 30 hours ago, well inside its
    /// 68 hours.
    /// </summary>
    private void Begin(int level = 1, double began = -30) => world_.SetContent("collectionEvent", $$"""
            { "when": {{Calendar.When(hoursAgo: -began, hours: 68, everyDays: 7)}}, "announcedHours": 20, "lastGamesHours": 1, "unlockLevel": {{level}}, "freeReward": 3, "clip": 4, "waves": 4,
              "mostCollected": 2,
              "places": { "fromTier": 1, "players": 5, "joinHours": 30, "keenest": 100, "computerNames": ["A", "B", "C", "D", "E"], "prizes": [{ "upTo": 5, "reward": { "cash": 7 } }] },
              "order": ["moonflowers"] }
            """);

    /// <summary>
    /// There may be fewer people than seats; the game gets active all the same.
    /// </summary>
    private ScriptedClient[] Sit(int people, GameType type, RuleType rule = RuleType.CLASSIC, int bet = 100)
    {
        var clients = Enumerable.Range(0, people).Select(_ => world_.NewPlayer()).ToArray();
        foreach (var client in clients) client.Join(rule, type, bet);
        world_.PassUntil(() => clients.All(client => client.Game!.IsActive()));
        return clients;
    }

    [Theory]
    [InlineData(2, GameType.TYPE_1v1, RuleType.CLASSIC, 100)]
    [InlineData(1, GameType.TYPE_1v1, RuleType.RUSH, 1000)]
    // The highest that a newcomer can pay.
    [InlineData(1, GameType.TYPE_1v1, RuleType.CLASSIC, 5000)]
    [InlineData(3, GameType.TYPE_4p, RuleType.BOLT, 100)]
    [InlineData(2, GameType.TYPE_4p, RuleType.DASH_DEATH, 100)]
    [InlineData(2, GameType.TYPE_2v2, RuleType.CLASSIC, 100)]
    public void Everybody_hears_who_takes_a_token_and_each_counts_once(int people, GameType type, RuleType rule, int bet)
    {
        Begin();
        var clients = Sit(people, type, rule, bet);
        world_.PassUntil(() => clients.All(client => client.Game!.IsGameOver));
        Assert.NotEmpty(Taken(clients[0]));
        foreach (var client in clients)
        {
            // Clients add them up: what a game brings is told once.
            var own = Taken(client).Count(pid => pid == client.Pid);
            var result = Results(client).SingleOrDefault();
            Assert.Equal(own, result?.Collection!.actualProgress ?? 0);
            var multiplied = result?.EventsMultiplierPacket?["CE"].finalValue ?? own;
            // Three tokens at a bet of 1000 give 4.5 and count as 5; rounding to even would give
            // 4. Bets other than 1000 and 5000 leave the number as it is.
            Assert.Equal((float)Math.Round(own * (bet switch { 1000 => 1.5, 5000 => 2.3, _ => 1 }), MidpointRounding.AwayFromZero), multiplied);
            Assert.Equal(multiplied + (result?.Collection!.mostCollectedBonus ?? 0), PointsOf(client));
        }
        // One client at most is told of a bonus for the most tokens.
        Assert.InRange(clients.Count(client => Results(client).Any(told => told.Collection!.mostCollectedBonus > 0)), 0, 1);
    }

    [Fact]
    public void What_is_taken_stays_when_the_back_end_dies_and_counts_no_second_time()
    {
        Begin();
        var client = Sit(1, GameType.TYPE_1v1)[0];
        world_.PassUntil(() => PointsOf(client) >= 1);
        var points = PointsOf(client);
        world_.Restart();
        Assert.Equal(points, PointsOf(client));
        // The unfinished game costs nothing: the purse has its 5000 coins, with the bet of 100
        // back.
        Assert.Equal(5000, world_.CoinsOf(client));
    }

    [Fact]
    public void Another_game_at_the_table_has_tokens_of_its_own()
    {
        Begin();
        var clients = Sit(2, GameType.TYPE_1v1);
        world_.PassUntil(() => clients.All(client => client.Game!.IsGameOver));
        var before = clients.Select(PointsOf).ToArray();
        clients[0].Say(new RematchRequestPacket(clients[0].Game!.RoomId, 0));
        clients[1].Say(new RematchAcceptPacket());
        world_.PassUntil(() => clients[0].Game!.IsActive());
        var told = clients[0].Last<BootCollectPacket>().Collection!;
        Assert.Equal((8, 0), (told.items.Length, told.allUserProgress.Count));
        Assert.Equal(before, clients.Select(PointsOf));
        // Clients keep what they heard in the first game; this number lets the count below skip
        // it.
        var taken = Taken(clients[0]).Count();
        world_.PassUntil(() => clients.All(client => client.Game!.IsGameOver));
        foreach (var (client, points) in clients.Zip(before))
        {
            var own = Taken(clients[0]).Skip(taken).Count(pid => pid == client.Pid);
            // At a bet of 100 nothing is multiplied, so the gain is what the player took, plus 2
            // if the bonus is theirs.
            Assert.InRange(PointsOf(client) - points, own, own + 2);
        }
    }

    [Fact]
    public void The_computer_takes_none_for_whoever_is_away()
    {
        Begin();
        var clients = Sit(2, GameType.TYPE_1v1);
        world_.Cut(clients[0]);
        world_.PassUntil(() => clients[1].Game!.IsGameOver);
        // The first turn that nobody takes is still the player's own.
        Assert.InRange(PointsOf(clients[0]), 0, 1);
    }

    [Fact]
    public void Newcomers_play_without_tokens()
    {
        // A new player is below level 50, so no game state may carry a collection.
        Begin(level: 50);
        var client = Sit(1, GameType.TYPE_1v1)[0];
        world_.PassUntil(() => client.Game!.IsGameOver);
        Assert.All(client.Heard.OfType<GameStatePacket>(), told => Assert.Null(told.Collection));
        Assert.False(Events.TakesPart(client.Pid));
    }
}
