namespace Duzu;

/// <summary>How the player wants to be seen.</summary>
public sealed class ChangeProfile
{
    /// <summary>The number for the picture from a linked account, in place of one of the game's.</summary>
    public const int OwnPicture = -1;

    // What isn't said stays.
    public string? snAvatarName;
    public int snAvatarId;
    public string country = "";
    /// <summary>The profile as the player saw it before. What they haven't changed stays as it is, even if another device has changed it.</summary>
    [Seen] public string? oldName, oldCountry;
    [Seen] public int? oldAvatar;
}

/// <summary>The answer to a change of the profile.</summary>
public sealed class ChangeProfileResponse
{
    public string snAvatarSnuid = "", country = "", name = "", rcpt = "";
}

/// <summary>Pictures that are lent for clips, as a part of the login.</summary>
public sealed class LentAvatarsLogin
{
    /// <summary>The key of the picture's number, in what is told of a watched clip.</summary>
    public const string Parameter = "avatarId";

    /// <summary>For how many milliseconds a clip lends a picture.</summary>
    public long ltvAdProfileGrantDuration;
    /// <summary>Until when the player may wear each lent picture, in milliseconds since 1970.</summary>
    public Dictionary<string, long>? adAvatarTimer;
}

public sealed class FindProfiles
{
    /// <summary>The players' ids, with commas between them.</summary>
    public string pids = "";
}

public sealed class ProfilesResponse
{
    /// <summary>The profiles by player id; each is a <see cref="UserProfileData"/>.</summary>
    public Dictionary<string, JSONNode>? profiles;
    /// <summary>The ids that the client should ask for again in a moment, and those that no player has.</summary>
    public List<string> pending = [], missing = [];
}

/// <summary>Another player in a few words, as lists and banners show them.</summary>
public sealed class UserProfileData
{
    public string pid = "", snuid = "";
    [Key("n", "name")] public string name = "";
    [Key("sa", "avatar")] public int avatar;
    [Key("l", "level")] public int level;
    [Key("c")] public long coins;
    /// <summary>When the player was last in the game, in milliseconds since 1970.</summary>
    [Key("la")] public long lastActive;
    [Key("cc", "country")] public string country = "";
    /// <summary>The name of the player's own picture, where they have chosen it.</summary>
    public string picture = "";
    [Key("nr")] public int NameVisual;

    public string NameLook => NameLooks.Of(NameVisual);
}

/// <summary>How a name shines.</summary>
public static class NameLooks
{
    public const string Gold = "gold", Diamond = "diamond";

    public static string Of(int rank) => rank switch { 0 => "", 2 => Diamond, _ => Gold };
    public static int RankOf(string look) => look switch { "" => 0, Diamond => 2, _ => 1 };
}

/// <summary>Asks for somebody's card: by their id, or by the code that they have told.</summary>
public sealed class FindProfile
{
    public string? otherPid, otherRefCode;
    /// <summary>Where the player has met the other one.</summary>
    public string source = "";
}

public sealed class PlayerProfileFetchResponse
{
    [Key("profileMeta")] public PlayerProfileModel? profileModel;
    /// <summary>A token that goes along with a friend request to this player.</summary>
    [Key("z")] public string friendRequestAccessToken = "";
}

/// <summary>All that anybody may know of a player.</summary>
public sealed class PlayerProfileModel
{
    [Key("id")] public string pid = "";
    [Key("n")] public string name = "";
    [Key("cc")] public string country = "";
    public string snuid = "";
    public int snid;
    [Key("sa")] public int avatar;
    [Key("nr")] public int NameVisual;
    /// <summary>The experience, which levels follow from; "l" is for lists.</summary>
    public long xp;
    public int l;
    [Key("te")] public long earnings;
    [Key("cap")] public long captures;
    [Key("gp")] public long played;
    [Key("gw")] public long won;
    public long gw1, gw2, gw4;
    [Key("gws")] public int streak;
    [Key("gms")] public int bestStreak;
    /// <summary>The things that the player uses, by kind, and the level of each.</summary>
    public Dictionary<string, string> things = [];
    public Dictionary<string, int> levels = [];
    /// <summary>The league; 0 without one.</summary>
    public int league;
    /// <summary>Progress and stars, as the player's own login tells them.</summary>
    public JSONNode achievementData = JSONNode.None;
    public string achievementId = "";
    /// <summary>The variant of the experiment that says what this player's stars take; less than 2 when they take the same as the viewer's.</summary>
    public int achievementVariant;

    /// <summary>The league in which the viewer has met this player; empty when they met elsewhere.</summary>
    [NonSerialized] public string metInLeague = "";

    public string NameLook => NameLooks.Of(NameVisual);

    public long WinsAt(GameType type) => type switch { GameType.TYPE_1v1 => gw1, GameType.TYPE_2v2 => gw2, _ => gw4 };
}

/// <summary>What the player thinks of the game.</summary>
public sealed class GiveFeedback
{
    public const int LongestText = 350, MostStars = 5;

    /// <summary>Stars; 0 for words alone.</summary>
    public int rate;
    public string feedback = "", ver = "", device = "", country = "";
}
