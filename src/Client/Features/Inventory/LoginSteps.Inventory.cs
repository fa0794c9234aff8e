/*
 * Registers with Login two handlers that pass the user's upgrade settings and pack overrides to
 * the inventory and configuration controllers.
 */
namespace Duzu;

public static partial class LoginSteps
{
    public static readonly bool Inventory = Login.Add(answer => InventoryController.Instance.parseAndSetUpgradeInfo(answer.user.Node["assetUpgradeConfig"]), order: -1);
    public static readonly bool PackOverrides = Login.Add(answer => ConfigurationController.Instance.TakeOverrides(answer.user.Node["inventoryPackOverride"]), Second);
}
