namespace Duzu;

// A newcomer's quest begins with a game. Servers may know of it only after the receipt that follows the game.
public sealed partial class UserController
{
    public void FetchStarterQuestReceiptAfterGameEnd()
    {
        if (!QuestController.Instance.IsStarterQuestPending) return;
        AddReceiptFetchListener(FetchStarterQuestReceiptFollowUp);
        FetchPlayerReceipt(true);
    }

    private void FetchStarterQuestReceiptFollowUp(bool hasFailed)
    {
        RemoveReceiptFetchListener(FetchStarterQuestReceiptFollowUp);
        if (QuestController.Instance.IsStarterQuestPending) FetchPlayerReceipt(true);
    }
}
