/*
 * Drives the configuration controller through downloads, logins, restarts and damaged files,
 * against a content server that holds files by path and lists what it was asked for. Announce
 * brings a new dice version, Save stores a JSON document under a version, and Take runs the steps
 * of a login. Restart throws the controller away while files and cached versions stay on the
 * device, which separates what was stored from what was only in memory. Version 52 of the dice is
 * the one that ships, and a damaged download falls back to it.
 */
namespace Duzu.Tests;

public sealed class ConfigurationTests : ClientWorld
{
    private readonly ContentServer server_ = new();
    /// <summary>
    /// Asked for at every use, because Restart destroys the controller's object and a reference
    /// kept in a field would go on with the old one.
    /// </summary>
    private static ConfigurationController Config => ConfigurationController.Instance;

    public override void Dispose()
    {
        server_.Dispose();
        base.Dispose();
    }

    /// <summary>
    /// Offers a dice version and returns once the load callback has come, also where the version
    /// can't be read. With a null file the server's files stay as they are, so a version can be
    /// announced that is broken or was put there earlier.
    /// </summary>
    private void Announce(string version, string? file)
    {
        if (file != null)
            server_.Files[$"/configuration/diceconfiguration/{version}/diceconfiguration"] = ContentServer.Bundle("DiceConfiguration.asset",
                "DiceConfiguration", file);
        var loads = 0;
        void Loaded() => loads++;
        Config.RegisterCallbackForConfigLoad(ConfigType.DICECONFIG, Loaded);
        // The frame and board versions cause no download: a test that announces one dice version
        // finds a single request on the server.
        Config.CheckAndDownloadConfigurations(new() { diceConfigurationVersion = version, frameConfigurationVersion = "44", boardConfigurationVersion = "12a" });
        server_.Await(stage, () => loads > 0);
        Config.UnRegisterCallbackForConfigLoad(ConfigType.DICECONFIG, Loaded);
    }

    private static void Restart()
    {
        Config.Object.DestroyNow();
        Config.PreloadConfigurations();
    }

    /// <summary>
    /// Holds a single dice, whereas the shipped configuration has more than one. Single() on the
    /// list therefore also proves that a downloaded file is in use.
    /// </summary>
    private const string Moon =
        """{"Dices":[{"id":"moon","inventoryImageName":"die-classic"}],"DicePacks":[{"id":"p","assetId":"moon"}],"Orders":[{"Id":"default","Orders":["p"]}]}""";

    /// <summary>
    /// Runs the login steps that matter here, with the overrides first. A player without the node
    /// passes on an absent one, and that takes earlier replacements back.
    /// </summary>
    private static void Take(UserGetResponseData player)
    {
        Config.TakeOverrides(player.Node["inventoryPackOverride"]);
        Config.OnUserGet(player);
        InventoryController.Instance.OnLogin(player);
    }

    [Fact]
    public void Everything_that_ships_can_be_read()
    {
        Config.PreloadConfigurations();
        Assert.NotEmpty(Config.DiceConfiguration.DiceList);
        Assert.NotEmpty(Config.FrameConfiguration.FramePackList);
        Assert.NotEmpty(Config.BoardConfiguration.BoardPackList);
        Assert.NotEmpty(Config.EmojiPackConfiguration.EmojiPackList);
        Assert.NotEmpty(Config.EmojiConfiguration.EmojiList);
        Assert.NotEmpty(Config.GiftConfiguration.GiftList);
        Assert.NotEmpty(Config.StoreConfiguration.PacksConfig);
        Assert.NotEmpty(Config.BoosterAssetConfig.Boosters);
        Assert.NotEmpty(Config.PowerupsConfiguration.Powerups);
        Assert.NotEmpty(Config.AvatarConfiguration.AvatarData);
        Assert.NotNull(Config.ViralConfiguration.GetViralConfiguration(4));
        Assert.NotNull(Config.LuckyChestConfiguration.GetLuckyChestData("lucky"));
        Assert.NotEmpty(ConfigurationController.Pawn.Config!.AssetInfo);
        Assert.NotEmpty(ConfigurationController.TileTrail.Config!.AssetInfo);
        // Everything above must have come from what ships, without a single request.
        Assert.Empty(server_.Asked);
    }

    [Fact]
    public void A_new_version_is_taken_kept_and_replaced()
    {
        Announce("53", Moon);
        Assert.Equal("moon", Config.DiceConfiguration.Dices.Single().id);
        Assert.Single(server_.Asked);
        Restart();
        // After the restart the version and its one dice can only come from the device, as nothing
        // was announced again.
        Assert.Equal(("53", 1), (DuzuCache.CurrentDiceConfigurationVersion.Value, Config.DiceConfiguration.Dices.Length));
        Announce("54", Moon.Replace("moon", "sun"));
        Assert.Equal("sun", Config.DiceConfiguration.Dices.Single().id);
        // Taking version 54 also removes the file of 53, so old versions don't pile up.
        Assert.False(File.Exists(DownloadManager.GeneratePath("Configurations/DiceConfiguration/53/DiceConfiguration")));
    }

    [Fact]
    public void New_products_reach_the_payments_when_the_last_configuration_with_some_is_there_or_lost()
    {
        Config.PreloadConfigurations();
        var products = PaymentController.Instance.Products;
        Assert.Equal(Config.StoreConfiguration.PacksConfig.Length, Config.StoreConfiguration.PacksConfig.Count(pack => products.ContainsKey(pack.pkg_id)));
        const string Sold = """{"Dices":[{"id":"moon","name":"Moon"}],"DicePacks":[{"id":"p","assetId":"moon","purchaseInfo":{"purchaseWithNew":4"""
            + ""","packageId":"moon.1","packagePrices":["89","0.99"]}}]}""";
        server_.Files["/configuration/diceconfiguration/53/diceconfiguration"] = ContentServer.Bundle("DiceConfiguration.asset", "DiceConfiguration", Sold);
        DownloadManager.Instance.UpdateDownloadLimit(3);
        // Two versions with products are announced, and only the dice file exists. The inventory
        // update must still come, and just once: after both have been settled, not once for each.
        var lists = 0;
        void Listed() => lists++;
        InventoryController.Instance.OnInventoryUpdate.Add(Listed);
        // The store's file isn't there.
        Config.CheckAndDownloadConfigurations(new() { diceConfigurationVersion = "53", storeConfigurationVersion = "10" });
        server_.Await(stage, () => products.ContainsKey("moon.1"));
        Assert.Equal(("Moon", 89, 1), (products["moon.1"].description_text, products["moon.1"].price[0], lists));
    }

    [Fact]
    public void What_a_newer_base_configuration_leaves_out_stays_as_it_ships()
    {
        // The newer file names only grantCoins. The reload time of 1800 and the WhatsApp limit of
        // 1 must survive from the shipped one, so the merge has to reach inside PromotionConfig
        // instead of replacing it whole.
        server_.Files["/configuration/baseconfiguration/2/baseconfiguration"] = ContentServer.Bundle("BaseConfiguration.asset", "BaseConfiguration",
            """{"version":2,"PromotionConfig":{"grantCoins":true}}""");
        Config.CheckAndDownloadConfigurations(new() { baseConfigurationVersion = "2" });
        server_.Await(stage, () => Config.BaseConfiguration.version == 2);
        Assert.Equal((1800, 1), (ApplicationController.AppReloadDuration,
            Config.BaseConfiguration.PromotionConfig.LimitsArr.Find(limit => limit.Type == PromotionType.WhatsApp)?.Value));
    }

    [Fact]
    public void Starter_packs_have_looks_of_their_own_version()
    {
        var handler = StarterPackAssetConfignHandler.CreateSingleTon();
        Config.PreloadConfigurations();
        Assert.NotNull(handler.Config!.GetBgDlcAssetData("1"));
        server_.Files["/configuration/starterpackassetconfig/4/starterpackassetconfig"] = ContentServer.Bundle("starterpackassetconfig",
            "StarterPackAssetConfig", """{"starterPackAssets":[{"assetPackId":"9","bgAsset":{"bundleName":"sun"}}]}""");
        var (heard, packs) = ("", StarterPackController.Instance);
        // The pack is offered before version 4 with its look "9" is loaded. A bundle name settled
        // only here would miss "sun".
        packs.OnUserGet(new() { starterPack = new() { Pkg_Id = "starter", Price = [79, 1], assetPackId = "9" }, startPackTimeLeft = 60 });
        handler.DownloadAndLoadAssetConfig("4", () => heard = handler.LastLoadedVersion());
        server_.Await(stage, () => heard != "");
        Assert.Equal(("4", "sun"), (heard, handler.Config.GetBgDlcAssetData("9")!.bundleName));
        // Also for one that is offered already.
        Assert.Equal("sun", packs.GetFeatureBundlePacks()["starter"].AssetBundleName);
    }

    [Fact]
    public void The_server_can_go_back_to_the_version_that_ships()
    {
        Announce("53", Moon);
        // The shipped version number is served with a file of its own. That a single "classic" is
        // found shows that this file is used and not the longer shipped list.
        Announce("52", Moon.Replace("moon", "classic"));
        Assert.Equal(("classic", "52"), (Config.DiceConfiguration.Dices.Single().id, DuzuCache.CurrentDiceConfigurationVersion.Value));
    }

    [Fact]
    public void Configurations_of_events_end_with_them()
    {
        // The last argument is the end in seconds. Advancing by 11 passes the end of "spring" at
        // 10 but not that of "summer" at 100. "CoOpOther" begins with the same letters and must
        // not be mixed in when "CoOp" is loaded.
        Config.SaveFeatureConfigs("CoOp", "spring", Document(1), Utils.SecondsNow() + 10);
        Config.SaveFeatureConfigs("CoOp", "summer", Document(2), Utils.SecondsNow() + 100);
        Config.SaveFeatureConfigs("CoOpOther", "spring", Document(3), Utils.SecondsNow() + 100);
        TW.DiskCacheHandler.Forget();
        Assert.Equal([1, 2], Config.LoadFeatureConfigs("CoOp").Values.Select(document => document["value"].Int));
        stage.Advance(11);
        Assert.Equal(["summer"], Config.LoadFeatureConfigs("CoOp").Keys);
        // An event that has ended is gone from the store too, not merely left out of the answer.
        Assert.Equal(["CoOp/summer/config"], TW.DiskCacheHandler.getInstance().GetAllSectionsWithPrefix("CoOp/"));
    }

    [Fact]
    public void A_damaged_file_brings_back_what_ships_and_is_fetched_again()
    {
        Announce("53", Moon);
        // The cached version still says 53 while its file is useless. The restart has to notice
        // this and set the version back to 52, or the server's 53 would look like something the
        // device already has.
        File.WriteAllText(DownloadManager.GeneratePath("Configurations/DiceConfiguration/53/DiceConfiguration"), "half");
        Restart();
        Assert.Equal(("52", true), (DuzuCache.CurrentDiceConfigurationVersion.Value, Config.DiceConfiguration.Dices.Length > 1));
        // Null leaves the good file from the first call on the server, so the same version can be
        // fetched a second time.
        Announce("53", null);
        Assert.Equal("moon", Config.DiceConfiguration.Dices.Single().id);
    }

    [Theory]
    [InlineData(null)]
    [InlineData("""{"Dices":[],"DicePacks":[null]}""")]
    public void A_version_that_cannot_be_read_leaves_the_present_one(string? record)
    {
        Announce("53", Moon);
        // With a null record these three bytes are what is downloaded, which is no bundle at all.
        // The other row overwrites them with a proper bundle whose pack list holds a null, so the
        // failure comes later, in the record.
        server_.Files["/configuration/diceconfiguration/60/diceconfiguration"] = [1, 2, 3];
        Announce("60", record);
        Assert.Equal("moon", Config.DiceConfiguration.Dices.Single().id);
        Restart();
        Assert.Equal(("moon", "53"), (Config.DiceConfiguration.Dices.Single().id, DuzuCache.CurrentDiceConfigurationVersion.Value));
    }

    /// <summary>
    /// Builds the login's override node from pairs of a pack's id and the id of the pack that takes
    /// its place.
    /// </summary>
    private static JSONNode Packs(params (string, string)[] replaced) =>
        Records.ToNode(new Dictionary<string, object>
        {
            ["inventoryPackOverride"] = new Dictionary<string, object> { ["dice"] = replaced.ToDictionary(pair => pair.Item1, pair => pair.Item2) },
        });

    [Fact]
    public void A_login_brings_packs_and_versions()
    {
        server_.Files["/configuration/pawnskinconfiguration/2/pawnskinconfiguration"] = ContentServer.Bundle("pawnskinconfiguration", "PawnSkinConfiguration",
            """{"assetInfoList":[{"id":"fox"}]}""");
        var packs = Config.DiceConfiguration.DicePacks;
        var user = new UserGetResponseData
        {
            downloadManagerLimit = 3, enableInGameDownload = true,
            Node = Packs((packs[0].id, packs[1].id)),
            tolvi_config_versions = JSONNode.Parse("""{"pawnConfigurationVersion":"2","diceConfigurationVersion":"52"}"""),
        };
        Take(user);
        // Called without versions, it works on those the login has just brought, so Take has to
        // come first. Dice version 52 is there already, which leaves the pawns as the one request.
        Config.CheckAndDownloadConfigurations();
        server_.Await(stage, () => DuzuCache.CurrentPawnConfigurationVersion.Value == "2");
        Assert.Equal("fox", ConfigurationController.Pawn.Config!.AssetInfo.Keys.Single());
        Assert.True(Config.isLatestConfigAvailable(ConfigType.PAWN));
        Assert.Same(packs[1], Config.DiceConfiguration.DicePackList[packs[0].id]);
        Assert.Single(server_.Asked);
    }

    [Fact]
    public void A_document_that_a_login_brings_is_kept_and_its_version_told_at_the_next()
    {
        var answer = new UserGetResponse();
        answer.user.Deserialize(JSONNode.Parse("""{ "achievementConfig": { "version": "7", "config": { "value": 1 } }, "linkConfig": { "version": 4 } }"""));
        LoginSteps.Login.Run(answer);
        // One version arrives as text and the other as a number, and each is cached in its own
        // kind. The next login sends both as text.
        server_.Await(stage, () => (DuzuCache.AchievementConfigVersion.Value, DuzuCacheReaderWriter.Instance.GetIntFromCache("tw:t:LinkConfigVersion")) == ("7", 4));
        var form = new Dictionary<string, string>();
        LoginSteps.Params.Run(form);
        Assert.Equal(("7", "4"), (form["achievementConfigVersion"], form["linkConfigVersion"]));
    }

    [Fact]
    public void A_version_that_is_refused_keeps_no_other_from_being_fetched()
    {
        server_.Files["/configuration/tiletrailconfiguration/2/tiletrailconfiguration"] = ContentServer.Bundle("tiletrailconfiguration",
            "TileTrailConfiguration", """{"assetInfoList":[{"id":"comet"}]}""");
        // "../2" would lead out of the folder and is refused before any request is made. The
        // single request counted below is that of the trail.
        Config.SetServerConfigVersions(new() { pawnConfigurationVersion = "../2", trailConfigurationVersion = "2" });
        Config.CheckAndDownloadConfigurations();
        server_.Await(stage, () => ConfigurationController.TileTrail.LastLoadedVersion() == "2");
        Assert.Single(server_.Asked);
    }

    [Fact]
    public void Packs_are_replaced_for_one_player()
    {
        var dice = new DiceConfiguration
        {
            DicePacks = [new() { id = "A", name = "a" }, new() { id = "B", name = "b" }, new() { id = "Z", name = "z" }],
            Orders = [new() { Id = "default", Orders = ["A", "X", "A"] }],
        };
        dice.Initialize();
        // Packs are replaced by one step only: A shows b and not z, although B is itself replaced
        // by Z. In the order the first A ends as Z, as A to B and then B to Z give, while the
        // second A stays. X stays too, because there is no pack Q.
        dice.UpdateWithOverridenPack(new Dictionary<string, string> { ["A"] = "B", ["B"] = "Z", ["X"] = "Q" });
        Assert.Equal(("b", "z"), (dice.DicePackList["A"].name, dice.DicePackList["B"].name));
        Assert.Equal(["Z", "X", "A"], dice.OrderList["default"]);
    }

    [Fact]
    public void Replaced_packs_are_the_same_after_every_login_and_gone_for_the_next_player()
    {
        var dice = Config.DiceConfiguration;
        var packs = dice.DicePacks;
        // The ids are copied, since a change made in place would otherwise alter the expected
        // values along with the real ones.
        var orders = dice.OrderList.ToDictionary(order => order.Key, order => order.Value.ToArray());
        var player = new UserGetResponseData { Node = Packs((packs[0].id, packs[1].id), (packs[1].id, packs[2].id)) };
        Take(player);
        // A second login must start from the original packs. Replacing what is already replaced
        // would turn the first pack into packs[2] instead of packs[1].
        Take(player);
        Assert.Same(packs[1], dice.DicePackList[packs[0].id]);
        Take(new());
        Assert.Same(packs[0], dice.DicePackList[packs[0].id]);
        Assert.All(orders, order => Assert.Equal(order.Value, dice.OrderList[order.Key]));
    }

    private static JSONNode Document(int value) => JSONNode.Parse($$"""{"value":{{value}}}""");

    /// <summary>
    /// Stores a document in place of the old version and waits for the callback. The cached version
    /// is written only there, so it never names a document that isn't stored yet.
    /// </summary>
    private void Save(string old, string version, int value)
    {
        var saved = "";
        Config.SaveConfigurationFile(old, version, Document(value), "AchievementConfiguration", v => DuzuCache.AchievementConfigVersion.Value = saved = v);
        server_.Await(stage, () => saved != "");
    }

    [Fact]
    public void Documents_survive_a_restart_and_a_lost_one_is_asked_for_again()
    {
        Save("", "1", 10);
        Save("1", "2", 20);
        // Saving version 2 with "1" as the old one has removed the file of version 1.
        Assert.False(Config.IsConfigDownloaded("Configurations/AchievementConfiguration/1/AchievementConfiguration"));
        Restart();
        var values = new List<int>();
        Config.LoadConfigurationAsJson("AchievementConfiguration", "2", node => values.Add(node["value"].Int));
        Restart();
        // The restart comes before the deletion, so that no copy in memory can stand in for the
        // lost file. The callback then isn't called, which is why no -1 is in the list, and the
        // emptied version makes the server send the document again.
        File.Delete(DownloadManager.GeneratePath("Configurations/AchievementConfiguration/2/AchievementConfiguration"));
        Config.LoadConfigurationAsJson("AchievementConfiguration", "2", node => values.Add(-1));
        Assert.Equal([20], values);
        Assert.Equal("", DuzuCache.AchievementConfigVersion.Value);
    }

    [Fact]
    public void A_document_that_nobody_can_read_is_asked_for_again()
    {
        static void Fail(JSONNode document) => throw new FormatException();
        Save("", "1", 10);
        // The reader's exception reaches the caller, and version 2 must not be recorded. The short
        // advance gives a save that was wrongly begun the time to show itself.
        Assert.Throws<FormatException>(() => Config.TakeConfiguration("AchievementConfiguration", Document(20), "2", DuzuCache.AchievementConfigVersion, Fail));
        stage.Advance(.1);
        Assert.Equal("1", DuzuCache.AchievementConfigVersion.Value);
        Restart();
        // Without a new document the stored one is read, and the reader fails on it too. This time
        // nothing is thrown: the version is emptied instead, so that the document is asked for
        // again.
        Config.TakeConfiguration("AchievementConfiguration", JSONNode.None, "", DuzuCache.AchievementConfigVersion, Fail);
        Assert.Equal("", DuzuCache.AchievementConfigVersion.Value);
    }

    [Fact]
    public void A_long_document_is_read_aside_and_gives_way_to_a_newer_one()
    {
        Save("", "1", 10);
        Restart();
        // The newer one comes just as the reading begins: a short document may be read at once.
        void Renew(string[] statistic)
        {
            if (statistic.Contains("config_async_load")) Config.UpdateConfigCacheEntry("AchievementConfiguration", "2", Document(20));
        }
        // The load counts this statistic as it begins, which lets Renew slip version 2 in at
        // exactly that moment. It is removed directly after the call, or the second load below
        // would set it off again.
        TW.StatsController.OnCountV2.Add(Renew);
        var load = Config.LoadConfigurationAsync("AchievementConfiguration", "1");
        TW.StatsController.OnCountV2.Remove(Renew);
        server_.Await(stage, () => load.IsCompleted);
        // The overtaken load ends without a document instead of handing out the older one.
        Assert.False(load.Result.Exists);
        // The entry in memory wins over the version asked for: "1" is requested and the value 20
        // of version 2 comes back.
        Assert.Equal(20, Config.LoadConfigurationAsync("AchievementConfiguration", "1").Result["value"].Int);
        Assert.Throws<UnauthorizedAccessException>(() => Config.IsConfigDownloaded("../settings.json"));
    }

    [Theory]
    [InlineData("..")]
    [InlineData("a/b")]
    [InlineData("../../elsewhere")]
    [InlineData("a\\b")]
    public void A_version_is_never_a_path(string version)
    {
        Exception? refused = null;
        // The refusal goes to the fault callback and is not thrown. It has to come before the call
        // returns, as the check follows without a wait.
        Config.SaveConfigurationFile("", version, Document(1), "AchievementConfiguration", null, fault => refused = fault);
        Assert.IsType<UnauthorizedAccessException>(refused);
    }

    private sealed class Numbers : IConfigParser<string>
    {
        public string? ParseConfig(JSONNode node) => node["n"].Exists ? node["n"].Text : throw new FormatException("no n");
    }

    [Fact]
    public void A_features_own_document_is_kept_by_its_handler()
    {
        // A name of its own for every run keeps the handler and its folder apart from those of
        // earlier runs.
        var name = "numbers" + Guid.NewGuid();
        var handler = JsonConfigHandler<string>.CreateSingleton(new(name), new Numbers());
        Assert.Equal(ConstantsDuzu.NO_CONFIG_VER, handler.LastLoadedVersion());
        handler.ReplaceAndSaveNewConfig(JSONNode.Parse("""{"version":"a","n":1}"""));
        // This document has a version but no "n", so the parser throws. The next one has "n" but
        // no version. Neither may displace version "a", in memory or, as PreLoad then shows, on
        // the device.
        handler.ReplaceAndSaveNewConfig(JSONNode.Parse("""{"version":"b"}"""));
        handler.ReplaceAndSaveNewConfig(JSONNode.Parse("""{"n":2}"""));
        Assert.Equal(("1", "a"), (handler.Config, handler.LastLoadedVersion()));
        handler.PreLoad();
        Assert.Equal(("1", "a"), (handler.Config, handler.LastLoadedVersion()));
        Assert.Contains(counted, c => c.EndsWith("a_replace_parsing_fail"));
        handler.ReplaceAndSaveNewConfig(JSONNode.Parse("""{"version":"c","n":3}"""));
        Assert.Equal("3", handler.Config);
        // Only folders that still hold a file count, so an emptied folder of version "a" may
        // remain.
        Assert.Equal(["c"], Directory.GetDirectories(AppFolder.Inside("Configurations", name)).Where(d => Directory.GetFiles(d).Length > 0)
            .Select(Path.GetFileName));
    }
}
