namespace Duzu;

public enum DurationType { Week = 7, BiWeekly = 14, Month = 30, BiMonthly = 60 }

/// <summary>Subscriptions that bring cash every day: what is on offer, what runs, and the cash that waits.</summary>
public sealed class GemsDropLoginData
{
    public bool isActive;
    /// <summary>Whether the offer may come up by itself.</summary>
    [Key("canShowSurfacingPopup")] public bool CanShowSurfacingPopup;
    /// <summary>Whether the offer shows all packs side by side.</summary>
    [Key("isEligibleForNewUI")] public bool IsEligibleForNewUI;
    [Key("newPackSurfacingConfig")] public GemsPackSurfacingConfig popupSurfacingConfig = new();
    public List<string> activeSubscriptions = [];
    /// <summary>All subscriptions; those that run are among them, too.</summary>
    public List<GemsDropViewData> configs = [];
    /// <summary>What renewals have brought since the last login, by pack; the purse has it already.</summary>
    public JSONNode oneTimeRewards = JSONNode.None;
    public List<GemsDropDailyReward> dailyRewards = [];
    public List<GracePeriodInfo> gracePeriodSubscriptions = [];
    public List<GemsDropPackagePriceInfo> pack_info = [];
    /// <summary>Milliseconds until the player can collect more cash, or a subscription ends; 0 for never.</summary>
    public long nextIn;

    public GracePeriodInfo? GetGracePeriodInfo(string pkgId) => gracePeriodSubscriptions.Find(grace => grace.pkgId == pkgId);
}

/// <summary>How often the offer may come up by itself: in a visit, and in all.</summary>
public sealed class GemsPackSurfacingConfig
{
    public int sessionLimit, lifetimeLimitDays;
}

public sealed class GemsDropViewData
{
    public string pkgId = "";
    /// <summary>The price in rupees and in dollars.</summary>
    public List<double> price = [];
    /// <summary>All the cash of one period.</summary>
    public int totalRewardValue;
    /// <summary>"week", "month", and anything else for two months.</summary>
    public string durationType = "";
    public string version = "";
    /// <summary>Whether this is the subscription that the store and the daily bonus show.</summary>
    public bool surfaceForDailyBonus;
    public List<GemsDropGrantData> grants = [];
    /// <summary>Milliseconds until the subscription's period ends; 0 when it doesn't run.</summary>
    public long timeLeft;
    /// <summary>Whether a new period follows by itself.</summary>
    public bool renews;

    public DurationType Duration => durationType.ToLowerInvariant() switch
    {
        "week" => DurationType.Week,
        "month" => DurationType.Month,
        _ => DurationType.BiMonthly,
    };
    public long DailyReward => GetDailyGrant()?.reward["cash"].Long ?? 0;
    public long OneTimeReward => GetOnPurchaseGrant()?.reward["cash"].Long ?? 0;

    public GemsDropGrantData? GetDailyGrant() => grants.Find(grant => grant.IsDaily);
    public GemsDropGrantData? GetOnPurchaseGrant() => grants.Find(grant => grant.IsOnPurchase);
}

public sealed class GemsDropGrantData
{
    public string grantInterval = "";
    public JSONNode reward = JSONNode.None;

    public bool IsDaily => grantInterval == "daily";
    public bool IsOnPurchase => grantInterval == "on_purchase";
}

public sealed class GemsDropPackagePriceInfo
{
    public string pkgId = "";
    public List<double> amount = [];
}

/// <summary>Cash that waits in the inbox.</summary>
public sealed class GemsDropDailyReward
{
    public string pkgId = "";
    public int day;
    /// <summary>Milliseconds until the cash is lost; -1 for never, 0 when that isn't told.</summary>
    public long deltaTimeMs;
    /// <summary>When the cash can be collected, in milliseconds since 1970.</summary>
    public long unlockTimeMs;
    public JSONNode reward = JSONNode.None;

    public bool HasEnd => deltaTimeMs > 0;
    public string RewardInstanceId => pkgId.Length == 0 ? "" : $"{pkgId}_{day}_{unlockTimeMs}";
}

/// <summary>What a purchase brings: what comes at once, and the first day's cash.</summary>
public sealed class GemsDropPurchaseResult
{
    public string pkgId = "";
    public JSONNode oneTimeReward = JSONNode.None;
    public GemsDropDailyReward? dailyReward;
}

public sealed class GemsDropPurchase
{
    public GemsDropPurchaseResult? gemsDrop;
    /// <summary>All subscriptions after the purchase; when it's null, clients take what was bought off their offers.</summary>
    public GemsDropLoginData? gemsDropData;
}

/// <summary>Says that the store couldn't take the money for a renewal yet.</summary>
public sealed class GracePeriodInfo
{
    public string pkgId = "";
    public int daysLeft;
}

public sealed class ClaimGemsDrop
{
    public string pkgId = "", rewardInstanceId = "";
    public int day;
}

[Grants("rewardResponse")]
public sealed class GemsDropClaimResult
{
    public bool success;
    public string pkgId = "", error = "", rewardInstanceId = "";
    public int day;
}

/// <summary>Lets a subscription go on or end with its period.</summary>
[Choice]
public sealed class RenewSubscription
{
    public string pkgId = "";
    public bool renews;
}
