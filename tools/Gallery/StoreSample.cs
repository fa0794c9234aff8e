/*
 * Puts fixed data into the shop, purse, treasure trail and purchase views, where a running game
 * would have the server's answers. Where a sample needs controller state, it fills the shared
 * controller instances first and only then initialises or opens the popup it finds in the view.
 * The shop's setup sits in StoreSample.Stock, which EmptyPurseSample calls too, and Stock builds
 * its coin and cash offers with Packs. The environment variable SAMPLE picks variants of the store
 * and of the purchase popup.
 */
namespace Gallery;

internal sealed class StoreSample : ISample
{
    public string View => "Popups/Lobby/BuyPopup_New";

    /// <summary>SAMPLE=rentals shows another section.</summary>
    public void Fill(SceneObject view)
    {
        SampleItems.Give();
        Stock();
        SampleChests.Take();
        SampleSeason.Take();
        (TokkaraPassController.Instance.TokkaraPassData!.isPaidUser, TokkaraPassController.Instance.TokkaraPassData.nameInGold) = (false, false);
        var store = view.GetComponent<BuyPopupnew>()!;
        store.OnPopupEnable();
        // SAMPLE works in two places: the value "first" also puts coins on sale inside Stock, and
        // whatever the value is goes to ScrollTo as the section. When it is unset the pattern
        // doesn't match and the store isn't scrolled.
        if (Environment.GetEnvironmentVariable("SAMPLE") is { } section) store.ScrollTo(section);
    }

    /// <summary>
    /// Sets up the shop without touching a view, so that other samples can call it before they open
    /// their own popup.
    /// </summary>
    public static void Stock()
    {
        ConfigurationController.Instance.PreloadConfigurations();
        foreach (var shown in new[]
        {
            ExperimentNames.DUZU_CURRENCY_SKU_NEW_UI, ExperimentNames.DUZU_DISCOUNT_MENTIONS, ExperimentNames.DUZU_STORE_TAGS,
            ExperimentNames.DUZU_STORE_REWARDS_OPTIMISATION, ExperimentNames.DUZU_STORE_COIN_OPTIMISATION,
            ExperimentNames.DUZU_STORE_BUNDLE_ANIM,
        })
            ExperimentController.Instance.AddExperiment(shown, 2);
        // The sale timer gets variant 3 where the experiments above get 2. The timer's own data
        // comes from Packs, and only for packs with a sale.
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_CURRENCY_SKU_SALE_TIMER, 3);
        // These ids must be spelled as Packs builds them, currency, "_pack_" and price, or the
        // tags point at no pack.
        StoreController.Instance.OnStoreTagConfigReceived(new()
        {
            data = { MostBought = ["coins_pack_5", "cash_pack_5"], BestValue = ["coins_pack_50", "cash_pack_50"] },
        });
        BundleSamples.Take("store", BundleSamples.All);
        // Cash is on sale by 25 percent in each run, coins by 50 only with SAMPLE=first. Otherwise
        // the coin packs get sale 0 and so no discount at all.
        StoreController.Instance.Take(new StoreLogin
        {
            viewData = new()
            {
                coinsPacksInfo = Packs("coins", Environment.GetEnvironmentVariable("SAMPLE") == "first" ? 50 : 0, 2000, 4400, 12000, 26000, 56000, 150000),
                gemsPacksInfo = Packs("cash", 25, 20, 44, 120, 260, 560, 1500),
            }
        });
        StoreController.Instance.OnStoreRewardConfigReceived(new StoreRewardMeta
        {
            RewardType = StoreRewardType.FREE, Coin = new() { Qty = 250, CooldownTime = 86_340_000 },
            Cash = new() { Qty = 2, ClaimStatus = true },
        });
    }

    /// <summary>
    /// Pairs each amount with the price at the same position; Zip stops at the shorter list, so a
    /// seventh amount would be dropped silently. A sale raises the amount and leaves the price
    /// alone: cash 44 with sale 25 becomes 44 * 125 / 100 = 55 in cash_pack_2, with 44 kept as the
    /// crossed-out amount. The division is between whole numbers and cuts off fractions. With sale
    /// 0 the amount stays as it is and discountInfo is null.
    /// </summary>
    internal static List<PackResponse> Packs(string currency, int sale, params long[] amounts) =>
        [.. amounts.Zip([1, 2, 5, 10, 20, 50], (amount, price) => new PackResponse
        {
            pkgId = $"{currency}_pack_{price}",
            grantInfo = new()
            {
                basePrice = amount * (100 + sale) / 100, basePriceForDiscount = amount,
                discountInfo = sale == 0 ? null : new()
                {
                    crossPrice = amount, offerPercent = sale,
                    offerApplied = new()
                    {
                        [DiscountInfo.First] = [],
                        [DiscountInfo.FeatureForCashAndCoinSaleTimer] = new() { ["offer_percent"] = $"{sale}", ["timer_delta"] = "40000000" },
                    },
                },
            },
        })];
}

internal sealed class EmptyPurseSample : ISample
{
    public string View => "Popups/Common/NewInsufficientFundsPopup";

    public void Fill(SceneObject view)
    {
        StoreSample.Stock();
        AdsController.Instance.OnUserGetResponse(new() { ads_reward = 100, offerwallData = { viewCount = 3 } });
        // The amount is counted from the player's own coins, so it stays 16,000 above the purse
        // however many coins the sample player is given.
        view.GetComponent<NewInsufficientFundsPopup>()!.Init(ItemTypes.Coins, SamplePlayer.SignIn().Coins + 16_000, true, "LOWER_STAKE_BUTTON", () => { }, "");
    }
}

internal sealed class PlainEmptyPurseSample : ISample
{
    public string View => "Popups/Common/InsufficientFundsPopup";

    public void Fill(SceneObject view)
    {
        AdsController.Instance.OnUserGetResponse(new() { ads_reward = 100, offerwallData = { viewCount = 3 } });
        view.GetComponent<InsufficientFundsPopup>()!.Init(ItemTypes.Coins, true, "");
    }
}

internal sealed class StoreNewsSample : ISample
{
    public string View => "Popups/Lobby/ChestOnStore/FeatureReleasePopup";

    public void Fill(SceneObject view)
    {
        SampleChests.Take();
        // First throws if no section is called "chests", so renaming that section breaks this
        // sample.
        var section = StoreSections.All.First(section => section.Name == "chests");
        view.GetComponent<GenericFeatureReleasePopup>()!.Init(section, [.. section.GetCardsData()]);
    }
}

internal sealed class TreasureTrailSample : ISample
{
    public string View => "Widgets/CashTreasureTrail";

    public void Fill(SceneObject view)
    {
        string[] rewards =
        [
            """{"coins": 500}""",
            """{"fragments": {"reward": {"skuByRarityNumber": {"RARE": 1}, "grantedFragmentsByRarity": {"RARE": 5}}}}""",
            """{"coins": 3000}""", """{"chests": {"reward": {"GOLD": {"count": 1}}}}""",
            """{"fragments": {"reward": {"skuByRarityNumber": {"EPIC": 1}, "grantedFragmentsByRarity": {"EPIC": 12}}}}""",
            """{"assets": {"reward": {"dice": {"id": ["23"]}}}}""",
        ];
        // Read by the index of the reward, so there must be at least as many thresholds as
        // rewards.
        long[] points = [20, 60, 140, 300, 600, 1200];
        var config = new TkCashTreasureTrailConfig { version = "sample" };
        foreach (var (i, reward) in rewards.Index())
        {
            // The key under which a reward is stored is the number its tier lists in rewards: tier
            // "2" needs 140 points and points to reward 2, the 3000 coins.
            config.Rewards_[$"{i}"] = JSONNode.Parse(reward);
            config.tiers[$"{i}"] = new() { tasksPointsRequired = $"{points[i]}", rewards = [i] };
        }
        // The view itself isn't touched; it depends on the controller alone. With 90 points the
        // player is past the thresholds 20 and 60 and still short of 140.
        CashTreasureTrailController.Instance.OnLogin(new()
        {
            isCurrentCycleActive = true, totalPointsCollected = 90, endTime = 200_000_000, Config = Records.ToNode(config),
        });
    }
}

internal sealed class PurchaseSample : ISample
{
    public string View => "Popups/Lobby/StoreRewardPopup";

    public void Fill(SceneObject view)
    {
        var popup = view.GetComponent<NewStoreReward>()!;
        // Only "pieces" shows fragments. An unset SAMPLE is null and takes the default arm, as
        // does each other value.
        popup.Init(Environment.GetEnvironmentVariable("SAMPLE") switch
        {
            "pieces" => new() { fragments = new() { ["RARE"] = new() { ["dice_13"] = 4 } } },
            _ => new()
            {
                coins = 5000, cash = 30,
                assets = new() { ["dice"] = new() { assetType = "dice", assetId = [11] }, ["frame"] = new() { assetType = "frame", assetId = [5] } },
            },
        });
        popup.OnPopupEnable();
    }
}

/// <summary>A thing that was bought alone.</summary>
internal sealed class BoughtThingSample : ISample
{
    public string View => "Gallery/More/BoughtThing";

    public void Fill(SceneObject view)
    {
        // The popup is searched for among the view's children, as it need not sit on the root of
        // this view.
        var popup = view.GetComponentInChildren<NewStoreReward>(true)!;
        popup.Init(new() { assets = new() { ["dice"] = new() { assetType = "dice", assetId = [22] } } });
        popup.OnPopupEnable();
    }
}
