/*
 * Runs three tabs over one shared list. OnCreated gives the list callbacks that look at the
 * selected tab each time they run, so after a switch the list only has to be opened again. OpenAt
 * leaves the wanted tab on the popup, and OnPopupEnable uses it up, follows the friends and the
 * requests, and draws; their news comes back through Render. Taps in the cards lead to the options
 * menu or to FriendController, which does the removing, blocking and unblocking.
 */
using System.Collections;

namespace Duzu;

public enum ManageTabType { Requests, Remove, Blocklist }

/// <summary>Lists friend requests, the friends whom the player can remove or block, and the players whom they have blocked.</summary>
public sealed class ManageFriendsPopup : PopupBase, IPopupEnable
{
    [Bound] private FriendsFilterableListBase Page = null!;
    [Bound] private Toggle requestsTabButton = null!, removeTabButton = null!, blocklistTabButton = null!;
    [Bound] private ReddotNotif RequestsBadge = null!;
    [Bound] private Label tkFriends = null!, fbFriends = null!, blockFriends = null!;
    [Bound] private FriendOptionsPopover optionsPopover = null!;

    /// <summary>
    /// Where OpenAt wants the popup to open; null lets OnPopupEnable choose. One opening uses it
    /// up, so the next isn't sent to the same tab.
    /// </summary>
    private (ManageTabType Tab, FriendsFilter Filter)? routed_;

    private static FriendController Controller => FriendController.Instance;
    private static FriendRequestService Service => FriendRequestService.Instance;

    /// <summary>
    /// Worked out from the toggles, so there is no second record to keep in step. Remove is also
    /// the answer while none of them is on.
    /// </summary>
    private ManageTabType Tab => requestsTabButton.IsOn ? ManageTabType.Requests : blocklistTabButton.IsOn ? ManageTabType.Blocklist : ManageTabType.Remove;

    /// <summary>Opens the popup at a tab; by itself it opens where something waits.</summary>
    public static void OpenAt(ManageTabType tab, FriendsFilter removeFilter) =>
        PopupController.Instance.CreateAndGetPopupAsync(POPUPS.MANAGE_FRIENDS_POPUP, popup =>
        {
            // Set before the popup is shown, so that the choice is there when OnPopupEnable reads
            // it.
            if (popup?.GetComponent<ManageFriendsPopup>() is { } friends) friends.routed_ = (tab, removeFilter);
            PopupController.Instance.ShowPopup(popup);
        });

    protected override void OnCreated()
    {
        // Gives a single group with an empty heading. Only blocked players are sorted here; the
        // others keep the order in which they are handed over.
        Page.FetchFriends = () => [new("", Tab switch
        {
            ManageTabType.Requests => Service.GetShownRequests(),
            ManageTabType.Blocklist => ByName(FriendController.People.GetBlockedFriendsForDisplay()),
            _ => FriendController.GetCombinedFriends(),
        })];
        Page.NobodyToken = () => Tab switch
        {
            ManageTabType.Requests => "FRIEND_REQUESTS_NONE",
            ManageTabType.Blocklist => "BLOCKED_NONE",
            _ => "FRIENDS_NONE"
        };
        Page.CardPrefab = () => Tab switch
        {
            ManageTabType.Requests => "Widgets/FriendsCard",
            ManageTabType.Blocklist => "Widgets/ManageFriendsBlockCard",
            _ => "Widgets/ManageFriendsRemoveCard",
        };
        // Relies on CardPrefab having chosen the view for the same tab: a view without the
        // expected component would fail here on null. A new tab needs its own case in both.
        Page.SetupCard = (card, person) =>
        {
            if (Tab == ManageTabType.Remove) card.GetComponent<ManageFriendsRemoveCard>()!.SetupRemoveCard(person, OnOptionsTapped);
            else if (Tab == ManageTabType.Blocklist) card.GetComponent<ManageFriendsBlockCard>()!.SetupBlockCard(person, OnUnblockFriend);
            else card.GetComponent<FriendsCard>()!.ShowPerson(person);
        };
        // A switch can change two toggles, and both report to the same handler; SwitchTab passes
        // over the one that goes off.
        foreach (var tab in new[] { requestsTabButton, removeTabButton, blocklistTabButton }) tab.Changed += SwitchTab;
        Page.OnListRendered += () => StartRoutine(KeepOptions());
        Page.OnScrolled += optionsPopover.Hide;
        optionsPopover.ViewProfileRequested += OnViewProfile;
        optionsPopover.RemoveRequested += OnRemoveFriend;
        optionsPopover.MenuDismissed += pid => CountButton("close", pid);
    }

    /// <summary>Keeps the menu at its friend's card, and closes it when that is no longer there.</summary>
    private IEnumerator KeepOptions()
    {
        // Then the cards have their places.
        yield return Wait.EndOfFrame;
        // Looks for the first card that has an anchor for the menu's friend. When none has,
        // because the friend is gone or the tab shows other cards, the menu is hidden.
        var anchors = Page.Object.GetComponentsInChildren<ManageFriendsRemoveCard>().Select(card => card.AnchorFor(optionsPopover.ActivePid));
        if (anchors.FirstOrDefault(anchor => anchor != null) is { } place) optionsPopover.HangAt(place);
        else optionsPopover.Hide();
    }

    private void OnOptionsTapped(string pid, Frame anchor, bool isBlockAction)
    {
        CountButton("triple_dot", pid);
        optionsPopover.ToggleFor(pid, anchor, isBlockAction);
    }

    private void OnViewProfile(string pid)
    {
        // The friend may have left the list while the menu was open; then the tap is neither
        // counted nor followed.
        if (FriendController.People.getFriendByPid(pid) is not { } friend) return;
        CountButton("view_profile_Tap", pid);
        ActionShowPlayerProfile.Create(pid, friend.Name, friend.SnAvatarId, PROFILE_VIEW_SOURCES.FRIENDS_POPUP_REMOVE).RunAction();
    }

    private static void OnRemoveFriend(string pid)
    {
        // The friend is looked up first, so the connection is only checked for somebody who is
        // still there. The tap is counted after both checks.
        if (FriendController.People.getFriendByPid(pid) is not { } friend || !NetworkController.Instance.CheckForOnlineAndShowPopup("friend_remove")) return;
        CountButton("remove_friend_tap", pid);
        Controller.RemoveOrBlockFriend(friend);
    }

    private static async Task OnUnblockFriend(string pid)
    {
        // Counted before the connection is checked, so tries without one are in the statistics,
        // too. With 12 friends from the linked account and 30 from the game, the detail for pid 7
        // is "7_12_30".
        TW.StatsController.CountV2("button", 1, "friends", "unblock", "manage_friends_blocklist",
            $"{pid}_{FriendController.People.GetVisibleFbFriendsCount()}_{FriendController.People.GetInAppFriendsCount()}");
        if (!NetworkController.Instance.CheckForOnlineAndShowPopup("friend_unblock")) return;
        await Controller.UnblockFriend(pid);
    }

    private static void CountButton(string what, string pid) =>
        TW.StatsController.CountV2("button", 1, "friends", what, "manage_friends_remove", FriendLabel(pid));

    /// <summary>
    /// Pid 7 gives "7_fb_synced" for a friend from the linked account, otherwise "7_duzu".
    /// </summary>
    private static string FriendLabel(string pid) => pid + (FriendController.People.IsFbFriendForPid(pid) ? "_fb_synced" : "_duzu");

    /// <summary>
    /// Ignores case and follows the player's language, so "anna" comes before "Bert"; a plain
    /// comparison of characters would put all capitals first.
    /// </summary>
    private static InvitableFriend[] ByName(IEnumerable<InvitableFriend> people) =>
        [.. people.OrderBy(person => person.Name, StringComparer.CurrentCultureIgnoreCase)];

    private void SwitchTab(bool isOn)
    {
        if (!isOn || !IsRunning) return;
        SoundManager.Instance.PlayClickSound();
        UpdateCountLabels();
        Page.Open();
        if (Tab == ManageTabType.Requests) Service.MarkFriendRequestsSeen();
    }

    public void OnPopupEnable()
    {
        Follow(Controller.FriendsListChanged, Render);
        Follow(Service.OnFriendRequestsUpdate, Render);
        // Without a route, 3 waiting requests open Requests, and none opens Remove, both
        // unfiltered.
        var (tab, filter) = routed_ ?? (Service.GetFriendRequests().Count > 0 ? ManageTabType.Requests : ManageTabType.Remove, FriendsFilter.All);
        routed_ = null;
        optionsPopover.Hide();
        (tab switch { ManageTabType.Requests => requestsTabButton, ManageTabType.Blocklist => blocklistTabButton, _ => removeTabButton }).IsOn = true;
        // Has to come after the toggle is set: the list's callbacks read Tab to choose people and
        // cards.
        Page.Open(filter);
        Render();
        // Names what waits, not the tab that was opened: a route to the blocklist still counts as
        // "requests" while there are any.
        var waits = Service.GetFriendRequests().Count > 0 ? "requests" : FriendController.People.HasBlockedAnybody ? "blocklist" : "remove";
        TW.StatsController.CountV2("popup", 1, "friends", "show", "manage_friends_" + waits, "",
            $"{FriendController.People.GetVisibleFbFriendsCount()}_{FriendController.People.GetInAppFriendsCount()}");
    }

    /// <summary>
    /// Reads everything afresh from the services, so it serves for any news about friends or
    /// requests. The tab stays as it is.
    /// </summary>
    private void Render()
    {
        UpdateRequestsCount(Service.GetFriendRequests().Count);
        UpdateCountLabels();
        Page.RenderSoon();
    }

    private void UpdateRequestsCount(int count) => RequestsBadge.UpdateNum(count);

    private void UpdateCountLabels()
    {
        // The text sets the friends against the limit, as 30 of 200, so without a limit above 0
        // the label is hidden. All three texts are updated below, even those of hidden labels.
        tkFriends.Object.SetActive(Tab != ManageTabType.Blocklist && Controller.FriendsLimit > 0);
        blockFriends.Object.SetActive(Tab == ManageTabType.Blocklist);
        fbFriends.Object.SetActive(Tab != ManageTabType.Blocklist && LoginAccountController.Instance.IsProviderLinked(LoginAccountProviders.Facebook));
        fbFriends.UpdateTokenAndRefresh("FRIENDS_FROM_ACCOUNT",
            ("NAME", LoginAccountController.GetProviderDisplayName(LoginAccountProviders.Facebook)),
            ("NUM", Utils.GetLocaleNumber(FriendController.People.GetVisibleFbFriendsCount())));
        blockFriends.UpdateTokenAndRefresh("SOCIAL_BLOCKED_COUNT", ("COUNT", Utils.GetLocaleNumber(FriendController.People.GetBlockedFriendPids().Count)));
        tkFriends.UpdateTokenAndRefresh("FRIEND_LIMIT_COUNT",
            ("NUM", Utils.GetLocaleNumber(FriendController.People.GetInAppFriendsCount())), ("MAX_NUM", Utils.GetLocaleNumber(Controller.FriendsLimit)));
    }
}
