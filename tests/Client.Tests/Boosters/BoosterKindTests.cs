namespace Duzu.Tests;

/// <summary>
/// Checks that each booster type but None has its entry, texts and picture, and that a broken
/// record in the user's data doesn't cost the others.
/// </summary>
public sealed class BoosterKindTests
{
    [Fact]
    public void Every_booster_is_in_the_list_and_has_its_words_and_picture()
    {
        using var stage = new TestStage();
        // The enum drives the loop, so a new type is tested without a change here.
        foreach (var type in Enum.GetValues<BoosterType>().Where(type => type != BoosterType.None))
        {
            Assert.True(BoosterKind.Of(type) != null, $"{type} isn't in BoosterKind.All");
            var info = BoosterController.GetBoosterAssetInfoByType(type);
            Assert.True(info.Name.Length > 0, $"{type} isn't in BoosterAssetConfig.json");
            foreach (var token in new[] { info.Name, info.Description })
                Assert.True(TWLanguageManager.Instance.ContainsToken(token), $"{type} has no text {token}");
            Assert.True(Duzu.Art.Pictures.Named(info.Image) != null, $"{type} has no picture {info.Image}");
        }
    }

    /// <summary>
    /// Key 1 holds a number where an object belongs and is dropped; key 2 holds an empty object,
    /// which is enough to be kept.
    /// </summary>
    [Fact]
    public void One_that_nobody_can_read_costs_no_other() =>
        Assert.Equal([(BoosterType)2], BoostersData.ReadUserData(JSONNode.Parse("""{ "1": 3, "2": {} }""")).Keys);
}
