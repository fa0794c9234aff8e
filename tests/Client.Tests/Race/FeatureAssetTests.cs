/*
 * Puts a bundle on the content server under a path of type, version and name, lets RaceAssets
 * resolve the same three values, and checks that the title token arrives.
 */
namespace Duzu.Tests;

// A race has its look from the server.
public sealed partial class FeatureAssetTests
{
    [Fact]
    public void An_events_look_is_fetched_as_the_kind_that_its_configuration_names()
    {
        server_.Files["/races_of_summer/3/race-lakes"] = ContentServer.Bundle("texts", "RaceEventAssetConfig", """{"titleTextToken":"LAKES"}""");
        var look = new RaceAssets();
        look.Resolve(new() { name = "race-lakes", version = 3, type = "races_of_summer" }, () => { });
        server_.Await(stage, () => look.AssetBundleLoaded);
        Assert.Equal("LAKES", look.TitleToken);
    }
}
