using Vantor;

namespace Duzu;

/// <summary>Who has won, the player or the friend.</summary>
public enum SCOREBOARD_UPDATE_TYPE { SELF, OPPONENT }

/// <summary>
/// The people around the player. The server decides who they are: every change is asked of it, and what it then tells is shown
/// everywhere by <see cref="FriendsListChanged"/>.
/// </summary>
public sealed partial class FriendController : AbstractController<FriendController>
{
    /// <summary>Milliseconds for which a friend must have been away to count as having come online: before that they only had a bad line.</summary>
    private const long ShortestAbsence = 5 * 60_000;

    private readonly Dictionary<string, PlayerStatus> statuses_ = [];
    /// <summary>When friends went offline in this session, in milliseconds since 1970: what their profiles say is older.</summary>
    private readonly Dictionary<string, long> left_ = [];
    /// <summary>The friends online whom the player has already seen in the list.</summary>
    private readonly HashSet<string> seen_ = [];

    /// <summary>The most friends a player can have.</summary>
    public int FriendsLimit { get; private set; }
    /// <summary>Whether players without a linked account can have friends.</summary>
    public bool EnableForGuest { get; private set; }

    public News FriendsListChanged { get; } = new();

    /// <summary>The player's friends; nobody while no one is signed in.</summary>
    public static Friends People => UserController.GetCurrentUser()?.MyFriends ?? new();

    protected override void Initialize()
    {
        Follow(StatusController.Instance.onFriendStatusUpdate, UpdateStatusChanged);
        Follow(StatusController.Instance.onInvite, OnInvite);
        Follow(ProfileServiceController.Instance.ProfileUpdated, OnProfilesResolved);
        Follow(LoginAccountController.Instance.LinkedFacebookReconnectStateChanged, OnAccounts);
        Follow(MailBoxController.Instance.OnInboxDelta, FriendRequestService.Instance.OnFriendDataUpdate);
    }

    public void NotifyFriendsListChanged() => FriendsListChanged.Tell();

    // Who is there

    public static int StatusRank(PlayerStatus status) => status switch { PlayerStatus.STAUS_LOBBY => 0, PlayerStatus.STATUS_GAME => 1, _ => 2 };

    /// <summary>
    /// All friends whose names fit: first those who can play at once, then those in a game, then those who are away, the last seen first.
    /// </summary>
    public static IReadOnlyList<InvitableFriend> GetCombinedFriends(string searchFilter = "") => DebugOverrides.FoldFriends(
        [.. from friend in People.GetAllFriends()
            where friend.Name.Length > 0 && friend.Name.CaseInsensitiveContains(searchFilter)
            orderby StatusRank(friend.OnlineStatus), friend.OnlineStatus == PlayerStatus.STATUS_OFFLINE ? -friend.LastActive : 0, friend.Name.ToUpperInvariant()
            select friend]);

    private static IEnumerable<string> Online =>
        People.GetAllFriends().Where(friend => friend.OnlineStatus != PlayerStatus.STATUS_OFFLINE).Select(friend => friend.Pid);
    /// <summary>Friends who have come online since the player last looked at them.</summary>
    public int CameOnlineCount => Online.Except(seen_).Count();

    /// <summary>Notes that the player has looked at their friends.</summary>
    internal void MarkSeen()
    {
        seen_.UnionWith(Online);
        DuzuCache.FriendsSeen = SyncBanner.State;
        FriendRequestService.Instance.MarkFriendRequestsSeen();
    }

    private void UpdateStatusChanged(string pid, FriendStatus status)
    {
        var before = statuses_.GetValueOrDefault(pid);
        statuses_[pid] = status.status;
        // A friend whose line is cut still waits at the table.
        if (status.status == PlayerStatus.STAUS_LOBBY) People.EndInvitation(pid);
        if (before == status.status) return;
        var profiles = ProfileServiceController.Instance.Cache(null);
        profiles.Expire(pid);
        if (status.chipAmount > 0) profiles.UpsertCoins(new Dictionary<string, long> { [pid] = status.chipAmount });
        else Schedule(ResolveAllFriendsViaProfileService, Gathering);
        var hasCome = before == PlayerStatus.STATUS_OFFLINE && Math.Abs(Utils.MillisecondsNow() - left_.GetValueOrDefault(pid)) >= ShortestAbsence;
        if (hasCome) seen_.Remove(pid);
        if (status.status == PlayerStatus.STATUS_OFFLINE)
        {
            left_[pid] = Utils.MillisecondsNow();
            if (People.getFriendByPid(pid) is { } gone) gone.LastActive = left_[pid];
        }
        TW.StatsController.CountV2("friend_list", People.GetOnlineGameFriendCount(), "online_friends");
        if (hasCome) ActionOnFriendStatusChange.Create(pid, status.status, before).RunAction();
    }

    // How games against them went

    private FriendScoreBoardData.Score ScoreOf(string pid) => friendScoreBoardData_.GetValueOrDefault(pid);
    public int getUsersScore(string pid) => ScoreOf(pid).Wins;
    public int getOpponentScore(string pid) => ScoreOf(pid).Losses;

    private string? scoredGame_;

    /// <summary>Counts how a game against a friend has ended, once, though the server may say it several times.</summary>
    /// <param name="scoreBoardMeta">By player: who has won has another number than 0.</param>
    internal void handleScoreBoardUpdate(Dictionary<string, int>? scoreBoardMeta)
    {
        // Who only watches isn't in it.
        if (scoreBoardMeta == null || !scoreBoardMeta.Keys.Any(Friends.IsSelfPid) || Match.Current is not { } game || scoredGame_ == game.InstanceId) return;
        scoredGame_ = game.InstanceId;
        if (scoreBoardMeta.Keys.FirstOrDefault(pid => !Friends.IsSelfPid(pid)) is { } friend)
            UpdateFriendScore(friend, scoreBoardMeta[friend] != 0 ? SCOREBOARD_UPDATE_TYPE.OPPONENT : SCOREBOARD_UPDATE_TYPE.SELF);
    }

    private void UpdateFriendScore(string pid, SCOREBOARD_UPDATE_TYPE updateType)
    {
        if (!friendScoreBoardData_.TryGetValue(pid, out var score)) return;
        friendScoreBoardData_[pid] = updateType == SCOREBOARD_UPDATE_TYPE.SELF
            ? score with { Wins = score.Wins + 1 }
            : score with { Losses = score.Losses + 1 };
        NotifyFriendsListChanged();
    }

    // Parting

    public bool IsFriendLimitReached() => IsInitialized() && People.GetInAppFriendsCount() >= FriendsLimit;

    /// <summary>Tells the player that they have as many friends as they may have, and leads to where they can remove some.</summary>
    public void ShowFriendLimitReachedPopup() =>
        PopupController.Instance.CreateAndGetPopupAsync(POPUPS.FRIENDS_LIMIT_REACH_POPUP,
            popup => popup?.GetComponent<DynamicGenericPopup>()!.Init(new DynamicGenericPopup.LocalisedInitParams(
                new("FRIEND_LIMIT_REACHED_TITLE"), new("YOU_REACHED_FRIEND_LIMIT"),
                new("FRIEND_LIMIT_COUNT", new Dictionary<string, string>
                {
                    ["NUM"] = Utils.GetLocaleNumber(People.GetInAppFriendsCount()), ["MAX_NUM"] = Utils.GetLocaleNumber(FriendsLimit),
                }),
                PrimaryButtonLabel: new("MANAGE_FRIENDS_TOKEN"), TrackingKingdom: "friends_limit_reached", OnPrimaryClicked: () =>
                {
                    PopupController.Instance.HidePopup(popup);
                    OpenManageFriendsAtRemoveBlockDuzuFilter();
                })));

    private static void OpenManageFriendsAtRemoveBlockDuzuFilter() => ManageFriendsPopup.OpenAt(ManageTabType.Remove, FriendsFilter.Duzu);

    /// <summary>Asks whether to remove a friend. Friends from a linked account can only be blocked.</summary>
    public void RemoveOrBlockFriend(InvitableFriend friend)
    {
        if (friend.IsFbFriend()) AskToBlock(friend.Pid, friend.Name);
        else AskToRemove(friend.Pid, friend.Name);
    }

    // A finger that slips must cost nobody a friend.
    /// <param name="asking">The button that shows a spinner while the server is asked; null for none.</param>
    public void AskToRemove(string pid, string name, SceneObject? asking = null) =>
        Ask("REMOVE_FRIEND_QUESTION", "REMOVE_TEXT", name, () => RemoveFriends(pid), asking);
    public void AskToBlock(string pid, string name, SceneObject? asking = null) => Ask("BLOCK_QUESTION", "BLOCK_TEXT", name, () => BlockFriend(pid), asking);

    public async Task BlockFriend(string friendPid)
    {
        TW.StatsController.CountV2("friend_list", 1, "friend_block", "request");
        await Change<EmptyResponse>("social", new BlockPlayer { friend_pid = DebugOverrides.SourcePid(friendPid) }, _ =>
        {
            People.AddBlockedFriend(DebugOverrides.SourcePid(friendPid));
            Forget(DebugOverrides.SourcePid(friendPid));
        });
    }

    public async Task UnblockFriend(string friendPid)
    {
        var pid = DebugOverrides.SourcePid(friendPid);
        var answer = await Change<UnblockResponse>("friends/unblock", new UnblockPlayer { friendPid = pid, friendSnuid = People.GetSnuid(pid) }, done =>
        {
            if (!done.unblocked) return;
            var type = TypeOf(pid);
            People.RemoveBlockedFriend(pid);
            Befriend(pid, People.GetSnuid(pid), type);
        });
        TW.StatsController.CountV2("friend_list", 1, "friend_unblock", answer is { unblocked: true } ? "success" : "failed");
    }

    /// <summary>Removes several friends. False when it hasn't happened.</summary>
    public async Task<bool> RemoveFriends(params string[] pids)
    {
        TW.StatsController.CountV2("button", pids.Length, "friends", "remove");
        return await Change<EmptyResponse>("remove_inapp_friends", new LeaveFriends
        {
            ownpid = DuzuCache.Pid, friendspid = string.Join(',', pids.Select(DebugOverrides.SourcePid)),
        }, _ => Forget([.. pids.Select(DebugOverrides.SourcePid)])) != null;
    }

    private static void Ask(string question, string yes, string name, Func<Task> act, SceneObject? asking) =>
        ActionShowGenericPopup.Create(yes, question, () => Log.Watch(Utils.SpinUntil(asking, act())), null, yes, "CANCEL_TOKEN", twoButtons: true,
            showClose: true, bodyArgs: Named(name), primaryButtonColor: PopupButtonColor.Red)
            .RunAction();

    /// <summary>Changes something about friends on the server. Null when it hasn't happened; the player knows why.</summary>
    internal async Task<T?> Change<T>(string what, object wish, Action<T>? take = null) where T : class, new()
    {
        if (Utils.CheckAndShowOfflinePopup()) return null;
        var answer = await Server.Call<T>("/user/" + what, wish);
        if (answer.Success) take?.Invoke(answer.Payload!);
        else Claim.Explain(answer);
        // Somebody else may have changed it meanwhile: that, too, is a reason to look, but none to keep the player waiting.
        var look = Refresh();
        if (answer.Success) await look;
        return answer.Success ? answer.Payload : null;
    }

    internal static Dictionary<string, string> Named(string name) => new() { ["FRIEND"] = Label.Quote(name) };

    // Invitations

    /// <summary>Takes an invitation that has come over the game's own line, which can be quicker than the router's.</summary>
    internal void ProcessInGameInvite(InGameInvitePacket packet)
    {
        if (packet.Pid.Length == 0 || People.getFriendByPid(packet.Pid) is not { } friend) return;
        TakeInvite("direct_ws", new()
        {
            friendPid = packet.Pid, senderName = friend.Name, senderAvatar = friend.SnAvatarId, roomId = packet.RoomId, serverAddr = packet.InviteAddress,
            sslAddr = packet.SslInviteAddress,
            timeInMs = packet.TimeInMs, rule_type = packet.RuleT, gameType = packet.GameT, betAmount = packet.BetAmount, showUpdate_ = packet.ShowUpdate,
            communicationAddOn = packet.CommunicationAddOn,
        });
    }

    private void OnInvite(InviteStatus invite) => TakeInvite("status", invite);

    /// <param name="way">How it has come, for statistics.</param>
    /// <param name="invite">What it says.</param>
    private void TakeInvite(string way, InviteStatus invite)
    {
        TW.StatsController.CountV2("invite", 1, "challenge_invite_client_received", way, invite.friendPid, invite.roomId, $"{invite.timeInMs}");
        People.Invite(invite);
        NotifyFriendsListChanged();
        SliderNotificationController.Instance.QueueInGameNotification(invite);
    }
}
