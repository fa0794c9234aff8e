using Vantor;

namespace Duzu;

/// <summary>How a race has ended for the player: the cup of their place, and what it brings. Then the next race waits.</summary>
public sealed class VantorEndResultPopup : PopupBase, IPopupEnable
{
    [Bound] private Label titleText = null!, rewardImageText = null!, subHeaderText2 = null!;
    /// <summary>The cups of the first, the second and the third.</summary>
    [Bound] private SceneObject centerImage1 = null!, centerImage2 = null!, centerImage3 = null!;
    [Bound] private SceneObject emptyRewardSection = null!;
    [Bound] private RewardCards finalReward = null!;
    [Bound] private Button collectBtn = null!, okBtn = null!;
    private RaceResult result_ = new();

    private static RaceEventController Race => RaceEventController.Instance;

    public void OnPopupEnable()
    {
        result_ = Race.Event.result ?? new();
        var hasWon = result_.reward.Length > 0;
        TW.StatsController.CountV2("button", 1, "race_event", "uncollected_collect");
        titleText.UpdateTokenAndRefresh(Race.Assets.TitleToken);
        ShowHideCenterImages(hasWon ? result_.rank : 0);
        rewardImageText.UpdateTokenAndRefresh("YOU_FINISHED_TOKENS", new Dictionary<string, string> { ["RANK"] = $"{result_.rank}" });
        subHeaderText2.UpdateTokenAndRefresh(result_ switch
        {
            { hasLevelUp: true } when Race.Event.currentLevel < Race.Event.rules.levels => "RACE_LEVEL_UP",
            { hasLevelUp: true } => "RACE_ALL_DONE",
            { isTimeOver: true } => "THEME_ENDED_TOKENS",
            _ => "RACE_TRY_AGAIN",
        });
        finalReward.Object.SetActive(finalReward.Show(hasWon ? result_.reward.SelectMany(TokkaraPassReward.DeserializeBulk) : []));
        if (hasWon) finalReward.Deal();
        collectBtn.Object.SetActive(hasWon);
        okBtn.Object.SetActive(!hasWon);
        collectBtn.Interactable = okBtn.Interactable = true;
    }

    /// <param name="rank">0 without a cup.</param>
    private void ShowHideCenterImages(int rank)
    {
        foreach (var (i, cup) in new[] { emptyRewardSection, centerImage1, centerImage2, centerImage3 }.Index()) cup.SetActive(i == rank);
    }

    /// <summary>Whoever just wants to go on gets it, too.</summary>
    public override bool OnBack()
    {
        if ((result_.reward.Length > 0 ? collectBtn : okBtn) is { Interactable: true } button) button.Click();
        return true;
    }

    private async Task OnCollectPressed(Button button)
    {
        await Race.ClaimReward(button, result_);
        Hide();
        PopupController.Instance.HidePopup(POPUPS.RACE_EVENT_POPUP);
    }
}
