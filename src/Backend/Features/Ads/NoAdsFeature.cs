/*
 * Keeps, for each player, the moment until which clips stay away, and sells packs that move it.
 * Sell turns an ordered pack into a perk reward, NoAdsPerk.Give writes the new end into
 * NoAdsState, and Describe turns that end into what clients are told at login and after a
 * purchase. The end is in milliseconds, and long.MaxValue stands for time that never runs out.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Ads;

public sealed class NoAdsState : PlayerState
{
    /// <summary>When the time without clips ends, in milliseconds since 1970.</summary>
    public long until;
}

/// <summary>Gives time without clips, which is added to what is left.</summary>
[Service]
public sealed class NoAdsPerk(PlayerStates states) : IPerks
{
    public IEnumerable<int> Numbers => [PerksToGive.NoAds];

    public bool Give(Grant grant, PerksToGive perk)
    {
        var (state, now) = (states.Read<NoAdsState>(grant.Pid), ServerTime.Now.ToUnixTimeMilliseconds());
        // Days go on top of whichever is later, now or the old end: with 3 days left, 7 more make
        // 10, while an end in the past counts from now. Endless time is left alone, since adding
        // days to long.MaxValue would overflow.
        if (state.until != long.MaxValue) state.until = perk.Days < 0 ? long.MaxValue : Math.Max(now, state.until) + perk.Days * ServerTime.Day;
        states.Save(state);
        return true;
    }
}

/// <summary>Sells time without clips: Content/noAds.json.</summary>
public sealed class NoAdsFeature(PlayerStates states, ContentFiles content, Database database) : Feature
{
    /// <param name="Price">The price in dollars.</param>
    /// <param name="Days">The days without clips; -1 for ever.</param>
    private sealed record Pack(string Id, double Price, double Rupees, [property: BelowZero] int Days) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            // Zero days would sell nothing, and -1 is the only negative number accepted.
            if (Price <= 0 || Rupees <= 0 || Days is 0 or < -1) throw new JsonException($"{Id} has a price, and lasts");
        }
    }

    private sealed record Shelf(Pack[] Packs, AutoShowPopupFrequency Shown, NoAdsEnhancementMeta Enhancement, int RemindDays);

    private readonly ToldContent<Shelf> shelf_ = new(content, database, "noAds");
    private readonly Content<JSONNode> everybody_ = content.Open<JSONNode>("login");

    /// <summary>Whether anybody has clips between games, as the login's own content says.</summary>
    private bool AreAdsOn => everybody_.Always["showAds"].Bool;

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var (config, told) = (Records.ToNode(ConfigurationOf(shelf_.Tell(call.Pid))), Describe(call.Pid));
        // The version is derived from the configuration itself, so clients that send the same one
        // back aren't sent the configuration again.
        var version = DocumentVersion.Of(config);
        user["showAds"] = AreAdsOn && told.packs.Count == 0;
        user["noAdsVersion"] = version;
        if (call["noAdsConfigVersion"] != version) user["noAdsConfig"] = config;
        user["no_ads_data"] = Records.ToNode(told);
    }

    /// <summary>
    /// An order that matches no pack gives null. Days of -1 pass into the perk unchanged, where
    /// Give takes any negative number as endless.
    /// </summary>
    public override IReadOnlyList<Reward>? Sell(Order order) =>
        shelf_.Find(order, shelf => Array.Find(shelf.Packs, pack => pack.Id == order.Pack)) is { } pack
            ? [Reward.Parse($$"""{ "perk": { "perks": [{{PerksToGive.NoAds}}], "days": {{pack.Days}} } }""")]
            : null;

    public override void OnPurchase(ApiCall call, string pack, JSONNode result)
    {
        // Bundles can bring time without clips, too.
        if (call.Granted["perk"].Int == PerksToGive.NoAds) result.AddPart(new NoAdsPurchase
        {
            showAds = false, noAdsGranted = new() { noAdsDisplay = true, noAdsDisplayDuration = $"{call.Granted["perkMeta"]["days"].Int}" },
            no_ads_data = Describe(call.Pid),
        });
    }

    /// <summary>
    /// Ids have to differ, as ToDictionary throws on a duplicate. Prices are listed with rupees
    /// first, then dollars.
    /// </summary>
    private static NoAdsConfiguration ConfigurationOf(Shelf shelf) => new()
    {
        experiments = new() { ["2"] = shelf.Packs.ToDictionary(pack => pack.Id, _ => new NoAdsChoice()) },
        popupFrequencyNoAdsPack = shelf.Shown,
        packs = shelf.Packs.ToDictionary(pack => pack.Id, pack => new noAdsPack
        {
            pkgId = pack.Id, duration = pack.Days < 0 ? noAdsPack.LifeTime : pack.Days * ServerTime.Day, prices = [pack.Rupees, pack.Price],
            purchaseType = "money",
        }),
    };

    private NoAdsConfig Describe(string pid)
    {
        var (until, now, shelf) = (states.Read<NoAdsState>(pid).until, ServerTime.Now.ToUnixTimeMilliseconds(), shelf_.Always);
        // Zero means no time left; hasLifeTimePack relies on LifeTime being negative.
        var left = until == long.MaxValue ? noAdsPack.LifeTime : Math.Max(0, until - now);
        // With RemindDays at 2, the reminder shows at 47 hours left, but not at 48, at zero or for
        // endless time.
        return new()
        {
            packs = left == 0 ? [] : [new() { active_pack = "no_ads", no_ads_timer = left }], hasLifeTimePack = left < 0, skipsClips = !AreAdsOn,
            reminderPopup = left > 0 && left < shelf.RemindDays * ServerTime.Day, promoPopup = AreAdsOn && left == 0,
            isEligibleforNoAdsPacksurfacing = AreAdsOn, noAdsEnhancementMeta = AreAdsOn ? shelf.Enhancement : null,
        };
    }
}
