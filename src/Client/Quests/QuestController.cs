namespace Duzu;

/// <summary>The quests of a player. As yet it knows their progress; the quests themselves are still to come.</summary>
public sealed class QuestController : AbstractController<QuestController>
{
    private StarterQuestStatus starterQuest_ = new();

    /// <summary>By event.</summary>
    public IReadOnlyDictionary<string, DuzuEvent> Events { get; private set; } = new Dictionary<string, DuzuEvent>();

    public void UpdateEvents(IReadOnlyDictionary<string, DuzuEvent> events)
    {
        foreach (var (id, quest) in events) quest.PreserveLiveProgress(Events.GetValueOrDefault(id));
        Events = events;
    }

    public void UpdateStarterQuestStatus(StarterQuestStatus? status) => starterQuest_ = status ?? new();
    public bool IsStarterQuestPending() => starterQuest_.State == StarterQuestLifecycleState.PENDING;
}

public static partial class LoginSteps
{
    public static readonly bool Quests = Login.Add(answer =>
    {
        QuestController.Instance.UpdateStarterQuestStatus(answer.user.StarterQuest);
        QuestController.Instance.UpdateEvents(answer.user.EventsData);
    });
    public static readonly bool QuestProgress = Receipt.Add(receipt =>
    {
        if (receipt.EventsData.Count > 0) QuestController.Instance.UpdateEvents(receipt.EventsData);
        // Many receipts don't speak of it.
        if (receipt.StarterQuest is { } status) QuestController.Instance.UpdateStarterQuestStatus(status);
    });
}
