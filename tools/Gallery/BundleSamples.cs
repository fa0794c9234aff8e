/*
 * Makes up bundles, ladders and offers and opens the sales popups on them. BundleSamples writes
 * items as JSON, puts them into packs and hands these to the BundleController as a login does,
 * together with the presents for a place. A sample then starts its popup with the packs that Take
 * returns. Ladders and the packs for new players go to controllers of their own, through
 * LadderSample.Take and EarlyPacksSample.Offer. The controllers are shared, so data must be in
 * them before a popup is enabled.
 */
namespace Gallery;

internal static class BundleSamples
{
    /// <summary>
    /// Kind and id go into the JSON unescaped, so they must hold no quotes or backslashes.
    /// </summary>
    public static string Thing(string kind, string id) => $$"""{ "type": "{{kind}}", "params": { "asset_id": "{{id}}" }, "quantity": 1 }""";
    public static string Chest(string name) => $$"""{ "type": "chest", "params": { "chest_value": "{{name}}" }, "quantity": 1 }""";
    public static string Amount(string kind, int count) => $$"""{ "type": "{{kind}}", "quantity": {{count}} }""";

    /// <summary>
    /// The former price is 1.6 times the price. A price of 5 gives 8 dollars before, and in rupees
    /// 449 now and 720 before. With hours above 0 the bundle is offered once and counts down; with
    /// 0 it is there always, without a countdown, and its end is put 1000 hours ahead.
    /// </summary>
    public static BundlePackData Pack(string title, double price, double hours, params string[] items)
    {
        var percent = IapPack.PercentOff(price, price * 1.6);
        // The package id is title and price together, so packs of one title need different prices
        // to be told apart. The presents are matched by this id.
        return new()
        {
            BundleId = title, PackageId = title + price, TitleText = title, OfferText = hours > 0 ? "BUNDLE_ONCE" : "BUNDLE_ALWAYS", FinalPriceDollar = price,
            FinalPriceInr = 90 * price - 1, ActualPriceDollar = price * 1.6, ActualPriceInr = 144 * price,
            DiscountTokenText = BundlePackData.PercentOff, Discount_Qty = $"{percent}", CountDownTimer = hours > 0,
            timeline = new() { start = Time(-1), end = Time(hours > 0 ? hours : 1000) },
            DailyCap = 9, CampaignCap = 9, PopupBg = 1, configItems_ = [.. items.Select(item => Records.Read<BundleItem>(JSONNode.Parse(item)))],
        };
    }

    /// <summary>
    /// Counts from the engine's clock. The invariant culture keeps the text the same whatever
    /// language the computer has.
    /// </summary>
    private static string Time(double hours) =>
        Engine.Clock.UtcNow.AddHours(hours).ToString("yyyy-MM-ddTHH:mm:ssZ", System.Globalization.CultureInfo.InvariantCulture);

    /// <summary>
    /// Coins and cash are fixed, and the player picks two of six things besides. It is built anew
    /// at each reading, so changes to one pack don't reach the next.
    /// </summary>
    public static BundlePackData Choice
    {
        get
        {
            var pack = Pack("CUSTOM_BUNDLE", 5, 83, Amount("coins", 3000), Amount("cash", 25));
            pack.SelectableItems = new()
            {
                RequiredCount = 2, configOptions_ = [.. new[]
                {
                    ("dice", "10"), ("pawn", "7"), ("frame", "9"), ("trail", "8"), ("board", "5"), ("emojiPack", "4"),
                }.Select(thing => Records.Read<BundleItem>(JSONNode.Parse(Thing(thing.Item1, thing.Item2))))],
            };
            return pack;
        }
    }

    /// <summary>
    /// Each reading makes new packs. Whoever needs the ones that the controller has must use what
    /// Take returns.
    /// </summary>
    public static BundlePackData[] All =>
    [
        Pack("BUNDLE_WINTER", 5, 250, Thing("pawn", "10"), Thing("dice", "8"), Thing("frame", "7"), Amount("coins", 5000)),
        Pack("BUNDLE_ROYAL", 20, 0, Thing("dice", "22"), Thing("frame", "16"), Chest("EMERALD"), Amount("coins", 15000)),
        Pack("BUNDLE_GARDEN", 7, 0, Thing("board", "3"), Thing("frame", "6"), Thing("dice", "14"), Amount("coins", 4000)),
    ];

    /// <param name="place">Where players find the bundles.</param>
    /// <param name="packs">The bundles.</param>
    /// <param name="gifts">The presents on top of each bundle.</param>
    public static BundlePackData[] Take(string place, BundlePackData[] packs, params string[][] gifts)
    {
        // Presents belong to packs by position: the first list is for the first pack. A pack
        // beyond the last list gets null, and lists beyond the last pack are ignored.
        List<BundlePackMetaData> metas = [.. packs.Select((pack, i) => new BundlePackMetaData
        {
            PackageId = pack.PackageId, Rewards = i < gifts.Length ? [.. gifts[i].Select(JSONNode.Parse)] : null,
        })];
        BundleController.Instance.OnUserLogin(new() { bundles = [.. packs] });
        // Presents for the store have a field of their own; those for another place are filed
        // under its name. The bundles were handed over one step before, so that presents find
        // their packs.
        BundleController.Instance.ParseBundleMetaData(place == "store" ? new() { bundleMeta = metas } : new() { featureBundleMeta = new() { [place] = metas } });
        return packs;
    }
}

internal sealed class BundleSample : ISample
{
    public string View => "Popups/Lobby/BundleDovoredozPopup_v2";

    public void Fill(SceneObject view)
    {
        ConfigurationController.Instance.PreloadConfigurations();
        view.GetComponent<BundleDovoredozPopup_v2>()!.Init(BundleSamples.Take("store", BundleSamples.All)[0]);
        view.GetComponent<BundleDovoredozPopup_v2>()!.OnPopupEnable();
    }
}

internal sealed class BundleThingSample : ISample
{
    public string View => "Widgets/BundlePopupCard";

    public void Fill(SceneObject view)
    {
        ConfigurationController.Instance.PreloadConfigurations();
        // A single card needs no bundle: it gets its item directly, and just the configurations
        // must be loaded.
        view.GetComponent<BundlePopupCard>()!.initialise(Records.Read<BundleItem>(JSONNode.Parse(BundleSamples.Thing("dice", "22"))));
    }
}

internal sealed class RescueSample : ISample
{
    public string View => "Popups/Lobby/BundlePopup";

    public void Fill(SceneObject view)
    {
        ConfigurationController.Instance.PreloadConfigurations();
        // This popup belongs to the place coin, not to the store. The pack has no presents and
        // counts down from 20 hours.
        view.GetComponent<BundlePopup>()!.Init(
            BundleSamples.Take("coin",
                [BundleSamples.Pack("OUT_OF_CURRENCY_TITLE", 2, 20, BundleSamples.Amount("coins", 8000), BundleSamples.Amount("cash", 25))])[0],
            new("NA", "coins", "NA", "rescue"));
        view.GetComponent<BundlePopup>()!.OnPopupEnable();
    }
}

internal sealed class StarterPackSample : ISample
{
    public string View => "Popups/Common/StarterPackPopup";

    public void Fill(SceneObject view)
    {
        ConfigurationController.Instance.PreloadConfigurations();
        // The last item is written out because it has a number of days, which none of the helpers
        // can express.
        var pack = BundleSamples.Pack("STARTER_PACK", 2, 100, BundleSamples.Thing("dice", "11"), BundleSamples.Thing("frame", "5"),
            BundleSamples.Amount("coins", 5000), BundleSamples.Amount("cash", 30), """{ "type": "noAdsPack", "params": { "days": 7 }, "quantity": 1 }""");
        view.GetComponent<StarterPackPromoPopup>()!.Init(BundleSamples.Take("store", [pack])[0]);
        view.GetComponent<StarterPackPromoPopup>()!.OnPopupEnable();
    }
}

internal sealed class EarlyPacksSample : ISample
{
    public string View => "Popups/Lobby/NewPlayerIapPopup";

    public void Fill(SceneObject view)
    {
        Offer();
        view.GetComponent<NewPlayerIapPopup>()!.Initialize();
    }

    /// <summary>
    /// Apart from Fill, so that the offer can be made without this popup.
    /// </summary>
    public static void Offer()
    {
        (string Id, double Price, string More, int Coins, int Cash)[] packs = [("small", 1, "", 3000, 20), ("medium", 2, "15", 7000, 45),
            ("large", 5, "30", 20_000, 120)];
        // Rewards and prices come in two lists that are joined by the pack's id, and both are made
        // from the same tuples. The medium pack, for example, has 7000 coins and 45 cash in one,
        // and the prices 179 and 2 in the other.
        EarlyPayerIapController.Instance.OnLogin(new()
        {
            isEligibleForNewPacks = true,
            config = new()
            {
                iap_reward_config = new() { Packs = [.. packs.Select(pack => new ClientIAPRewards
                {
                    packageId_ = pack.Id,
                    Rewards = [JSONNode.Parse($$"""{ "coins": {{pack.Coins}} }"""), JSONNode.Parse($$"""{ "cash": {{pack.Cash}} }""")],
                })] },
                iapConfigList = [new()
                {
                    session_frequency = 1, life_time_frequency = 1,
                    packs = [.. packs.Select(pack => new EppIapPack
                    {
                        pkgId = pack.Id, purchaseType = EppIapPack.Epp, prices = [90 * pack.Price - 1, pack.Price], offerPercent = pack.More,
                    })],
                }],
            },
        });
    }
}

internal sealed class CustomBundleSample : ISample
{
    public string View => "Popups/Lobby/CustomBundles";

    public void Fill(SceneObject view)
    {
        ConfigurationController.Instance.PreloadConfigurations();
        view.GetComponent<CustomBundlesPopup>()!.Init(BundleSamples.Take(BundleMeta.CustomBundle, [BundleSamples.Choice])[0]);
        view.GetComponent<CustomBundlesPopup>()!.OnPopupEnable();
    }
}

internal sealed class OfferSample : ISample
{
    public string View => "Popups/Lobby/OfferPopup";
    /// <summary>
    /// The remaining time is handed over as finished text and isn't reckoned from a clock.
    /// </summary>
    public void Fill(SceneObject view) => view.GetComponent<Duzu.OfferPopup>()!.Init(new("30%", "coins", "1d 1h", "NA"));
}

internal sealed class FirstOfferSample : ISample
{
    public string View => "Popups/Lobby/OfferPopupAnimated";
    public void Fill(SceneObject view) =>
        view.GetComponent<OfferPopupAnimated>()!.Init(new("50%", "cash", "2d 3h", "NA", "/store/cash"), "FIRST_PURCHASE_OFFER_TOKEN", "fto");
}

internal sealed class LadderSample : ISample
{
    public string View => "Popups/Lobby/LadderSalesPopup";

    /// <summary>SAMPLE=3 puts the player on another step.</summary>
    public void Fill(SceneObject view)
    {
        ConfigurationController.Instance.PreloadConfigurations();
        var ladder = LadderSaleFeatureController.Instance.Sale;
        // The ladder must have its tiers before the popup gets it.
        Take(ladder);
        view.GetComponent<LadderSalesPopup>()!.Init(ladder);
        view.GetComponent<LadderSalesPopup>()!.OnPopupEnable();
    }

    /// <summary>
    /// Fills whichever ladder it is given, the sale or the starter one. The last parameter goes
    /// into the event's timer data as it is, and null leaves it open.
    /// </summary>
    public static void Take(LadderSaleAbstract ladder, bool? tellsItsEnd = null)
    {
        // A price of 0 makes a free tier without packs. Otherwise both packs share one id and
        // differ in their prices: 1 instead of 1.59 gives 80 and 1 against 127.2 and 1.59.
        static TierReward Tier(string reward, double price = 0, double before = 0) => new()
        {
            reward = JSONNode.Parse(reward), IapPack = price == 0 ? null : new() { pkgId = $"{price}", prices = [80 * before, before] },
            DiscountIapPack = price == 0 ? null : new() { pkgId = $"{price}", prices = [80 * price, price] },
            DiscountPercent = IapPack.PercentOff(price, before),
        };
        // SAMPLE must be a whole number if it is set, or parsing throws. Without it the player
        // stands on step 1, the first that costs money.
        ladder.SetConfigData(new LadderPayload
        {
            progressPointer = int.Parse(Environment.GetEnvironmentVariable("SAMPLE") ?? "1"),
            eventTimerData = new()
            {
                eventId = "sample", time = new() { promotion_time = -1, start_time = -1, end_time = 300_000_000 },
                purchaseInited = tellsItsEnd,
            },
        });
        // A tier's position is its id, counted from 0. The banner's 3, 4 and 7 are thus the trail,
        // the dice and the golden chest, and inserting a tier shifts them.
        TierReward[] tiers =
        [
            Tier("""{ "coins": 300 }"""), Tier("""{ "coins": 2000, "cash": 25 }""", 1, 1.59), Tier("""{ "coins": 800, "cash": 5 }"""),
            Tier("""{ "assets": { "reward": { "trail": { "id": ["5"] } } }, "cash": 10 }"""),
            Tier("""{ "assets": { "reward": { "dice": { "id": ["15"] } } }, "coins": 5000 }""", 3, 4.62), Tier("""{ "cash": 15 }"""),
            Tier("""{ "coins": 2000, "cash": 15 }"""),
            Tier("""{ "chests": { "reward": { "GOLD": { "count": 1 } } }, "cash": 25 }"""),
        ];
        // The trail has no price but is paid for with ads. This has to be set before the tiers are
        // handed over below.
        tiers[3].PurchaseMeta = new() { Type = PurchaseType.ADS, Value = 3 };
        ladder.ParseLadderSaleConfig(new LadderSaleConfigData
        {
            BannerTierIds = [3, 4, 7], TierRewards = tiers.Index().ToDictionary(tier => $"{tier.Index}", tier => tier.Item),
        });
    }
}

internal sealed class StarterLadderSample : ISample
{
    public string View => "Widgets/StarterLadderStoreCard";

    public void Fill(SceneObject view)
    {
        ConfigurationController.Instance.PreloadConfigurations();
        // Fills the starter ladder alone; the card is given nothing here. Unlike in the other
        // sample, the last argument is false and not null.
        LadderSample.Take(LadderSaleFeatureController.Instance.Starter, tellsItsEnd: false);
    }
}

internal sealed class OfferPackSample : ISample
{
    public string View => "Popups/Lobby/OfferPackBundlePopup";

    public void Fill(SceneObject view)
    {
        ConfigurationController.Instance.PreloadConfigurations();
        // The two lists of presents follow the order of the packs: four for the carpet, three for
        // the frog. Both packs count down, from 60 and 83 hours.
        var packs = BundleSamples.Take(BundleMeta.OfferBundle,
            [BundleSamples.Pack("OFFER_PACK_CARPET", 6, 60, BundleSamples.Thing("board", "5"), BundleSamples.Amount("coins", 5000)),
                BundleSamples.Pack("OFFER_PACK_FROG", 4, 83, BundleSamples.Thing("dice", "14"), BundleSamples.Amount("coins", 4000))],
            [
                """{ "cash": 30 }""", """{ "assets": { "reward": { "trail": { "id": ["6"] } } } }""",
                """{ "boosters": { "reward": { "2": { "quantity": 2 } } } }""", """{ "chests": { "reward": { "GOLD": { "count": 1 } } } }""",
            ],
            ["""{ "cash": 20 }""", """{ "assets": { "reward": { "pawn": { "id": ["4"] } } } }""", """{ "coins": 2500 }"""]);
        view.GetComponent<OfferPackPopup>()!.Init(packs);
        view.GetComponent<OfferPackPopup>()!.OnPopupEnable();
    }
}

internal sealed class EventOffersSample : ISample
{
    public string View => "Popups/Lobby/MetaOfferBundlePopup";

    public void Fill(SceneObject view)
    {
        ConfigurationController.Instance.PreloadConfigurations();
        // The feature in the item is the same as the place under which the bundles are filed
        // below.
        static string Points(int count) => $$"""{ "type": "eventProgress", "params": { "feature": "tokkaraPass" }, "quantity": {{count}} }""";
        // The tuples are price, points and coins, so the first pack costs 2 and gives 150 points
        // and 3000 coins. As the packs share a title, their different prices keep the package ids
        // apart.
        var packs = BundleSamples.Take("tokkaraPass",
            [.. new[] { (2, 150, 3000), (5, 400, 8000), (9, 800, 16000) }.Select(pack => BundleSamples.Pack("BUNDLE_SEASON", pack.Item1, 0, Points(pack.Item2),
                BundleSamples.Amount("coins", pack.Item3)))]);
        // Pack has set the text for bundles without an end. It is replaced in the very objects
        // that the controller holds, and before the popup gets them.
        foreach (var pack in packs) pack.OfferText = "SEASON_POINTS_TEXT";
        view.GetComponent<MetaOfferPopup>()!.Init("tokkaraPass", [.. packs]);
        view.GetComponent<MetaOfferPopup>()!.OnPopupEnable();
    }
}
