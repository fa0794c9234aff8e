/*
 * Checks that the cash treasure trail shows its prizes in the sequential grant popup, whether
 * bought cash has led to them or a notification brings them. Both tests wait until the trail is
 * enabled before they give it points.
 */
namespace Duzu.Tests;

public sealed class TrailDocumentTests() : DocumentedLobby("CashTreasureTrail")
{
    [Fact]
    public void Prizes_that_a_gifts_cash_has_led_to_are_shown()
    {
        var trail = CashTreasureTrailController.Instance;
        Await(() => trail.IsCashTreasureTrailEnabled);
        // In a line of text pieces have a name, too.
        Assert.Equal("Pieces \u2068x5\u2069", BundleItemCard.Describe(new(TokkaraPassReward.RewardType.fragments, "RARE", 5)));
        _ = trail.CashPurchased(20);
        Await(() => PopupController.Instance.IsActive(POPUPS.SEQUENTIAL_GRANT_POPUP));
        Assert.Equal(260, trail.totalPoints);
        Assert.Empty(Differences);
    }

    [Fact]
    public void Prizes_that_come_with_news_of_a_clip_are_shown_and_added_once()
    {
        var trail = CashTreasureTrailController.Instance;
        Await(() => trail.IsCashTreasureTrailEnabled);
        var coins = UserController.Instance.User!.Coins;
        // The same news, with the same param1, is handled twice before the popup is awaited. The
        // value in param9 is JSON that holds more JSON as a string, hence the escaped quotes.
        for (var times = 0; times < 2; times++)
            PushNotifController.Instance.HandleNotif(new Dictionary<string, string>
            {
                ["typenew"] = "19", ["param1"] = "coins;server|tx-8812|3|0",
                ["param9"] = """{"cashTreasureTrail":"{\"pointsAdded\":true,\"totalPoints\":263,\"rewards\":{\"coins\":1200}}"}""",
            }, clicked: false);
        Await(() => PopupController.Instance.IsActive(POPUPS.SEQUENTIAL_GRANT_POPUP));
        stage.Advance(3);
        Tap("CollectButton");
        stage.Advance(3);
        // One tap must end it: 1200 coins more, not 2400, and no second popup waiting behind the
        // first.
        Assert.Equal((263, coins + 1200, false),
            (trail.totalPoints, UserController.Instance.User!.Coins, PopupController.Instance.IsActive(POPUPS.SEQUENTIAL_GRANT_POPUP)));
    }
}
