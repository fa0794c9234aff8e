using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Inventory;

public sealed class ItemClipsState : PlayerState
{
    /// <summary>The day to which <see cref="watched"/> belongs, counted from 1970.</summary>
    public long day;
    public int watched;
    /// <summary>The clips watched for what is lent, by kind.</summary>
    public Dictionary<string, Loan> loans = [];
    /// <summary>How many things were lent for clips in all, by kind.</summary>
    public Dictionary<string, int> lent = [];

    public sealed class Loan
    {
        /// <summary>The number of the offer, since 1970.</summary>
        public long offer;
        public int watched;
        /// <summary>Whether the offer has lent its thing, which it does once.</summary>
        public bool isLent;
    }
}

/// <summary>Gives and lends things for clips instead of money: whoever is patient pays nothing.</summary>
[Service]
public sealed class ItemClips(Items items, Rentals rentals, Grants grants, PlayerStates states, ContentFiles content, Database database)
{
    /// <summary>The places where clips are shown, by name, with the kind that they lend.</summary>
    private static readonly Dictionary<string, string> placements_ = new() { ["DiceRent"] = "dice", ["FrameRent"] = "frame", ["PawnRent"] = "pawn" };
    private const string ForThings = "duzu_collectable_ads", Dice = "dice", Frame = "frame", Pawn = "pawn";

    private sealed record Offer(int Clips, int Hours, int OfferHours);

    private sealed record Clips(int PerDay, Dictionary<string, Offer> Loans) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            ArgumentOutOfRangeException.ThrowIfNegative(PerDay);
            if (Loans.Any(loan => !placements_.ContainsValue(loan.Key) || loan.Value.Clips <= 0 || loan.Value.Hours <= 0 || loan.Value.OfferHours <= 0))
                throw new JsonException("Dice, frames and pawns are lent for some clips, for some hours");
        }
    }

    private readonly Content<Clips> clips_ = content.Open<Clips>("itemClips");
    private readonly Dictionary<string, Turns> turns_ = placements_.Values.ToDictionary(kind => kind, kind => new Turns(database, $"loan of {kind}"));

    private ItemClipsState Today(string pid)
    {
        var (state, today) = (states.Read<ItemClipsState>(pid), ServerTime.Today);
        if (state.day != today) (state.day, state.watched) = (today, 0);
        return state;
    }

    /// <summary>Counts a clip for the thing that it pays for. False for clips that pay for something else.</summary>
    public bool Watch(ApiCall call, string placement, IReadOnlyDictionary<string, string> parameters)
    {
        var isForLoan = placements_.TryGetValue(placement, out var lent);
        if (!isForLoan && placement != ForThings) return false;
        var item = Catalogue.Shipped.Find(lent ?? parameters.GetValueOrDefault("AssetType", ""), parameters.GetValueOrDefault("packId", ""))
            ?? throw new ApiException(ReturnCode.BadParams, "There is no such thing");
        if (isForLoan) WatchForLoan(call.Pid, item);
        else Watch(call.Pid, item);
        return true;
    }

    /// <summary>Counts a clip towards a thing, which the last clip brings. The client counts along, and shows it.</summary>
    private void Watch(string pid, Item item)
    {
        var price = items.Prices.For(pid)(item);
        if (price.purchaseWithNew != PurchaseType.ADS || items.Has(pid, item)) throw new ApiException(ReturnCode.Error, "ITEM_NOT_FOR_SALE");
        var state = Today(pid);
        if (state.watched >= clips_.Always.PerDay) throw new ApiException(ReturnCode.Error, "VIDEO_OVER_TEXT");
        state.watched++;
        states.Save(state);
        items.AddFragments(pid, item, 1);
        if (items.TakeFragments(pid, item, price.amount)) grants.Give(pid, "clips", ItemReward.Of(item));
    }

    private void WatchForLoan(string pid, Item item)
    {
        if (!clips_.Always.Loans.TryGetValue(item.Kind, out var offer) || Lent(item.Kind, offer) is not var (lent, turn) || lent != item
            || items.Has(pid, item) || IsLent(pid, item))
            throw new ApiException(ReturnCode.Error, "OFFER_IS_OVER");
        var (state, number) = (Today(pid), turn.Number - 1);
        if (!state.loans.TryGetValue(item.Kind, out var loan) || loan.offer != number) state.loans[item.Kind] = loan = new() { offer = number };
        if (loan.isLent) throw new ApiException(ReturnCode.Error, "OFFER_IS_OVER");
        loan.watched++;
        // It may cost fewer than were watched by now.
        loan.isLent = loan.watched >= offer.Clips;
        if (loan.isLent) state.lent[item.Kind] = state.lent.GetValueOrDefault(item.Kind) + 1;
        states.Save(state);
        if (loan.isLent) items.Rent(pid, item, offer.Hours * ServerTime.Hour, RentSource.LTV);
    }

    private bool IsLent(string pid, Item item) => items.Rented(pid).GetValueOrDefault(item.Kind)?.ContainsKey(item.Id) == true;

    /// <summary>The thing of a kind that is lent for clips now, or next, and its turn. It stays the same when the player buys it meanwhile.</summary>
    private (Item Item, Turn<string> Turn)? Lent(string kind, Offer offer, bool isNext = false)
    {
        if (rentals.All.Where(item => item.Kind == kind).Select(item => item.Id).ToArray() is not { Length: > 0 } all) return null;
        var plan = new Schedule(DateTimeOffset.UnixEpoch, offer.OfferHours, offer.OfferHours / 24d, all);
        var turn = isNext ? turns_[kind].Next(plan, ServerTime.Now)!.Value : turns_[kind].Last(plan, ServerTime.Now);
        return Catalogue.Shipped.Find(kind, turn.Value) is { } item ? (item, turn) : null;
    }

    /// <summary>Tells what the player can have for clips, and how many are still to be watched.</summary>
    public void AddClips(string pid, OwnedItems told)
    {
        var (state, has, clips) = (Today(pid), items.Having(pid), clips_.Always);
        told.clipsLeft = Math.Max(0, clips.PerDay - state.watched);
        var (packs, pawns, missing, progress) = (new LtvOffer(), new UserLTVConfig(), new Dictionary<string, int>(), new LTVProgressMeta());
        (told.ltvOffer, told.newltvOffer, told.ltvAssetProgressLeft, told.newltvAssetProgress) = (packs, pawns, missing, progress);
        foreach (var (kind, offer) in clips.Loans)
        {
            if (Lent(kind, offer) is not var (item, turn) || has(item) || IsLent(pid, item)) continue;
            var loan = state.loans.GetValueOrDefault(kind) is { } known && known.offer == turn.Number - 1 ? known : new();
            if (loan.isLent) continue;
            var watched = Math.Min(loan.watched, offer.Clips - 1);
            if (kind == Pawn)
            {
                pawns.Pawn = new()
                {
                    [item.Id] = new()
                    {
                        MaxAdsCount = offer.Clips, PackId = item.Id, Rarity = item.Rarity, RentalTime = offer.Hours * ServerTime.Hour,
                    }
                };
                progress.Pawn = new() { [item.Id] = watched };
                continue;
            }
            LtvPack? Pack(bool isNext) => Lent(kind, offer, isNext) is var (lent, when) && !has(lent) ? new()
            {
                viewName = lent.Id, assetId = lent.Id, amount = offer.Clips, RentalTime = offer.Hours * ServerTime.Hour,
                offerExpiry = when.Until.UtcDateTime.ToString("yyyy-MM-ddTHH:mm:ssZ", CultureInfo.InvariantCulture),
            } : null;
            if (kind == Dice) (packs.ltvDicePack, packs.futureLtvDicePack) = (Pack(isNext: false), Pack(isNext: true));
            if (kind == Frame) (packs.ltvFramePack, packs.futureLtvFramePack) = (Pack(isNext: false), Pack(isNext: true));
            missing[kind] = watched == 0 ? -1 : offer.Clips - watched;
        }
    }
}
