namespace Duzu;

/// <summary>What this login knows of the word that the social provider has given on the player's friends.</summary>
public sealed class LinkedFacebookReconnectState
{
    /// <summary>Who the player is there; empty for nobody.</summary>
    public string PendingSnuid { get; set; } = "";
    /// <summary>The server says that it doesn't hold any more.</summary>
    public bool ReconnectRequiredByTokenExpiry { get; set; }
    /// <summary>The player keeps their friends to themselves there.</summary>
    public bool ReconnectRequiredByPermissionCheck { get; set; }
    public bool SyncPromptQueuedThisSession { get; set; }
    /// <summary>The player has seen it, wherever they met it.</summary>
    public bool SyncPromptShownThisSession { get; set; }
    public bool ReconnectInProgress { get; set; }
    /// <summary>The player has gone to their friends: it's time when they leave them.</summary>
    public bool ReconnectDeferred { get; set; }
    /// <summary>The number of this login among those in which the player could have been reminded; 0 until that is asked.</summary>
    public int CurrentSessionNumber { get; set; }

    public bool HasPendingIdentity => PendingSnuid.Length > 0;

    public void MarkSyncCompleted() =>
        ReconnectRequiredByTokenExpiry = ReconnectRequiredByPermissionCheck = SyncPromptQueuedThisSession = ReconnectInProgress = ReconnectDeferred = false;
}
