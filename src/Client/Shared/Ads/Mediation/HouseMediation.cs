namespace Duzu;

/// <summary>
/// The game's own ads in place of advertisers': one clip and one banner, which never run out. Without a network there are none, as nobody could be rewarded
/// for them.
/// </summary>
internal sealed class HouseMediation : IMediationService
{
    private readonly HashSet<string> ready_ = [];

    public event Action<AdEvent, AdInfo, AdError?>? Told;

    private static bool IsOnline => NetworkController.Instance.GetNetworkReachability() != Reachability.NotReachable;
    private static AdInfo Describe(string adFormat, string adUnitId, string placement = "") =>
        new(adUnitId, adFormat)
        {
            NetworkName = "house", Placement = placement, CreativeId = "house", RevenuePrecision = "exact",
            WaterfallInfo = [new("house", IsOnline, false)],
        };

    public void Load(string adFormat, string adUnitId, Dictionary<string, object> parameters)
    {
        var ad = Describe(adFormat, adUnitId);
        if (IsOnline) ready_.Add(adUnitId);
        else ready_.Remove(adUnitId);
        if (IsOnline) Told?.Invoke(AdEvent.Loaded, ad, null);
        else Told?.Invoke(AdEvent.LoadFailed, ad, new("NO_NETWORK", "There is no network"));
    }

    public bool IsReady(string adUnitId) => ready_.Contains(adUnitId);

    public void Show(string adFormat, string adUnitId, string placement, string customData)
    {
        var ad = Describe(adFormat, adUnitId, placement);
        if (!HouseAdPopup.Show(placement, adFormat == MaxAdsController.InterstitialFormat, what => Told?.Invoke(what, ad, null)))
            Told?.Invoke(AdEvent.DisplayFailed, ad, new("NOT_NOW", "Another clip is being shown"));
    }
}
