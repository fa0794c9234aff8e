/*
 * Checks penalties that are listed by player in a content file, and the bail that lifts them.
 * Punish rewrites that file, Login makes the backend apply and report the penalty, and Pay sends a
 * finished purchase of the bail. The tests then compare coins, cash and the right to play. An
 * offence is known by its name, so the same name is punished once and a new name counts as a new
 * penalty.
 */
namespace Duzu.Backend.Tests;

public sealed class PenaltyTests : RunningBackend
{
    /// <summary>
    /// The file is written anew with one player in it, so each call also removes the penalty that
    /// was there before.
    /// </summary>
    private void Punish(string pid, string penalty, string pack = "bail")
    {
        Directory.CreateDirectory(Path.Combine(folder_, "content"));
        File.WriteAllText(Path.Combine(folder_, "content", "penalties.json"),
            $$"""{ "bail": { "pack": "{{pack}}", "price": 3 }, "players": { "{{pid}}": {{penalty}} } }""");
    }

    private long Coins(string pid) => Service<Purses>().BalancesOf(pid)!.coins;
    private bool MayPlay(string pid) => Service<Features>().MayPlay(pid);

    private async Task<JailingData> Login((string Pid, string Token) player) =>
        Records.Read<JailingData>((await Post($"/user/{player.Pid}/get_v2", ("access_token", player.Token))).Payload["user"]["jailingData"]);

    /// <summary>
    /// The product is "bail" whatever pack the file names at the time, as for a client that was
    /// shown the earlier offer. Paying again with the same order repeats the request id too.
    /// </summary>
    private Task<(int Code, JSONNode Payload)> Pay((string Pid, string Token) player, string order) => Post($"/purchase/{player.Pid}/finish",
        ("access_token", player.Token), ("request_id", order),
        ("dataString", Records.Write(new PurchaseData { orderId = order, productId = "bail", developerPayload = player.Pid })));

    [Fact]
    public async Task Coins_are_taken_once_for_each_offence_and_come_back_with_a_paid_bail()
    {
        var player = await Guest();
        var before = Coins(player.Pid);
        Punish(player.Pid, """{ "offence": "a", "coins": 300, "bail": true }""");
        // Each login tells of the 300 coins, but they are taken only at the first.
        for (var logins = 0; logins < 3; logins++)
        {
            var told = await Login(player);
            Assert.Equal((300, "bail", 3), (told.coinsSeized, told.coinPackId, told.bailAmount));
            Assert.Equal(before - 300, Coins(player.Pid));
        }
        Assert.False(MayPlay(player.Pid));
        for (var tries = 0; tries < 2; tries++) Assert.Equal(0, (await Pay(player, "first")).Code);
        // The bail gives back the 300 coins and the right to play, and no pack is offered any
        // more.
        Assert.Equal((before, true, ""), (Coins(player.Pid), MayPlay(player.Pid), (await Login(player)).coinPackId));
        // Paid twice from two windows: that brings no more coins.
        Assert.Equal(0, (await Pay(player, "second")).Code);
        Assert.Equal(before, Coins(player.Pid));

        Punish(player.Pid, """{ "offence": "b", "coins": 999999 }""");
        // No more can be taken than the player has, so the balance ends at 0 and the seized amount
        // is what was there, not 999999. Without a bail to pay the player may go on playing.
        Assert.Equal(before, (await Login(player)).coinsSeized);
        Assert.Equal((0, true), (Coins(player.Pid), MayPlay(player.Pid)));
        // They are still there when the next one comes: its bail doesn't buy back what the last one has cost.
        Punish(player.Pid, """{ "offence": "bail", "coins": 300, "bail": true }""");
        // There was nothing left to seize for this offence, so its bail lifts the block and
        // returns 0 coins.
        Assert.Equal(0, (await Pay(player, "third")).Code);
        Assert.Equal((0, true), (Coins(player.Pid), MayPlay(player.Pid)));
        Punish(player.Pid, """{ "offence": "c", "blocked": true }""");
        Assert.Equal((true, false), ((await Login(player)).isBlocked, MayPlay(player.Pid)));
    }

    /// <summary>The player has read "Pay $3 and play on", and the file changes before their payment arrives.</summary>
    [Theory]
    [InlineData("""{ "offence": "a", "coins": 300, "bail": true }""", "ransom", true, false)]
    [InlineData("""{ "offence": "a", "blocked": true }""", "bail", true, false)]
    [InlineData("""{ "offence": "b", "blocked": true }""", "bail", false, true)]
    [InlineData(null, "bail", true, true)]
    [InlineData(null, "ransom", true, true)]
    public async Task A_bail_is_never_paid_in_vain(string? penalty, string pack, bool mayPlay, bool hasCash)
    {
        var player = await Guest();
        var (coins, cash) = (Coins(player.Pid), Service<Purses>().BalancesOf(player.Pid)!.cash);
        Punish(player.Pid, """{ "offence": "a", "coins": 300, "bail": true }""");
        await Login(player);
        // Without a penalty the file names somebody else, which means that the player's own entry
        // has gone.
        Punish(penalty == null ? "somebody else" : player.Pid, penalty ?? "{ \"offence\": \"c\" }", pack);
        await host_.DisposeAsync();
        // The host starts again on the same folder, so what was offered and seized has to come
        // from storage and not from memory.
        host_ = await BackendHost.Start(new(folder_, Ports.Take()));
        for (var times = 0; times < 2; times++)
        {
            var (code, answer) = await Pay(player, "one");
            Assert.Equal((0, !mayPlay), (code, answer["result"]["jailingData"]["isBlocked"].Bool));
            // Only the new offence "b" keeps the player blocked and the 300 coins gone. In the
            // other cases the payment leaves them with all their coins.
            Assert.Equal((mayPlay, penalty?.Contains("\"b\"") == true ? coins - 300 : coins), (MayPlay(player.Pid), Coins(player.Pid)));
            // As much as the shop has for that money where it's cheapest.
            Assert.Equal(hasCash ? 90 : 0, Service<Purses>().BalancesOf(player.Pid)!.cash - cash);
        }
    }
}
