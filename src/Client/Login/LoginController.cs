namespace Duzu;

public enum LoginModes
{
    /// <summary>As a guest, or with the identity that the device remembers.</summary>
    LOGIN_ANONYMOUS = 0,
    /// <summary>With the social network.</summary>
    LOGIN_FACEBOOK = 1,
    LOGIN_OFFLINE = 2,
}

/// <summary>Takes the device from the loading scene to a signed-in player.</summary>
public sealed partial class LoginController : AbstractController<LoginController>
{
    /// <summary>The server has confirmed the player in this session.</summary>
    public bool IsLoggedIn { get; private set; }
    /// <summary>A login runs; another start is ignored.</summary>
    public bool IsLoginInProgress { get; private set; }
    public LoginModes AttemptedLoginMode { get; private set; }
    /// <summary>Social-network logins are on.</summary>
    public bool FBLoginEnabled { get; private set; } = true;
}
