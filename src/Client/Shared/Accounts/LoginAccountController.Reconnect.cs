/*
 * Decides when a player with a linked Facebook account is asked to sign in there again, and runs
 * that sign-in. An expired token queues the prompt for the lobby, at once or after a deferral,
 * while the milder reminder must also pass the configured limits on count, gap and cooldown.
 * RunFacebookReconnectFromUserAction then repeats the sign-in until it works or the player stops,
 * and a success refreshes the friends. What holds for this login is kept in
 * linkedFacebookReconnect; the history of shown prompts is stored in DuzuCache.
 */
namespace Duzu;

// Friends at the social provider who have come since the last sign-in there can't be found without another one.
public sealed partial class LoginAccountController
{
    private const float SyncPromptDelay = .4f;
    /// <summary>
    /// Both serve as failure codes, so neither may be empty: an empty failure means that no error
    /// popup follows.
    /// </summary>
    private const string Mismatch = "facebook_snuid_mismatch", NoPermission = "missing_user_friends_permission";

    public bool CanStartLinkedFacebookReconnectFromUserAction() => CanAttemptLinkedFacebookReconnectUserAction() && ShouldShowLinkedFacebookReconnectUi();

    /// <summary>
    /// ReconnectInProgress is true while a sign-in runs, which keeps a second tap from starting
    /// another beside it.
    /// </summary>
    private bool CanAttemptLinkedFacebookReconnectUserAction() => !linkedFacebookReconnect.ReconnectInProgress && !NetworkController.Instance.IsUserOffline();

    /// <summary>Notes that the player has closed the question for another sign-in: it comes once a login.</summary>
    internal void OnLinkedFacebookSyncPromptDismissed() => linkedFacebookReconnect.SyncPromptShownThisSession = true;

    /// <summary>
    /// Counts the click before any check, so refused clicks are counted too. It only answers
    /// whether the sign-in may begin; the caller has to start it.
    /// </summary>
    internal static bool PrepareLinkedFacebookReconnectFromUiClick()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "friends_popup", "linked_fb_sync");
        return !Utils.CheckAndShowOfflinePopup() && Instance.CanStartLinkedFacebookReconnectFromUserAction();
    }

    /// <summary>
    /// Queued is set as soon as a prompt is planned or shown, Shown only when it is dismissed;
    /// either one rules out another.
    /// </summary>
    private bool IsPromptDue =>
        CanStartLinkedFacebookReconnectFromUserAction() && linkedFacebookReconnect is { SyncPromptQueuedThisSession: false, SyncPromptShownThisSession: false };

    /// <summary>Whether it's time to remind the player to sign in at the social provider again.</summary>
    public bool CanShowLinkedFacebookSyncPrompt() =>
        IsPromptDue && !linkedFacebookReconnect.ReconnectRequiredByTokenExpiry && CanShowLinkedFacebookReconnectPopupThisSession();

    /// <summary>Asks for another sign-in when the server needs one: once a login, before all that is on offer in the lobby.</summary>
    internal void TryShowLinkedFacebookReconnectIfRequired()
    {
        // Skips the limits on count, gap and cooldown, which hold only for the reminder.
        if (IsPromptDue && linkedFacebookReconnect.ReconnectRequiredByTokenExpiry) QueueLinkedFacebookSyncPrompt(FB_RECONNECT_PLACEMENT_LOBBY_POPUP);
    }

    private void EnsureReconnectSessionCounterInitialized()
    {
        // A number above 0 means this login is already counted. Otherwise a stored count of 7
        // becomes 8, both here and in the cache, so the next login goes on from 8.
        if (linkedFacebookReconnect.CurrentSessionNumber > 0) return;
        var told = DuzuCache.LinkedFacebookReconnectState;
        linkedFacebookReconnect.CurrentSessionNumber = ++told.sessionCount;
        DuzuCache.LinkedFacebookReconnectState = told;
    }

    private bool CanShowLinkedFacebookReconnectPopupThisSession()
    {
        // Must come first, since the gap below is measured from CurrentSessionNumber.
        EnsureReconnectSessionCounterInitialized();
        var (nudge, told) = (GetConfig()?.linkedFacebookReconnectNudge ?? new(), DuzuCache.LinkedFacebookReconnectState);
        // A negative maxShowsPerPid means no limit, and 0 means never. The gap is at least 1, so
        // the same session never passes twice: with a gap of 2 and a last show in session 6,
        // session 8 is the first to pass.
        return nudge.enabled && (nudge.maxShowsPerPid < 0 || told.shownCount < nudge.maxShowsPerPid)
            && linkedFacebookReconnect.CurrentSessionNumber - told.lastShownSession >= Math.Max(1, nudge.sessionGap)
            && Utils.MillisecondsNow() - told.lastShownAtMs >= nudge.cooldownHours * TIME_IN_MILLISECONDS.HOUR;
    }

    internal void OnLinkedFacebookSyncPromptShown()
    {
        linkedFacebookReconnect.SyncPromptQueuedThisSession = true;
        // These three values are what CanShowLinkedFacebookReconnectPopupThisSession checks later,
        // so a prompt that isn't recorded here doesn't count towards the limits.
        var told = DuzuCache.LinkedFacebookReconnectState;
        (told.lastShownSession, told.lastShownAtMs, told.shownCount) =
            (linkedFacebookReconnect.CurrentSessionNumber, Utils.MillisecondsNow(), told.shownCount + 1);
        DuzuCache.LinkedFacebookReconnectState = told;
    }

    /// <summary>Puts off the question for another sign-in while the player goes to their friends.</summary>
    public void MarkReconnectDeferredIfNeeded() => linkedFacebookReconnect.ReconnectDeferred |= ShouldHandleLinkedFacebookTokenExpiry();

    /// <summary>Asks for the sign-in that was put off, in the lobby, when the player leaves their friends.</summary>
    public void TryShowDeferredReconnect()
    {
        if (!linkedFacebookReconnect.ReconnectDeferred) return;
        // Cleared before the check, so one deferral brings at most one prompt, even if the need
        // has gone by now.
        linkedFacebookReconnect.ReconnectDeferred = false;
        if (ShouldHandleLinkedFacebookTokenExpiry()) QueueLinkedFacebookSyncPrompt(FB_RECONNECT_PLACEMENT_FRIENDS_POPUP);
    }

    private void QueueLinkedFacebookSyncPrompt(string placement)
    {
        // Set before the popup appears, so that IsPromptDue is already false while the action
        // still waits for the lobby.
        linkedFacebookReconnect.SyncPromptQueuedThisSession = true;
        ActionController.Instance.RunActionOnCondition(ActionShowLinkedFacebookSyncPopup.Create(placement, waits: true),
            SceneController.Instance.IsLobbyLoaded, SyncPromptDelay);
    }

    /// <summary>
    /// Either flag is enough, and the check after &amp;&amp; applies to both. A missing permission
    /// therefore counts here, though it doesn't trigger TryShowLinkedFacebookReconnectIfRequired.
    /// </summary>
    private bool ShouldHandleLinkedFacebookTokenExpiry() =>
        linkedFacebookReconnect is { ReconnectRequiredByTokenExpiry: true } or { ReconnectRequiredByPermissionCheck: true }
            && CanStartLinkedFacebookReconnectFromUserAction();

    /// <summary>Signs in at the social provider again: friends there who play by now become friends here.</summary>
    public async Task<bool> RunFacebookReconnectFromUserAction(string placement, string reason, Button button)
    {
        if (Utils.CheckAndShowOfflinePopup() || !CanStartLinkedFacebookReconnectFromUserAction()) return false;
        TrackFacebookReconnectButtonStats("reconnect", placement, reason);
        // Each pass is one whole sign-in with its own trigger and status counts, while the button
        // is counted once above. The loop goes on only if the error popup returns true and the
        // button still exists.
        while (true)
        {
            var failure = await StartLinkedFacebookReconnectFromUserAction(placement, button);
            if (failure == null) return true;
            if (failure.Length == 0 || !await ShowErrorPopup(ResolveLinkedFacebookReconnectErrorToken(failure), Named(LoginAccountProviders.Facebook))
                || !button.Exists())
                return false;
        }
    }

    /// <returns>Null when it's done; otherwise the reason, which is empty when the player knows it.</returns>
    private async Task<string?> StartLinkedFacebookReconnectFromUserAction(string placement, Button button)
    {
        // Read before the sign-in, which can change the state it comes from, so that trigger and
        // status are counted under the same reason.
        var reason = GetFacebookReconnectReason();
        TrackFacebookReconnectUserLoadTrigger(reason, placement);
        linkedFacebookReconnect.ReconnectInProgress = true;
        // The finally block clears the flag even when the sign-in throws; otherwise no reconnect
        // could start again while the flag stayed set.
        try
        {
            var failure = await ForceLinkedFacebookReauthFromUserAction(button);
            TrackFacebookReconnectUserLoadStatus(failure == null, reason, placement, failure ?? "");
            if (failure == null) await CompleteLinkedFacebookSync();
            return failure;
        }
        finally { linkedFacebookReconnect.ReconnectInProgress = false; }
    }

    private async Task<string?> ForceLinkedFacebookReauthFromUserAction(Button button)
    {
        if (!await TryStartProviderLogin(LoginAccountProviders.Facebook) || !button.Exists()) return "";
        // Compared only when an identity is pending; without one, whichever account has signed in
        // goes on to LinkIdentity.
        if (linkedFacebookReconnect.HasPendingIdentity && Social.CurrentUserId != linkedFacebookReconnect.PendingSnuid)
        {
            // Somebody else has signed in there.
            Social.Logout();
            return Mismatch;
        }
        if (!await LinkIdentity(LoginAccountProviders.Facebook, button, button.Frame)) return "";
        // The player may have kept their friends to themselves.
        return FriendsSyncController.Instance.BannerModel.CurrentState == FbSyncState.ReconnectRequired ? NoPermission : null;
    }

    private async Task CompleteLinkedFacebookSync()
    {
        // Marked before the notification, so that listeners find the finished state. The friends
        // are loaded last, and the caller gets its result only after that.
        linkedFacebookReconnect.MarkSyncCompleted();
        NotifyLinkedFacebookReconnectStateChanged();
        await FriendController.Instance.Refresh();
    }

    private static string ResolveLinkedFacebookReconnectErrorToken(string errorCode) =>
        errorCode == Mismatch ? "LOGIN_ACCOUNT_FB_MISMATCH_BODY" : "FB_RESTRICTED_ACCESS";

    /// <summary>
    /// The first match wins: with a valid token, no session and a failed permission check, the
    /// reason is "missing_fb_session".
    /// </summary>
    public string GetFacebookReconnectReason() => linkedFacebookReconnect.ReconnectRequiredByTokenExpiry ? "token_expired" : !Social.IsLoggedIn
        ? "missing_fb_session"
        : linkedFacebookReconnect.ReconnectRequiredByPermissionCheck ? NoPermission : "sync_required";

    internal static void TrackFacebookReconnectStats(string action, string placement, string reason) =>
        TW.StatsController.CountV2("popup", 1, "auth", action, "fb_reconnect", placement, reason);
    internal static void TrackFacebookReconnectButtonStats(string action, string placement, string reason) =>
        TW.StatsController.CountV2("button", 1, "auth", "fb_reconnect", action, placement, reason);
    /// <summary>
    /// The empty argument stands where the status count has its failure reason, which keeps the
    /// placement in the same position in both.
    /// </summary>
    private static void TrackFacebookReconnectUserLoadTrigger(string reason, string placement) =>
        TW.StatsController.CountV2("user_load_trigger", 1, "auth", reason + "_fix", "", placement);
    /// <summary>
    /// A reason of "token_expired" is counted as "token_expired_success" with 1 or
    /// "token_expired_failure" with 0.
    /// </summary>
    private static void TrackFacebookReconnectUserLoadStatus(bool success, string reason, string placement, string failureReason) =>
        TW.StatsController.CountV2("user_load_trigger", success ? 1 : 0, "auth", $"{reason}_{(success ? "success" : "failure")}", failureReason, placement);
}
