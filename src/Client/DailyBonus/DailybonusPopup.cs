namespace Duzu;

/// <summary>Today's present. However it's closed, the player gets it.</summary>
public sealed class DailybonusPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label RewardText = null!;
    [Bound] private Frame Bag = null!;

    /// <summary>Ready to be shown.</summary>
    public static SceneObject? Create()
    {
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.DAILY_BONUS_POPUP);
        popup?.GetComponent<DailybonusPopup>()!.RewardText.UpdateTokenAndRefresh("GOT_COINS", new Dictionary<string, string> { ["NUM"] = Utils.GetNewLocaleNumber(DailyBonusController.Instance.GetCoinsReward()) });
        return popup;
    }

    public void OnPopupEnable() => TW.StatsController.CountV2("dailybonus_popup", 1, "open");

    private async Task OnCollectPressed(Button button)
    {
        TW.StatsController.CountV2("button", 1, "dailybonus", "collect");
        if (await Claim.Take<PdbNewGrantFlowResponse>(button, DailyBonusController.Grant, from: Bag) is { } answer) DailyBonusController.Instance.OnTaken(answer);
    }

    public void OnPopupDisable() => Log.Watch(DailyBonusController.Instance.TakeUnseen());
}
