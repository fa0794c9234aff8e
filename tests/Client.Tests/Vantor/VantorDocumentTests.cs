using Engine;
using Vantor;

namespace Duzu.Tests;

/// <summary>The library and what its service says, as documented.</summary>
public sealed class VantorDocumentTests() : ClientWorld(Documents.Now)
{
    private static VantorController Library => VantorController.Instance;
    private static AlbumController Album => AlbumController.Instance;

    [Fact]
    public void The_service_tells_which_events_there_are_and_what_waits()
    {
        VantorSharedData.ResetInstance();
        VantorController.ResetInstance();
        Library.Init(new TKVantorBridge());
        Library.InitializeSession("70415523", 55273, "Meera");
        var told = Documents.Read("Vantor/router.json")["from server"].ToArray();
        Library.OnRouterMessageReceived(told[0]);

        Assert.Equal((true, false, 120L, 45L, "50988431"),
            (Library.IsUserEligibleForFeature("MPM"), Library.IsUserEligibleForFeature("MGT"), Library.PlayerMeta.Economy.blueOrbs.free, Library.PlayerMeta.Economy.goldOrbs.free, Library.PlayerMeta.RefereeId));
        Assert.Equal(("mistalbum_3", "mistalbum-cabin_3", true, 5 * 86400L), (Album.GetIdWithSeason(), Album.GetIdWithSeason("cabin"), Album.IsFeatureActive, Album.SecondsLeft));
        // Of the season before; what a page has ready belongs to the present one.
        Assert.Equal(["mistalbum_2"], Album.Uncollected);
        Assert.Equal(17, Album.GetFeatureMinorVersions()["mistalbum"].VI);
    }
}
