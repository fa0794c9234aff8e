/*
 * Connects the store to routes, logins, receipts and orders, while Shelf works out prices, amounts
 * and times. Free gifts are claimed by a route and gifts for clips by a watched clip; both end in
 * TakeGift, which checks the player's GiftState against the shelf, saves it and then grants. Packs
 * are worked out anew for each answer that carries them, since a player's first order ends the
 * extra for first packs.
 */
namespace Duzu.Backend.Shop;

/// <summary>
/// Gift numbers count whole periods since the Unix epoch: with 8 hours from gift to gift, hour 20
/// has number 2, and number 3 begins at hour 24. A gift is there when the current number differs
/// from the stored one, so missed gifts don't pile up.
/// </summary>
public sealed class GiftState : PlayerState
{
    /// <summary>The number of the gift that was taken last, by currency.</summary>
    public Dictionary<string, long> taken = [];
    /// <summary>The percentage of the gifts' coins that the player gets, by their level when they last saw the gifts.</summary>
    public int worth = 100;
}

/// <summary>Tells players what is on the shelf, and hands out what the store gives away.</summary>
public sealed class ShopFeature(Shelf shelf, PlayerStates states, Grants grants, Features features, Database database) : Feature
{
    private const string Clip = "daily_store_reward_";

    public override void Map(Routes routes)
    {
        routes.Change("/user/claimDailyStoreRewards", call =>
        {
            if (shelf.GivesForClips) throw new ApiException(ReturnCode.Error, "AD_NOTE");
            return new StoreRewardClaimResponse { storeMeta = TakeGift(call, call.Read<ClaimStoreReward>().assetType) };
        });
        routes.Change("/payment/purchaseWithGameCurrencyNew", call =>
            features.Sell(call, call.Read<PurchaseWithGameCurrency>())
                ?? throw new ApiException(ReturnCode.BadParams, "There is nothing of that kind for sale"));
    }

    public override bool OnClip(ApiCall call, string placement, IReadOnlyDictionary<string, string> parameters)
    {
        if (!placement.StartsWith(Clip, StringComparison.Ordinal) || !shelf.GivesForClips) return false;
        // Any ending but "cash" means coins, so only a gift that was already taken is refused
        // here.
        TakeGift(call, placement[Clip.Length..] == "cash" ? "cash" : "coins");
        return true;
    }

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        AddPacks(call, user);
        if (shelf.First is { } first) user["storePriorityOrder"] = Records.ToNode(first);
        if (shelf.Tags is var tags && call["storeTagConfigVersion"] != tags.version) user["storeTagsV2"] = Records.ToNode(tags);
    }

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        var (gifts, worth) = (states.Read<GiftState>(call.Pid), Reward.WorthFor(call.Player));
        // GiftOf sees only this state and not the player's level, so the percentage has to be
        // stored before GiftsFor runs below. While the database can't be written, the old
        // percentage stays in force.
        if (gifts.worth != worth && database.CanWrite)
        {
            gifts.worth = worth;
            states.Save(gifts);
        }
        answer.AddPart(new StoreExtended
        {
            storeRewardMeta = shelf.GiftsFor(gifts), gameIapNudgeConfig = shelf.Nudge, oocPackMultiplier = shelf.PowerUpsToPack,
            cash_spent_for_purr = shelf.SpentOnPowerUps(call.Pid),
        });
    }

    public override void OnReceipt(ApiCall call, JSONNode receipt) => AddPacks(call, receipt);
    public override void OnPurchase(ApiCall call, string pack, JSONNode result) => AddPacks(call, result);

    private void AddPacks(ApiCall call, JSONNode answer)
    {
        var packs = shelf.PacksFor(call.Pid);
        answer.AddPart(new StoreLogin { viewData = packs, gameIap = packs });
    }

    public override IReadOnlyList<Reward>? Sell(Order order) => shelf.Find(order) is { } contents ? [contents] : null;

    private StoreRewardMeta TakeGift(ApiCall call, string currency)
    {
        var state = states.Read<GiftState>(call.Pid);
        if (currency is not ("coins" or "cash")) throw new ApiException(ReturnCode.BadParams, "There is no such gift");
        var (gift, number) = shelf.GiftOf(currency, state);
        if (!gift.ClaimStatus) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        // Stored before the answer is built, so that GiftsFor shows this gift as taken and the
        // amount of the next one.
        state.taken[currency] = number;
        states.Save(state);
        grants.Give(call, "store gift", currency == "cash" ? Reward.Of(cash: gift.Qty) : Reward.Of(coins: gift.Qty));
        features.Tell(feature => feature.OnDeed(call.Pid, QuestDeed.Gift));
        if (currency == "cash") features.Tell(feature => feature.OnStoreCash(call, gift.Qty));
        return shelf.GiftsFor(state);
    }
}
