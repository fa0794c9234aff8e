namespace Duzu;

/// <summary>Leads to those of the player's friends elsewhere who play here.</summary>
public sealed class SyncBanner : Component
{
    [Bound] private SceneObject RewardLayer = null!;
    [Bound] private Label Title = null!, RewardQTYText = null!;
    [Bound] private Picture RewardPicture = null!;
    [Bound] private Button SyncButton = null!;

    private static FbSyncModel Sync => FriendsSyncController.Instance.BannerModel;

    /// <summary>There is something to be done until they are found.</summary>
    public static bool IsDue =>
        Sync is { Provider.Length: > 0, CurrentState: not FbSyncState.Hidden } || LoginAccountController.Instance.ShouldShowLinkedFacebookReconnectUi();

    protected override void OnCreated()
    {
        SyncButton.Clicked += OnCtaClicked;
        Follow(FriendsSyncController.Instance.SyncStateChanged, RefreshUI);
        RefreshUI();
    }

    /// <summary>Where the player has met it.</summary>
    private string ReconnectPlacement =>
        Object.GetComponentInParent<PopupComponent>()?.PopupName == "friends_actions"
            ? LoginAccountController.FB_RECONNECT_PLACEMENT_FRIENDS_ACTIONS
            : LoginAccountController.FB_RECONNECT_PLACEMENT_FRIENDS_POPUP;

    private void OnCtaClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "friends", "sync_cta", "friends_tab", Sync.StateFamily);
        if (!LoginAccountController.Instance.ShouldShowLinkedFacebookReconnectUi()) FriendsSyncController.ShowSyncRewardPopup();
        else ActionShowLinkedFacebookSyncPopup.Create(ReconnectPlacement).RunAction();
    }

    private void RefreshUI()
    {
        var reward = Sync.Reward;
        // Who signed in long ago has made friends since.
        var isLapsed = LoginAccountController.Instance.ShouldShowLinkedFacebookReconnectUi();
        Title.UpdateTokenAndRefresh(isLapsed ? "SYNC_BANNER_RECONNECT_TITLE" : "SYNC_BANNER_NOT_CONNECTED_TITLE");
        SyncButton.Label!.UpdateTokenAndRefresh(isLapsed ? "RECONNECT_FB_BUTTON" : "FRIEND_FIND");
        RewardLayer.SetActive(reward != null);
        if (reward == null) return;
        var seen = RewardRendererHelper.GetRenderValues(reward);
        (RewardQTYText.Text, RewardPicture.Art) = ("+" + seen.Text, seen.Art);
    }
}
