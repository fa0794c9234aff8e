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
        Assert.Equal((3, 7), (told["grantedBoosters"]["0"]["count"].Int, told["userBoosterData"][0]["0"]["bought"].Int));
        Assert.NotEqual(0, (await Post("/user/boosters/purchase", [.. form, ("btype", "0"), ("id", "booster_0_8")])).Code);

        long Xp() => Service<PlayerStore>().Find(player.Pid)!.Xp;
        Give("""{ "xp": 10 }""");
        Assert.Equal(10, Xp());
        Assert.Equal(0, (await Post("/user/boosters/activate", [.. form, ("btype", "0")])).Code);
        var given = Give("""{ "xp": 10 }""");
        Assert.Equal((30, 10, 10), (Xp(), given["xp"].Int, given["boosterXp"].Int));
    }

    [Theory]
    [InlineData("""{ "boosters": { "reward": { "4": { "quantity": 1 } } } }""")]
    [InlineData("""{ "boosters": { "reward": { "0": { "quantity": 0 } } } }""")]
    public void There_are_only_boosters_that_work(string json) => Assert.Throws<JsonException>(() => Read(json));
}
