/*
 * Creates the handlers for pawn skins and tile trails and passes their loads on to OnConfigLoad.
 * Pawn and TileTrail are null until SetUpHandlers has run.
 */
namespace Duzu;

// Pawn skins and trails keep their versions themselves.
public sealed partial class ConfigurationController
{
    public static BaseAbstractAwsScriptableObjHandler<PawnSkinConfiguration> Pawn { get; private set; } = null!;
    public static BaseAbstractAwsScriptableObjHandler<TileTrailConfiguration> TileTrail { get; private set; } = null!;

    /// <summary>
    /// Keeps the loaded version in DuzuCache, whereas TileTrail uses what the base class provides.
    /// </summary>
    private sealed class PawnSkinConfigurationHandler(Action onLoad) : BaseAbstractAwsScriptableObjHandler<PawnSkinConfiguration>(new("pawnskinconfiguration", PackedConfigurationVersions.PawnSkin), onLoad)
    {
        public override string LastLoadedVersion() => DuzuCache.CurrentPawnConfigurationVersion;
        public override void UpdateCurrentLoadedVersion(string newVersion) => DuzuCache.CurrentPawnConfigurationVersion = newVersion;
    }

    private void SetUpHandlers()
    {
        Pawn = new PawnSkinConfigurationHandler(() =>
        {
            // Reads Pawn when the load is reported, so the property must be assigned before
            // anything is loaded. Without a configuration the list of packs is empty; the last
            // argument tells whether the loaded version is the one that ships.
            InventoryController.Instance.PrepareNewItemData(InventoryCardType.PAWN, Pawn.Config?.Packs.Keys ?? Enumerable.Empty<string>(), Pawn.LastLoadedVersion() == PackedConfigurationVersions.PawnSkin);
            OnConfigLoad(ConfigType.PAWN);
        });
        TileTrail = new(new("tiletrailconfiguration", PackedConfigurationVersions.TileTrail), () => OnConfigLoad(ConfigType.TRAIL));
    }
}
