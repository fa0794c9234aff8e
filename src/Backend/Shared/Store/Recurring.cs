using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Store;

/// <summary>Something that lasts for a number of hours, and comes again after a number of days; with 0 days it comes only once.</summary>
public readonly record struct Recurring(DateTimeOffset Begins, double Hours, int EveryDays) : IJsonOnDeserialized
{
    void IJsonOnDeserialized.OnDeserialized()
    {
        if (Hours <= 0 || EveryDays > 0 && EveryDays * 24 < Hours) throw new JsonException("It ends before it comes again");
    }

    /// <summary>The number of the present time, counted from 0, and how much is left of it; null when it isn't on.</summary>
    public (int Time, TimeSpan Left)? At(DateTimeOffset now)
    {
        var (time, since) = (0, now - Begins);
        if (since < TimeSpan.Zero) return null;
        if (EveryDays > 0)
        {
            var every = TimeSpan.FromDays(EveryDays);
            (time, since) = ((int)(since / every), TimeSpan.FromTicks(since.Ticks % every.Ticks));
        }
        return TimeSpan.FromHours(Hours) - since is { Ticks: > 0 } left ? (time, left) : null;
    }
}
