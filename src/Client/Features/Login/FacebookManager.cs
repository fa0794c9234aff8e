namespace Duzu;

/// <summary>
/// The player's session at the social network, from their sign-in in the browser until they sign out, or leave the game. It opens nothing
/// but who their friends there are.
/// </summary>
public sealed class FacebookManager : AbstractController<FacebookManager>
{
    /// <summary>Friends on a page: fewer when the service finds that too much.</summary>
    private static readonly int[] LIMIT_TIERS = [50, 25, 10, 5, 1];
    private const float PAGE_DELAY = 1, ERROR_DELAY = 1.5f;
    private const int TooMuch = 100;

    private SignInTicket session_ = new();
    private Task<List<FriendInfo>>? friends_;

    protected override bool BelongsToDevice => true;

    public bool IsLoggedIn => session_.friendsToken.Length > 0;

    internal void StartSession(SignInTicket session) => (session_, friends_) = (session, null);
    public void Logout() => StartSession(new());

    /// <summary>Asked for once a session. When the service fails they are those who came before.</summary>
    public Task<List<FriendInfo>> GetFriendsPlayingThisGame() => friends_ ??= FetchFriends();

    private async Task<List<FriendInfo>> FetchFriends()
    {
        var (friends, session, after, limitIndex) = (new List<FriendInfo>(), session_, "", 0);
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
            foreach (var friend in answer["data"])
                if (friend["id"].Text is { Length: > 0 } id && !friends.Exists(known => known.id == id)) friends.Add(new() { id = id, first_name = friend["name"].Text });
            TW.StatsController.CountV2("friend_list", 1, "fb_api_usage", "full_fetch", $"{answer["data"].Count}_{LIMIT_TIERS[limitIndex]}_{friends.Count}");
            // The address of the next page comes from outside, and the token goes to none but ours.
            var next = answer["paging"]["next"].Exists ? answer["paging"]["cursors"]["after"].Text : "";
            if (next.Length == 0 || next == after) break;
            after = next;
            await Tween.Call(PAGE_DELAY, static () => { });
        }
        return friends;
    }

    private static string BuildFriendsQuery(int limit, string after) => $"/me/friends?limit={limit}" + (after.Length > 0 ? "&after=" + Uri.EscapeDataString(after) : "");

    private async Task<JSONNode> Ask(string query)
    {
        using var request = WebRequest.Get(session_.friendsUrl + query).Header("Authorization", "Bearer " + session_.friendsToken);
        await request;
        return JSONNode.ParseOrNone(request.Text);
    }
}
