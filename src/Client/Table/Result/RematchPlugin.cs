namespace Duzu;

/// <summary>Another player would like to play again: the player is asked beside the result, or in the lobby when they are there already.</summary>
public static class RematchPlugin
{
    /// <summary>Milliseconds in which nobody can answer.</summary>
    private const long TooShort = 1000;

    public static void OnRematchStatus(InviteStatus invitation)
    {
        var left = invitation.ExpireTimeMS - UserController.Instance.ServerNow;
        if (left <= TooShort || !SceneController.Instance.IsInLobby() || GameController.Instance.IsJoiningRoom()) return;
        var request = new RematchRequestAckPacket
        {
            RoomId = invitation.roomId, Name = invitation.senderName, Avatar = invitation.senderAvatar, BetAmount = invitation.betAmount,
        };
        ShowRematchRecieverPopup(request, left / 1000, "lobby_st", accepts =>
        {
            if (accepts) Join(invitation);
        });
    }

    private static void Join(InviteStatus invitation)
    {
        if (UserController.GetCurrentUser() is not { } user) return;
        // Where no other is named, it's on the player's own server.
        var (address, secure) = invitation is { serverAddr: "", sslAddr: "" }
            ? (user.GlobalAddress, user.GlobalSslAddress)
            : (invitation.serverAddr, invitation.sslAddr);
        UserController.Instance.JoinRoom(new()
        {
            LiveServerAddress = address, SslLiveServerAddress = secure, RoomId = invitation.roomId,
            BetAmount = invitation.betAmount, RType = (RuleType)invitation.rule_type, gameType = invitation.gameType,
        }, RoomJoinFlow.Rematch);
    }

    /// <param name="request">Who asks.</param>
    /// <param name="seconds">For which the offer stands.</param>
    /// <param name="source">Where the player is.</param>
    /// <param name="answer">Called once.</param>
    /// <param name="timeIsOver">Called instead of it: the server tells the others.</param>
    public static RematchRecievePopup? ShowRematchRecieverPopup(RematchRequestAckPacket request, long seconds, string source, Action<bool> answer,
        Action? timeIsOver = null)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.REMATCH_RECIEVER) is not { } popup) return null;
        var question = popup.GetComponent<RematchRecievePopup>()!;
        question.Initialize(request, seconds, source, answer, timeIsOver);
        PopupController.Instance.ShowPopup(popup);
        return question;
    }
}

public sealed class RematchesFeature : Feature
{
    public override IEnumerable<object> Rows => [new Hears<StatusUpdatePacket>(news =>
    {
        foreach (var invitation in news.InviteStatuses.Where(invitation => invitation.IsPublicRematch)) RematchPlugin.OnRematchStatus(invitation);
    })];
}
