/*
 * Signs a player up with link data, logs in again with a known campaign and counts the campaign
 * letters in the inbox.
 */
namespace Duzu.Backend.Tests.Inbox;

public sealed class CampaignTests : RunningBackend
{
    [Theory]
    [InlineData("""{ "campaign": "lanterns" }""", 1)]
    [InlineData("""{ "campaign": "unknown" }""", 0)]
    [InlineData("no record", 0)]
    public async Task Whom_a_campaign_has_brought_is_given_its_gift_once(string link, int gifts)
    {
        var user = (await Post("/user/new_v2", ("afData", link))).Payload["user"];
        (string, string)[] player = [("pid", user["pid"].Text), ("access_token", user["access_token"].Text)];
        // This login names the known campaign in all cases, so what the sign-up said must decide
        // alone.
        await Post($"/user/{user["pid"].Text}/get_v2", [.. player, ("afData", """{ "campaign": "lanterns" }""")]);
        Assert.Equal(gifts, (await Post("/inbox/list", player)).Payload["letters"].Count(letter => letter["title"].Text == "LETTER_CAMPAIGN_TITLE"));
    }
}
