namespace Duzu;

/// <summary>Somebody whom the player knows, or could.</summary>
public sealed class FriendInfo
{
    public string pid = "", first_name = "";
    /// <summary>In the social network; empty for who has no account there.</summary>
    public string id = "";
    public int snAvatarId, level;
    /// <summary>In milliseconds.</summary>
    public long lastActive;
    /// <summary>Games in which either came in before the other, as the player sees it.</summary>
    public int wins, losses;
    /// <summary>The player hasn't seen yet that they asked, or said yes.</summary>
    public bool isNew;
    /// <summary>By a linked account, too.</summary>
    public bool isKnown;
}

/// <summary>All that the server knows of the people around a player.</summary>
public sealed class FriendList
{
    public List<FriendInfo> friends = [], requests = [], blocked = [];
    /// <summary>Whom the player knows by a linked account, and could befriend.</summary>
    public List<FriendInfo> known = [];
    /// <summary>Whom the player has asked, and who hasn't answered.</summary>
    public List<string> sent = [];
    public List<TableInvitation> invitations = [];
    /// <summary>The most friends a player can have.</summary>
    public int limit;
}

/// <summary>A friend waits for the player at a private table.</summary>
public sealed class TableInvitation
{
    public string pid = "", first_name = "", code = "";
    public int snAvatarId, rule;
    public long bet;
}

/// <summary>Something about the player's people has changed: it's time to ask for them.</summary>
[RouterMessage("FR", "NEW")]
public sealed class FriendNews;

/// <summary>Somebody whom the player has met again, and could befriend.</summary>
[RouterMessage("FR", "NUDGE")]
public sealed class FriendNudge
{
    public string pid = "";
}

public sealed class InviteToTable
{
    public List<string> pids = [];
}

public sealed class SendFriendRequest
{
    public string toPid = "";
}

/// <summary>With a friend when the other had asked, too: then both want it.</summary>
public sealed class FriendRequestSent
{
    public FriendInfo? friend;
}

public enum FriendRequestActions { Accept = 1, Reject = 2 }

public sealed class AnswerFriendRequest
{
    public string otherPid = "";
    public int action;
}

public sealed class FriendRequestAnswered
{
    /// <summary>The player, or the other, has as many friends as one can have.</summary>
    public const int LimitOfSelf = 1, LimitOfOther = 2;

    public int failureCode;
    public FriendInfo? friend;
}

public sealed class LeaveFriends
{
    public List<string> pids = [];
}

/// <summary>Somebody to block or to meet again.</summary>
public sealed class ChosenPlayer
{
    public string otherPid = "";
}

public sealed class FindPlayer
{
    public string code = "";
}
