namespace Duzu;

/// <summary>Who could come into the player's team: those who have asked, whom they may know, friends, and those who were invited.</summary>
public sealed class InviteTeammatePopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const string Invitations = "INVITATIONS_TEXT", Suggestions = "SUGGESTED_FRIENDS", Friends = "DUZU_FRIENDS", Sent = "INVITED_FRIENDS";

    [Bound] private FriendsFilterableListBase Page = null!;
    [Bound] private ShareView m_shareView = null!;
    /// <summary>Whom the player has invited or accepted, until the server has said what has come of it.</summary>
    private (string Pid, string Type)? asked_;

    private static CoOpController CoOp => CoOpController.Instance;
    private static GlobalTeamController Teams => GlobalTeamController.Instance;
    private static string TeamId => CoOp.GetTeam()?.TeamId ?? "";

    protected override void OnCreated()
    {
        Page.FetchFriends = SetInviteMap;
        Page.NobodyToken = () => "COOP_FIRST_TEAMMATE";
        Page.SetupCard = ShowCard;
    }

    public void OnPopupEnable()
    {
        Teams.OnTeamUpdated += OnTeamUpdated;
        Teams.OnTeamUpdateResponse += OnResponse;
        FriendController.Instance.FriendsListChanged += Page.RenderSoon;
        asked_ = null;
        Page.Open();
    }

    public void OnPopupDisable()
    {
        StopListening();
        if (Vantor.VantorController.Instance.sessionInitialized) DuzuCache.SetPendingInvites(TeamId, Teams.GetPendingInvites(TeamId).Select(player => player.Pid));
    }

    protected override void OnDestroyed() => StopListening();

    private void StopListening()
    {
        if (FriendController.NullableInstance is { } friends) friends.FriendsListChanged -= Page.RenderSoon;
        if (!Vantor.VantorController.Instance.sessionInitialized) return;
        Teams.OnTeamUpdated -= OnTeamUpdated;
        Teams.OnTeamUpdateResponse -= OnResponse;
    }

    private void OnTeamUpdated(string teamId) => Page.RenderSoon();

    /// <summary>Each stands in one place only, and who is in the team in none.</summary>
    private static IEnumerable<FriendsGroup> SetInviteMap()
    {
        var members = Teams.GetTeammates(TeamId, false).Select(player => player.Pid).ToHashSet();
        InvitableFriend[] Free(IEnumerable<InvitableFriend> people) => [.. people.Where(person => !members.Contains(person.Pid) && !DuzuCache.IsInviteDismissedForTeam(person.Pid))];
        var invitations = Free(Teams.GetPendingInvites(TeamId).Select(Describe));
        var others = Free(FriendController.People.GetAllFriends().OrderBy(friend => friend.Name, StringComparer.CurrentCultureIgnoreCase).Concat(Teams.GetSuggestions(TeamId).Select(Describe)).DistinctBy(person => person.Pid))
            .ExceptBy(invitations.Select(person => person.Pid), person => person.Pid).ToLookup(person => DuzuCache.IsInviteSentForTeam(person.Pid) ? Sent : FriendController.People.IsFriend(person.Pid) ? Friends : Suggestions);
        return [new(Invitations, invitations), new(Suggestions, [.. others[Suggestions]]), new(Friends, [.. others[Friends]]), new(Sent, [.. others[Sent]])];
    }

    private static InvitableFriend Describe(TeamPlayer player) => FriendController.People.getFriendByPid(player.Pid) ?? new() { Pid = player.Pid, Name = player.Name, SnAvatarId = player.Avatar };

    private void ShowCard(FriendsCard card, InvitableFriend person)
    {
        var note = person.Level > 0 ? FriendsCard.LevelOf(person) : "";
        if (Teams.GetPendingInvites(TeamId).Exists(player => player.Pid == person.Pid)) card.Show(person, note, null, ("Reject", Do(person, OnInviteRejected)), ("Join", Do(person, OnInviteAccepted)));
        else if (DuzuCache.IsInviteSentForTeam(person.Pid)) card.ShowKey(person, true, () => Task.CompletedTask);
        else if (FriendController.People.IsFriend(person.Pid)) card.Show(person, note, null, ("Invite", Do(person, OnInviteSent)));
        else card.Show(person, note, null, ("Reject", Do(person, OnInviteDismissed)), ("Invite", Do(person, OnInviteSent)));
    }

    private Func<Task> Do(InvitableFriend person, Action<string> act) => FriendsCard.At(() =>
    {
        if (Utils.CheckAndShowOfflinePopup()) return;
        act(person.Pid);
        Page.RenderSoon();
    });

    private void Send(string pid, string type, string what)
    {
        asked_ = (pid, type);
        Teams.SendTeamUpdate(TeamId, [pid], type);
        TW.StatsController.CountV2("button", 1, what, pid, "", TeamId, CoOp.Config?.EventUniqueId ?? "");
    }

    private void OnInviteSent(string pid)
    {
        DuzuCache.SetInviteSentForTeam(pid);
        Send(pid, GlobalTeamUpdateType.SEND_INVITE, FriendController.People.IsFriend(pid) ? "invite_friend" : "invite_suggested");
    }

    private void OnInviteAccepted(string pid)
    {
        Send(pid, GlobalTeamUpdateType.ACCEPT_INVITE, "invite_accept");
        Teams.RemoveFromPendingInvites(TeamId, pid);
    }

    private void OnInviteRejected(string pid)
    {
        Send(pid, GlobalTeamUpdateType.REJECT_INVITE, "invite_reject");
        DuzuCache.SetInviteDismissedForTeam(pid);
        Teams.RemoveFromPendingInvites(TeamId, pid);
    }

    private static void OnInviteDismissed(string pid)
    {
        TW.StatsController.CountV2("button", 1, "suggestion_dismiss", pid, "", TeamId, CoOp.Config?.EventUniqueId ?? "");
        DuzuCache.SetInviteDismissedForTeam(pid);
    }

    private void OnResponse(string teamId, TeamUpdateStatusCode code)
    {
        if (asked_ is not var (pid, type) || teamId != TeamId) return;
        asked_ = null;
        if (code == TeamUpdateStatusCode.TeamUpdateSuccess)
        {
            if (type == GlobalTeamUpdateType.ACCEPT_INVITE) Hide();
            return;
        }
        // Nobody waits for an answer to what was never sent.
        if (type == GlobalTeamUpdateType.SEND_INVITE && code != TeamUpdateStatusCode.TeamInviteAlreadySent) DuzuCache.SetInviteSentForTeam(pid, false);
        if (type != GlobalTeamUpdateType.REJECT_INVITE && code != TeamUpdateStatusCode.TeamInviteAlreadySent) Toast.Show(GlobalTeamController.TokenOf(code));
        Page.RenderSoon();
    }

    private void OnShareClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "invitegeneric", "", "", TeamId, CoOp.Config?.EventUniqueId ?? "");
        if (m_shareView.Init()) m_shareView.Share(CoOp.State);
    }
}
