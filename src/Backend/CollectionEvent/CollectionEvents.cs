using Duzu.Backend.Api;
using Duzu.Backend.Events;
using Duzu.Backend.Friends;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.CollectionEvent;

public sealed class CollectionState : PlayerState
{
    /// <summary>Which event's; 0 for none.</summary>
    public int season;
    public int points;
    /// <summary>When the last of them came, in milliseconds.</summary>
    public long at;
    /// <summary>Steps whose reward is collected.</summary>
    public int collected;
    public bool hasFreeReward;
    /// <summary>Tokens count so many times as much, until then, in milliseconds.</summary>
    public int modifier;
    public long modifierUntil;
    /// <summary>What earlier events had ready for the player.</summary>
    public List<JSONNode> left = [];
    /// <summary>How they ended, the oldest first. Each waits until it's collected.</summary>
    public List<CollectionLeaderboardResult> results = [];
}

/// <summary>Tokens that players take in their games lead them from step to step of an event, and to a place among others.</summary>
[Service]
public sealed partial class CollectionEvents(PlayerStates states, PlayerStore players, Friendships friends, Grants grants, BetFactors factors, ContentFiles content, Database database) : IPerks
{
    /// <summary>Of the event, as bets multiply its tokens.</summary>
    internal const string Name = "collectionEvent";
    private const int CoinsForModifier = 150;

    private readonly Content<CollectionRules> rules_ = content.Open<CollectionRules>("collectionEvent");
    private readonly Rotation<CollectionPlan> plans_ = new(content);

    private static DateTimeOffset Time => ServerTime.Now;
    public CollectionRules Rules => rules_.Always;

    private Turn<CollectionPlan> EventOf(int season) => plans_.Find(Rules.When.Begins, Rules.When.EveryDays, Rules.Order, season);
    private DateTimeOffset EndOf(int season) => EventOf(season).From.AddHours(Rules.When.Hours);
    private DateTimeOffset ResultsOf(int season) => EndOf(season).AddHours(Rules.LastGamesHours);

    /// <summary>The last event that has begun, counted from 1.</summary>
    private int Last => Math.Max(0, (int)Math.Floor((Time - Rules.When.Begins).TotalDays / Rules.When.EveryDays) + 1);
    /// <summary>The one that still counts; 0 for none.</summary>
    private int Season => Last is > 0 and var last && Time < ResultsOf(last) ? last : 0;
    /// <summary>New games have tokens.</summary>
    public bool IsOpen => Season is > 0 and var season && Time < EndOf(season);

    /// <summary>Times how much the tokens of a game count.</summary>
    public double FactorOf(long bet) => factors.Of(Name, bet);
    /// <summary>And for the player.</summary>
    public int ModifierOf(string pid) => ModifierOf(states.Read<CollectionState>(pid));

    private static int ModifierOf(CollectionState state) => state.modifierUntil > Time.ToUnixTimeMilliseconds() ? state.modifier : 1;

    IEnumerable<int> IPerks.Numbers => [PerksToGive.CollectionPoints];

    bool IPerks.Give(Grant grant, PerksToGive perk)
    {
        if (Read(grant.Pid) is not { season: > 0 } state)
        {
            // The event can end before somebody collects what they were promised.
            grant.Give(Reward.Of(coins: CoinsForModifier));
            return false;
        }
        // Another one lasts longer, and is no stronger.
        (state.modifierUntil, state.modifier) = (Math.Max(state.modifierUntil, Time.ToUnixTimeMilliseconds()) + perk.Days * 86_400_000L, perk.Value("qty"));
        states.Save(state);
        return true;
    }

    /// <summary>Whoever has the level takes part. What the last event had ready waits.</summary>
    private CollectionState Read(string pid)
    {
        var (state, season) = (states.Read<CollectionState>(pid), Season);
        if (state.season > 0 && state.season != season)
        {
            End(pid, state.season);
            state = states.Read<CollectionState>(pid);
        }
        if (state.season == season || !IsOpen || players.Find(pid) is not { } player || PlayerLevelsConfig.Shipped.GetLevelForXp(player.Xp) < Rules.UnlockLevel) return state;
        (state.season, state.points, state.at, state.collected, state.hasFreeReward) = (season, 0, 0, 0, false);
        states.Save(state);
        return state;
    }

    public bool TakesPart(string pid) => database.Change(() => Read(pid).season > 0);

    /// <returns>What the player has now; 0 for who takes no part.</returns>
    public int Add(string pid, int tokens) => database.Change(() =>
    {
        // An account can be deleted while its game goes on.
        if (players.Find(pid) == null || Read(pid) is not { season: > 0 } state) return 0;
        (state.points, state.at) = (state.points + tokens, Time.ToUnixTimeMilliseconds());
        states.Save(state);
        if (TiersOf(state) >= Rules.Places.FromTier) Join(pid, state.season);
        return state.points;
    });

    /// <summary>The steps that the player has reached.</summary>
    private int TiersOf(CollectionState state)
    {
        var (tiers, sum) = (0, 0);
        foreach (var tier in EventOf(state.season).Value.Tiers)
        {
            if ((sum += tier.Needs) > state.points) break;
            tiers++;
        }
        return tiers;
    }

    public void Collect(ApiCall call)
    {
        var (state, asked) = (Read(call.Pid), call.Read<ClaimCollectionReward>());
        if (asked.eventId != $"{state.season}" || asked.tier != state.collected || state.collected >= TiersOf(state)) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        var reward = EventOf(state.season).Value.Tiers[state.collected++].Reward;
        states.Save(state);
        grants.Give(call, "collection event", reward);
    }

    public void CollectFree(ApiCall call)
    {
        if (Read(call.Pid) is not { season: > 0, hasFreeReward: false } state) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        state.hasFreeReward = true;
        states.Save(state);
        Add(call.Pid, Rules.FreeReward);
    }

    public void CollectLeft(ApiCall call)
    {
        var state = Read(call.Pid);
        var left = Reward.TakeAll(state.left);
        states.Save(state);
        grants.Give(call, "what was left of a collection event", left);
    }

    public void CollectResult(ApiCall call)
    {
        var state = Read(call.Pid);
        if (state.results.Find(result => result.eventId == call.Read<ClaimCollectionReward>().eventId) is not { } result) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        state.results.Remove(result);
        states.Save(state);
        if (result.reward.IsObject) grants.Give(call, $"collection event {result.eventId}", Reward.Parse(result.reward.ToString()));
    }

    public TKCollectionEventsModel Tell(string pid) => database.Change(() =>
    {
        var (state, season) = (Read(pid), Season);
        var model = new TKCollectionEventsModel { unlockLevel = Rules.UnlockLevel, uncollectedRewards = [.. state.left], result = state.results.FirstOrDefault() };
        if (season == 0)
        {
            var next = EventOf(Last + 1);
            (model.theme, model.startsIn, model.isAnnounced) = (next.Value.Look, Until(next.From), next.From - Time < TimeSpan.FromHours(Rules.AnnouncedHours));
            return model;
        }
        var plan = EventOf(season).Value;
        (model.eventId, model.theme, model.endsIn, model.resultsIn) = ($"{season}", plan.Look, Until(EndOf(season)), Until(ResultsOf(season)));
        model.tiers = [.. plan.Tiers.Select(tier => new CollectionTierData { tasksPointsRequired = tier.Needs, reward = tier.Reward.ToNode() })];
        if (state.season == 0) return model;
        (model.takesPart, model.points, model.collected, model.freeReward) = (true, state.points, state.collected, state.hasFreeReward ? 0 : Rules.FreeReward);
        if (ModifierOf(state) is > 1 and var modifier) (model.modifier, model.modifierLeft) = (modifier, state.modifierUntil - Time.ToUnixTimeMilliseconds());
        model.leaderboard = new()
        {
            LeaderboardMsUnlock = Rules.Places.FromTier, players = GroupOf(pid) is { } group ? Stand(group) : [],
            prizes = [.. Rules.Places.Prizes.Select(prize => new LeaguePrize { upTo = prize.UpTo, reward = prize.Reward.ToNode() })],
        };
        return model;
    });

    private static long Until(DateTimeOffset time) => (long)(time - Time).TotalMilliseconds;
}
