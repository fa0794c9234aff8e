using Duzu.Backend.Players;
using Engine;

namespace Duzu.Backend.Tests;

public sealed class LadderTests : RunningBackend
{
    /// <summary>Twice a day for an hour, a free step and two that are sold.</summary>
    private void SetLadder(double hoursAgo) => File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(folder_, "content")).FullName, "ladders.json"), $$"""
        { "l": { "title": "T", "when": { "begins": "{{DateTimeOffset.UtcNow.AddHours(-hoursAgo):O}}", "hours": 2, "everyDays": 1 }, "editions": [{ "tiers": [
          { "rewards": [[{ "coins": 1 }]] }, { "rewards": [[{ "coins": 10 }]], "price": 1 }, { "rewards": [[{ "coins": 100 }]], "price": 2 } ] }] },
          "c": { "title": "T", "newForDays": 1, "editions": [{ "tiers": [{ "rewards": [[{ "coins": 5 }]], "clips": 1 }] }] } }
        """);

    [Fact]
    public async Task Each_step_is_taken_once_in_its_turn_and_what_was_paid_for_comes_even_late()
    {
        var player = await Guest();
        (string, string)[] form = [("pid", player.Pid), ("access_token", player.Token)];
        async Task<LadderSale?> Ladder() => Records.Read<LadderSales>((await Post("/ladders", form)).Payload).ladders.SingleOrDefault(ladder => ladder.id == "l");
        async Task<bool> Collect(int tier) => (await Post("/ladders/collect", [.. form, ("ladder", "l"), ("tierId", $"{tier}")])).Code == 0;
        Task Buy(string order, string pack) => Post($"/purchase/{player.Pid}/finish", ("access_token", player.Token), ("dataString", Records.Write(new PurchaseData { orderId = order, productId = pack, developerPayload = player.Pid })));
        long Coins() => Service<Purses>().Tell(player.Pid)!.coins - 5000;

        SetLadder(1);
        foreach (var (tier, isNext) in new[] { (1, false), (0, true), (0, false), (1, false) }) Assert.Equal(isNext, await Collect(tier));
        var first = (await Ladder())!;
        Assert.Equal((1, 1), (first.progressPointer, Coins()));
        // Paid twice, by two devices: given twice, climbed once.
        await Buy("one", first.tiers[1].packId);
        await Buy("two", first.tiers[1].packId);
        Assert.Equal((2, 21), ((await Ladder())!.progressPointer, Coins()));

        // On the next day it begins at its foot, and last day's order is still owed.
        SetLadder(25);
        Assert.Equal(0, (await Ladder())!.progressPointer);
        await Buy("three", first.tiers[2].packId);
        Assert.Equal((0, 121), ((await Ladder())!.progressPointer, Coins()));
        Assert.True(await Collect(0));
        SetLadder(27);
        Assert.Null(await Ladder());
        Assert.False(await Collect(1));
    }

    [Fact]
    public async Task A_step_that_takes_a_clip_is_not_free_before_it()
    {
        SetLadder(1);
        var player = await Guest();
        (string, string)[] form = [("pid", player.Pid), ("access_token", player.Token), ("ladder", "c"), ("tierId", "0")];
        foreach (var (path, works) in new[] { ("/ladders/collect", false), ("/ladders/clip", true), ("/ladders/collect", true), ("/ladders/clip", false) }) Assert.Equal(works, (await Post(path, form)).Code == 0);
        Assert.Equal(5005, Service<Purses>().Tell(player.Pid)!.coins);
    }
}
