/*
 * Plays whole games while the win streak "torchValley" is open and checks the points and lives of
 * those who win, lose, leave or are new. Begin opens the streak; Sit does so too, gives each
 * player two points and seats them at one bet. Of then reads a player's standing from the service
 * and Told what the last GameEndPacket said of it, and the two have to agree.
 */
using Duzu.Backend.WinStreak;

namespace Duzu.Backend.Tests;

/// <summary>Whole games at tables that count.</summary>
public sealed class TableWinStreakTests : IDisposable
{
    private readonly GameWorld world_ = new();

    public void Dispose() => world_.Dispose();

    private WinStreaks Streaks => world_.Service<WinStreaks>();
    /// <summary>
    /// Asking for the payload is also how a player hears of the streak and comes to take part, so
    /// the moment of the first call matters. A player who isn't in the map gets an empty record
    /// with 0 points.
    /// </summary>
    private PlayerSpecificData Of(ScriptedClient client) =>
        Records.Read<EventFeatureInfo>(Streaks.PayloadFor(client.Pid, new Dictionary<string, int>()).EVI["torchValley"].PE).PlayerFeatureInfoMap.GetValueOrDefault(client.Pid)
            ?? new();
    private static EventDetail Told(ScriptedClient client) => Records.Read<EventDetail>(client.Last<GameEndPacket>().VantorActionResult!["MSC"]["torchValley"]);

    /// <summary>
    /// Begun 30 hours ago for 96, the window has 66 hours left. A new player's win counts when
    /// games is 0 and doesn't when it is 5.
    /// </summary>
    private void Begin(int games = 0) => world_.SetContent("winStreak", $$"""
            { "when": {{Calendar.When(hoursAgo: 30, hours: 96, everyDays: 7)}}, "games": {{games}}, "shields": 1,
              "gameConfigs": { "streakPointsConfig": { "1": { "1": { "100": 1 }, "3": { "100": 2 } } } }, "order": ["torchValley"] }
            """);

    private ScriptedClient[] Sit(int people, GameType type)
    {
        Begin();
        var clients = Enumerable.Range(0, people).Select(_ => world_.NewPlayer()).ToArray();
        // Two points: one more than the first milestone keeps.
        foreach (var client in clients)
        {
            // Whoever has heard of it takes part.
            Assert.Equal(0, Of(client).Points);
            Streaks.Win(new(client.Pid, RuleType.CLASSIC, type, 0, 0, true, 0), 2);
            client.Join(RuleType.CLASSIC, type, 100);
        }
        world_.PassUntil(() => clients.All(client => client.Game!.IsActive()));
        return clients;
    }

    [Fact]
    public void Everybody_hears_with_the_end_what_the_game_has_done()
    {
        var clients = Sit(2, GameType.TYPE_1v1);
        world_.PassUntil(() => clients.All(client => client.Game!.IsGameOver));
        // Single also checks that the packets name one winner among the clients, no more and no
        // fewer.
        var winner = clients.Single(client => client.Last<GameEndPacket>().WinMeta.UserId == client.Pid);
        foreach (var client in clients)
        {
            var (result, isWinner) = (Told(client), client == winner);
            // The winner goes from 2 points to 3 and keeps the one life. The loser stays at 2
            // points and pays with the life.
            Assert.Equal(isWinner ? (1f, 3f, 1) : (0f, 2f, 0), (result.DP!.Value, result.EP!.Value, result.Lives!.TotalLives));
            Assert.Equal(((int)result.EP.Value, result.Lives.TotalLives), (Of(client).Points, Of(client).Lives));
        }
    }

    [Fact]
    public void Whoever_leaves_pays_at_once_and_not_again_when_the_others_have_finished()
    {
        var clients = Sit(3, GameType.TYPE_4p);
        clients[0].Leave();
        Assert.Equal((2, 0), (Of(clients[0]).Points, Of(clients[0]).Lives));
        world_.PassUntil(() => clients[1..].All(client => client.Game!.IsGameOver));
        // No life is left after leaving, so a second loss would have to show in the points or the
        // state.
        Assert.Equal((2, 0, FeatureUserState.USER_ACTIVE), (Of(clients[0]).Points, Of(clients[0]).Lives, Of(clients[0]).State));
    }

    [Theory, InlineData(5), InlineData(0)]
    public void Newcomers_play_without_it_and_others_may_sit_down_before_they_have_heard_of_it(int games)
    {
        Begin(games);
        var client = world_.NewPlayer();
        // Joins without a call of Of before it, so this player sits down without having heard of
        // the streak.
        client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        world_.PassUntil(() => client.Game!.IsGameOver);
        var hasWon = client.Last<GameEndPacket>().WinMeta.UserId == client.Pid;
        // Who wins is left to the game. A loss leaves 0 in both cases, and a win brings its point
        // only where games is 0.
        Assert.Equal(games == 0 && hasWon ? 1 : 0, Of(client).Points);
    }
}
