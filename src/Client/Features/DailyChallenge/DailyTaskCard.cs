namespace Duzu;

/// <summary>One of the day's tasks: how far it has come, what it brings, and the way to where it can be done.</summary>
public sealed class DailyTaskCard : Component
{
    private const float FlipTime = .23f, SlideTime = .35f, SlideFrom = 1400;

    [Bound] private Picture TaskIcon = null!, RewardIcon = null!, StarIcon = null!, NextCurrency = null!;
    [Bound] private Label Description = null!, ProgressCount = null!, RewardAmount = null!, StarCount = null!, NextPrice = null!;
    [Bound] private ProgressBar Bar = null!;
    [Bound] private SceneObject Progress = null!, Prize = null!, Open = null!, Check = null!, Body = null!;
    [Bound] private Button ClipButton = null!, PlayButton = null!, CollectButton = null!, NextButton = null!, RetryButton = null!;
    private int bucket_;
    private DailyChallengeData.Task task_ = new();

    private static DailyChallengeController Challenge => DailyChallengeController.Instance;
    public int TaskId => task_.taskID;

    public void Show(int bucket)
    {
        (bucket_, task_) = (bucket, Challenge.Data.tasks[bucket]);
        var hasFailed = Challenge.HasFailed(bucket);
        // At a table nobody is led away; after the game it goes on from here.
        var (isDone, isInMatch, isAfterGame) = (task_.isCompleted, GameController.Instance.IsActive(), SceneController.Instance.isGameScene());
        TaskIcon.Art = TaskIconCatalog.GetSprite(task_.taskIconKey);
        TaskIcon.Color = TaskIcon.Color.WithAlpha((byte)(isDone ? 100 : 255));
        Check.SetActive(isDone);
        if (isDone && !isInMatch) Description.UpdateTokenAndRefresh("NEW_CHALLENGE_TOKEN");
        else TaskNameFormatter.UpdateTextAndRefresh(Description, TaskNameFormatter.Choose(task_.taskName));
        Progress.SetActive(!isDone);
        (Bar.Max, Bar.Value, ProgressCount.Text) = (task_.Target, task_.Progress, $"{task_.Progress} / {task_.Target}");

        Prize.SetActive(!isDone && !hasFailed);
        if (Challenge.RewardsOf(task_).FirstOrDefault() is { } reward && RewardRendererHelper.GetRenderValues(reward) is var look) (RewardIcon.Art, RewardAmount.Text) = (look.Art, look.Text);
        else (RewardIcon.Art, RewardAmount.Text) = ("", "");
        StarCount.Text = $"{task_.taskMilestone}";

        Open.SetActive(!isDone && !task_.IsReached && !isInMatch && !hasFailed);
        ClipButton.Object.SetActive(task_.hasAds && Challenge.IsAdsEligible() && !isAfterGame);
        PlayButton.Object.SetActive(!isAfterGame || ChallengeRoute.IsOnlineGameCta(task_.cta));
        PlayButton.Interactable = ChallengeRoute.IsOpen(task_.cta);
        PlayButton.Label!.UpdateTokenAndRefresh(TWLanguageManager.Instance.ContainsToken(task_.ctaToken) ? task_.ctaToken : "DAILY_GO");
        CollectButton.Object.SetActive(task_.IsReady && !hasFailed);
        NextButton.Object.SetActive(isDone && !isInMatch && !hasFailed);
        RetryButton.Object.SetActive(hasFailed);
        (NextCurrency.Art, NextPrice.Text) = ($"Art/{(Challenge.Data.newType == "cash" ? "cash" : "coin")}", $"{Challenge.Data.newCost}");
        Body.GetComponent<Looks>()!.Set("ready", task_.IsReady);
    }

    /// <summary>Comes in from the side.</summary>
    public void SlideIn(float delay)
    {
        Body.Frame.AnchoredPosition = new(-SlideFrom, 0);
        Body.Frame.MoveAnchored(default, SlideTime).Ease(Ease.OutQuad).Delay(delay).CompleteWhenStopped();
    }

    /// <summary>Turns over, and shows what is there now.</summary>
    public void Flip() => new Sequence().Append(Body.Frame.Scale(new System.Numerics.Vector2(1, 0), FlipTime)).Append(() => Show(bucket_)).Append(Body.Frame.Scale(1, FlipTime)).Target(Body).CompleteWhenStopped();

    private void Count(string button) => TW.StatsController.CountV2("button", 1, button, $"{task_.taskID}", "daily_challenges", Challenge.GetPopupTrackingSource());

    private async Task OnCollectPressed(Button button)
    {
        Count("challenge_reward_collect");
        // The card turns over only when all has arrived.
        await Challenge.CollectTaskReward(bucket_, button, RewardIcon.Frame, () =>
        {
            CollectButton.Object.SetActive(false);
            Object.GetComponentInParent<DailyChallengePopup>()!.OnTaskRewardSuccess(this, StarIcon.Frame);
        });
    }

    private void OnPlayPressed()
    {
        SoundManager.Instance.PlayClickSound();
        Count("challenges_cta");
        PopupController.Instance.HidePopup(Object.GetComponentInParent<PopupComponent>()!);
        ChallengeRoute.Follow(task_.cta, task_.minBetAmount, Challenge.Data.showNextGameAdFromDcResultCta);
    }

    private void OnSwapPressed()
    {
        SoundManager.Instance.PlayClickSound();
        Count(task_.isCompleted ? "buy_challenge" : "replace_challenge");
        ActionGetNextDailyChallengeTask.Create(bucket_, !task_.isCompleted).RunAction();
    }

    private void OnClipPressed()
    {
        SoundManager.Instance.PlayClickSound();
        Count("watch_ad");
        Challenge.TriggerAd(bucket_);
    }

    private void OnRetryPressed()
    {
        SoundManager.Instance.PlayClickSound();
        Log.Watch(Challenge.FetchDailyChallengeData());
    }
}
