/*
 * Checks against a running backend that boosters given as rewards are counted, can be activated
 * and raise experience, and that those a player already holds keep their terms when the content
 * file changes. Gifts go straight to the Grants service, while buying, activating and looking go
 * over HTTP as a client would do it. Rewards are parsed by Read, whose JsonException is itself
 * what the last test waits for.
 */
using System.Text.Json;

namespace Duzu.Backend.Tests;

public sealed class BoosterRewardTests : RunningBackend
{
    private static Reward Read(string json) => JsonSerializer.Deserialize<Reward>(json, JsonSerializerOptions.Web)!;

    [Fact]
    public async Task Promised_boosters_come_also_beyond_what_is_sold_and_multiply_experience_while_they_run()
    {
        var player = await Guest();
        (string, string)[] form = [("pid", player.Pid), ("access_token", player.Token)];
        JSONNode Give(string reward) => Service<Grants>().Give(player.Pid, "test", Read(reward));

        Give("""{ "boosters": { "reward": { "0": { "quantity": 4 } } } }""");
        var told = Give("""{ "boosters": { "reward": { "0": { "quantity": 3 }, "2": { "quantity": 1 } } } }""")["boosters"];
        // The count is that of the latest gift, 3, while the stock is 4 + 3 = 7. With seven in
        // stock the purchase after this is refused, though the gifts were not.
        Assert.Equal((3, 7), (told["grantedBoosters"]["0"]["count"].Int, told["userBoosterData"][0]["0"]["bought"].Int));
        Assert.NotEqual(0, (await Post("/user/boosters/purchase", [.. form, ("btype", "0"), ("id", "booster_0_8")])).Code);

        long Xp() => Service<PlayerStore>().Find(player.Pid)!.Xp;
        Give("""{ "xp": 10 }""");
        Assert.Equal(10, Xp());
        Assert.Equal(0, (await Post("/user/boosters/activate", [.. form, ("btype", "0")])).Code);
        var given = Give("""{ "xp": 10 }""");
        // The first 10 came before the activation. The second gift brings 10 and, for factor 2,
        // another 10 told apart as boosterXp: 10 + 20 = 30.
        Assert.Equal((30, 10, 10), (Xp(), given["xp"].Int, given["boosterXp"].Int));
    }

    /// <summary>The player's boosters last an hour, and bring twice the experience.</summary>
    /// <param name="kinds">What the file says of boosters afterwards.</param>
    /// <param name="isOld">Whether an earlier version has stored the boosters, which kept nothing but their number.</param>
    [Theory]
    [InlineData("""{ "0": { "Cash": 8, "Minutes": 5, "Factor": 3 } }""", false)]
    [InlineData("""{ "1": { "Cash": 8, "Minutes": 5, "Factor": 3 } }""", false)]
    [InlineData("""{ "0": { "Cash": 8, "Minutes": 5, "Factor": 3 } }""", true)]
    public async Task What_is_in_stock_or_runs_stays_what_it_was(string kinds, bool isOld)
    {
        var player = await Guest();
        (string, string)[] form = [("pid", player.Pid), ("access_token", player.Token), ("btype", "0")];
        async Task<JSONNode> Look() => (await Post("/user/getUserExtendedInfo", form)).Payload["boosters"]["0"];
        async Task<JSONNode> Use() => (await Post("/user/boosters/activate", form)).Payload["booster"]["0"];
        var now = Calendar.Now.ToUnixTimeSeconds();
        // Both ways lead to one booster in stock and one that runs for an hour: the old state is
        // written directly, otherwise two are given and Use below spends one.
        if (isOld) Change(() =>
        {
            var state = Service<PlayerStates>().Read<Boosters.BoostersState>(player.Pid);
            (state.bought[0], state.until[0]) = (1, now + 3600);
            Service<PlayerStates>().Save(state);
        });
        else Change(() => Service<Grants>().Give(player.Pid, "test", Read("""{ "boosters": { "reward": { "0": { "quantity": 2 } } } }""")));
        // Has to be read before the file changes, as the purchase below sends these terms back.
        var option = (await Look())["purchaseOptions"]["booster_0_8"];
        if (!isOld) await Use();

        Directory.CreateDirectory(Path.Combine(folder_, "content"));
        File.WriteAllText(Path.Combine(folder_, "content/boosters.json"), kinds);
        // Whoever reads "for 1 h" doesn't pay for five minutes.
        var refused = await Post("/user/boosters/purchase", [.. form, ("id", option["id"].Text), ("effect", option["effect"].Text)]);
        Assert.Equal((3, 1), (option["type"].Int, refused.Code));
        var told = await Look();
        Assert.Equal((1, 2, 2), (told["bought"].Int, told["rewardConfig"]["factor"].Int, told["running"]["factor"].Int));
        // Only one option is left, and its 3,600,000 ms are the old 60 minutes, even where the
        // file no longer names this kind.
        var sold = told["purchaseOptions"].Entries.Single().Value;
        Assert.Equal((0, 3_600_000), (sold["type"].Int, sold["durationInMS"].Int));
        // The second hour is added to the one still running: now + 2 * 3600 = 7200, give or take
        // 100 seconds.
        Assert.InRange((await Use())["activationET"].Long, now + 7100, now + 7300);
        Assert.Equal(2, Service<Features>().XpFactorFor(player.Pid));
    }

    [Theory]
    [InlineData("""{ "boosters": { "reward": { "4": { "quantity": 1 } } } }""")]
    [InlineData("""{ "boosters": { "reward": { "0": { "quantity": 0 } } } }""")]
    public void There_are_only_boosters_that_work(string json) => Assert.Throws<JsonException>(() => Read(json));
}
