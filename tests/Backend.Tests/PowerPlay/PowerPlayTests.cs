using Duzu.Backend.PowerPlay;
using Duzu.Backend.Tests.Games;

namespace Duzu.Backend.Tests.PowerPlay;

public sealed class PowerPlayTests : RunningBackend
{
    [Fact]
    public async Task It_is_free_the_first_time_then_paid_and_once_a_day()
    {
        // Whoever has played enough.
        var offer = Path.Combine(folder_, "content", "powerPlay.json");
        Directory.CreateDirectory(Path.GetDirectoryName(offer)!);
        await File.WriteAllTextAsync(offer, """{ "fromGames": 0, "minutes": 30, "cash": 6, "version": "test", "told": {} }""");
        var (pid, token) = await Guest();
        long Cash() => Service<PlayerStore>().Find(pid)!.Cash;
        async Task<int> Activate(string id) =>
            (await Post("/user/powerPlay/activate", ("pid", pid), ("access_token", token), ("request_id", id), ("type", "freePowerUp"))).Code;

        Assert.Equal(0, await Activate("a"));
        Assert.Equal(0, await Activate("a"));
        Assert.NotEqual(0, await Activate("b"));
        Assert.Equal(50, Cash());

        Change(() =>
        {
            var state = Service<PlayerStates>().Read<PowerPlayState>(pid);
            (state.day, state.until) = (state.day - 1, 0);
            Service<PlayerStates>().Save(state);
        });
        Assert.Equal(0, await Activate("d"));
        Assert.Equal(44, Cash());
    }

    [Fact]
    public void All_power_ups_of_games_that_begin_meanwhile_are_free()
    {
        using var world = new GameWorld();
        var (player, other) = (world.NewPlayer(), world.NewPlayer());
        player.IsIdle = true;
        world.Change(() =>
        {
            var state = world.States.Read<PowerPlayState>(player.Pid);
            state.until = Calendar.Now.ToUnixTimeSeconds() + 60;
            world.States.Save(state);
        });
        foreach (var client in new[] { player, other }) client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        world.PassUntil(() => player.HasTurn && player.Me.IsInDiceRoll);
        player.Say(new DiceRollActionPacket(player.Me.Index, "4"));
        Assert.Equal("4", other.Last<DiceRollAckPacket>().PowerupId);
        Assert.Equal((50, 0, 4, 1), (player.Me.Cash, player.Me.PowerupPrice, player.Me.PowerupCount, other.Me.PowerupPrice));
    }
}
