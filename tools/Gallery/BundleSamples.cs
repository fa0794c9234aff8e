using Duzu;
using Engine;

namespace Gallery;

internal static class BundleSamples
{
    public static string Thing(string kind, string id) => $$$"""{ "assets": { "reward": { "{{{kind}}}": { "id": ["{{{id}}}"] } } } }""";

    public static BundlePackData Pack(string title, double price, long timeLeft, params string[] items) =>
        new() { id = title, title = title, place = "store", price = price, worth = price * 1.6, timeLeft = timeLeft, items = [.. items.Select(JSONNode.Parse)] };

    public static readonly BundlePackData Choice = new()
    {
        id = "choice", title = "CUSTOM_BUNDLE", place = "choice", price = 5, required = 2, timeLeft = 300_000_000, items = [JSONNode.Parse("""{ "coins": 3000 }"""), JSONNode.Parse("""{ "cash": 25 }""")],
        options = [.. new[] { ("dice", "10"), ("pawn", "7"), ("frame", "9"), ("trail", "8"), ("board", "5"), ("emojiPack", "4") }.Select(thing => JSONNode.Parse(Thing(thing.Item1, thing.Item2)))],
    };

    public static readonly BundlePackData[] All =
    [
        Pack("BUNDLE_WINTER", 5, 900_000_000, Thing("pawn", "10"), Thing("dice", "8"), Thing("frame", "7"), """{ "coins": 5000 }"""),
        Pack("BUNDLE_ROYAL", 20, 0, Thing("dice", "22"), Thing("frame", "16"), """{ "chests": { "reward": { "EMERALD": { "count": 1 } } } }""", """{ "coins": 15000 }"""),
        Pack("BUNDLE_GARDEN", 7, 0, Thing("board", "3"), Thing("frame", "6"), Thing("dice", "14"), """{ "coins": 4000 }"""),
    ];
}

internal sealed class BundleSample : ISample
{
    public string View => "Popups/Lobby/BundlePopup";

    public void Fill(SceneObject view)
    {
        ConfigurationController.Instance.PreloadConfigurations();
        BundleController.Instance.Take(new() { packs = [.. BundleSamples.All] });
        view.GetComponent<BundlePopup>()!.Init(BundleSamples.All[0], "gallery");
        view.GetComponent<BundlePopup>()!.OnPopupEnable();
    }
}

internal sealed class CustomBundleSample : ISample
{
    public string View => "Popups/Lobby/CustomBundles";

    public void Fill(SceneObject view)
    {
        ConfigurationController.Instance.PreloadConfigurations();
        BundleController.Instance.Take(new() { packs = [.. BundleSamples.All, BundleSamples.Choice] });
        view.GetComponent<CustomBundlesPopup>()!.Init(BundleSamples.Choice);
        view.GetComponent<CustomBundlesPopup>()!.OnPopupEnable();
    }
}

internal sealed class LadderSample : ISample
{
    public string View => "Popups/Lobby/LadderSalesPopup";

    public void Fill(SceneObject view)
    {
        ConfigurationController.Instance.PreloadConfigurations();
        var ladder = LadderSaleFeatureController.Instance.Sale;
        Take(ladder);
        view.GetComponent<LadderSalesPopup>()!.Init(ladder);
        view.GetComponent<LadderSalesPopup>()!.OnPopupEnable();
    }

    public static void Take(LadderSaleAbstract ladder, bool? tellsItsEnd = null)
    {
        static TierReward Tier(string reward, double price = 0, double before = 0) => new()
        {
            reward = JSONNode.Parse(reward), iapPack = price == 0 ? null : new() { pkgId = $"{price}", prices = [80 * before, before] },
            discountIapPack = price == 0 ? null : new() { pkgId = $"{price}", prices = [80 * price, price] }, discountPercent = IapPack.PercentOff(price, before),
        };
        ladder.Take(new LadderPayload { progressPointer = 1, eventTimerData = new() { eventId = "sample", time = new() { promotion_time = -1, start_time = -1, end_time = 300_000_000 }, purchaseInited = tellsItsEnd } });
        TierReward[] tiers =
        [
            Tier("""{ "coins": 300 }"""), Tier("""{ "coins": 2000, "cash": 25 }""", 1, 1.59), Tier("""{ "coins": 800, "cash": 5 }"""), Tier("""{ "assets": { "reward": { "trail": { "id": ["5"] } } }, "cash": 10 }"""),
            Tier("""{ "assets": { "reward": { "dice": { "id": ["15"] } } }, "coins": 5000 }""", 3, 4.62), Tier("""{ "cash": 15 }"""), Tier("""{ "coins": 2000, "cash": 15 }"""),
            Tier("""{ "chests": { "reward": { "GOLD": { "count": 1 } } }, "cash": 25 }"""),
        ];
        ladder.Take(new LadderSaleConfigData { BannerTierIds = [3, 4, 7], TierRewards = tiers.Index().ToDictionary(tier => $"{tier.Index}", tier => tier.Item) });
    }
}

internal sealed class StarterLadderSample : ISample
{
    public string View => "Widgets/StarterLadderStoreCard";

    public void Fill(SceneObject view)
    {
        ConfigurationController.Instance.PreloadConfigurations();
        LadderSample.Take(LadderSaleFeatureController.Instance.Starter, tellsItsEnd: false);
    }
}

internal sealed class OfferPackSample : ISample
{
    public string View => "Popups/Lobby/OfferPackBundlePopup";

    public void Fill(SceneObject view)
    {
        ConfigurationController.Instance.PreloadConfigurations();
        var pack = BundleSamples.Pack("OFFER_PACK_FROG", 4, 300_000_000, BundleSamples.Thing("dice", "14"), """{ "coins": 4000 }""");
        pack.gifts = [.. new[] { """{ "cash": 20 }""", BundleSamples.Thing("pawn", "4"), """{ "coins": 2500 }""" }.Select(JSONNode.Parse)];
        var other = BundleSamples.Pack("OFFER_PACK_CARPET", 6, 200_000_000, BundleSamples.Thing("board", "5"), """{ "coins": 5000 }""");
        other.gifts = [.. new[] { """{ "cash": 30 }""", BundleSamples.Thing("trail", "6"), """{ "coins": 3000 }""", """{ "chests": { "reward": { "GOLD": { "count": 1 } } } }""" }.Select(JSONNode.Parse)];
        BundleController.Instance.Take(new() { packs = [pack, other] });
        view.GetComponent<OfferPackPopup>()!.Init([pack, other]);
        view.GetComponent<OfferPackPopup>()!.OnPopupEnable();
    }
}

internal sealed class SeveralBundlesSample : ISample
{
    public string View => "Popups/Lobby/NewPlayerIapPopup";

    public void Fill(SceneObject view)
    {
        ConfigurationController.Instance.PreloadConfigurations();
        BundlePackData[] packs = [.. new[] { (1, 3500, 10), (2, 8000, 25), (5, 22000, 70) }.Select(pack =>
            BundleSamples.Pack("BUNDLE_RESCUE", pack.Item1, 80_000_000, $$"""{ "coins": {{pack.Item2}} }""", $$"""{ "cash": {{pack.Item3}} }"""))];
        for (var i = 0; i < packs.Length; i++) packs[i].worth *= 1 + i * .12;
        BundleController.Instance.Take(new() { packs = [.. packs] });
        view.GetComponent<NewPlayerIapPopup>()!.Init(packs, "gallery");
        view.GetComponent<NewPlayerIapPopup>()!.OnPopupEnable();
    }
}
