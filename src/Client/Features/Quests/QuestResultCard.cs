namespace Duzu;

/// <summary>Below a result: the tasks of the quest that the game has brought further, or else the next one. What is done is collected here.</summary>
public sealed class QuestResultCard : Component
{
    [Bound] private MilestoneTask Task = null!;
    [Bound] private SceneObject Tasks = null!, NewTag = null!;
    private readonly List<MilestoneTask> rows_ = [];

    private static QuestController Quest => QuestController.Instance;

    /// <summary>Few have played, which leaves room.</summary>
    public bool HasRoom { get; set; }

    protected override void OnRectChanged() => Refresh();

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
        var rows = HasRoom && !PopupLayer.IsBroad(Object.GetComponentInParent<PopupComponent>()!.Frame.Size) ? 2 : 1;
        // What can be collected comes first.
        var added = Quest.AddedByGame.ToArray();
        if (added.Length == 0 && Quest.GetEventData().GetCurrentMilestone() is { TasksData.Count: > 0 } stage)
            added = [new(stage, stage.TasksData.FirstOrDefault(task => !task.HasCompleted) ?? stage.TasksData[0], 0)];
        var tasks = added.OrderBy(added => added.Task.HasCollectedReward)
            .ThenByDescending(added => (float)added.Task.Progress / added.Task.GetMaxQtyToConsider()).Take(rows).ToArray();
        while (rows_.Count < tasks.Length) rows_.Add(Views.Copy(Task, Tasks));
        for (var i = 0; i < rows_.Count; i++)
        {
            rows_[i].Object.SetActive(i < tasks.Length);
            if (i < tasks.Length) rows_[i].ShowAfterGame(tasks[i]);
        }
    }
}
