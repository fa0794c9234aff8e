using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Inventory;

public sealed class RentalThanksState : PlayerState
{
    public int orders;
    /// <summary>When the player was last thanked, in milliseconds since 1970.</summary>
    public long thankedAt;
    /// <summary>The order that brought the last thanks, the trail that was lent with it, and whether that came into use by itself.</summary>
    public string order = "", trail = "";
    public bool isUsed;
}

/// <summary>Lends things for a while: for coins, as a prize, and now and then for nothing.</summary>
[Service]
public sealed class Rentals(Items items, EmojiDecks decks, Purses purses, PlayerStates states, Database database, ContentFiles content)
{
    /// <summary>A free loan now and then.</summary>
    /// <param name="Games">The number of games before the first one: newcomers get to know their own things.</param>
    private sealed record FreeLoan(int Hours, int EveryDays, int Games);

    /// <summary>A trail that is lent to those who have bought something, but not with each purchase.</summary>
    private sealed record Thanks(int Hours, int EveryDays);

    private sealed class Terms : RentItemPackList, IJsonOnDeserialized
    {
        public FreeLoan free = null!;
        public Thanks thanks = null!;

        public void OnDeserialized()
        {
            if (free is not { Hours: > 0, EveryDays: > 0 } || thanks is not { Hours: > 0, EveryDays: > 0 } || popupGaps <= 0)
                throw new JsonException("Something is lent for nothing for some hours, every some days");
            foreach (var (kind, things) in assets)
                foreach (var (id, pack) in things.packs)
                    if (Catalogue.Shipped.Find(kind, id) is not { IsFree: false } || pack.rentalDuration <= 0
                        || !things.costLevels.ContainsKey(pack.purchaseWith))
                        throw new JsonException($"{kind} {id} can't be lent like that");
        }
    }

    /// <summary>The variant of the experiment by which players find their offer.</summary>
    public const int Variant = 2;

    private readonly Content<Terms> terms_ = content.Open<Terms>("rentals");

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    private RentItemPackList Offer => terms_.Always;

    private (RentItemPackList Of, string Version)? version_;

    /// <summary>The offer and its version: clients keep it until it has another one.</summary>
    public (RentItemPackList Offer, string Version) Described
    {
        get
        {
            var offer = Offer;
            if (version_ is not { } known || !ReferenceEquals(known.Of, offer))
                version_ = known = (offer, DocumentVersion.Of(offer));
            return known;
        }
    }

    /// <summary>Everything that can be borrowed.</summary>
    public IEnumerable<Item> All => from kind in Offer.assets from id in kind.Value.packs.Keys select Catalogue.Shipped.Find(kind.Key, id)!;

    public void Buy(ApiCall call, PurchaseWithGameCurrency asked, Item item)
    {
        var level = call.Player.Level;
        var offer = Offer;
        if (offer.Price(item.Kind, item.Id, level) is not { } price)
            throw new ApiException(ReturnCode.Error, "ITEM_NOT_FOR_SALE");
        if (items.Has(call.Pid, item)) throw new ApiException(ReturnCode.Error, "ITEM_OWNED_ALREADY");
        var lasts = offer.Find(item.Kind, item.Id)!.rentalDuration;
        call.MustHaveSeen(asked.price, price.amount);
        call.MustHaveSeen(asked.lasts, lasts);
        purses.Spend(call.Pid, "rental", price);
        items.Rent(call.Pid, item, lasts, RentSource.Store);
        decks.Fill(call.Pid, item);
    }

    /// <summary>Lends something as part of a grant.</summary>
    internal void Lend(Grant grant, Item item, long milliseconds, RentSource source)
    {
        items.Rent(grant.Pid, item, milliseconds, source);
        grant.Add(Records.ToNode(new RentedAsset { assetId = item.Id, rentDur = milliseconds }), "rentAssets", item.Kind, "assetsRented");
        decks.Fill(grant, "rentAssets", item);
    }

    /// <summary>Lends a trail, now and then, to whoever buys something again.</summary>
    public void Thank(ApiCall call)
    {
        var state = states.Read<RentalThanksState>(call.Pid);
        state.orders++;
        if (NextThanks(call.Pid, state) is { } trail)
        {
            items.Rent(call.Pid, trail, terms_.Always.thanks.Hours * ServerTime.Hour, RentSource.Reward);
            // Nobody's own choice is changed.
            var isUsed = !items.Equipped(call.Pid).ContainsKey(trail.Kind) && items.Equip(call.Pid, trail);
            (state.thankedAt, state.order, state.trail, state.isUsed) = (Now, OrderOf(call), trail.Id, isUsed);
        }
        states.Save(state);
    }

    private static string OrderOf(ApiCall call) => JSONNode.ParseOrNone(call["dataString"])["orderId"].Text;

    private Item? NextThanks(string pid, RentalThanksState state)
    {
        var (has, pause) = (items.Having(pid), terms_.Always.thanks.EveryDays * ServerTime.Day);
        return state.orders > 1 && Clock.Until(state.thankedAt + pause, pause, Now) <= Now
            ? All.FirstOrDefault(item => item.Kind == "trail" && !has(item))
            : null;
    }

    /// <summary>The thanks that an order has brought besides what was paid for, also when the order is asked for again.</summary>
    public PayerGratificationResult ThanksFor(ApiCall call)
    {
        var state = states.Read<RentalThanksState>(call.Pid);
        if (state.order.Length == 0 || state.order != OrderOf(call)) return new();
        var rewards = new DuzuRewardsOfLoan { rentAssets = { ["trail"] = new() { assetsRented = [new()
        {
            assetId = state.trail, rentDur = terms_.Always.thanks.Hours * ServerTime.Hour,
        }] } } };
        return new() { payerGratificationRewards = Records.ToNode(rewards),
            payerGratificationEquipped = state.isUsed ? new() { ["trail"] = state.trail } : [] };
    }

    /// <summary>The thanks that the next order would bring.</summary>
    public PayerGratificationData ForeseeThanks(string pid)
    {
        var state = states.Read<RentalThanksState>(pid);
        state.orders++;
        return NextThanks(pid, state) is { } trail ? new() { isEligible = true, trailId = trail.Id } : new();
    }

    private sealed class DuzuRewardsOfLoan
    {
        public Dictionary<string, RentedAssetData> rentAssets = [];
    }

    /// <summary>What a player who signs in is told of loans. Now and then something is lent to them at once, for nothing.</summary>
    public RentItemData OfferFor(Player player)
    {
        var (terms, now) = (terms_.Always.free, Now);
        // Older loans don't count, but aren't deleted: what has ended by a wrong clock goes on.
        List<Loan> Recent() => items.Loans(player.Pid).FindAll(loan => loan.Until >= now - terms.EveryDays * ServerTime.Day);
        var (loans, has) = (Recent(), items.Having(player.Pid));
        if (database.CanWrite && player.GamesPlayed >= terms.Games && loans.TrueForAll(loan => loan.Source != RentSource.Event && loan.Until < now)
            && All.Where(item => !has(item)).ToArray() is { Length: > 0 } lacking)
        {
            var item = Random.Shared.GetItems(lacking, 1)[0];
            items.Rent(player.Pid, item, terms.Hours * ServerTime.Hour, RentSource.Event);
            // Nobody's own choice is changed.
            if (!items.Equipped(player.Pid).ContainsKey(item.Kind)) items.Equip(player.Pid, item);
            decks.Fill(player.Pid, item);
            loans = Recent();
        }
        // What the player has bought meanwhile hasn't gone back.
        var (ended, free) = (loans.Find(loan => loan.Until <= now && Catalogue.Shipped.Find(loan.Kind, loan.Id) is { } item && !has(item)),
            loans.Find(loan => loan.Source == RentSource.Event && loan.Until > now));
        return new()
        {
            rentedItems = LoansOf(player.Pid), freeItem = free == null ? "" : $"{free.Kind}_{free.Id}",
            expiryMeta = ended?.Until > now - ServerTime.Day
                ? new() { assetType = ended.Kind, assetId = ended.Id, promoSurfaceCount = 1, rentItemExpirySource = $"{ended.Source}" }
                : null,
            promoPopup = loans.Count == 0 ? RentPopupType.promotion : ended?.Until <= now - ServerTime.Day ? RentPopupType.expired : RentPopupType.none,
        };
    }

    /// <summary>All loans as clients read them, also of kinds of which nothing is borrowed any more: clients keep what they aren't told.</summary>
    public Dictionary<string, Dictionary<string, long>> LoansOf(string pid)
    {
        var rented = items.Rented(pid);
        return Offer.assets.Keys.Union(rented.Keys).ToDictionary(kind => kind, kind => rented.GetValueOrDefault(kind, []));
    }
}
