/*
 * Each tracked event leaves a time and a mark in two sets, one for the session and one for the
 * game. Conditions are answered from these: the week by comparing times, the others by looking for
 * the mark. Whoever starts a session or a game must call the matching OnNew method, as nothing
 * here clears the sets by itself.
 */
namespace Duzu;

public enum EventCondition { SameWeek, SameSession, SameGame }

/// <summary>Remembers when things last happened, so that they're shown once a week, a session or a game.</summary>
public sealed class EventTracker
{
    private readonly Dictionary<string, DateTime> eventOccuredTime = [];
    private readonly HashSet<string> eventOccuredInSession = [];
    private readonly HashSet<string> eventOccuredInGame = [];

    public static EventTracker Instance { get; } = new();

    private static DateTime Now => Clock.UtcNow.ToLocalTime();
    /// <summary>
    /// With the player's id in the key, players who share a device have times of their own.
    /// </summary>
    private static string Key(string eventId) => $"{CacheKeys.EVENT_TRACKER_TIME_PREFIX}_{DuzuCache.Pid}_{eventId}";

    public void TrackEvent(string eventId, bool saveAcrossLaunch)
    {
        eventOccuredTime[Key(eventId)] = Now;
        // Without this the time is known only until the process ends.
        if (saveAcrossLaunch) DuzuCacheReaderWriter.Instance.SaveDateTime(Key(eventId), Now);
        eventOccuredInGame.Add(eventId);
        eventOccuredInSession.Add(eventId);
    }

    /// <summary>Whether all conditions are as given: true for one that must hold, false for one that must not.</summary>
    public bool LastEventPasssCondition(string eventId, IReadOnlyDictionary<EventCondition, bool> conditions) =>
        conditions.All(condition => Holds(eventId, condition.Key) == condition.Value);

    private bool Holds(string eventId, EventCondition condition) => condition switch
    {
        EventCondition.SameWeek => (Now - LastTime(eventId)).TotalSeconds < TIME_IN_SECONDS.WEEK,
        EventCondition.SameSession => eventOccuredInSession.Contains(eventId),
        EventCondition.SameGame => eventOccuredInGame.Contains(eventId),
        _ => throw new ArgumentException("Invalid condition type"),
    };

    /// <summary>
    /// Memory comes first, as it also has events that weren't saved. For an unknown event the
    /// default is the year 1, so SameWeek doesn't hold.
    /// </summary>
    private DateTime LastTime(string eventId) =>
        eventOccuredTime.TryGetValue(Key(eventId), out var time) ? time : DuzuCacheReaderWriter.Instance.GetDateTimeFromCache(Key(eventId), default);

    public void OnNewSesssion() => eventOccuredInSession.Clear();
    public void OnNewGame() => eventOccuredInGame.Clear();
}
