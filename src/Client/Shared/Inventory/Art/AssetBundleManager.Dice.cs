namespace Duzu;

public static partial class AssetBundleManager
{
    /// <summary>Loads the bundle of a die that an earlier session fetched.</summary>
    public static void bringDiceAssetBundleInMemory(string assetBundleName, uint version)
    {
        if (IsBundleOnDisk(assetBundleName, version)) AssetController.Instance.CheckAndDownloadDice(assetBundleName, false);
    }
}
