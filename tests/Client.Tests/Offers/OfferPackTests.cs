using Engine;

namespace Duzu.Tests;

public sealed class OfferPackTests : OnlineLobby
{
    private static readonly string[] gifts_ = ["1", "20", "300", "4000"];

    private void Buy()
    {
        SetContent("bundles", $$"""
            { "bundles": [{ "id": "p", "title": "OFFER_PACK_FROG", "place": "offer_bundle", "price": 3, "inAll": 1, "items": [[{ "cash": 10 }]],
              "gifts": [{{string.Join(',', gifts_.Select(coins => $"[{{ \"coins\": {coins} }}]"))}}] }] }
            """);
        FetchBundles();
        stage.Advance(1);
        LobbyEntries.Find("offer_pack").Press();
        stage.Advance(1);
        Open(0);
        Assert.Equal(5000, Player.Coins);
        Tap("buyBottomButton");
        Tap("PayButton");
        CollectPurchase();
        Assert.Equal((5000, 60), (Player.Coins, Player.Cash));
    }

    private void Open(int place)
    {
        PopupController.Instance.GetPopup(POPUPS.OFFER_PACK_BUNDLE_POPUP, true)!.GetComponentsInChildren<OfferPackCard>().ElementAt(place)
            .GetComponent<Button>()!.Click();
        stage.Advance(.1);
    }

    private bool IsTold => play.Texts.Any(text => text.Contains("presents", StringComparison.Ordinal));

    [Fact]
    public void Presents_are_opened_one_by_one_and_those_left_unopened_come_all_the_same()
    {
        Buy();
        foreach (var (present, coins) in new[] { (1, 5020), (3, 9020) })
        {
            Open(present);
            // It's opened only once.
            Open(present);
            Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
            stage.Advance(3);
            Tap("CollectButton");
            Await(() => Player.Coins == coins);
        }
        PopupController.Instance.HideAllActivePopups();
        Await(() => IsTold);
        Assert.Equal(9321, Player.Coins);
        FetchReceipt();
        Assert.Equal(9321, Player.Coins);
    }
}
