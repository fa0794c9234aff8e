namespace Duzu;

public static partial class LoginSteps
{
    public static readonly bool Inventory = Login.Add(answer => InventoryController.Instance.parseAndSetUpgradeInfo(answer.user.Node["assetUpgradeConfig"]), order: -1);
}
