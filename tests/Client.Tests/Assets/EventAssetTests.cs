/*
 * Checks which event art AssetController fetches, keeps and drops as quests change, and how a
 * feature or the store gets bundles of its own. The controller learns of quests through the
 * delegates CurrentEvent and FutureEvent, which the tests replace to move time on from one quest
 * to the next. Asking whether art is available also starts its download, so the conditions given
 * to Await both drive the work and watch for its end. Bundles come from a ContentServer at version
 * 1.
 */
using Engine;
using Vantor;

namespace Duzu.Tests;

public sealed class EventAssetTests : ClientWorld
{
    private readonly ContentServer server_ = new();

    /// <summary>
    /// The least an event needs here: its art is always version 1 of Bundle, and HasRewards stands
    /// in for the answer about its other assets.
    /// </summary>
    private sealed record Quest(string EventId, string Bundle, bool UseStaticAsset = false, bool HasRewards = true) : IEventWithAssets
    {
        public AssetBundleParams Assets => new(Bundle, 1, AssetBundleType.EVENT, 0);
        public IEnumerable<string> GetAssetBundlesUsed() => [];
        public bool AreAssetsAvailableV2() => HasRewards;
    }

    public EventAssetTests()
    {
        AssetBundleManager.Forget();
        // The logo carries the bundle's name, so a test can tell whose art it was given.
        foreach (var name in new[] { "lanterns", "harvest", "frost" })
            server_.Files[$"/events/1/{name}"] = ContentServer.Bundle(name, nameof(EventAssetConfig), $$"""{"LogoName":"{{name}}-logo"}""");
        UserController.Instance.SetCurrentUser(new());
    }

    public override void Dispose()
    {
        AssetBundleManager.Forget();
        server_.Dispose();
        base.Dispose();
    }

    [Fact]
    public void The_running_and_the_next_quest_keep_their_art_and_old_ones_go()
    {
        var assets = AssetController.Instance;
        // With no quest set, the art counts as unavailable and the reason is "config", not a
        // bundle.
        Assert.Equal((false, "config"), (assets.AreCurrentEventAssetsAvailable(), assets.GetCurrentEventAssetsUnavailable()));
        Quest lanterns = new("1", "lanterns"), harvest = new("2", "harvest"), frost = new("3", "frost");
        (assets.CurrentEvent, assets.FutureEvent) = (() => lanterns, () => harvest);
        // The reason now names the bundle and its version, lanterns and 1. This question also sets
        // off the fetch, so GetEventAssets still gives null right after it.
        Assert.Equal((false, "lanterns_1"), (assets.AreCurrentEventAssetsAvailable(), assets.GetCurrentEventAssetsUnavailable()));
        Assert.Null(assets.GetEventAssets("1"));
        server_.Await(stage, () => assets.AreCurrentEventAssetsAvailable() && assets.AreFutureEventAssetsAvailable());
        Assert.Equal(("lanterns-logo", "harvest-logo"), (assets.GetEventAssets("1")!.LogoName, assets.GetEventAssets("2")!.LogoName));
        Assert.True(AssetBundleManager.IsBundleOnDisk("lanterns", 1) && AssetBundleManager.IsBundleOnDisk("harvest", 1));

        (assets.CurrentEvent, assets.FutureEvent) = (() => harvest, () => frost);
        // Harvest moves from next to current and frost becomes next. Lanterns is neither, so its
        // bundle leaves the disk while harvest's stays.
        server_.Await(stage, () => assets.AreFutureEventAssetsAvailable());
        Assert.NotNull(assets.GetEventAssets("3"));
        Assert.Equal((false, true), (AssetBundleManager.IsBundleOnDisk("lanterns", 1), AssetBundleManager.IsBundleOnDisk("harvest", 1)));
    }

    [Fact]
    public void An_event_without_art_of_its_own_needs_none()
    {
        var assets = AssetController.Instance;
        assets.CurrentEvent = () => new Quest("1", "", UseStaticAsset: true);
        // A static event is available at once with the reason "not_required", although it has no
        // art to give and the server is never asked.
        Assert.Equal((true, "not_required", true), (assets.AreCurrentEventAssetsAvailable(), assets.GetCurrentEventAssetsUnavailable(), assets.ShouldUseStaticAsset("1")));
        Assert.Null(assets.GetEventAssets("1"));
        Assert.Empty(server_.Asked);
    }

    private sealed class Theme : AssetBundleController<Theme>
    {
        public readonly List<string> Told = [];
        private readonly AssetBundleDetails frost_ = new() { name = "frost", version = 1, type = AssetBundleType.EVENT };

        public bool Ask()
        {
            AddCallback(this, () => Told.Add("first"), frost_);
            // The same owner is already waiting for this bundle, so the second callback is dropped
            // and Told ends up with "first" alone.
            AddCallback(this, () => Told.Add("second"), frost_);
            CheckAndDownload(frost_);
            // False on the first call, as the download has just been queued; true once the bundle
            // has come.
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
        // The key is in lower case although the pack says Summer-Sale, since the address is asked
        // for in lower case.
        server_.Files["/generic/1/summer-sale"] = ContentServer.Bundle("a", "text", "b");
        ConfigurationController.Instance.PreloadConfigurations();
        ConfigurationController.Instance.UpdateConfigCacheEntry("NewStoreConfiguration", "1", JSONNode.Parse("""{"packs":[{"pkg_id":"a"},{"pkg_id":"b","assetBundle":"Summer-Sale"}]}"""));
        assets.CheckAndDownloadStoreAssets();
        server_.Await(stage, () => assets.GetAssetBundle("Summer-Sale") != null);

        var pawn = ConfigurationController.Pawn.Config!.AssetInfo.Values.First();
        assets.ItemsForQuest = kind => kind == "pawn" ? [pawn.id] : [];
        // The quest's pawn stands second in the list, so if it is fetched first, that is due to
        // ItemsForQuest and not to the order given.
        assets.DownloadAssets(new Dictionary<string, List<DlcAsset>> { ["pawn"] = [new() { bundleName = "late", version = 7 }, new() { bundleName = pawn.assetDlc.bundleName, version = 7 }] });
        // Version 7 marks these requests in the address. The server has no such files, which
        // doesn't matter: the order of asking is what counts.
        server_.Await(stage, () => server_.Asked.Count(path => path.Contains("/pawn/7/")) > 1);
        Assert.EndsWith(pawn.assetDlc.bundleName, server_.Asked.First(path => path.Contains("/pawn/7/")));
    }
}
