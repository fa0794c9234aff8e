namespace Duzu;

/// <summary>
/// The player's session at the social network, from the sign-in in the browser until they sign out. It's only used to find out who their friends there are.
/// </summary>
public sealed class FacebookManager : AbstractController<FacebookManager>
{
    /// <summary>How many friends a page has: fewer when the service finds that too much.</summary>
    private static readonly int[] LIMIT_TIERS = [50, 25, 10, 5, 1];
    private const float PAGE_DELAY = 1, ERROR_DELAY = 1.5f, BatchDelay = .5f;
    private const int DELTA_FETCH_BATCH_SIZE = 50, TooMuch = 100, FbSessionExpiryInDays = 7, SignedOut = 401;

    private SignInTicket session_ = new();
    private Task<List<FriendInfo>>? friends_;
    /// <summary>How many of the player's friends there play here, by our server's count.</summary>
    private int fullFetchTotalFromServer_;
    /// <summary>What the player allows at the social network; null until that has been asked.</summary>
    private List<string>? grantedPermissions;

    protected override bool BelongsToDevice => true;

    public bool IsLoggedIn => session_.friendsToken.Length > 0;
    /// <summary>The player's id at the social network.</summary>
    public string CurrentUserId => session_.id;
    /// <summary>The token that proves to our server who the player is at the social network. It holds for some minutes after the sign-in.</summary>
    public string AccessToken => session_.signInToken;

    protected override void Initialize()
    {
        if (Clock.UtcNow.Date < DuzuCache.LastFbSessionTime.AddDays(FbSessionExpiryInDays)
            && JSONNode.ParseOrNone(DuzuCache.FbSession) is { IsObject: true } session)
            session_ = Records.Read<SignInTicket>(session);
    }

    /// <returns>Null when the player has signed in there; else why not.</returns>
    public static Task<string?> StartFbLogin() => LoginAccountOAuthController.Instance.StartProviderLogin(LoginAccountProviders.Facebook);

    /// <param name="expectedFbSnuid">The id that the player must have there; empty for any.</param>
    internal bool CanFetchFacebookFriends(string expectedFbSnuid) => IsLoggedIn && (expectedFbSnuid.Length == 0 || CurrentUserId == expectedFbSnuid);

    internal void ForgetAccessToken() => session_.signInToken = "";

    internal void StartSession(SignInTicket session)
    {
        (session_, friends_, grantedPermissions) = (session, null, null);
        DuzuCache.FbSession = IsLoggedIn
            ? Records.Write(new SignInTicket { id = session.id, friendsUrl = session.friendsUrl, friendsToken = session.friendsToken })
            : "";
        DuzuCache.LastFbSessionTime = IsLoggedIn ? Clock.UtcNow.Date : default;
    }

    public void Logout() => StartSession(new());

    /// <summary>
    /// The player's friends at the social network who play this game. They are asked for once a session; when the service fails, the list ends there.
    /// </summary>
    public Task<List<FriendInfo>> GetFriendsPlayingThisGame() => friends_ ??= FetchFriends();

    /// <summary>
    /// Whether the player allows their friends to be read. True, too, when the network doesn't say: nobody is asked to sign in again for that.
    /// </summary>
    internal async Task<bool> HasFacebookFriendsPermission()
    {
        if (grantedPermissions == null && IsLoggedIn) await FetchGrantedPermissions();
        return grantedPermissions?.Contains(LoginAccountController.FacebookFriendsPermission) != false;
    }

    private async Task FetchGrantedPermissions()
    {
        var session = session_;
        TW.StatsController.CountV2("friend_list", 1, "fb_api_usage", "permissions");
        var answer = await Ask("/me/permissions");
        if (session == session_ && answer["data"].Exists)
            grantedPermissions = [.. answer["data"].Where(item => item["status"].Text == "granted").Select(item => item["permission"].Text)];
    }

    private async Task<List<FriendInfo>> FetchFriends()
    {
        var (friends, session, after, limitIndex) = (new List<FriendInfo>(), session_, "", 0);
        fullFetchTotalFromServer_ = GetFbFriendsCountFromUser();
        while (IsLoggedIn && session == session_)
        {
            var answer = await Ask(BuildFriendsQuery(LIMIT_TIERS[limitIndex], after));
            if (answer["error"] is { Exists: true } error)
            {
                TW.StatsController.CountV2("debug", 1, "friendlist", "error", $"code: {error["code"].Int} type: {error["type"].Text}");
                if (error["code"].Int != TooMuch || ++limitIndex == LIMIT_TIERS.Length) break;
                await Tween.Call(ERROR_DELAY, static () => { });
                continue;
            }
            var known = friends.Count;
            foreach (var friend in answer["data"])
                if (friend["id"].Text is { Length: > 0 } id && !friends.Exists(friend => friend.id == id))
                    friends.Add(new() { id = id, first_name = friend["name"].Text });
            TW.StatsController.CountV2("friend_list", 1, "fb_api_usage", "full_fetch",
                $"{fullFetchTotalFromServer_}_{answer["data"].Count}_{LIMIT_TIERS[limitIndex]}_{friends.Count}");
            FriendController.NullableInstance?.OnFbFriendPartialUpdate(friends[known..]);
            // The address of the next page comes from outside, and the token goes to none but ours.
            var next = answer["paging"]["next"].Exists ? answer["paging"]["cursors"]["after"].Text : "";
            if (next.Length == 0 || next == after)
            {
                TW.StatsController.CountV2("friend_list", 1, "fb_api_usage", "full_fetch_done", $"{friends.Count}_{fullFetchTotalFromServer_}");
                break;
            }
            after = next;
            await Tween.Call(PAGE_DELAY, static () => { });
        }
        return friends;
    }

    /// <summary>Asks for the names of the people with these ids, and tells them as they come, until the service fails.</summary>
    internal async Task FetchFriendsByIdsDelta(string[] ids)
    {
        var (session, left, total) = (session_, ids.Length, GetFbFriendsCountFromUser());
        TW.StatsController.CountV2("friend_list", 1, "fb_api_usage", "delta_started", $"{total}_{left}_{(left - 1) / DELTA_FETCH_BATCH_SIZE + 1}");
        foreach (var batch in ids.Chunk(DELTA_FETCH_BATCH_SIZE))
        {
            var answer = await Ask($"/?ids={string.Join(',', batch.Select(Uri.EscapeDataString))}&fields=id,name,first_name,last_name");
            if (session != session_ || !answer.IsObject || answer["error"].Exists) return;
            FriendController.NullableInstance?.OnFbFriendPartialUpdate(
                [.. answer.Entries.Select(entry => new FriendInfo { id = entry.Value["id"].Text, first_name = entry.Value["name"].Text })]);
            if ((left -= batch.Length) > 0) await Tween.Call(BatchDelay, static () => { });
        }
    }

    private static int GetFbFriendsCountFromUser() => FriendController.People.GetFbFriendsCount();

    private static string BuildFriendsQuery(int limit, string after) =>
        $"/me/friends?limit={limit}" + (after.Length > 0 ? "&after=" + Uri.EscapeDataString(after) : "");

    private async Task<JSONNode> Ask(string query)
    {
        var session = session_;
        using var request = WebRequest.Get(session.friendsUrl + query).Header("Authorization", "Bearer " + session.friendsToken);
        await request;
        // The player has signed out there, or has been away for long.
        if (request.Status == SignedOut && session == session_) Logout();
        return JSONNode.ParseOrNone(request.Text);
    }
}

public static partial class DuzuCache
{
    /// <summary>The player's session at the social network.</summary>
    internal static string FbSession { get => fbSession_.Value; set => fbSession_.Value = value; }
    private static readonly CacheValue<string> fbSession_ = Secret("tw:t:fbSession", When.Changed);

    /// <summary>The day on which the player's session at the social network began.</summary>
    internal static DateTime LastFbSessionTime { get => lastFbSessionTime_.Value; set => lastFbSessionTime_.Value = value; }
    private static readonly CacheValue<DateTime> lastFbSessionTime_ = new("tw:t:fbsession_last_open", default, When.Changed,
        static (key, otherwise) => Store.GetDate(key, otherwise, "MM/dd/yyyy"), static (key, value) => Store.SaveDate(key, value, "MM/dd/yyyy"));
}
