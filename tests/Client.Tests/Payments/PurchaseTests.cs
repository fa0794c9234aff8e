using Engine;

namespace Duzu.Tests;

public sealed class PurchaseTests : OnlineLobby
{
    private volatile string lost_ = "";

    protected override string? Deliver(string path, string answer) => lost_.Length > 0 && path.EndsWith(lost_, StringComparison.Ordinal) ? null : answer;

    private static string Orders => File.Exists(AppFolder.Inside("test-store.json")) ? File.ReadAllText(AppFolder.Inside("test-store.json")) : "";
    private static bool NothingWaits => DuzuCache.PendingPurchase.Count == 0 && !Orders.Contains("orderId");

    private void Choose(string button, string pack = "coins_pack_2")
    {
        var product = PaymentController.Instance.Products.Keys.First(id => id.StartsWith(pack, StringComparison.Ordinal));
        PaymentController.Instance.Purchase(product, "test");
        PaymentController.Instance.Purchase(product, "test");
        stage.Advance(1);
        var place = play.Find(button)!.Frame.Position;
        play.Tap(place);
        play.Tap(place);
        stage.Advance(.1);
    }

    private void Collect()
    {
        Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        stage.Advance(3);
        Tap("CollectButton");
        stage.Advance(3);
    }

    private long Promised => StoreController.Instance.Offers.coins[1].amount;

    [Fact]
    public void A_pack_comes_once_when_it_is_paid_and_not_at_all_when_it_is_not()
    {
        foreach (var button in new[] { "RefuseButton", "CloseButton" })
        {
            Choose(button);
            stage.Advance(1);
            if (button == "RefuseButton") Tap("ContinueButton");
            Assert.True(NothingWaits);
        }
        Choose("PayButton");
        Await(() => NothingWaits);
        Collect();
        Assert.Equal(5000 + Promised, Player.Coins);
        RestartBackend();
        FetchReceipt();
        Assert.Equal(5000 + Promised, Player.Coins);
    }

    [Fact]
    public void What_the_game_has_not_heard_of_or_got_no_answer_to_comes_once_later()
    {
        Choose("InterruptButton");
        stage.Advance(2);
        Assert.Equal((5000, false), (Player.Coins, NothingWaits));
        // The answer is lost, and with it all that this device remembers of the order but the store's own file.
        lost_ = "/finish";
        PaymentController.Instance.ProcessPendingPayments();
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("ORDER_PROCESS_1")));
        DuzuCache.PendingPurchase.Clear();
        lost_ = "";
        RestartBackend();
        PaymentController.Instance.ProcessPendingPayments();
        Await(() => NothingWaits);
        Collect();
        FetchReceipt();
        Assert.Equal(5000 + Promised, Player.Coins);
    }
}
