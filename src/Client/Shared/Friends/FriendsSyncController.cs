namespace Duzu;

/// <summary>Whether friends from a linked account become friends here by themselves, and what is to be done for it.</summary>
public sealed class FbSyncModel(FriendSyncStatus told)
{
    public FbSyncModel() : this(new()) { }

    private static LoginAccountController Accounts => LoginAccountController.Instance;

    /// <summary>The provider that knows who is whose friend; empty where there is none.</summary>
    public string Provider => told.provider;
    public bool IsSyncOn => told.isOn;
    public bool IsRewardClaimed => !told.reward.Exists;
    public FbSyncState CurrentState => told.state;

    /// <summary>The state's name in statistics.</summary>
    public string StateFamily => CurrentState switch
    {
        FbSyncState.NotConnected => "Link",
        FbSyncState.ConnectedNeedsSync => "sync",
        FbSyncState.ReconnectRequired => "reconnect",
        _ => "done",
    };

    /// <summary>
    /// The reward for finding friends for the first time, with the one for linking the account if that is still to be done; null for none.
    /// </summary>
    public TokkaraPassReward? Reward =>
        TokkaraPassReward.MergeRewards([.. TokkaraPassReward.DeserializeBulk(told.reward),
            .. Accounts.IsProviderLinked(Provider) ? [] : Accounts.RewardsOf(Provider)]).FirstOrDefault();
}

/// <summary>Makes the player's friends from a linked account friends here, if the player wants it. The first time brings a reward.</summary>
public sealed class FriendsSyncController : AbstractController<FriendsSyncController>
{
    private const string SyncRoute = "/user/friends/sync";

    private static LoginAccountController Accounts => LoginAccountController.Instance;

    public FbSyncModel BannerModel { get; private set; } = new();
    private bool wasLinked_;
    /// <summary>The player's choice, from servers that don't say what is still to be done: that is worked out from the linked accounts.</summary>
    private FriendSyncPayload? chosen_;

    /// <summary>Told when the state, the reward or the linked account has changed.</summary>
    public News SyncStateChanged { get; } = new();

    /// <summary>Whether friends from a linked account come through the server, and stand among the others.</summary>
    public static bool IsFbFriendsPortOn() => ExperimentController.Variant(ExperimentNames.TK_FB_FRIENDS_PORT) > 1;

    protected override void Initialize() => Follow(Accounts.LinkedFacebookReconnectStateChanged, OnAccounts);

    private void OnAccounts()
    {
        if (chosen_ != null) BannerModel = new(StatusOf(chosen_));
        var isLinked = Accounts.IsProviderLinked(BannerModel.Provider);
        // Before the first link the wish waits for it.
        if (wasLinked_ && !isLinked)
        {
            SetSyncRewardClaimPending(false);
            PopupController.Instance.RemoveFromShowQueue(POPUPS.FRIENDS_SYNC_POPUP);
        }
        wasLinked_ = isLinked;
        NotifySyncStateChanged();
    }

    private void NotifySyncStateChanged() => SyncStateChanged.Tell();

    /// <summary>Stores what the server says is still to be done until friends are found.</summary>
    public void Take(FriendSyncStatus told)
    {
        BannerModel = new(told);
        NotifySyncStateChanged();
    }

    /// <summary>Stores the player's choice, as a login tells it.</summary>
    internal void InitialiseData(FriendSyncPayload told) => Take(StatusOf(chosen_ = told));

    private static FriendSyncStatus StatusOf(FriendSyncPayload told) => new()
    {
        provider = LoginAccountController.IsFacebookLoginBypassed() ? "" : LoginAccountProviders.Facebook, isOn = told.on,
        reward = told.rc ? JSONNode.None : told.rw,
        state = !Accounts.IsProviderLinked(LoginAccountProviders.Facebook) ? FbSyncState.NotConnected
            : told.rc || told.on && !told.rw.IsObject ? FbSyncState.Hidden
            : FbSyncState.ConnectedNeedsSync,
    };

    /// <summary>Switches on or off that friends from a linked account become friends here, with a sign-in first where that is needed.</summary>
    /// <param name="enable">Whether it's to be on.</param>
    /// <param name="button">The button that was pressed; it waits for the answer.</param>
    /// <param name="from">The picture of the reward.</param>
    public async Task<bool> SetSync(bool enable, Button button, Frame from)
    {
        var provider = BannerModel.Provider;
        if (enable && !IsToldFriends && !await SyncWithFacebook(provider, button, from)) return false;
        return await OnWritten(enable, await Claim.Take<SyncResponse>(button, SyncRoute, new SyncFriends { enabled = enable ? 1 : 0 }, from, closes: false));
    }

    /// <summary>
    /// Whether the settings have a switch for friends from a linked account: only once the account is linked, the reward is collected, and the friends'
    /// banner has nothing left to ask for.
    /// </summary>
    public bool CanSwitch =>
        IsFbFriendsPortOn() && Accounts.IsProviderLinked(BannerModel.Provider) && BannerModel is { IsRewardClaimed: true, CurrentState: FbSyncState.Hidden };

    /// <summary>Switches on or off, from the settings, that friends from a linked account become friends here.</summary>
    internal async Task SetSync(bool enable)
    {
        var answer = await Server.Call<SyncResponse>(SyncRoute, new SyncFriends { enabled = enable ? 1 : 0 });
        if (!answer.Success) Claim.Explain(answer);
        await OnWritten(enable, answer.Success ? answer.Payload : null);
    }

    private async Task<bool> OnWritten(bool enable, SyncResponse? answer)
    {
        TW.StatsController.CountV2("friend_list", 1, "friend_sync_write", (answer == null ? "failed_" : "success_") + (enable ? "on" : "off"));
        if (answer == null) return false;
        SetSyncRewardClaimPending(false);
        // The first time has brought its reward; whoever turns it off isn't asked again.
        if (chosen_ != null) (chosen_.on, chosen_.rc) = (answer.sync, true);
        Take(new() { provider = BannerModel.Provider, isOn = answer.sync, state = FbSyncState.Hidden });
        if (enable) await FriendController.Instance.Refresh();
        return true;
    }

    private bool IsToldFriends => BannerModel.CurrentState is FbSyncState.ConnectedNeedsSync or FbSyncState.Hidden;

    private async Task<bool> SyncWithFacebook(string provider, Button button, Frame from)
    {
        // Two accounts may have to be told apart first, and the game starts anew.
        SetSyncRewardClaimPending(true);
        if (!await Accounts.RequestLink(provider, button, from)) return false;
        if (!IsToldFriends)
            ActionShowGenericPopup.Create("NOTE", "FB_RESTRICTED_ACCESS", primaryButtonText: "PRIVACY_OKAY", bodyArgs: LoginAccountController.Named(provider))
                .RunAction();
        return IsToldFriends;
    }

    public static void SetSyncRewardClaimPending(bool pending) => DuzuCache.PendingFbSyncRewardClaim = pending;

    public static void ShowSyncRewardPopup()
    {
        if (!Utils.CheckAndShowOfflinePopup()) ActionShowPopup.Create(POPUPS.FRIENDS_SYNC_POPUP, source: "friendspopup").RunAction();
    }
}

/// <summary>Shows the reward for finding friends to players who have asked for it, once they have linked the account.</summary>
public sealed class FbSyncRewardLobbyAutoShow : ILobbyAutoShow
{
    private static FbSyncModel Sync => FriendsSyncController.Instance.BannerModel;

    public int GetPopUpId() => POPUPS.FRIENDS_SYNC_POPUP;
    public int GetPriority() => 1400;

    public bool CanShow()
    {
        if (!DuzuCache.PendingFbSyncRewardClaim) return false;
        if (!FriendsSyncController.IsFbFriendsPortOn() || Sync.IsRewardClaimed) FriendsSyncController.SetSyncRewardClaimPending(false);
        return DuzuCache.PendingFbSyncRewardClaim && LoginAccountController.Instance.IsProviderLinked(Sync.Provider);
    }

    public void OnShowComplete(bool shown)
    {
        if (shown) FriendsSyncController.SetSyncRewardClaimPending(false);
    }
}

public static partial class DuzuCache
{
    public static bool PendingFbSyncRewardClaim { get => pendingFbSyncRewardClaim_.Value; set => pendingFbSyncRewardClaim_.Value = value; }
    private static readonly CacheValue<bool> pendingFbSyncRewardClaim_ = Flag(PerPlayer("tw:t:pendingFbSyncRewardClaim"));

    /// <summary>What the banner above the friends asked for when the player last looked at them; empty for players who never have.</summary>
    public static string FriendsSeen { get => friendsSeen_.Value; set => friendsSeen_.Value = value; }
    private static readonly CacheValue<string> friendsSeen_ = Text(PerPlayer("tw:t:friendsSeen"));
}
