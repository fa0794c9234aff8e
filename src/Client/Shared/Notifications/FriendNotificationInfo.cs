namespace Duzu;

/// <summary>
/// Something about another player, with up to two answers. Their name and picture are looked up where they aren't given, and of blocked
/// players nothing is heard.
/// </summary>
public class FriendNotificationInfo : NotifcationUIInfo
{
    public const float Usually = 10;

    /// <summary>"friend_request_toaster", as statistics call it.</summary>
    public required string popupName { get; init; }
    /// <summary>What it is counted by, where the name alone doesn't say it.</summary>
    public TrackingData? popupStats { get; init; }
    public required string pid { get; init; }
    /// <summary>A text with %NAME% in it, and whatever else is in <see cref="Args"/>.</summary>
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
    /// <summary>Whether somebody waits: who has other windows in front is told by the desktop, too, and comes back to it by a press.</summary>
    public bool CallsPlayer { get; init; }
    /// <summary>Whether it's about what the player plays in: they hear of it in the game, though they have switched notifications off.</summary>
    public bool IsOwn { get; init; }
    /// <summary>How long it stays; 0 until it's answered.</summary>
    public float Seconds { get; init; } = Usually;

    /// <summary>Whether the player sees how long there is still time.</summary>
    public bool ShowsTime { get; init; }
    /// <summary>When its time is over; it runs since the banner was first seen, also while others speak.</summary>
    internal DateTime? Ends { get; set; }
    internal override bool IsOver => Ends <= Clock.UtcNow;

    internal override int Popup => POPUPS.INGAME_NOTIFICATION;
    internal override NewsRank Rank => Seconds == 0 ? NewsRank.Waits : Seconds < Usually ? NewsRank.Tells : NewsRank.Asks;

    /// <summary>Takes what the list of friends knows of them, which needn't be looked up.</summary>
    protected void LoadFriendData()
    {
        if (FriendController.People.getFriendByPid(pid) is { } friend) (name, snAvtId) = (friend.Name, friend.SnAvatarId);
    }
}
