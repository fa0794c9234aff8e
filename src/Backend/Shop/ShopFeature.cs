using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Engine;

namespace Duzu.Backend.Shop;

public sealed class GiftState : PlayerState
{
    /// <summary>On which a gift was last taken, since 1970.</summary>
    public long day;
}

/// <summary>Tells players what is on the shelf, and hands out the gift of the day.</summary>
public sealed class ShopFeature(Shelf shelf, PlayerStates states, Grants grants) : Feature
{
    private const long Day = 86_400_000;

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    public override void Map(Routes routes)
    {
        routes.Read("/store/offers", call => Offers(call.Pid));
        routes.Change("/store/gift", TakeGift);
    }

    public override void OnLogin(ApiCall call, JSONNode user) => user["store"] = Records.ToNode(Offers(call.Pid));

    public override Reward? FindPack(string id) => shelf.Find(id);

    private StoreOffers Offers(string pid) => new() { coins = shelf.Coins, cash = shelf.Cash, gift = Describe(states.Read<GiftState>(pid)), gameIapNudge = shelf.Nudge };

    private StoreOffers TakeGift(ApiCall call)
    {
        var (state, today) = (states.Read<GiftState>(call.Pid), Now / Day);
        if (state.day == today) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        state.day = today;
        states.Save(state);
        var (coins, cash) = shelf.GiftOf(state.day);
        grants.Give(call, "store gift", Reward.Of(coins, cash));
        return Offers(call.Pid);
    }

    private StoreGift Describe(GiftState state)
    {
        var now = Now;
        var today = now / Day;
        var ((coins, cash), (nextCoins, nextCash)) = (shelf.GiftOf(today), shelf.GiftOf(today + 1));
        return new() { coins = coins, cash = cash, isTaken = state.day == today, nextIn = Day - now % Day, nextCoins = nextCoins, nextCash = nextCash };
    }
}
