/*
 * Lists the offered providers with their link state and rewards, and starts linking, unlinking,
 * signing out and friend sync. Refresh draws the rows from LoginAccountController and the sync
 * switch from FriendsSyncController; it runs on opening and at each change of the sync state.
 * Presses are handed to those controllers, which do the work.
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
    /// <summary>
    /// One row for each provider id, so that Refresh updates rows in place instead of adding
    /// copies.
    /// </summary>
    private readonly Dictionary<string, ProviderToggleRow> providerRowMap = [];

    protected override void OnCreated() => PopupComponent.AddCloseListener(() => Count("button", "close"));

    public void OnPopupEnable()
    {
        Count("popup", "show");
        EarlierGame.SetActive(SnapUserMigrationController.Instance.shouldShowPortButton());
        // Rows are built anew at each opening, so they follow the provider order of that moment.
        foreach (var row in providerRowMap.Values) row.Object.Destroy();
        providerRowMap.Clear();
        Follow(FriendsSyncController.Instance.SyncStateChanged, Refresh);
        Refresh();
    }

    /// <summary>Counts what happens in the popup, with the linked providers, and the rewards that linking the others would bring.</summary>
    private static void Count(string what, string action)
    {
        var accounts = LoginAccountController.Instance;
        // Joins the first letter of each provider id with a word: ids in g, a and f with just the
        // first linked give g_on_a_off_f_off. Without a reward the word is empty, as in a_.
        string Each(Func<string, string> say) => string.Join('_', new[]
        {
            LoginAccountProviders.Google, LoginAccountProviders.Apple, LoginAccountProviders.Facebook,
        }.Select(provider => $"{provider[0]}_{say(provider)}"));
        TW.StatsController.CountV2(what, 1, "auth", action, "link_progress", Each(provider => accounts.IsProviderLinked(provider) ? "on" : "off"),
            Each(provider => accounts.GetProviderRewardAmount(provider) is > 0 and var amount ? Utils.GetLocaleNumber(amount) : ""));
    }

    public void OnPopupDisable()
    {
        // Count needs the controller, which may be gone when the popup is disabled.
        if (LoginAccountController.NullableInstance != null) Count("popup", "hide");
    }

    private void OnEarlierGame()
    {
        TW.StatsController.CountV2("button", 1, "snap_claim");
        SoundManager.Instance.PlayClickSound();
        ActionShowPopup.Create(POPUPS.SNAP_PORT_DETAILS_POPUP).RunAction();
    }

    private void OnLogout()
    {
        Count("button", "logout");
        SoundManager.Instance.PlayClickSound();
        LoginAccountController.Instance.RequestLogout();
    }

    private void Refresh()
    {
        foreach (var data in LoginAccountController.Instance.BuildLinkPopupData())
        {
            if (!providerRowMap.TryGetValue(data.providerId, out var row)) providerRowMap[data.providerId] = row = Views.Copy(Row, Rows);
            // The handler captures this pass's own row, so a toggle acts on the provider it
            // belongs to.
            row.Init(data, isWanted => OnProviderToggle(data.providerId, row, isWanted));
        }
        var sync = FriendsSyncController.Instance.BannerModel;
        // Friend sync is offered only while the provider it draws friends from is linked.
        FriendSync.Object.SetActive(LoginAccountController.Instance.IsProviderLinked(sync.Provider));
        FriendSyncSwitch.SetSilently(sync.IsSyncOn);
    }

    private static void OnProviderToggle(string provider, ProviderToggleRow row, bool isWanted)
    {
        Count("button", provider + (isWanted ? "_on" : "_off"));
        // Linking starts at once, while RequestUnlink asks the player first.
        if (isWanted) Log.Watch(Link(provider, row));
        else LoginAccountController.Instance.RequestUnlink(provider, row.GetComponent<Button>()!);
    }

    private static async Task Link(string provider, ProviderToggleRow row)
    {
        // False also covers a conflict between two accounts; the conflict popup then shows its own
        // success message.
        if (await LoginAccountController.Instance.RequestLink(provider, row.GetComponent<Button>()!, row.RewardFrame))
            LoginAccountController.ShowSuccessPopup("LOGIN_ACCOUNT_ACCOUNT_LINKED_BODY", LoginAccountController.Named(provider));
    }

    private Task OnFriendSync(Button button)
    {
        SoundManager.Instance.PlayClickSound();
        // Counts the state that is asked for, the opposite of the one shown. The switch isn't
        // moved here; Refresh sets it when the sync state changes.
        TW.StatsController.CountV2("button", 1, "settings_friend_sync", FriendSyncSwitch.IsOn ? "off" : "on");
        return FriendsSyncController.Instance.SetSync(!FriendSyncSwitch.IsOn, button, FriendSyncSwitch.Frame);
    }
}
