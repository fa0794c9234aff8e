/*
 * Buys packs from a running back end whose treasure trail is a content file in its own folder.
 * SetTrail writes that file, and the tests then post to the back end's routes as a guest and
 * compare the answers with the guest's balances. One test follows points and prizes over several
 * orders, the other replaces the trail under a player who is already signed in.
 */
namespace Duzu.Backend.Tests;

public sealed class TreasureTrailTests : RunningBackend
{
    /// <summary>
    /// With 24 hours in every day the windows follow one another without a gap.
    /// </summary>
    private void SetTrail(string tiers, string begins = "2026-01-01T00:00:00Z")
    {
        Directory.CreateDirectory(Path.Combine(folder_, "content"));
        File.WriteAllText(Path.Combine(folder_, "content", "treasureTrail.json"),
            $$"""{"when": {"begins": "{{begins}}", "hours": 24, "everyDays": 1}, "packs": "cash_pack_", "tiers": {{tiers}}}""");
    }

    [Fact]
    public async Task Bought_cash_leads_from_prize_to_prize_and_each_order_counts_once()
    {
        SetTrail("""[{"points": 20, "reward": {"coins": 500}}, {"points": 100, "reward": {"coins": 70}}, {"points": 130, "reward": {"coins": 9}}]""");
        var (pid, token) = await Guest();
        async Task<JSONNode> Buy(string order, string pack) => Bought((await Post($"/purchase/{pid}/finish", ("access_token", token),
            ("dataString", Records.Write(new PurchaseData { orderId = order, productId = pack, developerPayload = pid })))).Payload);
        // Claims 5000 points, which must not count: the total has to equal the cash bought.
        async Task<long> Points() =>
            (await Post("/user/cashTreasureTrail/GrantPointsOnPurchase", ("pid", pid), ("access_token", token), ("points", "5000"))).Payload["totalPoints"].Long;
        var before = Service<Purses>().BalancesOf(pid)!;

        // Coins lead nowhere.
        Assert.Equal(0, (await Buy("0", "coins_pack_1"))["cash"].Long);
        Assert.Equal(0, await Points());
        // The same order three times gets the same answer, while the balances below show it
        // credited once.
        for (var i = 0; i < 3; i++)
        {
            var first = await Buy("1", "cash_pack_1");
            Assert.True(first["cash"].Long >= 20);
            Assert.Equal(500, first[TrailGrant.Key]["coins"].Long);
        }
        // Two prizes at once.
        Assert.Equal(79, (await Buy("2", "cash_pack_5"))[TrailGrant.Key]["coins"].Long);
        var now = Service<Purses>().BalancesOf(pid)!;
        Assert.Equal(now.cash - before.cash, await Points());
        // 3000 from the coin pack, and 500 once in spite of three answers.
        Assert.Equal(3000 + 500 + 79, now.coins - before.coins);
    }

    [Fact]
    public async Task Who_has_signed_in_before_a_trail_begins_hears_of_it()
    {
        const string Tiers = """[{"points": 20, "reward": {"coins": 500}}]""";
        SetTrail(Tiers);
        var (pid, token) = await Guest();
        async Task<JSONNode> Told() => (await Post("/receipt/get", ("pid", pid), ("access_token", token))).Payload["cashTreasureTrailConfig"];
        Assert.False((await Told()).Exists);
        // Puts the new beginning clearly after the sign-in.
        await Task.Delay(5);
        SetTrail(Tiers, $"{ServerTime.Now:O}");
        Assert.Equal("20", (await Told())["Config"]["tiers"]["1"]["tasksPointsRequired"].Text);
    }
}
