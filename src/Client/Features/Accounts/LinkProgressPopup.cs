/*
 * Builds one row for each provider whenever the popup opens, and shows the friend sync switch
 * beside them. The rows and the switch hold no state of their own: Refresh reads it from
 * LoginAccountController and FriendsSyncController. It runs on opening and at each
 * SyncStateChanged, to which the popup listens only between OnPopupEnable and OnPopupDisable.
 */
namespace Duzu;

/// <summary>The accounts by which the player is found again on any device, and what linking another one brings.</summary>
public sealed class LinkProgressPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private SceneObject Rows = null!;
    [Bound] private ProviderToggleRow Row = null!;
    [Bound] private SceneObject EarlierGame = null!;
    [Bound] private Button FriendSync = null!;
    [Bound] private Toggle FriendSyncSwitch = null!;
    private readonly List<ProviderToggleRow> rows_ = [];

    public void OnPopupEnable()
    {
        EarlierGame.SetActive(SnapUserMigrationController.Instance.shouldShowPortButton());
        foreach (var row in rows_) row.Object.Destroy();
        rows_.Clear();
        rows_.AddRange(LoginAccountController.GetProviderOrder().Select(provider =>
        {
            var row = Views.Copy(Row, Rows);
            row.Init(provider);
            return row;
        }));
        FriendsSyncController.Instance.SyncStateChanged += Refresh;
        Refresh();
    }

    public void OnPopupDisable()
    {
        // Without this a closed popup would go on refreshing, and the next opening would add a
        // second handler.
        if (FriendsSyncController.NullableInstance is { } sync) sync.SyncStateChanged -= Refresh;
    }

    private void OnEarlierGame()
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowPopup.Create(POPUPS.SNAP_PORT_DETAILS_POPUP).RunAction();
    }

    private void OnLogout()
    {
        SoundManager.Instance.PlayClickSound();
        LoginAccountController.Instance.RequestLogout();
    }

    private void Refresh()
    {
        foreach (var row in rows_) row.Refresh();
        var sync = FriendsSyncController.Instance.BannerModel;
        FriendSync.Object.SetActive(LoginAccountController.Instance.IsProviderLinked(sync.Provider));
        FriendSyncSwitch.SetSilently(sync.IsSyncOn);
    }

    private Task OnFriendSync(Button button)
    {
        SoundManager.Instance.PlayClickSound();
        // IsOn is still the state before the tap, so the count names the state asked for: a switch
        // that is on reports "off", and SetSync gets false.
        TW.StatsController.CountV2("button", 1, "settings_friend_sync", FriendSyncSwitch.IsOn ? "off" : "on");
        return FriendsSyncController.Instance.SetSync(!FriendSyncSwitch.IsOn, button, FriendSyncSwitch.Frame);
    }
}
