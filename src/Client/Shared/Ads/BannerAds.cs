namespace Duzu;

/// <summary>Says whether a banner stands above the table. The server's "showAds" and an experiment bring it, and only a high window has room for it.</summary>
public sealed class BannerAdsController : AbstractController<BannerAdsController>
{
    private const float Height = 112, LeastShape = 1.76f;

    private const string Placement = "banner_ads_lobby";
    /// <summary>The popups that may lie over a table whose game is over.</summary>
    private static readonly int[] results_ = [POPUPS.GAME_RESULT_POPUP, POPUPS.RESULT_POPUP_2V2],
        postGamePopups_ = [POPUPS.Hash("DailyChallengePopup"), POPUPS.Hash("QuestPopup")];

    private bool bannerAdsHiddenForPostGame_;

    /// <summary>Whether no banner is shown, whoever asks.</summary>
    public static bool IsBannerAdsSuppressed { get; private set; }

    protected override void Initialize() => Follow(PopupController.Instance.OnPopUpViewStateChangedEvent, OnPopup);

    protected override void OnDestroyed()
    {
        ClearBannerAdsSuppression();
        base.OnDestroyed();
    }

    private void OnPopup(string name, bool isShown, int hash)
    {
        if (!postGamePopups_.Contains(hash)) return;
        if (isShown) HideBannerAdsForPostGamePopup();
        else RestoreBannerAdsForPostGamePopup();
    }

    private bool IsDeviceSupportedForGameBanner() => MathF.Round(Stage.ScreenSize.Y / Stage.ScreenSize.X, 2) > LeastShape;

    public bool IsEnabledInGame() => !DuzuCache.blockBannerAds && UserController.GetCurrentUser() is { ShowAds: true }
        && ExperimentController.Variant(ExperimentNames.DUZU_BANNER_V1) == 2
        && !EcpmPotentialPayer.Instance.CanBlockAdsFromMediaSource() && IsDeviceSupportedForGameBanner();

    /// <summary>The height of the banner, which the table leaves free.</summary>
    public float GetBannerAdsHeight() => IsEnabledInGame() ? Height : 0;

    public void ShowBannerAds(string placement = Placement)
    {
        if (!IsBannerAdsSuppressed && IsEnabledInGame()) AdsManager.Provider.ShowBannerAds(placement);
    }

    public void HideBannerAds() => AdsManager.Provider.HideBannerAds();

    private void SuppressBannerAds()
    {
        IsBannerAdsSuppressed = true;
        HideBannerAds();
    }

    private static bool IsPostGamePopup() =>
        SceneController.Instance.IsInGame() && (Array.Exists(results_, PopupController.Instance.IsActive) || Match.Current is { IsGameOver: true });

    private void HideBannerAdsForPostGamePopup()
    {
        if (bannerAdsHiddenForPostGame_ || !IsPostGamePopup()) return;
        bannerAdsHiddenForPostGame_ = true;
        SuppressBannerAds();
    }

    private void RestoreBannerAdsForPostGamePopup()
    {
        if (!bannerAdsHiddenForPostGame_) return;
        ClearBannerAdsSuppression();
        ShowBannerAds();
    }

    /// <summary>Lets banners come again: a new table begins.</summary>
    public void ClearBannerAdsSuppression() => IsBannerAdsSuppressed = bannerAdsHiddenForPostGame_ = false;
}

/// <summary>The strip with the banner. It's shown as long as the player sees ads, which can change during a game. Popups lie above it.</summary>
public sealed class BannerAd : Component
{
    [Bound] private SceneObject Strip = null!;
    private bool isEnabled_;

    private static BannerAdsController Banners => BannerAdsController.Instance;

    protected override void OnStarted()
    {
        Banners.ClearBannerAdsSuppression();
        Banners.HideBannerAds();
    }

    protected override void OnFrame()
    {
        if (isEnabled_ != Banners.IsEnabledInGame())
        {
            isEnabled_ = !isEnabled_;
            if (isEnabled_) Banners.ShowBannerAds();
            else Banners.HideBannerAds();
        }
        Strip.SetActive(AdsManager.Provider.IsBannerShowing);
    }
}

public static partial class ExperimentNames
{
    public const string DUZU_BANNER_V1 = "duzu_banner_ads_v1";
}
