namespace Duzu;

/// <summary>Today's present. However it's closed, the player gets it.</summary>
public sealed class DailybonusPopup : PopupBase
{
    [Bound] private Label RewardText = null!;

    public void Initialize(long coins)
    {
        RewardText.UpdateTokenAndRefresh("GOT_COINS", new Dictionary<string, string> { ["NUM"] = Utils.GetNewLocaleNumber(coins) });
        PopupComponent.SetHideCallBack(DailyBonusController.Instance.Collect);
        TW.StatsController.CountV2("dailybonus_popup", 1, "open");
    }

    private void OnCollectPressed()
    {
        TW.StatsController.CountV2("button", 1, "dailybonus", "collect");
        Hide();
    }
}

public sealed class ActionShowDailyBonusPopup : PopupAction
{
    public static ActionShowDailyBonusPopup Create() => new();

    public override void Start() => PopupController.Instance.CreateAndGetPopupAsync(PopupController.POPUPS.DAILY_BONUS_POPUP, popup =>
    {
        var isComing = PopupController.Instance.IsPopupActive(popup) || PopupController.Instance.IsQueuedForShow(PopupController.POPUPS.DAILY_BONUS_POPUP);
        if (popup == null || isComing || !DailyBonusController.Instance.IseligibleForBonus) return;
        popup.GetComponent<DailybonusPopup>()!.Initialize(DailyBonusController.Instance.GetCoinsReward());
        PopupController.Instance.QueueForShow(popup, null, true);
    });
}
