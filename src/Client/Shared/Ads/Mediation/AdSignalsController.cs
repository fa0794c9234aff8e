/*
 * Passes impressions, clicks and revenue of ads to the signals controller, which stores and sends
 * them, and decides when sending is tried. A login or the start of the ads SDK tries at once, and
 * a routine takes over if that fails. A recorded event only sets the dirty flag and leaves the
 * sending to the routine, which waits first, so that a burst goes out together. Both ways share
 * the flag, the count of failed tries and the routine.
 */
using System.Collections;

namespace Duzu;

/// <param name="FormatKey">"rewarded", "interstitial" or "banner".</param>
/// <param name="AdFormat">As the service calls it.</param>
/// <param name="Revenue">In dollars.</param>
public sealed record AdSignalEvent(string FormatKey, string AdUnitId, string NetworkName, string AdFormat, double Revenue);

/// <summary>
/// Tells one ad network which of its ads do well, where the server has switched that on for the player. While the network's program can't take the news,
/// it's told again a few times.
/// </summary>
public sealed class AdSignalsController : AbstractController<AdSignalsController>
{
    private const double DedupeWindowSeconds = 2;
    private const float FlushIntervalSeconds = 5, SdkNotReadyRetrySeconds = 2;
    private const int MaxBlockedFlushAttempts = 8;

    private readonly Dictionary<string, DateTime> lastImpressionUtcByAdUnit_ = [], lastClickUtcByAdUnit_ = [];
    private Routine? flushRoutine_;
    private bool signalsDirty_, waitingForSdk_;
    private int blockedFlushAttempts_;

    private static InMobiPublisherSignalsController Signals => InMobiPublisherSignalsController.Instance;
    private static bool IsSignalCollectionEnabled() => DuzuCache.IsUserEligibleForInmobiAds;

    public void OnAdsSdkInitialized()
    {
        if (IsSignalCollectionEnabled()) FlushSignals();
    }

    public void OnUserLogin()
    {
        if (!IsSignalCollectionEnabled()) return;
        // Forgets the text last sent, so that the signals go out again even if nothing has
        // changed.
        Signals.ResetSendState();
        FlushSignals();
    }

    public void RecordWaterfallNetworks(IReadOnlyList<string> networkNames)
    {
        if (IsSignalCollectionEnabled()) Signals.RecordWaterfallNetworks(networkNames);
    }

    public void RecordImpression(AdSignalEvent adEvent) => Record(adEvent, lastImpressionUtcByAdUnit_, Signals.RecordImpression);
    public void RecordClick(AdSignalEvent adEvent) => Record(adEvent, lastClickUtcByAdUnit_, click => Signals.RecordClick(click.FormatKey));

    private void Record(AdSignalEvent adEvent, Dictionary<string, DateTime> last, Action<AdSignalEvent> record)
    {
        // Events without a unit id share one window for their format.
        if (!IsSignalCollectionEnabled() || IsDuplicate(last, adEvent.AdUnitId.Length > 0 ? adEvent.AdUnitId : adEvent.FormatKey)) return;
        record(adEvent);
        MarkSignalsDirty();
    }

    /// <summary>
    /// Only an event that counts renews the time, so repeats can't stretch the window: of three at
    /// 0, 1.5 and 2.5 seconds, the first and third count.
    /// </summary>
    private static bool IsDuplicate(Dictionary<string, DateTime> last, string key)
    {
        if (last.TryGetValue(key, out var before) && (Clock.UtcNow - before).TotalSeconds < DedupeWindowSeconds) return true;
        last[key] = Clock.UtcNow;
        return false;
    }

    /// <summary>
    /// Moves to the main thread before any counts are touched. No duplicate check applies here.
    /// </summary>
    public static void RecordRevenuePaidFromAnyThread(AdSignalEvent adEvent)
    {
        if (IsSignalCollectionEnabled() && adEvent.Revenue > 0) TW.TWSDK.Instance.EnqueueOnMainThread(() => Instance.RecordRevenuePaid(adEvent));
    }

    private void RecordRevenuePaid(AdSignalEvent adEvent)
    {
        Signals.RecordRevenue(adEvent.FormatKey, adEvent.Revenue);
        Signals.RecordBid(adEvent);
        MarkSignalsDirty();
    }

    /// <summary>
    /// Fresh news restores all eight tries, even after earlier ones have run out.
    /// </summary>
    private void MarkSignalsDirty()
    {
        (blockedFlushAttempts_, signalsDirty_) = (0, true);
        EnsureFlushRoutine();
    }

    private void FlushSignals()
    {
        signalsDirty_ = true;
        if (!TryFlush()) EnsureFlushRoutine();
    }

    private bool TryFlush()
    {
        // A failure leaves the dirty flag as it was, which keeps the routine going, now with the
        // shorter wait.
        var isSent = Signals.TrySendSignals();
        (blockedFlushAttempts_, waitingForSdk_, signalsDirty_) = isSent ? (0, false, false) : (blockedFlushAttempts_ + 1, true, signalsDirty_);
        return isSent;
    }

    private void EnsureFlushRoutine()
    {
        // A routine that still runs is left alone, as it sees the new flag on its next turn.
        if (flushRoutine_ is not { IsDone: false } && blockedFlushAttempts_ < MaxBlockedFlushAttempts) flushRoutine_ = StartRoutine(FlushSignalsRoutine());
    }

    private IEnumerator FlushSignalsRoutine()
    {
        // If each try fails after a first event, the waits are 5 seconds once and 2 seconds seven
        // times, so the loop ends after about 19 seconds.
        while (signalsDirty_ && blockedFlushAttempts_ < MaxBlockedFlushAttempts)
        {
            yield return Wait.Seconds(waitingForSdk_ ? SdkNotReadyRetrySeconds : FlushIntervalSeconds);
            TryFlush();
        }
    }
}
