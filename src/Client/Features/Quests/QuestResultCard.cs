namespace Duzu;

/// <summary>Shows after a game the task of the quest that it has brought furthest, or else the next one. What is done is collected here.</summary>
public sealed class QuestResultCard : Component
{
    [Bound] private MilestoneTask Task = null!;
    [Bound] private SceneObject NewTag = null!;

    private static QuestController Quest => QuestController.Instance;

    protected override void OnEnabled()
    {
        Follow(Quest.Changed, Refresh);
        var isNew = Quest.CanShowStarterQuestNewTag();
        NewTag.SetActive(isNew);
        if (isNew) QuestController.OnStarterQuestNewTagShown();
        Refresh();
    }

    public void Refresh()
    {
        // What can be collected comes first.
        var added = Quest.AddedByGame.ToArray();
        if (added.Length == 0 && Quest.GetEventData().GetCurrentMilestone() is { TasksData.Count: > 0 } stage)
            added = [new(stage, stage.TasksData.FirstOrDefault(task => !task.HasCompleted) ?? stage.TasksData[0], 0)];
        Task.Object.SetActive(added.Length > 0);
        if (added.Length > 0) Task.ShowAfterGame(added.OrderBy(added => added.Task.HasCollectedReward)
            .ThenByDescending(added => (float)added.Task.Progress / added.Task.GetMaxQtyToConsider()).First());
    }
}
