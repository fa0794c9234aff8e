namespace Duzu;

/// <summary>Says whether a banner stands above the table. The server's "showAds" and an experiment bring it, and only a high window has room for it.</summary>
public sealed class BannerAdsController : AbstractController<BannerAdsController>
{
    private const float Height = 112, LeastShape = 1.76f;

    private bool IsDeviceSupportedForGameBanner() => MathF.Round(Stage.ScreenSize.Y / Stage.ScreenSize.X, 2) > LeastShape;

    public bool IsEnabledInGame() => !DuzuCache.blockBannerAds && UserController.GetCurrentUser() is { ShowAds: true } && ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_BANNER_V1) == 2
        && !EcpmPotentialPayer.Instance.CanBlockAdsFromMediaSource() && IsDeviceSupportedForGameBanner();

    /// <summary>What the table leaves free.</summary>
    public float GetBannerAdsHeight() => IsEnabledInGame() ? Height : 0;
}

/// <summary>The strip. Popups lie above it.</summary>
public sealed class BannerAd : Component
{
    [Bound] private SceneObject Strip = null!;

    protected override void OnFrame() => Strip.SetActive(BannerAdsController.Instance.IsEnabledInGame());
}

public static partial class ExperimentNames
{
    public const string DUZU_BANNER_V1 = "duzu_banner_ads_v1";
}
