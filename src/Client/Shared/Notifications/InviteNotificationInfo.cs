using System.Diagnostics.CodeAnalysis;

namespace Duzu;

/// <summary>An invitation to a table where somebody waits. It stays until it's answered, or the table is no longer there.</summary>
public sealed class InviteNotificationInfo : FriendNotificationInfo
{
    public readonly string roomId, serverAddress, sslServerAddress;
    public readonly GameType gameType;
    public readonly RuleType ruleType;
    public readonly InGameCommunicationAddOn CommunicationAddOn;
    public readonly bool isPrivateTable, canLowerPrivateBet;
    /// <summary>Whether the player needs a newer version of the game for what is played at the table.</summary>
    public readonly bool ShowUpdate;
    public readonly long betAmount, timeInMs, ExpireTimeMS;

    [SetsRequiredMembers]
    public InviteNotificationInfo(InviteStatus st)
    {
        (popupName, Token, AcceptToken, Seconds, CallsPlayer) = ("in_game_notification", "INVITE_TOKEN", "FRIEND_JOIN", 0, true);
        (pid, name, snAvtId) = (st.friendPid, st.senderName, st.senderAvatar);
        if (!HasProfileData) LoadFriendData();
        (roomId, serverAddress, sslServerAddress, betAmount, timeInMs, ExpireTimeMS) =
            (st.roomId, st.serverAddr, st.sslAddr, st.betAmount, st.timeInMs, st.ExpireTimeMS);
        (gameType, ruleType, CommunicationAddOn) = ((GameType)st.gameType, (RuleType)st.rule_type, (InGameCommunicationAddOn)st.communicationAddOn);
        (isPrivateTable, canLowerPrivateBet, ShowUpdate) = (st.isPrivateTable, st.canLowerPrivateBet, st.showUpdate_);
        OnShown = () => TW.StatsController.CountV2("invite", 1, "challenge_invite_toaster_shown", pid, roomId, $"{timeInMs}");
        // Nobody leaves a tournament's match for it.
        CanStillShow = () => FriendController.People.InvitationOf(pid)?.roomId == roomId && Match.Current?.RoomId != roomId
            && UserController.Instance.RoomSwitcher?.IsTournamentRoom != true;
    }
}

/// <summary>Says that a friend has come online, and offers to ask them to a table.</summary>
public sealed class FriendOnlineNotificationInfo : FriendNotificationInfo
{
    private const float ComingStays = 4;

    [SetsRequiredMembers]
    public FriendOnlineNotificationInfo(string pid)
    {
        (popupName, this.pid, Token, AcceptToken, DeclineToken, Seconds) =
            ("online_challenge_toaster", pid, "FRIEND_HAS_COME", "FOOTER_PLAY", "FRIEND_LATER", ComingStays);
        LoadFriendData();
        OnShown = () => TW.StatsController.CountV2("popup", 1, popupName, "show", pid);
        CanStillShow = () => SceneController.Instance.IsInLobby() && FriendController.People.getFriendByPid(pid)?.OnlineStatus == PlayerStatus.STAUS_LOBBY;
    }
}

/// <summary>Says that somebody asks to be a friend, or has said yes.</summary>
public sealed class FriendRequestInfo : FriendNotificationInfo
{
    private const float AcceptedStays = 2;

    [SetsRequiredMembers]
    public FriendRequestInfo(InvitableFriend sender, bool isInvite)
    {
        (popupName, pid, name, snAvtId, CallsPlayer) = ("friend_request_toaster", sender.Pid, sender.Name, sender.SnAvatarId, isInvite);
        (Token, Seconds) = isInvite ? ("FRIEND_REQUEST_BANNER", Usually) : ("YOU_ARE_FRIENDS_NOW", AcceptedStays);
        Args["FRIEND"] = Label.Quote(sender.Name);
        // Whoever has the list of friends open sees the request there.
        CanStillShow = () => !isInvite
            || FriendRequestService.Instance.GetFriendRequestUIState(pid) == FriendRequestUIState.RequestRecieved
                && !PopupController.Instance.IsActive(POPUPS.FRIENDS_POPUP_V2);
    }
}

/// <summary>Says that the player has met somebody at the table before, and offers to ask them to be friends.</summary>
public sealed class AddFriendNudgeNotifiacitonInfo : FriendNotificationInfo
{
    [SetsRequiredMembers]
    public AddFriendNudgeNotifiacitonInfo(string pid)
    {
        (popupName, this.pid, Token, AcceptToken, DeclineToken) =
            ("friend_request_suggestion_toaster", pid, "ADD_AS_FRIEND_NUDGE", "FRIEND_ADD", "FRIEND_LATER");
        CanStillShow = () => FriendRequestService.Instance.GetFriendRequestUIState(pid) == FriendRequestUIState.SendFriendRequest;
    }
}
