/*
 * Checks what becomes of a reward between its JSON and the player's belongings. Read turns the
 * text into a Reward and refuses what can't be given; Give sends it and returns what the player is
 * to be told, which may differ from what was asked. The tests compare that with the purse or with
 * a fresh login, in one case after a restart on the same folder.
 */
using System.Text.Json;

namespace Duzu.Backend.Tests;

public sealed class GrantTests : RunningBackend
{
    private static Reward Read(string json) => JsonSerializer.Deserialize<Reward>(json, JsonSerializerOptions.Web)!;

    /// <summary>
    /// Takes the newest row of unseenGrants, so it has to read right after sending. It fails if the
    /// grant left no row at all.
    /// </summary>
    private JSONNode Give(string pid, string json)
    {
        Service<Grants>().Send(pid, "test", "WHY", Read(json));
        return host_.Database.Query("SELECT told FROM unseenGrants ORDER BY id DESC", row => JSONNode.Parse(row.GetString(0)))[0];
    }

    /// <summary>What a player owns, told at login.</summary>
    private async Task<JSONNode> Login((string Pid, string Token) player) =>
        (await Post($"/user/{player.Pid}/get_v2", ("pid", player.Pid), ("access_token", player.Token))).Payload["user"];

    [Fact]
    public async Task A_reward_of_each_kind_is_there_and_stays()
    {
        var player = await Guest();
        var before = await Login(player);
        var told = Give(player.Pid, """
            {
              "coins": 100, "cash": 5, "xp": 7, "assets": { "reward": { "dice": { "id": ["7"] }, "emojiPack": { "id": ["3"] } } },
              "fragments": { "reward": { "skuByRarityNumber": { "RARE": 2 }, "grantedFragmentsByRarity": { "RARE": 5 } } }
            }
            """);
        Assert.Equal((100, 5, 7), (told["coins"].Int, told["cash"].Int, told["xp"].Int));
        Assert.Equal([7], told["assets"]["dice"]["assetId"].Ints());
        // Five fragments over two kinds are split 2 and 3; which kind gets more is left open.
        Assert.Equal([2, 3], told["fragments"]["RARE"].Select(count => count.Int).Order());

        // The new host shares nothing with the old one but the folder, so what the login shows now
        // was stored.
        await host_.DisposeAsync();
        host_ = await BackendHost.Start(new(folder_, Ports.Take()));
        var after = await Login(player);
        Assert.Equal((100, 5, 7), (after["chips_free"].Int - before["chips_free"].Int, after["gems"].Int - before["gems"].Int, after["xp"].Int));
        Assert.Equal(1, after["questInventory"]["dice"]["7"].Int);
        Assert.True(after["questInventory"]["emojiPack"].Has("emoji_pack_3"));
        Assert.Equal(5, after["fragmentAssetProgress"].Sum(kind => kind.Sum(count => count.Int)));
    }

    [Fact]
    public async Task A_level_pays_its_coins_wherever_it_is_reached_and_once()
    {
        var pid = (await Guest()).Pid;
        (long Coins, long Xp) Purse() => Service<Purses>().BalancesOf(pid) is var purse ? (purse!.coins, purse.xp) : default;
        var (coins, _) = Purse();
        Give(pid, """{ "xp": 19 }""");
        Assert.Equal((coins, 19), Purse());
        // Experience of 20 is the edge of the next level: 19 paid nothing, and this last point
        // pays 250.
        Give(pid, """{ "xp": 1 }""");
        Assert.Equal((coins + 250, 20), Purse());

        var bets = Service<Bets>();
        bets.Take("r", [pid], 100);
        var told = Assert.Single(bets.Settle("r", [new(pid, RuleType.CLASSIC, GameType.TYPE_1v1, 100, 100, true, 0)], levelUpCoins: 250));
        // From 20 to 120 experience is two levels, 2 * 250 = 500 coins. With the 250 from before,
        // less the stake of 100, plus the prize of 100, that makes 750.
        Assert.Equal((4, 500, 120), (told.Level, told.Coins, told.Xp));
        Assert.Equal((coins + 750, 120), Purse());
    }

    [Fact]
    public async Task What_a_player_has_no_use_for_comes_as_coins()
    {
        var pid = (await Guest()).Pid;
        JSONNode Give(string json) => this.Give(pid, json);

        Give("""{ "assets": { "reward": { "dice": { "id": ["7"] } } } }""");
        var again = Give("""{ "assets": { "reward": { "dice": { "id": ["7", "8"] } } } }""");
        // Dice 7 is owned already, so 8 alone is told as an asset and 7 turns into coins.
        Assert.Equal([8], again["assets"]["dice"]["assetId"].Ints());
        Assert.True(again["coins"].Int > 0);

        // No more than it takes to put things together.
        var pieces = Give("""{ "fragments": { "reward": { "skuByRarityNumber": { "EPIC": 9 }, "grantedFragmentsByRarity": { "EPIC": 900 } } } }""");
        // 900 over 9 kinds would be 100 for each; 20 is the limit, and the rest is paid in coins.
        Assert.All(pieces["fragments"]["EPIC"], count => Assert.Equal(20, count.Int));
        Assert.True(pieces["coins"].Int > 0);
    }

    /// <summary>
    /// Refused while reading, before anything is sent: a misspelt key, a negative amount, two ids
    /// that can't be given, and fewer fragments than kinds to spread them over.
    /// </summary>
    [Theory]
    [InlineData("""{ "cions": 5 }""")]
    [InlineData("""{ "coins": -5 }""")]
    [InlineData("""{ "assets": { "reward": { "dice": { "id": ["nosuch"] } } } }""")]
    [InlineData("""{ "assets": { "reward": { "dice": { "id": ["default"] } } } }""")]
    [InlineData("""{ "fragments": { "reward": { "skuByRarityNumber": { "RARE": 3 }, "grantedFragmentsByRarity": { "RARE": 2 } } } }""")]
    public void Nobody_is_promised_what_can_not_be_given(string json) => Assert.Throws<JsonException>(() => Read(json));
}
