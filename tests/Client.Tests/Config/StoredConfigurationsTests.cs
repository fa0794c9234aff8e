/*
 * Puts versions and files on the device as an earlier release has left them, restarts the client
 * and checks that they are found, used and reported to the server. The cache keys, folder names
 * and form fields are written out here as literals, since a renamed one would make devices lose or
 * download again what they have. Tests store first and call Restart afterwards, because
 * controllers that are already running may have read the old state. The later tests then hand in
 * answers that leave the documents out, as the server does when the device reports the version.
 */
namespace Duzu.Tests;

/// <summary>A new version of the game goes on with what the one before has stored on the device.</summary>
public sealed class StoredConfigurationsTests : ClientWorld
{
    /// <summary>
    /// Version consists of digits only, because some versions are stored as numbers and others as
    /// text.
    /// </summary>
    private const string Version = "77", Player = "47700158";
    private readonly ContentServer server_ = new();

    /// <summary>
    /// Some keys end in the player's id, so the id must be known before anything is looked up under
    /// them.
    /// </summary>
    public StoredConfigurationsTests() => DuzuCache.Pid = Player;

    public override void Dispose()
    {
        server_.Dispose();
        base.Dispose();
    }

    /// <summary>
    /// Writes to Configurations/name/version/name, the layout in which the client looks for its
    /// files. The document's name is both the outer folder and the file.
    /// </summary>
    private static void Store(string name, byte[] file)
    {
        var path = AppFolder.Inside("Configurations", name, Version, name);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllBytes(path, file);
    }

    /// <summary>Under which key the version of each document lies, what its file is called, and where the server hears of it.</summary>
    [Fact]
    public void Documents_that_the_device_has_are_told_and_not_sent_again()
    {
        (string Key, string File, string Told)[] stored =
        [
            ("tw:t:achievementConfigVersion", "AchievementConfiguration", "achievementConfigVersion"),
            ("tw:t:BundleConfigVersion", "BundlesConfiguration", "bundleConfigVersion"),
            ("tw:t:ChestConfigVersion", "ChestConfiguration", "chestConfigVersion"),
            ("tw:t:LeaderboardConfigVersion", "LeaderboardConfiguration", "leaderboardConfigVersion"),
            ("tw:t:LuckySpinnerConfigVersionStr", "LuckySpinnerConfigVersion", "luckySpinConfigVersion"),
            ("tw:t:NoAdsConfigVersion", "NoAdsConfiguration", "noAdsConfigVersion"),
            ("tw:t:OfferRoundingLogicConfigVersion", "OfferRoundingLogicConfiguration", "offerRoundingLogicConfigVersion"),
            ("tw:t:PiggyConfigVersion", "PiggyConfiguration", "piggyConfigVersion"),
            ("tw:t:PPConfigVersion", "PlayPointsConfiguration", "playPointsConfigVersion"),
            ("tw:t:PromoPopupVersion", "PromoPopupConfiguration", "PromoPopupVersion"),
            ("tw:t:RentItemConfigVersion", "RentalConfiguration", "rentConfigVersion"),
            ("tw:t:NewStoreConfigVersion", "NewStoreConfiguration", "storeItemConfigVersion"),
            ("tw:t:StoreTagConfigVersion", "StoreTagConfiguration", "storeTagConfigVersion"),
            ("tw:t:VCRPacksConfigVersion", "VCRPacksConfig", "VCRPacksConfigVersion"),
            ("tw:t:TokkaraPassConfigVersion", "TokkaraPassConfiguration", "tokkaraPassConfigVersion"),
            ("tw:t:questConfigVersion" + Player, "EventsConfiguration", "tolviQuestConfigVersion"),
            ("tw:t:SLPackConfigVersion", "SLPackConfig", "SLPackConfigVersion"),
            ("tw:t:BetSelectionUIConfigVersion", "BetSelectionUIConfiguration", "betSelectionUI"),
            ("tw:cv:cash_treasure_trail", "cash_treasure_trail", "cashTreasureTrailVersion"),
            ("tw:cv:collectible", "collectible", "collection_version"),
            ("tw:t:dnPopupLimiterConfigVersion" + Player, "dNPopupLimiter", "dNPopupLimiter"),
            ("tw:cv:new_player_early_reward_grant", "new_player_early_reward_grant", "early_payer_propensity_check_version"),
            ("tw:cv:e_p_payer_config", "e_p_payer_config", "ecpm_payer_version"),
            ("tw:cv:event_multiplier", "event_multiplier", "eventsMultiplierConfigVersion"),
            ("tw:t:FreePowerUpsConfigVersion", "FreePowerupConfiguration", "freePowerup_version"),
            ("tw:t:GameExitSurveyConfigVersion", "GameExitSurveyConfiguration", "gameExitSurvey"),
            ("tw:t:InteractableThemeVersion", "InteractableConfiguration", "interTheme_version"),
            ("tw:t:LuckyCharmConfigVersion", "LuckyCharmConfiguration", "luckyCharm_version"),
            ("tw:cv:meta_offers_config", "meta_offers_config", "meta_offer_version"),
            ("tw:t:profileServiceConfigVersion" + Player, "ProfileResolve", "profileResolve"),
            ("tw:t:RecoverCoinConfigVersion", "RecoverCoinConfiguration", "recoverCoinConfigVersion"),
            ("tw:t:StarterLadderConfigVersion", "StarterLadderConfiguration", "starterLadderConfigVersion"),
            ("tw:t:LadderSaleConfigVersion", "LadderSaleConfiguration", "ladderSaleConfigVersion"),
            ("tw:t:UXCamStatMapConfigVersion", "UXCamStatMapConfiguration", "uxCamStatMap"),
        ];
        // The content hardly matters here: a file that holds just its version is enough for the
        // version to be reported. Key and file name often differ, as with BundleConfigVersion and
        // BundlesConfiguration, so neither can be derived from the other.
        foreach (var (key, file, _) in stored)
        {
            StoredSettings.Current.SetText(key, Version);
            Store(file, System.Text.Encoding.UTF8.GetBytes($$"""{ "version": "{{Version}}" }"""));
        }
        (string Key, string Told)[] numbered =
        [
            ("tw:t:LinkConfigVersion", "linkConfigVersion"), ("tw:t:LoginAccountConfigVersion", "loginAccountConfigVersion"),
            ("tw:t:GlobalLqConfigVersion", "lqConfigVersion"), ("tw:t:BidFloorConfigVersion", "bidFloorConfigVersion"),
            ("tw:t:BidFloorConfigKey", "bidFloorConfigKey"),
        ];
        // These versions are kept as integers and need SetInt. They have no file in this test, and
        // their numbers are reported all the same.
        foreach (var (key, _) in numbered) StoredSettings.Current.SetInt(key, int.Parse(Version));
        Restart();
        var told = new Dictionary<string, string>();
        // The fields are spread over the forms of the plain and the extended login, so both fill
        // one dictionary before it is checked.
        LoginSteps.Params.Run(told);
        LoginSteps.ExtendedParams.Run(told);
        var asked = stored.Select(document => document.Told).Concat(numbered.Select(document => document.Told));
        // Joins the fields that are missing or carry another version. A failure thus names all of
        // them at once instead of stopping at the first.
        Assert.Equal("", string.Join(' ', asked.Where(field => told.GetValueOrDefault(field) != Version)));
    }

    /// <summary>An answer leaves out what the device has; what it has lost comes with the next one.</summary>
    [Theory]
    [InlineData("""{"bundleInfo": {"bundle": "clover"}, "fallbackCard": {"cardId": "GOLD"}}""", "clover", "GOLD", Version)]
    [InlineData("{}", null, null, "")]
    [InlineData("""{"bundleInfo": """, null, null, "")]
    [InlineData(null, null, null, "")]
    public void Documents_that_the_device_has_are_in_use(string? file, string? charm, string? card, string told)
    {
        // The same text is stored for both documents, and each reader takes its own part: the
        // charm reads bundleInfo, the bet selection reads fallbackCard. The other rows stand for
        // an empty document, one that breaks off and one that is missing although its version is
        // recorded.
        foreach (var (key, name) in new[]
        {
            ("tw:t:LuckyCharmConfigVersion", "LuckyCharmConfiguration"), ("tw:t:BetSelectionUIConfigVersion", "BetSelectionUIConfiguration"),
        })
        {
            StoredSettings.Current.SetText(key, Version);
            if (file != null) Store(name, System.Text.Encoding.UTF8.GetBytes(file));
        }
        Restart();
        var bets = BetSelectionUIController.Instance;
        // The answer says that the feature is active but brings null as its data, so a card can
        // only come from the stored file.
        bets.OnExtendedLogin(new() { dataNode = JSONNode.Parse("""{"betSelectionUI": {"featureActive": true, "data": null}}""") });
        Assert.Equal((charm, card), (LuckyCharmLoginData.From(JSONNode.Parse("""{"version": "77"}""")).Config?.bundleInfo?.name,
            bets.GetCard(RuleType.CLASSIC, GameType.TYPE_1v1, 500)?.cardId));
        // For a document that can't be used the version is emptied, even for "{}", which is valid
        // JSON. If it stayed at 77, the server would go on leaving the document out.
        Assert.Equal((told, told), (DuzuCache.LuckyCharmConfigVersion.Value, DuzuCache.BetSelectionUIConfigVersion.Value));
    }

    /// <summary>The files are as earlier versions of the game have written them.</summary>
    [Fact]
    public void Quests_prices_medals_and_texts_that_the_device_has_are_in_use()
    {
        (string Key, string File, string Text)[] stored =
        [
            ("tw:t:questConfigVersion" + Player, "EventsConfiguration", """{"events":{"q1":{}},"version":"77"}"""),
            ("tw:t:RecoverCoinConfigVersion", "RecoverCoinConfiguration", """{"autoLobbyThresholdTime":{"thresholdTime":9}}"""),
            ("tw:t:achievementConfigVersion", "AchievementConfiguration",
                """{"achievements":{},"tasks":{},"localization":{"Localized_ENGLISH":{"MEDAL_KEPT":"medal"}}}"""),
            ("tw:cv:meta_offers_config", "meta_offers_config", """{"version":"77","features":{"weeklyEvents":{"a":{}}}}"""),
        ];
        // Each text holds just the entry that is looked for below, such as the quest q1 or the
        // threshold of 9, so that a match can't come from anywhere else.
        foreach (var (key, file, text) in stored)
        {
            StoredSettings.Current.SetText(key, Version);
            Store(file, System.Text.Encoding.UTF8.GetBytes(text));
        }
        // The version of the page texts is a number both in the settings and in the file, unlike
        // those in the list above, so it is stored separately.
        StoredSettings.Current.SetInt("tw:t:GlobalLqConfigVersion", int.Parse(Version));
        Store("DynamicLocalisationConfiguration", """{"version":77,"localization":{"Localized_ENGLISH":{"PAGE_KEPT":"page"}}}"""u8.ToArray());
        Restart();

        // The answers leave them out.
        QuestController.Instance.setQuestData(new() { futureEventIds = ["q1"] });
        // Only the version arrives. The medal's text has to come out of the localization part of
        // the stored achievements.
        AchievementController.Instance.LoadAchievementConfiguration(JSONNode.Parse("""{"version":"77"}"""));
        // The state names "a" as the active entry of weeklyEvents, and the stored features say
        // what "a" is. Both are needed for the last check.
        LoginSteps.Extended.Run(new() { dataNode = JSONNode.Parse("""{"recoverCoinConfigVersion":"77","metaOfferData":{"metaOfferState":{"weeklyEvents":"a"}}}""") });
        // The quest q1 is known from the stored file, so the controller must not report that it
        // lacks its configuration.
        Assert.NotEqual("config", QuestController.Instance.Missing.Lacks);
        Assert.Equal(9, RecoverCoinController.Instance.Config?.autoLobbyThresholdTime.thresholdTime);
        Assert.Equal(("medal", "page"), (LanguageManager.Instance.GetText("MEDAL_KEPT"), LanguageManager.Instance.GetText("PAGE_KEPT")));
        Assert.NotNull(MetaOffersController.Instance.GetActiveFeatureConfig("weeklyEvents"));
    }

    /// <summary>
    /// Unlike the JSON documents above, these are stored as bundles, with the name and type of the
    /// asset inside. The names follow no common pattern: the dice asset has an ending and capitals,
    /// while pawns and trails use lower case.
    /// </summary>
    [Fact]
    public void Records_that_the_device_has_fetched_are_in_use()
    {
        (string Key, string File, string Asset, string Type, string Record)[] stored =
        [
            ("duzu:current_dice_config_version", "DiceConfiguration", "DiceConfiguration.asset", "DiceConfiguration",
                """{"Dices":[{"id":"moon","inventoryImageName":"die-classic"}],"DicePacks":[{"id":"p","assetId":"moon"}],"Orders":[{"Id":"default","Orders":["p"]}]}"""),
            ("duzu:current_pawn_configuration_version", "pawnskinconfiguration", "pawnskinconfiguration", "PawnSkinConfiguration",
                """{"assetInfoList":[{"id":"fox"}]}"""),
            ("tw:cv:tiletrailconfiguration", "tiletrailconfiguration", "tiletrailconfiguration", "TileTrailConfiguration",
                """{"assetInfoList":[{"id":"comet"}]}"""),
        ];
        foreach (var record in stored)
        {
            StoredSettings.Current.SetText(record.Key, Version);
            Store(record.File, ContentServer.Bundle(record.Asset, record.Type, record.Record));
        }
        Restart();
        ConfigurationController.Instance.PreloadConfigurations();
        // Each stored record has a single entry with an id of its own, so Single() fails if the
        // shipped configuration was loaded instead.
        Assert.Equal(("moon", "fox", "comet"), (ConfigurationController.Instance.DiceConfiguration.Dices.Single().id,
            ConfigurationController.Pawn.Config!.AssetInfo.Keys.Single(), ConfigurationController.TileTrail.Config!.AssetInfo.Keys.Single()));
        // Files on the device are used without asking the server, even for a check of their
        // versions.
        Assert.Empty(server_.Asked);
    }
}
