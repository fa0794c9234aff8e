/*
 * Invites the player to find friends through a linked account, or to reconnect an account whose
 * link needs it. That one condition chooses the texts in RefreshUI and the popup in OnCtaClicked.
 * The banner redraws on each change LoginAccountController reports, from creation until
 * destruction. It doesn't hide itself: IsDue tells others whether it is wanted.
 */
namespace Duzu;

/// <summary>Leads to those of the player's friends elsewhere who play here.</summary>
public sealed class SyncBanner : Component
{
    [Bound] private SceneObject Reward = null!;
    [Bound] private Label Title = null!, Amount = null!;
    [Bound] private Picture RewardPicture = null!;
    [Bound] private Button SyncButton = null!;

    /// <summary>There is something to be done until they are found.</summary>
    public static bool IsDue => LoginAccountController.Instance.FriendSync is { provider.Length: > 0, state: not FbSyncState.Hidden } || LoginAccountController.Instance.ShouldShowLinkedFacebookReconnectUi();

    protected override void OnCreated()
    {
        SyncButton.Clicked += OnCtaClicked;
        LoginAccountController.Instance.Changed += RefreshUI;
        // The event tells only of later changes, so the first drawing is done by hand.
        RefreshUI();
    }

    protected override void OnDestroyed()
    {
        if (LoginAccountController.NullableInstance is { } accounts) accounts.Changed -= RefreshUI;
    }

    private static void OnCtaClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "friends", "sync_cta", "friends_tab", $"{LoginAccountController.Instance.FriendSync.state}");
        // Asked at the press and not remembered from the last drawing, so the popup fits the
        // account's present state.
        if (LoginAccountController.Instance.ShouldShowLinkedFacebookReconnectUi()) Show(POPUPS.FACEBOOK_RECONNECT_POPUP);
        else Show(POPUPS.FRIENDS_SYNC_POPUP);
    }

    private static void Show(int popup)
    {
        // The check shows its own popup when offline and returns true, and then nothing else
        // opens.
        if (!Utils.CheckAndShowOfflinePopup()) ActionShowPopup.Create(popup, source: "friendspopup").RunAction();
    }

    private void RefreshUI()
    {
        var reward = LoginAccountController.Instance.FriendSyncReward;
        // Who signed in long ago has made friends since.
        var isLapsed = LoginAccountController.Instance.ShouldShowLinkedFacebookReconnectUi();
        Title.UpdateTokenAndRefresh(isLapsed ? "FRIENDS_FIND_AGAIN" : "FRIENDS_FIND_KNOWN");
        SyncButton.Label!.UpdateTokenAndRefresh(isLapsed ? "FRIENDS_REFRESH" : "FRIEND_FIND");
        Reward.SetActive(reward != null);
        // Amount and picture keep their old values, which don't show while Reward is hidden.
        if (reward == null) return;
        var seen = RewardRendererHelper.GetRenderValues(reward);
        (Amount.Text, RewardPicture.Art) = ("+" + seen.Text, seen.Art);
    }
}
