namespace Duzu;

/// <summary>The kinds of event in the hub. The server and statistics know them by their names.</summary>
public enum EventsType
{
    None = -1, Quest, Collection, MiniEvent, EventHubChest, Streak, Coop, RaceEvent, Album, DailyChallenge, Puzzle,
}
