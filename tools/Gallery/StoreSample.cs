using Duzu;
using Engine;

namespace Gallery;

internal sealed class StoreSample : ISample
{
    public string View => "Popups/Lobby/BuyPopup_New";

    public void Fill(SceneObject view)
    {
        Stock();
        view.GetComponent<BuyPopupnew>()!.OnPopupEnable();
    }

    public static void Stock()
    {
        ConfigurationController.Instance.PreloadConfigurations();
        BundleController.Instance.Take(new() { packs = [.. BundleSamples.All] });
        StoreController.Instance.Take(new()
        {
            coins = [.. Packs(1, 2000, 4400, 12000, 26000, 56000, 150000)], cash = [.. Packs(1.25, 20, 44, 120, 260, 560, 1500)],
            gifts = new() { coins = new() { qty = 250, nextQty = 300, cooldownTime = 11_520_000 }, cash = new() { qty = 2, claimStatus = true, isForClip = true, cooldownTime = 11_520_000 } },
        });
    }

    private static IEnumerable<MoneyPack> Packs(double sale, params long[] amounts) => amounts.Zip([1, 2, 5, 10, 20, 50], (amount, price) => new MoneyPack
    {
        id = $"{price}", price = price, amount = (long)(amount * sale), usualAmount = amount, salePercent = (long)(sale * 100) - 100, saleLeft = sale > 1 ? 40_000_000 : 0,
        isFirst = sale > 1, tag = price == 5 ? "STORE_BEST_VALUE" : "", bonus = (int)Math.Round(100.0 * amount / price / amounts[0]) - 100,
    });
}

internal sealed class EmptyPurseSample : ISample
{
    public string View => "Popups/Lobby/NewInsufficientFundsPopup";

    public void Fill(SceneObject view)
    {
        StoreSample.Stock();
        AdsController.Instance.OnUserGetResponse(new() { ads_reward = 100, offerwallData = { viewCount = 3 } });
        view.GetComponent<NewInsufficientFundsPopup>()!.Init(ItemTypes.Coins, 16_000, "LOWER_STAKE_BUTTON", () => { }, "");
    }
}

internal sealed class StoreNewsSample : ISample
{
    public string View => "Popups/Lobby/FeatureReleasePopup";

    public void Fill(SceneObject view)
    {
        SampleChests.Take();
        var section = StoreSections.All.First(section => section.Name == "chests");
        view.GetComponent<GenericFeatureReleasePopup>()!.Init(section, [.. section.Goods()]);
    }
}

internal sealed class TreasureTrailSample : ISample
{
    public string View => "Widgets/CashTreasureTrail";

    public void Fill(SceneObject view) => CashTreasureTrailController.Instance.Take(new()
    {
        timeLeft = 200_000_000, totalPoints = 90,
        tiers =
        [
            Tier(20, """{"coins": 500}"""), Tier(60, """{"fragments": {"reward": {"skuByRarityNumber": {"RARE": 1}, "grantedFragmentsByRarity": {"RARE": 5}}}}"""), Tier(140, """{"coins": 3000}"""),
            Tier(300, """{"chests": {"reward": {"GOLD": {"count": 1}}}}"""), Tier(600, """{"fragments": {"reward": {"skuByRarityNumber": {"EPIC": 1}, "grantedFragmentsByRarity": {"EPIC": 12}}}}"""), Tier(1200, """{"assets": {"reward": {"dice": {"id": ["23"]}}}}"""),
        ],
    });

    private static CashTreasureTrailTierData Tier(long points, string reward) => new() { tasksPointsRequired = points, reward = JSONNode.Parse(reward) };
}
