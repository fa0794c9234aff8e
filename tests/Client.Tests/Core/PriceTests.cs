/*
 * Checks the texts that pack prices are shown with, first from the amounts in a record and then
 * with a store lookup put in place of them.
 */
namespace Duzu.Tests;

public sealed class PriceTests : ClientWorld
{
    private static (string, string, string) Show(string json)
    {
        Utils.GetPriceInfoForPack(Records.Read<TokkaraPassPriceInfo>(json), out var price, out var before, out var percent);
        return (price, before, percent);
    }

    [Fact]
    public void A_pass_shows_its_price_and_the_one_before_the_discount()
    {
        // The price is the second amount, in dollars. The one before the discount follows from the
        // percentage: 4.99 / (1 - 0.5) = 9.98.
        Assert.Equal(("$4.99", "$9.98", "50%"), Show("""{"pkgId": "gold", "discountPkgId": "gold_full", "offerPercent": 50, "amount": [399, 4.99]}"""));
        Assert.Equal(("$1,000", "", "0%"), Show("""{"amount": [1, 1000]}"""));
    }

    [Fact]
    public void The_store_knows_prices_better_except_in_dollars()
    {
        ExperimentController.Instance.AddExperiment("duzu_local_currencies", 2);
        PaymentController.Instance.GetLocalCurrency = package => package == "gold" ? "4,49 €" : "USD 9.98";
        Assert.Equal(("4,49 €", "$9.98", "50%"), Show("""{"pkgId": "gold", "discountPkgId": "gold_full", "offerPercent": 50, "amount": [399, 4.99]}"""));
        Assert.Equal("4,49 €", Utils.GetPriceText("gold", ["399", "4.99"]));
        // The lookup answers "USD 9.98" for this package, yet the text comes from the second
        // amount: a store answer in dollars gives way to the record's own price.
        Assert.Equal("$4.99", Utils.GetPriceText("other", ["399", "4.99"]));
    }
}
