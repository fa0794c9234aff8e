/*
 * Connects the inventory to the rest of the client. On login, receipts and grants it passes the
 * data on to InventoryController, ConfigurationController and AssetController and keeps no state
 * of its own. Rows adds the lobby entry and the handlers for configurations; the entry opens the
 * inventory popup at the dice.
 */
namespace Duzu;

public sealed class InventoryFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        inventoryEntry_,
        new Configurations(all => all.Things),
        ConfigurationHandler.Of(() => ConfigurationController.Pawn, versions => versions.pawnConfigurationVersion),
        ConfigurationHandler.Of(() => ConfigurationController.TileTrail, versions => versions.trailConfigurationVersion),
        new OnConfiguration(type => ActionConfigLoaded.Create(type).RunAction()),
    ];

    /// <summary>Others ask what the player has.</summary>
    public override int LoginOrder => -1;

    /// <summary>
    /// Upgrade costs and pack overrides are taken first, so that they are in place when the
    /// controller handles the login. Offline only the controller's own login is left out; the
    /// costs, the overrides and the downloads are still dealt with.
    /// </summary>
    public override void OnLogin(UserGetResponse answer)
    {
        InventoryController.Instance.parseAndSetUpgradeInfo(answer.user.Node["assetUpgradeConfig"]);
        ConfigurationController.Instance.TakeOverrides(answer.user.Node["inventoryPackOverride"]);
        if (!answer.OfflineUser) InventoryController.Instance.OnLogin(answer.user);
        AssetController.Instance.StartRoutine(AssetController.Instance.CheckAndDownloadInventoryAssets());
        AssetController.Instance.CheckAndDownloadGiftAssets();
    }

    public override void OnSettled(UserGetResponse answer) => AssetController.Instance.CheckAndDownloadStoreAssets();

    public override void OnReceipt(ReceiptGetResponse receipt) => InventoryController.Instance.Take(receipt.Part<OwnedItems>());
    public override void OnGranted(DuzuRewards rewards) => InventoryController.Instance.Take(rewards);

    private static readonly LobbyEntry inventoryEntry_ = new()
    {
        Name = "inventory", Place = LobbyPlace.Footer, KeptPlace = 2, Picture = "Art/backpack", Token = "FOOTER_ITEMS",
        RedDot = () => InventoryController.Instance.canShowInventoryRedDot(),
        Open = OnInventoryButtonClicked,
    };

    private static void OnInventoryButtonClicked()
    {
        TW.StatsController.CountV2("button", 1, "inventory_popup");
        // The tap is counted even when offline; then CheckAndShowOfflinePopup returns true and the
        // inventory stays closed.
        if (!Utils.CheckAndShowOfflinePopup()) ActionShowInventoryPopup.Create(InventoryCardType.DICE).RunAction();
    }
}
