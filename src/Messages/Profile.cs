using Engine;

namespace Duzu;

/// <summary>How the player wants to be seen.</summary>
public sealed class ChangeProfile
{
    /// <summary>In place of one of the game's pictures: the one from a linked account.</summary>
    public const int OwnPicture = -1;

    public string snAvatarName = "", country = "";
    public int snAvatarId;
}

/// <summary>The answer to a change of the profile.</summary>
public sealed class ChangeProfileResponse
{
    public string snAvatarSnuid = "", country = "", name = "", rcpt = "";
}

/// <summary>Asks for a picture for a time, after a clip.</summary>
public sealed class LendAvatar
{
    public int avatar;
}

public sealed class AvatarsLent
{
    /// <summary>All that the player may wear now.</summary>
    public List<int> lentAvatars = [];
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
    /// <summary>The name of their own, where they have chosen it.</summary>
    public string picture = "";
    /// <summary>"gold" or "diamond", for a name that shines.</summary>
    public string nameLook = "";
}

public sealed class FindProfile
{
    public string otherPid = "";
}

/// <summary>All that anybody may know of a player.</summary>
public sealed class PlayerProfileModel
{
    public string pid = "", name = "", country = "";
    public int avatar;
    /// <summary>"gold" or "diamond", for a name that shines.</summary>
    public string nameLook = "";
    public long xp, earnings, captures, played, won;
    /// <summary>By <see cref="GameType"/>.</summary>
    public Dictionary<int, long> wonByType = [];
    public int streak, bestStreak;
    /// <summary>What they play with, by kind.</summary>
    public Dictionary<string, string> things = [];
    /// <summary>0 without one.</summary>
    public int league;
    /// <summary>Progress and stars, as the player's own login tells them.</summary>
    public JSONNode achievementData = JSONNode.None;
    public string achievementId = "";
}

/// <summary>What the player thinks of the game.</summary>
public sealed class GiveFeedback
{
    public const int LongestText = 350, MostStars = 5;

    /// <summary>Stars; 0 for words alone.</summary>
    public int rate;
    public string feedback = "", ver = "", device = "", country = "";
}
