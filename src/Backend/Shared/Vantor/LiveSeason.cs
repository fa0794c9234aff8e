using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Vantor;

/// <summary>When the events of a kind run, one after the other. The rules of each kind add their own values to these.</summary>
/// <param name="Games">The number of games from which on players take part.</param>
/// <param name="Order">The plans' files, whose names are the events' ids; after the last one the first comes again.</param>
public abstract record LiveRules(Recurring When, int Games, string[] Order) : IJsonOnDeserialized
{
    public virtual void OnDeserialized()
    {
        if (Order.Length == 0) throw new JsonException("There is an event to come");
        if (!Order.All(IsName)) throw new JsonException("The names of events have letters and digits only");
    }

    private static bool IsName(string id) => id.Length > 0 && id.All(char.IsAsciiLetterOrDigit);

    /// <summary>Refuses names of an event's parts that aren't unique, or have other signs than letters and digits: clients find the parts by them.</summary>
    public static void CheckPages(IEnumerable<string> pages)
    {
        if (pages.GroupBy(id => id).Any(page => page.Count() > 1 || !IsName(page.Key)))
            throw new JsonException("Each page has a name of its own, of letters and digits only");
    }

    /// <summary>The hours before an event in which players can be in it already.</summary>
    protected virtual double OpenBefore => 0;
    internal Schedule Schedule => new(When, Order, OpenBefore);
}

/// <summary>The events of a kind, with a file for each.</summary>
internal sealed class LiveSeasons<TPlan>(LiveOps ops, string rules) where TPlan : class
{
    private readonly Rotation<TPlan> plans_ = new(ops.Content, ops.Database, rules);

    /// <summary>The event that runs or, between two, the next one; null when none comes any more.</summary>
    public LiveSeason? At(LiveRules rules, DateTimeOffset time) => plans_.At(rules.Schedule, time) is { } turn ? new(turn) : null;
    public LiveSeason Find(LiveRules rules, int number) => new(plans_.Find(rules.Schedule, number, ServerTime.Now));
    public TPlan PlanOf(LiveSeason season) => plans_.Open(season.Turn).Value;
}

/// <summary>One time that an event runs.</summary>
public sealed record LiveSeason(Turn<string> Turn)
{
    public string Id => Turn.Value;
    /// <summary>The event's number, counted from 1, also when the same one comes again.</summary>
    public int Number => Turn.Number;
    public DateTimeOffset From => Turn.From;
    public DateTimeOffset Until => Turn.Until;
    public bool IsRunning => From <= ServerTime.Now && ServerTime.Now < Until;

    /// <summary>The key of the event's rewards.</summary>
    /// <param name="part">The part of the event; empty for the whole.</param>
    public string KeyOf(string part = "") => part.Length == 0 ? $"{Id}_{Number}" : $"{Id}-{part}_{Number}";
}
