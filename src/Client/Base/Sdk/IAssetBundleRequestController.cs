namespace Vantor;

/// <summary>How the live-ops library gets its art.</summary>
public interface IAssetBundleRequestController
{
    void RequestAsset<T>(AssetBundleDetails details, Action<T> onAssetReady, bool initializeLocalization) where T : class, new();
}
