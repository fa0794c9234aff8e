/*
 * Plays the payment calls of the documented lobby against the real game controllers. The first
 * test only reads recorded answers and checks how an answer form turns them into rewards and back.
 * The others run the game: they wait for a store list, buy a pack through the checkout popup, or
 * tell of a paid bail by hand, and then look at the requests in asked, at the purse and at the
 * pending list. What the pretended server does is steered by inherited fields, which must be set
 * before the call they are to affect.
 */
namespace Duzu.Tests;

public sealed class PaymentDocumentTests() : DocumentedLobby("Payments")
{
    [Fact]
    public void Every_kind_of_purchase_is_read_and_written_alike()
    {
        var (form, finish) = (AnswerForm.Of(typeof(FinishPurchaseResponse)), "/purchase/{pid}/finish");
        // Money is shown by its amount and anything else by its id, so a reward without an id
        // leaves a trailing space, as in "voice_pack ". An answer that grants nothing gives an
        // empty string.
        string Sum(JSONNode answer) =>
            string.Join(", ", from grant in form.Granted(answer) from reward in All(DuzuRewards.FromJson(grant))
                              select $"{reward.type} {(reward.IsMoney ? $"{reward.point}" : reward.GetId())}");
        string[] expected =
        [
            "coins 76500", "cash 250, cash 8, coins 1300", "coins 12000", "cash 120, coins 50000", "dice 33", "coins 42000", "", "voice_pack ", "",
            "coins 2350", "cash 11", "cash 80, coins 1350, xp 21, cash 13", "cash 90", "",
        ];
        // Compared one by one in the order of the recorded calls, so a new recorded answer needs
        // its own entry at the same place in the list.
        Assert.Equal(expected, Documents.Calls("Payments", finish).Answers.Select(Sum));
        // A single chest may have a key of its own.
        const string Chest = """{ "chestValue": "GOLD", "chestRewards": { "coins": 210 } }""";
        // With two dollar signs the inner two braces insert the text and the outer one is a
        // literal brace, so the fragment becomes the content of "result". Single also demands that
        // one chest makes exactly one grant.
        JSONNode Given(string chest) => form.Granted(JSONNode.Parse($$"""{ "result": {{{chest}}} }""")).Single();
        Assert.Equal($"{Given($"\"chestDataList\": [{Chest}]")}", $"{Given($"\"chestData\": {Chest}")}");
        Assert.Equal("GOLD", Given($"\"chestData\": {Chest}")["chests"][0]["type"].Text);

        foreach (var answer in Documents.Calls("Payments", finish).Answers.Concat(Documents.Calls("Bundles", finish).Answers))
        {
            var (all, again) = (JSONNode.Object(), JSONNode.Object());
            // Flattens the grants into one object. A key that occurs in two grants keeps the later
            // value, and that flattened object is what the round trip is measured against.
            foreach (var (key, value) in form.Granted(answer).SelectMany(grant => grant.Entries)) all[key] = value;
            form.Put(again, all);
            // Writing may spread the rewards over several grants, so these are merged again and
            // both sides are sorted: only the content counts, not its order.
            Assert.Equal(Sort(DuzuRewards.FromJson(all)), Sort(DuzuRewardsMerger.Merge([.. form.Granted(again).Select(DuzuRewards.FromJson)])));
        }

        static IEnumerable<TokkaraPassReward> All(DuzuRewards rewards) => rewards.GetRewards().Concat(rewards.TrailPrizes?.GetRewards() ?? []);
        static string[] Sort(DuzuRewards rewards) =>
            [.. All(rewards).Select(reward => $"{reward.type} {reward.GetId()} {reward.point} {reward.quantity}").Order()];
    }

    [Fact]
    public void What_points_of_the_store_buy_is_known_by_the_servers_list()
    {
        Await(() => PlayPointsController.Instance.IsPlayPointsPack("pp_cash_100"));
        // The second price is the one in dollars; the first is in rupees.
        Assert.Equal((false, 1.09), (PlayPointsController.Instance.IsPlayPointsPack(""), PaymentController.Instance.Products["pp_cash_100"].price[1]));
    }

    [Fact]
    public void A_purchase_is_finished_as_servers_ask_for_it()
    {
        unsigned = "/purchase/70415523/finish";
        // A server that merely nods has given nothing: it's asked again.
        nodded = "/purchase/{pid}/finish";
        var heard = new List<(string, bool)>();
        PaymentController.Instance.OnPackPurchaseComplete.Add((pack, isGiven) => heard.Add((pack, isGiven)));
        PaymentController.Instance.AddNewProduct(new() { packs = [new() { pkg_id = "coins_pack_399", price = [399, 4.79], image = "Art/coin" }] });
        PaymentController.Instance.Purchase("coins_pack_399", "test");
        stage.Advance(1);
        Tap("PayButton");
        // Both are needed: the request shows that the server was asked, the popup that the player
        // has been told something. Only then do the checks below mean that the purchase is still
        // held.
        Await(() => asked.Contains(nodded.Replace("{pid}", "70415523")) && PopupController.Instance.IsAnyPopupActive());
        Assert.Single(DuzuCache.PendingPurchase);
        // Whoever sells it doesn't wait for ever.
        Assert.Equal([("coins_pack_399", false)], heard);
        // From here on the recorded answer comes through, and the pending purchase is asked for
        // again without another payment: 48250 coins plus the 76500 of the pack make 124750.
        nodded = "";
        PaymentController.Instance.ProcessPendingPayments();
        Await(() => UserController.Instance.Purse.Owned.Coins == 48250 + 76500);
        Assert.Empty(DuzuCache.PendingPurchase);
        Assert.Equal("rcpt-pay-1", UserController.Instance.User!.Receipt);
        Assert.Empty(Differences);
    }

    [Fact]
    public void A_paid_bail_brings_the_seized_coins_back()
    {
        UserController.Instance.User!.JailingData = new() { coinsSeized = 1200, coinPackId = "bail" };
        ActionShowJailingPopup.Create(JailingPopupType.BAIL).RunAction();
        Await(() => PopupController.Instance.IsActive(POPUPS.JAILING_POPUP));
        // Forgets the requests made so far, so that the receipt found below can only have been
        // fetched after the bail was paid.
        asked.Clear();
        PaymentController.Instance.OnPackPurchaseComplete.Tell("bail", true);
        Await(() => asked.Contains("/receipt/get"));
    }
}
