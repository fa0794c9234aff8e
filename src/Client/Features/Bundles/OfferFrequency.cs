using System.Globalization;
using Engine;

namespace Duzu;

/// <summary>When an offer asks whether it may show itself.</summary>
public enum OfferPopupSource { USER_LOGIN, RECEIPT_FETCH }

/// <summary>How often offers have shown themselves, as this device remembers it.</summary>
public static class OfferFrequency
{
    private const string Key = "tw:t:offer_popup_freq", Today = Key + "_bundlePopup", LastShown = "lastShownTime";
    private const long Day = 86_400;

    /// <summary>Since the player came.</summary>
    private static readonly PerSession<HashSet<string>> now_ = new(() => []);

    private static DuzuCacheReaderWriter Cache => DuzuCacheReaderWriter.Instance;
    private static long DayOf(long seconds) => seconds / Day;

    private static JSONNode Shown
    {
        get
        {
            var shown = JSONNode.ParseOrNone(Cache.GetStringFromCache(Today));
            if (shown.IsObject && DayOf(shown[LastShown].Long) == DayOf(Utils.SecondsNow())) return shown;
            shown = JSONNode.Object();
            shown[LastShown] = Utils.SecondsNow();
            return shown;
        }
    }

    public static int CountToday(string id) => Shown[id].Int;
    public static bool IsNew(string id) => CountToday(id) == 0;
    public static bool IsNewSinceLogin(string id) => !now_.Value.Contains(id);

    public static void Mark(string id)
    {
        var shown = Shown;
        shown[id] = shown[id].Int + 1;
        Cache.SaveStringToCache(Today, shown.ToString());
        now_.Value.Add(id);
    }

    /// <summary>For what has a reason of its own: the server says how often it may show itself.</summary>
    /// <param name="activateTime">Since when there is a reason, in seconds; another time begins anew.</param>
    /// <param name="frequency">Without one it never does.</param>
    /// <param name="source">When this is.</param>
    /// <param name="eachSessionCount">How often it was asked in vain since it last showed itself.</param>
    /// <param name="offerType">"fto"; each counts for itself.</param>
    public static bool IsPopupAllowed(long activateTime, PopupFrequency? frequency, OfferPopupSource source, ref int eachSessionCount, string offerType = "")
    {
        if (DuzuCache.LobbyVisitCount < 1) return false;
        var key = offerType.Length > 0 ? $"{Key}_{offerType}" : Key;
        var record = Records.Read<OfferPopupRecord>(JSONNode.ParseOrNone(Cache.GetStringFromCache(key)));
        if (record.id != activateTime) record = new() { id = activateTime, lastSavedSeasonDate = Utils.SecondsNow() };
        var isAllowed = frequency != null && IsDue(record, frequency) && Counts(frequency, source, ref eachSessionCount);
        if (isAllowed) record.maxCount++;
        Cache.SaveStringToCache(key, Records.Write(record));
        return isAllowed;
    }

    private static bool IsDue(OfferPopupRecord record, PopupFrequency frequency)
    {
        var (now, login) = (Utils.SecondsNow(), DuzuCache.LoginSessionCountOffer);
        var days = (now - record.id) / Day;
        if (frequency.days != -1 && frequency.days < days) return false;
        if (record.lastSavedSessionCount != -1 && frequency.eachDay > 0 && days % frequency.eachDay != 0) return false;
        if (frequency.session != -1 && record.sessionCount >= frequency.session) return false;
        if (record.lastSavedSessionCount != login)
        {
            var pause = record.lastSavedSessionCount == -1 ? 0 : (now - record.lastSavedSeasonDate) / Day;
            if (pause > 0) record.sessionCount = 0;
            if (pause > 0 && frequency.eachDay > 0 && pause % frequency.eachDay == 0) record.maxCount = 0;
            (record.lastSavedSessionCount, record.lastSavedSeasonDate) = (login, now);
            record.sessionCount++;
        }
        return frequency.maxCount <= 0 || record.maxCount < frequency.maxCount;
    }

    private static bool Counts(PopupFrequency frequency, OfferPopupSource source, ref int eachSessionCount)
    {
        if (frequency.eachSession == 0 && source == OfferPopupSource.USER_LOGIN) return false;
        if (frequency.eachSession > 0 && eachSessionCount < frequency.eachSession)
        {
            eachSessionCount++;
            return false;
        }
        eachSessionCount = 0;
        return true;
    }
}

/// <summary>What is remembered of one offer.</summary>
public sealed class OfferPopupRecord
{
    public long id;
    /// <summary>Logins in which it was asked for, and the last of them.</summary>
    public int sessionCount, lastSavedSessionCount = -1;
    public long lastSavedSeasonDate;
    /// <summary>How often it was shown.</summary>
    public int maxCount;
}

public static partial class DuzuCache
{
    public static int LoginSessionCountOffer { get => loginSessionCountOffer_.Value; set => loginSessionCountOffer_.Value = value; }
    private static readonly CacheValue<int> loginSessionCountOffer_ = Number("tw:t:loginSessionCountOffer");

    /// <summary>The offer that came last, on whatever day: the next time it's another one's turn.</summary>
    public static string LastShownIapPopup { get => lastShownIapPopup_.Value; set => lastShownIapPopup_.Value = value; }
    private static readonly CacheValue<string> lastShownIapPopup_ = Text(PerPlayer("tw:t:iap_last_popup_"));

    /// <summary>The bundle to choose from that the player has had before their eyes.</summary>
    public static string CustomBundleInteractedId { get => customBundleInteractedId_.Value; set => customBundleInteractedId_.Value = value; }
    private static readonly CacheValue<string> customBundleInteractedId_ = Text(PerPlayer("tw:t:custom_bundle_interacted_id"));
}
