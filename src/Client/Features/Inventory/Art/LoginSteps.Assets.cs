/*
 * Adds the downloads of configurations and art to the login steps, as a side effect of setting up
 * these static fields. Only the step for configurations names an order, -1.
 */
namespace Duzu;

public static partial class LoginSteps
{
    public static readonly bool ConfigurationDownloads = Settled.Add(_ => ConfigurationController.Instance.CheckAndDownloadConfigurations(), order: -1);
    public static readonly bool StoreAssets = Settled.Add(_ => AssetController.Instance.CheckAndDownloadStoreAssets());
    public static readonly bool InventoryAssets = Login.Add(_ => AssetController.Instance.StartRoutine(AssetController.Instance.CheckAndDownloadInventoryAssets()));
    public static readonly bool GiftAssets = Login.Add(_ => AssetController.Instance.CheckAndDownloadGiftAssets());
}
