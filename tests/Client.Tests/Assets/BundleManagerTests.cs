/*
 * Follows asset bundles from the first request through download to disk and memory, and out again.
 * A test asks AssetBundleManager or AssetBundleRequestController, then steps the stage through
 * server_.Await until loaded_ or a callback shows that the bundle came. loaded_ counts successful
 * loads, also those from disk, while server_.Asked counts what went over the network; comparing
 * the two shows where a bundle came from. The manager's state is static, so it is forgotten before
 * and after each test.
 */
using SkiaSharp;
using Vantor;

namespace Duzu.Tests;

public sealed class BundleManagerTests : ClientWorld
{
    private readonly ContentServer server_ = new();
    private readonly List<string> loaded_ = [];

    /// <summary>
    /// Level equals the version it was served under, so reading it tells which version answered.
    /// </summary>
    public sealed class Theme { public int Level; }

    public BundleManagerTests()
    {
        AssetBundleManager.Forget();
        // Failed bundles are left out, so a count in loaded_ can be awaited as a number of usable
        // bundles.
        AssetController.Instance.m_OnAssetDownloaded.Add(bundle => { if (!bundle.HasFailed) loaded_.Add(bundle.BundleName); });
        Serve(3, 3);
        Serve(4, 4);
    }

    /// <summary>
    /// ContentServer matches the end of the address, so the key needs platform, type, version and
    /// the name in lower case, although the tests ask for "Spring".
    /// </summary>
    private void Serve(uint version, int level) =>
        server_.Files[$"/Android/themes/{version}/spring"] = ContentServer.Bundle("Look", "Theme", $$"""{"Level":{{level}}}""");

    public override void Dispose()
    {
        AssetBundleManager.Forget();
        server_.Dispose();
        base.Dispose();
    }

    /// <summary>
    /// Gives null while no version is loaded, and starts the fetch. With crc 0 the served bundle is
    /// taken whatever its checksum.
    /// </summary>
    private static Bundle? Ask(uint version, uint crc = 0) => AssetBundleManager.getAssetBundle("Spring", "themes", version, crc);

    [Fact]
    public void The_older_version_serves_until_the_newer_has_come()
    {
        Assert.Null(Ask(3));
        server_.Await(stage, () => loaded_.Count == 1);
        Assert.Equal(3, Ask(3)!.Record<Theme>()!.Level);
        // Asking for version 4 starts its download but returns the loaded version 3 meanwhile.
        var old = Ask(4)!;
        Assert.Equal(3, old.Record<Theme>()!.Level);
        server_.Await(stage, () => loaded_.Count == 2);
        // The newer bundle unloads the older, so a reference kept from before, like old, must not
        // be read any longer.
        Assert.Equal((4, false), (Ask(4)!.Record<Theme>()!.Level, old.IsLoaded));
        Assert.Equal((false, true), (AssetBundleManager.IsBundleOnDisk("spring", 3), AssetBundleManager.IsBundleOnDisk("spring", 4)));
        // The next start reads it from the disk, also without a network.
        AssetBundleManager.Forget();
        // Forget emptied the memory but not the disk, so version 4 can still load without a
        // network.
        Network.Pretended = Reachability.NotReachable;
        try
        {
            Ask(4);
            server_.Await(stage, () => loaded_.Count == 3);
        }
        finally { Network.Pretended = null; }
        // Three loads but two requests: versions 3 and 4 were fetched once each, and the third
        // load came from disk.
        Assert.Equal(2, server_.Asked.Count);
    }

    [Fact]
    public void What_was_only_to_be_fetched_is_there_for_whoever_asks_for_it_meanwhile()
    {
        AssetBundleManager.getAssetBundle("Spring", "themes", 3, 0, DownloadPriority.ON_DEMAND, onlyDownload: true);
        Assert.Null(Ask(3));
        server_.Await(stage, () => loaded_.Count == 1);
        Assert.Equal(3, Ask(3)!.Record<Theme>()!.Level);
        // The second call joined the download that was already under way instead of starting
        // another.
        Assert.Single(server_.Asked);
    }

    [Fact]
    public void The_art_of_a_quest_leaves_the_disk_when_the_next_has_come()
    {
        Ask(3);
        server_.Await(stage, () => loaded_.Count == 1);
        // Naming Spring again removes nothing; its bundle goes when a different quest, Summer, is
        // named.
        foreach (var (quest, isThere) in new[] { ("Spring", true), ("Spring", true), ("Summer", false) })
        {
            AssetController.Instance.DeletePreviousQuests(quest);
            Assert.Equal(isThere, AssetBundleManager.IsBundleOnDisk("spring", 3));
        }
    }

    [Fact]
    public void A_newer_version_comes_also_when_the_older_is_still_on_its_way()
    {
        Ask(3);
        // Starts the download of version 3, so that version 4 is asked for while the other is in
        // progress and not merely queued.
        DownloadManager.Instance.ProcessQueue();
        Ask(4);
        server_.Await(stage, () => loaded_.Count == 2);
        Assert.Equal(4, Ask(4)!.Record<Theme>()!.Level);
    }

    [Fact]
    public void A_damaged_bundle_is_refused_and_a_later_one_taken()
    {
        Ask(3, crc: 12345);
        Assert.True(AssetBundleManager.IsOnItsWay("Spring"));
        // The server notes a request before the client has judged the answer, so two requests
        // alone aren't enough: the download must have ended too.
        server_.Await(stage, () => server_.Asked.Count == 2 && DownloadManager.Instance.InProgressDownloadsCount == 0);
        Assert.False(AssetBundleManager.IsOnItsWay("Spring"));
        Assert.Equal((0, false), (loaded_.Count, AssetBundleManager.IsBundleOnDisk("spring", 3)));
        // The well-known check value of CRC-32, which ties Checksum to the common variant of the
        // algorithm.
        Assert.Equal(0xCBF43926, Checksum.Crc32("123456789"u8));
    }

    [Fact]
    public void What_ships_with_the_game_is_there_at_once()
    {
        var dice = ConfigurationController.Instance.DiceConfiguration.Dices[1];
        var bundle = AssetBundleManager.getAssetBundle(dice.inventoryImageName, AssetBundleType.DICEINVENTORYIMG, dice.inventoryImageVersion, dice.crc);
        Assert.NotNull(bundle!.Picture(dice.assetName));
        Assert.Empty(server_.Asked);
        Assert.Null(AssetBundleManager.getAssetBundle("no such thing", "generic", 0, 0));
    }

    [Fact]
    public void Assets_come_when_their_bundle_does_and_stay_while_somebody_uses_them()
    {
        var details = new AssetBundleDetails { name = "Spring", version = 3, type = "themes" };
        var requests = AssetBundleRequestController.Instance;
        var (a, b) = (new SceneObject("a").AddComponent<Owner>(), new SceneObject("b").AddComponent<Owner>());
        var levels = new List<int>();
        requests.RequestAsset<Theme>(details, "Look", a, theme => levels.Add(theme.Level));
        requests.RequestAsset<Theme>(details, "Look", b, theme => levels.Add(theme.Level));
        // Names neither asset nor owner; the factor of ten makes its answer, 30, stand out from
        // the two of 3.
        requests.RequestAsset<Theme>(details, theme => levels.Add(theme.Level * 10));
        // The asset is a Theme, so a request for it as an image must not be answered; -1 in the
        // list would show that it was.
        requests.RequestAsset<SKImage>(details, "Look", a, _ => levels.Add(-1));
        var gone = new SceneObject("c").AddComponent<Owner>();
        requests.RequestAsset<Theme>(details, "Look", gone, _ => levels.Add(-2));
        // Destroyed before the bundle arrives, so its callback must not run; -2 would show that it
        // did.
        gone.Object.DestroyNow();
        server_.Await(stage, () => levels.Count >= 3);
        Assert.Equal([3, 3, 30], levels);
        requests.ReleaseOwner(gone.Object);
        // The bundle stays in memory because b still holds it, and leaves once b is released as
        // well. The request without an owner doesn't hold it.
        requests.ReleaseOwner(a);
        Assert.True(AssetBundleManager.IsBundleInMemory("Spring"));
        requests.ReleaseOwner(b);
        Assert.False(AssetBundleManager.IsBundleInMemory("Spring"));
        details.version = 4;
        requests.RequestAsset<Theme>(details, "Look", null, theme => levels.Add(theme.Level));
        server_.Await(stage, () => levels.Count == 4);
        Assert.Equal(4, levels[^1]);
    }

    public sealed class Race : LocalizeFeatureAsset;

    [Fact]
    public void A_feature_brings_its_own_texts()
    {
        VantorController.Instance.Init(new TKVantorBridge());
        server_.Files["/themes/1/race"] = ContentServer.Bundle("Race", "Race",
            """{"LocalizationObjs":[{"language":"ENGLISH","localization":[{"Token":"RACE_TITLE_TEST","Translation":"The great race"}]}]}""");
        var came = 0;
        // The feature's texts must be in LanguageManager by the time this callback has run, since
        // the test looks one up right after.
        AssetBundleRequestController.Instance.RequestAsset<Race>(new() { name = "race", version = 1, type = "themes" }, _ => came++, true);
        server_.Await(stage, () => came == 1);
        Assert.Equal("The great race", LanguageManager.Instance.GetText("RACE_TITLE_TEST", false));
    }

    private sealed class Owner : Component;
}
