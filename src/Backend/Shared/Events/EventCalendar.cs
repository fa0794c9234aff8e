using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Events;

/// <param name="EveryDays">0 for what comes only once.</param>
/// <param name="Xp">What games pay in experience while it runs, as a multiple.</param>
public sealed record PlannedEvent(string Name, string Token, string Info, string Picture, string Colour, int Priority, DateTimeOffset First, double Hours,
    double AnnouncedHours, double EveryDays = 0, int Xp = 1)
    : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (Hours <= 0 || Xp < 1 || EveryDays > 0 && EveryDays * 24 < Hours) throw new JsonException($"{Name} must end, and before it comes again");
    }

    /// <summary>The one that runs or comes next; null when there will be none.</summary>
    public (DateTimeOffset Start, DateTimeOffset End)? Next(DateTimeOffset now)
    {
        var (start, length) = (First, TimeSpan.FromHours(Hours));
        if (start + length <= now && EveryDays > 0) start += TimeSpan.FromDays(EveryDays) * Math.Ceiling((now - start - length) / TimeSpan.FromDays(EveryDays));
        if (start + length == now && EveryDays > 0) start += TimeSpan.FromDays(EveryDays);
        return start + length > now ? (start, start + length) : null;
    }
}

/// <summary>What happens by the calendar: Content/events.json.</summary>
[Service]
public sealed class EventCalendar(ContentFiles content)
{
    private sealed record Plan(PlannedEvent[] Events);

    private readonly Content<Plan> plan_ = content.Open<Plan>("events");

    /// <summary>What runs, or comes next.</summary>
    public IEnumerable<(PlannedEvent Event, DateTimeOffset Start, DateTimeOffset End)> At(DateTimeOffset now) =>
        from planned in plan_.Always.Events
        let next = planned.Next(now)
        where next != null
        select (planned, next.Value.Start, next.Value.End);
}
