/*
 * Checks Power Play, a timed offer that makes power-ups free. The first test buys it by HTTP
 * requests and follows price, daily limit and remaining time. The others use a GameWorld, where
 * SwitchOn writes the running time straight into the player's state, and look at the prices seen
 * at the table. One switches it on before the game begins, the other during a game while the
 * player is disconnected.
 */
using Duzu.Backend.PowerPlay;

namespace Duzu.Backend.Tests;

public sealed class PowerPlayTests : RunningBackend
{
    [Fact]
    public async Task It_is_free_the_first_time_then_paid_and_once_a_day()
    {
        // Whoever has played enough.
        var offer = Path.Combine(folder_, "content", "powerPlay.json");
        Directory.CreateDirectory(Path.GetDirectoryName(offer)!);
        // No games need to have been played, so a new guest gets the offer at once.
        await File.WriteAllTextAsync(offer, """{ "fromGames": 0, "minutes": 30, "cash": 6, "version": "test", "told": {} }""");
        var (pid, token) = await Guest();
        long Cash() => Service<PlayerStore>().Find(pid)!.Cash;
        async Task<int> Activate(string id, int cost = 0) => (await Post("/user/powerPlay/activate",
            ("pid", pid), ("access_token", token), ("request_id", id), ("type", "freePowerUp"), ("cost", $"{cost}"))).Code;

        Assert.Equal(0, await Activate("a"));
        // The same request id gets the same success again, while the new id after it is refused,
        // since the day's turn is used up.
        Assert.Equal(0, await Activate("a"));
        Assert.NotEqual(0, await Activate("b"));
        Assert.Equal(50, Cash());

        Change(() =>
        {
            // Moves the last use to the day before and ends the running time, so that the next
            // request is judged as on a new day.
            var state = Service<PlayerStates>().Read<PowerPlayState>(pid);
            (state.day, state.until) = (state.day - 1, 0);
            Service<PlayerStates>().Save(state);
        });
        // Another device has had the free one.
        var asked = await http_.SendAsync(RequestId.Post(host_.Address + "/user/powerPlay/activate", "c", [new("pid", pid), new("access_token", token)],
            """{"cost":0}"""));
        // A client that still believes in a price of 0 is told that things have changed, and isn't
        // charged the 6 that it costs now.
        Assert.Contains(SeenAttribute.Changed, await asked.Content.ReadAsStringAsync());
        Assert.Equal(50, Cash());
        Assert.Equal(0, await Activate("d", 6));
        Assert.Equal(44, Cash());

        // What was paid for lasts as long as it was sold.
        await File.WriteAllTextAsync(offer, """{ "fromGames": 0, "minutes": 1, "cash": 6, "version": "test", "told": {} }""");
        var runs = (await Post("/receipt/get", ("pid", pid), ("access_token", token))).Payload["powerPlayData"]["freePowerUp"]["featureData"];
        // The timer is in milliseconds. It still runs for nearly 30 minutes although the file now
        // says 1, and the range leaves the test one minute to get here.
        Assert.InRange(runs["timer"].Long, 29 * 60_000, 30 * 60_000);
    }

    [Fact]
    public void All_power_ups_of_games_that_begin_meanwhile_are_free()
    {
        using var world = new GameWorld();
        var (player, other) = (world.NewPlayer(), world.NewPlayer());
        player.IsIdle = true;
        // This has to come before the players join, as the test is about games that begin while it
        // runs.
        SwitchOn(world, player.Pid);
        foreach (var client in new[] { player, other }) client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        world.PassUntil(() => player.HasTurn && player.Me.IsInDiceRoll);
        player.Say(new DiceRollActionPacket(player.Me.Index, "4"));
        Assert.Equal("4", other.Last<DiceRollAckPacket>().PowerupId);
        // The power-up has been used and the cash is still 50. The opponent's price of 1 shows
        // that only the one who switched it on plays for free.
        Assert.Equal((50, 0, 4, 1), (player.Me.Cash, player.Me.PowerupPrice, player.Me.PowerupCount, other.Me.PowerupPrice));
    }

    /// <summary>The client couldn't tell the table.</summary>
    [Fact]
    public void Who_has_switched_it_on_while_the_line_was_cut_has_it_in_that_game()
    {
        using var world = new GameWorld();
        var (player, other) = (world.NewPlayer(), world.NewPlayer());
        player.IsIdle = other.IsIdle = true;
        foreach (var client in new[] { player, other }) client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        // The game must be running before the line is cut, or it would begin with the offer
        // already on.
        world.PassUntil(() => player.Game!.IsActive());
        world.Cut(player);
        SwitchOn(world, player.Pid);
        var back = world.Connect(player.Pid);
        back.ComeBack(player.Game!);
        // The cut client still holds the old price of 1, and the new connection to the same game
        // is told 0.
        Assert.Equal((1, 0), (player.Me.PowerupPrice, back.Me.PowerupPrice));
    }

    /// <summary>
    /// Goes round the request, so neither the price nor the daily limit plays a part. The time is
    /// in Unix seconds and ends a minute from now.
    /// </summary>
    private static void SwitchOn(GameWorld world, string pid) => world.Change(() =>
    {
        var state = world.States.Read<PowerPlayState>(pid);
        state.until = Calendar.Now.ToUnixTimeSeconds() + 60;
        world.States.Save(state);
    });
}
