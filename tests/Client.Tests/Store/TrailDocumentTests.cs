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
}
