/*
 * Offers another sign-in at the social provider and counts how the player responds. It opens in
 * two ways: through ActionShowLinkedFacebookSyncPopup after a press, or through
 * LinkedFacebookSyncAutoShow in the lobby. Both first ask LoginAccountController, each with its
 * own check, and the popup leaves the sign-in to that controller as well. The placement read on
 * enabling labels the statistics that follow.
 */
namespace Duzu;

/// <summary>Asks for another sign-in at the social provider, so that new friends are found.</summary>
public sealed class FacebookReconnectPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label Explanation = null!;
    [Bound] private Button ReconnectButton = null!;
    private string placement_ = "";

    private static LoginAccountController Accounts => LoginAccountController.Instance;

    public void OnPopupEnable()
    {
        // The source given on opening is read back from class_; without one the popup counts as
        // opened by the lobby.
        placement_ = PopupComponent.PopUpTrackingData is { class_: { Length: > 0 } source } ? source : "lobby_popup";
        var named = LoginAccountController.Named(LoginAccountProviders.Facebook);
        Explanation.UpdateTokenAndRefresh("FRIEND_SYNC_AGAIN", named);
        ReconnectButton.Label!.UpdateTokenAndRefresh("SIGN_IN_WITH", named);
        Accounts.TrackFacebookReconnectStats("show", placement_);
    }

    private async Task OnReconnectFacebookClicked(Button button)
    {
        SoundManager.Instance.PlayClickSound();
        // On false the popup stays open, so the player can try again or close it.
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
        // Closing by the button counts "close" and, once the popup is disabled, "hide" as well. If
        // the controller is already gone, "hide" is skipped instead of creating a new one.
        if (LoginAccountController.NullableInstance is { } accounts) accounts.TrackFacebookReconnectStats("hide", placement_);
    }
}

public sealed class ActionShowLinkedFacebookSyncPopup : PopupAction
{
    private string placement_ = "";

    /// <param name="placement">Where the player pressed.</param>
    public static ActionShowLinkedFacebookSyncPopup Create(string placement) => new() { placement_ = placement };

    public override void Start()
    {
        // The order matters: when the offline check returns true, the controller isn't asked at
        // all. A refusal by the controller shows nothing here.
        if (!Utils.CheckAndShowOfflinePopup() && LoginAccountController.Instance.CanStartLinkedFacebookReconnectFromUserAction()) ActionShowPopup.Create(POPUPS.FACEBOOK_RECONNECT_POPUP, source: placement_).RunAction();
    }
}

/// <summary>Now and then players are reminded of it.</summary>
public sealed class LinkedFacebookSyncAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.FACEBOOK_RECONNECT_POPUP;
    public int GetPriority() => 292;
    public bool CanShow() => LoginAccountController.Instance.CanShowLinkedFacebookSyncPrompt();

    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);
    /// <summary>
    /// Only a popup that really appeared is reported, so a failed attempt doesn't count as a
    /// reminder.
    /// </summary>
    public void OnShowComplete(bool shown) { if (shown) LoginAccountController.Instance.OnLinkedFacebookSyncPromptShown(); }
}
