namespace Duzu;

/// <summary>The quests of a player. So far it knows how the one for their first days stands.</summary>
public sealed class QuestController : AbstractController<QuestController>
{
    private StarterQuestStatus starterQuest_ = new();

    public void UpdateStarterQuestStatus(StarterQuestStatus? status) => starterQuest_ = status ?? new();
    public bool IsStarterQuestPending() => starterQuest_.State == StarterQuestLifecycleState.PENDING;
}

public static partial class LoginSteps
{
    public static readonly bool StarterQuest = UserGet.Add(UserGetStep.QuestController, answer => QuestController.Instance.UpdateStarterQuestStatus(answer.user.StarterQuest));
    public static readonly bool StarterQuestProgress = Receipt.Add(ReceiptStep.QuestController, receipt =>
    {
        // Many receipts don't speak of it.
        if (receipt.StarterQuest is { } status) QuestController.Instance.UpdateStarterQuestStatus(status);
    });
}
