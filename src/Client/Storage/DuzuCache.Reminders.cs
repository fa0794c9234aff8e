/*
 * Decides when a few popups and offers are due, from times and counts in the cache. The
 * first-launch and free-ads times are stored as the number from DateTime.ToBinary and read back
 * through FromBinary, while the fee popup rests on a count and a time in seconds that its setter
 * changes together.
 */
using System.Globalization;

namespace Duzu;

/// <summary>Popups that follow a rule of their own.</summary>
public static partial class DuzuCache
{
    private const int MostFeePopups = 3;

    /// <summary>When the game was first started; the first read sets it.</summary>
    public static DateTime RateUsFirstLaunch
    {
        get
        {
            // Tries the binary number first, then a written date in the current culture. If
            // neither fits, as with empty text, the present time is saved, so later reads return
            // that same moment.
            var text = Store.GetStringFromCache(RateUsKey);
            if (long.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var binary)) return FromBinary(binary);
            if (DateTime.TryParse(text, CultureInfo.CurrentCulture, out var date)) return date;
            TW.StatsController.CountV2("debug", 1, "date_parse_failed", text, "rate_us");
            var now = Clock.UtcNow;
            Store.SaveLong(RateUsKey, now.ToBinary());
            return now;
        }
        set
        {
            // The comparison runs the getter, which may itself save the present time before the
            // new value replaces it.
            if (RateUsFirstLaunch != value) Store.SaveLong(RateUsKey, value.ToBinary());
        }
    }
    private const string RateUsKey = "tw:t:user_rateus_firstTime";

    /// <summary>Start of the present window of free rewarded ads.</summary>
    public static DateTime FreeRewardedAdsLastMaxTime
    {
        // With nothing stored this gives the current time without saving it, so the result moves
        // on with each read until a value is set; text that isn't a number gives the default date.
        get => Store.GetStringFromCache(FreeAdsKey) is { Length: > 0 } text
            ? long.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var binary) ? FromBinary(binary) : default
            : LocalNow;
        set => Store.SaveLong(FreeAdsKey, value.ToBinary());
    }
    private const string FreeAdsKey = "duzu:free_ads_maxtime";

    private static DateTime FromBinary(long binary)
    {
        // A number outside the range of DateTime throws, and reads as the default date instead.
        try { return DateTime.FromBinary(binary); }
        catch (ArgumentException) { return default; }
    }

    /// <summary>At most three times, a day apart. Any set counts as a showing.</summary>
    public static bool CanShowMandatoryRakePopUp
    {
        get
        {
            var count = feePopupCount_.Value;
            // A count of 0 passes whatever the time; 1 or 2 needs a full day since the last
            // showing; 3 or more never passes.
            return count == 0 || count < MostFeePopups && Utils.SecondsNow() - feePopupTime_.Value >= TIME_IN_SECONDS.DAY;
        }
        set
        {
            feePopupTime_.Value = Utils.SecondsNow();
            feePopupCount_.Value++;
        }
    }
    private static readonly CacheValue<long> feePopupTime_ = Long("tw:t:lastMandatoryRakeShownTime");
    private static readonly CacheValue<int> feePopupCount_ = Number("tw:t:lastMandatoryRakeShownCount");
}
