/*
 * Checks that players get what they were last told, not what the files say by now. Come stands for
 * a login, which tells a player the content; Change and Write then alter the files, and Restart
 * leaves the new host with only what was stored. Purchases, draws and collections are compared
 * with the old numbers, and after another Come with the new ones.
 */
namespace Duzu.Backend.Tests;

/// <summary>A file changes, or loses a row, while players look at what it has told them; then the back end ends and starts anew.</summary>
public sealed class ToldContentTests : RunningBackend
{
    private static (string, string)[] Form((string Pid, string Token) player) => [("pid", player.Pid), ("access_token", player.Token)];

    private async Task Come((string Pid, string Token) player)
    {
        await Post($"/user/{player.Pid}/get_v2", Form(player));
        await Post("/user/getUserExtendedInfo", Form(player));
    }

    private void Write(string name, string json) =>
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(folder_, "content")).FullName, name + ".json"), json);

    /// <summary>
    /// Starts from the text that ships, so a second call for the same file undoes the first. The
    /// check makes the test fail when the shipped text no longer has the passage, instead of going
    /// on with nothing replaced.
    /// </summary>
    private void Change(string name, string from, string to)
    {
        using var shipped = new StreamReader(typeof(ContentFiles).Assembly.GetManifestResourceStream(name + ".json")!);
        var text = shipped.ReadToEnd();
        Assert.Contains(from, text);
        Write(name, text.Replace(from, to));
    }

    /// <summary>
    /// The old host has to let go of the database before the new one opens it. Services taken from
    /// the old host mustn't be used afterwards.
    /// </summary>
    private async Task Restart()
    {
        await host_.DisposeAsync();
        host_ = await BackendHost.Start(new(folder_, Ports.Take()));
    }

    /// <summary>
    /// The time of payment is in milliseconds; where it's left at 0, the tests expect what the
    /// player was told last.
    /// </summary>
    private async Task<JSONNode> Buy((string Pid, string Token) player, string order, string pack, long at = 0) =>
        Bought((await Post($"/purchase/{player.Pid}/finish", ("access_token", player.Token), ("dataString", Records.Write(new PurchaseData
        {
            orderId = order, productId = pack, developerPayload = player.Pid, purchaseTime = $"{at}",
        })))).Payload);

    [Fact]
    public async Task Who_pays_gets_what_they_were_told_last()
    {
        var player = await Guest();
        await Come(player);
        var paidAt = ServerTime.Now.ToUnixTimeMilliseconds();
        (string Pack, string Content, string From, string To, string Key, int Count)[] sold =
        [
            // Half as much again for the first one.
            ("coins_pack_1", "shop", "\"amount\": 2000", "\"amount\": 1000", "coins", 3000),
            ("bundle_picnic", "bundles", "\"id\": \"bundle_picnic\"", "\"id\": \"other\"", "coins", 4000),
            ("subscription_week", "subscriptions", "\"atOnce\": 30", "\"atOnce\": 3", "cash", 30),
            ("piggy_pack_1", "piggyBank", "\"defaultVal\": 800", "\"defaultVal\": 80", "coins", 800),
            ("ladder_sale.0.1", "ladders", "[[{ \"cash\": 25 }], [{ \"coins\": 2000 }]]", "[[{ \"cash\": 25 }]]", "coins", 2000),
            ("gold_spinner", "luckySpinner", "\"gold_spinner\"", "\"other\"", "goldSpinner", 1),
        ];
        foreach (var (_, name, from, to, _, _) in sold) Change(name, from, to);
        await Restart();
        // The pack's name is also the order's, so the second round repeats the same order and has
        // to get the same answer. The pack in the compared pairs only shows which one failed.
        foreach (var (pack, _, _, _, key, count) in sold)
            // The answer may have been lost.
            for (var times = 0; times < 2; times++) Assert.Equal((pack, count), (pack, (await Buy(player, pack, pack))[key].Int));

        // What was paid for before another login is what it was then.
        await Come(player);
        // paidAt lies between the two logins, so that order gets the 2000 of the first, and the
        // one without a time the 1000 of the second. Neither has the extra half, as the first
        // purchase was made above.
        Assert.Equal((2000, 1000), ((await Buy(player, "before", "coins_pack_1", paidAt))["coins"].Int, (await Buy(player, "now", "coins_pack_1"))["coins"].Int));
    }

    [Fact]
    public async Task Who_pays_gets_what_they_were_told_also_after_a_start_with_a_clock_that_was_ahead()
    {
        var player = await Guest();
        await Come(player);
        Change("shop", "\"amount\": 2000", "\"amount\": 1000");
        await Come(player);
        // Moves the newest record of the shop a day ahead, which is 86400000 milliseconds, as a
        // fast clock would have written it.
        Change(() => host_.Database.Execute("UPDATE told SET at = at + 86400000 WHERE id = (SELECT max(id) FROM told WHERE name = 'shop')"));
        await Come(player);
        // 1000 and half as much again; the 2000 told at first would give 3000.
        Assert.Equal(1500, (await Buy(player, "order", "coins_pack_1"))["coins"].Int);
    }

    /// <summary>These things are sold at prices that only a login tells.</summary>
    [Theory]
    [InlineData("chests", "\"price\": 320", "\"price\": 400", "/payment/purchaseWithGameCurrencyNew", "1", "DIAMOND", 320, 400)]
    [InlineData("voice", "\"cash\": 3", "\"cash\": 30", "/inventory/purchaseWithGameCurrency", "voice_game", "", 3, 30)]
    public async Task A_price_holds_until_the_next_login_wherever_that_is(string file, string from, string to, string path, string item, string chest,
        int price, int next)
    {
        var player = await Guest();
        await Come(player);
        // Enough for both purchases that go through, 320 and 400 for the chests, so a refusal
        // can't come from an empty purse.
        Change(() => Service<Purses>().Add(player.Pid, "test", cash: 1000));
        async Task<(int, string)> Buy(int seen)
        {
            var answer = await Envelope(path, [.. Form(player), ("purchaseItem", item), ("chestType", chest), ("packId", "voice_game_cash"),
                ("purchaseWith", "cash"), ("purchase_amount", $"{seen}"), ("price", $"{seen}")]);
            return (answer["returnCode"].Int, answer["errorMsg"].Text);
        }
        Change(file, from, to);
        await Restart();
        // The file already has the next price, but the player was told the old one, so an offer of
        // the new one is refused.
        Assert.Equal(((0, ""), (1, SeenAttribute.Changed)), (await Buy(price), await Buy(next)));
        await Come(player);
        Assert.Equal(((0, ""), (1, SeenAttribute.Changed)), (await Buy(next), await Buy(price)));
    }

    [Fact]
    public async Task What_was_shown_is_what_is_drawn_and_collected()
    {
        static string Wheel(int coins) => $$"""
            { "unlockLevel": 0, "hours": 1, "games": 1, "gold": { "id": "g", "price": 1, "perDay": 1 }, "normalSpinner": [{ "fields": [{{Fields(coins)}}] }],
              "goldSpinner": [{ "fields": [{{Fields(coins)}}] }] }
            """;
        // Eight fields of 12.5 make 100, and all hold the same coins, so the result doesn't hang
        // on which one is drawn.
        static string Fields(int coins) => string.Join(',', Enumerable.Repeat($$"""{ "chance": 12.5, "rewards": [{ "coins": {{coins}} }] }""", 8));
        Write("luckySpinner", Wheel(150));
        var player = await Guest();
        await Come(player);
        Write("luckySpinner", Wheel(30));
        Change("adsMilestone", "\"free\": { \"coins\": 50 }", "\"free\": { \"coins\": 5 }");
        Change("lanternNights", "[{ \"coins\": 200 }", "[{ \"coins\": 2 }");
        Change("shop", "\"amounts\": [250, 250, 300, 250, 250, 300, 500]", "\"amounts\": [10]");
        await Restart();

        long Coins() => Service<Purses>().BalancesOf(player.Pid)!.coins;
        async Task<long> Gain(string path, params (string, string)[] form)
        {
            var before = Coins();
            // Sent twice with one request_id: the gain has to count only once.
            for (var times = 0; times < 2; times++) await Post(path, [.. Form(player), .. form, ("request_id", path)]);
            return Coins() - before;
        }
        Assert.Equal(0, await Gain("/user/onLuckySpinner", ("spinnerType", "normalSpinner")));
        // Drawn, and not collected yet.
        await Restart();
        Assert.Equal(150, await Gain("/user/onCollectLuckySpinnerReward", ("spinnerType", "normalSpinner")));
        Assert.Equal(50, await Gain("/user/adsMilestone/collectrewards"));
        Change(() => Service<Backend.Pass.Passes>().Give(player.Pid, 60));
        Assert.Equal(200, await Gain("/user/tokkarapass/rewardCollect", ("tier", "1"), ("type", $"{(int)TokkaraPassRewardType.FREE}")));
        // What is free changes at once.
        Assert.Equal(10, await Gain("/user/claimDailyStoreRewards", ("assetType", "coins")));

        await Come(player);
        Change(() =>
        {
            var state = Service<PlayerStates>().Read<LuckySpinner.LuckySpinnerState>(player.Pid);
            // The free spin was used above; this makes another one due without a wait.
            state.freeFrom = 0;
            Service<PlayerStates>().Save(state);
        });
        await Post("/user/onLuckySpinner", [.. Form(player), ("spinnerType", "normalSpinner")]);
        // The login above has told the wheel with 30, so the new draw uses it. It's read from the
        // state, as it hasn't been collected.
        Assert.Equal(30, Service<PlayerStates>().Read<LuckySpinner.LuckySpinnerState>(player.Pid).won[SpinnerType.normalSpinner]["coins"].Int);
    }
}
