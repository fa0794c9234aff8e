/*
 * Keeps a version mark for each kind of configuration, so that it can be read and replaced by
 * name. Each mark is a CacheValue field that Text or Number ties to a storage key, and most have a
 * public property that reads and assigns the field's Value. The first twelve use "duzu:" keys and
 * fall back to a PackedConfigurationVersions entry; the rest use "tw:t:" keys, and the last five
 * are whole numbers. No key goes through PerPlayer, so the accounts on a device share these marks.
 * A changed key no longer finds what was stored under the old one.
 */
namespace Duzu;

/// <summary>Versions of the configurations on this device.</summary>
public static partial class DuzuCache
{
    /// <summary>Version of the base configuration.</summary>
    public static string CurrentBaseConfigurationVersion { get => currentBaseConfigurationVersion_.Value; set => currentBaseConfigurationVersion_.Value = value; }
    /// <summary>
    /// The second argument is what is read while nothing is stored: a new installation starts at
    /// PackedConfigurationVersions.BaseConfiguration instead of at no version.
    /// </summary>
    private static readonly CacheValue<string> currentBaseConfigurationVersion_ = Text("duzu:current_base_config_version", PackedConfigurationVersions.BaseConfiguration, When.Changed);

    /// <summary>Version of the store configuration.</summary>
    public static string CurrentStoreConfigurationVersion { get => currentStoreConfigurationVersion_.Value; set => currentStoreConfigurationVersion_.Value = value; }
    /// <summary>
    /// Separate from NewStoreConfigVersion further down, which has its own key and no packed
    /// version to fall back to. Setting one leaves the other as it was.
    /// </summary>
    private static readonly CacheValue<string> currentStoreConfigurationVersion_ = Text("duzu:current_store_config_version", PackedConfigurationVersions.StoreConfiguration, When.Changed);

    /// <summary>Version of the dice configuration.</summary>
    public static string CurrentDiceConfigurationVersion { get => currentDiceConfigurationVersion_.Value; set => currentDiceConfigurationVersion_.Value = value; }
    private static readonly CacheValue<string> currentDiceConfigurationVersion_ = Text("duzu:current_dice_config_version", PackedConfigurationVersions.DiceConfiguration, When.Changed);

    /// <summary>Version of the frame configuration.</summary>
    public static string CurrentFrameConfigurationVersion { get => currentFrameConfigurationVersion_.Value; set => currentFrameConfigurationVersion_.Value = value; }
    private static readonly CacheValue<string> currentFrameConfigurationVersion_ = Text("duzu:current_frame_config_version", PackedConfigurationVersions.FrameConfiguration, When.Changed);

    /// <summary>Version of the emoji configuration.</summary>
    public static string CurrentEmojiConfigurationVersion { get => currentEmojiConfigurationVersion_.Value; set => currentEmojiConfigurationVersion_.Value = value; }
    /// <summary>
    /// Emojis and emoji packs are versioned apart. The two keys differ only in "_pack", so take
    /// care when copying one of these lines: two fields with one key would share a stored version.
    /// </summary>
    private static readonly CacheValue<string> currentEmojiConfigurationVersion_ = Text("duzu:current_emoji_config_version", PackedConfigurationVersions.EmojiConfiguration, When.Changed);

    /// <summary>Version of the emoji-pack configuration.</summary>
    public static string CurrentEmojiPackConfigurationVersion { get => currentEmojiPackConfigurationVersion_.Value; set => currentEmojiPackConfigurationVersion_.Value = value; }
    private static readonly CacheValue<string> currentEmojiPackConfigurationVersion_ = Text("duzu:current_emoji_pack_config_version", PackedConfigurationVersions.EmojiPackConfiguration, When.Changed);

    /// <summary>Version of the gift configuration.</summary>
    public static string CurrentGiftConfigurationVersion { get => currentGiftConfigurationVersion_.Value; set => currentGiftConfigurationVersion_.Value = value; }
    private static readonly CacheValue<string> currentGiftConfigurationVersion_ = Text("duzu:current_gift_config_version", PackedConfigurationVersions.GiftConfiguration, When.Changed);

    /// <summary>Version of the board configuration.</summary>
    public static string CurrentBoardConfigurationVersion { get => currentBoardConfigurationVersion_.Value; set => currentBoardConfigurationVersion_.Value = value; }
    private static readonly CacheValue<string> currentBoardConfigurationVersion_ = Text("duzu:current_board_config_version", PackedConfigurationVersions.BoardConfiguration, When.Changed);

    /// <summary>Version of the booster asset configuration.</summary>
    public static string CurrentBoosterAssetConfigVersion { get => currentBoosterAssetConfigVersion_.Value; set => currentBoosterAssetConfigVersion_.Value = value; }
    /// <summary>
    /// The key says only "booster", without the "asset" of the property and of the packed entry.
    /// Stored versions hang on this exact spelling.
    /// </summary>
    private static readonly CacheValue<string> currentBoosterAssetConfigVersion_ = Text("duzu:current_booster_config_version", PackedConfigurationVersions.BoosterAssetConfig, When.Changed);

    /// <summary>Version of the fake gold-name configuration.</summary>
    public static string CurrentFakeNameInGoldConfigVersion { get => currentFakeNameInGoldConfigVersion_.Value; set => currentFakeNameInGoldConfigVersion_.Value = value; }
    /// <summary>
    /// "fakename" and "ingold" are single words in the key, unlike the pattern of its neighbours,
    /// so the key can't be derived from the property's name.
    /// </summary>
    private static readonly CacheValue<string> currentFakeNameInGoldConfigVersion_ = Text("duzu:current_fakename_ingold_config_version", PackedConfigurationVersions.FakeNameInGold, When.Changed);

    /// <summary>Version of the pawn-skin configuration.</summary>
    public static string CurrentPawnConfigurationVersion { get => currentPawnConfigurationVersion_.Value; set => currentPawnConfigurationVersion_.Value = value; }
    /// <summary>
    /// This key ends in "configuration_version" where the other packed ones end in
    /// "config_version". Making it uniform would drop the stored version and bring back
    /// PackedConfigurationVersions.PawnSkin.
    /// </summary>
    private static readonly CacheValue<string> currentPawnConfigurationVersion_ = Text("duzu:current_pawn_configuration_version", PackedConfigurationVersions.PawnSkin, When.Changed);

    /// <summary>Version of the starter-pack asset configuration.</summary>
    public static string CurrentStarterPackAssetConfigVersion { get => currentStarterPackAssetConfigVersion_.Value; set => currentStarterPackAssetConfigVersion_.Value = value; }
    /// <summary>
    /// Last of the versions with a packed fallback. The fields below name no
    /// PackedConfigurationVersions entry, so their reader has to cope with whatever Text or Number
    /// gives while nothing is stored.
    /// </summary>
    private static readonly CacheValue<string> currentStarterPackAssetConfigVersion_ = Text("duzu:current_starterpack_asset_config_version", PackedConfigurationVersions.StarterPackAssetConfig, When.Changed);

    /// <summary>Version of the achievement configuration.</summary>
    public static string AchievementConfigVersion { get => achievementConfigVersion_.Value; set => achievementConfigVersion_.Value = value; }
    /// <summary>
    /// Naming the argument "when:" skips the fallback, which stays at the one that Text declares.
    /// The rule differs as well: When.Filled here, When.Changed for the versions above.
    /// </summary>
    private static readonly CacheValue<string> achievementConfigVersion_ = Text("tw:t:achievementConfigVersion", when: When.Filled);
    /// <summary>
    /// Private and without a property beside it, so code outside DuzuCache can't reach it by name.
    /// Its key has a capital G after the prefix, unlike the achievement key above.
    /// </summary>
    private static readonly CacheValue<string> gameExitSurveyConfigVersion_ = Text("tw:t:GameExitSurveyConfigVersion");

    /// <summary>Version of the bet selection interface configuration.</summary>
    public static string BetSelectionUIConfigVersion { get => betSelectionUIConfigVersion_.Value; set => betSelectionUIConfigVersion_.Value = value; }
    /// <summary>
    /// Gives neither a fallback nor a When, so both are the defaults of Text.
    /// </summary>
    private static readonly CacheValue<string> betSelectionUIConfigVersion_ = Text("tw:t:BetSelectionUIConfigVersion");
    /// <summary>
    /// The key is shorter than the field's name: it has "recorder" where the field has
    /// "sessionRecorder".
    /// </summary>
    private static readonly CacheValue<string> sessionRecorderStatMapConfigVersion_ = Text("tw:t:recorderStatMapConfigVersion");

    /// <summary>Version of the new store configuration.</summary>
    public static string NewStoreConfigVersion { get => newStoreConfigVersion_.Value; set => newStoreConfigVersion_.Value = value; }
    /// <summary>
    /// Starts without a version of its own, whereas CurrentStoreConfigurationVersion starts at a
    /// packed one. Code that handles both stores can't expect the same first value from them.
    /// </summary>
    private static readonly CacheValue<string> newStoreConfigVersion_ = Text("tw:t:NewStoreConfigVersion", when: When.Filled);

    /// <summary>Version of the leaderboard configuration.</summary>
    public static string LeaderboardConfigVersion { get => leaderboardConfigVersion_.Value; set => leaderboardConfigVersion_.Value = value; }
    private static readonly CacheValue<string> leaderboardConfigVersion_ = Text("tw:t:LeaderboardConfigVersion", when: When.Filled);
    /// <summary>
    /// Also private to DuzuCache, but with When.Filled, unlike the two private fields above, which
    /// leave that choice to Text.
    /// </summary>
    private static readonly CacheValue<string> globalEventConfigVersion_ = Text("tw:t:GlobalEventConfigVersion", when: When.Filled);

    /// <summary>Version of the piggy-bank configuration.</summary>
    public static string PiggyConfigVersion { get => piggyConfigVersion_.Value; set => piggyConfigVersion_.Value = value; }
    /// <summary>
    /// From here down to the rental version the fields pass When.Given instead of When.Filled. The
    /// choice belongs to each field, so keep it when moving or copying a line.
    /// </summary>
    private static readonly CacheValue<string> piggyConfigVersion_ = Text("tw:t:PiggyConfigVersion", when: When.Given);

    /// <summary>Version of the chest configuration.</summary>
    public static string ChestConfigVersion { get => chestConfigVersion_.Value; set => chestConfigVersion_.Value = value; }
    private static readonly CacheValue<string> chestConfigVersion_ = Text("tw:t:ChestConfigVersion", when: When.Given);

    /// <summary>Version of the no-ads configuration.</summary>
    public static string NoAdsConfigVersion { get => noAdsConfigVersion_.Value; set => noAdsConfigVersion_.Value = value; }
    private static readonly CacheValue<string> noAdsConfigVersion_ = Text("tw:t:NoAdsConfigVersion", when: When.Given);

    /// <summary>Version of the offer rounding configuration.</summary>
    public static string OfferRoundingLogicConfigVersion { get => offerRoundingLogicConfigVersion_.Value; set => offerRoundingLogicConfigVersion_.Value = value; }
    private static readonly CacheValue<string> offerRoundingLogicConfigVersion_ = Text("tw:t:OfferRoundingLogicConfigVersion", when: When.Given);

    /// <summary>Version of the recover-coin configuration.</summary>
    public static string RecoverCoinConfigVersion { get => recoverCoinConfigVersion_.Value; set => recoverCoinConfigVersion_.Value = value; }
    private static readonly CacheValue<string> recoverCoinConfigVersion_ = Text("tw:t:RecoverCoinConfigVersion", when: When.Given);
    /// <summary>
    /// The ladder sale and the starter ladder below have a version each, both private to DuzuCache.
    /// SLPackConfigVersion is a third one with its own key, so none of them moves with another.
    /// </summary>
    private static readonly CacheValue<string> ladderSaleConfigVersion_ = Text("tw:t:LadderSaleConfigVersion", when: When.Given);
    private static readonly CacheValue<string> starterLadderConfigVersion_ = Text("tw:t:StarterLadderConfigVersion", when: When.Given);

    /// <summary>Version of the voice-room packs configuration.</summary>
    public static string VCRPacksConfigVersion { get => vCRPacksConfigVersion_.Value; set => vCRPacksConfigVersion_.Value = value; }
    private static readonly CacheValue<string> vCRPacksConfigVersion_ = Text("tw:t:VCRPacksConfigVersion", when: When.Given);

    /// <summary>Version of the rental configuration.</summary>
    public static string RentItemConfigVersion { get => rentItemConfigVersion_.Value; set => rentItemConfigVersion_.Value = value; }
    private static readonly CacheValue<string> rentItemConfigVersion_ = Text("tw:t:RentItemConfigVersion", when: When.Given);

    /// <summary>Version of the starter-ladder pack configuration.</summary>
    public static string SLPackConfigVersion { get => sLPackConfigVersion_.Value; set => sLPackConfigVersion_.Value = value; }
    /// <summary>
    /// Passes When.Filled, while the two ladder fields above pass When.Given.
    /// </summary>
    private static readonly CacheValue<string> sLPackConfigVersion_ = Text("tw:t:SLPackConfigVersion", when: When.Filled);

    /// <summary>Version of the bundle configuration.</summary>
    public static string BundleConfigVersion { get => bundleConfigVersion_.Value; set => bundleConfigVersion_.Value = value; }
    private static readonly CacheValue<string> bundleConfigVersion_ = Text("tw:t:BundleConfigVersion", when: When.Filled);

    /// <summary>Version of the store tag configuration.</summary>
    public static string StoreTagConfigVersion { get => storeTagConfigVersion_.Value; set => storeTagConfigVersion_.Value = value; }
    /// <summary>
    /// Back to When.Given between neighbours that use When.Filled: the rule doesn't follow the
    /// order of the fields.
    /// </summary>
    private static readonly CacheValue<string> storeTagConfigVersion_ = Text("tw:t:StoreTagConfigVersion", when: When.Given);

    /// <summary>Version of the promotion popup configuration.</summary>
    public static string PromoPopupVersion { get => promoPopupVersion_.Value; set => promoPopupVersion_.Value = value; }
    /// <summary>
    /// Neither the property nor the key contains "Config", so a search for "ConfigVersion" misses
    /// this version and that of the lobby theme.
    /// </summary>
    private static readonly CacheValue<string> promoPopupVersion_ = Text("tw:t:PromoPopupVersion", when: When.Given);

    /// <summary>Version of the lucky spinner configuration.</summary>
    public static string LuckySpinnerConfigVersion { get => luckySpinnerConfigVersion_.Value; set => luckySpinnerConfigVersion_.Value = value; }
    /// <summary>
    /// Reads as the text "0" while nothing is stored, so a check for an empty string doesn't
    /// recognise a first start. The key ends in "Str", which the property's name doesn't show.
    /// </summary>
    private static readonly CacheValue<string> luckySpinnerConfigVersion_ = Text("tw:t:LuckySpinnerConfigVersionStr", "0", When.Given);

    /// <summary>Version of the play-points configuration.</summary>
    public static string PlayPointConfigVersion { get => playPointConfigVersion_.Value; set => playPointConfigVersion_.Value = value; }
    /// <summary>
    /// The key shortens the name to "PP", so searching the storage for "PlayPoint" won't find it.
    /// </summary>
    private static readonly CacheValue<string> playPointConfigVersion_ = Text("tw:t:PPConfigVersion", when: When.Filled);

    /// <summary>Version of the pass configuration.</summary>
    public static string TokkaraPassConfigVersion { get => tokkaraPassConfigVersion_.Value; set => tokkaraPassConfigVersion_.Value = value; }
    /// <summary>
    /// Falls back to the text "0", as the spinner and the lobby theme do, but with When.Filled
    /// where the spinner has When.Given.
    /// </summary>
    private static readonly CacheValue<string> tokkaraPassConfigVersion_ = Text("tw:t:TokkaraPassConfigVersion", "0", When.Filled);

    /// <summary>Version of the lobby interactables theme.</summary>
    public static string InteractableThemeVersion { get => interactableThemeVersion_.Value; set => interactableThemeVersion_.Value = value; }
    /// <summary>
    /// "0" is a string here, not a number. Text sorts by character, so "10" comes before "9";
    /// compare for equality, or parse before asking which version is newer.
    /// </summary>
    private static readonly CacheValue<string> interactableThemeVersion_ = Text("tw:t:InteractableThemeVersion", "0", When.Filled);

    /// <summary>Version of the free power-up configuration.</summary>
    public static string FreePowerUpConfigVersion { get => freePowerUpConfigVersion_.Value; set => freePowerUpConfigVersion_.Value = value; }
    /// <summary>
    /// The key has the plural "PowerUps", the property the singular.
    /// </summary>
    private static readonly CacheValue<string> freePowerUpConfigVersion_ = Text("tw:t:FreePowerUpsConfigVersion", when: When.Filled);

    /// <summary>Version of the gems-drop configuration.</summary>
    public static string GemsDropConfigVersion { get => gemsDropConfigVersion_.Value; set => gemsDropConfigVersion_.Value = value; }
    private static readonly CacheValue<string> gemsDropConfigVersion_ = Text("tw:t:GemsDropConfigVersion", when: When.Filled);

    /// <summary>Version of the lucky charm configuration.</summary>
    public static string LuckyCharmConfigVersion { get => luckyCharmConfigVersion_.Value; set => luckyCharmConfigVersion_.Value = value; }
    /// <summary>
    /// Alone among its neighbours in leaving When to the default of Text.
    /// </summary>
    private static readonly CacheValue<string> luckyCharmConfigVersion_ = Text("tw:t:LuckyCharmConfigVersion");

    /// <summary>Version of the community configuration.</summary>
    public static string CommunityConfigVersion { get => communityConfigVersion_.Value; set => communityConfigVersion_.Value = value; }
    private static readonly CacheValue<string> communityConfigVersion_ = Text("tw:t:CommunityConfigVersion", when: When.Filled);

    /// <summary>Version of the dynamic configuration.</summary>
    public static int GlobalLqConfigVersion { get => globalLqConfigVersion_.Value; set => globalLqConfigVersion_.Value = value; }
    /// <summary>
    /// From here on the versions are whole numbers, made by Number instead of Text. They compare by
    /// size, so 10 is above 9, and a version that arrives as text has to be parsed before it is
    /// assigned.
    /// </summary>
    private static readonly CacheValue<int> globalLqConfigVersion_ = Number("tw:t:GlobalLqConfigVersion");

    /// <summary>Version of the link configuration.</summary>
    public static int LinkConfigVersion { get => linkConfigVersion_.Value; set => linkConfigVersion_.Value = value; }
    private static readonly CacheValue<int> linkConfigVersion_ = Number("tw:t:LinkConfigVersion");

    /// <summary>Version of the account-login configuration.</summary>
    public static int LoginAccountConfigVersion { get => loginAccountConfigVersion_.Value; set => loginAccountConfigVersion_.Value = value; }
    private static readonly CacheValue<int> loginAccountConfigVersion_ = Number("tw:t:LoginAccountConfigVersion");

    /// <summary>Version of the bid-floor configuration.</summary>
    public static int BidFloorConfigVersion { get => bidFloorConfigVersion_.Value; set => bidFloorConfigVersion_.Value = value; }
    /// <summary>
    /// Stored apart from BidFloorConfigKey below. The two setters know nothing of each other, so
    /// code that replaces the bid-floor configuration has to assign both if both have changed.
    /// </summary>
    private static readonly CacheValue<int> bidFloorConfigVersion_ = Number("tw:t:BidFloorConfigVersion");

    /// <summary>Key of the bid-floor configuration.</summary>
    public static int BidFloorConfigKey { get => bidFloorConfigKey_.Value; set => bidFloorConfigKey_.Value = value; }
    /// <summary>
    /// Not a version but a number kept beside one. A new BidFloorConfigVersion doesn't reset it,
    /// and the old key stays until it is assigned.
    /// </summary>
    private static readonly CacheValue<int> bidFloorConfigKey_ = Number("tw:t:BidFloorConfigKey");
}
