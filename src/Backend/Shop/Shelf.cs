using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;

namespace Duzu.Backend.Shop;

/// <summary>What the store sells for money and gives away.</summary>
[Service]
public sealed class Shelf(ContentFiles content, Orders orders)
{
    private sealed record Pack(string Id, double Price, long Amount);

    private sealed record Sale(int Percent, DateTimeOffset Begins, double Hours, int EveryDays)
    {
        /// <summary>Null when it isn't on.</summary>
        public TimeSpan? LeftAt(DateTimeOffset now) => new Recurring(Begins, Hours, EveryDays).At(now)?.Left;
    }

    private sealed record Currency(Pack[] Packs, Sale[] Sales) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Packs.Length == 0 || Packs.Any(pack => pack.Price <= 0 || pack.Amount <= 0)) throw new JsonException("A pack has a price and contents");
            if (Packs.Zip(Packs.Skip(1)).Any(two => two.Second.Price <= two.First.Price || Bonus(two.Second, two.First) < 0)) throw new JsonException("A larger pack costs more, and holds no less for the money");
            if (Sales.Any(sale => sale.Percent <= 0 || sale.Hours <= 0 || sale.EveryDays < 0)) throw new JsonException("A sale adds something for some time");
        }
    }

    private sealed record Gift(uint Coins = 0, uint Cash = 0);

    private sealed record Goods(Currency Coins, Currency Cash, Gift[] Gifts, GameIapNudgeConfig? Nudge = null) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Coins.Packs.Concat(Cash.Packs).CountBy(pack => pack.Id).Any(id => id.Value > 1)) throw new JsonException("Every pack has an id of its own");
            if (Gifts.Length == 0 || Gifts.Any(gift => gift.Coins + gift.Cash == 0)) throw new JsonException("There is something in every gift");
            if (Nudge is { maxCount: < 0 } or { roundOffset: < 1 }) throw new JsonException("Players are told of packs after some turns");
        }
    }

    /// <summary>Amounts on sale are rounded up: below a limit to a multiple of its step.</summary>
    private static readonly (long Below, long Step)[] coinSteps_ = [(100_000, 500), (1_000_000, 1000), (long.MaxValue, 50_000)], cashSteps_ = [(1000, 10), (long.MaxValue, 50)];

    private readonly Content<Goods> goods_ = content.Open<Goods>("shop");

    public List<MoneyPack> Coins => Packs(goods_.Always.Coins, coinSteps_);
    public List<MoneyPack> Cash => Packs(goods_.Always.Cash, cashSteps_);

    public GameIapNudgeConfig Nudge => goods_.Always.Nudge ?? new();

    /// <summary>What is in a pack; null when it isn't sold. In a sale packs have other ids: who paid during it gets what it promised, also later.</summary>
    public Reward? Find(string id)
    {
        var goods = goods_.Always;
        if (Ever(goods.Coins, coinSteps_).FirstOrDefault(pack => pack.id == id) is { } coins) return Reward.Of(coins: coins.amount);
        return Ever(goods.Cash, cashSteps_).FirstOrDefault(pack => pack.id == id) is { } cash ? Reward.Of(cash: cash.amount) : null;
    }

    /// <param name="day">Since 1970.</param>
    public (long Coins, long Cash) GiftOf(long day)
    {
        var gifts = goods_.Always.Gifts;
        var gift = gifts[day % gifts.Length];
        return (gift.Coins, gift.Cash);
    }

    private List<MoneyPack> Packs(Currency currency, (long Below, long Step)[] steps) =>
        Packs(currency, steps, Array.Find(currency.Sales, sale => sale.LeftAt(ServerTime.Now) != null));

    /// <summary>With and without each sale.</summary>
    private IEnumerable<MoneyPack> Ever(Currency currency, (long Below, long Step)[] steps) => currency.Sales.Prepend(null).SelectMany(sale => Packs(currency, steps, sale));

    private List<MoneyPack> Packs(Currency currency, (long Below, long Step)[] steps, Sale? sale)
    {
        var now = ServerTime.Now;
        var (favourite, best) = (currency.Packs.MaxBy(pack => orders.TimesBought(pack.Id))!, currency.Packs.MaxBy(pack => pack.Amount / pack.Price));
        return [.. currency.Packs.Select(pack => new MoneyPack
        {
            id = sale == null ? pack.Id : $"{pack.Id}+{sale.Percent}", price = pack.Price, usualAmount = pack.Amount, bonus = Bonus(pack, currency.Packs[0]),
            tag = pack == favourite && orders.TimesBought(pack.Id) > 0 ? "STORE_MOST_BOUGHT" : pack == best && Bonus(pack, currency.Packs[0]) > 0 ? "STORE_BEST_VALUE" : "",
            amount = sale == null ? pack.Amount : RoundUp(pack.Amount + (pack.Amount * sale.Percent + 99) / 100, steps),
            salePercent = sale?.Percent ?? 0, saleLeft = (long?)sale?.LeftAt(now)?.TotalMilliseconds ?? 0,
        })];
    }

    private static int Bonus(Pack pack, Pack than) => (int)Math.Floor((pack.Amount / pack.Price / (than.Amount / than.Price) - 1) * 100 + 1e-6);

    private static long RoundUp(long amount, (long Below, long Step)[] steps)
    {
        var step = steps.First(step => amount < step.Below).Step;
        return (amount + step - 1) / step * step;
    }
}
