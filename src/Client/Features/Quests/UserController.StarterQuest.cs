namespace Duzu;

// A newcomer's quest begins with a game. Servers may know of it only after the receipt that follows the game.
public sealed partial class UserController
{
    public void FetchStarterQuestReceiptAfterGameEnd()
    {
        if (!QuestController.Instance.IsStarterQuestPending) return;
        ReceiptFetched.Add(FetchStarterQuestReceiptFollowUp);
        FetchPlayerReceipt(true);
    }

    private void FetchStarterQuestReceiptFollowUp(bool hasFailed)
    {
        ReceiptFetched.Remove(FetchStarterQuestReceiptFollowUp);
        if (QuestController.Instance.IsStarterQuestPending) FetchPlayerReceipt(true);
    }
}
