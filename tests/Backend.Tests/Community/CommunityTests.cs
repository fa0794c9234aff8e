/*
 * Shows that a special page of the community list appears for a player after enough finished
 * purchases: the content file asks for two orders, and the test reads the list from the player's
 * own data before and after them.
 */
namespace Duzu.Backend.Tests;

public sealed class CommunityTests : RunningBackend
{
    private async Task<string[]> Pages((string Pid, string Token) player) =>
        [.. (await Post($"/user/{player.Pid}/get_v2", ("access_token", player.Token))).Payload["user"]["community_config"]["communities"]
            .Select(page => page["name"].Text)];

    [Fact]
    public async Task Who_pays_for_the_game_has_places_of_their_own()
    {
        Directory.CreateDirectory(Path.Combine(folder_, "content"));
        File.WriteAllText(Path.Combine(folder_, "content", "community.json"), """
            { "version": "1", "communities": [{ "name": "all" }, { "name": "few", "is_special": true }], "specialAfterOrders": 2, "fromLevel": 1, "pauseHours": 1, "reviews": "" }
            """);
        var player = await Guest();
        Assert.Equal(["all"], await Pages(player));
        // Two different order ids count as two orders, which is just what specialAfterOrders asks
        // for.
        foreach (var order in new[] { "a", "b" })
            await Post($"/purchase/{player.Pid}/finish", ("access_token", player.Token), ("dataString", Records.Write(new PurchaseData
            {
                orderId = order, productId = "coins_pack_1", developerPayload = player.Pid,
            })));
        Assert.Equal(["all", "few"], await Pages(player));
    }
}
