using System.Diagnostics.CodeAnalysis;

namespace Duzu;

public enum ZederuToasterType { GameStart = 0, GotoWebView = 1 }

/// <summary>A banner by which a tournament calls the player: to the table, or first to its page.</summary>
public sealed class ZederuMatchNotifInfo : FriendNotificationInfo
{
    private const long LongestCall = 60, UsualCall = 30;

    /// <summary>Whether the player still has to come, and the desktop may call them where no banner can.</summary>
    public Func<bool> IsAwaited { get; init; } = () => false;

    /// <param name="toasterType">The place to which it leads.</param>
    /// <param name="timerForToaster">Seconds in which the player can still come; 0 when nobody knows.</param>
    /// <param name="textToken">What it says.</param>
    /// <param name="name">The banner's name in statistics.</param>
    [SetsRequiredMembers]
    public ZederuMatchNotifInfo(ZederuToasterType toasterType, long timerForToaster, string textToken, string name, string eventId, string bracketId)
    {
        var user = UserController.GetCurrentUser()!;
        (pid, this.name, snAvtId, Token, popupName) = (user.Pid, user.Name, user.SnAvatarId, textToken, "zederu_match_notification");
        CallsPlayer = IsOwn = true;
        popupStats = new("popup", 0, "ext_tournaments", eventId, "", bracketId, name);
        var isGame = toasterType == ZederuToasterType.GameStart;
        // On other banners the time would only say how long the banner itself stays.
        ShowsTime = isGame && timerForToaster > 0;
        AcceptToken = isGame ? "FOOTER_PLAY" : "ZEDERU_GO";
        Seconds = ShowsTime ? Math.Min(timerForToaster, LongestCall) : UsualCall;
    }
}
