/*
 * Draws the controller's tasks as cards and the milestone as a bar with its prizes. While open it
 * listens to Changed and redraws through Refresh, except while rewards fly. A card that has
 * collected its reward calls OnTaskRewardSuccess, which takes the new data at once but shows it
 * only when the stars have landed. The milestone is collected here and needs no flight count: its
 * answer goes to Take and comes back through Changed.
 */
namespace Duzu;

/// <summary>The day's tasks, and the chest to which their stars lead.</summary>
public sealed class DailyChallengePopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float Between = .15f, FillTime = .6f;

    [Bound] private Label TierText = null!, ResetTimer = null!, RefreshTimer = null!, MilestoneCount = null!;
    [Bound] private SceneObject Prizes = null!, Way = null!, Tasks = null!;
    [Bound] private Picture MilestoneStar = null!;
    [Bound] private ProgressBar MilestoneBar = null!;
    [Bound] private Button MilestoneCollect = null!;
    [Bound] private DailyPrize Prize = null!;
    [Bound] private DailyTaskCard Task = null!;

    /// <summary>
    /// Grows to the largest number of prizes seen; copies are reused, and spare ones hidden.
    /// </summary>
    private readonly List<DailyPrize> prizes_ = [];
    private readonly List<DailyTaskCard> cards_ = [];
    /// <summary>Rewards on their way; until they arrive, all stands still.</summary>
    private int flying_;
    /// <summary>
    /// Lives as long as the popup object, so a reused popup skips the staggered entrance.
    /// </summary>
    private bool wasOpen_;

    private static DailyChallengeController Challenge => DailyChallengeController.Instance;
    private static bool IsInGame => GameController.Instance.IsActive();

    public void OnPopupEnable()
    {
        // Paired with OnPopupDisable; without that, a closed popup would go on being called.
        Challenge.Changed += OnChanged;
        flying_ = 0;
        TW.StatsController.CountV2("popup", 1, "daily_challenges", IsInGame ? "gamescene" : "lobby", "open");
        Refresh();
        ShowCards();
        Schedule(ShowTime, 0, 1);
        // The rules open by themselves once, and only in the lobby. The flag is set before they
        // open.
        if (!IsInGame && !DuzuCache.dailyChallengeInfoShown)
        {
            DuzuCache.dailyChallengeInfoShown = true;
            OnInfoPressed();
        }
    }

    public void OnPopupDisable()
    {
        CancelAll();
        // The controller may be gone before the popup is, so it is not required here.
        if (DailyChallengeController.NullableInstance is { } challenge) challenge.Changed -= OnChanged;
    }

    private void ShowTime()
    {
        ResetTimer.Text = LobbyCard.TimeText(Challenge.SecondsUntilReset);
        RefreshTimer.UpdateTokenAndRefresh("DAILY_NEW_IN", new Dictionary<string, string> { ["TIME"] = LobbyCard.TimeText(Challenge.SecondsLeft) });
    }

    private void OnChanged()
    {
        // A redraw now would fill the bar and change the card before the stars arrive.
        if (flying_ == 0 && IsRunning) Refresh();
    }

    private void Refresh()
    {
        while (cards_.Count < Challenge.Data.tasks.Length) cards_.Add(Views.Copy(Task, Tasks));
        // With five cards and three tasks, the last two are hidden and kept for later. Only places
        // below the task count may be shown, since Show reads the task at its place.
        for (var i = 0; i < cards_.Count; i++)
        {
            cards_[i].Object.SetActive(i < Challenge.Data.tasks.Length);
            if (i < Challenge.Data.tasks.Length) ShowTask(i);
        }
        // Speed 0 sets the bar at once; only arriving stars let it fill gradually.
        UpdateMilestoneProgressUI(0);
        ShowTime();
    }

    /// <summary>Another task comes in from the side.</summary>
    private void ShowTask(int bucket)
    {
        var card = cards_[bucket];
        // Must be worked out before Show, which overwrites TaskId. A card without a task yet has
        // no id above 0 and doesn't count as exchanged.
        var isNew = card.TaskId > 0 && card.TaskId != Challenge.Data.tasks[bucket].taskID;
        card.Show(bucket);
        if (isNew) card.SlideIn(0);
    }

    /// <summary>The first time one after the other, later all at once.</summary>
    private void ShowCards()
    {
        // On first opening the cards start at 0, .15, .30 seconds and so on.
        foreach (var (i, card) in cards_.Index()) card.SlideIn(wasOpen_ ? 0 : i * Between);
        wasOpen_ = true;
    }

    private void UpdateMilestoneProgressUI(float speed)
    {
        var milestone = Challenge.Data.milestone;
        TierText.UpdateTokenAndRefresh("TIER_REWARDS_TOKEN", new Dictionary<string, string> { ["NUM"] = $"{milestone.tier}" });
        MilestoneBar.Max = milestone.needed;
        // Stars beyond the need are cut off: 12 of 10 reads "10 / 10".
        var stars = Math.Min(milestone.stars, milestone.needed);
        MilestoneCount.Text = $"{stars} / {milestone.needed}";
        if (speed == 0) MilestoneBar.Value = stars;
        else Tween.Number(MilestoneBar.Value, stars, speed, value => MilestoneBar.Value = value).Target(MilestoneBar.Object).CompleteWhenStopped();
        // The way and the collect button exclude each other, both following IsReady.
        Way.SetActive(!milestone.IsReady);
        MilestoneCollect.Object.SetActive(milestone.IsReady);

        var rewards = TokkaraPassReward.DeserializeBulk(milestone.reward);
        while (prizes_.Count < rewards.Count) prizes_.Add(Views.Copy(Prize, Prizes));
        for (var i = 0; i < prizes_.Count; i++)
        {
            prizes_[i].Object.SetActive(i < rewards.Count);
            if (i < rewards.Count) prizes_[i].Show(rewards[i]);
        }
    }

    /// <summary>Its coins fly already; the stars follow, and then the card turns over.</summary>
    internal void OnTaskRewardSuccess(DailyTaskCard card, Frame star, DailyChallengeData data)
    {
        // Must come before Take: Take tells Changed, and OnChanged would otherwise redraw at once.
        flying_++;
        Challenge.Take(data);
        ActionFlyDailyChallengeReward.Create(star, MilestoneStar.Frame, () =>
        {
            flying_--;
            // The count goes down even if the popup has closed meanwhile; only the drawing is left
            // out.
            if (!IsRunning) return;
            UpdateMilestoneProgressUI(FillTime);
            card.Flip();
        }).RunAction();
    }

    private async Task OnCollectMilestone(Button button)
    {
        // Asks the current data, which may have changed since the button was drawn.
        if (!Challenge.Data.milestone.IsReady) return;
        TW.StatsController.CountV2("button", 1, "milestone_reward_collect", "", "daily_challenges");
        var request = new CollectChallenge { tier = Challenge.Data.milestone.tier };
        // Without an answer it is unclear here what the server holds, so the tasks are asked for
        // afresh.
        if (await InGameRewardCollectionController.Instance.Collect<DailyChallengeAnswer>("dcMilestone", button, "/user/collectDailyChallengeMilestone", request, Prizes.Frame, closes: false) is { } answer) Challenge.Take(answer.dailyChallengeData);
        else await Challenge.Refresh();
    }

    private void OnInfoPressed()
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowPopup.Create(POPUPS.DAILY_CHALLENGE_RULES).RunAction();
    }
}

/// <summary>One of the things to which the stars lead.</summary>
public sealed class DailyPrize : Component
{
    [Bound] private Picture Icon = null!;
    [Bound] private Label Amount = null!;
    private TokkaraPassReward reward_ = null!;

    /// <summary>
    /// The reward is kept because OnPressed needs it for the preview.
    /// </summary>
    public void Show(TokkaraPassReward reward)
    {
        reward_ = reward;
        var look = RewardRendererHelper.GetRenderValues(reward);
        Icon.Art = look.Art;
        // Text goes before token; the token is used only when there is no text. With neither, the
        // amount is emptied, so a reused copy doesn't keep its old one.
        if (look.Text.Length > 0 || look.Token.Length == 0) Amount.UpdateTextAndRefresh(look.Text);
        else Amount.UpdateTokenAndRefresh(look.Token);
    }

    private void OnPressed()
    {
        // The click is played only when no preview opens.
        if (!RewardPreviewHandler.TryShowPreview(reward_)) SoundManager.Instance.PlayClickSound();
    }
}
