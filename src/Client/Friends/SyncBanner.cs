/*
 * Shows a friend sync banner with its reward and opens the sync popup on a click. RefreshUI runs
 * once on creation and again on each Changed of LoginAccountController, so the reward shown
 * follows that controller.
 */
namespace Duzu;

/// <summary>Leads to those of the player's friends elsewhere who play here.</summary>
public sealed class SyncBanner : Component
{
    [Bound] private SceneObject Reward = null!;
    [Bound] private Label Amount = null!;
    [Bound] private Picture RewardPicture = null!;
    [Bound] private Button SyncButton = null!;

    protected override void OnCreated()
    {
        SyncButton.Clicked += OnCtaClicked;
        LoginAccountController.Instance.Changed += RefreshUI;
        RefreshUI();
    }

    protected override void OnDestroyed()
    {
        // The controller may be gone by now; if it is there, the handler has to come off, or
        // Changed would still reach a destroyed banner.
        if (LoginAccountController.NullableInstance is { } accounts) accounts.Changed -= RefreshUI;
    }

    private static void OnCtaClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "friends", "sync_cta", "friends_tab", $"{LoginAccountController.Instance.FriendSync.state}");
        if (!Utils.CheckAndShowOfflinePopup()) ActionShowPopup.Create(POPUPS.FRIENDS_SYNC_POPUP).RunAction();
    }

    private void RefreshUI()
    {
        var reward = LoginAccountController.Instance.FriendSyncReward;
        Reward.SetActive(reward != null);
        // Without a reward only Reward is hidden; the button keeps working.
        if (reward == null) return;
        var seen = RewardRendererHelper.GetRenderValues(reward);
        (Amount.Text, RewardPicture.Art) = ("+" + seen.Text, seen.Art);
    }
}
