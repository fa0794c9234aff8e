namespace Duzu;

/// <summary>Finds the start popup that is in use, so that nobody else needs to know which one that is.</summary>
public static class OnlineGameStartPopupResolver
{
    public static int GetPopupHash() => PopupController.POPUPS.ONLINE_GAME_POPUPV4;
    public static SceneObject? GetPopup() => PopupController.Instance.GetPopup(GetPopupHash(), true);
    public static IOnlineStartPopUp? GetPopupComponent(SceneObject? popup) => popup?.GetComponent<IOnlineStartPopUp>();
    public static IOnlineStartPopUp? GetPopupComponent() => GetPopupComponent(GetPopup());
    public static bool IsActive() => PopupController.Instance.IsActive(GetPopupHash());
    public static void Hide() => PopupController.Instance.HidePopup(GetPopupHash());
    public static void ResetSpinner() => GetPopupComponent()?.ResetSpinner();
    public static void OnEventEndRefresh() => GetPopupComponent()?.OnEventEndRefresh();
    public static GameType GetGameType() => IsActive() ? GetPopupComponent()!.GetGameType() : GameType.NONE;
}
