namespace Duzu.Tests;

public sealed class LadderTests : OnlineLobby
{
    private void SetLadder(double days = 1) => SetContent("ladders", $$"""
        { "ladder_sale": { "title": "LADDER_SALE", "when": { "begins": "{{DateTimeOffset.UtcNow.AddHours(-1):O}}", "hours": {{24 * days}}, "everyDays": 0 }, "editions": [{ "tiers": [
          { "rewards": [[{ "coins": 300 }]] }, { "rewards": [[{ "cash": 25 }]], "price": 1 }, { "rewards": [[{ "coins": 700 }]], "clips": 2 } ] }] } }
        """);

    private static int Step => LadderSaleController.Instance.Find("ladder_sale")!.progressPointer;

    [Fact]
    public void A_ladder_goes_from_free_to_paid_to_free_and_keeps_its_place()
    {
        SetLadder();
        // Bought cash may bring more; not here.
        SetContent("treasureTrail", """{ "when": { "begins": "2020-01-01T00:00:00Z", "hours": 1, "everyDays": 0 }, "tiers": [{ "points": 1, "reward": { "coins": 1 } }] }""");
        var known = LadderSaleController.Instance.Refresh();
        Await(() => known.IsCompleted);
        LobbyEntries.LadderSale.Press();
        stage.Advance(1);
        Assert.Contains(play.Texts, text => text.EndsWith("$1", StringComparison.Ordinal));

        var collect = play.Find("FreeButton")!.Frame.Position;
        play.Tap(collect);
        play.Tap(collect);
        Await(() => Step == 1);
        stage.Advance(2);
        Assert.Equal(5300, Player.Coins);

        Tap("PaidButton");
        Tap("PayButton");
        Await(() => Step == 2 && IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        stage.Advance(3);
        Tap("CollectButton");
        stage.Advance(2);

        RestartBackend();
        known = LadderSaleController.Instance.Refresh();
        Await(() => known.IsCompleted);
        Assert.Equal((2, 75), (Step, Player.Cash));
        // Two clips lead to it; who leaves one early has seen nothing.
        Tap("FreeButton");
        stage.Advance(2);
        PopupController.Instance.HidePopup(PopupController.Instance.GetPopup(POPUPS.HOUSE_AD_POPUP, true)!.GetComponent<PopupComponent>()!);
        for (var clip = 1; clip <= 2; clip++)
        {
            Assert.Equal(clip - 1, LadderSaleController.Instance.Find("ladder_sale")!.tierAdProgress);
            Tap("FreeButton");
            stage.Advance(6);
            PopupController.Instance.GetPopup(POPUPS.HOUSE_AD_POPUP, true)!.GetComponentsInChildren<Engine.Button>().First(button => button.Object.Name == "CollectButton").Click();
            var seen = clip;
            Await(() => Step == 3 || LadderSaleController.Instance.Find("ladder_sale")!.tierAdProgress == seen);
        }
        Await(() => Step == 3);
        stage.Advance(2);
        Assert.Equal(6000, Player.Coins);
        Assert.False(LobbyEntries.LadderSale.IsThere());
    }

    [Fact]
    public void Each_ladder_reminds_of_what_is_free()
    {
        void Know()
        {
            var known = LadderSaleController.Instance.Refresh();
            Await(() => known.IsCompleted);
        }
        SetContent("ladders", """{ "starter_ladder": { "title": "STARTER_LADDER", "newForDays": 14, "editions": [{ "tiers": [{ "rewards": [[{ "coins": 300 }]] }] }] } }""");
        Know();
        Assert.Contains("starterLadder_daily_ln", DuzuCache.LnInfo);
        Assert.DoesNotContain("ladderSale_daily_ln", DuzuCache.LnInfo);
        SetLadder(days: 3);
        Know();
        Assert.DoesNotContain("starterLadder_daily_ln", DuzuCache.LnInfo);
        Assert.Contains("ladderSale_daily_ln", DuzuCache.LnInfo);
    }
}
