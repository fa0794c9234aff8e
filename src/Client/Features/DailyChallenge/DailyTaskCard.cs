/*
 * Draws one slot of the day's tasks and turns its buttons into calls to the controller, to
 * ChallengeRoute or to an action. A slot is known by its bucket, the index into
 * Challenge.Data.tasks. Show stores the bucket with its task, and the button handlers work on that
 * stored pair, so UpdateTaskObjectUI(bucket) has to run before a button is used, and again when
 * the data changes. The movements act on thisTaskObject; OnNewTask and Flip also redraw the card
 * on the way.
 */
namespace Duzu;

/// <summary>One of the day's tasks: how far it has come, what it brings, and the way to where it can be done.</summary>
public sealed class DailyTaskCard : Component
{
    private const float FlipTime = .23f, SlideFrom = 1400;
    private static readonly Ease taskSlideEase_ = Ease.OutQuad;

    [Bound] private Picture taskIconImage = null!, RewardIcon = null!, starIcon = null!, cashObj_ = null!, coinObj_ = null!;
    [Bound] private Label challengeTxt = null!, progressCountTxt = null!, taskRewardTxt = null!, taskMilestoneTxt = null!, nextChallengePriceTxt = null!;
    [Bound] private ProgressBar progressSlider = null!;
    [Bound]
    private SceneObject Progress = null!, taskRewardParent = null!, taskLayerState = null!, tickMark = null!, thisTaskObject = null!,
        loadingLayerState = null!;
    [Bound] private Button adsBtn = null!, playBtn = null!, collectBtn = null!, nextChallengeLayerState = null!, retryLayerState = null!;
    private int bucket_;
    /// <summary>
    /// An empty task until the first Show, so TaskId can be read early. Afterwards it's the task
    /// last drawn, which may differ from what the data now holds.
    /// </summary>
    private DailyChallengeData.Task task_ = new();

    private static DailyChallengeController Challenge => DailyChallengeController.Instance;
    public int TaskId => task_.taskID;

    public void UpdateTaskObjectUI() => UpdateTaskObjectUI(bucket_);
    public void UpdateTaskObjectUI(int bucket) => Show(bucket, Challenge.Data.tasks[bucket]);

    /// <summary>
    /// Takes the task as well as the bucket, so that OnNewTask can draw the outgoing task after the
    /// data has a new one in its place.
    /// </summary>
    private void Show(int bucket, DailyChallengeData.Task task)
    {
        (bucket_, task_) = (bucket, task);
        var (isLoading, hasFailed) = (Challenge.IsLoading(task_), Challenge.HasFailed(bucket));
        // At a table nobody is led away; after the game it goes on from here.
        var (isDone, isInMatch, isAfterGame) = (task_.isCompleted, DailyChallengePopup.IsProgressOnlyInGamePopup, DailyChallengePopup.IsPostGamePopup);
        taskIconImage.Art = TaskIconCatalog.GetSprite(task_.taskIconKey);
        taskIconImage.Color = taskIconImage.Color.WithAlpha((byte)(isDone ? 100 : 255));
        tickMark.SetActive(isDone);
        // At a table a finished task keeps its name, as the button for the next one is hidden
        // there too.
        if (isDone && !isInMatch) challengeTxt.UpdateTokenAndRefresh("NEW_CHALLENGE_TOKEN");
        else TaskNameFormatter.UpdateTextAndRefresh(challengeTxt, TaskNameFormatter.Choose(task_.taskName));
        Progress.SetActive(!isDone);
        (progressSlider.Max, progressSlider.Value, progressCountTxt.Text) = (task_.Target, task_.Progress, $"{task_.Progress}/{task_.Target}");

        // Loading outranks failure, and failure outranks the rest: if both are true, as they can
        // be during a retry, the loading layer shows and the retry layer doesn't.
        loadingLayerState.SetActive(isLoading);
        taskRewardParent.SetActive(!isDone && !hasFailed && !isLoading);
        // The var pattern matches whatever it gets and only names the values, so the else branch
        // runs just when the task has no reward. Of several rewards, the first is drawn.
        if (Challenge.RewardsOf(task_).FirstOrDefault() is { } reward && RewardRendererHelper.GetRenderValues(reward) is var look)
            (RewardIcon.Art, taskRewardTxt.Text) = (look.Art, look.Text);
        else (RewardIcon.Art, taskRewardTxt.Text) = ("", "");
        taskMilestoneTxt.Text = $"{task_.taskMilestone}";

        taskLayerState.SetActive(!isDone && !task_.IsReached && !isInMatch && !hasFailed && !isLoading);
        adsBtn.Object.SetActive(task_.hasAds && Challenge.IsAdsEligible() && !isAfterGame);
        // After a game the button stays only for tasks that lead to an online game.
        playBtn.Object.SetActive(!isAfterGame || ChallengeRoute.IsOnlineGameCta(task_.cta));
        playBtn.Interactable = ChallengeRoute.IsOpen(task_.cta);
        // A task may name a token that the loaded language lacks; "GO" then stands in.
        playBtn.Label!.UpdateTokenAndRefresh(TWLanguageManager.Instance.ContainsToken(task_.ctaToken) ? task_.ctaToken : "GO");
        collectBtn.Object.SetActive(task_.IsReady && !hasFailed && !isLoading);
        nextChallengeLayerState.Object.SetActive(isDone && !isInMatch && !hasFailed && !isLoading);
        retryLayerState.Object.SetActive(hasFailed && !isLoading);
        nextChallengePriceTxt.Text = $"{Challenge.Data.newCost}";
        cashObj_.Object.SetActive(Challenge.Data.newType == "cash");
        coinObj_.Object.SetActive(Challenge.Data.newType != "cash");
        thisTaskObject.GetComponent<Looks>()!.Set("ready", task_.IsReady);
    }

    public void UpdateTaskAdState(bool isAdAvailable) => adsBtn.Interactable = isAdAvailable;

    /// <summary>Brings the card in from the side.</summary>
    public void SlideIn(float seconds, float delay = 0)
    {
        // The start position is set at once, so the card waits out its delay off to the side. It
        // enters from -1400 while OnNewTask sends the old one to +1400, so both travel the same
        // way.
        thisTaskObject.Frame.AnchoredPosition = new(-SlideFrom, 0);
        thisTaskObject.Frame.MoveAnchored(default, seconds).Ease(taskSlideEase_).Delay(delay).CompleteWhenStopped();
    }

    /// <summary>Shows another task, which pushes the old one out.</summary>
    public void OnNewTask(int bucket, float seconds)
    {
        // The copy must take task_ before UpdateTaskObjectUI below overwrites it. From then on
        // this card shows the new task, and the copy exists only to slide away.
        var old = Views.Create("Widgets/DailyTaskCard", Object).GetComponent<DailyTaskCard>()!;
        old.Show(bucket, task_);
        // The copy destroys itself when its movement ends. It may have gone earlier along with its
        // parent, hence the check.
        old.thisTaskObject.Frame.MoveAnchored(new(SlideFrom, 0), seconds).Ease(taskSlideEase_).OnKill(() => { if (old.Exists()) old.Object.Destroy(); });
        UpdateTaskObjectUI(bucket);
        SlideIn(seconds);
    }

    /// <summary>Brings the card up from below.</summary>
    public void Rise(float from, float seconds, Ease ease)
    {
        thisTaskObject.Frame.AnchoredPosition = new(0, -from);
        thisTaskObject.Frame.MoveAnchored(default, seconds).Ease(ease).CompleteWhenStopped();
    }

    /// <summary>Turns the card over, and shows what is there now.</summary>
    public void Flip() => new Sequence().Append(thisTaskObject.Frame.Scale(new System.Numerics.Vector2(1, 0), FlipTime)).Append(UpdateTaskObjectUI)
        .Append(thisTaskObject.Frame.Scale(1, FlipTime)).Target(thisTaskObject).CompleteWhenStopped();

    private void Count(string button) =>
        TW.StatsController.CountV2("button", 1, button, $"{task_.taskID}", "daily_challenges", Challenge.GetPopupTrackingSource());

    private async Task OnCollectTaskReward(Button button)
    {
        Count("challenge_reward_collect");
        // The card turns over only when all has arrived.
        await Challenge.CollectTaskReward(bucket_, button, RewardIcon.Frame, () =>
        {
            // Nobody sees anything fly once the popup has gone.
            if (!IsRunning) return;
            collectBtn.Object.SetActive(false);
            Object.GetComponentInParent<DailyChallengePopup>()!.OnTaskRewardSuccess(this, starIcon.Frame);
        });
    }

    private void TaskCTA()
    {
        SoundManager.Instance.PlayClickSound();
        Count("challenges_cta");
        // The quest opens in front of this popup.
        if (!ChallengeRoute.IsQuest(task_.cta)) PopupController.Instance.HidePopup(Object.GetComponentInParent<PopupComponent>()!);
        // A visit to the web store is counted on top of the general count above, under its own
        // name.
        if (task_.cta == "webStore.claim_reward")
            TW.StatsController.CountV2("button", 1, "web_store_visit", $"{task_.taskID}", "daily_challenges", Challenge.GetPopupTrackingSource());
        ChallengeRoute.Follow(task_.cta, task_.minBetAmount, Challenge.ShouldShowNextGameAdFromDcResultCta);
    }

    private void RefreshTodaysTask() => Ask("replace_challenge", true);
    private void GetNextTask() => Ask("buy_challenge", false);

    /// <summary>
    /// Both ways to another task end in the same action; isTaskReplace tells an exchange (true)
    /// from a purchase after a finished task (false).
    /// </summary>
    private void Ask(string what, bool isTaskReplace)
    {
        SoundManager.Instance.PlayClickSound();
        Count(what);
        ActionGetNextDailyChallengeTask.Create(bucket_, isTaskReplace).RunAction();
    }

    private void ShowAdsForProgression()
    {
        SoundManager.Instance.PlayClickSound();
        Count("watch_ad");
        Challenge.TriggerAd(bucket_);
    }

    private void RetryDailyChallengeData()
    {
        SoundManager.Instance.PlayClickSound();
        // Offline, the popup is all that happens. Otherwise the fetch isn't awaited here, so
        // Log.Watch takes the task over.
        if (!Utils.CheckAndShowOfflinePopup()) Log.Watch(Challenge.FetchDailyChallengeData());
    }
}
