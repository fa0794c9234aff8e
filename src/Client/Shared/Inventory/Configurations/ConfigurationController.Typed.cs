/*
 * Holds the typed configurations and lists how each is loaded: its kind, names, packed version,
 * cached version and the callback that puts a read record in place. The callbacks for frames,
 * dice, emoji packs and boards initialize the record, assign it to its property and then give
 * InventoryController the pack ids. Frames and dice next apply the player's pack overrides before
 * their products are handed over. Reading Things also sets up the pawn and trail handlers, which
 * aren't in this list.
 */
using static Duzu.DuzuCache;

namespace Duzu;

public sealed partial class ConfigurationController
{
    /// <summary>
    /// Ensure gets the current value on each read, and the field is read again afterwards, so a
    /// record assigned during that call is the one returned. The properties below work the same
    /// way.
    /// </summary>
    public DiceConfiguration DiceConfiguration { get { Ensure(field); return field; } private set; } = null!;
    public FrameConfiguration FrameConfiguration { get { Ensure(field); return field; } private set; } = null!;
    /// <summary>
    /// The record builds its lookups on first use, so its loading entry only assigns it, with no
    /// Initialize.
    /// </summary>
    public EmojiConfiguration EmojiConfiguration { get { Ensure(field); return field; } private set; } = null!;
    public EmojiPackConfiguration EmojiPackConfiguration { get { Ensure(field); return field; } private set; } = null!;
    public StoreConfiguration StoreConfiguration { get { Ensure(field); return field; } private set; } = null!;
    public GiftConfiguration GiftConfiguration { get { Ensure(field); return field; } private set; } = null!;
    public BoardConfiguration BoardConfiguration { get { Ensure(field); return field; } private set; } = null!;
    public BoosterAssetConfig BoosterAssetConfig { get { Ensure(field); return field; } private set; } = null!;
    public FakeNameInGoldConfiguration FakeNameInGoldConfiguration { get { Ensure(field); return field; } private set; } = null!;

    /// <summary>
    /// The configurations of things that players can own. Each takes effect at the end of its loading: when it can't be read, the one before stays.
    /// </summary>
    internal IEnumerable<ITypedConfiguration> Things
    {
        // Each read replaces the static Pawn and TileTrail handlers and builds new entries, so
        // take the list once and keep it rather than reading the property again.
        get
        {
            SetUpHandlers();
            return ListThings();
        }
    }

    private IEnumerable<ITypedConfiguration> ListThings() =>
    [
        new TypedConfiguration<FrameConfiguration>(ConfigType.FRAMECONFIG, "frameconfiguration", "FrameConfiguration",
            PackedConfigurationVersions.FrameConfiguration, CurrentFrameConfigurationVersion, (record, packed) =>
            {
                // Initialize and GetPaymentConfig run on the new record while the property still
                // holds the old one, so an exception in either leaves FrameConfiguration as it
                // was.
                record.Initialize();
                var products = record.GetPaymentConfig();
                FrameConfiguration = record;
                InventoryController.Instance.PrepareNewItemData(InventoryCardType.FRAME, record.FramePacks.Select(pack => pack.Id), packed);
                // Works on the FrameConfiguration property, not on record, so it has to follow the
                // assignment; earlier it would change the record being replaced. It does nothing
                // while no overrides for frames are set.
                UpdateWithOverrideConfig("frame");
                TakeProducts(products, packed);
            }) { HasProducts = true, Arrived = () => AssetController.Instance.CheckAndDownloadFrameAssets() },
        new TypedConfiguration<DiceConfiguration>(ConfigType.DICECONFIG, "diceconfiguration", "DiceConfiguration",
            PackedConfigurationVersions.DiceConfiguration, CurrentDiceConfigurationVersion, (record, packed) =>
            {
                // An empty record is refused before anything is assigned or registered, so the
                // dice in use stay.
                if (record.Dices.Length == 0) throw new InvalidDataException("Nobody can play without a die");
                record.Initialize();
                // Needs the DiceList that Initialize has just filled; without it no product would
                // find the name of its die. The packs are read as loaded, before the overrides
                // below.
                var products = record.GetPaymentConfig();
                DiceConfiguration = record;
                InventoryController.Instance.PrepareNewItemData(InventoryCardType.DICE, record.DicePacks.Select(pack => pack.id), packed);
                UpdateWithOverrideConfig("dice");
                TakeProducts(products, packed);
            })
            {
                HasProducts = true, Arrived = () =>
                {
                    AssetController.Instance.LoadDownloadedDiceInMemory();
                    AssetController.Instance.CheckAndDownloadInventoryDices();
                    AssetPreDownloadController.Fetch();
                },
            },
        new TypedConfiguration<EmojiConfiguration>(ConfigType.EMOJICONFIG, "emojiconfiguration", "EmojiConfiguration",
            PackedConfigurationVersions.EmojiConfiguration, CurrentEmojiConfigurationVersion, (record, _) => EmojiConfiguration = record)
            {
                Arrived = () => AssetController.Instance.CheckAndDownloadEmojiAssets(),
            },
        new TypedConfiguration<EmojiPackConfiguration>(ConfigType.EMOJIPACKCONFIG, "emojipackconfiguration", "EmojiPackConfiguration",
            PackedConfigurationVersions.EmojiPackConfiguration, CurrentEmojiPackConfigurationVersion, (record, packed) =>
            {
                record.Initialize();
                // Initialize must have run: it fills EmojiPackList, where the names for the
                // products are looked up.
                var products = record.GetPaymentConfig();
                EmojiPackConfiguration = record;
                InventoryController.Instance.PrepareNewItemData(InventoryCardType.EMOJIPACK, record.EmojiPackInfo.Select(pack => pack.Id), packed);
                TakeProducts(products, packed);
            }) { HasProducts = true, Arrived = () => AssetController.Instance.CheckAndDownloadEmojiPackAssets() },
        new TypedConfiguration<StoreConfiguration>(ConfigType.STORECONFIG, "storeconfiguration", "StoreConfiguration",
            PackedConfigurationVersions.StoreConfiguration, CurrentStoreConfigurationVersion, (record, packed) =>
            {
                // The store record has nothing to initialize or to show in the inventory; its
                // products are a new list of PacksConfig, made before the old record is given up.
                var products = record.GetPaymentConfig();
                StoreConfiguration = record;
                TakeProducts(products, packed);
            }) { HasProducts = true },
        new TypedConfiguration<GiftConfiguration>(ConfigType.GIFTCONFIG, "giftconfiguration", "GiftConfiguration",
            PackedConfigurationVersions.GiftConfiguration, CurrentGiftConfigurationVersion, (record, _) => GiftConfiguration = record)
            {
                Arrived = () => AssetController.Instance.CheckAndDownloadGiftAssets(),
            },
        new TypedConfiguration<BoardConfiguration>(ConfigType.BOARDCONFIG, "boardconfiguration", "BoardConfiguration",
            PackedConfigurationVersions.BoardConfiguration, CurrentBoardConfigurationVersion, (record, packed) =>
            {
                record.Initialize();
                BoardConfiguration = record;
                InventoryController.Instance.PrepareNewItemData(InventoryCardType.BOARD, record.BoardPacks.Select(pack => pack.PackId), packed);
                // Boards hand over no products here, so this calls FetchWhenLast where the other
                // entries with HasProducts call TakeProducts.
                FetchWhenLast(packed);
            }) { HasProducts = true, Arrived = () => AssetController.Instance.CheckAndDownloadBoardAssets("") },
        new TypedConfiguration<BoosterAssetConfig>(ConfigType.BOOSTER_ASSETCONFIG, "boosterAssetConfig", "BoosterAssetConfig",
            PackedConfigurationVersions.BoosterAssetConfig, CurrentBoosterAssetConfigVersion, (record, _) => (BoosterAssetConfig = record).Initialize()),
        new TypedConfiguration<FakeNameInGoldConfiguration>(ConfigType.FAKENAME_INGOLD_CONFIG, "FakeNameInGoldConfiguration", "FakeNameInGoldConfiguration",
            PackedConfigurationVersions.FakeNameInGold, CurrentFakeNameInGoldConfigVersion, (record, _) => FakeNameInGoldConfiguration = record),
    ];
}
