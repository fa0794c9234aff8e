namespace Duzu;

/// <summary>A banner that helps to find the player's friends from a linked account who play here.</summary>
public sealed class SyncBanner : Component
{
    [Bound] private SceneObject RewardLayer = null!;
    [Bound] private Label Title = null!, RewardQTYText = null!;
    [Bound] private Picture RewardPicture = null!;
    [Bound] private Button SyncButton = null!;
    /// <summary>Where and why the banner asks for another sign-in; null while it doesn't.</summary>
    private (string Placement, string Reason)? seenAs_;

    private static FbSyncModel Sync => FriendsSyncController.Instance.BannerModel;

    /// <summary>Whether there is something to be done until friends are found.</summary>
    public static bool IsDue =>
        Sync is { Provider.Length: > 0, CurrentState: not FbSyncState.Hidden } || LoginAccountController.Instance.ShouldShowLinkedFacebookReconnectUi();

    /// <summary>What the banner asks for, by its name in statistics.</summary>
    internal static string State => LoginAccountController.Instance.ShouldShowLinkedFacebookReconnectUi() ? "lapsed" : Sync.StateFamily;

    protected override void OnCreated()
    {
        SyncButton.Clicked += OnCtaClicked;
        Follow(FriendsSyncController.Instance.SyncStateChanged, RefreshUI);
        RefreshUI();
    }

    /// <summary>The place where the player sees the banner, for statistics.</summary>
    private string ReconnectPlacement => Object.GetComponentInParent<PopupComponent>()?.PopupName switch
    {
        "friends_actions" when FriendsSyncController.IsFbFriendsPortOn() => LoginAccountController.FB_RECONNECT_PLACEMENT_FRIENDS_ACTIONS,
        "friends_actions" => LoginAccountController.FB_RECONNECT_PLACEMENT_INVITE_LAYER,
        "lucky_chest_friends" => LoginAccountController.FB_RECONNECT_PLACEMENT_LUCKY_KEYS,
        _ => LoginAccountController.FB_RECONNECT_PLACEMENT_FRIENDS_POPUP,
    };

    protected override void OnEnabled() => CountReconnect(LoginAccountController.Instance.ShouldShowLinkedFacebookReconnectUi());
    protected override void OnDisabled() => CountReconnect(false);

    private void CountReconnect(bool isSeen)
    {
        if (isSeen == seenAs_ is not null) return;
        var (placement, reason) = seenAs_ ?? (ReconnectPlacement, LoginAccountController.Instance.GetFacebookReconnectReason());
        seenAs_ = isSeen ? (placement, reason) : null;
        LoginAccountController.TrackFacebookReconnectStats(isSeen ? "show" : "hide", placement, reason);
        if (!isSeen) LoginAccountController.TrackFacebookReconnectButtonStats("close", placement, reason);
    }

    private void OnCtaClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "friends", "sync_cta", "friends_tab", Sync.StateFamily);
        if (!LoginAccountController.Instance.ShouldShowLinkedFacebookReconnectUi()) FriendsSyncController.ShowSyncRewardPopup();
        else ActionShowLinkedFacebookSyncPopup.Create(ReconnectPlacement).RunAction();
    }

    private void RefreshUI()
    {
        // Who signed in long ago has made friends since. That pays nothing.
        var isLapsed = LoginAccountController.Instance.ShouldShowLinkedFacebookReconnectUi();
        var reward = isLapsed ? null : Sync.Reward;
        CountReconnect(isLapsed && Object.IsActive);
        Title.UpdateTokenAndRefresh(isLapsed ? "SYNC_BANNER_RECONNECT_TITLE" : "SYNC_BANNER_NOT_CONNECTED_TITLE");
        SyncButton.Label!.UpdateTokenAndRefresh(isLapsed ? "RECONNECT_FB_BUTTON" : "FRIEND_FIND");
        RewardLayer.SetActive(reward != null);
        if (reward == null) return;
        var seen = RewardRendererHelper.GetRenderValues(reward);
        (RewardQTYText.Text, RewardPicture.Art) = ("+" + seen.Text, seen.Art);
    }
}
