/*
 * Fills the card from one task and the amount a game added to it. Show writes fixed texts, so
 * later progress appears only when it's called again.
 */
namespace Duzu;

/// <summary>The challenge that a game has brought furthest, below the game's result. A press opens all challenges.</summary>
public sealed class DailyResultCard : Component
{
    [Bound] private Picture TaskIcon = null!;
    [Bound] private Label Description = null!, Added = null!, ProgressCount = null!, StarCount = null!;
    [Bound] private ProgressBar Bar = null!;

    public void Show(DailyChallengeData.Task task, int added)
    {
        TaskIcon.Art = TaskIconCatalog.GetSprite(task.taskIconKey);
        TaskNameFormatter.UpdateTextAndRefresh(Description, TaskNameFormatter.Choose(task.taskName));
        (Bar.Max, Bar.Value, ProgressCount.Text) = (task.Target, task.Progress, $"{task.Progress}/{task.Target}");
        (Added.Text, StarCount.Text) = ($"+{added}", $"{task.taskMilestone}");
        // Set with false as well as true, so a card reused for a task that isn't ready loses the
        // look.
        GetComponent<Looks>()!.Set("ready", task.IsReady);
    }

    private void OnPressed()
    {
        SoundManager.Instance.PlayClickSound();
        DailyChallengeFeature.ShowDailyChallengePopup(DailyChallengeController.PopupSourceResultScreen);
    }
}
