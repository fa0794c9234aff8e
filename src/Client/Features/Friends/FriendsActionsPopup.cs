/*
 * Lists friends through Page and lets the player invite one by their card or all who qualify by
 * one button. Invite sends the invitations through FriendController and notes the pids in
 * invited_, which both the cards and Waiting consult, so nobody is offered twice during one
 * opening.
 */
namespace Duzu;

/// <summary>At a private table: asks friends to come.</summary>
public sealed class FriendsActionsPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private FriendsPage Page = null!;
    [Bound] private Button ActAllButton = null!;
    private readonly HashSet<string> invited_ = [];

    private static bool IsSeated(string pid) => GameController.Instance.IsPidSeatedInCurrentGame(pid);

    /// <summary>Friends who aren't there can't come.</summary>
    private string[] Waiting => [.. from friend in Page.Shown
                                    where StatusController.Instance.StatusOf(friend.pid).Status != PlayerStatus.STATUS_OFFLINE && !invited_.Contains(friend.pid) && !IsSeated(friend.pid)
                                    select friend.pid];

    protected override void OnCreated()
    {
        Page.Groups = FriendPopupVariant3.GroupFriends;
        Page.HasBanner = () => SyncBanner.IsDue;
        // Waiting is drawn from Page.Shown, so the button is judged after the page has refreshed,
        // not when the refresh is asked for.
        Page.Refreshed += () => ActAllButton.Interactable = Waiting.Length > 0;
        Page.Show = (card, friend) => card.ShowGuest(friend, invited_.Contains(friend.pid) || IsSeated(friend.pid), FriendsCard.At(() => Invite(friend.pid)));
    }

    public void OnPopupEnable()
    {
        FriendController.Instance.FriendsListChanged += Refresh;
        StatusController.Instance.onFriendStatusUpdate += OnStatus;
        // Each opening starts afresh: whoever was invited before can be asked again unless they
        // are seated.
        invited_.Clear();
        Log.Watch(FriendController.Instance.Refresh());
        Page.Open();
        Refresh();
    }

    public void OnPopupDisable()
    {
        if (FriendController.NullableInstance is { } friends) friends.FriendsListChanged -= Refresh;
        if (StatusController.NullableInstance is { } statuses) statuses.onFriendStatusUpdate -= OnStatus;
    }

    private void OnStatus(string pid, FriendStatus status) => Refresh();

    private void Refresh()
    {
        Page.RefreshSoon();
    }

    /// <summary>
    /// Waiting is worked out at the press. Of A online, B offline, C seated and D already invited,
    /// only A is asked.
    /// </summary>
    private void OnActAllClicked() => Invite(Waiting);

    private void Invite(params string[] pids)
    {
        FriendController.Invite(pids);
        invited_.UnionWith(pids);
        Refresh();
    }
}
