/*
 * Registers the login step that gives InventoryController its upgrade costs and levels.
 */
namespace Duzu;

public static partial class LoginSteps
{
    public static readonly bool Inventory = UserGet.Add(UserGetStep.InventoryController, answer => InventoryController.Instance.parseAndSetUpgradeInfo(answer.user.assetUpgradeConfig));
}
