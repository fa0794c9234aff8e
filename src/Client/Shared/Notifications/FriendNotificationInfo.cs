namespace Duzu;

/// <summary>
/// A banner about another player, with up to two answers. The player's name and picture are looked up when they aren't given. Banners about blocked
/// players never show.
/// </summary>
public class FriendNotificationInfo : NotifcationUIInfo
{
    public const float Usually = 10;

    /// <summary>What statistics call the banner, such as "friend_request_toaster".</summary>
    public required string popupName { get; init; }
    /// <summary>What statistics count the banner and its answers by, when its name alone isn't enough.</summary>
    public TrackingData? popupStats { get; init; }
    public required string pid { get; init; }
    /// <summary>The name of the text that the banner says. In it %NAME% is the other player, and <see cref="Args"/> has the rest.</summary>
    public required string Token { get; init; }
    public Dictionary<string, string> Args { get; init; } = [];
    public string name { get; set; } = "";
    public int snAvtId { get; set; }
    public bool HasProfileData => name.Length > 0;

    public string AcceptToken { get; init; } = "ACCEPT_TOKEN";
    public string DeclineToken { get; init; } = "DECLINE_TOKEN";
    /// <summary>What the first answer does; without it there are no buttons.</summary>
    public Action? primaryCallback { get; set; }
    public Action? secondaryCallback { get; set; }
    public Action? OnShown { get; init; }
    /// <summary>
    /// Whether somebody waits for the player. When another window is in front, a message of the desktop says so, too, and a press on it brings the
    /// game back. Over a result a line says so.
    /// </summary>
    public bool CallsPlayer { get; init; }
    /// <summary>Whether the desktop has called the player for it.</summary>
    internal bool HasCalled { get; set; }
    /// <summary>Whether a line over a result has told of it.</summary>
    internal bool IsMentioned { get; set; }
    /// <summary>Whether the banner is about something that the player takes part in: it shows though they have switched notifications off.</summary>
    public bool IsOwn { get; init; }
    /// <summary>How many seconds the banner stays; 0 until it's answered.</summary>
    public float Seconds { get; init; } = Usually;

    /// <summary>Whether the banner shows the seconds that are left to answer.</summary>
    public bool ShowsTime { get; init; }
    /// <summary>
    /// When the banner's time is over, if it shows one. The time runs on from when the banner was first seen, also while others show.
    /// </summary>
    internal DateTime? Ends { get; set; }
    internal override bool IsOver => Ends <= Clock.UtcNow;

    internal override int Popup => POPUPS.INGAME_NOTIFICATION;
    internal override NewsRank Rank => Seconds == 0 ? NewsRank.Waits : Seconds < Usually ? NewsRank.Tells : NewsRank.Asks;

    /// <summary>Takes the player's name and picture from the list of friends, if they are on it.</summary>
    protected void LoadFriendData()
    {
        if (FriendController.People.getFriendByPid(pid) is { } friend) (name, snAvtId) = (friend.Name, friend.SnAvatarId);
    }
}
