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
        QuestController.Instance.UpdateStarterQuestStatus(answer.user.Node["starterQuest"].As(StarterQuestStatus.Deserialize) ?? new());
        QuestController.Instance.UpdateEvents(DuzuEvent.Map(answer.user.Node["eventData"]));
    });
    public static readonly bool QuestProgress = Receipt.Add(receipt =>
    {
        if (DuzuEvent.Map(receipt.Node["eventData"]) is { Count: > 0 } events) QuestController.Instance.UpdateEvents(events);
        // Many receipts don't speak of it.
        if (receipt.Node["starterQuest"].As(StarterQuestStatus.Deserialize) is { } status) QuestController.Instance.UpdateStarterQuestStatus(status);
    });
}
