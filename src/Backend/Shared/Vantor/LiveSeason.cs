using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Vantor;

/// <summary>When the events of a kind run, one after the other: the beginning of such a file in Content.</summary>
/// <param name="Games">For who has played so many.</param>
/// <param name="Order">The plans' files, whose names are the events' ids; after the last one the first comes again.</param>
public abstract record LiveRules(Recurring When, int Games, string[] Order) : IJsonOnDeserialized
{
    public virtual void OnDeserialized()
    {
        if (When.Hours <= 0 || When.EveryDays > 0 && When.EveryDays * 24 < When.Hours || Order.Length == 0)
            throw new JsonException("An event ends before the next one begins");
        if (Order.Any(id => id.Length == 0 || !id.All(char.IsAsciiLetterOrDigit))) throw new JsonException("The names of events have letters and digits only");
    }

    /// <param name="number">Counted from 1.</param>
    public LiveSeason Season(int number)
    {
        var from = When.Begins.AddDays(When.EveryDays * (number - 1));
        return new(Order[(number - 1) % Order.Length], number, from, from.AddHours(When.Hours));
    }

    /// <summary>The one that runs or, between two, the next one; null when none comes any more.</summary>
    public LiveSeason? At(DateTimeOffset now)
    {
        if (now < When.Begins) return Season(1);
        if (When.At(now) is { } running) return Season(running.Time + 1);
        return When.EveryDays > 0 ? Season((int)((now - When.Begins) / TimeSpan.FromDays(When.EveryDays)) + 2) : null;
    }
}

/// <summary>One time that an event runs.</summary>
/// <param name="Number">Counted from 1, also when the same event comes again.</param>
public sealed record LiveSeason(string Id, int Number, DateTimeOffset From, DateTimeOffset Until)
{
    public bool IsRunning => From <= ServerTime.Now && ServerTime.Now < Until;

    /// <summary>What rewards of it lie under.</summary>
    /// <param name="part">Of the event; empty for the whole.</param>
    public string KeyOf(string part = "") => part.Length == 0 ? $"{Id}_{Number}" : $"{Id}-{part}_{Number}";
}
