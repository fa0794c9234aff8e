namespace Duzu;

/// <summary>Asks friends to come to a private table.</summary>
public sealed class FriendsActionsPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private FriendsFilterableListBase Page = null!;
    [Bound] private Button actAllButton = null!;
    private readonly HashSet<string> actionedPids_ = [];

    public static void ShowInGameInvite()
    {
        LoginAccountController.Instance.MarkReconnectDeferredIfNeeded();
        ActionShowPopup.Create(POPUPS.FRIENDS_ACTIONS_POPUP).RunAction();
    }

    private static bool IsHere(InvitableFriend friend) => GameController.Instance.IsPidSeatedInCurrentGame(friend.Pid);
    private bool IsActioned(InvitableFriend friend) => actionedPids_.Contains(friend.Pid) || IsHere(friend);

    /// <summary>The friends who are shown and can still be asked. Who isn't there finds the invitation when they come.</summary>
    private string[] Pending => [.. from friend in Page.CurrentFriends where !IsActioned(friend) select friend.Pid];

    /// <summary>The friends in groups. Those at this table come first: among the others they would seem to play elsewhere.</summary>
    private static IEnumerable<FriendsGroup> GroupFriends()
    {
        var groups = FriendPopupVariant3.GroupFriends().ToArray();
        return groups.Select(group => group with { People = [.. group.People.Where(friend => !IsHere(friend))] })
            .Prepend(new("TABLE_INFO_TOKEN", [.. groups.SelectMany(group => group.People).Where(IsHere)]));
    }

    protected override void OnCreated()
    {
        Page.FetchFriends = GroupFriends;
        Page.HasBanner = () => SyncBanner.IsDue;
        Page.OnListRendered += RefreshActAllState;
        Page.CardPrefab = () => "Widgets/FriendsActionCard";
        Page.SetupCard = (card, friend) => card.GetComponent<FriendsActionCard>()!.Setup(friend, IsActioned(friend), OnFriendAction,
            "INVITE_TEXT", "INVITE_SENT_TEXT");
    }

    public void OnPopupEnable()
    {
        Follow(FriendController.Instance.FriendsListChanged, Page.RenderSoon);
        Follow(StatusController.Instance.onFriendStatusUpdate, OnStatus);
        actionedPids_.Clear();
        Log.Watch(FriendController.Instance.Refresh());
        Page.Open();
    }

    public void OnPopupDisable()
    {
        LoginAccountController.NullableInstance?.TryShowDeferredReconnect();
    }

    /// <summary>Shows who can be asked now, as long as there are seats. Whoever has come, and goes again, can be asked once more.</summary>
    public void Refresh()
    {
        if (GameController.Instance.Game?.GetSeatedPlayers() >= SeatMap.Seats)
        {
            Hide();
            return;
        }
        actionedPids_.RemoveWhere(GameController.Instance.IsPidSeatedInCurrentGame);
        Page.RenderSoon();
    }

    private void OnStatus(string pid, FriendStatus status) => Page.RenderSoon();

    private void RefreshActAllState() => actAllButton.Interactable = Pending.Length > 0;

    private void OnActAllClicked()
    {
        var pids = Pending;
        TW.StatsController.CountV2("ingame_invite", pids.Length, "inviteall");
        TW.StatsController.CountV2("button", 1, "inviteAll", $"{pids.Length}");
        SendInvite(pids);
    }

    private void OnFriendAction(string pid)
    {
        TW.StatsController.CountV2("button", 1, "tws_invite", pid);
        TW.StatsController.CountV2("invite", 1, "challenge_invite_click", "ingame", pid);
        TW.StatsController.CountV2("ingame_invite", 1, "invite");
        TW.StatsController.CountV2("invite", 1, "button", "ingame_invite", pid);
        SendInvite(pid);
    }

    private static bool IsCut => GameController.Instance.IsReconnecting();

    /// <summary>Lets friends be asked again when the line turns out to have been dead: the invitations may not have reached them.</summary>
    protected override void OnFrame()
    {
        if (!IsCut || actionedPids_.Count == 0) return;
        actionedPids_.Clear();
        Page.RenderSoon();
    }

    private void SendInvite(params string[] pids)
    {
        if (pids.Length == 0 || GameController.Instance.Game is not { } game) return;
        var talk = OnGameAVManager.Instance.IsTalking ? InGameCommunicationAddOn.AUDIO_CHAT : InGameCommunicationAddOn.NONE;
        // Servers expect the game in the room's place, and the other way round.
        if (!IsCut && GameController.Instance.TrySendPacket(new InviteSendPacket(pids, game.InstanceId, game.RoomId, (int)talk)))
            actionedPids_.UnionWith(pids);
        else Claim.ExplainSilence();
        // What was pressed says "Sent" already.
        Page.RenderSoon();
    }
}
