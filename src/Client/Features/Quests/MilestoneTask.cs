namespace Duzu;

/// <summary>Shows one task: how far it has come, and what it brings. A press collects its reward, or leads to where the task can be done.</summary>
public sealed class MilestoneTask : Component
{
    internal const float FillTime = .35f;

    [Bound] private Picture taskIcon = null!, RewardImg = null!;
    [Bound] private Label Description = null!, Added = null!, ProgressString = null!, RewardAmount = null!, ActionButtonLabel = null!;
    [Bound] private ProgressBar ProgressSlider = null!;
    [Bound] private Looks CollectButtonLayer = null!, SkipButton = null!;
    [Bound] private SceneObject CompleteLayer = null!, RedDotImg = null!;
    private EventMilestone milestone_ = null!;
    private EventTask task_ = null!;
    private string popupSource_ = "";
    private bool isAfterGame_, isVantorReward_;

    /// <summary>Whether rewards can be collected here: during a game only where the table counts them.</summary>
    internal static bool CanCollectHere(string popupSource) =>
        InGameRewardCollectionController.CanCollectInGame || !ShouldDisableTaskActionButtons(popupSource);
    /// <summary>Whether the buttons of tasks are disabled, as nobody should leave a running game for a task.</summary>
    private static bool ShouldDisableTaskActionButtons(string popupSource) =>
        SceneController.Instance.isGameScene() && popupSource != ActionShowQuestPopup.ResultScreen;

    public void SetPopupSource(string source) => popupSource_ = source;

    public void Initialize(EventMilestone milestone, EventTask task)
    {
        (milestone_, task_) = (milestone, task);
        taskIcon.Art = TaskIconCatalog.GetSprite(task.Config.TaskIconKey);
        TaskNameFormatter.UpdateLocalizedTextAndRefresh(Description, task.DescriptionToken, task.BuildTaskArgs(), task.Config.MinBetAmount);
        Added.Text = "";
        var target = task.GetMaxQtyToConsider();
        (ProgressSlider.Max, ProgressSlider.Value) = (target, Math.Min(task.Progress, target));
        ProgressString.Text = $"{ProgressSlider.Value} / {target}";
        var reward = task.GetRewards() is [var first, ..] ? RewardRendererHelper.GetRenderValues(first) : default;
        (RewardImg.Art, RewardAmount.Text) = (reward.Art ?? "", reward.Text ?? "0");
        isVantorReward_ = task.GetRewards() is [{ type: TokkaraPassReward.RewardType.albumCardPack }, ..];
        RewardAmount.Object.SetActive(!isVantorReward_);
        // Until the task is done, a press on a pack of stickers shows what is in it.
        RewardImg.CatchesPointer = isVantorReward_ && !task.HasCompleted;
        RedDotImg.SetActive(task.CanShowRedDot && !milestone.CanShowRedDot);
        showCollectButton();
        showSkipButton();
        SetTaskActionButtonsInteractable(!ShouldDisableTaskActionButtons(popupSource_));
    }

    private void showSkipButton()
    {
        SkipButton.Object.SetActive(task_.GetSkipValue() > 0 && milestone_.CanShowSkip);
        SkipButton.Set("red", QuestController.Instance.GetEventData().CanShowRedSkipUI);
    }

    /// <summary>Whether the task is done, and nothing could be collected here.</summary>
    private bool ShouldShowCompletedLayer() => task_.CanShowRedDot && !CanCollectHere(popupSource_);

    private void SetTaskActionButtonsInteractable(bool isInteractable)
    {
        GetComponent<Button>()!.Interactable = task_.HasCompleted ? task_.CanShowRedDot && !ShouldShowCompletedLayer() : isInteractable;
        SkipButton.GetComponent<Button>()!.Interactable = isInteractable;
    }

    /// <summary>The text of the task's button: the server's word for it, where that is known.</summary>
    private string WayToIt => task_.Config.CTAToken is { Length: > 0 } token ? TWLanguageManager.Instance.KnownOr(token, "GO") : "GO";

    private void showCollectButton()
    {
        var isDone = task_.HasCollectedReward || ShouldShowCompletedLayer();
        var isReady = task_.CanShowRedDot && !isDone;
        ActionButtonLabel.UpdateTokenAndRefresh(task_.HasCompleted ? "COLLECT_TEXT_TOKEN" : WayToIt);
        CollectButtonLayer.Set("ready", isReady);
        CollectButtonLayer.Object.SetActive(!isDone);
        CompleteLayer.SetActive(isDone);
        GetComponent<Looks>()!.Set("premium", QuestController.Instance.HasOwnedEventPass);
        GetComponent<Looks>()!.Set("ready", isReady);
    }

    /// <summary>Fills the bar of a task that an offer has finished. False when the bar is full already.</summary>
    public bool AnimateMetaOfferCompletion()
    {
        if (ProgressSlider.Value >= ProgressSlider.Max) return false;
        Tween.To(() => ProgressSlider.Value, value => ProgressSlider.Value = value, ProgressSlider.Max, FillTime).Target(Object).CompleteWhenStopped();
        return true;
    }

    /// <summary>Shows what the game has added to the task, which leads to the quest.</summary>
    public void ShowAfterGame(QuestGain gain)
    {
        (isAfterGame_, popupSource_) = (true, ActionShowQuestPopup.ResultScreen);
        Initialize(gain.Milestone, gain.Task);
        Added.Text = gain.Added > 0 ? $"+{gain.Added}" : "";
        SkipButton.Object.SetActive(false);
    }

    private void OnSkipPressed()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "skip_task_click", QuestController.Instance.GetEventId(), $"{milestone_.Id}", "", task_.Id);
        ActionShowSkipPopup.Create(milestone_, task_).RunAction();
    }

    private void OnRewardPreviewClick()
    {
        if (isVantorReward_ && RewardPreviewHandler.TryShowPreview(task_.GetRewards()[0])) SoundManager.Instance.PlayClickSound();
    }

    private async Task OnCollectPressed(Button button)
    {
        if (task_.HasCompleted)
        {
            if (NetworkController.Instance.CheckForOnlineAndShowPopup("questTaskCollect"))
                await QuestRewardGrantGratification.CollectTask(button, RewardImg.Frame, milestone_, task_);
            return;
        }
        SoundManager.Instance.PlayClickSound();
        if (isAfterGame_) ActionShowQuestPopup.Create(popupSource_).RunAction();
        else
        {
            TW.StatsController.CountV2("button", 1, "events_cta", QuestController.Instance.GetEventId(), $"{milestone_.Id}", task_.Config.CTAType, task_.Id);
            ActionQuestCta.Create(task_.Config).RunAction();
        }
    }
}
