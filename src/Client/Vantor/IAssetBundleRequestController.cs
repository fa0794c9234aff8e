namespace Vantor;

/// <summary>A bundle as the live-ops library names it.</summary>
public sealed class AssetBundleDetails
{
    public string name = "";
    /// <summary>0 ships with the game; less than 0 is a resource of that name instead of a bundle.</summary>
    public int version;
    public string type = "";
}

/// <summary>How the live-ops library gets its art.</summary>
public interface IAssetBundleRequestController
{
    void RequestAsset<T>(AssetBundleDetails details, Action<T> onAssetReady, bool initializeLocalization) where T : class, new();
    void RequestAsset<T>(AssetBundleDetails details, string assetName, Engine.Component? owner, Action<T> onAssetReady, bool allowStaleVersion) where T : class;
    void DeleteBundleFromDisk(string bundleName);
    bool IsAssetAvailable(AssetBundleDetails details);
}
