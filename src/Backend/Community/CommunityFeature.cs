/*
 * Adds pages about the game to the answer of an extended login, picked from the content
 * "community" by how much the player has ordered.
 */
using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Community;

/// <summary>Tells players of pages about the game, once there are any.</summary>
public sealed class CommunityFeature(Orders orders, ContentFiles content) : Feature
{
    private sealed record Pages(CommunityInfo[] Communities, CommunityInfo[] Games, string Reviews, int SpecialAfterOrders, int FromLevel, int PauseHours) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Communities.Concat(Games).Any(page => page.name.Length == 0)) throw new JsonException("A page has a name");
        }
    }

    private readonly Content<Pages> pages_ = content.Open<Pages>("community");

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        var pages = pages_.Always;
        // Adds up the counts of all packs: 3 of one and 2 of another make 5. Reaching
        // SpecialAfterOrders exactly is enough.
        var isSpecial = orders.Of(call.Pid).Sum(pack => pack.Count()) >= pages.SpecialAfterOrders;
        // Special pages come first and the rest keep the order of the content, as the sort is
        // stable. Games are not filtered.
        answer["community"] = Records.ToNode(new CommunityPages
        {
            communities = [.. pages.Communities.Where(page => isSpecial || !page.is_special).OrderByDescending(page => page.is_special)], games = [.. pages.Games], reviews = pages.Reviews,
            minimumUserLevel = pages.FromLevel, cooldownPeriodInSeconds = pages.PauseHours * 3600L,
        });
    }
}
