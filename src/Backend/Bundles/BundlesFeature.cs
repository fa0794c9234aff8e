/*
 * Works out which bundles a player is offered and turns a paid order into the rewards of its
 * bundle. Offer goes through the content each time and asks TimeLeft whether, and for how long, a
 * bundle is open to this player. TimeLeft can start a personal offer through Begin, so merely
 * telling the client may write BundleState. Sell hands over items and options at once but only
 * notes presents in the state; OpenGift, a repeated purchase or the next login gives those out.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Inventory;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Bundles;

/// <summary>
/// A bundle has an entry in gifts only while at least one present is left. The numbers are places
/// in the bundle's Gifts, so reordering that list in the content changes what unopened presents
/// hold.
/// </summary>
public sealed class BundleState : PlayerState
{
    /// <summary>Since when the player has been offered what has a reason of their own, in milliseconds, by bundle.</summary>
    public Dictionary<string, long> offeredAt = [];
    /// <summary>Presents that were bought and not opened yet, by bundle.</summary>
    public Dictionary<string, List<int>> gifts = [];
}

/// <summary>Tells players what is sold together, and gives them exactly that.</summary>
public sealed class BundlesFeature(PlayerStates states, Orders orders, Items items, Grants grants, Features features, IMoneyPrices prices, ContentFiles content) : Feature
{
    /// <param name="Frequencies">How often what has a reason of the player's own may show itself, by place.</param>
    private sealed record Shelf(Bundle[] Bundles, Dictionary<string, PopupFrequency>? Frequencies = null);

    private const long Hour = 3_600_000, Day = 24 * Hour;

    private readonly Content<Shelf> shelf_ = content.Open<Shelf>("bundles");

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    public override void Map(Routes routes)
    {
        // Offer can save the start of a personal offer, hence a change and not a read.
        routes.Change("/bundles", call => Offer(call));
        routes.Change("/bundles/gift", OpenGift);
    }

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        // Whoever left before they had opened all presents has them now.
        var state = states.Read<BundleState>(call.Pid);
        foreach (var (pack, left) in state.gifts) grants.Give(call.Pid, "presents of " + pack, Gifts(call.Pid, pack, left));
        if (state.gifts.Count > 0)
        {
            // Has to be saved before Tell, which reads the state again by way of Offer.
            state.gifts.Clear();
            states.Save(state);
        }
        Tell(call, user, call["storeItemConfigVersion"]);
    }

    public override void OnReceipt(ApiCall call, JSONNode receipt) => Tell(call, receipt, "");

    /// <param name="catalogue">The version of the store's catalogue that the client has: what is precious and sold alone stands there, too.</param>
    private void Tell(ApiCall call, JSONNode answer, string catalogue)
    {
        var offer = Offer(call);
        answer["bundles"] = Records.ToNode(offer);
        answer.AddPart(Shop.Catalogue.Of(offer.packs.Where(pack => pack.place == "legendary"), catalogue));
    }

    public override IReadOnlyList<Reward>? Sell(Order order)
    {
        // Null says that the order's pack is none of these bundles.
        if (Array.Find(shelf_.Always.Bundles, bundle => bundle.Id == order.Pack) is not { } bundle) return null;
        var has = items.Having(order.Pid);
        if (bundle.Gifts is { Length: > 0 } gifts)
        {
            var state = states.Read<BundleState>(order.Pid);
            // Of one that is bought once more before all were opened, those come at once.
            if (state.gifts.TryGetValue(bundle.Id, out var left)) grants.Give(order.Pid, "presents of " + bundle.Id, Gifts(order.Pid, bundle.Id, left));
            // Three gifts become places 0, 1 and 2. This replaces the former list, so what was
            // left in it has to be given first.
            state.gifts[bundle.Id] = [.. Enumerable.Range(0, gifts.Length)];
            states.Save(state);
        }
        // The choice comes first and all options follow to fill it up; Distinct drops repeats and
        // Take stops at Required. With A, B, C on offer, 2 required and only C chosen, the player
        // gets C and A. A choice that matches no option becomes null and is dropped by OfType.
        var options = (bundle.Options ?? []).Select(option => option.For(has)).ToArray();
        // Whoever has paid gets the whole number, also when their choice was lost on the way.
        var chosen = order.Chosen.Select(item => Array.Find(options, option => option.Things().Any(thing => thing == Catalogue.Shipped.Find(item.Type, item.ItemId))))
            .OfType<Reward>().Concat(options).Distinct().Take(bundle.Required);
        return [.. bundle.Items.Select(item => item.For(has)), .. chosen];
    }

    private JSONNode OpenGift(ApiCall call)
    {
        var (wanted, state) = (call.Read<OpenGift>(), states.Read<BundleState>(call.Pid));
        // A negative place asks for all that are left; any other must still be in the list.
        if (!state.gifts.TryGetValue(wanted.pack, out var left) || wanted.place >= 0 && !left.Contains(wanted.place)) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        // Needs to be a copy, because left is emptied next while opened still says what to give.
        // With 0 and 2 left, asking for 2 leaves 0, and asking for -1 leaves nothing.
        List<int> opened = wanted.place < 0 ? [.. left] : [wanted.place];
        left.RemoveAll(opened.Contains);
        if (left.Count == 0) state.gifts.Remove(wanted.pack);
        states.Save(state);
        grants.Give(call, "presents of " + wanted.pack, Gifts(call.Pid, wanted.pack, opened));
        return JSONNode.Object();
    }

    /// <summary>
    /// Places past the end of the present list are skipped, and a bundle that is gone from the
    /// content yields nothing, so old states can't make this throw.
    /// </summary>
    private Reward[] Gifts(string pid, string pack, List<int> places)
    {
        var gifts = Array.Find(shelf_.Always.Bundles, bundle => bundle.Id == pack)?.Gifts ?? [];
        var has = items.Having(pid);
        return [.. places.Where(place => place < gifts.Length).Select(place => gifts[place].For(has))];
    }

    private BundlePacks Offer(ApiCall call)
    {
        var (player, bought, state, has) = (call.Player, orders.Of(call.Pid), states.Read<BundleState>(call.Pid), items.Having(call.Pid));
        var packs = new BundlePacks();
        foreach (var bundle in shelf_.Always.Bundles)
        {
            var left = TimeLeft(bundle, player, bought, state, ServerTime.Now);
            // Only When looks at the shifted time; the other conditions use the present clock. So
            // a bundle turns grey just when its When has ended: with 3 grey days, one that closed
            // yesterday is still shown, with isOver set and no time left.
            var isOver = left == null && bundle.GreyDays > 0 && TimeLeft(bundle, player, bought, state, ServerTime.Now.AddDays(-bundle.GreyDays)) != null;
            if (left == null && !isOver) continue;
            var times = bought[bundle.Id].ToArray();
            // Without anything new to own it would only be money at another price.
            var things = bundle.Items.Concat(bundle.Options ?? []).Where(item => item[0].Things().Any()).ToArray();
            // An InAll of 0 means no limit. The check on the length matters because All is true
            // for an empty list, which would hide bundles that hold no things.
            if (bundle.InAll > 0 && times.Length >= bundle.InAll || things.Length > 0 && things.All(item => item[0].Things().All(has))) continue;
            // Reaching PerDay doesn't hide a bundle but sets nextIn to the milliseconds until
            // midnight UTC: at 18:00 that is 21,600,000. Worth counts only the cheapest options
            // that fill Required, so options worth 3, 1 and 2 with 2 required add 3. The
            // activatedTime is in seconds, unlike the times in the state.
            packs.packs.Add(new()
            {
                id = bundle.Id, title = bundle.Title, place = bundle.Place, price = bundle.Price, required = bundle.Required, timeLeft = left ?? 0, isOver = isOver, timesBought = orders.TimesBought(bundle.Id), popupFrequency = shelf_.Always.Frequencies?.GetValueOrDefault(bundle.Place),
                activatedTime = state.offeredAt.GetValueOrDefault(bundle.Id, player.CreatedAt + (bundle.For?.AfterDays ?? 0) * Day) / 1000,
                items = [.. bundle.Items.Select(item => item.For(has).ToNode())], options = [.. (bundle.Options ?? []).Select(item => item.For(has).ToNode())],
                gifts = [.. (bundle.Gifts ?? []).Select(item => item.For(has).ToNode())],
                worth = bundle.Items.Concat(bundle.Gifts ?? []).Sum(item => prices.Worth(item.For(has))) + (bundle.Options ?? []).Select(item => prices.Worth(item.For(has))).Order().Take(bundle.Required).Sum(), nextIn = bundle.PerDay > 0 && times.Count(at => at / Day == Now / Day) >= bundle.PerDay ? Day - Now % Day : 0,
            });
        }
        return packs;
    }

    /// <summary>Milliseconds, 0 for ever, and null when the player isn't offered it.</summary>
    private long? TimeLeft(Bundle bundle, Player player, ILookup<string, long> bought, BundleState state, DateTimeOffset time)
    {
        // Later conditions overwrite left instead of taking the shortest: a personal offer wins
        // over NewForDays, and that over When.
        var (left, audience) = (0L, bundle.For ?? new());
        if (bundle.When is { } when)
        {
            if (when.At(time) is not { } on) return null;
            left = (long)on.Left.TotalMilliseconds;
        }
        if (audience.Unpaid && bought.Count > 0 || Now < player.CreatedAt + audience.AfterDays * Day || PlayerLevelsConfig.Shipped.GetLevelForXp(player.Xp) < audience.FromLevel) return null;
        // A null would make the comparison false and so refuse the offer, too; written with > it
        // would let the bundle through.
        if (audience.Near.Length > 0 && !(features.MissingFor(player.Pid, audience.Near) <= audience.Missing)) return null;
        if (audience.NewForDays > 0)
        {
            left = player.CreatedAt + audience.NewForDays * Day - Now;
            if (left <= 0) return null;
        }
        // Must come before offeredAt is read below, as it may set it to now. Offers tied to a
        // board are begun by OnGameFinished instead.
        if (player.Coins < audience.CoinsBelow || player.Cash < audience.CashBelow) Begin(bundle, state);
        if (audience.CoinsBelow + audience.CashBelow > 0 || audience.Board.Length > 0)
        {
            // Never begun reads as 0, that is 1970, so the time left is far below zero and there
            // is no offer. Begun 20 hours ago with 24 Hours, it has 4 hours left, unless the
            // player has bought it since.
            var since = state.offeredAt.GetValueOrDefault(bundle.Id);
            left = since + audience.Hours * Hour - Now;
            if (left <= 0 || bought[bundle.Id].Any(at => at >= since)) return null;
        }
        return left;
    }

    /// <summary>There is a reason for the offer, which isn't repeated all the time.</summary>
    private void Begin(Bundle bundle, BundleState state)
    {
        // Within EveryDays the old start stays, so an offer that has run out isn't renewed: with 7
        // days, one begun 3 days ago is left alone. Needs a bundle with For.
        if (Now - state.offeredAt.GetValueOrDefault(bundle.Id) < bundle.For!.EveryDays * Day) return;
        state.offeredAt[bundle.Id] = Now;
        states.Save(state);
    }

    public override void OnGameFinished(GameResult result)
    {
        // Bundles without a board condition have an empty Board, too, and would all match below.
        if (result.Board.Length == 0) return;
        foreach (var bundle in shelf_.Always.Bundles.Where(bundle => bundle.For?.Board == result.Board)) Begin(bundle, states.Read<BundleState>(result.Pid));
    }
}
