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

public sealed class FindProfiles
{
    /// <summary>With commas between them.</summary>
    public string pids = "";
}

/// <summary>Those of whom the server knows; the others don't exist.</summary>
public sealed class ProfilesResponse
{
    public List<UserProfileData>? profiles;
}

/// <summary>Another player in a few words, as lists and banners show them.</summary>
public sealed class UserProfileData
{
    public string pid = "", name = "", country = "";
    public int avatar, level;
}
