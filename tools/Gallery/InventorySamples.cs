using Duzu;
using Engine;

namespace Gallery;

/// <summary>Somebody with some things in every state.</summary>
internal static class SampleItems
{
    public static void Give()
    {
        ConfigurationController.Instance.PreloadConfigurations();
        SamplePlayer.SignIn().SetItemsInUse(new() { ["dice"] = "21" });
        var user = new UserGetResponseData
        {
            questInventory = JSONNode.Parse("""
                { "dice": { "default": 1, "21": 1, "22": 2, "16": 1, "10": 1, "2": 1 }, "pawn": { "default": 1, "12": 1 }, "frame": { "default": 1, "6": 1, "11": 2 }, "board": { "default": 1 }, "trail": { "default": 1 },
                  "emoji": { "1": 1, "2": 1, "3": 1, "9": 1, "10": 1, "11": 1, "14": 1, "15": 1 } }
                """),
            fragmentAssetProgress = JSONNode.Parse("""{ "dice": { "22": 20, "17": 6, "13": 10 } }"""),
            rentedItems = new() { ["dice"] = new() { ["23"] = 14 * 3_600_000 }, ["trail"] = new() { ["10"] = 30 * 3_600_000 } },
            rentConfig = Records.Read<RentItemPackList>("""{ "assets": { "dice": { "packs": { "23": { "rentalDuration": 86400000 } }, "costLevels": { "coins": [{ "minLvl": 1, "maxLvl": 99, "amt": 600 }] } } } }"""),
            emojiDeck = ["1", "2", "3", "9", "10", "11"],
        };
        InventoryController.Instance.parseAndSetUpgradeInfo(JSONNode.Parse("""
            { "assetGroup": { "dice": { "crowned": ["22"] }, "frame": { "crafted": ["11"] } }, "maxLevelInfo": { "dice": { "crowned": 3 }, "frame": { "crafted": 3 } },
              "fragmentReq": { "LEGENDARY": { "dice": { "3": 20 } }, "EPIC": { "frame": { "3": 16 } } },
              "costInfo": { "dice": { "crowned": { "3": { "amount": 6000 } } }, "frame": { "crafted": { "3": { "amount": 3000 } } } } }
            """));
        foreach (var id in new[] { "dice:21", "dice:22", "dice:10", "dice:2", "pawn:12", "frame:6" }) DuzuCache.SeenItems += id + " ";
        InventoryController.Instance.OnLogin(user);
    }
}

internal sealed class InventorySample : ISample
{
    public string View => "Popups/Lobby/InventoryPopupV2";

    /// <summary>DUZU_KIND=PAWN shows another kind.</summary>
    public void Fill(SceneObject view)
    {
        SampleItems.Give();
        view.GetComponent<InventoryPopupV2>()!.Init(Enum.Parse<InventoryCardType>(Environment.GetEnvironmentVariable("DUZU_KIND") ?? "DICE"));
        PopupController.Instance.ShowPopup(view);
    }
}
