namespace Duzu;

/// <summary>How somebody stands to the player's team.</summary>
public enum TeamInviteType
{
    NONE = 0,
    /// <summary>People who have asked the player.</summary>
    REQUEST = 1,
    SUGGESTED_INVITE = 2, FRIEND_INVITE = 3,
    /// <summary>People whom the player has asked.</summary>
    SENT_INVITE = 4,
}

public enum InviteActions { ACCEPT = 0, REJECT = 1, INVITE = 2, DISMISS = 3 }

/// <summary>Who could come into the player's team: those who have asked, whom they may know, friends, and those who were invited.</summary>
public sealed class InviteTeammatePopup : PopupBase, IPopupEnable, IPopupDisable
{
    private static readonly (TeamInviteType Type, string Token)[] sections_ =
        [
            (TeamInviteType.REQUEST, "INVITATIONS_TEXT"), (TeamInviteType.SUGGESTED_INVITE, "SUGGESTED_FRIENDS"),
            (TeamInviteType.FRIEND_INVITE, "DUZU_FRIENDS"), (TeamInviteType.SENT_INVITE, "INVITED_FRIENDS"),
        ];

    [Bound] private FriendsFilterableListBase Page = null!;
    [Bound] private ShareView m_shareView = null!;
    private readonly Dictionary<string, TeamInviteType> reverseInvitePlayersLookup = [];
    /// <summary>Whether the player is refusing an invitation: they needn't know when that fails.</summary>
    private bool isRejecting_;
    /// <summary>People invited since the popup opened: the server may suggest them no more, and they stay in sight all the same.</summary>
    private readonly List<InvitableFriend> invited_ = [];

    private static CoOpController CoOp => CoOpController.Instance;
    private static GlobalTeamController Teams => GlobalTeamController.Instance;
    private static string TeamId => CoOp.GetTeam()?.TeamId ?? "";

    protected override void OnCreated()
    {
        Page.FetchFriends = SetInviteMap;
        Page.NobodyToken = () => "COOP_BRING_TEAMMATE";
        Page.SetupCard = (card, person) => ShowCard(card.GetComponent<FriendsCard>()!, person);
    }

    public void OnPopupEnable()
    {
        Follow(Teams.OnTeamUpdated, OnTeamUpdated);
        Follow(Teams.OnTeamUpdateResponse, OnResponse);
        Follow(FriendController.Instance.FriendsListChanged, Page.RenderSoon);
        invited_.Clear();
        Page.Open();
    }

    public void OnPopupDisable()
    {
        if (Vantor.VantorController.Instance.sessionInitialized)
            DuzuCache.SetPendingInvites(TeamId, Teams.GetPendingInvites(TeamId).Select(player => player.Pid));
    }

    private void OnTeamUpdated(string teamId) => Page.RenderSoon();

    /// <summary>The groups that are shown. Each person stands in only one of them, and members of the team in none.</summary>
    private IEnumerable<FriendsGroup> SetInviteMap()
    {
        var members = Teams.GetTeammates(TeamId, false).Select(player => player.Pid).ToHashSet();
        var pendingInvites = Teams.GetPendingInvites(TeamId).Select(Describe).ToArray();
        var asking = pendingInvites.Select(person => person.Pid).ToHashSet();
        TeamInviteType TypeOf(InvitableFriend person) => asking.Contains(person.Pid) ? TeamInviteType.REQUEST
            : DuzuCache.IsInviteSentForTeam(person.Pid) ? TeamInviteType.SENT_INVITE
            : FriendController.People.IsFriend(person.Pid) ? TeamInviteType.FRIEND_INVITE
            : TeamInviteType.SUGGESTED_INVITE;
        var friends = FriendController.People.GetAllFriends().OrderBy(friend => friend.Name, StringComparer.CurrentCultureIgnoreCase);
        var invitePlayersMap = pendingInvites.Concat(friends).Concat(Teams.GetSuggestions(TeamId).Select(Describe)).Concat(invited_)
            .DistinctBy(person => person.Pid)
            .Where(person => !members.Contains(person.Pid) && !DuzuCache.IsInviteDismissedForTeam(person.Pid)).ToLookup(TypeOf);
        reverseInvitePlayersLookup.Clear();
        foreach (var section in invitePlayersMap)
            foreach (var person in section) reverseInvitePlayersLookup[person.Pid] = section.Key;
        return [.. sections_.Select(section => new FriendsGroup(section.Token, [.. invitePlayersMap[section.Type]]))];
    }

    private static InvitableFriend Describe(TeamPlayer player) => FriendController.People.getFriendByPid(player.Pid)
        ?? new() { Pid = player.Pid, Name = player.Name, SnAvatarId = player.Avatar };

    private void ShowCard(FriendsCard card, InvitableFriend person)
    {
        var note = person.Level > 0 ? FriendsCard.LevelOf(person) : "";
        switch (reverseInvitePlayersLookup.GetValueOrDefault(person.Pid))
        {
            case TeamInviteType.REQUEST:
                card.Show(person, note, null, ("Reject", Do(InviteActions.REJECT, person)),
                ("Join", Do(InviteActions.ACCEPT, person))); break;
            case TeamInviteType.SENT_INVITE: card.ShowKey(person, true, () => Task.CompletedTask); break;
            case TeamInviteType.FRIEND_INVITE: card.Show(person, note, null, ("Invite", Do(InviteActions.INVITE, person))); break;
            default: card.Show(person, note, null, ("Reject", Do(InviteActions.DISMISS, person)), ("Invite", Do(InviteActions.INVITE, person))); break;
        }
    }

    private Func<Task> Do(InviteActions action, InvitableFriend person) => () => OnInviteAction(action, person);

    private async Task OnInviteAction(InviteActions action, InvitableFriend person)
    {
        // A suggestion is dismissed only on this device, for which no connection is needed.
        if (action != InviteActions.DISMISS && Utils.CheckAndShowOfflinePopup()) return;
        switch (action)
        {
            case InviteActions.ACCEPT: await OnInviteAccepted(person.Pid); break;
            case InviteActions.REJECT: await OnInviteRejected(person.Pid); break;
            case InviteActions.INVITE: await OnInviteSent(person); break;
            default: OnInviteDismissed(person.Pid); break;
        }
        Page.RenderSoon();
    }

    private static Task<TeamUpdateStatusCode?> Send(string pid, string type, string what)
    {
        TW.StatsController.CountV2("button", 1, what, pid, "", TeamId, CoOp.Config?.EventUniqueId ?? "");
        return Teams.SendTeamUpdate(TeamId, [pid], type);
    }

    private async Task OnInviteSent(InvitableFriend person)
    {
        if (await Send(person.Pid, GlobalTeamUpdateType.SEND_INVITE, FriendController.People.IsFriend(person.Pid) ? "invite_friend" : "invite_suggested")
            is not (TeamUpdateStatusCode.TeamUpdateSuccess or TeamUpdateStatusCode.TeamInviteAlreadySent))
            return;
        invited_.Add(person);
        DuzuCache.SetInviteSentForTeam(person.Pid);
    }

    private async Task OnInviteAccepted(string pid)
    {
        if (await Send(pid, GlobalTeamUpdateType.ACCEPT_INVITE, "invite_accept") is not { } code) return;
        Teams.RemoveFromPendingInvites(TeamId, pid);
        if (code == TeamUpdateStatusCode.TeamUpdateSuccess && PopupComponent.IsActive) Hide();
    }

    private async Task OnInviteRejected(string pid)
    {
        isRejecting_ = true;
        var answer = await Send(pid, GlobalTeamUpdateType.REJECT_INVITE, "invite_reject");
        isRejecting_ = false;
        if (answer == null) return;
        DuzuCache.SetInviteDismissedForTeam(pid);
        Teams.RemoveFromPendingInvites(TeamId, pid);
    }

    private static void OnInviteDismissed(string pid)
    {
        TW.StatsController.CountV2("button", 1, "suggestion_dismiss", pid, "", TeamId, CoOp.Config?.EventUniqueId ?? "");
        DuzuCache.SetInviteDismissedForTeam(pid);
    }

    /// <summary>Tells the player why a change to the team has failed, also one that was asked for on a banner.</summary>
    private void OnResponse(string teamId, TeamUpdateStatusCode code)
    {
        if (teamId == TeamId && !isRejecting_ && code is not (TeamUpdateStatusCode.TeamUpdateSuccess or TeamUpdateStatusCode.TeamInviteAlreadySent))
            Toast.Show(GlobalTeamController.TokenOf(code));
    }

    private void OnInviteClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "invitegeneric", "", "", TeamId, CoOp.Config?.EventUniqueId ?? "");
        if (m_shareView.Init()) m_shareView.Share(CoOp.State);
    }
}
