using System.Text.Json;
using Vantor;

namespace Duzu;

// Where the lists come from: who is a friend is told at login and when it changes; who they are, by profiles, by the device, or on request.
public sealed partial class FriendController
{
    internal const string INAPP_FRIENDS_FILE = "inappfriends.json", FB_FRIENDS_FILE = "invitefriends.json";
    private const float ShortestPause = .5f, LongestPause = 30, Gathering = .1f;

    private readonly Dictionary<string, FriendScoreBoardData.Score> friendScoreBoardData_ = [];
    /// <summary>The ids of people whose names were asked for: the social network doesn't tell everybody's name, and isn't asked twice.</summary>
    private readonly HashSet<string> askedNames_ = [];
    private Task? fetching_;
    private bool isInitilized_, hasAsked_, isStale_, facebookFriendRefreshInProgress_, proposesOthers_;
    private float pause_ = ShortestPause;

    /// <summary>Whether the server has told who the friends are.</summary>
    public bool IsInitialized() => isInitilized_;
    /// <summary>Whether friends are still being loaded, so that an empty list may yet be filled.</summary>
    public bool ShouldShowFriendsLoading() => !isInitilized_ && !hasAsked_ || facebookFriendRefreshInProgress_;

    /// <param name="lists">The people; nothing changes when they don't say anything.</param>
    /// <param name="standing">How games against them went, by the same keys or by player, and what they own.</param>
    public void OnUserGetResponse(FriendLists lists, ScoreBoardLogin standing)
    {
        if (!lists.Exist) return;
        if (!isInitilized_) TW.StatsController.CountV2("debug", 1, "friend_initialize", "triggered", $"{People.GetTotalFriendsCount()}");
        (FriendsLimit, EnableForGuest, isInitilized_) = (lists.friendsLimit, lists.guestParityConfig.EnableFriends, true);
        People.ForgetLists();
        proposesOthers_ = lists.proposesOthers;
        RestrictToPortedFriends();
        if (UserController.GetCurrentUser()?.Snid == SNUID.GUEST && !EnableForGuest) return;
        ParseLeaderboardData(standing.leaderboard);
        ParseFriendScoreboardData(standing.friendsScoreBoard);
        FriendRequestService.Instance.OnUserGetResponse(lists);
        if (lists.in_app_friend_list_obj is { } friends) ParseFriendMap(friends, FriendTypeEnum.InGameFriend);
        else ParseFriendsList(lists.in_app_friend_list, FriendTypeEnum.InGameFriend);
        if (lists.sn_friend_list_obj is { } known) ParseFriendMap(known, FriendTypeEnum.FbFriend);
        else ParseFriendsList(lists.sn_friend_list, FriendTypeEnum.FbFriend);
        FetchFriendsInfo();
        if (!FacebookManager.Instance.IsLoggedIn) return;
        if (IsFetchDue()) Log.Watch(RefreshFacebookFriendsAfterFacebookLogin());
        else Log.Watch(FetchNewNames());
    }

    /// <summary>
    /// Sets whether, of the people from the social network, only those whom the server names are friends. As long as the network itself can be asked, all
    /// of them are.
    /// </summary>
    private void RestrictToPortedFriends() => People.RestrictToPortedFbFriends = FriendsSyncController.IsFbFriendsPortOn()
        && (proposesOthers_ || LoginAccountController.Instance.IsFacebookFriendsPermissionUnavailable());

    private void OnAccounts()
    {
        RestrictToPortedFriends();
        NotifyFriendsListChanged();
    }

    /// <summary>Whether the network is to be asked again, which isn't done at every login: the device keeps what it has said.</summary>
    private static bool IsFetchDue()
    {
        var asked = long.TryParse(DuzuCache.LastInviteFriendFetch, out var at) ? at : 0;
        var why = !File.Exists(PathOf(FB_FRIENDS_FILE)) ? "no_server_file"
            : asked + ConfigurationController.Instance.BaseConfiguration.FriendFetchExpiry < Utils.SecondsNow() ? "expiry"
            : DuzuCache.LastInviteFriendFetchPid != FacebookManager.Instance.CurrentUserId ? "pid_mismatch"
            : null;
        TW.StatsController.CountV2("debug", 1, "friend_fetch_initialize", why == null ? "from_file" : "force", why ?? "");
        return why != null;
    }

    /// <summary>Stores the friends' coins, which are newer than those in their profiles.</summary>
    internal static void ParseLeaderboardData(FriendCoins leaderboard) => ProfileServiceController.Instance.Cache(null).UpsertCoins(leaderboard.CoinValues);

    private void ParseFriendScoreboardData(FriendScoreBoardData scores)
    {
        foreach (var (key, score) in scores.scoreboardValues) friendScoreBoardData_[key.Split('_')[0]] = FriendScoreBoardData.Score.Parse(score.Split('|')[0]);
    }

    /// <summary>Asks the network for the player's friends there: they have the names that the player knows them by.</summary>
    private async Task RefreshFacebookFriendsAfterFacebookLogin()
    {
        facebookFriendRefreshInProgress_ = true;
        TW.StatsController.CountV2("friend_list", 1, "fb_friend_list_fetch", "triggered", "facebook");
        List<FriendInfo> friends;
        try { friends = await FacebookManager.Instance.GetFriendsPlayingThisGame(); }
        finally { facebookFriendRefreshInProgress_ = false; }
        // The session may have ended meanwhile.
        if (!this.Exists()) return;
        (DuzuCache.LastInviteFriendFetch, DuzuCache.LastInviteFriendFetchPid) = ($"{Utils.SecondsNow()}", FacebookManager.Instance.CurrentUserId);
        OnFbFriendPartialUpdate(friends);
        TW.StatsController.CountV2("friend_list", 1, "fb_friend_list_fetch", "success", $"{People.getAllFbFriends().Count}", $"{friends.Count}");
    }

    /// <summary>Asks the social network for friends' names that this device doesn't know yet.</summary>
    private async Task FetchNewNames()
    {
        var names = ProfileServiceController.Instance.Cache(null);
        string[] missing = [.. from pid in People.AllPids
                               let snuid = People.GetSnuid(pid)
                               where snuid.Length > 0 && !names.HasNameFromElsewhere(pid) && askedNames_.Add(snuid)
                               select snuid];
        if (missing.Length > 0) await FacebookManager.Instance.FetchFriendsByIdsDelta(missing);
    }

    /// <summary>Stores a page of names from the social network, and shows them without waiting for the other pages.</summary>
    internal void OnFbFriendPartialUpdate(List<FriendInfo> friends)
    {
        var named = from friend in friends let pid = People.GetPidForSnuid(friend.id) where pid.Length > 0 select (pid, friend.first_name);
        ProfileServiceController.Instance.Cache(null).UpsertResolvedBatch(named.ToDictionary(), isFbSource: true);
        NotifyFriendsListChanged();
    }

    private void ParseFriendMap(Dictionary<string, string> map, FriendTypeEnum type)
    {
        foreach (var (key, value) in map)
        {
            if (AddFriendKey(key, type, "friend_map") is not { } pid) continue;
            var entry = FriendMapEntry.Parse(value);
            if (type == FriendTypeEnum.InGameFriend) People.AddInGameFriendPid(pid);
            else if (entry.blocked) People.AddBlockedFriend(pid);
            else People.AddFbFriendPid(pid);
            if (entry.ported) People.MarkPortedFriend(pid);
            friendScoreBoardData_[pid] = entry.coords;
        }
    }

    private void ParseFriendsList(List<string>? list, FriendTypeEnum type)
    {
        foreach (var key in list ?? [])
            if (AddFriendKey(key, type, "friend_list_array") is not { } pid) continue;
            else if (type == FriendTypeEnum.InGameFriend) People.AddInGameFriendPid(pid);
            else People.AddFbFriendPid(pid);
    }

    private static string? AddFriendKey(string key, FriendTypeEnum type, string list)
    {
        if (FriendLists.TrySplitFriendKey(key) is not var (pid, snuid)) return null;
        if (Friends.IsSelfPid(pid))
        {
            TW.StatsController.CountV2("friend_list", 1, "self_pid_dropped", $"{type}", list);
            return null;
        }
        if (snuid.Length > 0) People.AddPidToSnuidMapping(pid, snuid);
        return pid;
    }

    /// <summary>Shows at once what the device knows of the friends, and fetches the rest.</summary>
    private void FetchFriendsInfo()
    {
        TW.StatsController.CountV2("friend_list", 1, "fb_friend_list_fetch", "triggered", "profile_service");
        ResolveAllFriendsViaProfileService();
        if (!FriendsSyncController.IsFbFriendsPortOn() && People.getAllInGameFriendPidList().Any(pid => People.getFriendByPid(pid) == null))
            Log.Watch(FetchInAppFriendsFromServer());
    }

    /// <summary>Asks the server for friends from the game whose data are still missing.</summary>
    private async Task FetchInAppFriendsFromServer()
    {
        TW.StatsController.CountV2("debug", 1, "in_app_friend_list_fetch", "triggered");
        var answer = await Server.Call<FriendListResponse>("/user/get_inapp_friendsData",
            new FindFriends { pidlist = string.Join(',', People.getAllInGameFriendPidList()) });
        if (!this.Exists()) return;
        if (answer is not { Success: true, Payload.inAppFriend.data: { } friends })
        {
            TW.StatsController.CountV2("debug", 1, "in_app_friend_list_fetch", "failure");
            DelayFetch(FetchFriendsInfo);
            return;
        }
        TW.StatsController.CountV2("debug", 1, "in_app_friend_list_fetch", "success", $"{friends.Count}");
        AddFriendsUsingInfo(friends);
        OnListsChanged();
    }

    private static void AddFriendsUsingInfo(IEnumerable<FriendInfo> infos)
    {
        foreach (var info in infos)
        {
            var pid = info.pid.Length > 0 ? info.pid : People.GetPidForSnuid(info.id);
            if (pid.Length == 0 || info.first_name.Length == 0) continue;
            if (info.id.Length > 0) People.AddPidToSnuidMapping(pid, info.id);
            People.AddFriend(new()
            {
                Pid = pid, Name = info.first_name, Snuid = info.id, SnAvatarId = info.snAvatarId, Coins = info.coins, LastActive = info.lastActive,
                FriendType = TypeOf(pid),
            });
        }
    }

    private void ResolveAllFriendsViaProfileService()
    {
        string[] pids = [.. People.AllPids];
        AddResolvedFriendsRouted(ProfileServiceController.Instance.Get(pids));
        OnListsChanged();
    }

    private void AddResolvedFriendsRouted(Dictionary<string, UserProfileData> records)
    {
        string[] accepted = [.. FriendRequestService.Library.GetFriendRequestAcceptedNotifs().Where(FriendRequestHandler.IsNew)
            .Select(message => message.meta.pid)];
        foreach (var (pid, record) in records)
            People.AddFriend(new()
            {
                Pid = pid, Name = record.name, Snuid = record.snuid.Length > 0 ? record.snuid : People.GetSnuid(pid), SnAvatarId = record.avatar,
                Level = record.level, Coins = record.coins,
                LastActive = Math.Max(record.lastActive, left_.GetValueOrDefault(pid)), IsNew = accepted.Contains(pid),
                FriendType = TypeOf(pid),
            });
    }

    /// <summary>Whether the player knows somebody from the linked account or from the game; blocking them doesn't change that.</summary>
    private static FriendTypeEnum TypeOf(string pid) =>
        People.IsFbFriendForPid(pid) || People.IsBlocked(pid) && (People.getFriendByPid(pid)?.IsFbFriend() ?? People.GetSnuid(pid).Length > 0)
            ? FriendTypeEnum.FbFriend : FriendTypeEnum.InGameFriend;

    private void OnProfilesResolved(IReadOnlyCollection<string> changedPids)
    {
        if (!People.AllPids.Intersect(changedPids).Any()) return;
        Cancel(nameof(ResolveAllFriendsViaProfileService));
        Schedule(ResolveAllFriendsViaProfileService, Gathering);
    }

    /// <summary>Tells that somebody has come, gone, or got a name.</summary>
    internal void OnListsChanged()
    {
        if (isInitilized_) CacheFriendsToFile();
        NotifyFriendsListChanged();
        FriendRequestService.Instance.OnFriendDataUpdate();
    }

    // What the device keeps: friends are there at once, and without a server.

    private static string PathOf(string file) => AppFolder.Inside(file);

    private static void CacheFriendsToFile()
    {
        CacheFriendsToFile(INAPP_FRIENDS_FILE, People.getAllInGameFriends());
        CacheFriendsToFile(FB_FRIENDS_FILE, People.getAllFbFriends());
    }

    private static void CacheFriendsToFile(string name, IEnumerable<InvitableFriend> friends)
    {
        var kept = new FriendListResponse
        {
            inAppFriend =
            {
                data = [.. from friend in friends
                           select new FriendInfo
                           {
                               pid = friend.Pid, first_name = friend.Name, id = friend.Snuid, coins = friend.Coins,
                               snAvatarId = friend.SnAvatarId, lastActive = friend.LastActive,
                           }],
            },
        };
        // Tables don't wait that long.
        Log.Watch(Task.Run(() => SafeFile.Write(PathOf(name), file => file.Write(System.Text.Encoding.UTF8.GetBytes(Records.WriteTyped(kept))))));
    }

    /// <summary>Reads the friends whom this device remembers, until the server has told who they are.</summary>
    internal void fetchFriendListFromFile()
    {
        if (isInitilized_) return;
        var inApp = FetchListFromFile(INAPP_FRIENDS_FILE, People.AddInGameFriendPid);
        TW.StatsController.CountV2("friend_list", 1, "in_app_friend_list_fetch", "fetchFromFile", $"{inApp}", $"{People.getAllInGameFriendPidList().Count}");
        var social = FetchListFromFile(FB_FRIENDS_FILE, People.AddFbFriendPid);
        TW.StatsController.CountV2("friend_list", 1, "fb_friend_list_fetch", "fetchFromFile", $"{social}", $"{People.GetFbFriendsCount()}");
        if (inApp || social) NotifyFriendsListChanged();
    }

    private static bool FetchListFromFile(string name, Action<string> add)
    {
        if (ReadListFromFile(name) is not { } friends) return false;
        foreach (var friend in friends) add(friend.pid);
        AddFriendsUsingInfo(friends);
        return true;
    }

    private static List<FriendInfo>? ReadListFromFile(string name)
    {
        try { return File.Exists(PathOf(name)) ? Records.ReadTyped<FriendListResponse>(File.ReadAllText(PathOf(name)))?.inAppFriend.data : null; }
        catch (Exception exception) when (exception is IOException or JsonException or UnauthorizedAccessException)
        {
            TWLogger.LogException(exception);
            return null;
        }
    }

    /// <summary>Forgets the people: the next player on this device needn't know them.</summary>
    public static void OnLogout() => Log.Guard(() =>
    {
        foreach (var name in new[] { INAPP_FRIENDS_FILE, FB_FRIENDS_FILE }) File.Delete(PathOf(name));
        DuzuCache.LastInviteFriendFetch = "0";
    });

    // When something has changed: that holds at once, and until a server tells of everybody again.

    internal void Befriend(string pid, string snuid, FriendTypeEnum type = FriendTypeEnum.InGameFriend)
    {
        if (snuid.Length > 0) People.AddPidToSnuidMapping(pid, snuid);
        if (type == FriendTypeEnum.FbFriend) People.AddFbFriendPid(pid);
        else People.AddInGameFriendPid(pid);
        friendScoreBoardData_.TryAdd(pid, default);
        FetchFriendsInfo();
    }

    /// <summary>Forgets people who are no friends any more.</summary>
    internal void Forget(params string[] pids)
    {
        foreach (var pid in pids)
        {
            People.RemoveActiveFriendPid(pid);
            People.EndInvitation(pid);
            friendScoreBoardData_.Remove(pid);
        }
        OnListsChanged();
    }

    /// <summary>Asks the server for friends and requests anew. Ends when what is known is newer than this call.</summary>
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
            var answer = await Server.Call<ExtendedDelta>("/user/vantor/extendedDelta",
                new { vantor_mailboxOffSet = Vantor.MailBoxController.Instance.Offset });
            if (answer is { Success: true, Payload: { } delta })
            {
                pause_ = ShortestPause;
                Take(delta.mailbox);
                OnUserGetResponse(delta.Part<FriendLists>(), new());
                FriendRequestService.Instance.AskForLost();
            }
            else if (answer.ErrorCode != NetworkController.RETURN_CODE_BAD_URL) DelayFetch(Retry);
            // Not every server knows the question, or answers with friends; and who asks again and again doesn't keep the player waiting.
            if (hasAsked_) continue;
            hasAsked_ = true;
            NotifyFriendsListChanged();
        }
    }

    private void Retry() => Log.Watch(Refresh());

    /// <summary>Asks again later: the line may be back soon.</summary>
    private void DelayFetch(Action again)
    {
        Cancel(again.Method.Name);
        Schedule(again, pause_);
        pause_ = Math.Min(LongestPause, pause_ * 2);
    }

    /// <summary>Stores the mail from other players: friend requests, and answers to the player's own.</summary>
    public void Take(Mailbox? mail)
    {
        if (mail != null)
        {
            Vantor.MailBoxController.Instance.OnExtendedDeltaData(mail);
            ResolveAllFriendsViaProfileService();
        }
        FriendRequestService.Instance.OnMailTold();
    }
}
