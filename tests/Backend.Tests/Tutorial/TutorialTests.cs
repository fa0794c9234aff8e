/*
 * Leads scripted clients through the lesson for newcomers and checks its steps, its prize, what it
 * counts for and how its table closes. Learn joins by the Ftue flow and returns when the game is
 * active; from there a test lets the world's time pass until a step has been heard or the game is
 * over. A new player has 5000 coins and the prize is 500, so 5500 means that it was paid once.
 */
namespace Duzu.Backend.Tests;

public sealed class TutorialTests : IDisposable
{
    private readonly GameWorld world_ = new();

    public void Dispose() => world_.Dispose();

    /// <summary>
    /// Asks for a bet of 100 like an ordinary join, though the table then plays for 0. It returns
    /// the same client, so that connecting and learning fit into one expression.
    /// </summary>
    private ScriptedClient Learn(ScriptedClient client)
    {
        client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100, flow: RoomJoinFlow.Ftue);
        world_.PassUntil(() => client.Game?.IsActive() == true);
        return client;
    }

    /// <summary>
    /// Keeps the order in which the steps were heard and skips packets without step data, so that
    /// whole sequences can be compared.
    /// </summary>
    private static string[] Steps(ScriptedClient client) =>
        [.. client.Heard.OfType<IFTUEV2GamePacket>().SelectMany(packet => packet.FtueStepsData?.steps ?? [])];
    private bool HasDie(ScriptedClient client) => world_.Server.Items.Equipped(client.Pid).GetValueOrDefault("dice") == "684";

    [Fact]
    public void Who_learns_is_led_to_a_capture_and_home_then_plays_on_and_wins()
    {
        var (client, other) = (Learn(world_.NewPlayer()), world_.NewPlayer());
        // Nobody else comes to that table.
        Learn(other);
        // Two tables for two learners show that they weren't seated together.
        Assert.Equal((2, 0, 5000), (world_.Server.TableCount, client.Game!.BetAmount, world_.CoinsOf(client)));
        Assert.True(client.HasTurn);

        world_.PassUntil(() => Steps(client).Contains("GAME_RESUME"));
        Assert.Equal((1, true, 5500), (client.Me.Captures, HasDie(client), world_.CoinsOf(client)));
        // What was told before the first HIGHLIGHT_PAWN is skipped. From there on no step may be
        // missing, repeated or added.
        Assert.Equal(
        [
            "HIGHLIGHT_PAWN", "SIX_GIVES_EXTRA_ROLL", "HIGHLIGHT_PAWN_FOR_KILL", "PAWN_KILL_EXTRA_ROLL", "SHOW_DICE", "PAWN_HIGHLIGHT_HOME",
            "PAWN_REACHED_HOME", "GOT_A_DICE", "YOU_ARE_AHEAD", "GAME_RESUME",
        ],
            Steps(client).SkipWhile(step => step != "HIGHLIGHT_PAWN"));

        world_.PassUntil(() => client.Game!.IsGameOver);
        Assert.Equal((1, 1), (client.Game.GetMyRank(), world_.Players.Find(client.Pid)!.GamesPlayed));
    }

    [Fact]
    public void The_prize_is_paid_once_however_often_the_lesson_is_cut_off_and_begun_again()
    {
        var client = Learn(world_.NewPlayer());
        // By this step the prize has been paid. A second payment after the restart would make
        // 6000.
        world_.PassUntil(() => Steps(client).Contains("GOT_A_DICE"));
        world_.Restart();
        client = Learn(world_.Connect(client.Pid));
        world_.PassUntil(() => Steps(client).Contains("GOT_A_DICE"));
        Assert.Equal((5500, true), (world_.CoinsOf(client), HasDie(client)));
    }

    /// <summary>A lesson costs nothing, and can be begun again and again.</summary>
    [Fact]
    public void A_lesson_counts_once_and_not_when_it_is_skipped()
    {
        var client = Learn(world_.NewPlayer());
        (long, int, long) Had() => (world_.Players.Find(client.Pid)!.GamesPlayed, world_.States.Read<Chests.ChestsState>(client.Pid).won, world_.XpOf(client));
        client.Leave();
        Assert.Equal((0, 0, 0), Had());
        // Connects anew each time, since the client before it has left its table.
        void Finish()
        {
            client = Learn(world_.Connect(client.Pid));
            world_.PassUntil(() => client.Game!.IsGameOver);
            client.Leave();
        }
        Finish();
        var once = Had();
        Assert.Equal((1, 1), (once.Item1, once.Item2));
        Finish();
        // The second lesson played to its end must add no game, no chest and no experience.
        Assert.Equal(once, Had());
    }

    [Fact]
    public void Who_has_learnt_is_shown_the_power_ups_in_the_first_game_after_it()
    {
        var client = Learn(world_.NewPlayer());
        world_.PassUntil(() => client.Game!.IsGameOver);
        client = world_.Connect(client.Pid);
        client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        world_.PassUntil(() => client.Game?.IsActive() == true);
        var start = client.Last<BootCollectPacket>();
        Assert.Equal((true, -1), (start.PowerupTileCell >= 0, start.SafeTileIntroCell));
    }

    [Fact]
    public void Nobody_is_hurried_and_a_table_whose_player_is_gone_closes()
    {
        var client = world_.NewPlayer();
        // Set before the join, so that the client makes no move of its own from the start.
        client.IsIdle = true;
        Learn(client);
        var later = world_.Time.MillisecondsNow + 600_000;
        // An empty action one millisecond past the ten minutes gives the world's time something to
        // run up to, even if nothing is due at the table.
        world_.Time.After(600_001, () => { });
        world_.PassUntil(() => world_.Time.MillisecondsNow >= later);
        Assert.True(client.HasTurn && !client.Me.AutoPlay);
        world_.Cut(client);
        world_.PassUntil(() => world_.Server.TableCount == 0);
        Assert.Equal(5000, world_.CoinsOf(client));
    }
}
