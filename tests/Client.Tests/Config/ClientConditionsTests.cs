/*
 * Checks which players the JSON conditions of an offer let through, with a user signed in and with
 * none.
 */
namespace Duzu.Tests;

public sealed class ClientConditionsTests : ClientWorld
{
    [Theory]
    [InlineData("null", true)]
    [InlineData("{}", true)]
    [InlineData("""{"CountriesIncluded": ["IN"]}""", true)]
    [InlineData("""{"CountriesIncluded": ["in"]}""", false)]
    [InlineData("""{"CountriesIncluded": ["BD"]}""", false)]
    [InlineData("""{"CountriesExcluded": []}""", true)]
    [InlineData("""{"CountriesExcluded": ["IN"]}""", false)]
    [InlineData("""{"CountryByMap": {"include": {"IN": 1}}}""", true)]
    [InlineData("""{"CountryByMap": {"include": {"IN": 0}}}""", false)]
    [InlineData("""{"CountryByMap": {"exclude": {"BD": 1}}}""", false)]
    [InlineData("""{"CountryByMap": {"include": {"IN": 1}, "exclude": {"IN": 1}}}""", false)]
    [InlineData("""{"WalletRange": {"min": 100, "max": 201}}""", true)]
    [InlineData("""{"WalletRange": {"min": 100, "max": 200}}""", false)]
    [InlineData("""{"InstallOS": ["gplay"], "UnlockLevel": 1}""", true)]
    [InlineData("""{"InstallOS": ["other"]}""", false)]
    [InlineData("""{"UnlockLevel": 99}""", false)]
    [InlineData("""{"ClientVersion": 1}""", false)]
    public void An_offer_is_for_players_who_pass_every_condition(string conditions, bool passes)
    {
        // The rows probe the edges around this user. With 200 coins a maximum of 201 passes and
        // one of 200 does not, so the upper end is exclusive. Country codes are compared with
        // their case, so "in" is not IN, and a country map that only excludes BD refuses IN as
        // well.
        var user = new UserModel { Coins = 200 };
        user.userData_.country = "IN";
        UserController.Instance.SetCurrentUser(user);
        Assert.Equal(passes, Utils.IsUserPassingClientConditions(JSONNode.Parse(conditions)));
    }

    [Fact]
    public void Nobody_passes_a_condition_before_signing_in()
    {
        // No conditions means nothing to fail, even without a user. A level of 0 fails all the
        // same, since nobody is there to have it.
        Assert.True(Utils.IsUserPassingClientConditions(JSONNode.None));
        Assert.False(Utils.IsUserPassingClientConditions(JSONNode.Parse("""{"UnlockLevel": 0}""")));
    }
}
