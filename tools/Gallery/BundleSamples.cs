using Duzu;
using Engine;

namespace Gallery;

internal static class BundleSamples
{
    private static string Thing(string kind, string id) => $$$"""{ "assets": { "reward": { "{{{kind}}}": { "id": ["{{{id}}}"] } } } }""";

    public static BundlePackData Pack(string title, double price, long timeLeft, params string[] items) =>
        new() { id = title, title = title, place = "store", price = price, timeLeft = timeLeft, items = [.. items.Select(JSONNode.Parse)] };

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
