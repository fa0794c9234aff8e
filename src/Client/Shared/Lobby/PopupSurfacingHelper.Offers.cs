namespace Duzu;

/// <summary>The moments at which an offer asks whether it may show itself.</summary>
public enum OfferPopupSource { USER_LOGIN, RECEIPT_FETCH }

/// <summary>What is remembered of one offer.</summary>
public sealed class OfferPopupRecord
{
    public long id;
    /// <summary>The number of logins in which the offer asked whether it may come, and the number of the last such login; -1 for none.</summary>
    public int sessionCount, lastSavedSessionCount = -1;
    public long lastSavedSeasonDate;
    /// <summary>How often the offer was shown.</summary>
    public int maxCount;
}

// Whether an offer may show itself.
public static partial class PopupSurfacingHelper
{
    /// <summary>How many whole days have passed since a moment, which is given in seconds since 1970.</summary>
    public static long dayPassed(long activateTime) => (Utils.SecondsNow() - activateTime) / TIME_IN_SECONDS.DAY;

    /// <summary>Whether an offer with a reason of its own may show itself: the server says how often.</summary>
    /// <param name="activateTime">Since when there is a reason, in seconds; another time begins anew.</param>
    /// <param name="frequency">How often it may; without one it never does.</param>
    /// <param name="source">The present moment.</param>
    /// <param name="eachSessionCount">How often it was asked in vain since it last showed itself.</param>
    /// <param name="offerType">The offer's name, "fto"; each counts for itself.</param>
    public static bool isPopupAllowed(long activateTime, PopupFrequency? frequency, OfferPopupSource source, ref int eachSessionCount, string offerType = "")
    {
        if (DuzuCache.LobbyVisitCount < 1) return false;
        var record = Records.Read<OfferPopupRecord>(DuzuCache.GetOfferPopupFreq(offerType));
        if (record.id != activateTime) record = new() { id = activateTime, lastSavedSeasonDate = Utils.SecondsNow() };
        var isAllowed = IsDue(record, frequency) && Counts(frequency, source, ref eachSessionCount);
        if (isAllowed) record.maxCount++;
        DuzuCache.SetOfferPopupFreq(Records.ToNode(record), offerType);
        return isAllowed;
    }

    private static bool IsDue(OfferPopupRecord record, PopupFrequency? frequency)
    {
        var (now, login) = (Utils.SecondsNow(), DuzuCache.LoginSessionCountOffer);
        var days = dayPassed(record.id);
        if (frequency != null && frequency.days != -1 && frequency.days < days) return false;
        if (record.lastSavedSessionCount != -1 && frequency?.eachDay > 0 && days % frequency.eachDay != 0) return false;
        if (frequency != null && frequency.session != -1 && record.sessionCount >= frequency.session) return false;
        if (record.lastSavedSessionCount != login)
        {
            var pause = record.lastSavedSessionCount == -1 ? 0 : dayPassed(record.lastSavedSeasonDate);
            if (pause > 0) record.sessionCount = 0;
            if (pause > 0 && frequency?.eachDay > 0 && pause % frequency.eachDay == 0) record.maxCount = 0;
            (record.lastSavedSessionCount, record.lastSavedSeasonDate) = (login, now);
            record.sessionCount++;
        }
        return frequency is not { maxCount: > 0 and var most } || record.maxCount < most;
    }

    private static bool Counts(PopupFrequency? frequency, OfferPopupSource source, ref int eachSessionCount)
    {
        if (frequency is { eachSession: 0 } && source == OfferPopupSource.USER_LOGIN) return false;
        if (frequency == null || frequency.eachSession > 0 && eachSessionCount < frequency.eachSession)
        {
            eachSessionCount++;
            return false;
        }
        eachSessionCount = 0;
        return true;
    }
}

public static partial class DuzuCache
{
    public static int LoginSessionCountOffer { get => loginSessionCountOffer_.Value; set => loginSessionCountOffer_.Value = value; }
    private static readonly CacheValue<int> loginSessionCountOffer_ = Number(PerPlayer("tw:t:loginSessionCountOffer", wasShared: true));
}
