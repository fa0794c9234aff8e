/*
 * Lists a player's achievement tasks as scrolling cards, and lets players claim the stars of their
 * own. Open creates the popup, hands it the achievements through Fill and only then shows it. Fill
 * settles the order of the task ids once, and the list fills each cell by its index into that
 * order. When a claim has played out, the card calls back into the popup, which refreshes the
 * cells and then scrolls to the next claimable star.
 */
namespace Duzu;

/// <summary>All tasks with their stars. One's own bring something; another player's are there to be looked at.</summary>
public sealed class AchievementPopup : PopupBase, IPopupDisable
{
    private const float UntilScroll = .35f, ScrollSpeed = 2550;

    [Bound] private CellList Tasks = null!;
    private Achievement? theirs_;
    /// <summary>What can be taken comes first, and stays where it is while that is done.</summary>
    private string[] order_ = [];

    /// <summary>
    /// Reads the controller's data anew at each use when the list is one's own, so a refresh shows
    /// the stars as they stand after a claim.
    /// </summary>
    private Achievement? Shown => theirs_ ?? AchievementController.Instance.AchievementData;

    public static void Open(Achievement? achievement, bool isSelf) => PopupController.Instance.CreateAndGetPopupAsync(POPUPS.ACHIEVEMENT_POPUP, popup =>
    {
        TW.StatsController.CountV2("button", 1, "achievement_tab", "open", "player_profile", !SceneController.Instance.isGameScene() ? "" : isSelf ? "self" : "opponent");
        // For one's own list the given achievement is dropped for null, which is also what makes
        // the cards claimable.
        popup?.GetComponent<AchievementPopup>()!.Fill(isSelf ? null : achievement);
        PopupController.Instance.ShowPopup(popup);
    });

    /// <param name="theirs">Another player's, or null for the own.</param>
    public void Fill(Achievement? theirs)
    {
        theirs_ = theirs;
        // Finished tasks get key 2, one's own claimable ones 0, the rest 1. OrderBy is stable, so
        // equal keys keep the order of TaskData: keys 1, 0, 2, 0 put the second task first, then
        // the fourth, the first and the third. Without data the order is empty.
        order_ = [.. Shown?.TaskData.Values.OrderBy(task => task.GetTotalStars() == AchievementTask.MostStars ? 2 : theirs == null && task.IsClaimable() ? 0 : 1).Select(task => task.TaskId) ?? []];
        Tasks.View.Offset = default;
        Refresh();
    }

    public void OnPopupDisable()
    {
        // Closing another player's list leaves the count alone, as it holds one's own unclaimed
        // tasks.
        if (theirs_ == null) DuzuCache.ShowAchievementShimmer = AchievementController.Instance.AchievementData?.GetClaimableTaskCount() ?? 0;
    }

    protected override void OnCreated() => Tasks.Fill = (index, cell) =>
    {
        if (Shown?.TaskData.GetValueOrDefault(order_[index]) is { } task) cell.GetComponent<AchievementCard>()!.SetInfo(task, theirs_ == null, OnTaken);
    };

    private void Refresh()
    {
        // OnTaken comes at the end of awaited animations, when the popup may no longer be running.
        if (!IsRunning) return;
        Tasks.Count = order_.Length;
        Tasks.Refresh();
    }

    private void OnTaken()
    {
        Refresh();
        if (IsRunning) Schedule(ScrollToClaim, UntilScroll);
    }

    /// <summary>On to the next star that waits.</summary>
    private void ScrollToClaim()
    {
        // Comparing with true counts a missing task as not claimable. FindIndex gives -1 when
        // nothing is left to claim, and the list then stays where it is.
        var next = Array.FindIndex(order_, id => Shown?.TaskData.GetValueOrDefault(id)?.IsClaimable() == true);
        if (next >= 0) Tasks.ScrollAtSpeed(next, ScrollSpeed, .5f);
    }
}

/// <summary>A task: how far it has come, its stars, and what the next one brings.</summary>
public sealed class AchievementCard : Component
{
    [Bound] private Picture Medal = null!;
    [Bound] private Picture[] Star = null!;
    [Bound] private Label Title = null!, Description = null!, ProgressText = null!, CoinAmount = null!, CashAmount = null!, XpAmount = null!;
    [Bound] private ProgressBar BlueProgressBar = null!;
    [Bound] private SceneObject CompletedLayer = null!, CoinLayer = null!, CashLayer = null!, XpLayer = null!;
    [Bound] private Button ClaimLayer = null!;
    private AchievementTask task_ = null!;
    private bool isPlayer_;
    private Action taken_ = () => { };

    /// <param name="task">The player's, or another's.</param>
    /// <param name="isPlayer">Its stars can be taken.</param>
    /// <param name="taken">Told when one has been.</param>
    public void SetInfo(AchievementTask task, bool isPlayer, Action taken)
    {
        (task_, isPlayer_, taken_) = (task, isPlayer, taken);
        RefreshCard();
    }

    private void SetStars(int stars)
    {
        for (var i = 0; i < Star.Length; i++) Star[i].Art = i < stars ? "Art/star" : "Art/star-empty";
    }

    private void RefreshCard()
    {
        // Completion is measured by the number of bound star pictures, while sorting and claiming
        // use AchievementTask.MostStars, so the layout has to hold exactly that many.
        var (task, stars, isComplete) = (task_, task_.GetTotalStars(), task_.GetTotalStars() == Star.Length);
        var target = task.GetTargetValue(stars);
        Medal.Art = AchievementController.ArtOf(task.TaskId);
        SetStars(stars);
        Title.UpdateTokenAndRefresh(task.GetTitle());
        Description.UpdateTextAndRefresh(task.GetDescription(stars));
        // Max is at least 1, so a target of 0 still leaves the bar a range. Value and text stop at
        // the target: progress 130 of 100 reads 100 / 100.
        BlueProgressBar.Max = Math.Max(1, target);
        BlueProgressBar.Value = Math.Min(task.GetProgress(), target);
        ProgressText.Text = $"{Utils.GetLocaleNumber(Math.Min(task.GetProgress(), target))} / {Utils.GetLocaleNumber(target)}";
        CompletedLayer.SetActive(isComplete);
        ClaimLayer.Object.SetActive(isPlayer_ && !isComplete);
        ClaimLayer.Interactable = task.IsClaimable();
        if (task.GetRewardValues() is not { } reward) return;
        CoinAmount.Text = Utils.GetLocaleNumber(reward.Coins);
        CashAmount.Text = Utils.GetLocaleNumber(reward.Cash);
        CashLayer.SetActive(reward.Cash > 0);
        XpAmount.Text = Utils.GetLocaleNumber(reward.Xp);
        XpLayer.SetActive(reward.Xp > 0);
    }

    /// <summary>Each kind from where it stands.</summary>
    internal FlyingReward[] GetFlyingRewards(Money money) =>
        [.. FlyingReward.Of(money with { Cash = 0, Xp = 0 }, CoinLayer.Frame), .. FlyingReward.Of(money with { Coins = 0, Xp = 0 }, CashLayer.Frame), .. FlyingReward.Of(money with { Coins = 0, Cash = 0 }, XpLayer.Frame)];

    private async Task OnClaimPressed(Button button)
    {
        // Worked out before the claim, since the total may have changed once the callback runs.
        // With one star held, this is 2.
        var stars = task_.GetTotalStars() + 1;
        TW.StatsController.CountV2("button", 1, "achievement_reward_collect", task_.TaskId, "claim_button", $"{stars}");
        await AchievementController.Instance.ClaimReward(button, task_.TaskId, async arrival =>
        {
            button.Interactable = false;
            await ActionClaimAchievmentRewardAnimation.Create(Medal, task_.TaskId, stars).Play();
            if (IsRunning) await ActionFlyAchievmentRewardToHud.Create(this, arrival).Fly();
            taken_();
            // Comes after taken_, because the refresh it sets off is what turns CompletedLayer on.
            if (stars == AchievementTask.MostStars) Utils.PunchScale(CompletedLayer, .6f, .5f);
        });
    }
}
