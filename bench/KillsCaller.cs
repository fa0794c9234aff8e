/*
 * Plays the part of a game client that spends and collects over plain requests while the back end
 * comes and goes. Run takes an account from the shared queue, learns its state, and carries out
 * the shuffled deeds from Plan one at a time. Each goes through Do, which works out from the
 * answer what should have been booked and records it as a KillsDeed; Ask below it repeats the
 * request until it is answered. Kills compares these records with the ledger, which works because
 * an account belongs to one caller while it is out of the queue.
 */
using System.Collections.Concurrent;

/// <summary>
/// The answer to one request of an account. From the ledger's row After to its row Until, exactly what is Owed must have been written down.
/// </summary>
public sealed record KillsDeed(string Pid, string Path, bool Done, Purse Owed, long After, long Until, string Order, Item? Item);

/// <summary>Does everything that pays or costs, with one account after the other, and asks until there is an answer.</summary>
public sealed class KillsCaller(Func<string> address, ConcurrentQueue<(string Pid, string Token)> accounts, Random random)
{
    private static readonly string[] packs_ = ["coins_pack_1", "coins_pack_5", "cash_pack_2", "cash_pack_10"];

    private string pid_ = "", token_ = "";
    /// <summary>
    /// State as of the last recorded answer: the ledger's row, the level, and what one level pays.
    /// Going from level 3 to 5 with 100 coins a level adds 200 to what is owed.
    /// </summary>
    private long row_, level_, levelUpCoins_;
    /// <summary>What is in each pack of the shop, as the account was told it last.</summary>
    private Dictionary<string, long> packsTold_ = [];

    public List<KillsDeed> Deeds { get; } = [];
    /// <summary>
    /// Answers that came only after at least one failed try.
    /// </summary>
    public int Repeated { get; private set; }
    /// <summary>Packs that held something else than was shown.</summary>
    public List<string> Wrong { get; } = [];

    public async Task Run(CancellationToken end)
    {
        while (!end.IsCancellationRequested)
        {
            // Taking the account out keeps other callers off it, so that the rows between two
            // answers stem from one request.
            if (!accounts.TryDequeue(out var account)) throw new InvalidOperationException("There are fewer accounts than callers");
            (pid_, token_) = account;
            // Sets the row from which the first deed counts; whatever this request books itself
            // lies before it.
            var answer = await Ask($"/user/{pid_}/get_v2", []);
            var user = JSONNode.Parse(answer["payload"].Text)["user"];
            (row_, level_, levelUpCoins_) = (answer["purse"]["n"].Long, LevelOf(answer), user["levelUpCoins"].Long);
            Hear(user);
            // The row in this answer isn't noted, so anything it booked would be charged to the
            // first deed.
            var more = await Ask("/user/getUserExtendedInfo", []);
            var deeds = Plan(user, Records.Read<LadderLogin>(more["payload"].Text)).ToArray();
            random.Shuffle(deeds);
            foreach (var deed in deeds)
            {
                // Looked at between deeds only: a request that has begun must get its answer and
                // its record.
                if (end.IsCancellationRequested) break;
                await deed();
                // The pause ignores the end, which would otherwise throw here and lose the
                // account.
                await Task.Delay(random.Next(60), CancellationToken.None);
            }
            accounts.Enqueue(account);
        }
    }

    /// <summary>
    /// Gives the deeds as functions, without running them. Run shuffles them, so none may rely on
    /// another having gone before. Many will be refused, which is a test too: a refusal must book
    /// nothing.
    /// </summary>
    private IEnumerable<Func<Task>> Plan(JSONNode user, LadderLogin ladders)
    {
        yield return () => Do<StoreRewardClaimResponse>("/user/claimDailyStoreRewards");
        yield return () => Do<PdbNewGrantFlowResponse>("/user/grantDailyBonus");
        yield return () => Do<EventHubChestReward>("/user/eventHubChest");
        foreach (var letter in user["letters"]) yield return () => Do<InboxLetters>("/inbox/take", form: ("id", letter["id"].Int));
        foreach (var medal in user["achievementData"].Entries.Select(medal => medal.Key))
            yield return () => Do<AchievementAPIResponse>("/user/collectAchievementReward", form: ("task_id", medal));
        foreach (var (sale, ladder) in new[] { ("ladderSale", ladders.ladderSaleClientPayload), ("starterLadderSale", ladders.starterLadderPayload) })
            if (ladder?.eventTimerData is { } times)
                yield return async () =>
                {
                    // Collects step after step from where the account stands, until one is
                    // refused. The refusal is recorded as well.
                    for (var step = ladder.progressPointer; await Do<LadderSaleRewardResponse>($"/user/{sale}/rewardCollect",
                        form: [("eventId", times.eventId), ("tierId", step)]); step++) { }
                };
        yield return async () =>
        {
            // Tiers count from 1, and the first refusal ends the loop.
            for (var tier = 1; await Do<TokkaraPassWithRewardGrant>("/user/tokkarapass/rewardCollect",
                form: [("type", (int)TokkaraPassRewardType.FREE), ("tier", tier)]); tier++) { }
        };
        var chests = Records.Read<ChestsLogin>(user.ToString());
        var types = Records.Read<ChestConfiguration>(user["chest_config"].ToString());
        foreach (var (slot, chest) in chests.chestSlots ?? [])
        {
            // A chest without a waiting time costs nothing; otherwise its type's cash price is
            // paid to open it at once.
            var price = chest.opensAfterMilliseconds == 0 ? 0 : types.victoryChest.Of(2).First(type => type.chestType == chest.chestType).cashToUnlock;
            yield return () => Do<ChestOpenResponse>("/user/openChest", new(0, -price, 0),
                form: [("slot_id", slot), ("chest_type", chest.chestType), ("cash_amount", price)]);
        }
        var goods = Catalogue.Shipped.All.Where(item => item.Price.purchaseWithNew is PurchaseType.COINS or PurchaseType.CASH).ToArray();
        // GetItems may pick the same thing twice, so a purchase can be tried again after it was
        // made.
        foreach (var item in random.GetItems(goods, 10))
        {
            // Costs are negative, in the currency of the item: 200 coins become (-200, 0, 0).
            var price = item.Price.purchaseWithNew == PurchaseType.COINS ? new Purse(-item.Price.amount, 0, 0) : new(0, -item.Price.amount, 0);
            yield return () => Do<AssetPurchaseResponse>("/inventory/purchase", price, item: item, form: [("assetType", item.Kind), ("assetId", item.Id)]);
        }
        foreach (var pack in random.GetItems(packs_, 10)) yield return () => Buy(pack);
    }

    private void Hear(JSONNode answer)
    {
        var packs = Records.Read<StoreLogin>(answer).viewData!;
        // The amount that a pack holds stands in basePrice; Buy compares it with what was granted.
        packsTold_ = packs.coinsPacksInfo.Concat(packs.gemsPacksInfo).ToDictionary(pack => pack.pkgId, pack => pack.grantInfo.basePrice);
    }

    private async Task Buy(string pack)
    {
        // A new id for each purchase, so that Check can count the ledger's rows for it.
        var order = $"{Guid.NewGuid():N}";
        var form = ("dataString", (object)Records.Write(new PurchaseData { orderId = order, productId = pack, developerPayload = pid_ }));
        await Do<FinishPurchaseResponse>("/purchase/{pid}/finish", order: order, form: form, heard: (answer, granted) =>
        {
            // The shop may have changed since the account was told, yet the pack must hold what
            // was shown. Only then does Hear take in the new amounts for the next purchase.
            if (granted[pack.StartsWith("coins") ? "coins" : "cash"].Long is var given && given != packsTold_[pack])
                Wrong.Add($"{pid_} was told of {packsTold_[pack]} in {pack}, and has got {given}");
            Hear(answer["result"]);
        });
        // The game was closed before it could note that the order is finished.
        if (random.Next(4) == 0) await Do<FinishPurchaseResponse>("/purchase/{pid}/finish", order: order, isGiven: true, form: form,
            heard: (answer, _) => Hear(answer["result"]));
    }

    /// <typeparam name="TAnswer">The record that knows where the answer tells what was granted.</typeparam>
    /// <param name="price">What it costs.</param>
    private async Task<bool> Do<TAnswer>(string path, Purse price = default, string order = "", bool isGiven = false, Item? item = null,
        Action<JSONNode, JSONNode>? heard = null, params (string Key, object Value)[] form)
    {
        var answer = await Ask(path.Replace("{pid}", pid_), form);
        var (done, row, level) = (answer["returnCode"].Int == 0, answer["purse"]["n"].Long, LevelOf(answer));
        // Price and grants together: a chest opened for 20 cash that holds 300 coins owes (300,
        // -20, 0). A refusal owes nothing, and neither does an order that was given before, though
        // its answer counts as done.
        var owed = done && !isGiven
            ? AnswerForm.Of(typeof(TAnswer)).Granted(JSONNode.Parse(answer["payload"].Text)).Aggregate(price, (sum, granted) => sum + Granted(granted))
            : default;
        // Without a listener First isn't evaluated, so such answers may also grant nothing.
        if (done && JSONNode.Parse(answer["payload"].Text) is var payload) heard?.Invoke(payload, AnswerForm.Of(typeof(TAnswer)).Granted(payload).First());
        // Whoever reaches a level by it knows what that pays.
        Deeds.Add(new(pid_, path, done, owed + new Purse(levelUpCoins_ * (level - level_), 0, 0), row_, row, order, item));
        (row_, level_) = (row, level);
        // Lets the loops in Plan go on to the next step or tier.
        return done;
    }

    private static int LevelOf(JSONNode answer) => PlayerLevelsConfig.Shipped.GetLevelForXp(answer["purse"]["xp"].Long);
    /// <summary>
    /// Adds up a grant with all that is nested in it, calling itself for the trail's grant and for
    /// each chest: 50 coins and a chest with 20 make 70. Anything that isn't an object counts as
    /// nothing.
    /// </summary>
    private static Purse Granted(JSONNode granted) => !granted.IsObject ? default
        : granted["chests"].Aggregate(new Purse(granted["coins"].Long, granted["cash"].Long, granted["xp"].Long) + Granted(granted[TrailGrant.Key]),
            (sum, chest) => sum + Granted(chest["rewards"]["rewards"]));

    /// <summary>Puts a request again until there is an answer; now and then twice at once, as after a slow one.</summary>
    private async Task<JSONNode> Ask(string path, (string Key, object Value)[] form)
    {
        (string, string)[] fields =
        [
            .. form.Select(field => (field.Key, $"{field.Value}")), ("pid", pid_), ("access_token", token_),
            ("request_id", $"{Guid.NewGuid():N}"),
        ];
        // There is no limit to the tries. The fields, with their request_id, are made before the
        // loop, so that each repetition is the same request to the back end.
        for (var tries = 0; ; tries++)
        {
            try
            {
                // About one time in five the request goes out twice at once. Both must be
                // answered, or both are sent again; the last answer is used.
                var answers = await Task.WhenAll(Enumerable.Range(0, random.Next(5) == 0 ? 2 : 1).Select(_ => TablesPlayer.Ask(address(), path, fields)));
                if (tries > 0) Repeated++;
                return answers[^1];
            }
            // The back end is dead at the moment.
            catch (Exception exception) when (exception is HttpRequestException { StatusCode: null } or IOException) { await Task.Delay(20); }
        }
    }
}
