/*
 * One list serves three tabs. OnCreated gives Page the functions that choose the people, the text
 * for an empty list and the look of a card, all by the current Tab, so Page must be opened or
 * rendered again when the tab or the data changes. OpenAt leaves its target in routed_ for
 * OnPopupEnable to use. While the popup is enabled, changes in friends or requests come in through
 * Refresh.
 */
namespace Duzu;

public enum ManageTabType { Requests, Remove, Blocklist }

/// <summary>Who would like to be a friend, whom the player can leave or block, and whom they have blocked.</summary>
public sealed class ManageFriendsPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private FriendsFilterableListBase Page = null!;
    [Bound] private Toggle RequestsTab = null!, RemoveTab = null!, BlocklistTab = null!;
    [Bound] private ReddotNotif RequestsBadge = null!;
    [Bound] private Label Count = null!;

    /// <summary>
    /// Null unless OpenAt has set it, which it does before showing the popup. OnPopupEnable clears
    /// it, or the next plain opening would land on the old target.
    /// </summary>
    private (ManageTabType Tab, FriendsFilter Filter)? routed_;

    private static FriendController Controller => FriendController.Instance;
    private static FriendRequestService Service => FriendRequestService.Instance;

    /// <summary>
    /// Read from the toggles, so there is no second state to keep in step; Remove is what is left
    /// when neither of the others is on.
    /// </summary>
    private ManageTabType Tab => RequestsTab.IsOn ? ManageTabType.Requests : BlocklistTab.IsOn ? ManageTabType.Blocklist : ManageTabType.Remove;

    /// <summary>By itself it opens where something waits.</summary>
    public static void OpenAt(ManageTabType tab, FriendsFilter removeFilter) => PopupController.Instance.CreateAndGetPopupAsync(POPUPS.MANAGE_FRIENDS_POPUP, popup =>
    {
        if (popup?.GetComponent<ManageFriendsPopup>() is { } friends) friends.routed_ = (tab, removeFilter);
        PopupController.Instance.ShowPopup(popup);
    });

    protected override void OnCreated()
    {
        // A single group with an empty heading. Friends and blocked people are sorted by name,
        // while requests keep the order the service gives them.
        Page.Groups = () => [new("", Tab switch
        {
            ManageTabType.Requests => Service.GetFriendRequests(),
            ManageTabType.Blocklist => ByName(FriendController.People.GetBlockedFriendsForDisplay()),
            _ => ByName(FriendController.People.GetAllFriends()),
        })];
        Page.NobodyToken = () => Tab switch { ManageTabType.Requests => "FRIEND_REQUESTS_NONE", ManageTabType.Blocklist => "BLOCKED_NONE", _ => "FRIENDS_NONE" };
        Page.Show = (card, person) =>
        {
            // Only here does a card offer both partings; on the other tabs ShowPerson picks the
            // deeds by state, such as Unblock for somebody blocked.
            if (Tab == ManageTabType.Remove)
                card.Show(person, FriendsCard.LevelOf(person), null, ("Remove", FriendsCard.At(() => Controller.AskToRemove(person.Pid, person.Name))), ("Block", FriendsCard.At(() => Controller.AskToBlock(person.Pid, person.Name))));
            else card.ShowPerson(person);
        };
        foreach (var tab in new[] { RequestsTab, RemoveTab, BlocklistTab }) tab.Changed += OnTabSelect;
    }

    private static InvitableFriend[] ByName(IEnumerable<InvitableFriend> people) => [.. people.OrderBy(person => person.Name, StringComparer.CurrentCultureIgnoreCase)];

    private void OnTabSelect(bool isOn)
    {
        // The tab being left reports too, with isOn false; only the chosen one may act, or each
        // switch would count twice.
        if (!isOn || !IsRunning) return;
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        Page.Open();
        if (Tab == ManageTabType.Requests) Service.MarkFriendRequestsSeen();
    }

    public void OnPopupEnable()
    {
        Controller.FriendsListChanged += Refresh;
        Service.OnFriendRequestsUpdate += Refresh;
        // Unrouted, two waiting requests give Requests and none gives Remove, both with the filter
        // All.
        var (tab, filter) = routed_ ?? (Service.GetFriendRequests().Count > 0 ? ManageTabType.Requests : ManageTabType.Remove, FriendsFilter.All);
        routed_ = null;
        (tab switch { ManageTabType.Requests => RequestsTab, ManageTabType.Blocklist => BlocklistTab, _ => RemoveTab }).IsOn = true;
        // Has to follow the toggle above, because the functions given to Page read Tab.
        Page.Open(filter);
        Refresh();
        TW.StatsController.CountV2("popup", 1, "friends", "show", $"manage_friends_{tab}".ToLowerInvariant());
    }

    public void OnPopupDisable()
    {
        if (FriendController.NullableInstance is { } friends) friends.FriendsListChanged -= Refresh;
        if (FriendRequestService.NullableInstance is { } requests) requests.OnFriendRequestsUpdate -= Refresh;
    }

    private void Refresh()
    {
        RequestsBadge.UpdateNum(Service.GetFriendRequests().Count);
        Count.UpdateTokenAndRefresh("FRIEND_LIMIT_COUNT", new Dictionary<string, string> { ["NUM"] = Utils.GetLocaleNumber(FriendController.People.GetInAppFriendsCount()), ["MAX_NUM"] = Utils.GetLocaleNumber(Controller.FriendsLimit) });
        Page.RenderSoon();
    }
}
