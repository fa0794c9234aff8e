namespace Duzu;

/// <summary>Follows the wish to play again with the same players: who has asked, who is asked, and what the table says to it.</summary>
public sealed class RematchPlugin(GameController match, GameConnectionHandler link)
{
    /// <summary>Milliseconds that are too few for anybody to answer.</summary>
    private const long TooShort = 1000;
    private const long DefaultRematchTime = 30_000;
    /// <summary>Seconds in which the table confirms a no: fewer than the countdown to a game has.</summary>
    private const float LongestAnswer = 2;

    /// <summary>A request that came while the result wasn't open yet, which something may hold back.</summary>
    private (RematchRequestAckPacket Packet, long Until)? unheard_;
    /// <summary>Milliseconds in which the table can agree on a rematch, as the message of the game's end said.</summary>
    private long time_;
    /// <summary>The request of the player that the table hasn't answered yet.</summary>
    private InGameCommunicationAddOn? asked_;
    /// <summary>Whether the player has said no to a rematch, or called it off, and the table hasn't confirmed it yet.</summary>
    internal bool HasDeclined { get; private set; }

    /// <summary>Told when another player asks for a rematch. The result screen answers with <see cref="SendRematchResponse"/>.</summary>
    public News<RematchRequestAckPacket> Requested { get; } = new();
    public News<RematchDeclineAckPacket> Declined { get; } = new();
    /// <summary>Told when a rematch has become impossible: the others or the table have gone.</summary>
    public News Failed { get; } = new();

    internal void Register()
    {
        match.Handle<RematchAckPacket>(ProcessRematchAck);
        match.Handle<RematchRequestAckPacket>(ProcessRematcRequest);
        match.Handle<RematchDeclineAckPacket>(OnRematchDecline);
    }

    /// <summary>Forgets the requests: another match begins, or there is none any more.</summary>
    internal void Reset() => (unheard_, asked_, HasDeclined) = (null, null, false);

    internal void OnGameEnd(GameEndPacket end) => time_ = end.RematchTimer;

    /// <param name="addOn">Whether friends talk in that game, too.</param>
    public void SendGameRematch(InGameCommunicationAddOn addOn)
    {
        if (match.Game is not { } game) return;
        asked_ = addOn;
        match.SendPacket(new RematchRequestPacket(game.RoomId, (int)addOn), -1);
    }

    /// <summary>Asks, or says no, again when the line is back: with it the wish for another game, or the no to it, may have been lost.</summary>
    internal void AskAgain()
    {
        if (asked_ is { } addOn && match.Game!.IsWaitingForRematch()) SendGameRematch(addOn);
        HasDeclined &= match.Game!.IsInRematch() || match.Game.IsInCountDown();
        if (HasDeclined) match.SendPacket(new RematchDeclinePacket(), -1);
    }

    public void SendRematchResponse(bool accept)
    {
        if (match.Game == null) return;
        HasDeclined = !accept;
        match.SendPacket(accept ? new RematchAcceptPacket() : new RematchDeclinePacket(), -1);
        match.Cancel(nameof(DoubtLine));
        // At a private table the host begins, and a no isn't always confirmed.
        if (HasDeclined && !match.IsPrivate()) match.Schedule(DoubtLine, LongestAnswer);
    }

    /// <summary>Opens a new line when the table hasn't confirmed a no: otherwise the player would be in a game that they have called off.</summary>
    private void DoubtLine()
    {
        if (HasDeclined && match.Game is { IsOfflineGame: false }) link.ReconnectWithStats("lost_no");
    }

    private void ProcessRematchAck(RematchAckPacket packet)
    {
        if (!packet.IsRematchAvailable || match.Game is not { } game) return;
        match.KeepCaptures();
        game.StartRematch(packet);
        match.CurrentGameHandler!.Initialize(true);
        // At a private table the waiting players see the table's own popup; who is asked answers there and then.
        if (asked_ != null && !game.IsPrivate())
            ActionShowRematchPopup.Create(packet.Pids, Utils.SteadyNow() + (time_ > 0 ? time_ : DefaultRematchTime)).RunAction();
        (asked_, HasDeclined) = (null, false);
    }

    private void ProcessRematcRequest(RematchRequestAckPacket packet)
    {
        // Whose no was lost is asked again, and has answered already.
        if (packet.RoomId != match.Game?.RoomId || HasDeclined) return;
        TW.StatsController.CountV2("debug", 1, "processrematch");
        match.KeepNewBet();
        if (Requested.IsHeard) Requested.Tell(packet);
        else unheard_ = (packet, Utils.SteadyNow() + (packet.Timer > 0 ? packet.Timer * 1000 : DefaultRematchTime));
    }

    /// <summary>A request that nobody has heard, and the seconds in which it can still be answered.</summary>
    public (RematchRequestAckPacket Packet, long Seconds)? TakeRequest()
    {
        var request = unheard_;
        unheard_ = null;
        return request is { } told && (told.Until - Utils.SteadyNow()) / 1000 is > 0 and var left ? (told.Packet, left) : null;
    }

    private void OnRematchDecline(RematchDeclineAckPacket packet)
    {
        TW.StatsController.CountV2("debug", 1, "processrematchdecline");
        if (match.Game is not { } game || game.RoomId != packet.RoomId) return;
        Reset();
        game.OnRematchDecline(packet.Pid);
        ActionUpdateRematchStatus.Create(packet.Pid, RematchStatus.REJECT).RunAction();
        Declined.Tell(packet);
    }

    /// <param name="inLobby">Whether the player is on the way to the lobby, and reads it there.</param>
    public void ShowRematchFailurePopup(bool inLobby = false)
    {
        asked_ = null;
        Fail();
        if (inLobby) GameController.InLobby(Explain);
        else Explain();

        static void Explain() => GameController.Tell("REMATCH_TOKEN", "LIVESERVER_CONNECTION_ISSUE_TEXT");
    }

    /// <summary>Tells the result that the same table can't be had any more.</summary>
    internal void Fail() => Failed.Tell();

    /// <summary>Asks a player who is in the lobby already whether they play again with somebody.</summary>
    public void OnRematchStatus(InviteStatus invitation)
    {
        var left = invitation.ExpireTimeMS - UserController.Instance.ServerNow;
        if (left <= TooShort || !SceneController.Instance.IsInLobby() || match.IsJoiningRoom()) return;
        var request = new RematchRequestAckPacket
        {
            RoomId = invitation.roomId, Name = invitation.senderName, Avatar = invitation.senderAvatar, BetAmount = invitation.betAmount,
            RType = invitation.rule_type, GType = invitation.gameType,
        };
        ShowRematchRecieverPopup(request, left / 1000, "lobby_st", accepts =>
        {
            if (accepts) Join(invitation);
        });
    }

    private static void Join(InviteStatus invitation)
    {
        if (UserController.GetCurrentUser() is not { } user) return;
        // Where no other server is named, the room is on the player's own.
        var (address, secure) = invitation is { serverAddr: "", sslAddr: "" }
            ? (user.GlobalAddress, user.GlobalSslAddress)
            : (invitation.serverAddr, invitation.sslAddr);
        UserController.Instance.JoinRoom(new()
        {
            LiveServerAddress = address, SslLiveServerAddress = secure, RoomId = invitation.roomId,
            BetAmount = invitation.betAmount, RType = (RuleType)invitation.rule_type, gameType = invitation.gameType,
        }, RoomJoinFlow.Rematch);
    }

    /// <param name="request">The request, with who asks.</param>
    /// <param name="seconds">The time for which the offer stands.</param>
    /// <param name="source">The place where the player is.</param>
    /// <param name="answer">Called once, with whether the player accepts.</param>
    /// <param name="timeIsOver">Called in place of <paramref name="answer"/> when the time is over: the server tells the others.</param>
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
        foreach (var invitation in news.InviteStatuses.Where(invitation => invitation.IsPublicRematch))
            GameController.Instance.RematchPlugin.OnRematchStatus(invitation);
    })];
}
