namespace Duzu;

/// <summary>
/// What this login knows of the player's sign-in at the social provider: whether it still tells their friends, and whether they were asked to sign in
/// again.
/// </summary>
public sealed class LinkedFacebookReconnectState
{
    /// <summary>The player's id at the social provider; empty for none.</summary>
    public string PendingSnuid { get; set; } = "";
    /// <summary>Whether the server says that the last sign-in at the social provider has expired.</summary>
    public bool ReconnectRequiredByTokenExpiry { get; set; }
    /// <summary>Whether the player doesn't allow the social provider to tell their friends.</summary>
    public bool ReconnectRequiredByPermissionCheck { get; set; }
    public bool SyncPromptQueuedThisSession { get; set; }
    /// <summary>Whether the player has been asked to sign in again, wherever that was.</summary>
    public bool SyncPromptShownThisSession { get; set; }
    public bool ReconnectInProgress { get; set; }
    /// <summary>Whether the question for another sign-in waits until the player leaves their friends.</summary>
    public bool ReconnectDeferred { get; set; }
    /// <summary>The number of this login among those in which the player could have been reminded; 0 until that is asked.</summary>
    public int CurrentSessionNumber { get; set; }

    public bool HasPendingIdentity => PendingSnuid.Length > 0;

    public void MarkSyncCompleted() =>
        ReconnectRequiredByTokenExpiry = ReconnectRequiredByPermissionCheck = SyncPromptQueuedThisSession = ReconnectInProgress = ReconnectDeferred = false;
}
