namespace Duzu.Tests;

public sealed class ChestDocumentTests() : DocumentedLobby("Chests")
{
    private static ChestController Chests => ChestController.Instance;
    private static ChestStatus[] Slots => [.. Chests.Chests.slots.Select(Chests.GetStatus)];

    [Fact]
    public void Chests_unlock_wait_and_open_as_servers_tell_it()
    {
        Assert.Equal([ChestStatus.UNLOCKING, ChestStatus.QUEUED, ChestStatus.OPEN, ChestStatus.EMPTY], Slots);
        Assert.Equal((15, 2, 250, 2), (Chests.GetCashToOpen(Chests.Chests.slots[0]), Chests.Chests.queue, Chests.GetChestInfo("DIAMOND")!.price, Chests.GetChestInfo("DIAMOND")!.buyCountRemaining));

        Chests.OnWon(new() { UserId = DuzuCache.Pid, ChestSlot = "4", ChestCount = 42, ChestType = "SILVER" });
        Assert.Equal(ChestStatus.QUABLE, Slots[3]);
        PopupController.Instance.HideAllActivePopups();
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.CHEST_POPUP)!;
        popup.GetComponent<ChestPopup>()!.InitializePopup(3);
        PopupController.Instance.ShowPopup(popup);
        play.Advance(1);
        Tap("UnlockButton");
        Await(() => Slots[3] == ChestStatus.QUEUED);

        // What is new in the store may be told meanwhile.
        if (PopupController.Instance.IsActive(POPUPS.GENERIC_FEATURE_RELEASE_POPUP)) PopupController.Instance.HidePopup(POPUPS.GENERIC_FEATURE_RELEASE_POPUP);
        DuzuCache.ToldStoreSections = string.Join(' ', StoreSections.All.Select(section => section.Name));
        popup.GetComponent<ChestPopup>()!.InitializePopup(2);
        play.Advance(1);
        Tap("OpenNowButton");
        Await(() => Slots[2] == ChestStatus.EMPTY && PopupController.Instance.IsActive(POPUPS.CHEST_REWARD_POPUP));
        Assert.Contains("Bronze chest", play.Texts);
        Assert.Empty(Differences);
    }
}
