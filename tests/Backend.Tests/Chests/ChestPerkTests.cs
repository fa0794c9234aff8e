/*
 * Drives chests through the HTTP endpoints a client uses and compares the answers with what the
 * services hold. One test gives perks, fills the slots by settled games, lets one chest unlock
 * while another queues behind it, and then reports a watched clip. The other buys from the store
 * until the daily count is used up, and then moves the stored day back. Each test starts from a
 * fresh guest, whose pid and token go with the requests.
 */
using System.Text.Json;

namespace Duzu.Backend.Tests;

public sealed class ChestPerkTests : RunningBackend
{
    private static Reward Read(string reward) => JsonSerializer.Deserialize<Reward>(reward, JsonSerializerOptions.Web)!;

    private async Task<JSONNode> Chests((string Pid, string Token) who, string path = "/receipt/get", params (string, string)[] form) =>
        (await Post(path, [("pid", who.Pid), ("access_token", who.Token), .. form])).Payload;

    [Fact]
    public async Task Perks_give_one_place_more_and_a_longer_line_and_a_clip_saves_time()
    {
        var who = await Guest();
        var (grants, bets) = (Service<Grants>(), Service<Bets>());
        async Task<bool> HasPlaceMore() => (await Chests(who, "/user/tokkarapass/data"))["tokkaraPassData"]["FCS"].Bool;
        Assert.Equal((false, 1), (await HasPlaceMore(), (await Chests(who))["unlockChestQueueData"]["maxLength"].Int));
        grants.Give(who.Pid, "test", Read("""{ "perk": { "perks": [4], "days": 28 } }"""), Read("""{ "perk": { "perks": [1], "days": 28 } }"""));
        // Each settled game needs a room id of its own; together they account for the five chest
        // slots counted below.
        for (var game = 0; game < 5; game++)
        {
            bets.Take($"room{game}", [who.Pid], 100);
            bets.Settle($"room{game}", [new(who.Pid, RuleType.CLASSIC, GameType.TYPE_1v1, 100, 0, true, 0)]);
        }
        var chests = await Chests(who);
        Assert.True(await HasPlaceMore());
        Assert.Equal((5, 2), (chests["chestSlots"].Count, chests["unlockChestQueueData"]["maxLength"].Int));

        string TypeOf(string slot) => chests["chestSlots"][slot]["chestType"].Text;
        await Chests(who, "/user/unlockChest", ("slot_id", "2"), ("chest_type", TypeOf("2")));
        // Slot 3 queues behind slot 2, so its start time depends on when slot 2 opens. Both times
        // are read before the clip, to have something to compare with.
        var begins = (await Chests(who, "/user/addToChestUnlockQueue", ("slotId", "3"), ("chestType", TypeOf("3"))))["queuedItem"]["startTime"].Long;
        var waiting = (await Chests(who))["chestSlots"]["2"]["opensAfterMilliseconds"].Long;
        var saved = Service<Chests.ChestKinds>().For(who.Pid)[Enum.Parse<Chests.ChestType>(TypeOf("2"))].SavedByClip;
        for (var session = 0; session < 2; session++)
        {
            // Told twice, it counts once.
            var clip = WatchedClip.Of(who.Pid, who.Token, "1", 0, new Dictionary<string, string>
            {
                ["placementId"] = "Chest_Timer_Reduction", ["guid"] = "one", ["slotIndex"] = "2",
            });
            await Chests(who, "/payment/ClientOfferWallReward", [.. Records.ToNode(clip).Entries.Select(field => (field.Key, field.Value.Text))]);
        }
        var sooner = await Chests(who);
        // The remaining time also runs down by the clock between the two looks, hence up to ten
        // seconds more than the clip saves. A start time is a fixed moment and moves by the saving
        // alone, give or take a millisecond.
        Assert.InRange(waiting - sooner["chestSlots"]["2"]["opensAfterMilliseconds"].Long, saved, saved + 10_000);
        Assert.InRange(begins - sooner["unlockChestQueueData"]["chestUnlockQueue"][0]["startTime"].Long, saved - 1, saved + 1);
        Assert.Equal(1, sooner["chestAdsWatchedToday"].Int);
    }

    [Fact]
    public async Task The_store_sells_so_many_chests_a_day_and_takes_nothing_for_one_more()
    {
        var who = await Guest();
        Service<Grants>().Give(who.Pid, "test", Reward.Of(cash: 2000));
        async Task<int> Buy() =>
            (await Envelope("/payment/purchaseWithGameCurrencyNew", ("pid", who.Pid), ("access_token", who.Token), ("purchaseItem", "1"),
                ("chestType", "DIAMOND"), ("purchase_amount", "320")))["returnCode"].Int;
        async Task<int> Left() => (await Chests(who))["store_chest_meta"]["chestData"]["DIAMOND"]["buyCountLeft"].Int;

        // The tuple is evaluated from left to right: two left, two purchases with code 0, none
        // left. They cost 640 of at least 2000 cash, so it isn't money that stops the third.
        Assert.Equal((2, 0, 0, 0), (await Left(), await Buy(), await Buy(), await Left()));
        var cash = Service<PlayerStore>().Find(who.Pid)!.Cash;
        Assert.NotEqual(0, await Buy());
        Assert.Equal(cash, Service<PlayerStore>().Find(who.Pid)!.Cash);

        var states = Service<PlayerStates>();
        var state = states.Read<Chests.ChestsState>(who.Pid);
        // With the stored day one back, the purchases count for yesterday, and today's two are
        // there again.
        state.buyDay--;
        Change(() => states.Save(state));
        Assert.Equal((2, 0), (await Left(), await Buy()));
    }
}
