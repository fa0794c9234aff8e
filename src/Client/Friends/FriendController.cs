/*
 * Keeps the player's friends, requests and blocks in step with the server and offers them to
 * inbox, profile and lobby. Every wish goes through Change, which posts it, explains a failure and
 * then waits for Refresh, so that lists are replaced by the server's answer and not edited here.
 * Refresh lets one Fetch run at a time, and Fetch stores the list, raises FriendsListChanged and
 * feeds the banners. Sign-in and pushed friend news start the same Refresh. The partial classes at
 * the end register the entries that read People and call the controller.
 */
namespace Duzu;

/// <summary>
/// The people around the player. The server decides who they are: every change is asked of it, and what it then tells is shown
/// everywhere by <see cref="FriendsListChanged"/>.
/// </summary>
public sealed class FriendController : AbstractController<FriendController>
{
    private readonly FriendBanners banners_ = new();
    /// <summary>
    /// The fetch started last; null or completed means that none runs and Refresh may start
    /// another.
    /// </summary>
    private Task? fetching_;
    /// <summary>
    /// True when somebody has asked for the people since the last call to the server went out.
    /// </summary>
    private bool isStale_;

    /// <summary>
    /// Raised after People has taken a new list, so listeners can read it there. A failed fetch
    /// doesn't raise it.
    /// </summary>
    public event Action? FriendsListChanged;

    /// <summary>Nobody while nobody is signed in.</summary>
    public static Friends People => UserController.GetCurrentUser()?.MyFriends ?? new();

    public static int NewRequests => People.Requests.Count(person => person.isNew);

    protected override void Initialize()
    {
        StatusController.Instance.onFriendStatusUpdate += banners_.OnStatus;
        // The cached list only fills a gap: once People are known, an older copy must not replace
        // them.
        if (!People.AreKnown && FriendCache.Read(DuzuCache.Pid) is { } before) People.Take(before);
    }

    /// <summary>Asks for the people anew. Done when what is known is newer than this call.</summary>
    public Task Refresh()
    {
        // Set before looking for a running fetch, which then goes round once more. If two callers
        // come during one call, both get the same task, and a single further call serves them.
        isStale_ = true;
        return fetching_ is { IsCompleted: false } running ? running : fetching_ = Fetch();
    }

    private async Task Fetch()
    {
        while (isStale_)
        {
            // Cleared before the call and not after it; otherwise a Refresh that comes while the
            // answer is under way would be forgotten.
            isStale_ = false;
            var answer = await Server.Call<FriendList>("/user/getFriendList");
            // A failure leaves people, cache and listeners as they were. The loop then ends,
            // unless another Refresh has come meanwhile.
            if (answer is not { Success: true, Payload: { } list }) continue;
            // Written before FoldFriends is given the list, so the cache receives what the server
            // sent.
            FriendCache.Write(DuzuCache.Pid, list);
            DebugOverrides.FoldFriends(list);
            People.Take(list);
            Log.Tell(FriendsListChanged);
            banners_.Tell(list);
        }
    }

    /// <summary>How the player and somebody else stand to each other. Nobody befriends themselves or the computer.</summary>
    public static FriendRequestUIState GetFriendRequestUIState(string pid) =>
        pid.Length == 0 || !pid.All(char.IsAsciiDigit) || UserController.GetCurrentUser()?.Pid == pid || People.IsBlocked(pid) ? FriendRequestUIState.None : People.StateOf(pid);

    /// <param name="pid">Whom the player would like for a friend.</param>
    /// <param name="name">To say what has come of it.</param>
    public async Task SendFriendRequest(string pid, string name)
    {
        // Spares the server a request that can't succeed. While the people aren't known yet this
        // is false, and the server decides.
        if (IsLimitReached)
        {
            ShowFriendLimitReachedPopup();
            return;
        }
        // Null needs no message here, as Change has already told the player why.
        if (await Change<FriendRequestSent>("sendRequest", new SendFriendRequest { toPid = pid }) is not { } sent) return;
        // A friend in the answer means that the two are friends at once; without one, the request
        // waits for the other side.
        Say(sent.friend == null ? "FREIND_REQUEST_SENT_TO_PLAYER" : "YOU_ARE_FRIENDS_NOW", name);
    }

    /// <summary>
    /// Unlike SendFriendRequest, this doesn't check the limit first: the server's answer tells
    /// whether a limit stood in the way, and whose.
    /// </summary>
    public async Task Accept(string pid, string name)
    {
        if (await Change<FriendRequestAnswered>("action", new AnswerFriendRequest { otherPid = pid, action = (int)FriendRequestActions.Accept }) is not { } answer) return;
        if (answer.friend != null)
        {
            SoundManager.Instance.PlaySound(SOUNDS.FRIEND_REQUEST_ACCEPT, SOUNDPOOL.COMMON);
            Say("YOU_ARE_FRIENDS_NOW", name);
            return;
        }
        // LimitOfSelf leads to managing one's own friends. Any other code is shown as the other
        // person's limit, with the choice to keep the request or to reject it.
        if (answer.failureCode == FriendRequestAnswered.LimitOfSelf) ShowFriendLimitReachedPopup();
        else ActionShowGenericPopup.Create("NOTE", "FRIEND_REACHED_FRIEND_LIMIT", null, () => Log.Watch(Reject(pid)), "KEEP_REQ", "REMOVE_REQ", twoButtons: true, showClose: true, bodyArgs: Named(name)).RunAction();
    }

    /// <summary>
    /// With a limit of 50, the 50th friend makes this true. An unknown list never counts as full.
    /// </summary>
    internal static bool IsLimitReached => People.AreKnown && People.All.Count >= People.Limit;

    /// <summary>Who wants somebody new has to part with somebody.</summary>
    private static void ShowFriendLimitReachedPopup() =>
        ActionShowGenericPopup.Create("FRIEND_LIMIT_REACHED_TITLE", "YOU_REACHED_FRIEND_LIMIT", () => ActionShowPopup.Create(POPUPS.MANAGE_FRIENDS_POPUP, source: "friends_limit_reached").RunAction(), null,
            "MANAGE_FRIENDS_TOKEN", showClose: true, trackingData: "friends_limit_reached").RunAction();

    public async Task Reject(string pid)
    {
        if (await Change<FriendRequestAnswered>("action", new AnswerFriendRequest { otherPid = pid, action = (int)FriendRequestActions.Reject }) != null)
            SoundManager.Instance.PlaySound(SOUNDS.FRIEND_REQUEST_REJECT, SOUNDPOOL.COMMON);
    }

    // A finger that slips must cost nobody a friend.
    public void AskToRemove(string pid, string name) => Ask("REMOVE_FRIEND_QUESTION", "REMOVE_TEXT", name, () => Remove(pid));
    public void AskToBlock(string pid, string name) => Ask("BLOCK_QUESTION", "BLOCK_TEXT", name, () => Choose("block", pid));
    public Task UnblockFriend(string pid) => Choose("unblock", pid);

    /// <summary>Parts with all of them. False when it hasn't happened.</summary>
    public async Task<bool> Remove(params string[] pids)
    {
        TW.StatsController.CountV2("button", pids.Length, "friends", "remove");
        // Each pid passes through DebugOverrides.SourcePid before it's sent, as in Choose. All go
        // in one request, so the result holds for the whole group.
        return await Change<FriendRequestAnswered>("remove", new LeaveFriends { pids = [.. pids.Select(DebugOverrides.SourcePid)] }) != null;
    }

    /// <summary>
    /// Nothing is sent until the red button is pressed; cancelling has no action of its own. The
    /// popup doesn't wait for the task, so Log.Watch takes it.
    /// </summary>
    private static void Ask(string question, string yes, string name, Func<Task> act) =>
        ActionShowGenericPopup.Create(yes, question, () => Log.Watch(act()), null, yes, "CANCEL_TOKEN", twoButtons: true, showClose: true, bodyArgs: Named(name), primaryButtonColor: PopupButtonColor.Red).RunAction();

    /// <summary>
    /// The word serves twice, as the label in the statistics and as the end of the server's path:
    /// "block" calls /user/friends/block.
    /// </summary>
    private Task Choose(string what, string pid)
    {
        TW.StatsController.CountV2("button", 1, "friends", what, pid);
        return Change<FriendRequestAnswered>(what, new ChosenPlayer { otherPid = DebugOverrides.SourcePid(pid) });
    }

    /// <summary>To the private table where the player waits.</summary>
    public async Task<bool> Invite(params string[] pids)
    {
        // Counted before the answer, so the number tells of attempts, not of invitations that
        // arrived.
        TW.StatsController.CountV2("ingame_invite", pids.Length, "invite");
        return await Change<FriendRequestAnswered>("invite", new InviteToTable { pids = [.. pids] }) != null;
    }

    public static void Join(TableInvitation invitation)
    {
        TW.StatsController.CountV2("button", 1, "invite_toaster", "accept", invitation.pid);
        UserController.Instance.OnPrivateInvite(invitation.code);
    }

    /// <summary>The player has seen who asks, and who has said yes.</summary>
    public void MarkFriendRequestsSeen()
    {
        // Asks only when something is new, so opening the inbox again costs no call. One call
        // covers requests and new friends alike, and the marks go when the refreshed list comes
        // without them.
        if (People.Requests.Concat(People.All).Any(person => person.isNew)) Log.Watch(Change<FriendRequestAnswered>("seen", new ChosenPlayer()));
    }

    /// <summary>Null when it hasn't happened; the player knows why.</summary>
    private async Task<T?> Change<T>(string what, object wish) where T : class, new()
    {
        // Offline, nothing is sent or refreshed, and the popup is the explanation.
        if (Utils.CheckAndShowOfflinePopup()) return null;
        var answer = await Server.Call<T>("/user/friends/" + what, wish);
        if (!answer.Success) Claim.Explain(answer.ErrorCode, answer.ErrorMessage);
        // Somebody else may have changed it meanwhile: that, too, is a reason to look.
        await Refresh();
        // By now Refresh is done. Even if a fetch was already running, it has asked once more
        // after the change, so callers that go on from here normally see its effect in People.
        return answer.Success ? answer.Payload : null;
    }

    private static void Say(string token, string name) => Toast.Show(token, Named(name));
    private static Dictionary<string, string> Named(string name) => new() { ["FRIEND"] = Label.Quote(name) };
}

public static partial class LoginSteps
{
    public static readonly bool Friends = Settled.Add(answer =>
    {
        // Taken before the check, so the controller is reached for an offline user too; only the
        // call to the server is left out.
        var friends = FriendController.Instance;
        if (!answer.OfflineUser) Log.Watch(friends.Refresh());
    });
}

public static partial class RouterMessages
{
    /// <summary>
    /// The content of the news is ignored: it only says that something has changed, and the whole
    /// list is fetched.
    /// </summary>
    public static readonly bool Friends = Hear<FriendNews>(_ => Log.Watch(FriendController.Instance.Refresh()));
    public static readonly bool MetAgain = Hear<FriendNudge>(FriendBanners.TellNudge);
}

public static partial class InboxSections
{
    /// <summary>
    /// Lists all requests, but the badge counts only the new ones.
    /// </summary>
    public static readonly InboxSection FriendRequests = new()
    {
        Name = "friend_requests", Tab = InboxTabType.Requests, Token = "FRIEND_REQUESTS_HEADING", Card = "Widgets/FriendsCard",
        Items = () => FriendController.People.Requests.Select(person => new InboxListItem(person.pid, person)), Badge = () => FriendController.NewRequests,
        Seen = () => FriendController.Instance.MarkFriendRequestsSeen(),
    };

    /// <summary>
    /// Lists only friends marked as new, so a person drops out once a later list no longer marks
    /// them.
    /// </summary>
    public static readonly InboxSection NewFriends = new()
    {
        Name = "new_friends", Tab = InboxTabType.Announcements, Token = "NEW_FRIENDS_HEADING", Card = "Widgets/FriendsCard",
        Items = () => NewOnes.Select(person => new InboxListItem(person.pid, person)), Badge = () => NewOnes.Count(),
        Seen = () => FriendController.Instance.MarkFriendRequestsSeen(),
    };

    private static IEnumerable<FriendInfo> NewOnes => FriendController.People.All.Where(person => person.isNew);
}

public static partial class ProfileButtons
{
    /// <summary>
    /// None for a blocked person, for the player and for a pid that isn't all digits, which hides
    /// both the friend and the remove button.
    /// </summary>
    private static FriendRequestUIState StateOf(string pid) => FriendController.GetFriendRequestUIState(pid);

    /// <summary>Who sits at a table has a game.</summary>
    public static readonly ProfileButton Friend = new()
    {
        Name = "friend", IsThere = pid => StateOf(pid) is var state && state != FriendRequestUIState.None && !(state == FriendRequestUIState.AlreadyFRiends && SceneController.Instance.isGameScene()),
        CanPress = pid => StateOf(pid) != FriendRequestUIState.FriendRequestSent,
        Token = pid => StateOf(pid) switch
        {
            FriendRequestUIState.AlreadyFRiends => "FOOTER_PLAY",
            FriendRequestUIState.FriendRequestSent => "FRIEND_REQUEST_SENT",
            FriendRequestUIState.RequestRecieved => "ACCEPT_TOKEN",
            _ => "FRIEND_ADD",
        },
        Press = person =>
        {
            // Read again at the press, as the state may have changed since the button was drawn.
            // Friends get a private game, a received request is accepted, and anything else sends
            // a request.
            var state = StateOf(person.pid);
            if (state == FriendRequestUIState.AlreadyFRiends) ActionShowOnlineGamePopup.CreatePrivate(person.pid, RuleType.NONE).RunAction();
            else Log.Watch(state == FriendRequestUIState.RequestRecieved ? FriendController.Instance.Accept(person.pid, person.name) : FriendController.Instance.SendFriendRequest(person.pid, person.name));
        },
    };

    public static readonly ProfileButton Remove = new()
    {
        Name = "remove", Order = 8, IsQuiet = true, Token = _ => "REMOVE_TEXT", IsThere = pid => StateOf(pid) == FriendRequestUIState.AlreadyFRiends,
        Press = person => FriendController.Instance.AskToRemove(person.pid, person.name),
    };

    public static readonly ProfileButton Block = new()
    {
        Name = "block", Order = 9, IsQuiet = true, Token = pid => FriendController.People.IsBlocked(pid) ? "UNBLOCK_TEXT" : "BLOCK_TEXT",
        Press = person =>
        {
            // Unblocking goes through at once, while blocking asks first.
            if (FriendController.People.IsBlocked(person.pid)) Log.Watch(FriendController.Instance.UnblockFriend(person.pid));
            else FriendController.Instance.AskToBlock(person.pid, person.name);
        },
    };
}

public static partial class LobbyEntries
{
    /// <summary>
    /// The badge counts new requests only, not new friends. Variant 2 and above opens
    /// FRIENDS_POPUP_V2, variants 0 and 1 open FRIENDS_POPUP.
    /// </summary>
    public static readonly LobbyEntry Friends = new()
    {
        Name = "friends", Place = LobbyPlace.Footer, KeptPlace = 3, Picture = "Art/friend", Token = "FOOTER_FRIENDS",
        Badge = () => FriendController.NewRequests, 
        Open = () => ActionShowPopup.Create(ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.TK_FB_FRIENDS_PORT) > 1 ? POPUPS.FRIENDS_POPUP_V2 : POPUPS.FRIENDS_POPUP).RunAction(),
    };
}
