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
        Take("ladder_sale");
        view.GetComponent<LadderSalesPopup>()!.Init("ladder_sale");
        view.GetComponent<LadderSalesPopup>()!.OnPopupEnable();
    }

    public static void Take(string id)
    {
        static TierReward Tier(double price, params string[] rewards) => new() { price = price, packId = price > 0 ? $"{price}" : "", rewards = [.. rewards.Select(JSONNode.Parse)] };
        LadderSaleController.Instance.Take(new()
        {
            ladders = [new()
            {
                id = id, title = "LADDER_SALE", progressPointer = 2, timeLeft = 300_000_000,
                tiers = [Tier(0, """{ "coins": 300 }"""), Tier(1, """{ "cash": 25 }""", """{ "coins": 2000 }"""), Tier(0, """{ "coins": 800 }""", """{ "cash": 5 }"""), Tier(0, BundleSamples.Thing("trail", "5"), """{ "cash": 10 }"""),
                    Tier(3, BundleSamples.Thing("dice", "15"), """{ "coins": 5000 }"""), Tier(0, """{ "cash": 15 }"""), Tier(0, """{ "coins": 2000 }""", """{ "cash": 15 }"""),
                    Tier(0, """{ "chests": { "reward": { "GOLD": { "count": 1 } } } }""", """{ "cash": 25 }""")],
            }],
        });
    }
}

internal sealed class StarterLadderSample : ISample
{
    public string View => "Widgets/StarterLadderStoreCard";

    public void Fill(SceneObject view)
    {
        ConfigurationController.Instance.PreloadConfigurations();
        LadderSample.Take("starter_ladder");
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
