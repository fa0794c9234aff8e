using System.Collections.Concurrent;
using System.Globalization;
using System.Runtime.CompilerServices;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Bundles;

public sealed class BundleState : PlayerState
{
    /// <summary>For each bundle that needs an occasion, such as few coins, when it was last offered, in milliseconds since 1970.</summary>
    public Dictionary<string, long> offeredAt = [];
    /// <summary>How often the player has been told of each bundle since it was last offered.</summary>
    public Dictionary<string, int> told = [];
    /// <summary>For each bundle, the places of the presents that were paid for and haven't come yet.</summary>
    public Dictionary<string, List<int>> gifts = [];
    /// <summary>When each bundle with presents that are still to come was paid for, in milliseconds since 1970.</summary>
    public Dictionary<string, long> paidAt = [];
}

/// <summary>Tells players what is sold together, and gives them exactly that.</summary>
public sealed partial class BundlesFeature(PlayerStates states, PlayerStore players, Orders orders, Items items, Grants grants, IMoneyPrices prices,
    Database database, ContentFiles content) : Feature
{
    /// <param name="Frequencies">How often bundles that need an occasion, such as few coins, show themselves, by place.</param>
    /// <param name="ScrollSeconds">Seconds until the store shows the next bundle.</param>
    /// <param name="SmallPacks">The shop's small packs. Players who have hardly paid yet are told of them when they run low.</param>
    private sealed record Shelf(Bundle[] Bundles, Dictionary<string, PopupFrequency>? Frequencies = null, float ScrollSeconds = 8,
        StarterLadderPackConfig? SmallPacks = null) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Bundles.CountBy(bundle => bundle.Id).FirstOrDefault(id => id.Value > 1).Key is { } twice) throw new JsonException($"There are several {twice}");
        }
    }

    /// <summary>A bundle at one of its times, for one player.</summary>
    private sealed record Offered(Bundle Bundle, Told Told, BundlePackMetaData Meta)
    {
        public BundlePackData Pack => Told.Pack;
    }

    /// <summary>A bundle at one of its times, as it's written for all players to whom it's worth the same.</summary>
    private sealed record Told(BundlePackData Pack)
    {
        public JSONNode Text { get; } = Records.ToNode(Pack).Fix();
        public string Version => field ??= DocumentVersion.Of(Text.ToString());
    }

    private const string Store = "store", Legendary = Bundle.Legendary, Starter = Bundle.Starter, BoardSelector = "boardSelector", Presents = "presents";
    private static readonly string[] smallPlaces_ = [EppIapPack.Epp, EppIapPack.Coin, EppIapPack.Cash];
    private const int NoCap = 1_000_000;
    /// <summary>How long before its beginning players are told of a bundle: they needn't sign in again for it.</summary>
    private static readonly TimeSpan soon_ = TimeSpan.FromDays(1);

    /// <summary>Everything that is sold. A player is told of changes only at a login: until the next one all answers say the same.</summary>
    private readonly ToldContent<Shelf> shelf_ = new(content, database, "bundles");
    private readonly ConditionalWeakTable<Bundle, ConcurrentDictionary<(int, double, DateTimeOffset?, DateTimeOffset?), Told>> told_ = [];

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();
    private static string Text(DateTimeOffset time) => time.UtcDateTime.ToString("yyyy-MM-ddTHH:mm:ssZ", CultureInfo.InvariantCulture);

    private Bundle? Find(Order order) => shelf_.Find(order, shelf => Array.Find(shelf.Bundles, bundle => bundle.Id == order.Pack));

    private Bundle? FindOwed(BundleState state, string pack) => Find(new(state.Pid, pack, [], At(state.paidAt.GetValueOrDefault(pack, Now))));

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        shelf_.Tell(call.Pid);
        AddOffers(call, user);
        if (FindStarter(call.Pid) is { } starter) user.AddPart(starter);
        AddStore(call, user, call["storeItemConfigVersion"]);
        // Last: should it fail once more, the player is told all the rest.
        var state = states.Read<BundleState>(call.Pid);
        // What isn't sold at the moment stays owed.
        if (state.gifts.Where(gift => FindOwed(state, gift.Key) != null).ToArray() is not { Length: > 0 } due) return;
        foreach (var (pack, owed) in due)
        {
            grants.Send(call.Pid, "presents of " + pack, FindOwed(state, pack)!.Title, Gifts(state, pack, owed));
            state.gifts.Remove(pack);
        }
        states.Save(state);
    }

    public override void OnRefreshedRewards(ApiCall call, JSONNode answer)
    {
        AddOffers(call, answer);
        answer.AddPart(FindStarter(call.Pid) ?? new());
    }

    /// <summary>Adds the bundles of the place "legendary" to the store's catalogue.</summary>
    private void AddStore(ApiCall call, JSONNode answer, string known)
    {
        var (player, bought, has) = (call.Player, orders.Of(call.Pid), items.Having(call.Pid));
        answer.AddPart(StoreCatalogue.Of(
            from bundle in shelf_.For(call.Pid).Bundles
            where bundle.Place == Legendary && IsFor(bundle, player, bought) && !bundle.IsOwned(has)
                && !(bundle.InAll > 0 && bought[bundle.Id].Count() >= bundle.InAll)
            let left = bundle.When is { } when ? when.At(ServerTime.Now)?.Left.TotalMilliseconds : 0
            where left != null || bundle.GreyDays > 0 && bundle.When!.Value.At(ServerTime.Now.AddDays(-bundle.GreyDays)) != null
            select (bundle, left), known));
    }

    public override IReadOnlyList<Reward>? Sell(Order order)
    {
        if (Find(order) is not { } bundle) return null;
        var has = items.Having(order.Pid);
        var options = (bundle.Options ?? []).Select(option => option.For(has)).ToArray();
        // Whoever has paid gets the whole number, also when their choice was lost on the way.
        var chosen = order.Chosen.Select(item => Array.Find(options,
            option => option.Things().Any(thing => thing == Catalogue.Shipped.Find(item.Type, item.ItemId))))
            .OfType<Reward>().Concat(options).Distinct().Take(bundle.Required);
        if (bundle.Gifts is { Length: > 0 } gifts)
        {
            // From now on the presents are owed to the player, whatever happens.
            var state = states.Read<BundleState>(order.Pid);
            state.gifts[bundle.Id] = [.. state.gifts.GetValueOrDefault(bundle.Id) ?? [], .. Enumerable.Range(0, gifts.Length)];
            state.paidAt[bundle.Id] = order.PaidAt.ToUnixTimeMilliseconds();
            states.Save(state);
        }
        return [.. bundle.Items.Select(item => item.For(has)), .. chosen];
    }

    /// <summary>Sends each present by itself: the buyer opens them one by one, and has them all the same.</summary>
    public override void OnOrderGiven(ApiCall call, string pack)
    {
        var state = states.Read<BundleState>(call.Pid);
        if (!state.gifts.Remove(pack, out var owed)) return;
        var given = JSONNode.Array(Gifts(state, pack, owed).Select(gift => grants.Give(call.Pid, "presents of " + pack, gift)));
        states.Save(state);
        call.Granted[Presents] = given;
    }

    private Reward[] Gifts(BundleState state, string pack, List<int> places)
    {
        var (has, gifts) = (items.Having(state.Pid), FindOwed(state, pack)?.Gifts ?? []);
        return [.. places.Select(gifts.ElementAtOrDefault).OfType<Reward[]>().Select(gift => gift.For(has))];
    }

    private void AddOffers(ApiCall call, JSONNode answer)
    {
        var shelf = shelf_.For(call.Pid);
        var offered = For(shelf, call.Pid, bundle => bundle.Place is not (Legendary or Starter or EppIapPack.Epp) && bundle.For is not { Board.Length: > 0 });
        var config = new BundlesConfiguration { autoScrollDelay = shelf.ScrollSeconds };
        config.bundleConfigVersion = DocumentVersion.Of($"{config.autoScrollDelay} {string.Join(' ', offered.Select(offer => offer.Told.Version))}");
        var isKnown = config.bundleConfigVersion == call["bundleConfigVersion"];
        var places = offered.ToLookup(offer => offer.Bundle.Place, offer => offer.Meta);
        var told = Records.ToNode(new BundleMeta
        {
            bundleConfig = isKnown ? null : config, bundleMeta = [.. places[Store]],
            offerBundleIds = [.. places[BundleMeta.OfferBundle].Select(meta => meta.PackageId)],
            featureBundleMeta = places.Where(place => place.Key != Store).ToDictionary(place => place.Key, place => place.ToList()),
        });
        if (!isKnown) told["bundleConfig"]["bundles"] = JSONNode.Array(offered.Select(offer => offer.Told.Text));
        answer["bundleConfig"] = told;
    }

    private Offered[] For(Shelf shelf, string pid, Func<Bundle, bool> isMeant)
    {
        var (player, bought, state, has) = (players.Find(pid)!, orders.Of(pid), states.Read<BundleState>(pid), items.Having(pid));
        return [.. shelf.Bundles.Index().Where(bundle => isMeant(bundle.Item) && IsFor(bundle.Item, player, bought) && !bundle.Item.IsOwned(has))
            .Select(bundle => OfferOf(bundle.Item, bundle.Index, player, bought, state, has)).OfType<Offered>()];
    }

    /// <summary>Whether a bundle is for a player, whatever the time.</summary>
    private static bool IsFor(Bundle bundle, Player player, ILookup<string, long> bought) => bundle.For is not { } audience
        || !(audience.Unpaid && bought.Count > 0) && Now >= player.CreatedAt + audience.AfterDays * ServerTime.Day
            && player.Level >= audience.FromLevel
        && (audience.NewForDays == 0 || Now < player.CreatedAt + audience.NewForDays * ServerTime.Day);

    /// <summary>The offer of a bundle to a player; null for what isn't sold now, nor soon.</summary>
    private Offered? OfferOf(Bundle bundle, int priority, Player player, ILookup<string, long> bought, BundleState state, Func<Item, bool> has)
    {
        var (now, times) = (ServerTime.Now, bought[bundle.Id].ToArray());
        if (TimesOf(bundle, player, state) is not var (begins, ends)) return null;
        var isLimited = ends != null;
        // Offers in events have times, too, which say nothing.
        if (!isLimited && metaPlaces_.Contains(bundle.Place))
            (begins, ends) = (new(now.Year, now.Month, 1, 0, 0, 0, default), new DateTimeOffset(now.Year, now.Month, 1, 0, 0, 0, default).AddMonths(2));

        var worth = bundle.Worth(prices, has);
        // Times of the player's own are nobody else's.
        var told = bundle.When == null && isLimited ? Write() : told_.GetValue(bundle, _ => []).GetOrAdd((priority, worth, begins, ends), _ => Write());
        return new(bundle, told, new()
        {
            PackageId = bundle.Id, TotalCount = times.Length, DailyCount = times.Count(at => at / ServerTime.Day == ServerTime.Today),
            timesBought = orders.TimesBought(bundle.Id) is > 0 and var count ? count : null,
            Rewards = bundle.Gifts == null ? null : [.. bundle.Gifts.Select(gift => gift.For(has).ToNode())],
        });

        Told Write() => new(Pack(bundle, priority, worth, begins, ends, isLimited));
    }

    /// <summary>When a bundle begins and ends for a player. Both are empty for what is always sold; null for what isn't sold now, nor soon.</summary>
    private static (DateTimeOffset? Begins, DateTimeOffset? Ends)? TimesOf(Bundle bundle, Player player, BundleState state)
    {
        if (bundle.When is { } when)
        {
            var now = ServerTime.Now;
            DateTimeOffset ends;
            if (when.At(now) is { } on) ends = now + on.Left;
            else if (when.At(now + soon_) is { } next) ends = now + soon_ + next.Left;
            else return null;
            return (ends - TimeSpan.FromHours(when.Hours), ends);
        }
        if (bundle.For is { NewForDays: > 0 and var days }) return (At(player.CreatedAt), At(player.CreatedAt + days * ServerTime.Day));
        if (bundle.For is not { Board.Length: > 0 } board) return (null, null);
        var offeredAt = state.offeredAt.GetValueOrDefault(bundle.Id);
        return (At(offeredAt), At(offeredAt + board.Hours * ServerTime.Hour));
    }

    private static BundlePackData Pack(Bundle bundle, int priority, double worth, DateTimeOffset? begins, DateTimeOffset? ends, bool isLimited)
    {
        var rupees = Bundle.Rupees(bundle.Price);
        var before = IapPack.PriceBefore(bundle.Price, worth);
        var percent = IapPack.PercentOff(bundle.Price, worth);
        return new()
        {
            BundleId = bundle.Id, PackageId = bundle.Id, TitleText = bundle.Title,
            OfferText = bundle.Note.Length > 0 ? bundle.Note : isLimited ? "BUNDLE_ONCE" : bundle.Place == Store ? "BUNDLE_ALWAYS" : "", Priority = priority,
            PopupBg = isLimited || bundle.Place == BundleMeta.OfferBundle ? 1 : 0,
            FinalPriceInr = rupees, FinalPriceDollar = bundle.Price, ActualPriceInr = Math.Floor(rupees * before / bundle.Price), ActualPriceDollar = before,
            DiscountTokenText = percent > 0 ? BundlePackData.PercentOff : "", Discount_Qty = percent > 0 ? $"{percent}" : "",
            CountDownTimer = isLimited, timeline = new() { start = begins is { } from ? Text(from) : "", end = ends is { } until ? Text(until) : "" },
            CapMetBehaviour = BundlePackData.Disabled, DailyCap = bundle.PerDay > 0 ? bundle.PerDay : NoCap,
            CampaignCap = bundle.InAll > 0 ? bundle.InAll : NoCap, Status = "live", AssetBundleName = bundle.Look,
            configItems_ = [.. bundle.Items.Select(BundleItems.Of)],
            SelectableItems = bundle.Options == null ? null : new()
            {
                RequiredCount = bundle.Required, configOptions_ = [.. bundle.Options.Select(BundleItems.Of)],
            },
        };
    }

    private static DateTimeOffset At(long milliseconds) => DateTimeOffset.FromUnixTimeMilliseconds(milliseconds);
}
