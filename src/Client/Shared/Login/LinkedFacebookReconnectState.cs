namespace Duzu;

/// <summary>What this login knows of the word that the social provider has given on the player's friends.</summary>
public sealed class LinkedFacebookReconnectState
{
    /// <summary>The player's id there; empty for nobody.</summary>
    public string PendingSnuid { get; set; } = "";
    /// <summary>Whether the server says that it doesn't hold any more.</summary>
    public bool ReconnectRequiredByTokenExpiry { get; set; }
    /// <summary>Whether the player keeps their friends to themselves there.</summary>
    public bool ReconnectRequiredByPermissionCheck { get; set; }
    public bool SyncPromptQueuedThisSession { get; set; }
    /// <summary>Whether the player has seen the question, wherever they met it.</summary>
    public bool SyncPromptShownThisSession { get; set; }
    public bool ReconnectInProgress { get; set; }
    /// <summary>Whether the player has gone to their friends: it's time to ask when they leave them.</summary>
    public bool ReconnectDeferred { get; set; }
    /// <summary>The number of this login among those in which the player could have been reminded; 0 until that is asked.</summary>
    public int CurrentSessionNumber { get; set; }

    public bool HasPendingIdentity => PendingSnuid.Length > 0;

    public void MarkSyncCompleted() =>
        ReconnectRequiredByTokenExpiry = ReconnectRequiredByPermissionCheck = SyncPromptQueuedThisSession = ReconnectInProgress = ReconnectDeferred = false;
}
