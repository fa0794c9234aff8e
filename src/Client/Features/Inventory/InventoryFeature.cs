namespace Duzu;

public sealed class InventoryFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new Configurations(all => all.Things),
        ConfigurationHandler.Of(() => ConfigurationController.Pawn, versions => versions.pawnConfigurationVersion),
        ConfigurationHandler.Of(() => ConfigurationController.TileTrail, versions => versions.trailConfigurationVersion),
        new OnConfiguration(type => ActionConfigLoaded.Create(type).RunAction()),
    ];

    public override void OnLogin(UserGetResponse answer)
    {
        if (!answer.OfflineUser) InventoryController.Instance.OnLogin(answer.user);
    }

    public override void OnReceipt(ReceiptGetResponse receipt) => InventoryController.Instance.Take(receipt.Part<OwnedItems>());
    public override void OnGranted(DuzuRewards rewards) => InventoryController.Instance.Take(rewards);
}
