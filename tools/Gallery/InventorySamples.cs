/*
 * Gives the sample player an inventory with owned, rented, rentable and unfinished items, and
 * opens the popups that show them. Give builds a login answer as a record, turns it into JSON and
 * sends it through the controllers, so the views read it like an answer from the server. Both
 * samples call it before they touch their popup, because the popups rely on the state that it
 * leaves in the controllers.
 */
namespace Gallery;

/// <summary>Somebody with some things in every state.</summary>
internal static class SampleItems
{
    /// <summary>
    /// The order matters: configurations and user come first, then upgrade rules and seen items,
    /// then the login that brings the inventory, and last the rent configuration.
    /// </summary>
    public static void Give()
    {
        ConfigurationController.Instance.PreloadConfigurations();
        _ = SamplePlayer.SignIn();
        var told = JSONNode.Object();
        // The items are spread over the states. Dice 22 is owned twice and has 20 fragments, 17
        // and 13 have only fragments, 23 is rented for 14 more hours, and 24 can be rented but
        // isn't. Rental times are in milliseconds, so 14 * 3,600,000 is 14 hours.
        told.AddPart(new InventoryLogin
        {
            questAssetUsed = new() { dice = "21" },
            questInventory = new()
            {
                ["dice"] = new() { ["default"] = 1, ["21"] = 1, ["22"] = 2, ["16"] = 1, ["10"] = 1, ["2"] = 1 },
                ["pawn"] = new() { ["default"] = 1, ["12"] = 1 },
                ["frame"] = new() { ["default"] = 1, ["6"] = 1, ["11"] = 2 }, ["board"] = new() { ["default"] = 1 }, ["trail"] = new() { ["default"] = 1 },
                ["emoji"] = new[] { "1", "2", "3", "9", "10", "11", "14", "15" }.ToDictionary(id => id, _ => 1),
            },
            fragmentAssetProgress = new() { ["dice"] = new() { ["22"] = 20, ["17"] = 6, ["13"] = 10 } },
            rentItemData = new() { rentedItems = new() { ["dice"] = new() { ["23"] = 14 * 3_600_000 }, ["board"] = new() { ["5"] = 22 * 3_600_000 }, ["trail"] = new() { ["10"] = 30 * 3_600_000 } } },
            emojiData = EmojiData.Of(["1", "2", "3", "9", "10", "11"], 8),
            ltvOffer = new() { ltvDicePack = new()
            {
                viewName = "20", assetId = "20", amount = 3, RentalTime = 86_400_000, offerExpiry = $"{Clock.UtcNow.AddHours(9):O}",
            } },
            ltvAssetProgressLeft = new() { ["dice"] = 2 },
            rentalableAssets = { ["dice"] = ["23", "24"] },
            fragment_on_store_meta = new()
            {
                expiry = 40_000_000,
                fragments = { ["EPIC"] = new()
                {
                    ["dice_17"] = new() { maxOpenCount = 2, fragments = 4, purchaseInfo = new() { amount = 900 } },
                    ["frame_12"] = new() { maxOpenCount = 1, openCount = 1, fragments = 4, purchaseInfo = new() { amount = 900 } },
                } },
            },
            rentConfigVersion = "1",
            rentConfig = new() { experiments = { ["0"] = new() { assets = { ["dice"] = new()
            {
                packs = { ["23"] = new() { rentalDuration = 86_400_000 }, ["24"] = new() { rentalDuration = 86_400_000 } },
                costLevels = { ["coins"] = [new() { minLvl = 1, maxLvl = 99, amt = 600 }] },
            } } } } },
        });
        // Level 3 of LEGENDARY dice asks for 20 fragments, just what dice 22 has above. EPIC
        // frames ask for 16, and the login gives no fragments for frames.
        InventoryController.Instance.parseAndSetUpgradeInfo(JSONNode.Parse("""
            { "assetGroup": { "dice": { "crowned": ["22"] }, "frame": { "crafted": ["11"] } }, "maxLevelInfo": { "dice": { "crowned": 3 }, "frame": { "crafted": 3 } },
              "fragmentReq": { "LEGENDARY": { "dice": { "3": 20 } }, "EPIC": { "frame": { "3": 16 } } },
              "costInfo": { "dice": { "crowned": { "3": { "quantity": 6000 } } }, "frame": { "crafted": { "3": { "quantity": 3000 } } } } }
            """));
        // Each id is followed by a space, and the text is added to what was seen before. Dice 16
        // and frame 11 are owned but not listed here, so this call doesn't mark them as seen.
        foreach (var id in new[] { "dice:21", "dice:22", "dice:10", "dice:2", "pawn:12", "frame:6" }) DuzuCache.SeenItems += id + " ";
        InventoryController.Instance.OnLogin(new() { Node = told });
        // Reads the rent configuration back from the same login node, so that both controllers
        // work with the same data.
        RentItemController.Instance.LoadRentConfigAction(Records.Read<RentItemConfig>(told["rentConfig"]));
    }
}

internal sealed class InventorySample : ISample
{
    public string View => "Popups/Lobby/InventoryPopupV2";

    /// <summary>DUZU_KIND=PAWN shows another kind.</summary>
    public void Fill(SceneObject view)
    {
        SampleItems.Give();
        SampleBoosters.Take();
        // Without the variable the dice are shown. The name has to match a member of
        // InventoryCardType in upper and lower case too, or Enum.Parse throws.
        view.GetComponent<InventoryPopupV2>()!.Init(Enum.Parse<InventoryCardType>(Environment.GetEnvironmentVariable("DUZU_KIND") ?? "DICE"));
        PopupController.Instance.ShowPopup(view);
    }
}

internal sealed class BoardRewardSample : ISample
{
    public string View => "Popups/Lobby/BoardRewardPopup";

    public void Fill(SceneObject view)
    {
        SampleItems.Give();
        // The board is set before the popup is enabled.
        view.GetComponent<BoardRewardPopup>()!.SetBoard("8", "8");
        view.GetComponent<BoardRewardPopup>()!.OnPopupEnable();
    }
}
