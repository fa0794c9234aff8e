/*
 * Checks that a finished order is credited once, and only to the player named in it. Finish posts
 * the purchase as any signed-in player, so a test can choose caller, buyer, order and request id
 * separately. The balances at the end show what was really given.
 */
namespace Duzu.Backend.Tests;

public sealed class PurchaseTests : RunningBackend
{
    private Task<(int Code, JSONNode Payload)> Finish((string Pid, string Token) player, string order, string buyer,
        string pack = "coins_pack_1", string request = "") =>
        Post($"/purchase/{player.Pid}/finish", ("access_token", player.Token), ("request_id", request),
            ("dataString", Records.Write(new PurchaseData { orderId = order, productId = pack, developerPayload = buyer })));

    private long Coins(string pid) => Service<Purses>().BalancesOf(pid)!.coins;

    [Fact]
    public async Task An_order_is_given_once_to_its_buyer_whoever_asks_and_however_often()
    {
        // The first one is half as much again.
        var (buyer, other) = (await Guest(), await Guest());
        // Twenty calls run at once and share seven request ids, so some repeat a request and
        // others only the order.
        var given = await Task.WhenAll(Enumerable.Range(0, 20).Select(i => Finish(buyer, "order", buyer.Pid, request: $"{i % 7}")));
        Assert.All(given, answer => Assert.Equal((0, 3000), (answer.Code, answer.Payload["result"]["chipsPurchased"].Int)));
        // Someone else can't claim the order, whether they name its buyer or themselves.
        foreach (var claimed in new[] { buyer.Pid, other.Pid }) Assert.NotEqual(0, (await Finish(other, "order", claimed)).Code);
        foreach (var (order, pack) in new[] { ("", "coins_pack_1"), (new string('x', 65), "coins_pack_1"), ("next", "nosuch") })
            Assert.NotEqual(0, (await Finish(buyer, order, buyer.Pid, pack)).Code);
        // The 5000 coins of a new player and one credit of 3000 make 8000.
        Assert.Equal((8000, 5000), (Coins(buyer.Pid), Coins(other.Pid)));
        // An unknown pack is refused, but the payment is logged so that it can be traced.
        Assert.Contains($"{buyer.Pid} has paid for nosuch", await File.ReadAllTextAsync(Path.Combine(folder_, "backend.log")));
    }
}
