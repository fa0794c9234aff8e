/*
 * Shows the player's friends and requests in one shared list, Page, whose content depends on the
 * chosen toggle and on whether friends are being removed. OnCreated hands Page callbacks that read
 * this state when called, so a change of tab or mode only needs Page to be opened or rendered
 * again. While the popup is enabled, news of friends, requests and statuses leads to Refresh,
 * which prunes the marks and updates badges and the delete button. RemoveFriends switches the
 * removing mode on and off, and DeleteBtn parts with everybody marked.
 */
namespace Duzu;

/// <summary>The player's friends with a page for each place where they know each other, and one to part with several at once.</summary>
public sealed class Friendpopup : PopupBase, IPopupEnable, IPopupDisable
{
    private enum TabType { TYPE_FRIEND, TYPE_INGAME, TYPE_REMOVE, TYPE_INBOX_REQUESTS }

    [Bound] private FriendsFilterableListBase Page = null!;
    [Bound] private Toggle Fb = null!, Duzu = null!, Requests = null!;
    [Bound] private ReddotNotif fbNotifs = null!, duzuNotifs = null!, reqNotifs = null!;
    [Bound] private SceneObject Tabs = null!, RemoveContent = null!;
    [Bound] private Button Deletebtn = null!;

    /// <summary>
    /// Pids ticked in removing mode. Refresh drops those who are no longer friends, and each change
    /// of mode empties it.
    /// </summary>
    private readonly HashSet<string> markedForAction = [];
    private bool isRemoving_;

    private static Friends People => FriendController.People;
    private static FbSyncModel Sync => FriendsSyncController.Instance.BannerModel;
    /// <summary>
    /// Removing mode wins over the toggles, which keep their setting underneath: with Fb on and
    /// isRemoving_ true this gives TYPE_REMOVE, and TYPE_FRIEND again once removing ends.
    /// </summary>
    private TabType Tab => isRemoving_ ? TabType.TYPE_REMOVE : Requests.IsOn ? TabType.TYPE_INBOX_REQUESTS : Fb.IsOn ? TabType.TYPE_FRIEND : TabType.TYPE_INGAME;

    protected override void OnCreated()
    {
        Page.FetchFriends = () => [new("", [.. Tab switch
        {
            TabType.TYPE_INBOX_REQUESTS => FriendRequestService.Instance.GetShownRequests(),
            TabType.TYPE_REMOVE => People.GetAllFriends().OrderBy(friend => friend.Name, StringComparer.CurrentCultureIgnoreCase),
            var tab => Sorted(tab == TabType.TYPE_FRIEND),
        }])];
        Page.HasBanner = () => Tab == TabType.TYPE_FRIEND && SyncBanner.IsDue;
        Page.NobodyToken = () => Tab == TabType.TYPE_INBOX_REQUESTS ? "FRIEND_REQUESTS_NONE" : "FRIENDS_NONE";
        Page.SetupCard = (card, person) =>
        {
            if (isRemoving_) card.ShowMarked(person, markedForAction.Contains(person.Pid), () => OnTogglePressed(person.Pid));
            else card.ShowPerson(person);
        };
        foreach (var tab in new[] { Fb, Duzu, Requests }) tab.Changed += OnTabChanged;
    }

    /// <summary>Who plays at this moment first.</summary>
    private static IEnumerable<InvitableFriend> Sorted(bool isKnown) =>
        People.GetAllFriends().Where(friend => friend.IsFbFriend() == isKnown).OrderByDescending(friend => StatusController.Instance.StatusOf(friend.Pid).status).ThenBy(friend => friend.Name, StringComparer.CurrentCultureIgnoreCase);

    /// <summary>
    /// Subscribes before asking the server, so that the answer, which comes later through
    /// FriendsListChanged, finds a listener. The closing RemoveFriends(false) clears marks and mode
    /// left from an earlier opening and draws the first page.
    /// </summary>
    public void OnPopupEnable()
    {
        FriendController.Instance.FriendsListChanged += Refresh;
        FriendRequestService.Instance.OnFriendRequestsUpdate += Refresh;
        StatusController.Instance.onFriendStatusUpdate += OnStatus;
        Log.Watch(FriendController.Instance.Refresh());
        Fb.Object.SetActive(Sync.Provider.Length > 0);
        Requests.Object.SetActive(FriendRequestService.Instance.CanRecieveFriendRequestInInbox());
        if (Fb.Object.ActiveSelf) Fb.Label!.Text = LoginAccountController.GetProviderDisplayName(Sync.Provider);
        (Requests.Object.ActiveSelf && FriendRequestService.Instance.GetNewFriendRequestCount() > 0 ? Requests : Duzu).IsOn = true;
        RemoveFriends(false);
    }

    /// <summary>
    /// Must undo each subscription made in OnPopupEnable, or a second opening would run Refresh
    /// twice for one event. Requests count as seen only from here on, whichever tab was open.
    /// </summary>
    public void OnPopupDisable()
    {
        if (FriendController.NullableInstance is { } friends) friends.FriendsListChanged -= Refresh;
        if (StatusController.NullableInstance is { } statuses) statuses.onFriendStatusUpdate -= OnStatus;
        FriendRequestService.Instance.OnFriendRequestsUpdate -= Refresh;
        FriendRequestService.Instance.MarkFriendRequestsSeen();
    }

    private void OnStatus(string pid, FriendStatus status) => Refresh();

    private void OnTabChanged(bool isOn)
    {
        // The toggle that goes off reports too; only the one that goes on opens the page.
        if (!isOn || !IsRunning) return;
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("button", 1, "lobby_friends", $"{Tab}");
        Page.Open();
        Refresh();
    }

    private void Refresh()
    {
        // Somebody may stop being a friend while marked. With A and B marked and B gone, A alone
        // stays and the button below still works.
        markedForAction.IntersectWith(People.GetAllFriends().Select(friend => friend.Pid));
        int CountThere(bool isKnown) => People.GetAllFriends().Count(friend => friend.IsFbFriend() == isKnown && StatusController.Instance.StatusOf(friend.Pid).status != PlayerStatus.STATUS_OFFLINE);
        // Each tells what waits behind it.
        fbNotifs.UpdateNum(Fb.IsOn ? 0 : CountThere(true));
        // The open tab shows no number. With Duzu on, three known friends online and two requests
        // waiting, the badges read 3, 0 and 2.
        duzuNotifs.UpdateNum(Duzu.IsOn ? 0 : CountThere(false));
        reqNotifs.UpdateNum(Requests.IsOn ? 0 : FriendRequestService.Instance.GetFriendRequests().Count);
        Deletebtn.Interactable = markedForAction.Count > 0;
        Page.RenderSoon();
    }

    private void RemoveFriends(bool isRemoving)
    {
        // Has to be set before Page.Open, because the page's callbacks choose their people by Tab,
        // which reads this flag.
        isRemoving_ = isRemoving;
        markedForAction.Clear();
        Tabs.SetActive(!isRemoving);
        Page.Corner!.Object.SetActive(!isRemoving);
        RemoveContent.SetActive(isRemoving);
        Page.Open();
        Refresh();
    }

    private void OnTogglePressed(string pid)
    {
        // Remove returns false for a pid that isn't marked, so one press marks and the next
        // unmarks.
        if (!markedForAction.Remove(pid)) markedForAction.Add(pid);
        Refresh();
    }

    private void EditFrieds()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("invite", 1, "button", "edit_friends", $"{People.GetAllFriends().Count}");
        RemoveFriends(true);
    }

    private void OnEnterCode() => ActionShowPopup.Create(POPUPS.SEND_FRIEND_REQUEST_POPUP).RunAction();
    private void CancelBtn() => RemoveFriends(false);

    private async Task DeleteBtn(Button button)
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        Utils.ShowSpinner(button.Object);
        // Passes a copy, since a Refresh during the wait may shrink the set.
        var hasParted = await FriendController.Instance.RemoveFriends([.. markedForAction]);
        Utils.HideSpinner(button.Object);
        // After a failure the marks and the mode stay, so the player can try again. The popup may
        // have closed during the wait, hence IsRunning.
        if (hasParted && IsRunning) RemoveFriends(false);
    }
}
