/*
 * Pays players for watched clips, up to a daily limit for each placement. A request to the route
 * goes first to the other features, and just when none of them takes the clip is it looked up in
 * the "ads" content, counted and paid here. Both the route and OnLogin get their counts through
 * Today, which starts them anew when the day has changed, and both answer with what Describe
 * builds.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Ads;

public sealed class AdsState : PlayerState
{
    /// <summary>Since 1970; what was shown on another one doesn't count.</summary>
    public long day;
    /// <summary>
    /// Clips rewarded on that day, by the placement's name.
    /// </summary>
    public Dictionary<string, int> shown = [];
}

/// <summary>Rewards whoever has watched a clip, so many times a day.</summary>
public sealed class AdsFeature(PlayerStates states, Grants grants, Features features, ContentFiles content) : Feature
{
    private sealed record Placement(int Limit, Reward Reward);

    private const long Day = 86_400;

    private readonly Content<Dictionary<string, Placement>> placements_ = content.Open<Dictionary<string, Placement>>("ads");

    public override void Map(Routes routes) => routes.Change("/ads/reward", call =>
    {
        var watched = call.Read<WatchedAd>();
        // A feature that takes the clip deals with it itself: nothing is counted or paid here, and
        // the answer is an empty placement.
        if (features.OnClip(call, watched.placement, watched.parameters)) return new AdPlacement();
        var name = watched.placement;
        if (!placements_.Always.TryGetValue(name, out var placement)) throw new ApiException(ReturnCode.BadParams, "There is no such placement");
        var state = Today(call.Pid);
        // With a limit of 3, counts of 0, 1 and 2 pass and 3 is refused. A limit of 0 refuses the
        // first clip.
        if (state.shown.GetValueOrDefault(name) >= placement.Limit) throw new ApiException(ReturnCode.Error, "VIDEO_OVER_TEXT");
        state.shown[name] = state.shown.GetValueOrDefault(name) + 1;
        states.Save(state);
        grants.Give(call, name, placement.Reward);
        // Described after counting, so that the client sees this clip included.
        return Describe(name, placement, state);
    });

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var state = Today(call.Pid);
        user["ads"] = Records.ToNode(placements_.Always.ToDictionary(place => place.Key, place => Describe(place.Key, place.Value, state)));
    }

    /// <summary>
    /// Clears the counts when the stored day isn't today's, which changes at midnight UTC. It
    /// doesn't save that: the route does so once a clip is counted, and a login needs no write,
    /// since the next call comes to the same result.
    /// </summary>
    private AdsState Today(string pid)
    {
        var (state, today) = (states.Read<AdsState>(pid), ServerTime.Now.ToUnixTimeSeconds() / Day);
        if (state.day != today) (state.day, state.shown) = (today, []);
        return state;
    }

    private static AdPlacement Describe(string name, Placement placement, AdsState state)
    {
        var reward = placement.Reward.ToNode();
        // Minutes are summed over all parts of the reward, as they stand inside the parts and not
        // beside them: parts of 15 and 30 minutes show as 45.
        return new() { shown = state.shown.GetValueOrDefault(name), limit = placement.Limit, coins = reward["coins"].Long, cash = reward["cash"].Long, tokens = reward["collectionTokens"].Int, minutes = reward.Entries.Sum(part => part.Value["minutes"].Int) };
    }
}
