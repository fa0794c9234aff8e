namespace Duzu;

/// <summary>Who is signed in, and whether the server has confirmed it.</summary>
public sealed partial class SessionController : AbstractController<SessionController>
{
    private bool onlineLoginInProgress;

    /// <summary>The player plays on with the remembered record, until the server's arrives.</summary>
    public bool OnlineLoginInProgress
    {
        get => onlineLoginInProgress;
        set
        {
            onlineLoginInProgress = value;
            if (!value) OfflineLoad = false;
        }
    }

    /// <summary>Somebody is signed in.</summary>
    public bool HasPlayer { get; set; }
    /// <summary>Asked twice, the server hasn't answered: it is asked on, but nobody should count on it.</summary>
    public bool IsServerSilent { get; set; }

    /// <summary>The player came in without the server.</summary>
    public bool OfflineLoad { get; set; }

    /// <summary>The record at hand isn't the server's: features that need its word skip their part.</summary>
    public bool ShowNotParseOfflineUserDoc() => onlineLoginInProgress || OfflineLoad;
}
