/*
 * Fills one list page for two tabs, the player's friends and the requests of others, and redraws
 * it whenever something it shows changes. Creation hands the page callbacks, which look up the
 * chosen tab and the current friends at each call, so no list is kept here. Each opening follows
 * the events, picks a tab, and only then opens and draws the page. Closing notes the friends and
 * requests as seen.
 */
namespace Duzu;

/// <summary>The player's friends, with those first who can play; requests from others; and the player's own code.</summary>
public sealed class FriendPopupVariant3 : PopupBase, IPopupEnable, IPopupDisable
{
    private const float HintDelay = 1;

    [Bound] private FriendsFilterableListBase Page = null!;
    [Bound] private Toggle Yours = null!, Requests = null!;
    [Bound] private ReddotNotif RequestsBadge = null!;

    private static Friends People => FriendController.People;
    private static FriendRequestService Service => FriendRequestService.Instance;
    /// <summary>
    /// Built anew on each read, so it follows the current user.
    /// </summary>
    private static FriendsGroup Known => new("FRIENDS_KNOWN", People.GetUnportedFbFriends());

    protected override void OnCreated()
    {
        // On the friends tab, Known stands in only while the player has no friends. The groups
        // come out in rank order because GetCombinedFriends sorts by rank and grouping keeps the
        // order of first members; a rank that nobody has gives no group.
        Page.FetchFriends = () => Requests.IsOn ? [new("", Service.GetShownRequests()), Known] : People.GetTotalFriendsCount() > 0 ? GroupFriends() : [Known];
        Page.HasBanner = () => Yours.IsOn && SyncBanner.IsDue;
        Page.HasPromo = () => Yours.IsOn && ReferralFeaturePromo.IsDue;
        // Not every server gives players a code.
        Page.HasFoot = () => FriendCode.Shown.Length > 0;
        Page.NobodyToken = () => Requests.IsOn ? "FRIEND_REQUESTS_NONE" : "FRIENDS_NONE";
        Page.SetupCard = (card, person) => card.GetComponent<FriendsCard>()!.ShowPerson(person);
        Requests.Changed += OnTabChanged;
    }

    /// <summary>The friends in groups: those who can play at once, those in a game, and those who are away.</summary>
    internal static IEnumerable<FriendsGroup> GroupFriends() =>
        from friend in FriendController.GetCombinedFriends()
        group friend by FriendController.StatusRank(friend.OnlineStatus) into people
        select new FriendsGroup(people.Key switch { 0 => "FRIENDS_FREE", 1 => "FRIENDS_IN_GAME", _ => "FRIENDS_AWAY" }, [.. people]);

    public void OnPopupEnable()
    {
        Follow(FriendController.Instance.FriendsListChanged, Refresh);
        Follow(Service.OnFriendRequestsUpdate, Refresh);
        Follow(StatusController.Instance.onFriendStatusUpdate, OnStatus);
        Follow(FriendsSyncController.Instance.SyncStateChanged, Refresh);
        Follow(PromoController.Instance.ReferralEligibilityChanged, Refresh);
        // Not awaited: the page opens at once with the friends known so far.
        Log.Watch(FriendController.Instance.Refresh());
        // Whoever has been asked wants to answer.
        (Service.HasNewFriendRequests() ? Requests : Yours).IsOn = true;
        Page.Open();
        Refresh();
        Schedule(Page.TellOfProfiles, HintDelay);
        TW.StatsController.CountV2("popup", 1, "friends", "show", "friends_tab", FriendsSyncController.Instance.BannerModel.StateFamily,
            $"{People.GetTotalFriendsCount()}");
    }

    public void OnPopupDisable()
    {
        LoginAccountController.NullableInstance?.TryShowDeferredReconnect();
        CancelAll();
        // Done on closing, not on opening, so a friend who comes online while the list is open
        // counts as seen too.
        FriendController.Instance.MarkSeen();
        TW.StatsController.CountV2("popup", 1, "friends", "hide", "friends_tab", FriendsSyncController.NullableInstance?.BannerModel.StateFamily ?? "",
            $"{People.GetTotalFriendsCount()}");
    }

    /// <summary>
    /// The whole page is redrawn, whoever it was, since a new status can move a friend to another
    /// group.
    /// </summary>
    private void OnStatus(string pid, FriendStatus status) => Refresh();

    private void Refresh()
    {
        RequestsBadge.UpdateNum(Service.GetNewFriendRequestCount());
        Page.RenderSoon();
    }

    /// <summary>
    /// Runs when Requests goes off as well as on, so this one toggle covers both tabs.
    /// </summary>
    private void OnTabChanged(bool isOn)
    {
        SoundManager.Instance.PlayClickSound();
        if (IsRunning) Page.Open();
    }

    private void OnManageFriendsClicked()
    {
        Count("manage_friends_tap");
        // Goes by the list of requests, not by the count of new ones that the badge shows.
        ManageFriendsPopup.OpenAt(Service.GetFriendRequests().Count > 0 ? ManageTabType.Requests : ManageTabType.Remove, FriendsFilter.All);
    }

    private void OnInvite() => Go("referral_button_tap", POPUPS.REFERAL_POPUP);
    private void OnSearchByRefcodeClicked() => Go("add_friends", POPUPS.SEND_FRIEND_REQUEST_POPUP);

    private static void Count(string what)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "friends", what, "friends_screen");
    }

    private static void Go(string what, int popup)
    {
        Count(what);
        ActionShowPopup.Create(popup).RunAction();
    }
}
