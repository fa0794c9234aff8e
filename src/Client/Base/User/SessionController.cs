namespace Duzu;

/// <summary>Who is signed in, and whether the server has confirmed it.</summary>
public sealed partial class SessionController : AbstractController<SessionController>
{
    private bool onlineLoginInProgress;

    /// <summary>Whether the server has yet to answer the login. Until then the game goes by the player's record that this device remembers.</summary>
    public bool OnlineLoginInProgress
    {
        get => onlineLoginInProgress;
        set
        {
            onlineLoginInProgress = value;
            if (!value) OfflineLoad = false;
        }
    }

    /// <summary>Whether somebody is signed in.</summary>
    public bool HasPlayer { get; set; }
    /// <summary>Whether the server has twice failed to answer. The login goes on trying, but nobody should count on it.</summary>
    public bool IsServerSilent { get; set; }

    /// <summary>Whether the player came in without the server.</summary>
    public bool OfflineLoad { get; set; }

    /// <summary>Whether the record at hand isn't the server's: features that need its word skip their part.</summary>
    public bool ShowNotParseOfflineUserDoc() => onlineLoginInProgress || OfflineLoad;
}
