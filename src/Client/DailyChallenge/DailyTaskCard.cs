/*
 * Shows the task at one place of the controller's data and sends the player's presses on. Show
 * fills the whole card from the current data and may be called again at any time; Flip calls it
 * halfway, while the card has no height, so the change isn't seen. Collecting passes the answer to
 * the popup, which flips the card after the stars have flown. Playing, exchanging and watching a
 * clip use the place and task remembered from the last Show.
 */
namespace Duzu;

/// <summary>One of the day's tasks: how far it has come, what it brings, and the way to where it can be done.</summary>
public sealed class DailyTaskCard : Component
{
    private const float FlipTime = .23f, SlideTime = .35f, SlideFrom = 1400;

    [Bound] private Picture TaskIcon = null!, RewardIcon = null!, StarIcon = null!, NextCurrency = null!;
    [Bound] private Label Description = null!, Condition = null!, ProgressCount = null!, RewardAmount = null!, StarCount = null!, NextPrice = null!;
    [Bound] private ProgressBar Bar = null!;
    [Bound] private SceneObject ConditionRow = null!, Progress = null!, Prize = null!, Open = null!, Check = null!, Body = null!;
    [Bound] private Button ClipButton = null!, PlayButton = null!, CollectButton = null!, NextButton = null!;
    /// <summary>
    /// Index into Data.tasks, which the server also gets as bucket_id.
    /// </summary>
    private int bucket_;
    /// <summary>
    /// The task as of the last Show; the controller may hold a newer one until the card is drawn
    /// again.
    /// </summary>
    private ChallengeTask task_ = new();

    private static DailyChallengeController Challenge => DailyChallengeController.Instance;
    public int TaskId => task_.taskID;

    /// <summary>
    /// The bucket must lie within Data.tasks.
    /// </summary>
    public void Show(int bucket)
    {
        (bucket_, task_) = (bucket, Challenge.Data.tasks[bucket]);
        // Both decide what is offered: a collected task shows no progress or prize, and the game
        // scene offers neither play nor exchange.
        var (isDone, isInGame) = (task_.hasCollected, SceneController.Instance.isGameScene());
        TaskIcon.Art = PlayedTask.ArtOf(task_);
        TaskIcon.Color = TaskIcon.Color.WithAlpha((byte)(isDone ? 100 : 255));
        Check.SetActive(isDone);
        if (isDone) Description.UpdateTokenAndRefresh(isInGame ? "QUEST_COLLECTED" : "NEW_CHALLENGE_TOKEN");
        else Description.UpdateTokenAndRefresh(PlayedTask.TokenOf(task_), PlayedTask.ArgsOf(task_));
        // The row is hidden when the task has no conditions, so no empty line remains.
        var condition = PlayedTask.ConditionsOf(task_);
        Condition.UpdateTextAndRefresh(condition);
        ConditionRow.SetActive(!isDone && condition.Length > 0);
        Progress.SetActive(!isDone);
        (Bar.Max, Bar.Value, ProgressCount.Text) = (task_.quantity, task_.progress, $"{task_.progress} / {task_.quantity}");

        Prize.SetActive(!isDone);
        // Only the first reward is shown, so the task must bring at least one.
        var reward = RewardRendererHelper.GetRenderValues(TokkaraPassReward.DeserializeBulk(task_.reward)[0]);
        (RewardIcon.Art, RewardAmount.Text, StarCount.Text) = (reward.Art, reward.Text, $"{task_.stars}");

        // A task that is completed but not collected needs no way to a game; the collect button
        // takes over.
        Open.SetActive(!isDone && !task_.HasCompleted && !isInGame);
        ClipButton.Object.SetActive(task_.hasAds && Challenge.Data.clips > 0);
        // Deeds that come before Chest in the enum are labelled as play, the others as a place to
        // go to.
        PlayButton.Label!.UpdateTokenAndRefresh(task_.deed < QuestDeed.Chest ? "FOOTER_PLAY" : "DAILY_GO");
        CollectButton.Object.SetActive(task_.IsReady);
        NextButton.Object.SetActive(isDone && !isInGame);
        (NextCurrency.Art, NextPrice.Text) = ($"Art/{(Challenge.Data.newType == "cash" ? "cash" : "coin")}", $"{Challenge.Data.newCost}");
        Body.GetComponent<Looks>()!.Set("ready", task_.IsReady);
    }

    /// <summary>Comes in from the side.</summary>
    public void SlideIn(float delay)
    {
        // Placed 1,400 units to the left at once, so that during the delay the card already waits
        // outside.
        Body.Frame.AnchoredPosition = new(-SlideFrom, 0);
        Body.Frame.MoveAnchored(default, SlideTime).Ease(Ease.OutQuad).Delay(delay).CompleteWhenStopped();
    }

    /// <summary>Turns over, and shows what is there now.</summary>
    public void Flip() => new Sequence().Append(Body.Frame.Scale(new System.Numerics.Vector2(1, 0), FlipTime)).Append(() => Show(bucket_)).Append(Body.Frame.Scale(1, FlipTime)).Target(Body).CompleteWhenStopped();

    private async Task OnCollectPressed(Button button)
    {
        // The card turns over only when all has arrived.
        if (!Challenge.Data.tasks[bucket_].IsReady) return;
        TW.StatsController.CountV2("button", 1, "challenge_reward_collect", $"{task_.deed}", "daily_challenges");
        // Built before the wait, so a redraw meanwhile can't change which task is asked for.
        var request = new CollectChallenge { bucket_id = bucket_, task_id = task_.taskID };
        var answer = await InGameRewardCollectionController.Instance.Collect<DailyChallengeAnswer>($"dcTask:{bucket_}", button, "/user/collectDailyChallengeTaskReward", request, RewardIcon.Frame, closes: false);
        // No answer means nothing flies; fresh data then sets the card right through Changed.
        if (answer == null) await Challenge.Refresh();
        else
        {
            // The card isn't redrawn until the stars land, so the button is hidden by hand against
            // a second press.
            CollectButton.Object.SetActive(false);
            // The popup takes the data, not the card, because it must count the flight before
            // Changed is told.
            Object.GetComponentInParent<DailyChallengePopup>()!.OnTaskRewardSuccess(this, StarIcon.Frame, answer.dailyChallengeData);
        }
    }

    private void OnPlayPressed()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "challenges_cta", $"{task_.deed}", "daily_challenges");
        // Closed first, since the route may open another popup.
        PopupController.Instance.HidePopup(POPUPS.DAILY_CHALLENGE_POPUP);
        ChallengeRoute.Follow(task_);
    }

    private void OnSwapPressed()
    {
        SoundManager.Instance.PlayClickSound();
        // From a collected card, the only one that shows the exchange button, the second argument
        // is false.
        ActionGetNextDailyChallengeTask.Create(bucket_, !task_.hasCollected).RunAction();
    }

    private void OnClipPressed()
    {
        SoundManager.Instance.PlayClickSound();
        // Place and id are fixed at the press; the card may show another task by the time the clip
        // ends.
        var request = new NewChallenge { bucket_id = bucket_, task_id = task_.taskID };
        // The server is asked only from the callback, not when the clip starts.
        AdsController.Instance.ShowRewardedVideo("duzu_daily_challenges", () => Log.Watch(ActionGetNextDailyChallengeTask.Ask("/user/watchedForDailyChallenge", request)));
    }
}
