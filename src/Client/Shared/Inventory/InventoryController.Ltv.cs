using System.Globalization;

namespace Duzu;

/// <summary>A thing that is lent for clips now.</summary>
/// <param name="Clips">The number of clips that it takes.</param>
/// <param name="Watched">The number of clips that were watched.</param>
/// <param name="Duration">For how long it's lent, in milliseconds.</param>
/// <param name="Until">When the offer ends, in milliseconds since 1970; 0 when nobody has said.</param>
public sealed record ClipLoan(int Clips, int Watched, long Duration, long Until);

/// <summary>In live operations things that are lent for clips are called LTV offers: a die, a frame, and some pawns.</summary>
public sealed partial class InventoryController
{
    /// <summary>The die and the frame that are lent for clips now, and those that come next.</summary>
    private LtvPack? LtvDiceConfig, LtvFrameConfig, FutureLtvDiceConfig, FutureLtvFrameConfig;
    /// <summary>When the offer of each kind ends, or the pause before the next one: milliseconds since 1970.</summary>
    private readonly Dictionary<string, long> offerEnds_ = [];
    /// <summary>How many clips the offered die and frame still take, by kind; -1 before the first was watched.</summary>
    private Dictionary<string, int> LtvProgressLeft { get; set; } = [];
    /// <summary>The pawns that are lent for clips. Servers name other kinds here, too, which aren't lent in this way.</summary>
    private UserLTVConfig newLtvConfig = new();
    private LTVProgressMeta newltvAssetProgress = new();

    /// <summary>What clips have lent, by kind, and until when: the server's list of other loans doesn't have it.</summary>
    private readonly Dictionary<string, (string Id, long Until)> lentForClips_ = [];

    private void UpdateRentInventory(InventoryLogin login)
    {
        foreach (var (kind, dates) in login.ltvRent) offerEnds_[kind] = DateOf(dates.GetValueOrDefault(kind + "_offer_expiry"));
        foreach (var (kind, dates) in login.ltvRent)
            if (dates.GetValueOrDefault("rented") is { Length: > 0 } id && DateOf(dates.GetValueOrDefault(kind + "_expiry")) is > 0 and var until)
                lentForClips_[kind] = (id, until);
    }

    private void UpdateClips(OwnedItems owned)
    {
        ClipsLeft = owned.clipsLeft ?? ClipsLeft;
        if (owned.ltvOffer is { } offer)
            (LtvDiceConfig, FutureLtvDiceConfig, LtvFrameConfig, FutureLtvFrameConfig) =
                (offer.ltvDicePack, offer.futureLtvDicePack, offer.ltvFramePack, offer.futureLtvFramePack);
        (LtvProgressLeft, newLtvConfig, newltvAssetProgress) =
            (owned.ltvAssetProgressLeft ?? LtvProgressLeft, owned.newltvOffer ?? newLtvConfig, owned.newltvAssetProgress ?? newltvAssetProgress);
    }

    private void KeepLentForClips()
    {
        foreach (var (kind, (id, until)) in lentForClips_)
            if (until > RentItemController.Instance.getAssetExpiryTime(kind, id)) RentItemController.Instance.SetExpiry(kind, id, until);
    }

    /// <summary>A date of the server's by this device's clock, in milliseconds since 1970; 0 for what is no date.</summary>
    private static long DateOf(string? text) =>
        DateTimeOffset.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out var date)
            ? date.ToUnixTimeMilliseconds() - 1000L * DuzuCache.ServerSecondsAhead
            : 0;

    /// <summary>
    /// The die or frame that is lent for clips now; null without one. When an offer or the pause after it is over, the announced one takes its place.
    /// </summary>
    private LtvPack? ResetLtvOfferAfterBreak(string kind)
    {
        static bool IsOver(LtvPack? pack) => pack != null && DateOf(pack.offerExpiry) is > 0 and var until && until <= Utils.MillisecondsNow();
        bool IsDue(string kind, LtvPack? pack, LtvPack? next) => IsOver(pack)
            || pack is not { assetId.Length: > 0 } && next != null
                && offerEnds_.GetValueOrDefault(kind) is > 0 and var until && until <= Utils.MillisecondsNow();
        if (IsDue(DICESTRING, LtvDiceConfig, FutureLtvDiceConfig)) ResetLtvOffer(DICESTRING, ref LtvDiceConfig, ref FutureLtvDiceConfig);
        if (IsDue(FRAMESTRING, LtvFrameConfig, FutureLtvFrameConfig)) ResetLtvOffer(FRAMESTRING, ref LtvFrameConfig, ref FutureLtvFrameConfig);
        var now = kind switch { DICESTRING => LtvDiceConfig, FRAMESTRING => LtvFrameConfig, _ => null };
        return now is { assetId.Length: > 0, amount: > 0 } && !IsOver(now) ? now : null;
    }

    private void ResetLtvOffer(string kind, ref LtvPack? now, ref LtvPack? next)
    {
        (now, next) = (next, null);
        LtvProgressLeft[kind] = -1;
    }

    private int GetLtvProgress(string kind, int needed) => LtvProgressLeft.GetValueOrDefault(kind, -1) is >= 0 and var left ? needed - left : 0;

    private int fetchNewLTVAdsProgress(string id) => newltvAssetProgress.Pawn.GetValueOrDefault(id);

    public static string GetLtvAdsDescription(InventoryCardType type) => $"LTV_ADS_DISCRIPTION_{type}";

    /// <summary>The values for the text on a loan.</summary>
    internal static Dictionary<string, string> GetLtvArguments(InventoryCardInfo card, ClipLoan loan) =>
        new() { ["NUM"] = $"{loan.Clips}", ["NAME"] = LanguageManager.Instance.GetText(card.Item.Title), ["TIME"] = Utils.FormatOneTime(loan.Duration / 1000) };

    /// <summary>How a thing is lent for clips now; null when it isn't, or when the player has it already.</summary>
    public ClipLoan? LoanForClips(InventoryCardInfo card)
    {
        if (card.IsOwned || RentItemController.Instance.AssetInRentPeriod(card.Kind, card.assetId)) return null;
        var loan = card.type == InventoryCardType.PAWN
            ? newLtvConfig.Pawn?.GetValueOrDefault(card.assetId) is { } pawn
                ? new ClipLoan(pawn.MaxAdsCount, fetchNewLTVAdsProgress(card.assetId), pawn.RentalTime, 0)
                : null
            : ResetLtvOfferAfterBreak(card.Kind) is { } pack && pack.assetId == card.assetId
                ? new ClipLoan(pack.amount, GetLtvProgress(card.Kind, pack.amount), pack.RentalTime, DateOf(pack.offerExpiry))
                : null;
        // Whoever has watched all the clips has had the loan.
        return loan != null && loan.Watched < loan.Clips ? loan : null;
    }

    /// <summary>The first thing of a kind that is lent for clips now; null when there is none that the player lacks.</summary>
    public InventoryCardInfo? GetLtvRentCard(InventoryCardType type)
    {
        var ids = type == InventoryCardType.PAWN ? newLtvConfig.Pawn?.Keys.ToArray() ?? [] : [ResetLtvOfferAfterBreak(GetTypeString(type))?.assetId ?? ""];
        return ids.Select(id => GetInventoryCardInfo(type, id)).OfType<InventoryCardInfo>().FirstOrDefault(card => LoanForClips(card) != null);
    }

    /// <summary>How many more clips a thing takes at this moment; its card may be older than the last clip.</summary>
    internal int ClipsMissing(InventoryCardInfo card, ClipLoan? loan) =>
        loan != null ? loan.Clips - loan.Watched : ProgressLeft.GetValueOrDefault(card.Kind)?.GetValueOrDefault(card.assetId) ?? 0;

    /// <summary>Counts a clip for a loan. The server counts, too.</summary>
    /// <param name="card">The thing that is lent.</param>
    /// <param name="loan">The loan, as it was before this clip.</param>
    /// <param name="askedAt"><see cref="Match.Here"/> when the player asked for the clip.</param>
    internal void DecreaseLtvProgressLeft(InventoryCardInfo card, ClipLoan loan, string? askedAt)
    {
        var left = loan.Clips - loan.Watched - 1;
        if (card.type == InventoryCardType.PAWN) newltvAssetProgress.Pawn[card.assetId] = loan.Watched + 1;
        else LtvProgressLeft[card.Kind] = left;
        CountClip(card, left);
        if (left == 0)
        {
            TW.StatsController.CountV2("ads", 1, "inventory_of_the_day", card.Kind, "unlocked", "", card.assetId);
            AddAssetsToRent(card, loan.Duration, askedAt);
            lentForClips_[card.Kind] = (card.assetId, Utils.MillisecondsNow() + loan.Duration);
        }
        RearrangeOrders();
    }

    /// <summary>Counts a clip for a thing that costs clips.</summary>
    internal void DecreaseProgressLeft(InventoryCardInfo card, string? askedAt)
    {
        ClipsLeft--;
        var left = Of(ProgressLeft, card.Kind)[card.assetId] = Of(ProgressLeft, card.Kind).GetValueOrDefault(card.assetId, card.MaxFragments) - 1;
        CountClip(card, left);
        if (left == 0)
        {
            AddAssetsToInventory(card.Kind, card.assetId);
            if (card.type == InventoryCardType.EMOJIPACK) UpdateEmojiDeckForAdUnlock(card.assetId);
            ShowCongratulations(card, askedAt);
        }
        RearrangeOrders();
    }

    /// <summary>Puts the emojis of a new pack into the deck at once, as far as there is room.</summary>
    private void UpdateEmojiDeckForAdUnlock(string pack) =>
        PlayerEmojiDeck = [.. PlayerEmojiDeck,
            .. getEmojiPackInfo(pack)!.emojis.Except(PlayerEmojiDeck).Take(Math.Max(0, emojiDeckSlotCount - PlayerEmojiDeck.Count))];

    private static void CountClip(InventoryCardInfo card, int left) =>
        TW.StatsController.CountV2("events", left, "ads_count", "client", card.Kind, card.assetId, card.Item.viewName);
}
