using System.Diagnostics.CodeAnalysis;

namespace Duzu;

public enum ZederuToasterType { GameStart = 0, GotoWebView = 1 }

/// <summary>A tournament calls the player: to the table, or first to its page.</summary>
public sealed class ZederuMatchNotifInfo : FriendNotificationInfo
{
    private const long LongestCall = 60, UsualCall = 30;

    /// <param name="toasterType">Where it leads.</param>
    /// <param name="timerForToaster">Seconds in which the player can still come; 0 when nobody knows.</param>
    /// <param name="textToken">What it says.</param>
    /// <param name="popupName">As statistics call it.</param>
    [SetsRequiredMembers]
    public ZederuMatchNotifInfo(ZederuToasterType toasterType, long timerForToaster, string textToken, string popupName)
    {
        var user = UserController.GetCurrentUser()!;
        (pid, name, snAvtId, Token, this.popupName, CallsPlayer) = (user.Pid, user.Name, user.SnAvatarId, textToken, popupName, true);
        var isGame = toasterType == ZederuToasterType.GameStart;
        ShowsTime = true;
        AcceptToken = isGame ? "FOOTER_PLAY" : "ZEDERU_GO";
        Seconds = isGame && timerForToaster > 0 ? Math.Min(timerForToaster, LongestCall) : UsualCall;
    }
}
