using Vantor;

namespace Duzu;

/// <summary>
/// The people around the player. The server decides who they are: every change is asked of it, and what it then tells is shown
/// everywhere by <see cref="FriendsListChanged"/>.
/// </summary>
public sealed class FriendController : AbstractController<FriendController>
{
    private const float ShortestPause = .5f, LongestPause = 30, Gathering = .1f, AnswerStays = 1.2f;

    private readonly FriendBanners banners_ = new();
    private readonly HashSet<string> pids_ = [];
    /// <summary>Who has gone since: what the device knows of them is older.</summary>
    private readonly Dictionary<string, long> left_ = [];
    private readonly Dictionary<string, (FriendInfo Request, bool IsYes)> answered_ = [];
    private FriendLists lists_ = new();
    private Task? fetching_;
    private bool isStale_;
    private float pause_ = ShortestPause;

    public event Action? FriendsListChanged;

    /// <summary>Nobody while nobody is signed in.</summary>
    public static Friends People => UserController.GetCurrentUser()?.MyFriends ?? new();

    public static int OnlineCount => People.All.Count(person => StatusController.Instance.StatusOf(person.pid).Status != PlayerStatus.STATUS_OFFLINE);
    public static int NewRequests => People.Requests.Count(person => person.isNew);

    private static MailBoxController Mail => MailBoxController.Instance;
    private static FriendRequestHandler Asked => FriendRequestHandler.Instance;

    protected override void Initialize()
    {
        StatusController.Instance.onFriendStatusUpdate += banners_.OnStatus;
        StatusController.Instance.onInvite += OnInvite;
        ProfileServiceController.Instance.ProfileUpdated += OnProfiles;
        if (!People.AreKnown && FriendCache.Read(DuzuCache.Pid) is { } before) People.Take(before);
    }

    protected override void OnDestroyed()
    {
        if (ProfileServiceController.NullableInstance is { } profiles) profiles.ProfileUpdated -= OnProfiles;
        base.OnDestroyed();
    }

    /// <param name="lists">Whom the player knows; nothing when the answer doesn't say.</param>
    /// <param name="mail">What waits from others.</param>
    internal void Take(FriendLists lists, Mailbox? mail)
    {
        if (lists.Read() != null) lists_ = lists;
        if (mail != null) Mail.OnExtendedDeltaData(mail);
        Show();
    }

    internal void MarkLeft(string pid)
    {
        left_[pid] = Utils.MillisecondsNow();
        if (People.Find(pid) is { } gone) gone.lastActive = left_[pid];
    }

    private void OnProfiles(IReadOnlyCollection<string> pids)
    {
        if (!pids_.Overlaps(pids)) return;
        Cancel(nameof(Show));
        Schedule(Show, Gathering);
    }

    private void Show()
    {
        if (lists_.Read() is not { } list) return;
        list.requests = [.. from message in Asked.GetFriendRequests()
                            let sender = message.meta
                            select new FriendInfo { pid = sender.pid, first_name = sender.name, id = sender.snuid, snAvatarId = Number(sender.snavt), level = Number(sender.lvl), isNew = FriendRequestHandler.IsNew(message) }];
        list.requests.AddRange(answered_.Values.Select(answer => answer.Request).Where(request => !list.requests.Exists(open => open.pid == request.pid)));
        string[] accepted = [.. Asked.GetFriendRequestAcceptedNotifs().Select(message => message.meta.pid)];
        FriendInfo[] people = [.. list.friends, .. list.known, .. list.blocked];
        pids_.UnionWith(people.Select(person => person.pid));
        var profiles = ProfileServiceController.Instance.Get(pids_);
        foreach (var person in people)
        {
            person.isNew = accepted.Contains(person.pid);
            if (profiles.GetValueOrDefault(person.pid) is not { } profile) continue;
            (person.first_name, person.snAvatarId, person.level, person.coins, person.lastActive) = (profile.name, profile.avatar, profile.level, profile.coins, Math.Max(profile.lastActive, left_.GetValueOrDefault(person.pid)));
        }
        FriendCache.Write(DuzuCache.Pid, list);
        DebugOverrides.FoldFriends(list);
        People.Take(list);
        Log.Tell(FriendsListChanged);
        banners_.Tell(list);
    }

    /// <summary>What the player has just said to somebody's request: it's still to be seen for a moment. Null for none.</summary>
    public bool? AnswerTo(string pid) => answered_.TryGetValue(pid, out var answer) ? answer.IsYes : null;

    private void ShowAnswer(string pid, bool isYes)
    {
        if (People.Requests.FirstOrDefault(person => person.pid == pid) is not { } request) return;
        answered_[pid] = (request, isYes);
        Tween.Call(AnswerStays, () =>
        {
            answered_.Remove(pid);
            Show();
        }).Target(this);
    }

    private static int Number(string text) => int.TryParse(text, System.Globalization.CultureInfo.InvariantCulture, out var number) ? number : 0;

    /// <summary>Asks for the people anew. Done when what is known is newer than this call.</summary>
    public Task Refresh()
    {
        isStale_ = true;
        return fetching_ is { IsCompleted: false } running ? running : fetching_ = Fetch();
    }

    private async Task Fetch()
    {
        while (isStale_)
        {
            isStale_ = false;
            var answer = await Server.Call<ExtendedDelta>("/user/vantor/extendedDelta", new { vantor_mailboxOffSet = Mail.Offset });
            if (answer is { Success: true, Payload: { } delta })
            {
                pause_ = ShortestPause;
                Take(delta.Part<FriendLists>(), delta.mailbox);
                continue;
            }
            // The line may be back soon.
            Cancel(nameof(Retry));
            Schedule(Retry, pause_);
            pause_ = Math.Min(LongestPause, pause_ * 2);
        }
    }

    private void Retry() => Log.Watch(Refresh());

    /// <summary>How the player and somebody else stand to each other. Nobody befriends themselves or the computer.</summary>
    public static FriendRequestUIState GetFriendRequestUIState(string pid) =>
        pid.Length == 0 || !pid.All(char.IsAsciiDigit) || UserController.GetCurrentUser()?.Pid == pid || People.IsBlocked(pid) ? FriendRequestUIState.None
        : People.StateOf(pid) is var state && state == FriendRequestUIState.SendFriendRequest && Asked.GetFriendRequestStatus(pid) == FriendRequestState.FriendRequestSent ? FriendRequestUIState.FriendRequestSent : state;

    /// <param name="pid">Whom the player would like for a friend.</param>
    /// <param name="name">To say what has come of it.</param>
    /// <param name="token">Of the search that has found them.</param>
    public async Task SendFriendRequest(string pid, string name, string token = "")
    {
        if (IsLimitReached)
        {
            ShowFriendLimitReachedPopup();
            return;
        }
        var source = token.Length == 0 && GameController.Instance.Game is { } game ? "game_" + game.InstanceId : "friends_" + token;
        if (await Change<OnlyTaskProgress>("friends/sendRequest", new SendFriendRequest { toPid = pid, source = source }, _ => Asked.MarkFriendRequestSent(pid)) == null) return;
        Say(People.IsFriend(pid) ? "YOU_ARE_FRIENDS_NOW" : "FREIND_REQUEST_SENT_TO_PLAYER", name);
    }

    /// <summary>True when the request is gone; otherwise the player knows why.</summary>
    public async Task<bool> Accept(string pid, string name)
    {
        if (await Answer(pid, FriendRequestActions.Accept) is not { } answer) return false;
        if (answer.success)
        {
            SoundManager.Instance.PlaySound(SOUNDS.FRIEND_REQUEST_ACCEPT, SOUNDPOOL.COMMON);
            Say("YOU_ARE_FRIENDS_NOW", name);
            return true;
        }
        if (answer.data.featureMeta?.failureCode == FriendRequestActionResult.LimitOfSelf) ShowFriendLimitReachedPopup();
        else ActionShowGenericPopup.Create("NOTE", "FRIEND_REACHED_FRIEND_LIMIT", null, () => Log.Watch(Reject(pid)), "KEEP_REQ", "REMOVE_REQ", twoButtons: true, showClose: true, bodyArgs: Named(name)).RunAction();
        return false;
    }

    private Task<FriendRequestActionResult?> Answer(string pid, FriendRequestActions action) =>
        Change<FriendRequestActionResult>("friends/action", Asked.RequestAction(pid, action, "FriendSection"), answer =>
        {
            if (answer.success) ShowAnswer(pid, action == FriendRequestActions.Accept);
            Mail.ApplyDelta(answer.data.inboxDelta.delete);
        });

    internal static bool IsLimitReached => People.AreKnown && People.All.Count >= People.Limit;

    /// <summary>Who wants somebody new has to part with somebody.</summary>
    private static void ShowFriendLimitReachedPopup() =>
        ActionShowGenericPopup.Create("FRIEND_LIMIT_REACHED_TITLE", "YOU_REACHED_FRIEND_LIMIT", () => ActionShowPopup.Create(POPUPS.MANAGE_FRIENDS_POPUP, source: "friends_limit_reached").RunAction(), null,
            "MANAGE_FRIENDS_TOKEN", showClose: true, trackingData: "friends_limit_reached").RunAction();

    public async Task<bool> Reject(string pid)
    {
        if (await Answer(pid, FriendRequestActions.Reject) == null) return false;
        SoundManager.Instance.PlaySound(SOUNDS.FRIEND_REQUEST_REJECT, SOUNDPOOL.COMMON);
        return true;
    }

    // A finger that slips must cost nobody a friend.
    public void AskToRemove(string pid, string name) => Ask("REMOVE_FRIEND_QUESTION", "REMOVE_TEXT", name, () => Remove(pid));
    public void AskToBlock(string pid, string name) => Ask("BLOCK_QUESTION", "BLOCK_TEXT", name, () => Change<EmptyResponse>("social", new BlockPlayer { friend_pid = DebugOverrides.SourcePid(pid) }));

    public Task UnblockFriend(string pid) =>
        Change<UnblockResponse>("friends/unblock", new UnblockPlayer { friendPid = DebugOverrides.SourcePid(pid), friendSnuid = People.Blocked.FirstOrDefault(person => person.pid == pid)?.id ?? "" });

    /// <summary>Parts with all of them. False when it hasn't happened.</summary>
    public async Task<bool> Remove(params string[] pids)
    {
        TW.StatsController.CountV2("button", pids.Length, "friends", "remove");
        return await Change<EmptyResponse>("remove_inapp_friends", new LeaveFriends { ownpid = DuzuCache.Pid, friendspid = string.Join(',', pids.Select(DebugOverrides.SourcePid)) }) != null;
    }

    private static void Ask(string question, string yes, string name, Func<Task> act) =>
        ActionShowGenericPopup.Create(yes, question, () => Log.Watch(act()), null, yes, "CANCEL_TOKEN", twoButtons: true, showClose: true, bodyArgs: Named(name), primaryButtonColor: PopupButtonColor.Red).RunAction();

    /// <summary>To the private table where the player waits.</summary>
    public static void Invite(params string[] pids)
    {
        if (pids.Length == 0 || GameController.Instance.Game is not { } game) return;
        TW.StatsController.CountV2("ingame_invite", pids.Length, "invite");
        // Servers expect the game in the room's place, and the other way round.
        GameController.Instance.SendPacket(new InviteSendPacket(pids, game.InstanceId, game.RoomId, GameController.Instance.AddOn), -1);
    }

    /// <summary>The game's own line has been quicker than the router's.</summary>
    internal void OnInGameInvite(InGameInvitePacket packet)
    {
        if (packet.Pid.Length == 0 || People.Find(packet.Pid) is not { } friend) return;
        OnInvite(new()
        {
            friendPid = packet.Pid, senderName = friend.first_name, senderAvatar = friend.snAvatarId, roomId = packet.RoomId, serverAddr = packet.InviteAddress, sslAddr = packet.SslInviteAddress,
            timeInMs = packet.TimeInMs, rule_type = packet.RuleT, gameType = packet.GameT, betAmount = packet.BetAmount, showUpdate_ = packet.ShowUpdate, communicationAddOn = packet.CommunicationAddOn,
        });
    }

    private void OnInvite(InviteStatus invite)
    {
        People.Invite(invite);
        Log.Tell(FriendsListChanged);
        FriendBanners.Tell(invite);
    }

    public static void Join(InviteStatus invite)
    {
        TW.StatsController.CountV2("button", 1, "invite_toaster", "accept", invite.friendPid);
        if (UserController.GetCurrentUser() is not { } user) return;
        // Where no other is named, it's on the player's own server.
        var (address, secure) = invite is { serverAddr: "", sslAddr: "" } ? (user.GlobalAddress, user.GlobalSslAddress) : (invite.serverAddr, invite.sslAddr);
        UserController.Instance.ProcessPrivateTableJoin(invite.roomId, address, secure, (RuleType)invite.rule_type, invite.betAmount, ConstantsDuzu.JOIN_THROUGH_CODE,
            invite.isPrivateTable ? GameType.TYPE_PRIVATE : (GameType)invite.gameType, invite.canLowerPrivateBet);
    }

    /// <summary>The player has seen who asks, and who has said yes.</summary>
    public void MarkFriendRequestsSeen()
    {
        if (Asked.MarkFriendRequestsSeen() | Asked.MarkNotifsSeen()) Show();
    }

    /// <summary>Null when it hasn't happened; the player knows why.</summary>
    private async Task<T?> Change<T>(string what, object wish, Action<T>? take = null) where T : class, new()
    {
        if (Utils.CheckAndShowOfflinePopup()) return null;
        var answer = await Server.Call<T>("/user/" + what, wish);
        if (answer.Success) take?.Invoke(answer.Payload!);
        else Claim.Explain(answer.ErrorCode, answer.ErrorMessage);
        // Somebody else may have changed it meanwhile: that, too, is a reason to look.
        await Refresh();
        return answer.Success ? answer.Payload : null;
    }

    private static void Say(string token, string name) => Toast.Show(token, Named(name));
    private static Dictionary<string, string> Named(string name) => new() { ["FRIEND"] = Label.Quote(name) };
}
