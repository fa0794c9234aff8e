/*
 * Shows one milestone of the current quest, either as a list of task rows or as a lock with the
 * time until it opens. UpdateValues picks the milestone, fills the rows and ends with ShowTime,
 * which can also be called alone to renew only the texts that depend on the clock. Each
 * MilestoneTask row holds its task from Initialize on and decides at a press whether to collect,
 * to play or to open the quest. Milestone and task numbers count from 1, the arrays behind them
 * from 0.
 */
namespace Duzu;

/// <summary>The tasks of a milestone or, before it opens, when that will be.</summary>
public sealed class MilestoneCard : Component
{
    [Bound] private Label MilestoneName = null!, Note = null!, LockText = null!, LockNote = null!;
    [Bound] private Picture LockIcon = null!;
    [Bound] private SceneObject TaskLayer = null!, LockLayer = null!;
    [Bound] private MilestoneTask Task = null!;
    [Bound] private Button UnlockNowBtn = null!, AdsButton = null!;
    [Bound] private Label UnlockCash = null!;

    /// <summary>
    /// Rows are reused from one milestone to the next, not destroyed.
    /// </summary>
    private readonly List<MilestoneTask> tasks_ = [];
    /// <summary>
    /// 0 until the first UpdateValues.
    /// </summary>
    private int milestoneId_;

    private static QuestController Quest => QuestController.Instance;

    public void UpdateValues(int milestoneId)
    {
        milestoneId_ = milestoneId;
        var milestone = Quest.Event.milestones[milestoneId - 1];
        MilestoneName.UpdateTokenAndRefresh("QUEST_MILESTONE", new Dictionary<string, string> { ["NUM"] = $"{milestoneId}" });
        MilestoneName.Object.SetActive(Quest.Event.hasUnlocked);
        LockIcon.Art = Quest.Event.hasUnlocked ? "Art/lock" : "Art/mascot-wave";
        TaskLayer.SetActive(milestone.isAvailable);
        LockLayer.SetActive(!milestone.isAvailable);
        // With 4 rows and 3 tasks the fourth row is hidden; with 5 tasks one more is copied. A
        // closed milestone leaves the rows as they are, since their whole layer is hidden.
        if (milestone.isAvailable)
            for (var i = 0; i < Math.Max(tasks_.Count, milestone.tasks.Length); i++)
            {
                if (i == tasks_.Count) tasks_.Add(Views.Copy(Task, TaskLayer));
                tasks_[i].Object.SetActive(i < milestone.tasks.Length);
                if (i < milestone.tasks.Length) tasks_[i].Initialize(milestoneId, i + 1);
            }
        ShowUnlock(milestone);
        ShowTime();
    }

    public void ShowTime()
    {
        // Nothing has been chosen yet, or a newer quest has fewer milestones than the number kept
        // here.
        if (milestoneId_ == 0 || milestoneId_ > Quest.Event.milestones.Length) return;
        var milestones = Quest.Event.milestones;
        // This is -1 when all are open, which the test for next > 0 below turns away.
        var next = Array.FindIndex(milestones, milestone => !milestone.isAvailable);
        // Milliseconds become whole seconds, and a time that has passed counts as 0: 90,500 gives
        // 90.
        static Dictionary<string, string> Time(long left) => new() { ["TIME"] = LobbyCard.TimeText(Math.Max(0, left) / 1000) };
        var isNoted = milestones[milestoneId_ - 1].isAvailable && next > 0 && Quest.Left(milestones[next].opensIn) > 0;
        Note.Object.SetActive(isNoted);
        if (isNoted) Note.UpdateTokenAndRefresh("QUEST_NEXT_IN", Time(Quest.Left(milestones[next].opensIn)));
        if (milestones[milestoneId_ - 1].isAvailable) return;

        var left = Quest.Left(milestones[milestoneId_ - 1].opensIn);
        // Before the player sets out, a closed milestone tells the quest's name and story instead
        // of a time.
        if (!Quest.Event.hasUnlocked)
        {
            LockText.UpdateTokenAndRefresh(Quest.Event.name);
            LockNote.UpdateTokenAndRefresh(Quest.Event.story);
            return;
        }
        // When the time has passed and it is still closed, the text names the milestone before it:
        // 2 for milestone 3.
        if (left > 0) LockText.UpdateTokenAndRefresh("QUEST_OPENS_IN", Time(left));
        else LockText.UpdateTokenAndRefresh("QUEST_OPENS_AFTER", new Dictionary<string, string> { ["NUM"] = $"{milestoneId_ - 1}" });
        LockNote.UpdateTokenAndRefresh("QUEST_OPENS_INFO");
    }

    private void ShowUnlock(EventMilestone milestone)
    {
        // A price of 0 hides the way to pay, and the clip along with it.
        UnlockNowBtn.Object.SetActive(milestone.unlockCash > 0);
        UnlockCash.Text = $"{milestone.unlockCash}";
        AdsButton.Object.SetActive(milestone.unlockCash > 0 && QuestSkips.HasClip);
        AdsButton.Label!.UpdateTextAndRefresh(QuestSkips.ClipText);
    }

    /// <summary>
    /// The price is read at the press, so it is that of the quest as it stands then.
    /// </summary>
    private void OnUnlockNowClicked() => QuestSkips.OpenMilestone(milestoneId_, Quest.Event.milestones[milestoneId_ - 1].unlockCash);
    private void OnClickAdsButton() => StartRoutine(QuestSkips.WatchClip());
}

/// <summary>One task: how far it has come, and what it brings. Pressed, it's collected, or leads to a game that counts for it.</summary>
public sealed class MilestoneTask : Component
{
    [Bound] private Picture TaskIcon = null!, RewardImg = null!;
    [Bound] private Label Description = null!, Condition = null!, ProgressString = null!, RewardAmount = null!;
    [Bound] private ProgressBar Bar = null!;
    [Bound] private Looks Prize = null!;
    [Bound] private SceneObject CompleteLayer = null!, SkipButton = null!;
    private int milestoneId_, taskId_;
    /// <summary>
    /// Once set it stays set: an unfinished task then leads to the quest popup and not to a game.
    /// </summary>
    private bool isAfterGame_;
    /// <summary>
    /// QuestController raises progress on this same object during a game, but a later Take replaces
    /// the event, and then the row has to be initialized again to hold the new task.
    /// </summary>
    private EventTask task_ = null!;

    public void Initialize(int milestoneId, int taskId)
    {
        (milestoneId_, taskId_, task_) = (milestoneId, taskId, QuestController.Instance.Event.milestones[milestoneId - 1].tasks[taskId - 1]);
        TaskIcon.Art = PlayedTask.ArtOf(task_);
        Description.UpdateTokenAndRefresh(PlayedTask.TokenOf(task_), PlayedTask.ArgsOf(task_));
        Condition.UpdateTextAndRefresh(PlayedTask.ConditionsOf(task_));
        (Bar.Max, Bar.Value) = (task_.quantity, task_.progress);
        ProgressString.Text = $"{task_.progress} / {task_.quantity}";
        // Only the first reward is shown, so there must be at least one.
        var reward = RewardRendererHelper.GetRenderValues(TokkaraPassReward.DeserializeBulk(task_.reward)[0]);
        (RewardImg.Art, RewardAmount.Text) = (reward.Art, reward.Text);
        var isReady = task_ is { HasCompleted: true, hasCollected: false };
        Prize.Set("ready", isReady);
        Prize.Object.SetActive(!task_.hasCollected);
        CompleteLayer.SetActive(task_.hasCollected);
        GetComponent<Looks>()!.Set("ready", isReady);
        SkipButton.SetActive(task_.skipCash > 0);
        // This keeps a collected task from reaching OnPressed, which looks only at whether it is
        // completed.
        GetComponent<Button>()!.Interactable = !task_.hasCollected;
    }

    /// <summary>It tells what the game has added, and leads to the quest.</summary>
    public void ShowAfterGame(QuestGain gain)
    {
        isAfterGame_ = true;
        // Initialize has to come first, as it writes the condition and the skip button that are
        // replaced below.
        Initialize(gain.MilestoneId, gain.TaskId);
        Condition.UpdateTextAndRefresh($"+{gain.Added}");
        SkipButton.SetActive(false);
    }

    private void OnSkipPressed() => QuestSkips.SkipTask(milestoneId_, taskId_, task_.skipCash);

    private async Task OnPressed(Button button)
    {
        if (task_.HasCompleted) await QuestRewardGrantGratification.CollectTask(button, RewardImg.Frame, milestoneId_, taskId_);
        else
        {
            SoundManager.Instance.PlayClickSound();
            if (isAfterGame_) ActionShowPopup.Create(POPUPS.QUEST_POPUP).RunAction();
            else QuestPopup.Play(task_);
        }
    }
}
