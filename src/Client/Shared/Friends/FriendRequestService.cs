using Vantor;

namespace Duzu;

/// <summary>The places from which players ask each other to be friends.</summary>
public enum FriendRequestSource { Legacy, GameProfile, ResultScreen, League, FriendSection, LimitPopup }

/// <summary>How the player and somebody else stand to each other.</summary>
public enum FriendRequestUIState { None, AlreadyFRiends, FriendRequestSent, SendFriendRequest, RequestRecieved }

/// <summary>Asks others to be friends, and answers those who have asked: over the game's line at a table, everybody else through the server.</summary>
public sealed class FriendRequestService : AbstractController<FriendRequestService>
{
    private const string GameSourcePrefix = "game_", LeagueSourcePrefix = "league_", FriendSectionSourceToken = "friends_";
    private const float AnswerStays = 1.2f, LongestSearch = 5;

    private readonly Dictionary<string, (InvitableFriend Sender, bool IsYes)> answered_ = [];
    private readonly HashSet<string> sent_ = [], told_ = [];
    private IReadOnlyList<InvitableFriend>? requests_;
    private bool hasBegun_, isInitialized_;

    /// <summary>Told when requests have come, gone or been seen.</summary>
    public News OnFriendRequestsUpdate { get; } = new();
    /// <summary>Told when the server has taken the player's answer to a request, with the id of whoever had asked.</summary>
    public News<string> OnRequestActionAck { get; } = new();

    public IngameFriendRequest IngameFriendRequest { get; } = new();

    internal static FriendRequestHandler Library => FriendRequestHandler.Instance;
    private static FriendController Friends => FriendController.Instance;

    private int friendRequestUI;

    /// <summary>Whether players can answer in the inbox, which not every server allows.</summary>
    public bool CanRecieveFriendRequestInInbox() => friendRequestUI > 1;

    /// <summary>Whether the server has told which friend requests wait.</summary>
    public bool IsInitialized() => isInitialized_;

    internal void OnMailTold()
    {
        if (isInitialized_) return;
        isInitialized_ = true;
        OnFriendDataUpdate();
    }

    // What waits

    public IReadOnlyList<InvitableFriend> GetFriendRequests() => requests_ ??=
        [.. from message in Library.GetFriendRequests()
            let sender = message.meta
            select new InvitableFriend
            {
                Pid = sender.pid, Name = sender.name, Snuid = sender.snuid, SnAvatarId = Number(sender.snavt), Level = Number(sender.lvl),
                NameLook = NameLooks.Of(sender.nr), IsNew = FriendRequestHandler.IsNew(message),
            }];

    /// <summary>The requests to show. Those that were just answered stay for a moment, with the answer.</summary>
    public IReadOnlyList<InvitableFriend> GetShownRequests() =>
        [.. GetFriendRequests(),
            .. answered_.Values.Select(answer => answer.Sender).Where(sender => !GetFriendRequests().Any(other => other.Pid == sender.Pid))];

    private static int Number(string text) => int.TryParse(text, System.Globalization.CultureInfo.InvariantCulture, out var number) ? number : 0;

    public int GetNewFriendRequestCount() => Library.GetNewFriendRequestCount();
    public bool HasNewFriendRequests() => GetNewFriendRequestCount() > 0;
    /// <summary>What the player has just said to somebody's request; null for none.</summary>
    public bool? AnswerTo(InvitableFriend sender) => answered_.TryGetValue(sender.Pid, out var answer) && answer.Sender == sender ? answer.IsYes : null;

    /// <summary>Remembers that the player has seen who asks, and who has said yes.</summary>
    public void MarkFriendRequestsSeen()
    {
        if (Library.MarkFriendRequestsSeen() | Library.MarkNotifsSeen()) OnFriendDataUpdate();
    }

    internal void OnUserGetResponse(FriendLists lists)
    {
        friendRequestUI = lists.friendRequestInboxUI;
        sent_.Clear();
        sent_.UnionWith(lists.sentFriendRequests);
    }

    internal void OnFriendDataUpdate()
    {
        requests_ = null;
        OnFriendRequestsUpdate.Tell();
        Library.ForgetSent(FriendController.People.getAllInGameFriendPidList());
        var accepted = Library.GetFriendRequestAcceptedNotifs().Where(FriendRequestHandler.IsNew)
            .Select(message => FriendController.People.getFriendByPid(message.meta.pid)).OfType<InvitableFriend>();
        (InvitableFriend Person, bool Asks)[] news = [
            .. from sender in GetFriendRequests() where sender.IsNew && told_.Add("asks " + sender.Pid) select (sender, true),
            .. from friend in accepted where told_.Add("friend " + friend.Pid) select (friend, false),
        ];
        // What has come while the player was away, many at once, is told by the badge of the lobby.
        if (hasBegun_ && news is [var only]) SliderNotificationController.Instance.ShowFriendRequestNotification(only.Person, only.Asks);
        hasBegun_ |= isInitialized_ && Friends.IsInitialized();
    }

    /// <summary>
    /// Handles news of a player at the table who asks to be a friend, has become a friend, or no longer is one. Some servers tell that nowhere else.
    /// </summary>
    internal void ProcessFriendRequestUpdate(FriendRequestUpdatePacket packet)
    {
        IngameFriendRequest.ProcessFriendRequestUpdate(packet);
        var (isOwn, isAsked) = (Duzu.Friends.IsSelfPid(packet.Pid), packet.Packet == FriendRequestUpdatePacket.Asked);
        if (!isOwn && !Duzu.Friends.IsSelfPid(packet.Pid2) && !isAsked || isOwn && isAsked) return;
        var (other, snuid) = isOwn ? (packet.Pid2, packet.Snuid2) : (packet.Pid, packet.Snuid);
        if (packet.Packet == FriendRequestUpdatePacket.Changed)
        {
            if (packet.Delta > 0) Friends.Befriend(other, snuid);
            else Friends.Forget(other);
        }
        if (isAsked || packet.Delta > 0) Log.Watch(Tell(other, isAsked));
    }

    private async Task Tell(string pid, bool isAsked)
    {
        if (await ProfileServiceController.Instance.Find(pid, LongestSearch) is not { } person || !told_.Add((isAsked ? "asks " : "friend ") + pid)) return;
        SliderNotificationController.Instance.ShowFriendRequestNotification(new() { Pid = pid, Name = person.name, SnAvatarId = person.avatar }, isAsked);
    }

    /// <summary>How the player and somebody else stand to each other. Nobody befriends themselves or the computer.</summary>
    public FriendRequestUIState GetFriendRequestUIState(string toPid)
    {
        var people = FriendController.People;
        if (toPid.Length == 0 || !toPid.All(char.IsAsciiDigit) || Duzu.Friends.IsSelfPid(toPid) || people.IsBlocked(toPid)) return FriendRequestUIState.None;
        if (people.IsFriend(toPid)) return FriendRequestUIState.AlreadyFRiends;
        if (IngameFriendRequest.HasRecievedFriendREquest(toPid)) return FriendRequestUIState.RequestRecieved;
        return Library.GetFriendRequestStatus(toPid) switch
        {
            FriendRequestState.RequestRecieved => FriendRequestUIState.RequestRecieved,
            FriendRequestState.FriendRequestSent => FriendRequestUIState.FriendRequestSent,
            _ => sent_.Contains(toPid) || IngameFriendRequest.HasSentFriendREquest(toPid)
                ? FriendRequestUIState.FriendRequestSent
                : FriendRequestUIState.SendFriendRequest,
        };
    }

    // Asking

    /// <param name="source">The place where the two have met.</param>
    /// <param name="sourceKey">The id of the search that has found them, or of the league where the two have met.</param>
    /// <param name="toPid">The player who is asked.</param>
    /// <param name="name">Their name, to say what has come of it.</param>
    /// <returns>False when it hasn't gone out; the player knows why.</returns>
    public async Task<bool> SendFriendRequest(FriendRequestSource source, string sourceKey, string toPid, string name)
    {
        if (Friends.IsFriendLimitReached())
        {
            TW.StatsController.CountV2("popup", 1, "friend_request_limit", "self", "", toPid);
            Friends.ShowFriendLimitReachedPopup();
            return false;
        }
        if (!IngameFriendRequest.SendFriendRequest(toPid))
        {
            TW.StatsController.CountV2("button", 1, "friend_request", "send", $"{source}", toPid);
            if (await Friends.Change<OnlyTaskProgress>("friends/sendRequest",
                new SendFriendRequest { toPid = toPid, source = GetFriendRequestToken(source, sourceKey) }, _ => Library.MarkFriendRequestSent(toPid)) == null)
                return false;
        }
        OnFriendDataUpdate();
        Say(FriendController.People.IsFriend(toPid) ? "YOU_ARE_FRIENDS_NOW" : "FREIND_REQUEST_SENT_TO_PLAYER", name);
        return true;
    }

    private static string GetFriendRequestToken(FriendRequestSource source, string sourceKey)
    {
        return source is FriendRequestSource.ResultScreen or FriendRequestSource.GameProfile && Match.Current is { } match
            ? GameSourcePrefix + (match.gamePlayToken.Length > 0 ? match.gamePlayToken : match.InstanceId)
            : source == FriendRequestSource.League && sourceKey.Length > 0 ? LeagueSourcePrefix + sourceKey : FriendSectionSourceToken + sourceKey;
    }

    /// <summary>Sends requests again that the server doesn't know of: what was asked at a table may have been lost with the line.</summary>
    internal void AskForLost()
    {
        foreach (var pid in IngameFriendRequest.TakeSent())
            if (GetFriendRequestUIState(pid) == FriendRequestUIState.SendFriendRequest) Log.Watch(AskAgain(pid));
    }

    private async Task AskAgain(string pid)
    {
        var wish = new SendFriendRequest { toPid = pid, source = GetFriendRequestToken(FriendRequestSource.GameProfile, "") };
        if (await Server.Insist<OnlyTaskProgress>("/user/friends/sendRequest", wish) is { Success: true }) Library.MarkFriendRequestSent(pid);
        OnFriendDataUpdate();
    }

    // Answering

    /// <summary>Says yes to a request. True when the two are friends; otherwise the player knows why they aren't.</summary>
    public async Task<bool> Accpet(string id, FriendRequestSource source, string name)
    {
        if (IngameFriendRequest.SendFriendRequestAccept(id)) return true;
        var askedAt = Match.Here;
        if (await Answer(id, FriendRequestActions.Accept, source) is not { } answer) return false;
        if (answer.IsDone)
        {
            SoundManager.Instance.PlaySound(SOUNDS.FRIEND_REQUEST_ACCEPT, SOUNDPOOL.COMMON);
            Say("YOU_ARE_FRIENDS_NOW", name);
            if (answer.data.featureMeta?.questNotifData is { } task) PushNotifController.TellQuestProgress(task.taskId, task.value);
            return true;
        }
        LobbyTurn.ShowUnlessPlaying(() => Explain(answer, id, name), askedAt);
        return false;
    }

    private void Explain(FriendRequestActionResult answer, string id, string name)
    {
        var failure = answer.data.featureMeta?.failureCode;
        if (failure is not (FriendRequestActionResult.FRIEND_LIMIT_REACHED_FOR_SELF or FriendRequestActionResult.FRIEND_LIMIT_REACHED_FOR_OTHER))
        {
            Claim.Explain(answer.error, "");
            return;
        }
        var isOwnLimit = failure == FriendRequestActionResult.FRIEND_LIMIT_REACHED_FOR_SELF;
        TW.StatsController.CountV2("popup", 1, "friend_request_limit", isOwnLimit ? "self" : "partner", "", id);
        if (isOwnLimit) Friends.ShowFriendLimitReachedPopup();
        else
            ActionShowGenericPopup.Create("NOTE", "FRIEND_REACHED_FRIEND_LIMIT", null, () => Log.Watch(Reject(id, FriendRequestSource.LimitPopup)), "KEEP_REQ",
                "REMOVE_REQ", twoButtons: true, showClose: true, bodyArgs: FriendController.Named(name))
                .RunAction();
    }

    public async Task<bool> Reject(string id, FriendRequestSource source)
    {
        // What was asked at a table has come by mail, too, and nobody says that it's over.
        if (IngameFriendRequest.SendFriendRequestDeny(id)) Library.Forget(id);
        else if (await Answer(id, FriendRequestActions.Reject, source) == null) return false;
        SoundManager.Instance.PlaySound(SOUNDS.FRIEND_REQUEST_REJECT, SOUNDPOOL.COMMON);
        return true;
    }

    private async Task<FriendRequestActionResult?> Answer(string pid, FriendRequestActions action, FriendRequestSource source)
    {
        TW.StatsController.CountV2("button", 1, "friend_request", action == FriendRequestActions.Accept ? "accept" : "reject", $"{source}", pid);
        var result = await Friends.Change<FriendRequestActionResult>("friends/action", Library.RequestAction(pid, action, $"{source}"), answer =>
        {
            if (answer.IsDone) ShowAnswer(pid, action == FriendRequestActions.Accept);
            if (answer.IsDone && action == FriendRequestActions.Accept) Friends.Befriend(pid, answer.data.featureMeta?.senderMeta.snuid ?? "");
            MailBoxController.Instance.ApplyDelta(answer.data.inboxDelta.delete);
        });
        if (result?.IsDone == true) OnRequestActionAck.Tell(pid);
        return result;
    }

    private void ShowAnswer(string pid, bool isYes)
    {
        if (GetFriendRequests().FirstOrDefault(sender => sender.Pid == pid) is not { } sender) return;
        answered_[pid] = (sender, isYes);
        Tween.Call(AnswerStays, () =>
        {
            answered_.Remove(pid);
            OnFriendDataUpdate();
        }).Target(this);
    }

    private static void Say(string token, string name) => Toast.Show(token, FriendController.Named(name));
}

/// <summary>Friend requests at tables, whose server passes them on.</summary>
public sealed class IngameFriendRequest
{
    private readonly HashSet<string> CurrentGameRecievedRequests = [], SentRequests = [];

    private static bool Send(string pid, FriendRequestType type) =>
        Match.Current is { IsGameOver: false, IsOfflineGame: false } match && match.IsInGame(pid)
            && UserController.Instance.RoomSwitcher!.TrySendPacket(new FriendRequestPacket(pid, match.RoomId, type));

    /// <summary>Asks a player at the table to be friends. False when they don't sit there.</summary>
    public bool SendFriendRequest(string toPid) => Send(toPid, FriendRequestType.FRIEND_REQUEST_ADD) && SentRequests.Add(toPid) | true;

    // False when nobody with this id has asked at the table.
    public bool SendFriendRequestAccept(string pid) => Answer(pid, FriendRequestType.FRIEND_REQUEST_ACCEPT);
    public bool SendFriendRequestDeny(string pid) => Answer(pid, FriendRequestType.FRIEND_REQUEST_DENY);
    private bool Answer(string id, FriendRequestType type) =>
        CurrentGameRecievedRequests.Contains(id) && Send(id, type) && CurrentGameRecievedRequests.Remove(id);

    public static void SendFriendNudgeDeny(string pid) => Send(pid, FriendRequestType.FRIEND_REQUEST_NUDGE_DENY);

    internal void ProcessFriendRequestUpdate(FriendRequestUpdatePacket packet)
    {
        var other = Friends.IsSelfPid(packet.Pid) ? packet.Pid2 : packet.Pid;
        if (packet.Packet == FriendRequestUpdatePacket.Asked)
        {
            if (other == packet.Pid) AddInGameRequest(other);
            return;
        }
        CurrentGameRecievedRequests.Remove(other);
        SentRequests.Remove(other);
    }

    private void AddInGameRequest(string pid) => CurrentGameRecievedRequests.Add(pid);

    /// <summary>Whether the player has asked somebody at a table, and the server hasn't said yet what has become of it.</summary>
    internal bool HasSent => SentRequests.Count > 0;

    internal string[] TakeSent()
    {
        string[] sent = [.. SentRequests];
        SentRequests.Clear();
        return sent;
    }

    /// <summary>Forgets the requests of the last table: what was asked there has come by mail, too.</summary>
    public void OnLobbyLoadAfterGame() => CurrentGameRecievedRequests.Clear();

    public bool HasSentFriendREquest(string toPid) => SentRequests.Contains(toPid);
    public bool HasRecievedFriendREquest(string toPid) => CurrentGameRecievedRequests.Contains(toPid);
}
