using System.Text.Json;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Engine;

namespace Duzu.Backend.Tests;

public sealed class ChestPerkTests : RunningBackend
{
    private static Reward Read(string reward) => JsonSerializer.Deserialize<Reward>(reward, JsonSerializerOptions.Web)!;

    private async Task<JSONNode> Chests((string Pid, string Token) who, string path = "/user/chests", string slot = "", string number = "") =>
        (await Post(path, ("pid", who.Pid), ("access_token", who.Token), ("slot", slot), ("number", number))).Payload;

    [Fact]
    public async Task Perks_give_one_place_more_and_a_longer_line_and_a_clip_saves_time()
    {
        var who = await Guest();
        var (grants, bets) = (Service<Grants>(), Service<Bets>());
        Assert.Equal((4, 1), (await Chests(who) is var before ? (before["slots"].Count, before["queue"].Int) : default));
        grants.Give(who.Pid, "test", Read("""{ "perk": { "perks": [4], "days": 28 } }"""), Read("""{ "perk": { "perks": [1], "days": 28 } }"""));
        for (var game = 0; game < 5; game++)
        {
            bets.Take($"room{game}", [who.Pid], 100);
            bets.Settle($"room{game}", [new(who.Pid, RuleType.CLASSIC, GameType.TYPE_1v1, 100, 0, true, 0)]);
        }
        var chests = await Chests(who);
        Assert.Equal((5, 2), (chests["slots"].Count(slot => slot["type"].Text.Length > 0), chests["queue"].Int));

        await Chests(who, "/user/unlockChest", "1", "2");
        var waiting = (await Chests(who, "/user/unlockChest", "2", "3"))["slots"];
        grants.Give(who.Pid, "clip", Read("""{ "chestTime": { "minutes": 10 } }"""));
        var sooner = (await Chests(who))["slots"];
        for (var slot = 1; slot <= 2; slot++) Assert.InRange(waiting[slot]["opensIn"].Long - sooner[slot]["opensIn"].Long, 600_000, 610_000);
    }

    [Fact]
    public async Task The_store_sells_so_many_chests_a_day_and_takes_nothing_for_one_more()
    {
        var who = await Guest();
        Service<Grants>().Give(who.Pid, "test", Reward.Of(cash: 2000));
        async Task<int> Buy() => (await Envelope("/store/buyChest", ("pid", who.Pid), ("access_token", who.Token), ("type", "DIAMOND"), ("cash", "320")))["returnCode"].Int;
        async Task<int> Left() => (await Chests(who))["kinds"].First(kind => kind["type"].Text == "DIAMOND")["buyCountRemaining"].Int;

        Assert.Equal((2, 0, 0, 0), (await Left(), await Buy(), await Buy(), await Left()));
        var cash = Service<PlayerStore>().Find(who.Pid)!.Cash;
        Assert.NotEqual(0, await Buy());
        Assert.Equal(cash, Service<PlayerStore>().Find(who.Pid)!.Cash);

        var states = Service<PlayerStates>();
        var state = states.Read<Chests.ChestsState>(who.Pid);
        state.buyDay--;
        Change(() => states.Save(state));
        Assert.Equal((2, 0), (await Left(), await Buy()));
    }
}
