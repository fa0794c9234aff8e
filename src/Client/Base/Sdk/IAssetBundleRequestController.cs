/*
 * Hands requested assets over through onAssetReady, since the request methods themselves return
 * nothing.
 */
namespace Vantor;

/// <summary>How the live-ops library gets its art.</summary>
public interface IAssetBundleRequestController
{
    void RequestAsset<T>(AssetBundleDetails details, Action<T> onAssetReady, bool initializeLocalization) where T : class, new();
    /// <summary>
    /// T needs no public parameterless constructor here, unlike in the overload above.
    /// </summary>
    void RequestAsset<T>(AssetBundleDetails details, string assetName, Engine.Component? owner, Action<T> onAssetReady, bool allowStaleVersion) where T : class;
    void DeleteBundleFromDisk(string bundleName);
    bool IsAssetAvailable(AssetBundleDetails details);
}
