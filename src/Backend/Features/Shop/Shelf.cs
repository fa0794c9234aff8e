using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Shop;

/// <summary>What the store sells for money and gives away.</summary>
[Service]
public sealed class Shelf(ContentFiles content, Database database, Orders orders, Purses purses, Items items) : IMoneyPrices
{
    /// <summary>
    /// How long after a sale its price holds: whoever came to the till while it lasted has it, though the payment took a while. The price also holds when there
    /// is a sale as the order arrives, whatever time the payment names.
    /// </summary>
    private static readonly TimeSpan atTheTill_ = TimeSpan.FromMinutes(15);

    private sealed record Pack(string Id, double Price, long Amount);

    private sealed record Sale(int Percent, DateTimeOffset Begins, double Hours, int EveryDays)
    {
        /// <summary>The time left of the sale; null when it isn't on.</summary>
        public TimeSpan? LeftAt(DateTimeOffset now) => new Recurring(Begins, Hours, EveryDays).At(now)?.Left;
    }

    /// <param name="First">How many percent more there is in a player's first pack.</param>
    private sealed record Currency(Pack[] Packs, Sale[] Sales, int First = 0) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Packs.Length == 0 || Packs.Any(pack => pack.Price <= 0 || pack.Amount <= 0)) throw new JsonException("A pack has a price and contents");
            if (Packs.Zip(Packs.Skip(1)).Any(two => two.Second.Price <= two.First.Price || Bonus(two.Second, two.First) < 0))
                throw new JsonException("A larger pack costs more, and holds no less for the money");
            if (First < 0 || Sales.Any(sale => sale.Percent <= 0 || sale.Hours <= 0 || sale.EveryDays < 0))
                throw new JsonException("A sale adds something for some time");
        }
    }

    /// <param name="Hours">The hours from one gift to the next.</param>
    /// <param name="Amounts">The amounts of the gifts, one after the other.</param>
    private sealed record Gift(int Hours, long[] Amounts);

    /// <param name="AreForClips">Whether players have to watch a clip for each gift.</param>
    private sealed record Gifts(Gift Coins, Gift Cash, bool AreForClips = false);

    /// <param name="PowerUpsToPack">Players who lack cash are shown a pack that holds this many times what their power-ups have cost in thirty days.</param>
    /// <param name="First">Sections of the store that come before the others.</param>
    private sealed record Goods(Currency Coins, Currency Cash, Gifts Gifts, GameIapNudgeConfig? Nudge = null, int PowerUpsToPack = 0,
        List<string>? First = null) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Coins.Packs.Concat(Cash.Packs).CountBy(pack => pack.Id).Any(id => id.Value > 1)) throw new JsonException("Every pack has an id of its own");
            if (new[] { Gifts.Coins, Gifts.Cash }.Any(gift => gift.Hours <= 0 || gift.Amounts.Length == 0 || gift.Amounts.Any(amount => amount <= 0)))
                throw new JsonException("There is something in every gift");
            if (Nudge is { MaxCount: < 0 } or { RoundOffset: < 1 }) throw new JsonException("Players are told of packs after some turns");
        }
    }

    /// <summary>Steps to which amounts on sale are rounded up: below a limit to a multiple of its step.</summary>
    private static readonly (long Below, long Step)[] coinSteps_ = [(100_000, 500), (1_000_000, 1000), (long.MaxValue, 50_000)],
        cashSteps_ = [(1000, 10), (long.MaxValue, 50)];

    private readonly ToldContent<Goods> goods_ = new(content, database, "shop");

    public IapPackages PacksFor(string pid)
    {
        var goods = goods_.Tell(pid);
        var isFirst = !HasBought(goods, pid);
        return new() { coinsPacksInfo = Packs(goods.Coins, coinSteps_, isFirst), gemsPacksInfo = Packs(goods.Cash, cashSteps_, isFirst) };
    }

    public StoreTagConfig Tags
    {
        get
        {
            var tags = new StoreTagConfig();
            foreach (var packs in new[] { goods_.Always.Coins.Packs, goods_.Always.Cash.Packs })
            {
                if (packs.MaxBy(pack => pack.Amount / pack.Price) is { } best && best != packs[0]) tags.data.BestValue.Add(best.Id);
                if (packs.MaxBy(pack => orders.TimesBought(pack.Id)) is { } favourite && orders.TimesBought(favourite.Id) > 0)
                    tags.data.MostBought.Add(favourite.Id);
            }
            tags.version = string.Join(',', tags.data.BestValue.Append("").Concat(tags.data.MostBought));
            return tags;
        }
    }

    /// <summary>Sections of the store that come first.</summary>
    public List<string>? First => goods_.Always.First;
    public GameIapNudgeConfig? Nudge => goods_.Always.Nudge;
    public double PowerUpsToPack => goods_.Always.PowerUpsToPack > 0 ? goods_.Always.PowerUpsToPack : -1;
    public long SpentOnPowerUps(string pid) => purses.CashSpentOn(pid, "power-up", ServerTime.Now.AddDays(-30));

    /// <summary>What was in a pack when it was paid for; null when it isn't sold.</summary>
    public Reward? Find(Order order) => goods_.Find(order, goods => Find(goods, order.Pack, order.Pid, order.PaidAt));

    private Reward? Find(Goods goods, string id, string pid, DateTimeOffset paidAt)
    {
        // Ids of an earlier version say for themselves how much more was promised: "coins_pack_2+25+first".
        var parts = id.Split('+');
        foreach (var (currency, steps) in new[] { (goods.Coins, coinSteps_), (goods.Cash, cashSteps_) })
        {
            if (Array.Find(currency.Packs, pack => pack.Id == parts[0]) is not { } pack) continue;
            var more = parts.Length > 1 && int.TryParse(parts[1], out var promised)
                ? promised
                : new[] { paidAt, paidAt - atTheTill_, ServerTime.Now }.Max(time => SaleAt(currency, time)?.Percent ?? 0);
            var amount = AmountOf(pack, more + (HasBought(goods, pid) ? 0 : currency.First), steps);
            return steps == coinSteps_ ? Reward.Of(coins: amount) : Reward.Of(cash: amount);
        }
        return null;
    }

    public double Dollars(long coins, long cash)
    {
        var (most, mostCash) = (goods_.Always.Coins.Packs[^1], goods_.Always.Cash.Packs[^1]);
        return coins * most.Price / most.Amount + cash * mostCash.Price / mostCash.Amount;
    }

    public PurchaseInfo PriceOf(Item item) => items.Prices.Of(item);

    public int MoreAtFirst => goods_.Always.Coins.First;

    public (string Currency, TimeSpan Left)? CurrentSale
    {
        get
        {
            var now = ServerTime.Now;
            foreach (var (name, currency) in new[] { ("coins", goods_.Always.Coins), ("cash", goods_.Always.Cash) })
                if (SaleAt(currency, now)?.LeftAt(now) is { } left) return (name, left);
            return null;
        }
    }

    private bool HasBought(Goods goods, string pid)
    {
        var packs = goods.Coins.Packs.Concat(goods.Cash.Packs).Select(pack => pack.Id).ToHashSet();
        return orders.Of(pid).Any(order => packs.Contains(order.Key.Split('+')[0]));
    }

    public bool GivesForClips => goods_.Always.Gifts.AreForClips;

    public StoreRewardMeta GiftsFor(GiftState player) => new()
    {
        RewardType = GivesForClips ? StoreRewardType.AD : StoreRewardType.FREE, Coin = GiftOf("coins", player).Gift, Cash = GiftOf("cash", player).Gift,
    };

    /// <param name="currency">"coins" or "cash".</param>
    /// <param name="player">The gifts that the player has had.</param>
    public (StoreRewardMeta.CurrencyType Gift, long Number) GiftOf(string currency, GiftState player)
    {
        var (gifts, last) = (goods_.Always.Gifts, player.taken.GetValueOrDefault(currency));
        var gift = currency == "cash" ? gifts.Cash : gifts.Coins;
        var (now, every) = (ServerTime.Now.ToUnixTimeMilliseconds(), gift.Hours * ServerTime.Hour);
        var (number, isThere) = (now / every, now / every != last);
        var amount = gift.Amounts[(isThere ? number : number + 1) % gift.Amounts.Length];
        return (new()
        {
            Qty = currency == "cash" ? amount : Reward.Of(coins: amount).Worth(player.worth).Coins, ClaimStatus = isThere,
            // Clients that have just given it for a clip go on by this.
            CooldownTime = every - now % every,
        }, number);
    }

    private static Sale? SaleAt(Currency currency, DateTimeOffset time) => Array.Find(currency.Sales, sale => sale.LeftAt(time) != null);

    private static List<PackResponse> Packs(Currency currency, (long Below, long Step)[] steps, bool isFirst)
    {
        var (sale, offers) = (SaleAt(currency, ServerTime.Now), new Dictionary<string, Dictionary<string, string>>());
        if (sale != null) offers[DiscountInfo.FeatureForCashAndCoinSaleTimer] = new()
        {
            ["offer_percent"] = $"{sale.Percent}", ["timer_delta"] = $"{(long)sale.LeftAt(ServerTime.Now)!.Value.TotalMilliseconds}",
        };
        if (isFirst && currency.First > 0) offers[DiscountInfo.First] = new() { ["offer_percent"] = $"{currency.First}" };
        var more = (sale?.Percent ?? 0) + (isFirst ? currency.First : 0);
        return [.. currency.Packs.Select(pack => new PackResponse
        {
            pkgId = pack.Id,
            grantInfo = new()
            {
                basePrice = AmountOf(pack, more, steps), basePriceForDiscount = pack.Amount,
                discountInfo = more == 0 ? null : new() { crossPrice = pack.Amount, offerPercent = more, offerApplied = offers },
            },
        })];
    }

    private static int Bonus(Pack pack, Pack than) => (int)Math.Floor((pack.Amount / pack.Price / (than.Amount / than.Price) - 1) * 100 + 1e-6);

    private static long AmountOf(Pack pack, int more, (long Below, long Step)[] steps)
    {
        if (more == 0) return pack.Amount;
        var amount = pack.Amount + (pack.Amount * more + 99) / 100;
        var step = steps.First(step => amount < step.Below).Step;
        return (amount + step - 1) / step * step;
    }
}
