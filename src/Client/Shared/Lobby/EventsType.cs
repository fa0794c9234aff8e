namespace Duzu;

/// <summary>The kinds of events, by the names that the server and the statistics have for them.</summary>
public enum EventsType
{
    None = -1, Quest = 0, Collection = 1, MiniEvent = 2, EventHubChest = 3, Streak = 4, Coop = 5, RaceEvent = 6, Album = 7,
    DailyChallenge = 8, Puzzle = 9,
}

public static class EventsTypes
{
    /// <summary>The kinds by the names of entries, of which an event can have several, such as "quest_locked".</summary>
    private static readonly (string Entry, EventsType Type)[] entries_ =
    [
        ("quest", EventsType.Quest), ("collection_event", EventsType.Collection), ("mini_event", EventsType.MiniEvent),
        ("event_hub_chest", EventsType.EventHubChest), ("win_streak", EventsType.Streak),
        ("coop", EventsType.Coop), ("race_event", EventsType.RaceEvent), ("album", EventsType.Album), ("daily_challenge", EventsType.DailyChallenge),
        ("puzzle", EventsType.Puzzle),
    ];

    public static EventsType Of(string entry) =>
        entries_.Where(known => entry.StartsWith(known.Entry, StringComparison.Ordinal)).Select(known => known.Type).DefaultIfEmpty(EventsType.None).First();
}
