/*
 * Sends a letter whose gift is a perk of 20 percent off, takes it from the inbox and waits until
 * the season's data says 20. The data must have come with 0 before, or the change would prove
 * nothing.
 */
using Duzu.Backend.Inbox;

namespace Duzu.Tests;

public sealed class GivenDiscountTests : OnlineLobby
{
    [Fact]
    public void A_discount_that_comes_in_a_letter_lowers_the_prices_at_once()
    {
        Await(() => TokkaraPassController.Instance.TokkaraPassData != null);
        Assert.Equal(0, TokkaraPassController.Instance.TokkaraPassData!.OfferPercent);
        Service<Letters>().Send(Player.Pid, "league", new("cup", "INBOX_NEWS", "INBOX_EMPTY_TEXT")
        {
            Gift = Reward.Parse("""{ "perk": { "perks": [2], "meta": { "2": { "offerPercent": 20 } } } }"""),
        });
        FetchReceipt();
        Tap("inbox");
        Tap("TakeAll");
        Await(() => TokkaraPassController.Instance.TokkaraPassData.OfferPercent == 20);
    }
}
