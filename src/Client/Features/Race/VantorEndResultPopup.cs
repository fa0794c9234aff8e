using Vantor;

namespace Duzu;

/// <summary>How a race has ended for the player: the cup of their place, and what it brings. Then the next race waits.</summary>
public sealed class VantorEndResultPopup : PopupBase, IPopupEnable
{
    [Bound] private Picture Trophy = null!;
    [Bound] private Label rewardImageText = null!, subHeaderText2 = null!;
    [Bound] private RewardCards finalReward = null!;
    [Bound] private Button collectBtn = null!;
    private RaceResult result_ = new();

    private static RaceEventController Race => RaceEventController.Instance;

    public void OnPopupEnable()
    {
        result_ = Race.Event.result ?? new();
        var hasWon = result_.reward.Length > 0;
        TW.StatsController.CountV2("button", 1, "race_event", "uncollected_collect");
        Trophy.Art = hasWon ? $"Art/race-trophy-{result_.rank}" : "Art/race-event";
        Trophy.Image = hasWon ? Race.Assets.GetTrophy(result_.rank) : null;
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
        collectBtn.Label!.UpdateTokenAndRefresh(hasWon ? "COLLECT_TEXT_TOKEN" : "PRIVACY_OKAY");
        collectBtn.Interactable = true;
    }

    /// <summary>Whoever just wants to go on gets it, too.</summary>
    public override bool OnBack()
    {
        if (collectBtn.Interactable) collectBtn.Click();
        return true;
    }

    private async Task OnCollectPressed(Button button)
    {
        await Race.ClaimReward(button, result_);
        Hide();
        PopupController.Instance.HidePopup(POPUPS.RACE_EVENT_POPUP);
    }
}
