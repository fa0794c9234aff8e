using System.Globalization;

namespace Duzu;

/// <summary>The events that get more points from a bet, and the streak that a win carries on.</summary>
internal sealed class BetEvents
{
    /// <summary>The names of events, in the order of the statistics.</summary>
    private static readonly string[] counted_ =
    [
        EventMultiplierEvents.RANKINGPOINTS, EventMultiplierEvents.COLLECTIONEVENT, EventMultiplierEvents.MINIEVENT, EventMultiplierEvents.GOLDPASS,
        EventMultiplierEvents.PUZZLE, EventMultiplierEvents.STREAK,
    ];

    private readonly bool isHighest_;

    public List<(string Event, float Multiplier, bool IsBoosted)> Applied { get; } = [];

    public BetEvents(RuleType rule, GameType gameType, BetTiers tiers, int tier) : this(rule, gameType, tiers.Bet(tier), tier, tiers.GetMaxBetIndex()) { }

    public BetEvents(RuleType rule, GameType gameType, long bet, int tier, int highest)
    {
        isHighest_ = tier == highest;
        foreach (var name in EventMultiplierEvents.All)
            if (EventsMultiplierController.Instance.TryGetAppliedMultiplier((int)rule, (int)gameType, name, bet, tier, highest,
                out var multiplier, out var isBoosted)
                && multiplier > 1)
                Applied.Add((name, multiplier, isBoosted));
            // A streak grows with each win that counts, whatever the bet.
            else if (name == EventMultiplierEvents.STREAK && EventsMultiplierController.Instance.IsCounted((int)rule, (int)gameType, name))
                Applied.Add((name, 1, false));
    }

    public void Count()
    {
        var events = counted_.SelectMany(name => Applied.Where(one => one.Event == name && one.Multiplier > 1)).ToList();
        TW.StatsController.CountV2("button", isHighest_ ? 1 : 0, "event_multiplier", "game_start",
            string.Join('_', events.Select(one => EventsMultiplierObject.CodeOf(one.Event))),
            string.Join('_', events.Select(one => one.Multiplier.ToString("0.##", CultureInfo.InvariantCulture))));
    }
}
