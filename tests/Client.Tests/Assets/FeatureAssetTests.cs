/*
 * Checks when art is fetched from the test's content server: after the store's catalogue or the
 * collectibles are checked, and at login. Each test sets up a configuration or login answer,
 * triggers the check, then lets the server run the stage until the bundle or request is there.
 * Loaded bundles live in AssetBundleManager beyond a single test, so they are forgotten before and
 * after each one.
 */
namespace Duzu.Tests;

public sealed partial class FeatureAssetTests : ClientWorld
{
    private readonly ContentServer server_ = new();

    public FeatureAssetTests()
    {
        AssetBundleManager.Forget();
        UserController.Instance.SetCurrentUser(new());
    }

    public override void Dispose()
    {
        AssetBundleManager.Forget();
        server_.Dispose();
        base.Dispose();
    }

    [Fact]
    public void The_stores_catalogue_brings_its_art_and_a_quests_pawns_come_before_others()
    {
        var assets = AssetController.Instance;
        // The server has the name in lower case while the catalogue writes "Summer-Sale"; the
        // bundle must still be found under the catalogue's spelling.
        server_.Files["/generic/1/summer-sale"] = ContentServer.Bundle("a", "text", "b");
        ConfigurationController.Instance.PreloadConfigurations();
        ConfigurationController.Instance.UpdateConfigCacheEntry("NewStoreConfiguration", "1",
            JSONNode.Parse("""{"packs":[{"pkg_id":"a"},{"pkg_id":"b","assetBundle":"Summer-Sale"}]}"""));
        assets.CheckAndDownloadStoreAssets();
        server_.Await(stage, () => assets.GetAssetBundle("Summer-Sale") != null);

        var pawns = ConfigurationController.Pawn.Config!.assetInfoList[1..3];
        // Version 7 appears in the request's path, which tells these two pawns from other
        // downloads.
        foreach (var pawn in pawns) pawn.invImgDlc.version = 7;
        // The quest wants the second of the two, so list order alone would ask for the wrong one
        // first.
        assets.ItemsForQuest = kind => kind == "pawn" ? [pawns[1].id] : [];
        assets.CheckAndDownloadCollectibles();
        server_.Await(stage, () => server_.Asked.Count(path => path.Contains("/7/")) > 1);
        Assert.EndsWith(pawns[1].invImgDlc.bundleName, server_.Asked.First(path => path.Contains("/7/")));
    }

    [Fact]
    public void Popular_dice_are_fetched_at_every_login()
    {
        ConfigurationController.Instance.PreloadConfigurations();
        void LogIn(string popular) => AssetPreDownloadController.Instance.OnUserLogin(JSONNode.Parse(popular));
        bool IsThere() => AssetController.Instance.GetAssetBundle("die-cheese") != null;
        // A version without any ids has nothing to fetch.
        LogIn("""{"versions":{"popular":2}}""");
        Assert.False(IsThere());
        // The ids "nothing" and "" must not keep the die from arriving.
        LogIn("""{"assets":[{"assetType":"Dice","ids":["nothing","","2"]}],"versions":{"popular":3}}""");
        server_.Await(stage, IsThere);
        Assert.Equal(3, DuzuCache.AssetPreDownloadVersions["popular"]);

        // The server names them only once.
        AssetBundleManager.Forget();
        // With the same version and no ids, only what the earlier login left behind can bring the
        // die back.
        LogIn("""{"versions":{"popular":3}}""");
        server_.Await(stage, IsThere);
    }
}
