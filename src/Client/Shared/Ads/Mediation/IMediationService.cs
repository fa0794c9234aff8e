namespace Duzu;

public enum AdEvent { Loaded, LoadFailed, Displayed, DisplayFailed, Clicked, RewardReceived, Hidden, RevenuePaid, ExpiredAdReloaded }

/// <summary>What a network said when an ad was looked for.</summary>
public sealed record NetworkResponse(string NetworkName, bool IsLoaded, bool IsBidding);

/// <summary>An ad, or what is known of one that didn't come.</summary>
/// <param name="AdUnitId">The place that it was asked for.</param>
/// <param name="AdFormat">"REWARDED", "INTER" or "BANNER".</param>
public sealed record AdInfo(string AdUnitId, string AdFormat)
{
    public string NetworkName { get; init; } = "";
    public string NetworkPlacement { get; init; } = "";
    public string Placement { get; init; } = "";
    public string CreativeId { get; init; } = "";
    public string DspName { get; init; } = "";
    /// <summary>What the ad earns, in dollars.</summary>
    public double Revenue { get; init; }
    public string RevenuePrecision { get; init; } = "";
    public long LatencyMillis { get; init; }
    public IReadOnlyList<NetworkResponse> WaterfallInfo { get; init; } = [];
}

public sealed record AdError(string Code, string Message);

/// <summary>A service that knows many networks, and has an ad of one of them for each of its units.</summary>
public interface IMediationService
{
    event Action<AdEvent, AdInfo, AdError?>? Told;
    /// <param name="adFormat">The format of the unit.</param>
    /// <param name="adUnitId">The unit for which an ad is looked for.</param>
    /// <param name="parameters">What only the service understands: a bid that was made beforehand.</param>
    void Load(string adFormat, string adUnitId, Dictionary<string, object> parameters);
    bool IsReady(string adUnitId);
    /// <summary>Shows an ad: one that fills the screen, or a banner where the board leaves room for it.</summary>
    void Show(string adFormat, string adUnitId, string placement, string customData);
}
