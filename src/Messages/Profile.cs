namespace Duzu;

/// <summary>How the player wants to be seen.</summary>
public sealed class ChangeProfile
{
    public string snAvatarName = "", country = "";
    public int snAvatarId;
}

/// <summary>The answer to a change of the profile.</summary>
public sealed class ChangeProfileResponse
{
    public string snAvatarSnuid = "", country = "", name = "", rcpt = "";
}
