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
        if (Order.Length == 0) throw new JsonException("There is an event to come");
        if (Order.Any(id => id.Length == 0 || !id.All(char.IsAsciiLetterOrDigit))) throw new JsonException("The names of events have letters and digits only");
    }

    /// <summary>So long before, players can be in one already.</summary>
    protected virtual double OpenBefore => 0;
    internal Schedule Schedule => new(When, Order, OpenBefore);
}

/// <summary>The events of a kind, with a file for each.</summary>
internal sealed class LiveSeasons<TPlan>(LiveOps ops, string rules) where TPlan : class
{
    private readonly Rotation<TPlan> plans_ = new(ops.Content, ops.Database, rules);

    private static LiveSeason Describe(Turn<string> turn) => new(turn.Value, turn.Number, turn.From, turn.Until);

    /// <summary>The one that runs or, between two, the next one; null when none comes any more.</summary>
    public LiveSeason? At(LiveRules rules, DateTimeOffset time) => plans_.At(rules.Schedule, time) is { } turn ? Describe(turn) : null;
    public LiveSeason Find(LiveRules rules, int number) => Describe(plans_.Find(rules.Schedule, number));
    public TPlan PlanOf(LiveSeason season) => plans_.Open(season.Id);

    /// <summary>As the player was told it last while it ran: its file may have been changed for the next time.</summary>
    public TPlan PlanFor(string pid, LiveSeason season) => plans_.Told(season.Id).For(pid, season.Until);
    public void Tell(string pid, LiveSeason season) => plans_.Told(season.Id).Tell(pid);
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
