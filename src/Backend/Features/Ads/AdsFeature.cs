namespace Duzu.Backend.Ads;

public sealed class AdsState : PlayerState
{
    /// <summary>The day to which <see cref="shown"/> belongs, counted from 1970.</summary>
    public long day;
    public Dictionary<string, int> shown = [];
    /// <summary>The sessions of the last clips that were paid: a client that was closed before the answer asks again, maybe days later.</summary>
    public List<string> paid = [];
    /// <summary>For each place with a pause, when its last clip was paid, in seconds since 1970.</summary>
    public Dictionary<string, long> full = [];
}

/// <summary>Pays whoever has watched a clip, a limited number of times a day: Content/ads.json.</summary>
public sealed class AdsFeature(PlayerStates states, Grants grants, Features features, ContentFiles content) : Feature
{
    /// <param name="Pause">Seconds after which all clips are there again, in place of the next day.</param>
    private sealed record Placement(int Limit, Reward Reward, long Pause = 0);

    private const string FreeCoins = "lobby_free_1000_coins", FreeCash = "cash_on_ads";

    private sealed class Placements() : NamedRows<Placement>([FreeCoins, FreeCash]);

    /// <summary>The places whose clips count for tasks. At the last one, clips are watched for nothing else.</summary>
    private static readonly HashSet<string> forTasks_ = [FreeCoins, "duzu_daily_bonus_v1", "quest_watch_ads_task"];

    private readonly Content<Placements> placements_ = content.Open<Placements>("ads");

    private const int MostPaidKept = 200;

    private static long Now => ServerTime.Now.ToUnixTimeSeconds();

    public override void Map(Routes routes) => routes.Change("/payment/ClientOfferWallReward", call =>
    {
        var clip = call.Read<WatchedClip>();
        var about = clip.Open(call.Pid, call["access_token"]) ?? throw new ApiException(ReturnCode.BadParams, "Nobody has signed this");
        var name = about.GetValueOrDefault("placementId", "");
        var state = Read(call.Pid);
        if (state.paid.Contains(clip.rewardSessionId)) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        state.paid = [.. state.paid.Append(clip.rewardSessionId).TakeLast(MostPaidKept)];
        var isOurs = placements_.Always.TryGetValue(name, out var placement);
        if (isOurs) Pay(call, name, placement!, state);
        if (!features.OnClip(call, name, about) && !isOurs) throw new ApiException(ReturnCode.BadParams, "There is no such placement");
        states.Save(state);
        if (forTasks_.Contains(name)) features.Tell(feature => feature.OnDeed(call.Pid, QuestDeed.Clip));
        return new DummyPayload();
    });

    private void Pay(ApiCall call, string name, Placement placement, AdsState state)
    {
        if (state.shown.GetValueOrDefault(name) >= placement.Limit)
            throw new ApiException(ReturnCode.Error, placement.Pause > 0 ? "NO_ADS" : "VIDEO_OVER_TEXT");
        state.shown[name] = state.shown.GetValueOrDefault(name) + 1;
        if (placement.Pause > 0) state.full[name] = Now;
        grants.Give(call, name, placement.Reward);
    }

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var (state, places) = (Read(call.Pid), placements_.Always);
        var free = places[FreeCoins];
        user.AddPart(new AdsLogin
        {
            offerwallData = new()
            {
                placementName = FreeCoins, viewCount = free.Limit, rwdAdsConfig = new() { viewCount = free.Limit, cool_time = free.Pause },
                AdsMileStonePlacement = AdsMilestoneConfig.Placement,
            },
            ads_reward = free.Reward.Coins, cashOnAdsReward = places[FreeCash].Reward.Cash,
            adsShownCount = state.shown, maxAdsShowLimit = Limits,
            ads = places.ToDictionary(place => place.Key, place => Describe(place.Value.Reward.ToNode())),
        });
    }

    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt["maxAdsShowLimit"] = Records.ToNode(Limits);

    private Dictionary<string, int> Limits =>
        placements_.Always.Where(place => place.Value.Pause == 0).ToDictionary(place => place.Key, place => place.Value.Limit);

    private AdsState Read(string pid)
    {
        var (state, today) = (states.Read<AdsState>(pid), ServerTime.Today);
        foreach (var (name, placement) in placements_.Always)
            // Clients count those that were closed early, too: the pause that they promise may begin before the last one was paid.
            if (placement.Pause > 0 ? Clock.Until(state.full.GetValueOrDefault(name) + placement.Pause, placement.Pause, Now) <= Now : state.day != today)
            {
                state.shown.Remove(name);
                state.full.Remove(name);
            }
        state.day = today;
        return state;
    }

    private static AdPlacement Describe(JSONNode reward) =>
        new() { coins = reward["coins"].Long, cash = reward["cash"].Long, minutes = reward.Entries.Sum(part => part.Value["minutes"].Int) };
}
