namespace Duzu;

/// <summary>The social network gives no friends any more: the player has to sign in again.</summary>
public sealed class RefreshFriendListPopup : PopupBase
{
    [Bound] private SceneObject closeBtn = null!;
    private bool isCloseable;

    public void Init(bool isCloseable)
    {
        this.isCloseable = isCloseable;
        closeBtn.SetActive(isCloseable);
        Count("popup");
    }

    private void Count(string counter) => TW.StatsController.CountV2(counter, 1, "force_logout_fb_button", "logout", "missing_permission", $"{isCloseable}");

    private void OnClickLogin()
    {
        Count("button");
        TW.StatsController.GetInstance()?.setPid("");
        ActionController.Instance.StopAllActions(true);
        PopupController.Instance.HideAllActivePopups();
        LoginController.Instance.OnLogout(false);
    }

    private void ClosePopup() => Hide();

    /// <summary>Without a way to close it there is only the one to the login.</summary>
    public override bool OnBack() => !isCloseable;
}

public sealed class ShowFBReloginPopupAction : PopupAction
{
    private bool canClose_;

    public override void Start()
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.REFRESH_FRIENDLIST_POPUP) is not { } popup) return;
        popup.GetComponent<RefreshFriendListPopup>()!.Init(canClose_);
        PopupController.Instance.ShowPopup(popup);
    }
}
