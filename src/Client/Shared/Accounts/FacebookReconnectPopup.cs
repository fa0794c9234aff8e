/*
 * Shows the prompt for a fresh social sign-in and decides how it reaches the screen. The action
 * opens it at once after a press, or queues it when nobody has pressed anything; the lobby
 * auto-show lets LoginAccountController decide and reports back when it was shown. The placement
 * travels in the popup's tracking data, so it has to be set before the popup is enabled. The
 * sign-in itself runs in the controller.
 */
namespace Duzu;

/// <summary>Asks for another sign-in at the social provider, so that new friends are found.</summary>
public sealed class FacebookReconnectPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label Explanation = null!;
    [Bound] private Button ReconnectButton = null!;
    /// <summary>
    /// Both are fixed when the popup opens, so that show, close and hide are counted under the same
    /// placement and reason even if the controller's reason changes meanwhile.
    /// </summary>
    private string placement_ = "", trackedReason_ = "";

    public void OnPopupEnable()
    {
        // An absent or empty class_ falls back to the lobby popup's placement.
        placement_ = PopupComponent.PopUpTrackingData is { class_: { Length: > 0 } source }
            ? source
            : LoginAccountController.FB_RECONNECT_PLACEMENT_LOBBY_POPUP;
        trackedReason_ = LoginAccountController.Instance.GetFacebookReconnectReason();
        var named = LoginAccountController.Named(LoginAccountProviders.Facebook);
        Explanation.UpdateTokenAndRefresh("FRIEND_SYNC_AGAIN", named);
        ReconnectButton.Label!.UpdateTokenAndRefresh("SIGN_IN_WITH", named);
        LoginAccountController.TrackFacebookReconnectStats("show", placement_, trackedReason_);
    }

    private async Task OnReconnectFacebookClicked(Button button)
    {
        // If either step returns false, the popup stays open without a message from here, and the
        // player can press again.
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
        // Runs after a successful sign-in as well as after a close. The controller may be gone by
        // now, hence NullableInstance.
        LoginAccountController.NullableInstance?.OnLinkedFacebookSyncPromptDismissed();
        LoginAccountController.TrackFacebookReconnectStats("hide", placement_, trackedReason_);
    }
}

/// <summary>
/// Opens the reconnect popup directly for a press, or through the popup queue when it waits.
/// </summary>
public sealed class ActionShowLinkedFacebookSyncPopup : PopupAction
{
    private const int Score = 1002;

    private string placement_ = "";
    private bool waits_;

    /// <param name="placement">Where the player pressed.</param>
    /// <param name="waits">Whether nobody has pressed anything: it comes when nothing else is open, before all offers.</param>
    public static ActionShowLinkedFacebookSyncPopup Create(string placement, bool waits = false) => new() { placement_ = placement, waits_ = waits };

    public override void Start()
    {
        // A waiting prompt gives up silently when offline; a press gets the offline popup as its
        // answer.
        if (waits_ ? NetworkController.Instance.IsUserOffline() : Utils.CheckAndShowOfflinePopup()) return;
        if (!LoginAccountController.Instance.CanStartLinkedFacebookReconnectFromUserAction()) return;
        if (!waits_) ActionShowPopup.Create(POPUPS.FACEBOOK_RECONNECT_POPUP, source: placement_).RunAction();
        else if (PopupController.Instance.CreateAndGetPopup(POPUPS.FACEBOOK_RECONNECT_POPUP) is { } popup)
        {
            var component = popup.GetComponent<PopupComponent>()!;
            // Set before queueing, as OnPopupEnable reads class_ from here.
            component.setTrackingData(new() { class_ = placement_ });
            component.UpdateShowPriorityScore(QueueShowPriority.HIGH, Score);
            PopupController.Instance.QueueForShow(popup, null, forceShowFirst: true);
        }
    }
}

/// <summary>Reminds players now and then to sign in at the social provider again.</summary>
public sealed class LinkedFacebookSyncAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.FACEBOOK_RECONNECT_POPUP;
    public int GetPriority() => 292;
    public bool CanShow() => LoginAccountController.Instance.CanShowLinkedFacebookSyncPrompt();

    /// <summary>
    /// A prompt that was passed over isn't reported, so it doesn't count as a reminder.
    /// </summary>
    public void OnShowComplete(bool shown) { if (shown) LoginAccountController.Instance.OnLinkedFacebookSyncPromptShown(); }
}
