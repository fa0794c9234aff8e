/*
 * Registers the downloads of configurations and item art with the two hand-overs of the login;
 * each Add call runs when its static field is initialised, not when the step is due.
 */
namespace Duzu;

public static partial class LoginSteps
{
    public static readonly bool ConfigurationDownloads = ServerHandOver.Add(ServerHandOverStep.ConfigurationDownloads, _ => ConfigurationController.Instance.CheckAndDownloadConfigurations());
    public static readonly bool StoreAssets = ServerHandOver.Add(ServerHandOverStep.StoreConfiguration, _ => AssetController.Instance.CheckAndDownloadStoreAssets());
    /// <summary>
    /// Goes through StartRoutine, whereas the other steps call their method directly.
    /// </summary>
    public static readonly bool InventoryAssets = HandOver.Add(HandOverStep.InventoryAssets, _ => AssetController.Instance.StartRoutine(AssetController.Instance.CheckAndDownloadInventoryAssets()));
    public static readonly bool GiftAssets = HandOver.Add(HandOverStep.GiftAssets, _ => AssetController.Instance.CheckAndDownloadGiftAssets());
}
