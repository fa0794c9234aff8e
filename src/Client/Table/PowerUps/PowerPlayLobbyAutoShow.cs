namespace Duzu;

/// <summary>
/// Shows the popup of power play in the lobby, once each time that there is power play, whether it has begun by itself or can be switched on.
/// </summary>
public sealed class PowerPlayLobbyAutoShow : ILobbyAutoShow
{
    private static PowerPlayController Power => PowerPlayController.Instance;

    public int GetPopUpId() => POPUPS.POWER_PLAY_PROMO_POPUP;
    public int GetPriority() => 400;

    public bool CanShow()
    {
        var canShow = Power.IsPowerPlayShown(VIEW_HELPER_CONSTANTS.POPUP) && !(Power.IsFreePowerUpPaid && Power.IsRewardCollected());
        PopupController.PowerDebugStat("popup", 1, "canshow", canShow ? "pass" : "fail");
        return canShow;
    }

    public void GetPopUp(Action<SceneObject?> onLoaded)
    {
        PopupController.PowerDebugStat("popup", 1, "getpopup");
        PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);
    }

    public void OnShowComplete(bool shown) => Power.SavePowerPowerPlayShown(VIEW_HELPER_CONSTANTS.POPUP);
}
