namespace Duzu;

/// <summary>Asks for another sign-in at the social provider, so that new friends are found.</summary>
public sealed class FacebookReconnectPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label Explanation = null!;
    [Bound] private Button ReconnectButton = null!;
    private string placement_ = "", trackedReason_ = "";

    public void OnPopupEnable()
    {
        placement_ = PopupComponent.PopUpTrackingData is { class_: { Length: > 0 } source } ? source : LoginAccountController.FB_RECONNECT_PLACEMENT_LOBBY_POPUP;
        trackedReason_ = LoginAccountController.Instance.GetFacebookReconnectReason();
        var named = LoginAccountController.Named(LoginAccountProviders.Facebook);
        Explanation.UpdateTokenAndRefresh("FRIEND_SYNC_AGAIN", named);
        ReconnectButton.Label!.UpdateTokenAndRefresh("SIGN_IN_WITH", named);
        LoginAccountController.TrackFacebookReconnectStats("show", placement_, trackedReason_);
    }

    private async Task OnReconnectFacebookClicked(Button button)
    {
        if (!LoginAccountController.PrepareLinkedFacebookReconnectFromUiClick()
            || !await LoginAccountController.Instance.RunFacebookReconnectFromUserAction(placement_, trackedReason_, button))
            return;
        Toast.Show("FRIEND_SYNC_DONE", LoginAccountController.Named(LoginAccountProviders.Facebook));
        Hide();
    }

    private void OnCloseButtonClicked()
    {
        SoundManager.Instance.PlayClickSound();
        LoginAccountController.TrackFacebookReconnectButtonStats("close", placement_, trackedReason_);
        Hide();
    }

    public void OnPopupDisable()
    {
        LoginAccountController.NullableInstance?.OnLinkedFacebookSyncPromptDismissed();
        LoginAccountController.TrackFacebookReconnectStats("hide", placement_, trackedReason_);
    }
}

public sealed class ActionShowLinkedFacebookSyncPopup : PopupAction
{
    private string placement_ = "";

    /// <param name="placement">Where the player pressed.</param>
    public static ActionShowLinkedFacebookSyncPopup Create(string placement) => new() { placement_ = placement };

    public override void Start()
    {
        if (!Utils.CheckAndShowOfflinePopup() && LoginAccountController.Instance.CanStartLinkedFacebookReconnectFromUserAction())
            ActionShowPopup.Create(POPUPS.FACEBOOK_RECONNECT_POPUP, source: placement_).RunAction();
    }
}

/// <summary>Now and then players are reminded of it.</summary>
public sealed class LinkedFacebookSyncAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.FACEBOOK_RECONNECT_POPUP;
    public int GetPriority() => 292;
    public bool CanShow() => LoginAccountController.Instance.CanShowLinkedFacebookSyncPrompt();

    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);
    public void OnShowComplete(bool shown) { if (shown) LoginAccountController.Instance.OnLinkedFacebookSyncPromptShown(); }
}
