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

/// <summary>Of each kind one thing is lent for clips: in live operations it's called the LTV offer.</summary>
public sealed partial class InventoryController
{
    private readonly Dictionary<string, ClipLoan> ltvOffers_ = [];

    private void UpdateRentInventory(InventoryLogin login)
    {
        foreach (var (kind, dates) in login.ltvRent)
            if (dates.GetValueOrDefault("rented") is { Length: > 0 } id && DateOf(dates.GetValueOrDefault(kind + "_expiry")) is > 0 and var until) RentItemController.Instance.SetExpiry(kind, id, until);
        ltvOffers_.Clear();
        Offer(DICESTRING, login.ltvOffer.ltvDicePack, login.ltvOffer.futureLtvDicePack);
        Offer(FRAMESTRING, login.ltvOffer.ltvFramePack, login.ltvOffer.futureLtvFramePack);
        // Other kinds are told, too, but only pawns are lent so.
        foreach (var (id, pawn) in (login.newltvOffer.Pawn ?? []).Take(1))
            ltvOffers_[PAWNSTRING] = new(PAWNSTRING, id, pawn.MaxAdsCount, pawn.RentalTime, 0) { Watched = login.newltvAssetProgress.Pawn.GetValueOrDefault(id) };

        void Offer(string kind, LtvPack? now, LtvPack? next)
        {
            ClipLoan? Read(LtvPack? pack, ClipLoan? after = null) => pack is { assetId.Length: > 0, amount: > 0 } ? new(kind, pack.assetId, pack.amount, pack.RentalTime, DateOf(pack.offerExpiry)) { Next = after } : null;
            if (Read(now, Read(next)) is not { } loan) return;
            if (login.ltvAssetProgressLeft.GetValueOrDefault(kind, -1) is >= 0 and var left) loan.Watched = loan.Clips - left;
            ltvOffers_[kind] = loan;
        }
    }

    /// <summary>By the clock of this device; 0 for what is no date.</summary>
    private static long DateOf(string? text) => DateTimeOffset.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out var date) ? date.ToUnixTimeMilliseconds() - 1000L * DuzuCache.ServerSecondsAhead : 0;

    /// <summary>When an offer is over, the one that was announced takes its place.</summary>
    private ClipLoan? ResetLtvOfferAfterBreak(string kind)
    {
        var loan = ltvOffers_.GetValueOrDefault(kind);
        while (loan is { Until: > 0 } && loan.Until <= Utils.MillisecondsNow())
        {
            loan = loan.Next;
            if (loan == null) ltvOffers_.Remove(kind);
            else ltvOffers_[kind] = loan;
        }
        return loan;
    }

    public static string GetLtvAdsDescription(InventoryCardType type) => $"LTV_ADS_DISCRIPTION_{type}";

    /// <summary>For that text.</summary>
    internal static Dictionary<string, string> GetLtvArguments(InventoryCardInfo card, ClipLoan loan) =>
        new() { ["NUM"] = $"{loan.Clips}", ["NAME"] = LanguageManager.Instance.GetText(card.Item.Title), ["TIME"] = Utils.FormatOneTime(loan.Duration / 1000) };

    /// <summary>Something that is lent for clips now; null for anything else.</summary>
    public ClipLoan? LoanForClips(InventoryCardInfo card) =>
        ResetLtvOfferAfterBreak(card.Kind) is { } loan && loan.AssetId == card.assetId && !card.IsOwned && !RentItemController.Instance.AssetInRentPeriod(card.Kind, card.assetId) ? loan : null;

    /// <summary>The thing of a kind that is lent for clips now; null without one, or when the player has it.</summary>
    public InventoryCardInfo? GetLtvRentCard(InventoryCardType type) =>
        ResetLtvOfferAfterBreak(GetTypeString(type)) is { } loan && GetInventoryCardInfo(type, loan.AssetId) is { } card && LoanForClips(card) != null ? card : null;

    /// <summary>A clip for a loan was watched. The server counts, too.</summary>
    internal void DecreaseLtvProgressLeft(InventoryCardInfo card, ClipLoan loan)
    {
        CountClip(card, loan.Clips - ++loan.Watched);
        if (loan.Watched == loan.Clips)
        {
            TW.StatsController.CountV2("ads", 1, "inventory_of_the_day", card.Kind, "unlocked", "", card.assetId);
            AddAssetsToRent(card, loan.Duration);
        }
        RearrangeOrders();
    }

    /// <summary>A clip for a thing that costs clips.</summary>
    internal void DecreaseProgressLeft(InventoryCardInfo card)
    {
        ClipsLeft--;
        var left = Of(ProgressLeft, card.Kind)[card.assetId] = Of(ProgressLeft, card.Kind).GetValueOrDefault(card.assetId, card.MaxFragments) - 1;
        CountClip(card, left);
        if (left == 0)
        {
            AddAssetsToInventory(card.Kind, card.assetId);
            if (card.type == InventoryCardType.EMOJIPACK) UpdateEmojiDeckForAdUnlock(card.assetId);
            ShowCongratulations(card);
        }
        RearrangeOrders();
    }

    /// <summary>New emojis are at hand at once, where there is room.</summary>
    private void UpdateEmojiDeckForAdUnlock(string pack) =>
        PlayerEmojiDeck = [.. PlayerEmojiDeck, .. getEmojiPackInfo(pack)!.emojis.Except(PlayerEmojiDeck).Take(Math.Max(0, emojiDeckSlotCount - PlayerEmojiDeck.Count))];

    private static void CountClip(InventoryCardInfo card, int left) => TW.StatsController.CountV2("events", left, "ads_count", "client", card.Kind, card.assetId, card.Item.viewName);
}
