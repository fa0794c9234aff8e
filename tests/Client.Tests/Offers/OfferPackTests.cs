/*
 * Plays an offer of two packs, each with four presents, from the lobby entry to the last coin. Buy
 * puts the packs on the server, signs in anew, opens the offer and pays for the first pack while
 * the answer to the finishing call is held back. The test then opens two of the presents by hand,
 * hides the popups and expects the other two to be credited anyway. The receipt fetched at the end
 * must not add anything a second time.
 */
namespace Duzu.Tests;

public sealed class OfferPackTests : OnlineLobby
{
    /// <summary>
    /// Each amount fills a different decimal digit, so the player's coins show which presents have
    /// been paid: 5000 + 20 = 5020, and with 4000 more 9020.
    /// </summary>
    private static readonly string[] gifts_ = ["1", "20", "300", "4000"];

    private void Buy()
    {
        var gifts = string.Join(',', gifts_.Select(coins => $"[{{ \"coins\": {coins} }}]"));
        SetContent("bundles", $$"""
            { "bundles": [{ "id": "p", "title": "OFFER_PACK_FROG", "place": "offer_bundle", "price": 3, "inAll": 1,
                "items": [[{ "assets": { "reward": { "board": { "id": ["2"] } } } }, { "coins": 9 }], [{ "cash": 10 }]], "gifts": [{{gifts}}] },
              { "id": "q", "title": "OFFER_PACK_CARPET", "place": "offer_bundle", "price": 5, "inAll": 1, "items": [[{ "cash": 20 }]], "gifts": [{{gifts}}] }] }
            """);
        SignInAnew();
        stage.Advance(1);
        LobbyEntries.Find("offer_pack").Press();
        stage.Advance(1);
        // Who has looked for them isn't told of them again.
        Assert.False(BundleController.Instance.CanShowOfferPackBundlePopup());
        // Place 0 is the first pack, whose board is still new to this player.
        Open(0);
        Assert.Equal(5000, Player.Coins);
        var scene = Scene;
        Tap("buyBottomButton");
        var answer = Delay("/finish");
        Tap("PayButton");
        Await(() => answer.IsGiven);
        // Its page comes back with it.
        Tap("next");
        Assert.Contains("$5", play.Texts);
        answer.Arrive();
        CollectPurchase();
        // What was bought is still to be seen, not what somebody would get who has it.
        Assert.Equal(scene, Scene);
        // Cash contains the pack's 10. Coins stay at 5000, because the 9 coins stand beside the
        // board as its substitute for somebody who owns it already.
        Assert.Equal((5000, 60), (Player.Coins, Player.Cash));
    }

    private static string[] Scene => [.. PopupController.Instance.GetPopup(POPUPS.OFFER_PACK_BUNDLE_POPUP, true)!.GetComponentInChildren<BundleScene>()!
        .Object.FindDeep("Things")!.GetComponentsInChildren<Picture>().Select(thing => thing.Art)];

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
        // The two left unopened, 1 and 300, have come on top of 9020.
        Assert.Equal(9321, Player.Coins);
        FetchReceipt();
        Assert.Equal(9321, Player.Coins);
    }
}
