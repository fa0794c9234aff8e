namespace Duzu;

/// <summary>The subscriptions that bring cash every day: those on offer, those that run, and what waits to be taken.</summary>
public sealed class GemsDropLoginData
{
    public bool isActive, CanShowSurfacingPopup, IsEligibleForNewUI;
    /// <summary>How often the offer may be shown; 0 for never.</summary>
    public int sessionLimit, lifetimeLimitDays;
    public List<string> activeSubscriptions = [];
    public List<GemsDropViewData> configs = [];
    /// <summary>Of renewals, by package.</summary>
    public Dictionary<string, DuzuRewardsResponse> oneTimeRewards = [];
    public List<GemsDropDailyReward> dailyRewards = [];
    /// <summary>Days left of subscriptions that were not renewed in time, by package.</summary>
    public Dictionary<string, int> gracePeriodSubscriptions = [];
    /// <summary>Prices by package.</summary>
    public Dictionary<string, float[]> pack_info = [];

    public static GemsDropLoginData From(JSONNode node)
    {
        var data = new GemsDropLoginData();
        data.Deserialize(node);
        return data;
    }

    private void Deserialize(JSONNode node)
    {
        (isActive, CanShowSurfacingPopup, IsEligibleForNewUI) = (node["isActive"].Bool, node["canShowSurfacingPopup"].Bool, node["isEligibleForNewUI"].Bool);
        (sessionLimit, lifetimeLimitDays) = (node["newPackSurfacingConfig"]["sessionLimit"].Int, node["newPackSurfacingConfig"]["lifetimeLimitDays"].Int);
        activeSubscriptions = [.. node["activeSubscriptions"].Texts()];
        configs = [.. node["configs"].Select(pack => new GemsDropViewData(pack))];
        oneTimeRewards = Maps.Of(node["oneTimeRewards"], reward =>
        {
            var response = new DuzuRewardsResponse();
            response.Deserialize(reward);
            return response;
        });
        dailyRewards = [.. node["dailyRewards"].Select(drop => new GemsDropDailyReward(drop))];
        foreach (var grace in node["gracePeriodSubscriptions"]) gracePeriodSubscriptions.TryAdd(grace["pkgId"].Text, grace["daysLeft"].Int);
        foreach (var product in node["pack_info"])
            if (product["pkgId"].Text is { Length: > 0 } id) pack_info[id] = [.. product["amount"].Select(amount => amount.Float)];
    }

    public bool IsSubscribedTo(string pkgId) => activeSubscriptions.Contains(pkgId);
    public bool IsInGracePeriod(string pkgId) => gracePeriodSubscriptions.ContainsKey(pkgId);
}

/// <summary>How long one period of a subscription is, in days.</summary>
public enum DurationType { Week = 7, BiWeekly = 14, Month = 30, BiMonthly = 60 }

/// <summary>A subscription on offer.</summary>
public sealed class GemsDropViewData(JSONNode node)
{
    public string pkgId { get; } = node["pkgId"].Text;
    /// <summary>In rupees, then in dollars.</summary>
    public float[] price { get; } = [.. node["price"].Select(amount => amount.Float)];
    public int totalRewardValue { get; } = node["totalRewardValue"].Int;
    public DurationType durationType { get; } = node["durationType"].Text.ToLowerInvariant() switch { "week" => DurationType.Week, "month" => DurationType.Month, _ => DurationType.BiMonthly };
    public bool surfaceForDailyBonus { get; } = node["surfaceForDailyBonus"].Bool;
    private readonly JSONNode grants_ = node["grants"];

    private DuzuRewards? Grant(string interval) => grants_.FirstOrDefault(grant => grant["grantInterval"].Text == interval) is { } found ? DuzuRewards.FromJson(found["reward"]) : null;
    public DuzuRewards? GetDailyGrant() => Grant("daily");
    public DuzuRewards? GetOnPurchaseGrant() => Grant("on_purchase");
}

/// <summary>One day's cash that waits to be taken.</summary>
public sealed class GemsDropDailyReward(JSONNode node)
{
    public string pkgId { get; } = node["pkgId"].Text;
    public int day { get; } = node["day"].Int;
    /// <summary>Milliseconds until it is lost; -1 for never.</summary>
    public long deltaTimeMs { get; } = node["deltaTimeMs"].Long;
    public long unlockTimeMs { get; } = node["unlockTimeMs"].Long;
    public DuzuRewards? reward { get; } = node["reward"].Exists ? DuzuRewards.FromJson(node["reward"]) : null;

    public bool NeverExpires => deltaTimeMs == -1;
    public string RewardInstanceId => pkgId.Length == 0 ? "" : $"{pkgId}_{day}_{unlockTimeMs}";
}
