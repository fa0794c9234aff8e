/*
 * Runs the friends popup, in which one list page serves several tabs and a mode for removing
 * friends. Tab works out the current view from isRemoving_ and the toggles, and the callbacks
 * given to the page in OnCreated read it each time they are called. A change of tab or mode
 * therefore only has to set that state, then call Page.Open and Refresh. Refresh also brings
 * badges, counts and the delete button up to date, and runs whenever friends, requests or statuses
 * change. The ids picked for removal are kept in markedForAction, which RemoveFriends empties on
 * the way into and out of that mode.
 */
namespace Duzu;

/// <summary>The player's friends, with a page for those from the game, one for those from a linked account, and one to remove several at once.</summary>
public sealed class Friendpopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float HintDelay = 1;

    private enum TabType { TYPE_FRIEND, TYPE_INGAME, TYPE_REMOVE, TYPE_INBOX_REQUESTS }

    [Bound] private FriendsFilterableListBase Page = null!;
    [Bound] private Toggle Fb = null!, Duzu = null!, RequestsBtn = null!;
    [Bound] private ReddotNotif fbNotifs = null!, duzuNotifs = null!, reqNotifs = null!;
    [Bound] private SceneObject Tabs = null!, RemoveContent = null!;
    [Bound] private Button Deletebtn = null!;
    [Bound] private Label DuzuFriendsCounts = null!;

    /// <summary>
    /// Ids of the friends picked for removal. Refresh drops those who are no longer friends.
    /// </summary>
    private readonly HashSet<string> markedForAction = [];
    private bool isRemoving_;

    private static Friends People => FriendController.People;
    /// <summary>The provider of the player's friends from elsewhere; empty for none. Servers that don't name it know only one.</summary>
    private static string Provider => FriendsSyncController.Instance.BannerModel.Provider is { Length: > 0 } provider ? provider
        : LoginAccountController.IsFacebookLoginBypassed() ? ""
        : LoginAccountProviders.Facebook;
    /// <summary>
    /// Removing wins over the toggles, which keep their state underneath: with Fb on and
    /// isRemoving_ set, this is TYPE_REMOVE. With no toggle on it falls back to TYPE_INGAME.
    /// </summary>
    private TabType Tab => isRemoving_ ? TabType.TYPE_REMOVE
        : RequestsBtn.IsOn ? TabType.TYPE_INBOX_REQUESTS
        : Fb.IsOn ? TabType.TYPE_FRIEND
        : TabType.TYPE_INGAME;

    protected override void OnCreated()
    {
        // The list is built anew at each call, so a change of tab needs no new callback. Requests
        // come from GetShownRequests, which also keeps those answered a moment ago.
        Page.FetchFriends = () => [new("", [.. Tab switch
        {
            TabType.TYPE_INBOX_REQUESTS => FriendRequestService.Instance.GetShownRequests(),
            // Friends from a linked account can't be removed.
            TabType.TYPE_REMOVE => People.getAllInGameFriends().OrderBy(friend => friend.Name, StringComparer.CurrentCultureIgnoreCase),
            var tab => Sorted(tab == TabType.TYPE_FRIEND ? People.getAllFbFriends() : People.getAllInGameFriends()),
        }])];
        Page.HasBanner = () => Tab == TabType.TYPE_FRIEND && SyncBanner.IsDue;
        Page.NobodyToken = () => Tab switch
        {
            TabType.TYPE_INBOX_REQUESTS => "FRIEND_REQUESTS_NONE",
            TabType.TYPE_FRIEND => "NO_FB_FRIENDS",
            _ => "FRIENDS_NONE",
        };
        Page.OnSearchClicked += () => TW.StatsController.CountV2("invite", 1, "button", "search", "challenge_friends");
        Page.SetupCard = (item, person) =>
        {
            var card = item.GetComponent<FriendsCard>()!;
            if (isRemoving_) card.ShowMarked(person, markedForAction.Contains(person.Pid), () => OnTogglePressed(person.Pid));
            else card.ShowPerson(person);
            // No profile handler is given while removing, when a press is meant to pick the
            // friend, nor where the server doesn't let requests be answered in the inbox.
            card.SetOnProfileViewClick(isRemoving_ || !FriendRequestService.Instance.CanRecieveFriendRequestInInbox() ? null : () => ShowProfile(person));
        };
        foreach (var tab in new[] { Fb, Duzu, RequestsBtn }) tab.Changed += OnTabChanged;
    }

    private void ShowProfile(InvitableFriend person) =>
        ActionShowPlayerProfile.Create(person.Pid, person.Name, person.SnAvatarId, $"{PROFILE_VIEW_SOURCES.FRIENDS_POPUP}_{Tab}").RunAction();

    /// <summary>Whether the player has linked the account, and with it friends from there.</summary>
    private static bool CanOpenFacebookTab() => LoginAccountController.Instance.IsProviderLinked(Provider);

    /// <summary>People in the order of the page: who plays at this moment comes first.</summary>
    private static IEnumerable<InvitableFriend> Sorted(IEnumerable<InvitableFriend> friends) =>
        friends.OrderByDescending(friend => StatusController.Instance.StatusOf(friend.Pid).status)
            .ThenBy(friend => friend.Name, StringComparer.CurrentCultureIgnoreCase);

    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("debug", 1, "friends_popup_open", "ios_tws", "success");
        Follow(FriendController.Instance.FriendsListChanged, Refresh);
        Follow(FriendRequestService.Instance.OnFriendRequestsUpdate, Refresh);
        Follow(StatusController.Instance.onFriendStatusUpdate, OnStatus);
        // Not awaited, so the popup opens with the friends known so far. The lists are followed
        // before this, so that a change told meanwhile reaches Refresh.
        Log.Watch(FriendController.Instance.Refresh());
        // Both toggles are shown or hidden before the opening tab is chosen, because that choice
        // reads ActiveSelf. New requests come first, then a linked account, then Duzu: with a
        // linked account and no new requests, Fb opens.
        Fb.Object.SetActive(Provider.Length > 0);
        RequestsBtn.Object.SetActive(FriendRequestService.Instance.CanRecieveFriendRequestInInbox());
        if (Fb.Object.ActiveSelf) Fb.Label!.Text = LoginAccountController.GetProviderDisplayName(Provider);
        (RequestsBtn.Object.ActiveSelf && FriendRequestService.Instance.HasNewFriendRequests() ? RequestsBtn
            : Fb.Object.ActiveSelf && CanOpenFacebookTab() ? Fb
            : Duzu).IsOn = true;
        // Ends a removal left over from the last opening, and opens and fills the page for the tab
        // just chosen.
        RemoveFriends(false);
        if (RequestsBtn.Object.ActiveSelf) Schedule(Page.TellOfProfiles, HintDelay);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        LoginAccountController.NullableInstance?.TryShowDeferredReconnect();
        FriendController.Instance.MarkSeen();
    }

    private void OnStatus(string pid, FriendStatus status) => Refresh();

    private void OnTabChanged(bool isOn)
    {
        // A toggle that goes off reports too; only the one that goes on does the work, so a switch
        // is handled once.
        if (!isOn || !IsRunning) return;
        SoundManager.Instance.PlayClickSound();
        CountTab();
        // Without a linked account, but with a reward for linking one, the player gets the offer
        // and is sent back to Duzu, whose own change opens the page. Without a reward the Fb page
        // opens all the same.
        if (Fb.IsOn && !CanOpenFacebookTab() && GetConnectedPopup.Reward != null)
        {
            ActionShowPopup.Create(POPUPS.GET_CONNECTED_POPUP, source: "lobby_friends_fb_friends_tab").RunAction();
            Duzu.IsOn = true;
            return;
        }
        Page.Open();
        Refresh();
        // Comes after Page.Open, since it counts the friends the page holds now.
        CountList();
    }

    private void CountList()
    {
        var count = Page.CurrentFriends.Count();
        // Requests aren't counted here. An Fb list of 0 is told as failed, whatever the reason it
        // is empty.
        if (Tab == TabType.TYPE_INGAME) TW.StatsController.CountV2("friend_list", count, "in_game_friends_populated", "friends_tab");
        else if (Tab == TabType.TYPE_FRIEND)
            TW.StatsController.CountV2("friend_list", count, count > 0 ? "friend_list_load_success" : "friend_list_load_failed");
    }

    private void CountTab()
    {
        if (Tab == TabType.TYPE_INBOX_REQUESTS)
        {
            TW.StatsController.CountV2("button", 1, "requests_tab", "", "friends_section");
            return;
        }
        // Any tab but TYPE_FRIEND counts as in-game from here on; requests have returned above.
        var isKnown = Tab == TabType.TYPE_FRIEND;
        TW.StatsController.CountV2("button", 1, "lobby_friends", isKnown ? "fb_friends" : "in_game_friends", isKnown ? "" : "invite_friends_lobby");
        TW.StatsController.CountV2("invite", 1, "button", isKnown ? "facebook" : "ingame", "invite_friends_lobby");
    }

    private void Refresh()
    {
        // Drops marks of people who have gone from the lists: of two marked friends, if one is
        // gone, one mark stays and the delete button still works; if both are gone, it goes off.
        markedForAction.IntersectWith(People.GetAllFriends().Select(friend => friend.Pid));
        // Each tells what waits behind it.
        fbNotifs.UpdateNum(Fb.IsOn ? 0 : People.GetOnlineFbFriendCount());
        duzuNotifs.UpdateNum(Duzu.IsOn ? 0 : People.GetOnlineGameFriendCount());
        reqNotifs.UpdateNum(RequestsBtn.IsOn ? 0 : FriendRequestService.Instance.GetNewFriendRequestCount());
        Deletebtn.Interactable = markedForAction.Count > 0;
        // A limit of 0 or less hides the count.
        DuzuFriendsCounts.Object.SetActive(FriendController.Instance.FriendsLimit > 0);
        DuzuFriendsCounts.UpdateTokenAndRefresh("FRIEND_LIMIT_COUNT",
            ("NUM", Utils.GetLocaleNumber(People.GetInAppFriendsCount())), ("MAX_NUM", Utils.GetLocaleNumber(FriendController.Instance.FriendsLimit)));
        PopupComponent.PopupName = Tab switch
        {
            TabType.TYPE_INGAME => "invite_friends_game",
            TabType.TYPE_INBOX_REQUESTS => "friends_request_tab",
            _ => "invite_friends_lobby",
        };
        Page.RenderSoon();
    }

    /// <summary>
    /// Removes nobody by itself: it switches the mode on or off. The flag has to be set before
    /// Page.Open and Refresh, because Tab reads it.
    /// </summary>
    private void RemoveFriends(bool isRemoving)
    {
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
        // Remove is false when the id wasn't marked, so the first press marks and the next one
        // unmarks. The event below reads the set after this change.
        if (!markedForAction.Remove(pid)) markedForAction.Add(pid);
        TW.StatsController.CountV2("invite", 1, "friend_remove", pid, People.GetSnuid(pid), markedForAction.Contains(pid) ? "selected" : "deselected");
        Refresh();
    }

    private void EditFrieds()
    {
        // Until the friends have loaded there is nothing to pick from, so the press is ignored.
        if (!FriendController.Instance.IsInitialized()) return;
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("invite", 1, "button", "edit_friends", $"{People.getAllInGameFriends().Count}");
        RemoveFriends(true);
    }

    private void OnInviteClicked()
    {
        // Counted before the offline check, so presses made offline are told as well.
        TW.StatsController.CountV2("button", 1, "lobby_crm", NetworkController.Instance.IsUserOffline() ? "offline" : "referral", "friends_popup");
        SoundManager.Instance.PlayClickSound();
        if (!Utils.CheckAndShowOfflinePopup()) ActionShowPopup.Create(POPUPS.REFERAL_POPUP).RunAction();
    }

    private void OnEnterCode() => ActionShowPopup.Create(POPUPS.SEND_FRIEND_REQUEST_POPUP).RunAction();

    private void CancelBtn()
    {
        // Leaves the mode first; otherwise Tab would still be TYPE_REMOVE when the toggle changes.
        // The player ends on Duzu, whichever tab was open before.
        RemoveFriends(false);
        Duzu.IsOn = true;
    }

    private async Task DeleteBtn(Button button)
    {
        SoundManager.Instance.PlayClickSound();
        // Sends a copy of the marks, because Refresh may change the set while the server is asked.
        var hasParted = await Utils.SpinUntil(button.Object, FriendController.Instance.RemoveFriends([.. markedForAction]));
        // After a failure the mode and the marks stay, so the player can try again. The popup may
        // have been closed during the wait, hence IsRunning.
        if (hasParted && IsRunning) CancelBtn();
    }
}
