namespace Duzu;

/// <summary>Today's present. However it's closed, the player gets it.</summary>
public sealed class DailybonusPopup : PopupBase, IPopupDisable
{
    [Bound] private Label RewardText = null!;
    [Bound] private Frame Bag = null!;

    public void Initialize(long coins)
    {
        RewardText.UpdateTokenAndRefresh("GOT_COINS", new Dictionary<string, string> { ["NUM"] = Utils.GetNewLocaleNumber(coins) });
        TW.StatsController.CountV2("dailybonus_popup", 1, "open");
    }

    private async Task OnCollectPressed(Button button)
    {
        TW.StatsController.CountV2("button", 1, "dailybonus", "collect");
        if (await Claim.Take<PdbNewGrantFlowResponse>(button, DailyBonusController.Grant, from: Bag) is { } answer) DailyBonusController.Instance.OnTaken(answer);
    }

    public void OnPopupDisable() => Log.Watch(DailyBonusController.Instance.TakeUnseen());
}

public sealed class ActionShowDailyBonusPopup : PopupAction
{
    public static ActionShowDailyBonusPopup Create() => new();

    public override void Start() => PopupController.Instance.CreateAndGetPopupAsync(POPUPS.DAILY_BONUS_POPUP, popup =>
    {
        var isComing = PopupController.Instance.IsPopupActive(popup) || PopupController.Instance.IsQueuedForShow(POPUPS.DAILY_BONUS_POPUP);
        if (popup == null || isComing || !DailyBonusController.Instance.IseligibleForBonus) return;
        popup.GetComponent<DailybonusPopup>()!.Initialize(DailyBonusController.Instance.GetCoinsReward());
        PopupController.Instance.QueueForShow(popup, null, true);
    });
}
