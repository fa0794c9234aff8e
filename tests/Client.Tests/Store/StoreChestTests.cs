/*
 * Opens a ruby chest from its popup with the taps of a player, then checks the purse, the number
 * of such chests that are left and that Differences stays empty.
 */
namespace Duzu.Tests;

public sealed class StoreChestTests() : DocumentedLobby("Store", "Chests")
{
    [Fact]
    public void A_chest_from_the_store_opens_at_once_and_there_is_one_fewer()
    {
        // Asks the controller anew at each call, so the same function gives the count before and
        // after the chest is opened.
        long Left() => ChestController.Instance.getStoreChestModule().GetStoreChestBuyCount("RubyChest");
        var before = Left();
        // The store has news of its own.
        DuzuCache.ToldStoreSections = string.Join(' ', StoreSections.All.Select(section => section.Name));
        stage.Advance(3);
        PopupController.Instance.HideAllActivePopups();
        ChestPopup.Show("RUBY");
        stage.Advance(1);
        Tap("OpenNowLayer");
        stage.Advance(1);
        Tap("PrimaryButton");
        Await(() => PopupController.Instance.IsActive(POPUPS.CHEST_REWARD_POPUP));
        Assert.Equal((50150, 36), (UserController.Instance.Purse.Owned.Coins, UserController.Instance.Purse.Owned.Cash));
        Assert.Equal(before - 1, Left());
        Assert.Empty(Differences);
    }
}
