/*
 * Adds the community pages and the rating prompt to login answers, with texts and limits from the
 * content "community". OnLogin chooses the pages by what the player has ordered. The route stores
 * in RatingState when the prompt was shown, and OnExtendedLogin reads that time to hold the next
 * one back.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Community;

public sealed class RatingState : PlayerState
{
    /// <summary>When the player was last asked to tell others how they like the game, in milliseconds since 1970.</summary>
    public long askedAt;
}

/// <summary>Tells players of pages about the game, once there are any.</summary>
public sealed class CommunityFeature(Orders orders, PlayerStates states, ContentFiles content) : Feature
{
    private sealed record Pages(string Version, CommunityInfo[] Communities, string Reviews, int SpecialAfterOrders, int FromLevel, int PauseHours)
        : IJsonOnDeserialized
    {
        /// <summary>
        /// Runs as soon as the content is parsed, so a page with an empty name stops it from being
        /// used.
        /// </summary>
        public void OnDeserialized()
        {
            if (Communities.Any(page => page.name.Length == 0)) throw new JsonException("A page has a name");
        }
    }

    private readonly Content<Pages> pages_ = content.Open<Pages>("community");

    private const int AfterVictory = 2, DaysBetween = 30;

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    public override void Map(Routes routes) => routes.Change("/user/{pid}/InAppRatingPopup/shown", call =>
    {
        var state = states.Read<RatingState>(call.Pid);
        state.askedAt = Now;
        states.Save(state);
        return JSONNode.Object();
    });

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var pages = pages_.Always;
        // With a threshold of 0 everyone is special, even without an order, since an empty sum is
        // 0.
        var isSpecial = orders.Of(call.Pid).Sum(pack => pack.Count()) >= pages.SpecialAfterOrders;
        // The two groups get different lists of pages, so their versions have to differ as well.
        user["community_config_version"] = pages.Version + (isSpecial ? "-special" : "");
        user["community_config"] = Records.ToNode(new CommunityConfiguration
        {
            communities = [.. pages.Communities.Where(page => isSpecial || !page.is_special)], reviews = pages.Reviews, minimumUserLevel = pages.FromLevel,
            cooldownPeriodInSeconds = pages.PauseHours * 3600L,
        });
    }

    /// <summary>
    /// The time starts at 0, so a player who was never asked gets the placement at once; after that
    /// it stays 0 for 30 days. An empty Reviews keeps it at 0 for everyone.
    /// </summary>
    public override void OnExtendedLogin(ApiCall call, JSONNode answer) =>
        answer["rateUsConfig"] = Records.ToNode(new RateUsConfig
        {
            placement = pages_.Always.Reviews.Length > 0 && Now >= states.Read<RatingState>(call.Pid).askedAt + DaysBetween * ServerTime.Day ? AfterVictory : 0,
        });
}
