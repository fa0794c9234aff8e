using Duzu.Backend.Events;

namespace Duzu.Backend.CollectionEvent;

public sealed class CollectionState : SeasonState
{
    /// <summary>The number of the event; 0 for none.</summary>
    public int season;
    public int points;
    /// <summary>The number of steps that are collected.</summary>
    public int collected;
    public bool hasFreeReward;
    /// <summary>Whether the player's place in this event is among the results already: there is only one.</summary>
    public bool hasPlace;
    /// <summary>The factor for the player's tokens, and until when it holds, in milliseconds since 1970.</summary>
    [Lasts] public int modifier;
    [Lasts] public long modifierUntil;
    /// <summary>The rewards that earlier events had ready for the player.</summary>
    [Lasts] public List<JSONNode> left = [];
    /// <summary>How earlier events have ended, the oldest first. Each waits until it's collected.</summary>
    [Lasts] public List<CollectionLeaderboardResult> results = [];
}

/// <summary>Tokens that players take in their games lead them from step to step of an event, and to a place among others.</summary>
[Service]
public sealed partial class CollectionEvents(PlayerStates states, PlayerStore players, Features features, Friendships friends, Grants grants,
    BetFactors factors, Routers routers, ContentFiles content, Database database) : IPerks
{
    /// <summary>The name under which higher bets multiply the event's tokens.</summary>
    internal const string Name = "collectionEvent";
    /// <summary>The place at which clips bring tokens.</summary>
    internal const string Placement = "collection_event_progress";
    private const int CoinsForModifier = 150;
    /// <summary>The number of events, up to the next one, whose packs still come to players who have paid for them.</summary>
    private const int SoldIn = 30;
    /// <summary>The coins for each token that comes when there is no event any more.</summary>
    internal const int CoinsForOne = 20;

    private readonly Content<CollectionRules> rules_ = content.Open<CollectionRules>("collectionEvent");
    private readonly Rotation<CollectionPlan> plans_ = new(content, database, "collectionEvent");
    private readonly Rotation<CollectionRules> places_ = new(content, database, "collectionEvent places", "collectionEvent");

    private static DateTimeOffset Time => ServerTime.Now;
    public CollectionRules Rules => rules_.Always;

    private static string IdOf(int season) => $"ce-{season}";
    private Schedule Schedule => new(Rules.When, Rules.Order, Rules.AnnouncedHours);
    private Turn<CollectionPlan> EventOf(int season) => plans_.Open(plans_.Find(Schedule, season, Time));
    /// <summary>The rules for an event's places, as they were when it began.</summary>
    private CollectionPlaces PlacesOf(int season) => places_.Open(places_.Find(Schedule, season, Time)).Value.Places;
    private DateTimeOffset EndOf(int season) => plans_.Find(Schedule, season, Time).Until;
    private DateTimeOffset ResultsOf(int season) => EndOf(season).AddHours(Rules.LastGamesHours);

    /// <summary>The last event that has begun, counted from 1.</summary>
    private int Last => plans_.Last(Schedule, Time) is var last && places_.Last(Schedule, Time).From <= Time ? last.Number : 0;
    private int Coming => (Last > 0 ? plans_.Next(Schedule, Time)!.Value : plans_.Last(Schedule, Time)).Number;
    /// <summary>The number of the event that still counts; 0 for none.</summary>
    private int Season => Last is > 0 and var last && Time < ResultsOf(last) ? last : 0;
    /// <summary>Whether new games have tokens.</summary>
    public bool IsOpen => Season is > 0 and var season && Time < EndOf(season);

    /// <summary>The factor for the tokens of a game, by its bet.</summary>
    public double FactorOf(GameResult game) => factors.Of(Name, game);
    /// <summary>The factor for all tokens that the player has from a privilege; 1 without it.</summary>
    public int ModifierOf(string pid) => ModifierOf(states.Read<CollectionState>(pid));

    private static int ModifierOf(CollectionState state) => state.modifierUntil > Time.ToUnixTimeMilliseconds() ? state.modifier : 1;

    IEnumerable<int> IPerks.Numbers => [PerksToGive.CollectionPoints];

    bool IPerks.Give(Grant grant, PerksToGive perk)
    {
        if (Enter(grant.Pid) is not { season: > 0 } state)
        {
            // The event can end before somebody collects what they were promised.
            grant.Give(Reward.Of(coins: CoinsForModifier));
            return false;
        }
        // Another one lasts longer, and is no stronger.
        (state.modifierUntil, state.modifier) = (Math.Max(state.modifierUntil, Time.ToUnixTimeMilliseconds()) + perk.Days * ServerTime.Day, perk.Value("qty"));
        states.Save(state);
        return true;
    }

    /// <summary>Returns how the player stands in the event. They take part if they have the level, and what the last event had ready waits for them.</summary>
    private CollectionState Enter(string pid)
    {
        var (state, season) = (states.Read<CollectionState>(pid), Season);
        // Whoever has left an event by a clock that was behind still has a place in its group.
        var last = state.season > 0 ? state.season : GroupOf(pid)?.Season ?? 0;
        if (last > 0 && last != season)
        {
            // One that hasn't begun yet isn't over: the clock is wrong, or was.
            if (last <= Last) End(pid, last);
            else if (state.season > 0) Leave(state);
            state = states.Read<CollectionState>(pid);
        }
        if (state.season == season || !IsOpen || players.Find(pid) is not { } player || player.Level < Rules.UnlockLevel)
            return state;
        if (!state.Turn(0, season)) state.season = season;
        states.Save(state);
        return state;
    }

    /// <summary>Leaves an event: the rewards that are ready wait for the player.</summary>
    private void Leave(CollectionState state)
    {
        state.left.AddRange(TakeAll(state).Select(reward => reward.ToNode()));
        state.Turn(state.season, 0);
        states.Save(state);
    }

    /// <summary>How the player stands in a certain event, whichever they are in by the clock.</summary>
    private CollectionState Read(string pid, int season)
    {
        var state = states.Read<CollectionState>(pid);
        if (state.season != season && !state.Turn(state.season, season)) state.season = season;
        return state;
    }

    public bool TakesPart(string pid) => database.Change(() => Enter(pid).season > 0);
    public int PointsOf(string pid) => database.Change(() => Enter(pid) is { season: > 0 } state ? state.points : 0);

    /// <summary>Adds tokens.</summary>
    /// <returns>The tokens that the player has now; 0 for whoever takes no part.</returns>
    public int Add(string pid, int tokens) => database.Change(() =>
    {
        // An account can be deleted while its game goes on.
        if (players.Find(pid) == null || Enter(pid) is not { season: > 0 } state) return 0;
        state.points += tokens;
        states.Save(state);
        if (!Join(state)) TellPoints(pid);
        return state.points;
    });

    /// <summary>The number of steps that the player has reached.</summary>
    private int TiersOf(CollectionState state) => EventOf(state.season).Value.Steps.Count(step => step <= state.points);

    /// <summary>Returns the rewards of all steps that are reached, and marks them as collected.</summary>
    private Reward[] TakeAll(CollectionState state)
    {
        Reward[] ready = [.. EventOf(state.season).Value.Tiers[..TiersOf(state)].Skip(state.collected).Select(tier => tier.Reward)];
        state.collected += ready.Length;
        return ready;
    }

    /// <summary>Collects all steps that are reached. Whoever has everything hears how they stand.</summary>
    public CollectionEventRewardClaimResponse Collect(ApiCall call)
    {
        var state = Enter(call.Pid);
        var rewards = state.season > 0 ? TakeAll(state) : [];
        states.Save(state);
        grants.Give(call, "collection event", rewards);
        return ProgressOf(state);
    }

    private static CollectionEventRewardClaimResponse ProgressOf(CollectionState state) => new()
    {
        CurrentProgress = state.points, lastClaimedMS = state.collected - 1, success = true,
    };

    public CollectionEventFreeReward CollectFree(ApiCall call)
    {
        if (Enter(call.Pid) is not { season: > 0, hasFreeReward: false } state) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        state.hasFreeReward = true;
        states.Save(state);
        return new() { finalProgress = Add(call.Pid, Rules.FreeReward), grant = $"{Rules.FreeReward}" };
    }

    /// <summary>Puts coins in the place of rewards that multiply tokens, as their event is over. Players are told only of the coins.</summary>
    private static void Exchange(List<JSONNode> left)
    {
        foreach (var reward in left.Where(reward => reward["perk"]["perks"][0].Int == PerksToGive.CollectionPoints))
        {
            reward.Remove("perk");
            reward["coins"] = reward["coins"].Long + CoinsForModifier;
        }
    }

    public CollectionEventRewardClaimResponse CollectLeft(ApiCall call)
    {
        var state = Enter(call.Pid);
        Exchange(state.left);
        var left = Reward.TakeAll(state.left);
        states.Save(state);
        grants.Give(call, "what was left of a collection event", left);
        return ProgressOf(state);
    }

    /// <summary>The pack of tokens that an order has paid for, as it was sold then; null for other packs.</summary>
    public CollectionPack? FindPack(Order order)
    {
        CollectionPack? pack = null;
        // Whatever is sold is asked for here, too: an event whose file is missing keeps nobody from buying something else.
        Log.Guard(() => pack =
        (
            from number in Enumerable.Range(0, SoldIn).Select(back => Coming - back)
            where number > 0 && EventOf(number).Value.Pack?.Id == order.Pack
            orderby EventOf(number).From > order.PaidAt
            select EventOf(number).Value.Pack
        ).FirstOrDefault());
        return pack;
    }

    public IReadOnlyList<Reward>? Sell(Order order) =>
        FindPack(order) is not { } pack ? null : Add(order.Pid, pack.Tokens) > 0 ? [] : [Reward.Of(coins: CoinsForOne * pack.Tokens)];

    /// <summary>The event as a player's client reads it.</summary>
    /// <param name="pid">The player.</param>
    /// <param name="known">The version of the configuration that the client has.</param>
    public TKCollectionEventsModel EventFor(string pid, string known = "") => database.Change(() =>
    {
        var (state, season) = (Enter(pid), Season > 0 ? Season : Coming);
        var (turn, config, isIn) = (EventOf(season), Configure(season), state.season == season);
        Exchange(state.left);
        var model = new TKCollectionEventsModel
        {
            eventId = IdOf(season), purchaseType = turn.Value.Pack == null ? PurchaseType.ADS : PurchaseType.MONEY,
            time = new() { promotion_time = Until(turn.From.AddHours(-Rules.AnnouncedHours)), start_time = Until(turn.From), end_time = Until(EndOf(season)) },
            FreeReward = isIn && state.hasFreeReward ? null : true, isFreeRewardCollected = isIn && state.hasFreeReward,
            uncollectedRewards = state.left.Count > 0 ? new() { rewards = JSONNode.Array(state.left) } : null,
        };
        if (config.version != known) model.config = Records.ToNode(config);
        if (isIn) (model.MilestoneProgress, model.CurrentMilestone, model.RewardCollected) = (state.points, TiersOf(state), state.collected - 1);
        if (ModifierOf(state) is > 1 and var modifier)
            (model.pointsModifier, model.pointsModifierLeft) =
                (new() { operation = "multiply", qty = modifier }, state.modifierUntil - Time.ToUnixTimeMilliseconds());
        return model;
    });

    private TKCollectionEventsClientConfig Configure(int season)
    {
        var plan = EventOf(season).Value;
        var config = new TKCollectionEventsClientConfig
        {
            unlockLevel = Rules.UnlockLevel, theme = plan.Look, Rewards = [.. plan.Tiers.Select(tier => tier.Reward.ToNode())],
            TiersByPlace = plan.Tiers.Index().ToDictionary(tier => tier.Index, tier => new CollectionTierData
            {
                tasksPointsRequired = tier.Item.Needs, rewards = [tier.Index + 1],
            }),
            iapPack = plan.Pack?.Describe(), adsPack = new() { progressCount = Rules.Clip },
        };
        config.version = DocumentVersion.Of(config);
        return config;
    }

    private static long Until(DateTimeOffset time) => (long)(time - Time).TotalMilliseconds;
}
