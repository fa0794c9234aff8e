namespace Duzu;

/// <summary>Who is signed in, and whether the server has confirmed it.</summary>
public sealed class SessionController : AbstractController<SessionController>
{
    public sealed class Session
    {
        public int Snid;
    }

    private bool onlineLoginInProgress;

    public Session activeSession { get; private set; } = new();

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

    /// <summary>The player came in without the server.</summary>
    public bool OfflineLoad { get; set; }

    protected override void Initialize() => Reinitialize();

    public void Reinitialize() => activeSession = new();

    public void UpdateInfo(string pid, int snid, string snuid)
    {
        activeSession.Snid = snid;
    }

    /// <summary>Signed in with a social network; guests aren't.</summary>
    public bool IsLoggedIn() => activeSession.Snid != SNUID.GUEST && LoginController.Instance.IsLoggedIn;

    /// <summary>The record at hand isn't the server's: features that need its word skip their part.</summary>
    public bool ShowNotParseOfflineUserDoc() => onlineLoginInProgress || OfflineLoad;
}
