/*
 * Loads a banner on the first request and later only switches its showing on and off.
 * ShowBannerAds displays the banner that hasBanner_ records or else starts a load, which ends in
 * OnBannerLoaded. Both ways lead to DisplayBannerAds, which has the last word on whether this
 * player sees it.
 */
namespace Duzu;

public partial class MaxAdsController
{
    private bool hasBanner_;

    public bool IsBannerShowing { get; private set; }

    public void ShowBannerAds(string placement)
    {
        // Stored before the check, because OnMaxSdkInitialized repeats the request for this
        // placement once the provider is active.
        banners_.CurrentPlacement = placement;
        if (!IsActive || DuzuCache.blockBannerAds) return;
        if (hasBanner_)
        {
            DisplayBannerAds("");
            return;
        }
        Count("load", 1, "", MediationName, Banner);
        LoadAds(banners_);
    }

    public void HideBannerAds() => IsBannerShowing = false;

    /// <summary>Shows a banner that has come. In the lobby it waits until a table asks for it.</summary>
    private void OnBannerLoaded(AdInfo ad)
    {
        hasBanner_ = true;
        if (BuildAdSignalEvent(ad) is { } impression) AdSignalsController.Instance.RecordImpression(impression);
        if (SceneController.Instance.IsInGame()) DisplayBannerAds(GetNetworkName(ad));
    }

    private void DisplayBannerAds(string network)
    {
        if (BannerAdsController.IsBannerAdsSuppressed || UserController.GetCurrentUser() is not { ShowAds: true }) return;
        Count("show", 1, "", network, Banner, network);
        IsBannerShowing = true;
    }
}
