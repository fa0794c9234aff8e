/*
 * Decides when a player with a linked Facebook account is asked to sign in there again, and runs
 * that sign-in. CanShowLinkedFacebookSyncPrompt is the check before a prompt, and
 * OnLinkedFacebookSyncPromptShown records it afterwards. RunFacebookReconnectFromUserAction goes
 * through RequestLink and then looks at the friend sync state. What concerns the running session
 * is in linkedFacebookReconnect, while the counts and times of reminders are kept in DuzuCache.
 */
namespace Duzu;

// Friends elsewhere who have come since the last sign-in there can't be found without another one.
public sealed partial class LoginAccountController
{
    public bool CanStartLinkedFacebookReconnectFromUserAction() => !linkedFacebookReconnect.ReconnectInProgress && ShouldShowLinkedFacebookReconnectUi();

    /// <summary>What the server asks for comes once a login; reminders keep to their rhythm.</summary>
    public bool CanShowLinkedFacebookSyncPrompt() => CanStartLinkedFacebookReconnectFromUserAction() && !linkedFacebookReconnect.SyncPromptQueuedThisSession
        && (linkedFacebookReconnect.ReconnectRequiredByTokenExpiry || CanShowLinkedFacebookReconnectPopupThisSession());

    /// <summary>
    /// Numbers the session once: a stored count of 4 makes this session 5 and is written back.
    /// Later calls find a number above 0 and leave the count alone.
    /// </summary>
    private void EnsureReconnectSessionCounterInitialized()
    {
        if (linkedFacebookReconnect.CurrentSessionNumber > 0) return;
        var told = DuzuCache.LinkedFacebookReconnectState;
        linkedFacebookReconnect.CurrentSessionNumber = ++told.sessionCount;
        DuzuCache.LinkedFacebookReconnectState = told;
    }

    /// <summary>
    /// A negative maxShowsPerPid means no limit, and 0 means no reminder at all. The gap is at
    /// least 1 session: with a gap of 3, a reminder in session 4 is followed by one in session 7 at
    /// the earliest, and only if cooldownHours have passed as well.
    /// </summary>
    private bool CanShowLinkedFacebookReconnectPopupThisSession()
    {
        EnsureReconnectSessionCounterInitialized();
        var (nudge, told) = (GetConfig()?.linkedFacebookReconnectNudge ?? new(), DuzuCache.LinkedFacebookReconnectState);
        return nudge.enabled && (nudge.maxShowsPerPid < 0 || told.shownCount < nudge.maxShowsPerPid) && linkedFacebookReconnect.CurrentSessionNumber - told.lastShownSession >= Math.Max(1, nudge.sessionGap)
            && Utils.MillisecondsNow() - told.lastShownAtMs >= nudge.cooldownHours * TIME_IN_MILLISECONDS.HOUR;
    }

    internal void OnLinkedFacebookSyncPromptShown()
    {
        linkedFacebookReconnect.SyncPromptQueuedThisSession = true;
        // Prompts for an expired token don't use up the reminders' limit or restart their
        // cooldown.
        if (linkedFacebookReconnect.ReconnectRequiredByTokenExpiry) return;
        var told = DuzuCache.LinkedFacebookReconnectState;
        (told.lastShownSession, told.lastShownAtMs, told.shownCount) = (linkedFacebookReconnect.CurrentSessionNumber, Utils.MillisecondsNow(), told.shownCount + 1);
        DuzuCache.LinkedFacebookReconnectState = told;
    }

    /// <summary>Signs in there once more: what the provider then tells makes friends of those who play by now.</summary>
    public async Task<bool> RunFacebookReconnectFromUserAction(string placement, string reason, Button button)
    {
        if (Utils.CheckAndShowOfflinePopup() || !CanStartLinkedFacebookReconnectFromUserAction()) return false;
        TrackFacebookReconnectButtonStats("reconnect", placement, reason);
        CountReconnect(1, reason + "_fix", placement);
        // Set before the first await, so that a second tap is turned away by the check above while
        // the sign-in runs. The finally block clears it on failure, too.
        linkedFacebookReconnect.ReconnectInProgress = true;
        try
        {
            var isLinked = await RequestLink(LoginAccountProviders.Facebook, button, button.Frame);
            // The player may have kept their friends to themselves.
            var isDone = isLinked && FriendsSyncController.Instance.BannerModel.CurrentState != FbSyncState.ReconnectRequired;
            // An attempt with the reason "token_expired" counts as "token_expired_fix" at the
            // start, then as "token_expired_success" with 1 or "token_expired_failure" with 0.
            CountReconnect(isDone ? 1 : 0, reason + (isDone ? "_success" : "_failure"), placement);
            // Linking worked but sync still asks for a reconnect, so the player is told why. When
            // linking itself failed, this popup stays away.
            if (isLinked && !isDone) ActionShowGenericPopup.Create("NOTE", "FB_RESTRICTED_ACCESS", primaryButtonText: "PRIVACY_OKAY", bodyArgs: Named(LoginAccountProviders.Facebook)).RunAction();
            if (!isDone) return false;
            linkedFacebookReconnect.MarkSyncCompleted();
            await FriendController.Instance.Refresh();
            return true;
        }
        finally { linkedFacebookReconnect.ReconnectInProgress = false; }
    }

    public string GetFacebookReconnectReason() => linkedFacebookReconnect.ReconnectRequiredByTokenExpiry ? "token_expired" : "sync_required";

    internal static void TrackFacebookReconnectStats(string action, string placement, string reason) => TW.StatsController.CountV2("popup", 1, "auth", action, "fb_reconnect", placement, reason);
    internal static void TrackFacebookReconnectButtonStats(string action, string placement, string reason) => TW.StatsController.CountV2("button", 1, "auth", "fb_reconnect", action, placement, reason);
    private static void CountReconnect(int count, string what, string placement) => TW.StatsController.CountV2("user_load_trigger", count, "auth", what, "", placement);
}
