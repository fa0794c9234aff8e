namespace Duzu;

/// <summary>Finds the start popup that is in use, so that nobody else needs to know which one that is.</summary>
public static class OnlineGameStartPopupResolver
{
    private static readonly int[] popups_ = [POPUPS.ONLINE_GAME_POPUPV4, POPUPS.ONLINE_GAME_NEW_POPUP];

    /// <summary>The start popup to open next. One that is open already stays.</summary>
    public static int GetPopupHash() => popups_[BetSelectionUIController.Instance.IsNewBetUiEnabled() ? 1 : 0];
    public static SceneObject? GetPopup() => popups_.Select(popup => PopupController.Instance.GetPopup(popup, true)).FirstOrDefault(popup => popup != null);
    public static IOnlineStartPopUp? GetPopupComponent(SceneObject? popup) => popup?.GetComponent<IOnlineStartPopUp>();
    public static IOnlineStartPopUp? GetPopupComponent() => GetPopupComponent(GetPopup());
    public static bool IsActive() => popups_.Any(PopupController.Instance.IsActive);
    public static void Hide()
    {
        foreach (var popup in popups_) PopupController.Instance.HidePopup(popup);
    }

    public static void ResetSpinner() => GetPopupComponent()?.ResetSpinner();
    public static void OnEventEndRefresh() => GetPopupComponent()?.OnEventEndRefresh();
    public static GameType GetGameType() => IsActive() ? GetPopupComponent()!.GetGameType() : GameType.NONE;
}
