/*
 * Loads pawn skins and tile trails through two static handlers, which SetUpHandlers builds anew on
 * each call. Both hand their config to OnCollectiblesLoad, which registers the items, passes on
 * their products and starts asset downloads before it calls OnConfigLoad for the kind. A load
 * counts as packed when the handler's last loaded version equals the packed one.
 */
namespace Duzu;

// Pawn skins and trails keep their versions themselves.
public sealed partial class ConfigurationController
{
    public static BaseAbstractAwsScriptableObjHandler<PawnSkinConfiguration> Pawn { get; private set; } = null!;
    public static BaseAbstractAwsScriptableObjHandler<TileTrailConfiguration> TileTrail { get; private set; } = null!;

    private sealed class PawnSkinConfigurationHandler(Action onLoad)
        : BaseAbstractAwsScriptableObjHandler<PawnSkinConfiguration>(new("pawnskinconfiguration", PackedConfigurationVersions.PawnSkin), onLoad)
    {
        public override string LastLoadedVersion() => DuzuCache.CurrentPawnConfigurationVersion.Value;
        public override void UpdateCurrentLoadedVersion(string newVersion) => DuzuCache.CurrentPawnConfigurationVersion.Value = newVersion;
    }

    private void SetUpHandlers()
    {
        // The callback reads Pawn when it runs, not when it is built, so it relies on this
        // assignment being done; until the first one, Pawn is null.
        Pawn = new PawnSkinConfigurationHandler(() => OnCollectiblesLoad(ConfigType.PAWN, InventoryCardType.PAWN, Pawn.Config,
            Pawn.LastLoadedVersion() == PackedConfigurationVersions.PawnSkin));
        TileTrail = new(new("tiletrailconfiguration", PackedConfigurationVersions.TileTrail),
            () => OnCollectiblesLoad(ConfigType.TRAIL, InventoryCardType.TRAIL, TileTrail.Config,
                TileTrail.LastLoadedVersion() == PackedConfigurationVersions.TileTrail));
    }

    private void OnCollectiblesLoad(ConfigType type, InventoryCardType kind, CollectibleConfiguration? things, bool isPacked)
    {
        // Null things still register an empty list of ids, and the steps below run as usual.
        InventoryController.Instance.PrepareNewItemData(kind, things?.Packs.Keys ?? Enumerable.Empty<string>(), isPacked);
        AddProductsToFetch(things?.GetProductsToFetch());
        // Otherwise the last configuration that is still being loaded fetches these products, too.
        if (!isPacked && pendingPaymentConfigs_ == 0) FetchProducts();
        AssetController.Instance.CheckAndDownloadCollectibles();
        OnConfigLoad(type);
    }
}
