using Engine;
using Vantor;

namespace Duzu.Tests;

public sealed class FeatureAssetTests : ClientWorld
{
    private readonly ContentServer server_ = new();

    public FeatureAssetTests()
    {
        AssetBundleManager.Forget();
        server_.Files["/events/1/frost"] = ContentServer.Bundle("frost", "text", "snow");
        UserController.Instance.SetCurrentUser(new());
    }

    public override void Dispose()
    {
        AssetBundleManager.Forget();
        server_.Dispose();
        base.Dispose();
    }

    private sealed class Theme : AssetBundleController<Theme>
    {
        public readonly List<string> Told = [];
        private readonly AssetBundleDetails frost_ = new() { name = "frost", version = 1, type = AssetBundleType.EVENT };

        public bool Ask()
        {
            AddCallback(this, () => Told.Add("first"), frost_);
            AddCallback(this, () => Told.Add("second"), frost_);
            CheckAndDownload(frost_);
            return IsAssetDownloaded(frost_);
        }
    }

    [Fact]
    public void A_feature_hears_of_its_own_bundles()
    {
        Assert.False(Theme.Instance.Ask());
        server_.Await(stage, () => Theme.Instance.Told.Count > 0);
        Assert.Equal(["first"], Theme.Instance.Told);
        Assert.True(Theme.Instance.Ask());
    }

    [Fact]
    public void The_stores_catalogue_brings_its_art_and_a_quests_pawns_come_before_others()
    {
        var assets = AssetController.Instance;
        server_.Files["/generic/1/summer-sale"] = ContentServer.Bundle("a", "text", "b");
        ConfigurationController.Instance.PreloadConfigurations();
        ConfigurationController.Instance.UpdateConfigCacheEntry("NewStoreConfiguration", "1", JSONNode.Parse("""{"packs":[{"pkg_id":"a"},{"pkg_id":"b","assetBundle":"Summer-Sale"}]}"""));
        assets.CheckAndDownloadStoreAssets();
        server_.Await(stage, () => assets.GetAssetBundle("Summer-Sale") != null);

        var pawns = ConfigurationController.Pawn.Config!.assetInfoList[1..3];
        foreach (var pawn in pawns) pawn.invImgDlc.version = 7;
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
        LogIn("""{"versions":{"popular":2}}""");
        Assert.False(IsThere());
        LogIn("""{"assets":[{"assetType":"Dice","ids":["nothing","","2"]}],"versions":{"popular":3}}""");
        server_.Await(stage, IsThere);
        Assert.Equal(3, DuzuCache.AssetPreDownloadVersions!["popular"]);

        // The server names them only once.
        AssetBundleManager.Forget();
        LogIn("""{"versions":{"popular":3}}""");
        server_.Await(stage, IsThere);
    }
}
