/*
 * Serves the store's offers and free gifts, and says what an ordered pack holds. `Shelf` works out
 * the offers and the gift of the moment, while the state kept here remembers the number of the
 * last gift taken in each currency. `Gift` brings the two together, for the offers as well as for
 * a claim.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Engine;

namespace Duzu.Backend.Shop;

public sealed class GiftState : PlayerState
{
    /// <summary>Which of the gifts were taken last, by currency.</summary>
    public Dictionary<string, long> taken = [];
}

/// <summary>Tells players what is on the shelf, and hands out what the store gives away.</summary>
public sealed class ShopFeature(Shelf shelf, PlayerStates states, Grants grants, Features features) : Feature
{
    public override void Map(Routes routes)
    {
        routes.Read("/store/offers", call => Offers(call.Pid));
        routes.Change("/user/claimDailyStoreRewards", TakeGift);
    }

    public override void OnLogin(ApiCall call, JSONNode user) => user["store"] = Records.ToNode(Offers(call.Pid));

    public override IReadOnlyList<Reward>? Sell(Order order) => shelf.Find(order.Pack, order.Pid) is { } contents ? [contents] : null;

    private StoreOffers Offers(string pid)
    {
        var (offers, state) = (shelf.OffersFor(pid), states.Read<GiftState>(pid));
        offers.gifts = new() { coins = Gift(state, "coins").Gift, cash = Gift(state, "cash").Gift };
        return offers;
    }

    /// <summary>
    /// Gifts are numbered by the periods since 1970, and one can be taken while its number differs
    /// from the one kept. Who never took any counts as having 0, the period that began in 1970.
    /// </summary>
    private (StoreReward Gift, long Number) Gift(GiftState state, string currency) => shelf.GiftOf(currency, state.taken.GetValueOrDefault(currency));

    private StoreOffers TakeGift(ApiCall call)
    {
        var (currency, state) = (call.Read<ClaimStoreReward>().assetType, states.Read<GiftState>(call.Pid));
        if (currency is not ("coins" or "cash")) throw new ApiException(ReturnCode.BadParams, "There is no such gift");
        var (gift, number) = Gift(state, currency);
        if (!gift.claimStatus) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        // This number came with the gift that is handed out. Worked out again, it could already
        // belong to the next period, and that gift would be lost.
        state.taken[currency] = number;
        states.Save(state);
        grants.Give(call, "store gift", currency == "cash" ? Reward.Of(cash: gift.qty) : Reward.Of(coins: gift.qty));
        features.Tell(feature => feature.OnDeed(call.Pid, QuestDeed.Gift));
        if (currency == "cash") features.Tell(feature => feature.OnStoreCash(call, gift.qty));
        return Offers(call.Pid);
    }
}
