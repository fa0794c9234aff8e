using System.Globalization;

namespace Duzu;

/// <param name="Clips">That it takes.</param>
/// <param name="Duration">For how long it's lent, in milliseconds.</param>
/// <param name="Until">When the offer ends, in milliseconds since 1970; 0 when nobody has said.</param>
public sealed record ClipLoan(string Kind, string AssetId, int Clips, long Duration, long Until)
{
    public int Watched { get; set; }
    /// <summary>Comes after it.</summary>
    public ClipLoan? Next { get; init; }
}

/// <summary>What the player has for a while, and could have.</summary>
public sealed partial class InventoryController
{
    private readonly Dictionary<(string Kind, string Id), long> rentedUntil_ = [];
    private readonly Dictionary<string, ClipLoan> clipLoans_ = [];
    private Dictionary<string, string[]> rentable_ = [];

    public RentItemPackList Rentals { get; private set; } = new();

    /// <summary>0 for what isn't borrowed, or not any more. Emojis are borrowed alone or by the pack.</summary>
    public long RentalSecondsLeft(string kind, string id)
    {
        var until = rentedUntil_.GetValueOrDefault((kind, id));
        if (kind == EMOJISTRING) until = rentedUntil_.Where(loan => loan.Key.Kind == EMOJIPACKSTRING && ConfigurationController.Instance.EmojiPackConfiguration.EmojiPackList.GetValueOrDefault(loan.Key.Id)?.emojis.Contains(id) == true).Select(loan => loan.Value).Append(until).Max();
        return Math.Max(0, (until - Utils.MillisecondsNow() + 999) / 1000);
    }

    private void TakeRentals(InventoryLogin login)
    {
        Rentals = login.rentConfig.experiments.GetValueOrDefault($"{ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_INVENTORY_ON_RENT_LTV)}") ?? new();
        rentable_ = login.rentalableAssets;
        foreach (var (kind, dates) in login.ltvRent)
            if (dates.GetValueOrDefault("rented") is { Length: > 0 } id && DateOf(dates.GetValueOrDefault(kind + "_expiry")) is > 0 and var until) rentedUntil_[(kind, id)] = until;
        clipLoans_.Clear();
        Offer(DICESTRING, login.ltvOffer.ltvDicePack, login.ltvOffer.futureLtvDicePack);
        Offer(FRAMESTRING, login.ltvOffer.ltvFramePack, login.ltvOffer.futureLtvFramePack);
        foreach (var (id, pawn) in login.newltvOffer.GetValueOrDefault("Pawn", []).Take(1))
            clipLoans_[PAWNSTRING] = new(PAWNSTRING, id, pawn.MaxAdsCount, pawn.RentalTime, 0) { Watched = login.newltvAssetProgress.GetValueOrDefault("Pawn")?.GetValueOrDefault(id) ?? 0 };

        void Offer(string kind, LtvPack? now, LtvPack? next)
        {
            ClipLoan? Read(LtvPack? pack, ClipLoan? after = null) => pack is { assetId.Length: > 0, amount: > 0 } ? new(kind, pack.assetId, pack.amount, pack.RentalTime, DateOf(pack.offerExpiry)) { Next = after } : null;
            if (Read(now, Read(next)) is not { } loan) return;
            if (login.ltvAssetProgressLeft.GetValueOrDefault(kind, -1) is >= 0 and var left) loan.Watched = loan.Clips - left;
            clipLoans_[kind] = loan;
        }
    }

    /// <summary>By the clock of this device; 0 for what is no date.</summary>
    private static long DateOf(string? text) => DateTimeOffset.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out var date) ? date.ToUnixTimeMilliseconds() - 1000L * DuzuCache.ServerSecondsAhead : 0;

    /// <summary>Kinds that aren't named keep what there is.</summary>
    private void TakeRented(Dictionary<string, Dictionary<string, long>> rented)
    {
        foreach (var (kind, things) in rented)
        {
            foreach (var old in rentedUntil_.Keys.Where(loan => loan.Kind == kind).ToArray()) rentedUntil_.Remove(old);
            foreach (var (id, left) in things) rentedUntil_[(kind, id)] = Utils.MillisecondsNow() + left;
        }
        AwaitLoanEnd();
    }

    /// <summary>More time for what is borrowed already.</summary>
    private void Borrow(string kind, string id, long milliseconds)
    {
        rentedUntil_[(kind, id)] = Math.Max(Utils.MillisecondsNow(), rentedUntil_.GetValueOrDefault((kind, id))) + milliseconds;
        AwaitLoanEnd();
    }

    private void AwaitLoanEnd()
    {
        Cancel(nameof(OnLoanEnds));
        if (rentedUntil_.Values.Where(until => until > Utils.MillisecondsNow()).ToArray() is { Length: > 0 } ends) Schedule(OnLoanEnds, (ends.Min() - Utils.MillisecondsNow()) / 1000f + 1);
    }

    /// <summary>The player has their own thing again.</summary>
    private void OnLoanEnds()
    {
        AwaitLoanEnd();
        ShowUse();
        RearrangeOrders();
    }

    /// <summary>Something that is lent for clips now; null for anything else.</summary>
    public ClipLoan? LoanForClips(InventoryCardInfo card)
    {
        if (clipLoans_.GetValueOrDefault(card.Kind) is not { } loan) return null;
        while (loan is { Until: > 0 } && loan.Until <= Utils.MillisecondsNow())
        {
            if (loan.Next == null)
            {
                clipLoans_.Remove(card.Kind);
                return null;
            }
            clipLoans_[card.Kind] = loan = loan.Next;
        }
        return loan.AssetId == card.AssetId && !card.IsOwned && RentalSecondsLeft(card.Kind, card.AssetId) == 0 ? loan : null;
    }

    /// <summary>Null for what can't be borrowed, or needn't be.</summary>
    public ItemPrice? RentalPrice(InventoryCardInfo card) => card.IsOwned || !rentable_.GetValueOrDefault(card.Kind, []).Contains(card.AssetId) ? null
        : Rentals.Price(card.Kind, card.AssetId, UserController.GetCurrentUser()?.Level ?? 1);
}

public static partial class ExperimentNames
{
    /// <summary>Its variant picks what the store lends; from 2.</summary>
    public const string DUZU_INVENTORY_ON_RENT_LTV = "duzu_inventory_on_rent_ltv";
    /// <summary>From 2 players are told when a loan is over, also without that.</summary>
    public const string DUZU_PAWN_RENT = "duzu_pawn_rent";
}
