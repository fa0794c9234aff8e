/*
 * Sells subscriptions and pays out their cash by letter. No timer drives it: `Deliver` catches up
 * on renewals and missed days whenever a player logs in, looks at the subscriptions, changes a
 * renewal or buys one. The other methods therefore call it first and work with the state it
 * returns, in which nothing is over. Terms are copied from the content into the player's state at
 * the purchase, and later payments go by that copy.
 */
using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Api;
using Duzu.Backend.Inbox;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Subscriptions;

public sealed class SubscriptionState : PlayerState
{
    public List<Subscription> running = [];
}

/// <summary>What was promised when it was bought holds as long as it goes on.</summary>
public sealed class Subscription
{
    public string pack = "";
    public double price;
    public int days;
    /// <summary>
    /// `atOnce` is paid at the purchase and again for each further period, `daily` for each day.
    /// </summary>
    public long atOnce, daily;
    /// <summary>Milliseconds since 1970.</summary>
    public long from, until;
    /// <summary>
    /// When false, the subscription still pays until `until`, and is then removed.
    /// </summary>
    public bool renews = true;
    /// <summary>Days whose cash has been sent.</summary>
    public int sent;
}

/// <summary>
/// Cash for every day, as letters that wait until they are opened. A period that ends is followed by the next until the player
/// doesn't want it any more: the test store takes no money for it, and one that does would have to say that it was paid.
/// </summary>
public sealed class SubscriptionFeature(PlayerStates states, Letters letters, Database database, ContentFiles content) : Feature
{
    private sealed record Pack(string Id, double Price, int Days, long AtOnce, long Daily);

    private sealed record Packs([property: JsonPropertyName("packs")] Pack[] All) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            // `Deliver` divides by the length of a period, so zero days must not get into a
            // player's state.
            if (All.Any(pack => pack.Price <= 0 || pack.Days <= 0 || pack.AtOnce <= 0 || pack.Daily <= 0)) throw new JsonException("A subscription has a price, and brings something every day");
        }
    }

    private const long Day = 86_400_000;

    private readonly Content<Packs> packs_ = content.Open<Packs>("subscriptions");

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    public override void Map(Routes routes)
    {
        routes.Change("/subscriptions", call => Describe(Deliver(call.Pid)));
        routes.Change("/subscriptions/renew", call =>
        {
            var (state, wish) = (Deliver(call.Pid), call.Read<RenewSubscription>());
            // `Deliver` has just removed what is over, so a subscription that ended can't be
            // switched back on here.
            if (state.running.Find(running => running.pack == wish.pkgId) is not { } chosen) throw new ApiException(ReturnCode.Error, "SUBSCRIPTION_HAS_ENDED");
            chosen.renews = wish.renews;
            states.Save(state);
            return Describe(state);
        });
    }

    public override void OnLogin(ApiCall call, JSONNode user) => user["subscriptions"] = Records.ToNode(Describe(Deliver(call.Pid)));

    /// <summary>Whoever pays for one that runs already gets another period of it.</summary>
    public override IReadOnlyList<Reward>? Sell(Order order)
    {
        if (Array.Find(packs_.Always.All, pack => pack.Id == order.Pack) is not { } pack) return null;
        // Delivering first removes one that has ended, so buying it again starts afresh from now
        // instead of extending a period in the past.
        var (state, now) = (Deliver(order.Pid), Now);
        // Adds a period as long as the one bought at first. `from` and `sent` stay, so the count
        // of days simply goes on.
        if (state.running.Find(running => running.pack == pack.Id) is { } running) (running.until, running.renews) = (running.until + running.days * Day, true);
        else state.running.Add(running = new() { pack = pack.Id, price = pack.Price, days = pack.Days, atOnce = pack.AtOnce, daily = pack.Daily, from = now, until = now + pack.Days * Day });
        states.Save(state);
        // Reads the state for itself, hence the save before it. For a new subscription it sends
        // the first day's letter straight away.
        Deliver(order.Pid);
        return [Reward.Of(cash: running.atOnce)];
    }

    /// <summary>Sends what has become due, and ends what is over.</summary>
    private SubscriptionState Deliver(string pid) => database.Change(() =>
    {
        var (state, now, isNew) = (states.Read<SubscriptionState>(pid), Now, false);
        foreach (var running in state.running)
        {
            // Counts the periods that began while the player was away. With 30 days each and an
            // end 31 days ago, 31 / 30 + 1 gives 2, and the new end lies 29 days ahead.
            var periods = running.renews && running.until <= now ? (now - running.until) / (running.days * Day) + 1 : 0;
            running.until += periods * running.days * Day;
            if (periods > 0)
                letters.Send(pid, $"{running.pack} {running.from} until {running.until}", new("cash-medium", "DAILY_CASH_DROP", "SUBSCRIPTION_RENEWED_TOKENS") { Gift = Reward.Of(cash: periods * running.atOnce) });
            // The day that has begun counts, so it is 1 right after the purchase. One millisecond
            // less than `until` keeps the end itself from counting as another day: 30 days give 30
            // at most.
            var due = (int)((Math.Min(now, running.until - 1) - running.from) / Day) + 1;
            if (due <= running.sent) continue;
            // One letter makes up for all missed days: with 2 sent and 5 due, it holds three times
            // the daily cash.
            letters.Send(pid, $"{running.pack} {running.from} day {due}", new("cash-small", "DAILY_CASH_DROP", "SUBSCRIPTION_LETTER") { Gift = Reward.Of(cash: (due - running.sent) * running.daily) });
            (running.sent, isNew) = (due, true);
        }
        // Removal comes after the loop, so one that is over has still paid its last days. A
        // renewal needs no check of its own, as it brings a new due day and so sets `isNew`.
        if (state.running.RemoveAll(running => running.until <= now) > 0 || isNew) states.Save(state);
        return state;
    });

    private GemsDropLoginData Describe(SubscriptionState state)
    {
        var now = Now;
        // Running ones come first, with the terms they were bought on, then the packs that the
        // player doesn't have. `nextIn` is the shortest wait for a next day: 30 hours after the
        // start it is 24 - 6 = 18 hours. With none running it is 0.
        return new()
        {
            configs =
            [
                .. state.running.Select(running => new GemsDropViewData
                {
                    pkgId = running.pack, price = running.price, days = running.days, atOnce = running.atOnce, daily = running.daily, timeLeft = running.until - now, renews = running.renews,
                }),
                .. packs_.Always.All.Where(pack => !state.running.Exists(running => running.pack == pack.Id))
                    .Select(pack => new GemsDropViewData { pkgId = pack.Id, price = pack.Price, days = pack.Days, atOnce = pack.AtOnce, daily = pack.Daily }),
            ],
            nextIn = state.running.Select(running => Day - (now - running.from) % Day).DefaultIfEmpty().Min(),
        };
    }
}
