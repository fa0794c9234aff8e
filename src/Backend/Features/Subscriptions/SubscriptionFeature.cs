using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Subscriptions;

public sealed class SubscriptionState : PlayerState
{
    public List<Subscription> running = [];
    /// <summary>Cash that the player hasn't collected yet.</summary>
    public List<GemsDropDailyReward> waiting = [];
}

/// <summary>A subscription as it was bought: what was promised then holds as long as it goes on.</summary>
public sealed class Subscription
{
    public string pack = "";
    public double price;
    public int days;
    public long atOnce, daily;
    /// <summary>When the subscription began, and when its present period ends, in milliseconds since 1970.</summary>
    public long from, until;
    public bool renews = true;
    /// <summary>How many days' cash has been sent.</summary>
    public int sent;
}

/// <summary>
/// Subscriptions with cash for every day, which waits in the inbox until it's collected. A period that ends is followed by the next until the player doesn't
/// want it any more: the test store takes no money for it, and one that does would have to say that it was paid.
/// </summary>
public sealed class SubscriptionFeature(PlayerStates states, Grants grants, Orders orders, Database database, ContentFiles content) : Feature
{
    /// <param name="Id">The pack's name in the store.</param>
    /// <param name="Price">The price in dollars.</param>
    /// <param name="Rupees">The price for those who pay in rupees.</param>
    private sealed record Pack(string Id, double Price, double Rupees,
        [property: JsonConverter(typeof(JsonStringEnumConverter<DurationType>))] DurationType Lasts, long AtOnce, long Daily)
    {
        public int Days => (int)Lasts;
    }

    private sealed record Packs(GemsPackSurfacingConfig Shown, [property: JsonPropertyName("packs")] Pack[] All) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (All.Any(pack => pack.Price <= 0 || pack.Rupees <= 0 || pack.AtOnce <= 0 || pack.Daily <= 0))
                throw new JsonException("A subscription has a price, and brings something every day");
            // Others can't be told to players.
            if (All.Any(pack => pack.Lasts is not (DurationType.Week or DurationType.Month or DurationType.BiMonthly)))
                throw new JsonException("A subscription lasts a Week, a Month or is BiMonthly");
        }
    }

    private readonly ToldContent<Packs> packs_ = new(content, database, "subscriptions");

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    public override void Map(Routes routes)
    {
        routes.Change("/subscriptions", call => Describe(Deliver(call.Pid)));
        routes.Choose("/subscriptions/renew", call =>
        {
            var (state, wish) = (Deliver(call.Pid), call.Read<RenewSubscription>());
            if (state.running.Find(running => running.pack == wish.pkgId) is not { } chosen) throw new ApiException(ReturnCode.Error, "SUBSCRIPTION_HAS_ENDED");
            chosen.renews = wish.renews;
            states.Save(state);
            return Describe(state);
        });
        routes.Change("/user/gemsdrop/claimreward", Collect);
    }

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        var told = Describe(Deliver(call.Pid));
        // Who has never paid for anything isn't asked to subscribe.
        told.CanShowSurfacingPopup = !told.isActive && orders.Of(call.Pid).Count > 0;
        answer["gemsDropData"] = Records.ToNode(told);
    }

    /// <summary>Tells what was bought. The grant tells how much comes at once.</summary>
    public override void OnPurchase(ApiCall call, string pack, JSONNode result)
    {
        if (Find(new(call.Pid, pack, [], ServerTime.Now)) == null) return;
        var state = Deliver(call.Pid);
        result.AddPart(new GemsDropPurchase
        {
            gemsDrop = new() { pkgId = pack, oneTimeReward = JSONNode.Object(), dailyReward = state.waiting.FindLast(drop => drop.pkgId == pack) },
            gemsDropData = Describe(state),
        });
    }

    private GemsDropClaimResult Collect(ApiCall call)
    {
        var (state, wish) = (Deliver(call.Pid), call.Read<ClaimGemsDrop>());
        var answer = new GemsDropClaimResult { pkgId = wish.pkgId, day = wish.day, rewardInstanceId = wish.rewardInstanceId };
        if (state.waiting.Find(drop => drop.RewardInstanceId == wish.rewardInstanceId) is not { } chosen)
        {
            answer.error = "COLLECTED_ALREADY";
            return answer;
        }
        state.waiting.Remove(chosen);
        states.Save(state);
        grants.Give(call, "subscription", Reward.Parse(chosen.reward.ToString()));
        answer.success = true;
        return answer;
    }

    private Pack? Find(Order order) => packs_.Find(order, packs => Array.Find(packs.All, pack => pack.Id == order.Pack));

    /// <summary>Sells a subscription. Whoever pays for one that runs already gets another period of it.</summary>
    public override IReadOnlyList<Reward>? Sell(Order order)
    {
        if (Find(order) is not { } pack) return null;
        var (state, now) = (Deliver(order.Pid), Now);
        if (state.running.Find(running => running.pack == pack.Id) is { } running)
            (running.until, running.renews) = (running.until + running.days * ServerTime.Day, true);
        else state.running.Add(running = new()
        {
            pack = pack.Id, price = pack.Price, days = pack.Days, atOnce = pack.AtOnce, daily = pack.Daily, from = now,
            until = now + pack.Days * ServerTime.Day,
        });
        states.Save(state);
        Deliver(order.Pid);
        return [Reward.Of(cash: running.atOnce)];
    }

    /// <summary>Sends what has become due, and ends what is over.</summary>
    private SubscriptionState Deliver(string pid) => database.Change(() =>
    {
        var (state, now, isNew) = (states.Read<SubscriptionState>(pid), Now, false);
        foreach (var running in state.running)
        {
            var periods = running.renews && running.until <= now ? (now - running.until) / (running.days * ServerTime.Day) + 1 : 0;
            running.until += periods * running.days * ServerTime.Day;
            if (periods > 0)
                grants.Send(pid, "subscription", "SUBSCRIPTION_RENEWED_TOKENS", Reward.Of(cash: periods * running.atOnce));
            var due = (int)((Math.Min(now, running.until - 1) - running.from) / ServerTime.Day) + 1;
            isNew |= periods > 0;
            if (due <= running.sent) continue;
            // The days missed come together.
            state.waiting.Add(new()
            {
                pkgId = running.pack, day = due, deltaTimeMs = -1, unlockTimeMs = running.from + (due - 1) * ServerTime.Day,
                reward = Reward.Of(cash: (due - running.sent) * running.daily).ToNode(),
            });
            (running.sent, isNew) = (due, true);
        }
        if (state.running.RemoveAll(running => running.until <= now) > 0 || isNew) states.Save(state);
        return state;
    });

    private GemsDropLoginData Describe(SubscriptionState state)
    {
        var (now, packs) = (Now, packs_.Tell(state.Pid));
        GemsDropViewData View(string id, DurationType lasts, double dollars, long atOnce, long daily) => new()
        {
            pkgId = id, price = [Array.Find(packs.All, pack => pack.Id == id)?.Rupees ?? 0, dollars], totalRewardValue = (int)(atOnce + (int)lasts * daily),
            surfaceForDailyBonus = lasts == DurationType.Month,
            durationType = lasts switch { DurationType.Week => "week", DurationType.Month => "month", _ => "bimonthly" },
            grants = [new() { grantInterval = "on_purchase", reward = Reward.Of(cash: atOnce).ToNode() },
                new() { grantInterval = "daily", reward = Reward.Of(cash: daily).ToNode() }],
        };
        var told = new GemsDropLoginData
        {
            isActive = state.running.Count > 0, IsEligibleForNewUI = true, popupSurfacingConfig = packs.Shown,
            activeSubscriptions = [.. state.running.Select(running => running.pack)],
            dailyRewards = state.waiting,
            pack_info = [.. packs.All.Select(pack => new GemsDropPackagePriceInfo { pkgId = pack.Id, amount = [pack.Rupees, pack.Price] })],
            nextIn = state.running.Select(running => ServerTime.Day - (now - running.from) % ServerTime.Day).DefaultIfEmpty().Min(),
        };
        foreach (var running in state.running)
        {
            var view = View(running.pack, (DurationType)running.days, running.price, running.atOnce, running.daily);
            (view.timeLeft, view.renews) = (running.until - now, running.renews);
            told.configs.Add(view);
        }
        told.configs.AddRange(packs.All.Where(pack => !told.activeSubscriptions.Contains(pack.Id))
            .Select(pack => View(pack.Id, pack.Lasts, pack.Price, pack.AtOnce, pack.Daily)));
        return told;
    }
}
