namespace Duzu;

/// <summary>An event whose points a bet can multiply.</summary>
public interface IEventMultiplierHandler
{
    /// <summary>Whether a booster of the event multiplies its points, too.</summary>
    bool CheckForDoubleUp(out float boosterMultiplier);
    /// <summary>Whether a game of this rule and kind of table earns points for the event now.</summary>
    bool CheckEventIsActive(int ruleType, int gameType);
    /// <summary>Whether the event uses the points that the server names for it at the end of a game.</summary>
    bool CountsPoints => true;
    /// <summary>The picture of the event's points; empty for the usual one.</summary>
    string Art => "";
    /// <summary>Adds the points that the bet has brought, once a game is over; for events that count points during games.</summary>
    void IncrementUpdate(int points) { }
}

/// <summary>
/// How much more points for events a higher bet earns. The server says it for every rule, table and event; an event takes part with
/// <see cref="RegisterHandlers"/>.
/// </summary>
public sealed class EventsMultiplierController : AbstractController<EventsMultiplierController>
{
    private readonly Dictionary<string, GameEventsConfig> eventBets = [];
    private readonly Dictionary<string, int> eventPriority = [];
    private readonly Dictionary<string, IEventMultiplierHandler> handlers = [];
    /// <summary>The events whose booster has been pointed out at the bets.</summary>
    public HashSet<string> eventDoubleAnimationRegisty { get; } = [];
    /// <summary>What has become of the present game's points, by event.</summary>
    private readonly Dictionary<string, EventsMultiplierMeta> results_ = [], featureMultipliers_ = [];

    private JsonConfigHandler<TKEventMultplierConfig> ConfigHandler { get; } =
        JsonConfigHandler<TKEventMultplierConfig>.CreateSingleton(new("event_multiplier"), new TKEventMultplierConfig.Parser());

    public bool isConfigLoadedAndFeatureActive => ExperimentController.Variant(ExperimentNames.DUZU_BET_AMOUNT_BELOW_START_V1) >= 2
        && ExperimentController.Variant(ExperimentNames.DUZU_EVENTS_MULTIPLIER) >= 2
        && ConfigHandler.Config != null;
    /// <summary>Whether there is an event that bets count for, though perhaps not at every table.</summary>
    public bool isMultiplierEnabled => isConfigLoadedAndFeatureActive && eventBets.Values.Any(table => table.Events.Keys.Any(handlers.ContainsKey));

    public void AddExtendedLoginParams(Dictionary<string, string> form) => form["eventsMultiplierConfigVersion"] = ConfigHandler.LastLoadedVersion();

    /// <param name="featureData">The part of a login; without a new configuration the last one is taken.</param>
    public void OnLogin(JSONNode featureData)
    {
        ConfigHandler.Take(featureData["config"].Count > 0 ? featureData : JSONNode.None);
        if (isConfigLoadedAndFeatureActive) DeserializeEventBets(ConfigHandler.Config!.data);
    }

    private void DeserializeEventBets(JSONNode data)
    {
        // What the new one doesn't name counts no more.
        eventBets.Clear();
        eventPriority.Clear();
        foreach (var (rule, tables) in data["config"].Entries)
            foreach (var (table, events) in tables.Entries) eventBets[$"{rule}_{table}"] = new(events);
        foreach (var (name, priority) in data["priority"].Entries) eventPriority[name] = priority.Int;
    }

    public string ArtOf(string eventName) => handlers.GetValueOrDefault(eventName)?.Art ?? "";

    public void OnGameStart()
    {
        results_.Clear();
        featureMultipliers_.Clear();
    }

    /// <summary>Stores the points that a game has brought, once it's over. Only the first record with points in it counts.</summary>
    public void ApplyEventMultiplierProgress(WinMeta? told)
    {
        if (IsMultiplierApplied) return;
        foreach (var (code, points) in told?.EventsMultiplierPacket ?? [])
            if ((EventMultiplierPacketClass.eventMapping.GetValueOrDefault(code) ?? code) is var name && EventMultiplierEvents.All.Contains(name)
                && handlers.GetValueOrDefault(name)?.CountsPoints != false)
                results_[name] = points;
        foreach (var (name, points) in results_) handlers.GetValueOrDefault(name)?.IncrementUpdate((int)points.mpVal);
    }

    private bool IsMultiplierApplied => results_.Count > 0;

    /// <summary>Live events, as servers name them at the end of a game, and as we do.</summary>
    private static readonly (string Name, string Address, string EventName)[] liveEvents_ =
    [
        (FEATURE_NAME.Streak, FEATURE_URI.Streak, EventMultiplierEvents.STREAK), (FEATURE_NAME.PUZZLE, FEATURE_URI.PUZZLE, EventMultiplierEvents.PUZZLE),
    ];

    /// <summary>Stores the factors by which live events count the game, and the points that they have got.</summary>
    public void UpdateMultipliersExtraData(WinMetaExtraDataPacket packet)
    {
        if (packet.RoomId != Match.Current?.RoomId) return;
        var told = packet.VantorActionResult ?? JSONNode.None;
        foreach (var (name, address, eventName) in liveEvents_)
            if (packet.FeatureMultipliers?.GetValueOrDefault(name) is { } factor
                && TryBuildVantorMultiplierMeta(factor, GainOf(told.Has(address) ? told[address] : told[name]), out var meta))
                featureMultipliers_[eventName] = meta;
    }

    private static bool TryBuildVantorMultiplierMeta(float factor, float points, out EventsMultiplierMeta meta)
    {
        var before = MathF.Floor(points / Math.Max(1, factor));
        meta = new() { initialValue = before, finalValue = points, Bet = new() { Factor = factor, Points = points - before } };
        return factor > 1 && points > 0;
    }

    /// <summary>The points that an event's data name as "DP", at any depth; 0 for none.</summary>
    private static float GainOf(JSONNode told) =>
        told.Has("DP") ? told["DP"].Float : told.Entries.Select(part => GainOf(part.Value)).FirstOrDefault(gain => gain > 0);

    /// <summary>The game's points, in the order in which the result shows them.</summary>
    public List<(string Event, EventsMultiplierMeta Points)> Results =>
        [.. from name in EventMultiplierEvents.All let points = results_.GetValueOrDefault(name) ?? featureMultipliers_.GetValueOrDefault(name)
            where points?.initialValue > 0 select (name, points)];

    /// <summary>The event's place in a row of events: the smallest comes first, and events without a place come last.</summary>
    public int GetPriority(string eventName) => eventPriority.GetValueOrDefault(eventName, int.MaxValue);

    public void RegisterHandlers(string eventName, IEventMultiplierHandler handler) => handlers.TryAdd(eventName, handler);

    /// <summary>Removes an event that is over. An open start popup no longer promises its points.</summary>
    public void UnRegisterHandlers(string eventName)
    {
        if (handlers.Remove(eventName)) UpdateOnlinePopupv3State();
    }

    /// <summary>Tells a start popup that what it promises isn't so any more.</summary>
    public void UpdateOnlinePopupv3State() => OnlineGameStartPopupResolver.OnEventEndRefresh();

    /// <summary>Whether the event gets points from a game of this rule and kind of table.</summary>
    public bool IsCounted(int ruleType, int gameType, string eventName) =>
        handlers.GetValueOrDefault(eventName)?.CheckEventIsActive(ruleType, gameType) == true;

    /// <returns>Whether the event gets points from such a game at all.</returns>
    /// <param name="ruleType">The rule.</param>
    /// <param name="gameType">The kind of table.</param>
    /// <param name="eventName">The event.</param>
    /// <param name="selectedBet">The bet.</param>
    /// <param name="betIdx">Its place among the bets.</param>
    /// <param name="maxBetIdx">The highest bet that the player can afford: it may earn more.</param>
    /// <param name="appliedMultiplier">By how much points count, a booster included.</param>
    /// <param name="doubleup">Whether there is a booster.</param>
    public bool TryGetAppliedMultiplier(int ruleType, int gameType, string eventName, long selectedBet, int betIdx, int maxBetIdx,
        out float appliedMultiplier, out bool doubleup)
    {
        (appliedMultiplier, doubleup) = (1, false);
        if (!IsCounted(ruleType, gameType, eventName)) return false;
        if (eventBets.GetValueOrDefault($"{ruleType}_{gameType}")?.Events.GetValueOrDefault(eventName) is not { } brackets) return false;
        var bracket = brackets[Math.Max(0, FloorIndex(brackets, selectedBet))];
        appliedMultiplier = betIdx >= maxBetIdx && bracket.MaxBetMultiplier > 0 ? bracket.MaxBetMultiplier : bracket.Multiplier;
        doubleup = handlers[eventName].CheckForDoubleUp(out var booster);
        if (doubleup) appliedMultiplier *= booster;
        return true;
    }

    /// <summary>The bracket that the bet falls into; -1 below all of them. The brackets may be in any order.</summary>
    private static int FloorIndex(IReadOnlyList<EventBetConfig> brackets, long bet)
    {
        var found = -1;
        for (var i = 0; i < brackets.Count; i++)
            if (brackets[i].BetAmount <= bet && (found < 0 || brackets[i].BetAmount > brackets[found].BetAmount)) found = i;
        return found;
    }
}

/// <summary>A step of an event's factors: from a bet on, points count that much more; at the highest bet, more still.</summary>
public readonly record struct EventBetConfig(long BetAmount, float Multiplier, float MaxBetMultiplier);

/// <summary>The brackets of every event for one rule and kind of table.</summary>
public sealed class GameEventsConfig(JSONNode events)
{
    public IReadOnlyDictionary<string, EventBetConfig[]> Events { get; } = events.Entries.Where(one => one.Value.Count > 0).ToDictionary(one => one.Key,
        one => one.Value.Select(row => new EventBetConfig(row["bet"].Long, row["mp"].Float, row["mbmp"].Float)).ToArray());
}

public sealed record TKEventMultplierConfig(JSONNode data)
{
    public sealed class Parser : IConfigParser<TKEventMultplierConfig>
    {
        public TKEventMultplierConfig ParseConfig(JSONNode node) => new(node);
    }
}

public sealed class EventMultipliersLoginFeature : Feature
{
    public override void AddExtendedParams(Dictionary<string, string> form) => EventsMultiplierController.Instance.AddExtendedLoginParams(form);
    public override void OnExtendedLogin(UserGetExtendedResponse answer) =>
        EventsMultiplierController.Instance.OnLogin(answer.dataNode["eventsMultiplierConfig"]);
}
