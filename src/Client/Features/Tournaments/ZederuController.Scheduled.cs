/*
 * Keeps the list of coming cups and decides whether this player hears of them. Login calls
 * TakeScheduled, which takes the list from the cache or, under a new version, from the answer, and
 * then starts CheckEventEligibility without waiting for it. That check asks about one cup after
 * another, remembers each answer on the device, and empties the list in memory if it finds no cup
 * open to the player. Readers go through UpcomingScheduledEvents, which drops cups as they open.
 */
using System.Globalization;

namespace Duzu;

// Cups that nobody can enter yet: the inbox announces them to who may, as the platform says.
public sealed partial class ZederuController
{
    /// <summary>
    /// Neither is empty, because an empty text in the cache means that there is no answer yet.
    /// </summary>
    private const string ZEDERU_ELIGIBILITY_CACHE_TRUE = "1", ZEDERU_ELIGIBILITY_CACHE_FALSE = "0";
    /// <summary>The platform's address, which DUZU_TOURNAMENTS names; empty for the stand-in in the back end.</summary>
    private static readonly string ZEDERU_API_SERVER_URL = Environment.GetEnvironmentVariable("DUZU_TOURNAMENTS") is { Length: > 0 } platform
        ? platform.TrimEnd('/')
        : "";

    /// <summary>
    /// Holds opened cups too, until the next login; the property below filters them out at each
    /// reading.
    /// </summary>
    private List<ZederuScheduledEventData> upcomingScheduledEvents = [];

    public IReadOnlyList<ZederuScheduledEventData> UpcomingScheduledEvents =>
        [.. upcomingScheduledEvents.Where(cup => cup.RegistrationStartTime > UserController.Instance.ServerNow)];

    /// <summary>
    /// Ends in the player's id, so players who share a device keep separate lists.
    /// </summary>
    private static string ScheduledKey => CacheKeys.ZEDERU_INBOX_SCHEDULED_EVENTS + DuzuCache.Pid;

    private static ZederuScheduledEventsCacheData LoadScheduledEventsFromCache() =>
        Records.Read<ZederuScheduledEventsCacheData>(JSONNode.ParseOrNone(DuzuCacheReaderWriter.Instance.GetStringFromCache(ScheduledKey, "")));

    private static void SaveScheduledEventsToCache(List<ZederuScheduledEventData> list, int version) =>
        DuzuCacheReaderWriter.Instance.SaveStringToCache(ScheduledKey,
            Records.Write(new ZederuScheduledEventsCacheData { ScheduledEvents = list, Version = version }));

    /// <summary>The version of the list of cups that is on this device.</summary>
    public static int KnownVersion => LoadScheduledEventsFromCache().Version;

    private void TakeScheduled(ScheduledTournaments? told)
    {
        if (told == null) return;
        var kept = LoadScheduledEventsFromCache();
        // An empty list is taken anew even under the same version, since it may never have been
        // filled.
        if (told.version != kept.Version || kept.ScheduledEvents.Count == 0)
        {
            // The cups come either as an array with the ids inside, or as an object whose keys are
            // the ids.
            kept = new()
            {
                Version = told.version,
                ScheduledEvents = [.. told.upcomingTournaments.IsArray
                    ? told.upcomingTournaments.Select(cup => Read(cup["id"].Text, cup))
                    : told.upcomingTournaments.Entries.Select(cup => Read(cup.Key, cup.Value))],
            };
            SaveScheduledEventsToCache(kept.ScheduledEvents, kept.Version);
        }
        // The cups can be seen from here on, while the check is still running.
        upcomingScheduledEvents = kept.ScheduledEvents;
        Log.Watch(CheckEventEligibility([.. UpcomingScheduledEvents.Select(cup => cup.EventId).Where(id => id.Length > 0)]));
    }

    /// <summary>
    /// A start that can't be read becomes 0, which lies in the past, so UpcomingScheduledEvents
    /// never shows that cup.
    /// </summary>
    private static ZederuScheduledEventData Read(string id, JSONNode cup) => new()
    {
        EventId = id, EventName = cup["name"].Text, RegistrationStartTime = Time(cup["date"]["from"]),
        RegistrationEndTime = Time(cup["date"]["to"]),
    };

    /// <summary>Reads a time: a number, also as text, or a date.</summary>
    private static long Time(JSONNode time) => long.TryParse(time.Text, out var number) ? number
        : DateTimeOffset.TryParse(time.Text, CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind, out var date) ? date.ToUnixTimeMilliseconds() : 0;

    private static string GetTenantName() => ConstantsDuzu.DEVELOPMENT_MODE == "dev" ? "tokkara-dev" : "tokkara";
    private static string GetZederuEligibilityCacheKey(string eventId, string userId) => $"{CacheKeys.ZEDERU_EVENT_ELIGIBILITY_PREFIX}_{eventId}_{userId}";

    private static bool TryGetCachedZederuEligibility(string eventId, string userId, out bool isEligible)
    {
        var kept = DuzuCacheReaderWriter.Instance.GetStringFromCache(GetZederuEligibilityCacheKey(eventId, userId), "");
        isEligible = kept == ZEDERU_ELIGIBILITY_CACHE_TRUE;
        // False means that nothing is kept; isEligible is then false as well, but says nothing
        // about the player.
        return kept.Length > 0;
    }

    private static void SaveZederuEligibilityToCache(string eventId, string userId, bool isEligible) =>
        DuzuCacheReaderWriter.Instance.SaveStringToCache(GetZederuEligibilityCacheKey(eventId, userId),
            isEligible ? ZEDERU_ELIGIBILITY_CACHE_TRUE : ZEDERU_ELIGIBILITY_CACHE_FALSE);

    /// <summary>Looks for a cup that the player may enter. When there is none, the player isn't told of any cup.</summary>
    private async Task CheckEventEligibility(string[] eventIds)
    {
        if (DuzuCache.Pid is not { Length: > 0 } pid) return;
        foreach (var id in eventIds)
        {
            // A kept "0" skips the request and moves on to the next cup. A failed request leaves
            // isEligible false but isn't saved, so a later check asks again.
            if (!TryGetCachedZederuEligibility(id, pid, out var isEligible) && await FetchZederuEligibilityAsync(id, pid) is { } answer)
                SaveZederuEligibilityToCache(id, pid, isEligible = answer);
            // One cup is enough: the whole list stays, including cups that were refused or not
            // asked about.
            if (isEligible) return;
        }
        // Another player may have logged in during the requests, and the list would then be
        // theirs.
        if (DuzuCache.Pid != pid) return;
        upcomingScheduledEvents = [];
        Changed.Tell();
    }

    /// <summary>
    /// Null means that no answer came, which the caller must keep apart from a refusal.
    /// </summary>
    private async Task<bool?> FetchZederuEligibilityAsync(string eventId, string userId)
    {
        var platform = ZEDERU_API_SERVER_URL.Length > 0 ? ZEDERU_API_SERVER_URL : UserApiController.Instance.getActiveApiUrl();
        // Once the cup has opened nobody has to be told that it will.
        var answer = await Server.Insist(() => UpcomingScheduledEvents.All(cup => cup.EventId != eventId)
            ? Task.FromResult(new ResponsePayload<ZederuEligibilityResponse>())
            : NetworkController.GetRequestAsync<ZederuEligibilityResponse>(
                $"{platform}/rosters/1.0/rosters/registration-eligibility/{Uri.EscapeDataString(eventId)}/{Uri.EscapeDataString(userId)}",
                new() { ["X-Origin"] = GetTenantName() }));
        if (answer is { Success: true, Payload.data: { } told }) return told.eligible;
        TWLogger.Log($"ZederuController::CheckEventEligibility - Request failed for eventId {eventId}: {answer.ErrorCode}");
        return null;
    }
}
