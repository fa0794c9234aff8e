namespace Duzu;

/// <summary>Shows all tasks of a player with their stars. Players collect the rewards of their own stars here, and can look at those of others.</summary>
public sealed class AchievementProfile : PopupBase, IPopupDisable
{
    private const float UntilScroll = .35f, ScrollSpeed = 2550;

    [Bound] private CellList FLayer = null!;
    [Bound] private Button CollectAll = null!;
    /// <summary>The achievements of another player; null for one's own.</summary>
    private Achievement? achievementData_;
    private bool isViewOnly;
    /// <summary>The ids of the tasks in their order: those with a reward to collect come first, and keep their place once it's collected.</summary>
    private string[] order_ = [];

    private Achievement? Shown => achievementData_ ?? AchievementController.Instance.AchievementData;

    /// <param name="pid">The other player; empty for one's own.</param>
    public static void Open(Achievement? achievement, bool isSelf, string pid = "") =>
        PopupController.Instance.CreateAndGetPopupAsync(POPUPS.ACHIEVEMENT_POPUP, popup =>
        {
            var isAtTable = SceneController.Instance.isGameScene();
            var (side, room) = isAtTable ? (isSelf ? "self" : "opponent", GameController.Instance.Game?.RoomId ?? "") : ("", "");
            TW.StatsController.CountV2("button", 1, "achievement_tab", "open", "player_profile", side, room);
            if (isAtTable)
                TW.StatsController.CountV2("gamescene", 1, "profile", side, "achievement_tab", isSelf ? UserController.GetCurrentUser()?.Pid ?? "" : pid, room);
            TW.StatsController.CountV2("popup", 1, "achievement_tab", "tab_switch");
            popup?.GetComponent<AchievementProfile>()!.Init(isSelf ? null : achievement);
            PopupController.Instance.ShowPopup(popup);
        });

    /// <param name="achievementData">The achievements of another player; null for one's own.</param>
    public void Init(Achievement? achievementData)
    {
        // Nobody collects in the middle of a game.
        (achievementData_, isViewOnly) = (achievementData, achievementData != null || SceneController.Instance.isGameScene());
        order_ = [.. Shown?.TaskData.Values.OrderBy(task => task.GetTotalStars() == AchievementTask.MostStars ? 2 : !isViewOnly && task.IsClaimable() ? 0 : 1)
            .Select(task => task.TaskId)
            ?? []];
        FLayer.View.Offset = default;
        RefreshCards();
        if (!isViewOnly && Shown?.GetClaimableTaskCount() is > 0 and var ready) TW.StatsController.CountV2("debug", ready, "red_dot_shown", "achievement_tab");
    }

    public void OnPopupDisable()
    {
        if (achievementData_ == null) DuzuCache.ShowAchievementShimmer = AchievementController.Instance.AchievementData?.GetClaimableTaskCount() ?? 0;
    }

    protected override void OnCreated() => FLayer.Fill = OnFillItem;

    private void OnFillItem(int index, SceneObject item)
    {
        if (Shown?.TaskData.GetValueOrDefault(order_[index]) is { } task)
            item.GetComponent<AchievementCard>()!.SetInfo(task, achievementData_ == null, isViewOnly, OnTaken);
    }

    private void RefreshCards()
    {
        if (!IsRunning) return;
        FLayer.Count = order_.Length;
        FLayer.Refresh();
        ShowCollectAll();
    }

    /// <summary>Shows the button that collects all stars, when more than one waits.</summary>
    private void ShowCollectAll() => CollectAll.Object.SetActive(!isViewOnly && Shown?.TaskData.Values.Sum(task => task.ReadyCount) > 1);

    private async Task OnCollectAll()
    {
        TW.StatsController.CountV2("button", 1, "achievement_reward_collect", "", "claim_all");
        await AchievementController.Instance.ClaimAll(CollectAll, OnTaken);
    }

    private void OnTaken()
    {
        RefreshCards();
        // The player's card lies below.
        UserController.Instance.OnPlayerProfileUpdated.Tell();
        if (IsRunning) Schedule(ScrollToClaim, UntilScroll);
    }

    /// <summary>Scrolls to the first task with a star to collect.</summary>
    private void ScrollToClaim()
    {
        var next = Array.FindIndex(order_, id => Shown?.TaskData.GetValueOrDefault(id)?.IsClaimable() == true);
        if (next < 0) return;
        TW.StatsController.CountV2("debug", 1, "auto_scroll_grant", "achievement_tab");
        FLayer.ScrollAtSpeed(next, ScrollSpeed, .5f);
    }
}

/// <summary>The card of a task: how far it has come, its stars, and what the next one brings.</summary>
public sealed class AchievementCard : Component
{
    private const float ProgressTime = .35f;

    [Bound] private Picture Medal = null!;
    [Bound] private Picture[] Star = null!;
    [Bound] private Label Title = null!, Description = null!, ProgressText = null!, CoinAmount = null!, CashAmount = null!, XpAmount = null!;
    [Bound] private ProgressBar BlueProgressBar = null!, GreenProgressBar = null!;
    [Bound] private SceneObject CompletedLayer = null!, CoinLayer = null!, CashLayer = null!, XpLayer = null!;
    [Bound] private Button ClaimLayer = null!;
    private AchievementTask task_ = null!;
    private bool IsPlayer, IsViewOnly;
    private Action taken_ = () => { };

    /// <param name="task">The player's task, or another player's.</param>
    /// <param name="isPlayer">Whether the task is the player's own.</param>
    /// <param name="isViewOnly">Whether nothing can be taken now.</param>
    /// <param name="taken">Called when a star's reward was taken.</param>
    public void SetInfo(AchievementTask task, bool isPlayer, bool isViewOnly, Action taken)
    {
        (task_, IsPlayer, IsViewOnly, taken_) = (task, isPlayer, isViewOnly, taken);
        RefreshCard();
    }

    private void SetStars(int stars)
    {
        for (var i = 0; i < Star.Length; i++) Star[i].Art = i < stars ? "Art/star" : "Art/star-empty";
    }

    private void RefreshCard()
    {
        var (task, stars, isComplete) = (task_, task_.GetTotalStars(), task_.GetTotalStars() == Star.Length);
        var target = task.GetTargetValue(stars);
        var progress = Math.Min(task.GetProgress(), target);
        Medal.Art = AchievementController.ArtOf(task.TaskId);
        SetStars(stars);
        Title.UpdateTokenAndRefresh(task.GetTitle());
        Description.UpdateTextAndRefresh(task.GetDescription(stars));
        BlueProgressBar.Max = Math.Max(1, target);
        BlueProgressBar.Value = progress;
        GreenProgressBar.Object.SetActive(progress >= target);
        // Of other players only the percentage is shown.
        ProgressText.Text = IsPlayer ? $"{Utils.GetLocaleNumber(progress)} / {Utils.GetLocaleNumber(target)}" : $"{progress * 100L / Math.Max(1, target)}%";
        CompletedLayer.SetActive(isComplete);
        ClaimLayer.Object.SetActive(IsPlayer && !isComplete);
        ClaimLayer.Interactable = !IsViewOnly && task.IsClaimable();
        if (task.GetRewardValues() is not { } reward) return;
        CoinAmount.Text = Utils.GetLocaleNumber(reward.Coins);
        CoinLayer.SetActive(reward.Coins > 0);
        CashAmount.Text = Utils.GetLocaleNumber(reward.Cash);
        CashLayer.SetActive(reward.Cash > 0);
        XpAmount.Text = Utils.GetLocaleNumber(reward.Xp);
        XpLayer.SetActive(reward.Xp > 0);
    }

    /// <summary>Fills the bar from 0 to the progress that already counts for the next star.</summary>
    private void SetProgress()
    {
        TW.StatsController.CountV2("achievements", 1, "task_available", task_.TaskId, "", $"{task_.GetTotalStars()}");
        _ = Tween.Number(0, BlueProgressBar.Value, ProgressTime, value => BlueProgressBar.Value = value).Target(BlueProgressBar);
    }

    /// <summary>The rewards that fly, each kind from its place on the card.</summary>
    internal FlyingReward[] GetFlyingRewards(Money money) =>
        [
            .. FlyingReward.Of(money with { Cash = 0, Xp = 0 }, CoinLayer.Frame),
            .. FlyingReward.Of(money with { Coins = 0, Xp = 0 }, CashLayer.Frame),
            .. FlyingReward.Of(money with { Coins = 0, Cash = 0 }, XpLayer.Frame),
        ];

    private async Task OnClaimPressed(Button button)
    {
        var (stars, target) = (task_.GetTotalStars() + 1, task_.GetTargetValue(task_.GetTotalStars()));
        TW.StatsController.CountV2("button", 1, "achievement_reward_collect", task_.TaskId, "claim_button", $"{stars}");
        var popup = Object.GetComponentInParent<PopupComponent>()!.Showing;
        await AchievementController.Instance.ClaimReward(button, task_.TaskId, async arrival =>
        {
            button.Interactable = false;
            await ActionClaimAchievmentRewardAnimation.Create(Medal, task_.TaskId, stars).Play();
            if (popup.IsOpen) await ActionFlyAchievmentRewardToHud.Create(this, arrival, task_.TaskId, stars).Fly();
            taken_();
            if (popup.IsOpen && stars < AchievementTask.MostStars && task_.GetProgress() > target) SetProgress();
            if (stars == AchievementTask.MostStars) Utils.PunchScale(CompletedLayer, .6f, .5f);
        }, taken_);
    }
}
