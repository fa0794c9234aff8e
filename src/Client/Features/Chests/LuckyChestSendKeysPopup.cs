/*
 * Lists the player's friends so that a key can be sent to one of them, or at once to all whose
 * cooldown is over. OnCreated gives the list its callbacks; OnPopupEnable ties it to changes of
 * friends and keys, opens it and counts the friends. Such changes lead to Refresh, which sets the
 * button for all and has the list drawn again.
 */
namespace Duzu;

/// <summary>Sends a key to every friend, once a day.</summary>
public sealed class LuckyChestSendKeysPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private FriendsFilterableListBase Page = null!;
    [Bound] private Button SendAllButton = null!;

    private static ViralController Keys => ViralController.Instance;

    private static InvitableFriend[] Waiting => [.. FriendController.People.GetAllFriends().Where(ViralController.HasViralSendCooldownExpired)];

    protected override void OnCreated()
    {
        // True sorts after false, so the descending order puts friends who can get a key first;
        // within both groups the name decides.
        Page.FetchFriends = () => [new("",
            [.. FriendController.People.GetAllFriends().OrderByDescending(ViralController.HasViralSendCooldownExpired).ThenBy(friend => friend.Name)])];
        Page.SetupCard = (card, friend) => card.GetComponent<FriendsCard>()!.ShowKey(friend, !ViralController.HasViralSendCooldownExpired(friend),
            () => SendViralKey(friend));
        Page.HasBanner = () => LoginAccountController.Instance.ShouldShowLinkedFacebookReconnectUi();
        Page.NobodyToken = () => "LUCKY_NO_FRIENDS";
        Page.Searched = name => TW.StatsController.CountV2("debug", Page.CurrentFriends.Count(), "search_friend", name);
    }

    public void OnPopupEnable()
    {
        LoginAccountController.Instance.MarkReconnectDeferredIfNeeded();
        Follow(FriendController.Instance.FriendsListChanged, Refresh);
        Follow(Keys.KeysChanged, Refresh);
        Log.Watch(FriendController.Instance.Refresh());
        Page.Open();
        Refresh();
        TriggerlistPopulatedStats(FriendController.People.GetAllFriends());
    }

    private static void TriggerlistPopulatedStats(IReadOnlyCollection<InvitableFriend> friends)
    {
        // A friend with a Snuid counts as social, the rest as in-game: 10 friends, 4 of them with
        // one, are reported as 6 and 4.
        var social = friends.Count(friend => friend.Snuid.Length > 0);
        TW.StatsController.CountV2("friend_list", friends.Count - social, "in_game_friends_populated", "tk_tab");
        TW.StatsController.CountV2("friend_list", social, "fb_friends_populated", "tk_tab");
        if (friends.Count > 0) TW.StatsController.CountV2("fb_request_send", friends.Count, "luck_chest");
        else TW.StatsController.CountV2("fb_request_send", 0, "friend_count", "fbNonAppFrnd", "LCard");
    }

    public void OnPopupDisable()
    {
        LoginAccountController.NullableInstance?.TryShowDeferredReconnect();
    }

    private void Refresh()
    {
        // While the spinner is on, the button is left alone; OnSendAll calls Refresh once the
        // sending has ended.
        if (!Utils.IsBusy(SendAllButton.Object)) SendAllButton.Interactable = Waiting.Length > 0;
        Page.RenderSoon();
    }

    private static Task SendViralKey(InvitableFriend friend)
    {
        TW.StatsController.CountV2("chest", 1, "popup_send", ViralController.GetViralUserId(friend),
            NetworkController.Instance.IsUserOffline() ? "user_offline" : "user_online");
        return Keys.SendViral(friend);
    }

    private async Task OnSendAll()
    {
        SoundManager.Instance.PlayClickSound();
        // The finally block runs after a failed sending too, and the error still goes on to the
        // caller.
        try { await Utils.SpinUntil(SendAllButton.Object, Keys.SendViral(Waiting)); }
        finally { if (IsRunning) Refresh(); }
    }
}
