using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;

namespace Duzu.Backend.Shop;

/// <summary>What the store sells for money and gives away.</summary>
[Service]
public sealed class Shelf(ContentFiles content, Orders orders, Purses purses) : IMoneyPrices
{
    /// <summary>At the end of the id of a first pack.</summary>
    private const string First = "+first";

    private sealed record Pack(string Id, double Price, long Amount);

    private sealed record Sale(int Percent, DateTimeOffset Begins, double Hours, int EveryDays)
    {
        /// <summary>Null when it isn't on.</summary>
        public TimeSpan? LeftAt(DateTimeOffset now) => new Recurring(Begins, Hours, EveryDays).At(now)?.Left;
    }

    /// <param name="First">By how many percent somebody's first pack is more.</param>
    private sealed record Currency(Pack[] Packs, Sale[] Sales, int First = 0) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Packs.Length == 0 || Packs.Any(pack => pack.Price <= 0 || pack.Amount <= 0)) throw new JsonException("A pack has a price and contents");
            if (Packs.Zip(Packs.Skip(1)).Any(two => two.Second.Price <= two.First.Price || Bonus(two.Second, two.First) < 0)) throw new JsonException("A larger pack costs more, and holds no less for the money");
            if (First < 0 || Sales.Any(sale => sale.Percent <= 0 || sale.Hours <= 0 || sale.EveryDays < 0)) throw new JsonException("A sale adds something for some time");
        }
    }

    /// <param name="Hours">From one to the next.</param>
    /// <param name="Amounts">One after the other.</param>
    /// <param name="IsForClip">Only who watches a clip gets it.</param>
    private sealed record Gift(int Hours, long[] Amounts, bool IsForClip = false);

    private sealed record Gifts(Gift Coins, Gift Cash);

    /// <param name="PowerUpsToPack">Who lacks cash is shown a pack that holds so many times what their power-ups have cost in thirty days.</param>
    /// <param name="First">Sections of the store that come before the others.</param>
    private sealed record Goods(Currency Coins, Currency Cash, Gifts Gifts, GameIapNudgeConfig? Nudge = null, int PowerUpsToPack = 0, List<string>? First = null) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Coins.Packs.Concat(Cash.Packs).CountBy(pack => pack.Id).Any(id => id.Value > 1)) throw new JsonException("Every pack has an id of its own");
            if (new[] { Gifts.Coins, Gifts.Cash }.Any(gift => gift.Hours <= 0 || gift.Amounts.Length == 0 || gift.Amounts.Any(amount => amount <= 0))) throw new JsonException("There is something in every gift");
            if (Nudge is { maxCount: < 0 } or { roundOffset: < 1 }) throw new JsonException("Players are told of packs after some turns");
        }
    }

    /// <summary>Amounts on sale are rounded up: below a limit to a multiple of its step.</summary>
    private static readonly (long Below, long Step)[] coinSteps_ = [(100_000, 500), (1_000_000, 1000), (long.MaxValue, 50_000)], cashSteps_ = [(1000, 10), (long.MaxValue, 50)];

    private readonly Content<Goods> goods_ = content.Open<Goods>("shop");

    /// <summary>As they are for whoever has bought some before.</summary>
    public List<MoneyPack> Coins => Packs(goods_.Always.Coins, coinSteps_);
    public List<MoneyPack> Cash => Packs(goods_.Always.Cash, cashSteps_);

    public StoreOffers OffersFor(string pid)
    {
        var (goods, isFirst) = (goods_.Always, !HasBought(pid));
        return new()
        {
            coins = Packs(goods.Coins, coinSteps_, isFirst), cash = Packs(goods.Cash, cashSteps_, isFirst), gameIapNudge = goods.Nudge ?? new(), storePriorityList = goods.First ?? [],
            oocCashPackThreshold = goods.PowerUpsToPack == 0 ? 0 : goods.PowerUpsToPack * purses.CashSpentOn(pid, "power-up", ServerTime.Now.AddDays(-30)),
        };
    }

    /// <summary>
    /// What is in a pack; null when it isn't sold. Packs that are more than usual have other ids: who paid for one gets what it promised, also later.
    /// A first one there is only once.
    /// </summary>
    public Reward? Find(string id, string pid)
    {
        if (id.EndsWith(First, StringComparison.Ordinal) && HasBought(pid)) id = id[..^First.Length];
        var goods = goods_.Always;
        if (Ever(goods.Coins, coinSteps_).FirstOrDefault(pack => pack.id == id) is { } coins) return Reward.Of(coins: coins.amount);
        return Ever(goods.Cash, cashSteps_).FirstOrDefault(pack => pack.id == id) is { } cash ? Reward.Of(cash: cash.amount) : null;
    }

    public double Dollars(long coins, long cash)
    {
        var (most, mostCash) = (goods_.Always.Coins.Packs[^1], goods_.Always.Cash.Packs[^1]);
        return coins * most.Price / most.Amount + cash * mostCash.Price / mostCash.Amount;
    }

    private bool HasBought(string pid)
    {
        var packs = goods_.Always.Coins.Packs.Concat(goods_.Always.Cash.Packs).Select(pack => pack.Id).ToHashSet();
        return orders.Of(pid).Any(order => packs.Contains(order.Key.Split('+')[0]));
    }

    /// <param name="currency">"coins" or "cash".</param>
    /// <param name="last">Which one the player took last.</param>
    public (StoreReward Gift, long Number) GiftOf(string currency, long last)
    {
        var gift = currency == "cash" ? goods_.Always.Gifts.Cash : goods_.Always.Gifts.Coins;
        var (now, every) = (ServerTime.Now.ToUnixTimeMilliseconds(), gift.Hours * 3_600_000L);
        var number = now / every;
        long Amount(long of) => gift.Amounts[of % gift.Amounts.Length];
        return (new() { qty = Amount(number), claimStatus = number != last, isForClip = gift.IsForClip, cooldownTime = every - now % every, nextQty = Amount(number + 1) }, number);
    }

    private List<MoneyPack> Packs(Currency currency, (long Below, long Step)[] steps, bool isFirst = false) =>
        Packs(currency, steps, Array.Find(currency.Sales, sale => sale.LeftAt(ServerTime.Now) != null), isFirst && currency.First > 0);

    /// <summary>With and without each sale.</summary>
    private IEnumerable<MoneyPack> Ever(Currency currency, (long Below, long Step)[] steps) =>
        from sale in currency.Sales.Prepend(null)
        from isFirst in new[] { false, true }
        from pack in Packs(currency, steps, sale, isFirst)
        select pack;

    private List<MoneyPack> Packs(Currency currency, (long Below, long Step)[] steps, Sale? sale, bool isFirst)
    {
        var now = ServerTime.Now;
        var more = (sale?.Percent ?? 0) + (isFirst ? currency.First : 0);
        var (favourite, best) = (currency.Packs.MaxBy(pack => orders.TimesBought(pack.Id))!, currency.Packs.MaxBy(pack => pack.Amount / pack.Price));
        return [.. currency.Packs.Select(pack => new MoneyPack
        {
            id = pack.Id + (sale == null ? "" : $"+{sale.Percent}") + (isFirst ? First : ""), price = pack.Price, usualAmount = pack.Amount, bonus = Bonus(pack, currency.Packs[0]),
            isFirst = isFirst, tag = pack == favourite && orders.TimesBought(pack.Id) > 0 ? "STORE_MOST_BOUGHT" : pack == best && Bonus(pack, currency.Packs[0]) > 0 ? "STORE_BEST_VALUE" : "",
            amount = more == 0 ? pack.Amount : RoundUp(pack.Amount + (pack.Amount * more + 99) / 100, steps),
            salePercent = more, saleLeft = (long?)sale?.LeftAt(now)?.TotalMilliseconds ?? 0,
        })];
    }

    private static int Bonus(Pack pack, Pack than) => (int)Math.Floor((pack.Amount / pack.Price / (than.Amount / than.Price) - 1) * 100 + 1e-6);

    private static long RoundUp(long amount, (long Below, long Step)[] steps)
    {
        var step = steps.First(step => amount < step.Below).Step;
        return (amount + step - 1) / step * step;
    }
}
