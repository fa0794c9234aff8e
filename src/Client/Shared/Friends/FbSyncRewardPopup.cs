/*
 * Draws the sync offer from the controller's BannerModel and redraws it when the sync state
 * changes. Pressing the button runs SetSync, and only its success shows the toast and closes the
 * popup.
 */
namespace Duzu;

/// <summary>
/// Offers to find the player's friends from a linked account who play here. It says what the player has to do for that, and which reward the first time
/// brings.
/// </summary>
public sealed class FbSyncRewardPopup : PopupBase, IPopupEnable
{
    [Bound] private Label Explanation = null!, RewardQTYText = null!;
    [Bound] private SceneObject Reward = null!;
    [Bound] private Picture RewardPicture = null!;
    [Bound] private Button ActionButton = null!;

    private static FriendsSyncController Controller => FriendsSyncController.Instance;
    /// <summary>
    /// Read through the controller at each use, so the popup keeps no model of its own that could
    /// fall behind.
    /// </summary>
    private static FbSyncModel Sync => Controller.BannerModel;

    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("popup", 1, "auth", "show", "friend_sync", Sync.StateFamily);
        Follow(Controller.SyncStateChanged, Refresh);
        Refresh();
    }

    private void Refresh()
    {
        var (reward, named) = (Sync.Reward, LoginAccountController.Named(Sync.Provider));
        Explanation.UpdateTokenAndRefresh("FRIEND_SYNC_TEXT", named);
        // In ConnectedNeedsSync only the sync is left to do, so the button offers to claim; in
        // other states it asks to sign in with the provider.
        ActionButton.Label!.UpdateTokenAndRefresh(Sync.CurrentState == FbSyncState.ConnectedNeedsSync ? "SYNC_CLAIM_TOKEN" : "SIGN_IN_WITH", named);
        Reward.SetActive(reward != null);
        // Without a reward its object is already hidden, and there is nothing to render.
        if (reward == null) return;
        var seen = RewardRendererHelper.GetRenderValues(reward);
        (RewardQTYText.Text, RewardPicture.Art) = (seen.Text, seen.Art);
    }

    private async Task OnCollectClicked(Button button)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "friends", "sync_cta", "friends_tab", Sync.StateFamily);
        // On false the popup stays open, so the player can try again.
        if (!await Controller.SetSync(true, button, Reward.Frame)) return;
        Toast.Show("FRIEND_SYNC_DONE", LoginAccountController.Named(Sync.Provider));
        Hide();
    }
}
