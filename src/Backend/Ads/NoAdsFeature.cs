/*
 * Keeps the time up to which a player is free of clips, and sells more of it. A pack becomes a
 * perk reward through FindPack; when that is granted, NoAdsPerk moves the end time in NoAdsState.
 * NoAdsFeature reads the same state to tell clients what is left, which packs there are, and
 * whether to show clips at all. An end at the greatest long means for ever.
 */
using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Ads;

public sealed class NoAdsState : PlayerState
{
    /// <summary>In milliseconds.</summary>
    public long until;
}

/// <summary>Time without clips is added to what is left.</summary>
[Service]
public sealed class NoAdsPerk(PlayerStates states) : IPerks
{
    public IEnumerable<int> Numbers => [PerksToGive.NoAds];

    /// <summary>
    /// Extends from the later of now and the present end. With two days left, three more make five;
    /// when the time ran out long ago, three days count from now.
    /// </summary>
    public bool Give(Grant grant, PerksToGive perk)
    {
        var (state, now) = (states.Read<NoAdsState>(grant.Pid), ServerTime.Now.ToUnixTimeMilliseconds());
        // Time for ever is left alone: a smaller pack mustn't shorten it, and adding to the
        // greatest long would overflow. Negative days turn any other end into for ever.
        if (state.until != long.MaxValue) state.until = perk.Days < 0 ? long.MaxValue : Math.Max(now, state.until) + perk.Days * 86_400_000L;
        states.Save(state);
        return true;
    }
}

/// <summary>Sells it: Content/noAds.json.</summary>
public sealed class NoAdsFeature(PlayerStates states, ContentFiles content) : Feature
{
    /// <param name="Days">-1 for ever.</param>
    /// <param name="Adds">It can also be bought while there is some left.</param>
    private sealed record Pack(string Id, double Price, int Days, bool Adds = true) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            // -1 is the one negative number of days allowed, since Give takes what is below 0 as
            // for ever.
            if (Price <= 0 || Days is 0 or < -1) throw new JsonException($"{Id} has a price, and lasts");
        }
    }

    private sealed record Shelf(Pack[] Packs, NoAdsOffers Offers);

    private readonly Content<Shelf> shelf_ = content.Open<Shelf>("noAds");
    /// <summary>
    /// The login content that holds for everybody. Offer reads the general switch from it, which a
    /// player's own free time doesn't alter.
    /// </summary>
    private readonly Content<JSONNode> everybody_ = content.Open<JSONNode>("login");

    public override void Map(Routes routes) => routes.Read("/noAds", call => Offer(call.Pid));
    /// <summary>Whether anybody has clips between games stands in the login's own content.</summary>
    public override void OnLogin(ApiCall call, JSONNode user)
    {
        // The switch must be read before the next line overwrites it.
        var (areOn, offer) = (user["showAds"].Bool, Offer(call.Pid));
        // Time left is -1 for ever and above 0 for a while, so clips are shown just at 0.
        user["showAds"] = areOn && offer.timeLeft == 0;
        user["noAds"] = Records.ToNode(offer);
    }

    /// <summary>
    /// Writes the pack as a reward with the perk's number, which leads it to NoAdsPerk. An unknown
    /// id gives null.
    /// </summary>
    public override Reward? FindPack(string id) => Array.Find(shelf_.Always.Packs, pack => pack.Id == id) is { } pack
        ? Reward.Parse($$"""{ "perk": { "perks": [{{PerksToGive.NoAds}}], "days": {{pack.Days}} } }""") : null;

    private NoAdsConfig Offer(string pid)
    {
        var until = states.Read<NoAdsState>(pid).until;
        // An end in the past, or a state never written to, gives 0 and no negative number, because
        // -1 stands for ever.
        var left = until == long.MaxValue ? -1 : Math.Max(0, until - ServerTime.Now.ToUnixTimeMilliseconds());
        // A pack that doesn't add is greyed while time is left, and can be chosen again once it
        // has run out.
        return new()
        {
            timeLeft = left, areAdsOn = everybody_.Always["showAds"].Bool, offers = shelf_.Always.Offers,
            // Who has it for ever needs none.
            packs = left < 0 ? [] : [.. shelf_.Always.Packs.Select(pack => new NoAdsPack { pkgId = pack.Id, price = pack.Price, days = pack.Days, isGreyed = left > 0 && !pack.Adds })],
        };
    }
}
