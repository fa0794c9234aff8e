namespace Duzu.Backend.Tests;

public sealed class PenaltyTests : RunningBackend
{
    private void Punish(string pid, string penalty)
    {
        Directory.CreateDirectory(Path.Combine(folder_, "content"));
        File.WriteAllText(Path.Combine(folder_, "content", "penalties.json"),
            $$"""{ "bail": { "pack": "bail", "price": 3 }, "players": { "{{pid}}": {{penalty}} } }""");
    }

    private long Coins(string pid) => Service<Purses>().BalancesOf(pid)!.coins;
    private bool MayPlay(string pid) => Service<Features>().MayPlay(pid);

    private async Task<JailingData> Login((string Pid, string Token) player) =>
        Records.Read<JailingData>((await Post($"/user/{player.Pid}/get_v2", ("access_token", player.Token))).Payload["user"]["jailingData"]);

    private Task<(int Code, JSONNode Payload)> Pay((string Pid, string Token) player, string order) => Post($"/purchase/{player.Pid}/finish",
        ("access_token", player.Token), ("request_id", order),
        ("dataString", Records.Write(new PurchaseData { orderId = order, productId = "bail", developerPayload = player.Pid })));

    [Fact]
    public async Task Coins_are_taken_once_for_each_offence_and_come_back_with_a_paid_bail()
    {
        var player = await Guest();
        var before = Coins(player.Pid);
        Punish(player.Pid, """{ "offence": "a", "coins": 300, "bail": true }""");
        for (var logins = 0; logins < 3; logins++)
        {
            var told = await Login(player);
            Assert.Equal((300, "bail", 3), (told.coinsSeized, told.coinPackId, told.bailAmount));
            Assert.Equal(before - 300, Coins(player.Pid));
        }
        Assert.False(MayPlay(player.Pid));
        for (var tries = 0; tries < 2; tries++) Assert.Equal(0, (await Pay(player, "first")).Code);
        Assert.Equal((before, true, ""), (Coins(player.Pid), MayPlay(player.Pid), (await Login(player)).coinPackId));
        // Paid twice from two windows: nothing more comes, and nothing is owed.
        Assert.Equal(0, (await Pay(player, "second")).Code);
        Assert.Equal(before, Coins(player.Pid));

        Punish(player.Pid, """{ "offence": "b", "coins": 999999 }""");
        Assert.Equal(before, (await Login(player)).coinsSeized);
        Assert.Equal((0, true), (Coins(player.Pid), MayPlay(player.Pid)));
        // They are still there when the next one comes: its bail doesn't buy back what the last one has cost.
        Punish(player.Pid, """{ "offence": "bail", "coins": 300, "bail": true }""");
        Assert.Equal(0, (await Pay(player, "third")).Code);
        Assert.Equal((0, true), (Coins(player.Pid), MayPlay(player.Pid)));
        Punish(player.Pid, """{ "offence": "c", "blocked": true }""");
        Assert.Equal((true, false), ((await Login(player)).isBlocked, MayPlay(player.Pid)));
    }
}
