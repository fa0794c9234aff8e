namespace Duzu;

/// <summary>Asks for another sign-in at the social provider, so that new friends are found.</summary>
public sealed class FacebookReconnectPopup : PopupBase, IPopupDisable
{
    [Bound] private Label Explanation = null!;
    [Bound] private Button ReconnectButton = null!;
    private string placement_ = LoginAccountController.FB_RECONNECT_PLACEMENT_LOBBY_POPUP;

    private static LoginAccountController Accounts => LoginAccountController.Instance;

    public void Init(string placement)
    {
        placement_ = placement;
        var named = LoginAccountController.Named(LoginAccountProviders.Facebook);
        Explanation.UpdateTokenAndRefresh("FRIEND_SYNC_AGAIN", named);
        ReconnectButton.Label!.UpdateTokenAndRefresh("SIGN_IN_WITH", named);
        Accounts.TrackFacebookReconnectStats("show", placement);
    }

    private async Task OnReconnectFacebookClicked(Button button)
    {
        SoundManager.Instance.PlayClickSound();
        if (!await Accounts.RunFacebookReconnectFromUserAction(placement_, button)) return;
        Toast.Show("FRIEND_SYNC_DONE", LoginAccountController.Named(LoginAccountProviders.Facebook));
        Hide();
    }

    private void OnCloseButtonClicked()
    {
        SoundManager.Instance.PlayClickSound();
        Accounts.TrackFacebookReconnectButtonStats("close", placement_);
        Hide();
    }

    public void OnPopupDisable()
    {
        if (LoginAccountController.NullableInstance is { } accounts) accounts.TrackFacebookReconnectStats("hide", placement_);
    }
}

/// <summary>For players who ask for their friends.</summary>
public sealed class ActionShowLinkedFacebookSyncPopup : PopupAction
{
    private string placement_ = "";
    public static ActionShowLinkedFacebookSyncPopup Create(string placement) => new() { placement_ = placement };

    public override void Start()
    {
        if (Utils.CheckAndShowOfflinePopup() || !LoginAccountController.Instance.CanStartLinkedFacebookReconnectFromUserAction() || PopupController.Instance.CreateAndGetPopup(POPUPS.FACEBOOK_RECONNECT_POPUP) is not { } popup) return;
        popup.GetComponent<FacebookReconnectPopup>()!.Init(placement_);
        PopupController.Instance.ShowPopup(popup);
    }
}

/// <summary>Others are reminded now and then.</summary>
public sealed class LinkedFacebookSyncAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.FACEBOOK_RECONNECT_POPUP;
    public int GetPriority() => 292;
    public bool CanShow() => LoginAccountController.Instance.CanShowLinkedFacebookSyncPrompt();

    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), popup =>
    {
        popup?.GetComponent<FacebookReconnectPopup>()!.Init(LoginAccountController.FB_RECONNECT_PLACEMENT_LOBBY_POPUP);
        onLoaded(popup);
    });

    public void OnShowComplete(bool shown) { if (shown) LoginAccountController.Instance.OnLinkedFacebookSyncPromptShown(); }
}
